#include "host/links/moved_columns.h"

#include "kxdb/cell_names.h"
#include "strings/composed.h"
#include "strings/format.h"

namespace {

// The row that a column is known by; none below a heading in words.
std::optional<int> tellingRow(const ListRows& rows, std::size_t column, const RowMoves& moves) {
  for (std::size_t row = 0; row < rows.size() && rows[row].words[column].empty(); ++row)
    if (!rows[row].texts[column].empty() && moves.isFound(static_cast<int>(row)))
      return static_cast<int>(row);
  return std::nullopt;
}

}  // namespace

std::wstring movedColumn(const ListRows& before, const KxCellRange& shown, const SheetTexts& now,
                         const RowMoves& moves) {
  for (int column = shown.leftColumn; column <= shown.rightColumn; ++column) {
    const auto place = static_cast<std::size_t>(column - shown.leftColumn);
    const auto row = tellingRow(before, place, moves);
    if (!row) continue;
    const std::vector<std::wstring>& earlier = before[static_cast<std::size_t>(*row)].texts;
    const int rowNow = shown.topRow + moves.to(*row);
    if (text::composed(textAt(now, {rowNow, column})) == earlier[place]) continue;
    for (auto cell = now.lower_bound({rowNow, 0}); cell != now.end() && cell->first.first == rowNow; ++cell) {
      const int other = cell->first.second;
      const bool wasThere = other >= shown.leftColumn && other <= shown.rightColumn &&
                            earlier[static_cast<std::size_t>(other - shown.leftColumn)] == earlier[place];
      if (!wasThere && text::composed(cell->second) == earlier[place])
        return text::format(L"%s has gone from column %s to %s.", earlier[place], columnLetters(column),
                            columnLetters(other));
    }
  }
  return {};
}
