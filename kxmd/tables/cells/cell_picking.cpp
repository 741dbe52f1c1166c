#include "tables/cells/cell_picking.h"

#include <algorithm>
#include <cmath>

#include "kxcore/coordinates.h"

namespace {

KxGePoint3d flatOn(const KxGeMatrix3d& toScreen, const KxGePoint3d& point) {
  const KxGePoint3d shown = toScreen * point;
  return {shown.x, shown.y, 0};
}

KxGeMatrix3d worldToScreen() { return vrtfWorld2Screen(nullptr, nullptr); }

class CellHitTest {
 public:
  CellHitTest(const KxDbTable& table, const KxGePoint3d& point, CellHitMode mode)
      : table_(table), point_(point), mode_(mode) {}

  TableCellHit run() {
    for (hit_.fragment = 0; hit_.fragment < breaks_.count(); ++hit_.fragment)
      if (isInFragment()) return hit_;
    return {};
  }

 private:
  bool isInFragment() {
    const KxArray<int>& own = breaks_.fragments[hit_.fragment];
    const auto first = own.isEmpty() ? std::nullopt : originOfCell(table_, axes_, *own.begin(), 0);
    if (!first) return false;
    const KxArray<int> above = breaks_.topLabelsOf(hit_.fragment),
                       below = breaks_.bottomLabelsOf(hit_.fragment);
    if (isInLabels(above, *first - axes_.advance * rowHeights(table_, above))) return true;
    for (const int row : own) {
      if (!isRowNear(row)) continue;
      for (int column = 0; column < table_.numColumns(); ++column) {
        const auto origin = originOfCell(table_, axes_, row, column);
        if (origin && isHit(row, column, *origin)) return true;
      }
    }
    return isInLabels(below, *first + axes_.advance * rowHeights(table_, own));
  }

  // False only when no cell of the row can be hit.
  bool isRowNear(int row) const {
    const auto start = isParallel_ ? originOfCell(table_, axes_, row, 0) : std::nullopt;
    if (!start) return true;
    const KxGePoint3d corner = toScreen_ * *start;
    const KxGeVector3d along = toScreen_ * (*start + axes_.direction * table_.width()) - corner,
                       across = toScreen_ * (*start + axes_.advance * table_.rowHeight(row)) - corner,
                       away = point_ - (corner + (along + across) * 0.5);
    return std::abs(away.x) <= (std::abs(along.x) + std::abs(across.x)) / 2 + reach_ &&
           std::abs(away.y) <= (std::abs(along.y) + std::abs(across.y)) / 2 + reach_;
  }

  bool isInLabels(const KxArray<int>& rows, const KxGePoint3d& start) {
    for (const int row : rows)
      for (int column = 0; column < table_.numColumns(); ++column)
        if (isHit(row, column,
                  cellCornersFromOrigin(table_, start, row, column, *rows.begin())[axes_.originCorner()]))
          return true;
    return false;
  }

  bool isHit(int row, int column, const KxGePoint3d& origin) {
    CellQuad quad{row, column, cellQuadFromCorner(table_, axes_, origin, row, column)};
    for (KxGePoint3d& corner : quad.corners) corner = flatOn(toScreen_, corner);
    hit_.isOnBorder = mode_ == CellHitMode::BordersFirst && isPointOnCellBorder(quad, point_);
    if (!hit_.isOnBorder && !isPointInCellQuad(quad, point_)) return false;
    hit_.row = row;
    hit_.column = column;
    return true;
  }

  const KxDbTable& table_;
  const KxGePoint3d point_;
  const CellHitMode mode_;
  const TableBreaks breaks_{table_};
  const TableAxes axes_{table_};
  const KxGeMatrix3d toScreen_ = worldToScreen();
  const bool isParallel_ = !toScreen_.entry[3][0] && !toScreen_.entry[3][1] && !toScreen_.entry[3][2];
  const double reach_ = pickSquareSize();
  TableCellHit hit_;
};

TableCellHit cellAt(const KxDbTable& table, const KxGePoint3d& point) {
  return hitTestTableCell(table, flatOn(worldToScreen(), point), CellHitMode::Cells);
}

// Where a drag from a cell of a fragment ends. It stays among the rows in which it began.
class CellDrag {
 public:
  CellDrag(const KxDbTable& table, int fragment, int firstRow)
      : table_(table), fragment_(fragment), breaks_(table), rows_(breaks_.rowsAround(fragment, firstRow)) {}

