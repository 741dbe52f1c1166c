/*
 * Works out where the cells and the fragments of a table lie, and whether a point hits them.
 * TableAxes supplies the directions in which columns and rows follow each other; positions come
 * from stepping along them by sums of widths and heights. The corners are built in two orders, row
 * by row or around the cell, and the tests depend on which one they get.
 */
#include "tables/cells/cell_geometry.h"

#include <algorithm>
#include <cmath>

#include "access/current_document.h"
#include "access/point_order.h"
#include "access/variables.h"
#include "kxdb/database.h"

// The advance is computed from the other three members, so they must be declared before it. With
// direction (1, 0, 0) and normal (0, 0, 1) the cross product is (0, 1, 0), which is turned to (0,
// -1, 0) when rows run down.
TableAxes::TableAxes(const KxDbTable& table)
    : rowsRunDown(table.flowDirection() == KxDbTable::kRowsRunDown),
      direction(table.direction().normal()),
      normal(table.normal()),
      advance(normal.crossProduct(direction).normal() * (rowsRunDown ? -1 : 1)) {}

// Both ends are included, and a last row before the first gives 0. Callers rely on that when they
// pass row - 1 for the very first row.
double rowHeights(const KxDbTable& table, int first, int last) {
  double sum = 0;
  for (int row = first; row <= last; ++row) sum += table.rowHeight(row);
  return sum;
}

// Looks only at the first and last entry, so the rows must be an unbroken ascending run: 3, 4, 5
// adds up rows 3 to 5.
double rowHeights(const KxDbTable& table, const KxArray<int>& rows) {
  return rows.isEmpty() ? 0 : rowHeights(table, *rows.begin(), rows.last());
}

double columnWidths(const KxDbTable& table, int first, int last) {
  double sum = 0;
  for (int column = first; column <= last; ++column) sum += table.columnWidth(column);
  return sum;
}

std::optional<KxGePoint3d> originOfCell(const KxDbTable& table, const TableAxes& axes, int row, int column) {
  TablePoints extents;
  if (table.getCellExtents(row, column, true, extents) != Kstx::eOk) return std::nullopt;
  return extents[axes.originCorner()];
}

// The start is the corner where firstRow and column 0 begin. A negative row or column gives no
// corners.
TablePoints cellCornersFromOrigin(const KxDbTable& table, const KxGePoint3d& start, int row, int column,
                                  int firstRow) {
  if (row < 0 || column < 0) return TablePoints();
  const TableAxes axes(table);
  // With rows 10 high and columns 30 wide, row 2 and column 1 lie 20 along the advance and 30
  // along the direction, counted from row 0.
  const KxGePoint3d near = start + axes.advance * rowHeights(table, firstRow, row - 1) +
                           axes.direction * columnWidths(table, 0, column - 1);
  const KxGePoint3d far = near + axes.advance * table.rowHeight(row);
  const KxGeVector3d along = axes.direction * table.columnWidth(column);
  // Both cases give the upper pair first and then the lower one, each in the table's direction.
  // This is not a path around the cell.
  if (axes.rowsRunDown) return {near, near + along, far, far + along};
  return {far, far + along, near, near + along};
}

TablePoints cellQuadFromCorner(const KxDbTable& table, const TableAxes& axes, const KxGePoint3d& origin,
                               int row, int column) {
  if (row < 0 || column < 0) return TablePoints();
  const KxGeVector3d across = axes.advance * table.rowHeight(row);
  const KxGeVector3d along = axes.direction * table.columnWidth(column);
  // Unlike above, these corners run around the cell: lower start, upper start, upper end, lower
  // end.
  if (axes.rowsRunDown) return {origin + across, origin, origin + along, origin + along + across};
  return {origin, origin + across, origin + along + across, origin + along};
}

bool isPointInCellQuad(const CellQuad& quad, const KxGePoint3d& point) {
  TablePoints corners = quad.corners;
  // The corners may come in any order, but the polygon test needs them in sequence around the
  // cell, so they are sorted first.
  return sortPointsAroundPivot(corners) && isPointInConvexPolygon(point, corners);
}

bool isPointInConvexPolygon(const KxGePoint3d& point, const TablePoints& polygon) {
  constexpr double kNothing = 1e-7;
  const int count = polygon.length();
  const auto next = [&](int i) { return polygon[(i + 1) % count]; };
  // Points on the border count as inside. They must be caught here, since the loop below refuses a
  // product near 0.
  for (int i = 0; i < count; ++i)
    if (isPointOnSegment(polygon[i], next(i), point, kNothing)) return true;
  for (int i = 0; i < count; ++i) {
    const KxGeVector3d edge = next(i) - polygon[i], away = point - polygon[i];
    // The point has to lie left of every edge, so the corners must run counter-clockwise. For the
    // edge from (0, 0) to (2, 0) and the point (1, 1) the product is 2.
    if (edge.x * away.y - edge.y * away.x < kNothing) return false;
  }
  return count > 0;
}

