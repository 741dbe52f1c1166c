#include "host/links/moved_columns.h"

#include <algorithm>

#include "host/kxdb/typed_numbers.h"
#include "host/links/comma_separated.h"
#include "host/links/own_changes.h"
#include "kxdb/cell_names.h"
#include "kxdb/data_link.h"
#include "strings/composed.h"
#include "strings/format.h"

std::wstring movedColumn(const ListRows& before, const KxCellRange& shown, const SheetReading& now,
                         const RowMoves& moves, const KxDbLinkedFile& lastFile) {
  const int more = now.sheet.columns - lastFile.columns;
  const auto isIn = [&](int row, int column, const std::wstring& number) {
    const std::wstring cell = textAt(now.whole, {shown.topRow + moves.to(row), column});
    const auto counts = numberIn(cell, now.sheet.writing.signs());
    return text::composed(cell) == number ||
           (counts && counts == numberIn(number, numbersOf(lastFile).signs()));
  };
  for (int column = shown.leftColumn; more != 0 && column <= shown.rightColumn; ++column) {
    const auto place = static_cast<std::size_t>(column - shown.leftColumn);
    std::wstring missing;
    int inPlace = 0, besides = 0;
    for (int row = 0; row < std::ssize(before); ++row) {
      const ListRow& texts = before[static_cast<std::size_t>(row)];
      if (!texts.words[place].empty()) break;  // a heading, which tells by itself
      const std::wstring& number = texts.texts[place];
      if (number.empty() || !moves.isFound(row)) continue;
      if (isIn(row, column, number))
        ++inPlace;
      else if (missing.empty())
        missing = number;
      if (isIn(row, column + more, number)) ++besides;
    }
    if (!missing.empty() && besides >= inPlace)
      return text::format(L"%s isn't in column %s any more.", missing, columnLetters(column));
  }
  return {};
}