  // The block of the cell that is meant by a point, which may lie outside; none when no cell is.
  std::optional<TableCellRange> blockFor(const KxGePoint3d& point) {
    lastHit_ = cellAt(table_, point);
    if (const auto block = hitBlock()) return block;
    const auto outline = fragmentOutline(table_, breaks_, fragment_);
    if (!outline) return std::nullopt;
    lastHit_ = cellAt(table_, dragCrossingPoint(table_, *outline, point));
    return hitBlock();
  }

  // Of the corner of the fragment that lies nearest to the point.
  std::optional<TableCellRange> cornerBlock(const KxGePoint3d& point) const {
    const auto outline = fragmentOutline(table_, breaks_, fragment_);
    if (!outline) return std::nullopt;
    const int lastRow = table_.numRows() - 1, lastColumn = table_.numColumns() - 1;
    const std::pair<int, int> cells[] = {{0, 0}, {0, lastColumn}, {lastRow, 0}, {lastRow, lastColumn}};
    int nearest = 0;
    for (int i = 1; i < outline->corners.length(); ++i)
      if (outline->corners[i].distanceTo(point) < outline->corners[nearest].distanceTo(point)) nearest = i;
    return clamped(blockAt(table_, cells[nearest].first, cells[nearest].second), lastHit_.row);
  }

 private:
  std::optional<TableCellRange> hitBlock() const {
    if (!lastHit_.isInCell() || lastHit_.fragment != fragment_) return std::nullopt;
    return clamped(blockAt(table_, lastHit_.row, lastHit_.column), lastHit_.row);
  }

  TableCellRange clamped(TableCellRange block, int hitRow) const {
    if (rows_.contains(hitRow)) return block;
    if (block.topRow > rows_.last())
      block.topRow = block.bottomRow = rows_.last();
    else if (block.bottomRow < *rows_.begin())
      block.topRow = block.bottomRow = *rows_.begin();
    return block;
  }

  const KxDbTable& table_;
  const int fragment_;
  const TableBreaks breaks_;
  const KxArray<int> rows_;
  TableCellHit lastHit_;
};

}  // namespace

TableCellHit hitTestTableCell(const KxDbTable& table, const KxGePoint3d& screenPoint, CellHitMode mode) {
  return CellHitTest(table, screenPoint, mode).run();
}

bool pickTableCell(const KxDbTable& table, const TablePoints& points, TableCellRange& range, int& fragment) {
  const TableCellHit first = points.isEmpty() ? TableCellHit() : cellAt(table, points[0]);
  if (!first.isInCell()) return false;
  fragment = first.fragment;
  range = blockAt(table, first.row, first.column);
  if (points.length() < 2) return true;
  CellDrag drag(table, fragment, first.row);
  if (const auto block = drag.blockFor(points[1]))
    range = unionCellRanges(range, *block);
  else if (const auto corner = drag.cornerBlock(points[1]))
    range = extendCellRange(table, range, *corner, fragment);
  return true;
}

bool extendRangeByDrag(const KxDbTable& table, const TableCellRange& anchor, const TablePoints& points,
                       TableCellRange& range, int fragment) {
  constexpr double kShortestDrag = 15;  // in millimetres
  if (points.isEmpty()) return false;
  if (points.length() < 2 || points[0].distanceTo(points[1]) <= metricLength(kShortestDrag)) {
    range = anchor;
    return true;
  }
  const int shown = TableBreaks(table).fragmentShowingRow(anchor.topRow, fragment);
  const auto block = CellDrag(table, shown, anchor.topRow).blockFor(points[1]);
  if (block) range = unionCellRanges(anchor, *block);
  return block.has_value();
}

bool pickTableFragment(const KxDbTable& table, const KxGePoint3d& point, int& fragment) {
  const KxGeMatrix3d toScreen = worldToScreen();
  const TableBreaks breaks(table);
  for (int i = 0; i < breaks.count(); ++i) {
    const auto outline = fragmentOutline(table, breaks, i);
    if (!outline) continue;
    CellQuad quad{.corners = outline->corners};
    for (KxGePoint3d& corner : quad.corners) corner = flatOn(toScreen, corner);
    if (!isPointInCellQuad(quad, flatOn(toScreen, point))) continue;
    fragment = i;
    return true;
  }
  return false;
}
