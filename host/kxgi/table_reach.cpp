#include "host/kxgi/table_reach.h"

#include <algorithm>
#include <tuple>

#include "host/kxdb/references/external_drawings.h"
#include "host/kxgi/picture.h"

namespace {

KxGeMatrix3d toWorld(const KxDbTable& table) {
  const TableFrame frame(table);
  return KxGeMatrix3d::alignment(frame.origin, frame.direction, frame.advance, table.normal().normal());
}

// Whether a merged block is cut where the table is broken.
bool isAnyBlockCut(const KxDbTable& table) {
  std::set<int> borders;
  for (const TableGrid::Fragment& fragment : table.grid().fragments)
    for (const TableGrid::Band& band : fragment.bands) borders.insert(band.first);
  return std::any_of(table.merges().begin(), table.merges().end(), [&](const KxCellRange& block) {
    const auto next = borders.upper_bound(block.topRow);
    return next != borders.end() && *next <= block.bottomRow;
  });
}

// Those that only one of the two has.
std::vector<KxCellRange> unlike(const KxArray<KxCellRange>& some, const KxArray<KxCellRange>& others) {
  if (some == others) return {};
  const auto isBefore = [](const KxCellRange& a, const KxCellRange& b) {
    return std::tie(a.topRow, a.leftColumn, a.bottomRow, a.rightColumn) <
           std::tie(b.topRow, b.leftColumn, b.bottomRow, b.rightColumn);
  };
  std::vector<KxCellRange> first(some.begin(), some.end()), second(others.begin(), others.end()), apart;
  std::sort(first.begin(), first.end(), isBefore);
  std::sort(second.begin(), second.end(), isBefore);
  std::set_symmetric_difference(first.begin(), first.end(), second.begin(), second.end(),
                                std::back_inserter(apart), isBefore);
  return apart;
}

}  // namespace

TableReach::Basis::Basis(const KxDbTable& table)
    : columns(table.columns()),
      style(table.tableStyle()),
      direction(table.direction()),
      normal(table.normal()),
      flow(table.flowDirection()),
      scale(table.styleScale()) {}

std::vector<bool> TableReach::staleRows(const KxDbTable& table,
                                        const std::set<KxDbObjectId>& changedFields) const {
  const int count = table.numRows();
  std::vector<bool> isStale(static_cast<std::size_t>(count), false);
  const auto note = [&](int first, int last) {
    for (int row = first; row <= std::min(last, count - 1); ++row) isStale[static_cast<std::size_t>(row)] = true;
  };
  for (int row = 0; row < count; ++row)
    if (row >= lines_.length() || lines_[row] != table.rows()[row]) note(row, row);
  for (const auto& [first, last] : table.cells().rowsApartFrom(cells_)) note(first, last);
  for (const KxCellRange& block : unlike(table.merges(), merges_)) note(block.topRow, block.bottomRow);
  for (const KxDbObjectId id : changedFields)
    if (const auto found = rowsOfFields_.find(id); found != rowsOfFields_.end())
      note(found->second, found->second);
  for (const int row : withBlocks_) note(row, row);
  // What a merged block shows hangs on all its rows.
  for (const KxCellRange& block : table.merges())
    for (int row = block.topRow + 1; row <= block.bottomRow; ++row)
      if (isStale[static_cast<std::size_t>(row)]) note(block.topRow, block.topRow);
  return isStale;
}

bool TableReach::follow(const KxDbTable& table, const std::set<KxDbObjectId>& changedFields) {
  if (table.grid().fragments.size() > 1 && isAnyBlockCut(table)) return false;
  if (const Basis basis(table); basis_ != basis) {
    *this = {};
    basis_ = basis;
  }
  const std::vector<bool> isStale = staleRows(table, changedFields);
  rows_.resize(isStale.size());
  for (int row = 0; row < table.numRows(); ++row)
    if (isStale[static_cast<std::size_t>(row)] && !look(table, row)) return false;
  withBlocks_.erase(withBlocks_.lower_bound(table.numRows()), withBlocks_.end());
  withOwnLines_.erase(withOwnLines_.lower_bound(table.numRows()), withOwnLines_.end());
  lines_ = table.rows();
  merges_ = table.merges();
  cells_ = table.cells();
  return true;
}

// As if the table weren't broken.
bool TableReach::look(const KxDbTable& table, int row) {
  const TableGrid::Band all{0, table.numRows() - 1, 0};
  withBlocks_.erase(row);
  withOwnLines_.erase(row);
  const KxArray<KxDbTableCell>& cells = table.cells();
  for (auto cell = cells.from(row); cell != cells.end() && cell->row == row; ++cell) {
    if (!cell->edges.isEmpty()) withOwnLines_.insert(row);
    for (const KxDbCellContent& content : cell->contents) {
      if (!content.field.isNull()) rowsOfFields_[content.field] = row;
      if (content.type == KxDb::kCellContentBlock) withBlocks_.insert(row);
    }
  }
  Picture picture{KxGsView()};
  TablePicture(table, picture).drawCells(0, all, row);
  const KxGeMatrix3d toTable = toWorld(table).inverse();
  const KxGeVector3d start{0, table.grid().rowsBetween(0, row), 0};
  Box& box = rows_[static_cast<std::size_t>(row)] = {};
  for (const Picture::Element& element : picture.elements())
    for (const KxGePoint3d& point : element.points) box.add(toTable * point - start);
  return !picture.dependsOnView();
}

Box TableReach::boxIn(const TableGrid& grid, const TableGrid::Fragment& fragment, const TableGrid::Band& band,
                      int row) const {
  Box box = rows_[static_cast<std::size_t>(row)];
  if (box.isEmpty()) return box;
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
    box.add({fragment.offset, 0, 0});
    box.add({fragment.offset + grid.width(), last.start + grid.rowsBetween(last.first, last.last + 1), 0});
    for (const TableGrid::Band& band : fragment.bands)
      for (int row = band.first; row <= band.last; ++row) box.add(boxIn(grid, fragment, band, row));
  }
  const BoxTransform place(toWorld(table));
  // Lines may be hidden.
  return {place(box), place.keepsAxes() && withOwnLines_.empty()};
}

RowTest TableReach::rowsWithin(const KxDbTable& table,
                               const std::function<bool(const EntityBox&)>& matters) const {
  return [this, &grid = table.grid(), place = BoxTransform(toWorld(table)), matters](
             const TableGrid::Fragment& fragment, const TableGrid::Band& band, int row) {
    const Box box = boxIn(grid, fragment, band, row);
    return !box.isEmpty() && matters(EntityBox{place(box)});
  };
}