// An aperture that is missing or not above 0 counts as 1, so the square always has a size.
double pickSquareSize() {
  const int aperture = integerVariable(L"APERTURE").value_or(0);
  return aperture > 0 ? aperture : 1;
}

// Joins each corner to the next and the last to the first, so the corners must run around the
// cell; in row order, diagonals would be tested as well.
bool isPointOnCellBorder(const CellQuad& quad, const KxGePoint3d& point) {
  const double size = pickSquareSize();
  const int count = quad.corners.length();
  for (int i = 0; i < count; ++i)
    if (segmentCrossesPickSquare(point, size, quad.corners[i], quad.corners[(i + 1) % count])) return true;
  return false;
}

bool segmentCrossesPickSquare(const KxGePoint3d& middle, double size, const KxGePoint3d& start,
                              const KxGePoint3d& end) {
  if (size <= 0) return false;
  const double half = size / 2;
  const auto isInside = [&](const KxGePoint3d& point) {
    return std::abs(point.x - middle.x) < half && std::abs(point.y - middle.y) < half;
  };
  // A segment wholly inside the square does not count as crossing it.
  if (isInside(start) && isInside(end)) return false;
  // The part of the segment between the square's sides, first across, then up.
  double from = 0, to = 1;
  // Narrows the part between from and to, given as fractions of the segment. From 0 to 10, a
  // square of size 2 around 5 leaves 0.4 to 0.6. A segment parallel to the sides can't be divided
  // by its extent, so only its distance counts.
  const auto cut = [&](double at, double along, double centre) {
    if (along == 0) return std::abs(at - centre) <= half;
    const double a = (centre - half - at) / along, b = (centre + half - at) / along;
    from = std::max(from, std::min(a, b));
    to = std::min(to, std::max(a, b));
    return from <= to;
  };
  // The second cut works on what the first has left, so both directions must overlap in the same
  // part.
  return cut(start.x, end.x - start.x, middle.x) && cut(start.y, end.y - start.y, middle.y);
}

std::optional<FragmentOutline> fragmentOutline(const KxDbTable& table, const TableBreaks& breaks,
                                               int fragment) {
  const KxArray<int>& own = breaks.fragments[fragment];
  const TableAxes axes(table);
  const auto first = own.isEmpty() ? std::nullopt : originOfCell(table, axes, *own.begin(), 0);
  if (!first) return std::nullopt;
  const double above = rowHeights(table, breaks.topLabelsOf(fragment));
  FragmentOutline outline;
  // The repeated labels lie before the fragment's own rows. With labels of 8, rows of 30 and
  // bottom labels of 5, the outline starts 8 before the first row and is 43 high.
  outline.start = *first - axes.advance * above;
  outline.width = table.width();
  outline.height = above + rowHeights(table, own) + rowHeights(table, breaks.bottomLabelsOf(fragment));
  const KxGeVector3d along = axes.direction * outline.width, across = axes.advance * outline.height;
  outline.corners = {outline.start, outline.start + along, outline.start + across,
                     outline.start + across + along};
  return outline;
}

KxGePoint3d dragCrossingPoint(const KxDbTable& table, const FragmentOutline& outline,
                              const KxGePoint3d& end) {
  static constexpr double kInside = 0.0001;
  const TableAxes axes(table);
  const auto within = [](double length, double most) {
    // Below twice the margin the limits of clamp would cross, which is undefined, so the middle is
    // taken. For a length of 10, 12 becomes 9.9999 and -3 becomes 0.0001.
    return most < 2 * kInside ? most / 2 : std::clamp(length, kInside, most - kInside);
  };
  const KxGeVector3d away = end - outline.start;
  return outline.start + axes.direction * within(away.dotProduct(axes.direction), outline.width) +
         axes.advance * within(away.dotProduct(axes.advance), outline.height);
}

double metricLength(double millimetres) {
  constexpr double kMillimetresInInch = 25.4;
  const KxDbDatabase* drawing = currentDrawing();
  // Only a drawing whose measurement is 0 is taken to be in inches: 25.4 becomes 1. Without a
  // drawing the length stays in millimetres.
  return drawing && !drawing->measurement() ? millimetres / kMillimetresInInch : millimetres;
}
