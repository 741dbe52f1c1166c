#include "host/links/sheet_growth.h"

#include <algorithm>
#include <set>

#include "kxdb/cell_names.h"
#include "strings/format.h"

namespace {

constexpr int kRoomBelow = 1000, kRoomBeside = 100;

// The range with the rows and columns that follow it without a gap.
KxCellRange withWhatFollows(KxCellRange range, const SheetTexts& texts) {
  std::set<int> rows, columns;
  for (const auto& [place, text] : texts) {
    const auto [row, column] = place;
    if (text.empty()) continue;
    if (column >= range.leftColumn && column <= range.rightColumn) rows.insert(row);
    if (row >= range.topRow && row <= range.bottomRow) columns.insert(column);
  }
  while (rows.contains(range.bottomRow + 1)) ++range.bottomRow;
  while (columns.contains(range.rightColumn + 1)) ++range.rightColumn;
  return range;
}

// Where the cells end that somebody misses who sees only those of the range.
KxCellRange endOfList(const KxCellRange& named, const LinkedSheet& sheet, const KxDbLinkedFile& known) {
  KxCellRange all = withWhatFollows(named, sheet.texts);
  if (known.goesOnBelow) all.bottomRow = named.bottomRow;
  if (known.goesOnRight) all.rightColumn = named.rightColumn;
  return all;
}

}  // namespace

// With one line more, which tells whether that was all.
KxCellRange withRoomToGrow(KxCellRange range) {
  range.bottomRow += kRoomBelow + 1;
  range.rightColumn += kRoomBeside + 1;
  return range;
}

void noteWhatFollows(const LinkSource& source, const LinkedSheet& sheet, KxDbLinkedFile& known) {
  if (!source.range) return;
  const KxCellRange all = withWhatFollows(*source.range, sheet.texts);
  known.goesOnBelow = all.bottomRow > source.range->bottomRow;
  known.goesOnRight = all.rightColumn > source.range->rightColumn;
}

std::wstring cutTo(const KxCellRange& range, const LinkSource& source, const KxDbLinkedFile& known,
                   LinkedSheet& sheet) {
  const auto isOutside = [](const KxCellRange& cells, const std::pair<int, int>& place) {
    return place.first > cells.bottomRow || place.second > cells.rightColumn;
  };
  const auto list = source.range ? std::optional(endOfList(*source.range, sheet, known)) : std::nullopt;
  int row = -1, column = -1;
  for (const auto& [place, text] : sheet.texts) {
    if (text.empty() || !isOutside(range, place) || (list && isOutside(*list, place))) continue;
    row = std::max(row, place.first);
    column = std::max(column, place.second);
  }
  std::erase_if(sheet.texts, [&](const auto& cell) { return isOutside(range, cell.first); });
  std::erase_if(sheet.withoutResults, [&](const auto& place) { return isOutside(range, place); });
  if (row < 0) return L"";
  const int lastRow = range.bottomRow + kRoomBelow, lastColumn = range.rightColumn + kRoomBeside;
  const bool isLonger = row > lastRow || column > lastColumn;
  return text::format(L"The file has more than the linked cells can show: it goes on %s %s.",
                      isLonger ? L"beyond" : L"to",
                      cellName(std::min(row, lastRow), std::min(column, lastColumn)));
}
