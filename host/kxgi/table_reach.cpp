/*
 * Keeps the reach of each row of a table, measured from the row's own start, so that rows which
 * only moved needn't be drawn again. follow() brings the rows up to date by drawing the changed
 * ones into a picture. box() and rowsWithin() then put the stored reaches where the breaks of the
 * table place them. Both rely on a follow() that returned true for the table as it is now.
 */
#include "host/kxgi/table_reach.h"

#include <algorithm>

#include "host/kxgi/picture.h"

namespace {

KxGeMatrix3d toWorld(const KxDbTable& table) {
  // In these coordinates x runs along the rows and y from one row to the next.
  const TableFrame frame(table);
  return KxGeMatrix3d::alignment(frame.origin, frame.direction, frame.advance, table.normal().normal());
}

// Whether a merged block is cut where the table is broken.
bool isAnyBlockCut(const KxDbTable& table) {
  std::set<int> borders;
  for (const TableGrid::Fragment& fragment : table.grid().fragments)
    for (const TableGrid::Band& band : fragment.bands) borders.insert(band.first);
  return std::any_of(table.merges().begin(), table.merges().end(), [&](const KxCellRange& block) {
    // Looks for the first border after the block's top row; a block that begins at a border isn't
    // cut by it. With borders at 0 and 5, rows 3 to 6 are cut, rows 5 to 7 aren't.
    const auto next = borders.upper_bound(block.topRow);
    return next != borders.end() && *next <= block.bottomRow;
  });
}

}  // namespace

bool TableReach::isStale(const Row& row, const std::set<KxDbObjectId>& changedFields) const {
  // Nothing here tells when the content of a block changes, so such rows are looked at every time.
  return row.showsBlocks ||
         (!changedFields.empty() && std::any_of(row.fields.begin(), row.fields.end(),
                                                [&](KxDbObjectId id) { return changedFields.contains(id); }));
}

bool TableReach::follow(const KxDbTable& table, const std::set<KxDbObjectId>& changedFields) {
  // Rows are measured as if the table were whole, which says nothing about the pieces of a cut
  // block.
  if (table.grid().fragments.size() > 1 && isAnyBlockCut(table)) return false;
  // Gives the earlier number of each present row. With a row inserted after the first of three,
  // that is 0, kNone, 1, 2.
  const std::vector<int> earlier = earlier_.find(table);
  std::vector<Row> rows(earlier.size());
  for (std::size_t i = 0; i < rows.size(); ++i) {
    const Row* before =
        earlier[i] == EarlierRows::kNone ? nullptr : &rows_[static_cast<std::size_t>(earlier[i])];
    if (before && !isStale(*before, changedFields))
      rows[i] = *before;
    else if (!look(table, static_cast<int>(i), rows[i]))
      return false;
  }
  // The numbers in earlier_ are indices into rows_, so both move on together, and only once each
  // row has succeeded.
  rows_ = std::move(rows);
  earlier_.keep(table);
  return true;
}

// As if the table weren't broken.
bool TableReach::look(const KxDbTable& table, int number, Row& row) {
  const KxArray<KxDbTableCell>& cells = table.cells();
  auto cell = cells.from(number);
  // A row without cells keeps an empty reach, which is a valid result.
  if (cell == cells.end() || cell->row != number) return true;
  for (; cell != cells.end() && cell->row == number; ++cell) {
    row.hasOwnLines = row.hasOwnLines || !cell->edges.isEmpty();
    for (const KxDbCellContent& content : cell->contents) {
      if (!content.field.isNull()) row.fields.push_back(content.field);
      row.showsBlocks = row.showsBlocks || content.type == KxDb::kCellContentBlock;
    }
  }
  Picture picture{KxGsView()};
  // One band from the first row to the last stands for the unbroken table, but only this row is
  // drawn.
  TablePicture(table, picture).drawCells(0, {0, table.numRows() - 1, 0}, number);
  const KxGeMatrix3d toTable = toWorld(table).inverse();
  const KxGeVector3d start{0, table.grid().rowsBetween(0, number), 0};
  for (const Picture::Element& element : picture.elements())
    for (const KxGePoint3d& point : element.points) row.reach.add(toTable * point - start);
  // What depends on the view was measured for a default one and wouldn't hold in others.
  return !picture.dependsOnView();
}

Box TableReach::boxIn(const TableGrid& grid, const TableGrid::Fragment& fragment, const TableGrid::Band& band,
                      int row) const {
  Box box = rows_[static_cast<std::size_t>(row)].reach;
  if (box.isEmpty()) return box;
  // With offset 100, a band that starts at 10 with row 5, and rows 4 high, row 7 starts at (100,
  // 18).
  const KxGeVector3d start{fragment.offset, band.start + grid.rowsBetween(band.first, row), 0};
  box.least = box.least + start;
  box.most = box.most + start;
  return box;
}

EntityBox TableReach::box(const KxDbTable& table) const {
  const TableGrid& grid = table.grid();
  Box box;
  for (const TableGrid::Fragment& fragment : grid.fragments) {
    const TableGrid::Band& last = fragment.bands.back();
    // The grid itself counts even where cells show nothing; the rows then add what sticks out of
    // it.
    box.add({fragment.offset, 0, 0});
    box.add({fragment.offset + grid.width(), last.start + grid.rowsBetween(last.first, last.last + 1), 0});
    for (const TableGrid::Band& band : fragment.bands)
      for (int row = band.first; row <= band.last; ++row) box.add(boxIn(grid, fragment, band, row));
  }
  const BoxTransform place(toWorld(table));
  // Lines may be hidden.
  const bool hasOwnLines =
      std::any_of(rows_.begin(), rows_.end(), [](const Row& row) { return row.hasOwnLines; });
  return {place(box), place.keepsAxes() && !hasOwnLines};
}

RowTest TableReach::rowsWithin(const KxDbTable& table,
                               const std::function<bool(const EntityBox&)>& matters) const {
  // The test refers to this object and to the table's grid, so it mustn't outlive either. The
  // transform is worked out once for all rows.
  return [this, &grid = table.grid(), place = BoxTransform(toWorld(table)), matters](
             const TableGrid::Fragment& fragment, const TableGrid::Band& band, int row) {
    const Box box = boxIn(grid, fragment, band, row);
    return !box.isEmpty() && matters(EntityBox{place(box)});
  };
}
