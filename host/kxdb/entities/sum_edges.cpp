/*
 * Decides how far a sum reaches once lines of a table have moved or been added. The constructor
 * notes which lines hold numbers and which ranges their formulas add up; edge then walks over new
 * lines, and isOutside judges the first old line behind them. Cells are looked up at their new
 * places, while formulas still name the old ones.
 */
#include "host/kxdb/entities/sum_edges.h"

#include <algorithm>

#include "host/kxdb/entities/range_pieces.h"
#include "host/kxdb/entities/table_soundness.h"
#include "host/kxdb/fields/formula_fields.h"
#include "host/kxdb/fields/moved_cells.h"

// The parameter isNew has been moved from by then, so hasNumbers_ takes its length from the
// member, which is declared earlier.
SumEdges::SumEdges(const KxDbTable& table, const MovedLines& lines, std::vector<bool> isNew, int lastLine)
    : lines_(lines), isNew_(std::move(isNew)), lastLine_(lastLine), hasNumbers_(isNew_.size()) {
  for (const KxDbTableCell& cell : table.cells()) {
    const KxCellRange place = cellAt(cell.row, cell.column);
    if (!isRangeWithin(place, lines_.within) || !hasWeight(&cell)) continue;
    const int line = place.*lines_.first;
    hasNumbers_[static_cast<std::size_t>(line)] = true;
    if (const KxDbField* formula = soleFieldOf(table, cell.row, cell.column))
      for (const NamedByFormula& named : cellsNamedBy(*formula))
        if (named.isCounted && named.table == table.objectId()) summedUp_[line].push_back(named.cells);
  }
}

int SumEdges::edge(int line, int step, const std::vector<KxCellRange>& sum) const {
  // If 5 is the last line counted, 6 and 7 are new and 8 is empty, the result is 7. If 8 holds a
  // number that the sum leaves out, or the list ends after 7, it stays 5.
  int next = line + step;
  const auto isInside = [&] { return next >= lines_.within.*lines_.first && next <= lastLine_; };
  while (isInside() && isNew_[static_cast<std::size_t>(next)]) next += step;
  return isInside() && isOutside(next, sum) ? next - step : line;
}

// A heading, an empty line, or the sum itself with what stands beside it. The first line is a heading, also
// where it has years, say.
bool SumEdges::isOutside(int line, const std::vector<KxCellRange>& sum) const {
  const int first = lines_.within.*lines_.first;
  const auto isCounted = [&](const KxCellRange& range) {
    for (int before = range.*lines_.first; before <= range.*lines_.last; ++before) {
      const bool hasMoved = before >= first && before <= lines_.within.*lines_.last;
      if (line == (hasMoved ? first + lines_.to[static_cast<std::size_t>(before - first)] : before))
        return true;
    }
    return false;
  };
  if (std::any_of(sum.begin(), sum.end(), isCounted)) return false;
  if (!hasNumbers_[static_cast<std::size_t>(line)] || (line == first && lines_.to.front() == 0)) return true;
  // A line that adds up one of the same ranges is a sum itself, so its number isn't one left out.
  const auto summed = summedUp_.find(line);
  return summed != summedUp_.end() && std::find_first_of(summed->second.begin(), summed->second.end(),
                                                         sum.begin(), sum.end()) != summed->second.end();
}
