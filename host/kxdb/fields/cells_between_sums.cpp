#include "host/kxdb/fields/cells_between_sums.h"

#include <algorithm>
#include <map>
#include <vector>

#include "host/kxdb/drawing_state.h"
#include "host/kxdb/entities/range_pieces.h"
#include "host/kxdb/entities/table_soundness.h"
#include "host/kxdb/fields/formula_fields.h"
#include "host/kxdb/fields/moved_cells.h"
#include "kxdb/database.h"
#include "kxdb/field.h"
#include "kxdb/table.h"

namespace {

class CellsBetweenSums {
 public:
  explicit CellsBetweenSums(const KxDbTable& table) : table_(table) {
    std::map<KxDbObjectId, int> rows;
    for (const KxDbTableCell& cell : table.cells())
      if (const KxDbField* formula = soleFieldOf(table, cell.row, cell.column))
        rows.emplace(formula->objectId(), cell.row);
    for (const KxDbObjectId id : table.database()->state().fields) {
      const auto* formula = liveObject<KxDbField>(id);
      if (!formula) continue;
      const auto row = rows.find(id);
      for (const bool isSum : {true, false})
        for (const auto& [named, cells] : isSum ? countedBy(*formula) : namedAlone(*formula)) {
          // What is worked out beside a part, such as its weight, is no total of several.
          const bool isBeside =
              row != rows.end() && cells.topRow == row->second && cells.bottomRow == row->second;
          if (named == table.objectId() && !isBeside) add({id, cells, isSum});
        }
    }
  }

  CellPlaces among(const CellPlaces& places) {
    for (const auto& [row, column] : places)
      if (uses_.contains(column)) lookAround(row, column);
    return std::move(found_);
  }

 private:
  struct Use {
    KxDbObjectId formula;
    KxCellRange cells;
    bool isSum;  // down a column
  };

  void add(Use use) {
    const KxCellRange& cells = use.cells;
    use.isSum = use.isSum && (cells.topRow < cells.bottomRow || cells.leftColumn == cells.rightColumn);
    if (use.isSum) sums_.insert(use.formula);
    const int last = std::min(cells.rightColumn, table_.numColumns() - 1);
    for (int column = cells.leftColumn; column <= last; ++column) uses_[column].push_back(use);
  }

  void lookAround(int row, int column) {
    if (seen_.contains({row, column}) || !isLeftOut(row, column)) return;
    int above = row - 1, below = row + 1;
    while (isLeftOut(above, column)) --above;
    while (isLeftOut(below, column)) ++below;
    CellPlaces between;
    for (int each = above + 1; each < below; ++each) between.emplace(each, column);
    seen_.insert(between.begin(), between.end());
    const auto before = sumsOver(above, column), behind = sumsOver(below, column);
    // Who leaves out something within a sum does so on purpose.
    const bool isWithinOne = std::any_of(before.begin(), before.end(),
                                         [&](const KxDbObjectId& sum) { return behind.contains(sum); });
    if (!before.empty() && !behind.empty() && !isWithinOne) found_.merge(between);
  }

  bool isLeftOut(int row, int column) const {
    if (!hasWeight(table_.findCell(row, column))) return false;
    const KxDbField* formula = soleFieldOf(table_, row, column);
    const std::vector<Use>& uses = uses_.at(column);
    return !(formula && sums_.contains(formula->objectId())) &&
           std::none_of(uses.begin(), uses.end(),
                        [&](const Use& use) { return isRangeWithin(cellAt(row, column), use.cells); });
  }

  std::set<KxDbObjectId> sumsOver(int row, int column) const {
    std::set<KxDbObjectId> sums;
    for (const Use& use : uses_.at(column))
      if (use.isSum && isRangeWithin(cellAt(row, column), use.cells)) sums.insert(use.formula);
    return sums;
  }

  const KxDbTable& table_;
  std::set<KxDbObjectId> sums_;
  std::map<int, std::vector<Use>> uses_;  // by columns
  CellPlaces seen_, found_;
};

// Formulas come with the rows of a list. What stands at the end of a column is between nothing, which is most
// of what somebody fills in one after the other.
CellPlaces placesToLookAt(const KxDbTable& table, const CellPlaces& entered) {
  CellPlaces places = entered;
  std::set<int> rows;
  for (const auto& [row, column] : entered)
    if (table.isLinked(row, column)) rows.insert(row);
  for (const int row : rows)
    for (int column = 0; column < table.numColumns(); ++column)
      if (soleFieldOf(table, row, column)) places.emplace(row, column);
  std::erase_if(places, [&](const auto& place) {
    const auto [row, column] = place;
    return !hasWeight(table.findCell(row, column)) || table.numContents(row - 1, column) == 0 ||
           table.numContents(row + 1, column) == 0;
  });
  return places;
}

}  // namespace

CellPlaces cellsBetweenSums(const KxDbTable& table, const CellPlaces& entered) {
  const CellPlaces places = placesToLookAt(table, entered);
  return places.empty() ? CellPlaces() : CellsBetweenSums(table).among(places);
}
