/*
 * Looks for a shown column whose numbers have gone to a neighbouring one since the list was
 * exchanged last. The numbers of the earlier rows are looked up where their rows are now, first in
 * their own column and then in those up to the change in the column count. The first column that
 * fails gives the sentence.
 */
#include "host/links/moved_columns.h"

#include <algorithm>

#include "host/kxdb/typed_numbers.h"
#include "host/links/comma_separated.h"
#include "host/links/own_changes.h"
#include "kxdb/cell_names.h"
#include "kxdb/data_link.h"
#include "strings/composed.h"
#include "strings/format.h"

namespace {

using ColumnNumbers = std::vector<std::pair<int, std::wstring>>;  // by the rows that they have now

// Of the rows that the list still has; none below a heading in words, which tells by itself.
ColumnNumbers numbersIn(const ListRows& rows, std::size_t column, const RowMoves& moves) {
  ColumnNumbers numbers;
  for (int i = 0; i < std::ssize(rows); ++i) {
    const ListRow& row = rows[static_cast<std::size_t>(i)];
    // The first word in the column ends the search, so that numbers below a heading don't count
    // here.
    if (!row.words[column].empty()) break;
    if (!row.texts[column].empty() && moves.isFound(i)) numbers.emplace_back(moves.to(i), row.texts[column]);
  }
  return numbers;
}

}  // namespace

std::wstring movedColumn(const ListRows& before, const KxCellRange& shown, const SheetReading& now,
                         const RowMoves& moves, const KxDbLinkedFile& lastFile) {
  const text::NumberSigns then = numbersOf(lastFile).signs(), present = now.sheet.writing.signs();
  // From 5 columns to 7, the places 1 and 2 farther right are tried; from 7 to 5, those 1 and 2 to
  // the left.
  const int more = now.sheet.columns - lastFile.columns, step = more > 0 ? 1 : -1;
  for (int column = shown.leftColumn; more != 0 && column <= shown.rightColumn; ++column) {
    const ColumnNumbers numbers =
        numbersIn(before, static_cast<std::size_t>(column - shown.leftColumn), moves);
    const auto isIn = [&](int place, const auto& number) {
      const std::wstring cell = textAt(now.whole, {shown.topRow + number.first, place});
      const auto counts = numberIn(cell, present);
      // Each text is read with the signs of its own time, so 1,5 then and 1.5 now can be the same
      // number. Two texts that are no numbers don't match by that.
      return text::composed(cell) == number.second || (counts && counts == numberIn(number.second, then));
    };
    const auto countIn = [&](int place) {
      return std::count_if(numbers.begin(), numbers.end(), [&](const auto& one) { return isIn(place, one); });
    };
    const auto missing = std::find_if_not(numbers.begin(), numbers.end(),
                                          [&](const auto& number) { return isIn(column, number); });
    if (missing == numbers.end()) continue;
    const auto inPlace = countIn(column);
    // If one of four numbers is in place and three are in the next column, 3 >= 1 gives the
    // sentence.
    for (int farther = step; farther != more + step; farther += step)
      if (countIn(column + farther) >= inPlace)
        return text::format(L"%s isn't in column %s any more.", missing->second, columnLetters(column));
  }
  return {};
}
