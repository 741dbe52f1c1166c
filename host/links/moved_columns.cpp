#include "host/links/moved_columns.h"

#include <algorithm>

#include "kxdb/cell_names.h"
#include "strings/composed.h"
#include "strings/format.h"

namespace {

// The row of a column's first number, among those that the list still has; none below a heading in words.
std::optional<std::size_t> rowOfFirstNumber(const ListRows& rows, std::size_t column, const RowMoves& moves) {
  for (std::size_t row = 0; row < rows.size() && rows[row].words[column].empty(); ++row)
    if (!rows[row].texts[column].empty() && moves.isFound(static_cast<int>(row))) return row;
  return std::nullopt;
}

bool isInRow(const SheetTexts& texts, int row, const std::wstring& number) {
  return std::any_of(texts.lower_bound({row, 0}), texts.lower_bound({row + 1, 0}),
                     [&](const auto& cell) { return text::composed(cell.second) == number; });
}

}  // namespace

MovedColumn movedColumn(const ListRows& before, const KxCellRange& shown, const SheetTexts& now,
                        const RowMoves& moves) {
  MovedColumn moved;
  for (int column = shown.leftColumn; column <= shown.rightColumn; ++column) {
    const auto place = static_cast<std::size_t>(column - shown.leftColumn);
    const auto row = rowOfFirstNumber(before, place, moves);
    if (!row) continue;
    const std::wstring& number = before[*row].texts[place];
    const int rowNow = shown.topRow + moves.to(static_cast<int>(*row));
    if (text::composed(textAt(now, {rowNow, column})) == number) continue;
    if (moved.told.empty())
      moved.told = text::format(L"%s isn't in column %s any more.", number, columnLetters(column));
    moved.isElsewhere = moved.isElsewhere || isInRow(now, rowNow, number);
  }
  return moved;
}
