#include "host/kxdb/fields/earlier_cells.h"

#include <algorithm>
#include <map>
#include <set>

#include "host/kxdb/entities/kept_cells.h"
#include "kxdb/table.h"

namespace {

using Parts = std::vector<std::shared_ptr<KeptCellPart>>;
using CellsByPlace = std::map<EarlierCells::Place, KxDbTableCell>;

CellsByPlace cellsOutside(const Parts& parts, const Parts& common) {
  const std::set<std::shared_ptr<KeptCellPart>> left(common.begin(), common.end());
  CellsByPlace cells;
  for (const auto& part : parts)
    if (!left.contains(part))
      for (KxDbTableCell& cell : part->cells()) {
        const EarlierCells::Place place(cell.row, cell.column);
        cells.emplace(place, std::move(cell));
      }
  return cells;
}

// Formulas read the first content, in the cell's format.
bool readsAlike(const KxDbTableCell& cell, const KxDbTableCell& other) {
  if (cell.contents.isEmpty() || other.contents.isEmpty())
    return cell.contents.isEmpty() == other.contents.isEmpty();
  const KxDbCellContent &content = cell.contents[0], &otherContent = other.contents[0];
  return content.type == otherContent.type && content.field == otherContent.field &&
         content.value == otherContent.value && cell.dataType == other.dataType &&
         cell.unitType == other.unitType && cell.format == other.format;
}

}  // namespace

EarlierCells::EarlierCells(const KxDbTable* table) {
  if (!table) return;
  rows_ = table->numRows();
  columns_ = table->numColumns();
  cells_ = table->cells().kept();
}

std::optional<std::vector<EarlierCells::Place>> EarlierCells::changesTo(const EarlierCells& now) const {
  if (rows_ != now.rows_ || columns_ != now.columns_) return std::nullopt;
  if (!cells_) return std::vector<Place>();
  const Parts &before = static_cast<const KeptCells&>(*cells_).parts,
              &after = static_cast<const KeptCells&>(*now.cells_).parts;
  CellsByPlace earlier = cellsOutside(before, after);
  std::vector<Place> changes;
  for (const auto& [place, cell] : cellsOutside(after, before)) {
    const auto found = earlier.extract(place);
    const KxDbTableCell was = found.empty() ? KxDbTableCell() : found.mapped();
    if (!readsAlike(was, cell)) changes.push_back(place);
  }
  for (const auto& [place, cell] : earlier)
    if (!readsAlike(cell, KxDbTableCell())) changes.push_back(place);
  return changes;
}
