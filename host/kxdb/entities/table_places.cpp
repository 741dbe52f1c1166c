/*
 * Turns cells into points and points back into cells. Both ways go through TableFrame, which gives
 * the origin and the two directions of the table, and through the grid, where a part has an offset
 * along the rows and a band a start across them. Distances count in the direction in which rows
 * advance, so top and bottom change places when rows run upward.
 */
#include <cmath>

#include "host/kxdb/entities/cell_texts.h"
#include "host/kxdb/entities/table_grid.h"
#include "platform/machine/call_log.h"
#include "platform/machine/machine.h"

// Where the cells of a table lie, and which of them lies at a point.

Kstx::ErrorStatus KxDbTable::getCellExtents(int row, int column, bool, KxArray<KxGePoint3d>& corners) const {
  if (!has(row, column)) return Kstx::eOutOfRange;
  // A row can be shown in several parts; the answer is its place in the part where it is an own
  // row, not a repeated one.
  const int fragment = grid().fragmentOf(row);
  const TableGrid::Band& own = grid().ownRows(fragment);
  const double left = grid().fragments[static_cast<std::size_t>(fragment)].offset +
                      grid().columnsBetween(0, column),
               near = own.start + grid().rowsBetween(own.first, row), width = columnWidth(column),
               far = near + rowHeight(row);
  const bool runsUp = flowDirection() == kRowsRunUp;
  const double top = runsUp ? far : near, bottom = runsUp ? near : far;
  const TableFrame frame(*this);
  // The order is top left, top right, bottom left, bottom right, which doesn't run around the
  // cell.
  corners = {frame.at(left, top), frame.at(left + width, top), frame.at(left, bottom),
             frame.at(left + width, bottom)};
  return Kstx::eOk;
}

Kstx::ErrorStatus KxDbTable::getCorners(KxArray<KxGePoint3d>& corners) const {
  // Measures the first part only: the start of its last band plus the rows of that band.
  const TableGrid::Band& last = grid().fragments.front().bands.back();
  const double height = last.start + grid().rowsBetween(last.first, last.last + 1);
  const bool runsUp = flowDirection() == kRowsRunUp;
  const double top = runsUp ? height : 0, bottom = runsUp ? 0 : height;
  const TableFrame frame(*this);
  corners = {frame.at(0, top), frame.at(width(), top), frame.at(0, bottom), frame.at(width(), bottom)};
  return Kstx::eOk;
}

void KxDbTable::finishEdit() const {
  Machine::current().calls.add(L"KxDbTable::finishEdit", L"%x", objectId().handle());
}

bool KxDbTable::hitTest(const KxGePoint3d& point, const KxGeVector3d& viewDirection, double xTolerance,
                        double yTolerance, int& row, int& column, int& content, HitItem& item) const {
  row = column = content = -1;
  item = kHitNone;
  const TableFrame frame(*this);
  const KxGeVector3d up = normal().normal();
  const double slant = viewDirection.dotProduct(up);
  // A view along the table's plane never meets it, and the division below would fail.
  if (slant == 0) return false;
  // Slides the point along the view onto the plane. For a point 5 above the origin, seen straight
  // down, the quotient is 5 / -1 = -5, and taking away -5 times the view leaves zero.
  const KxGeVector3d away =
      point - frame.origin - viewDirection * ((point - frame.origin).dotProduct(up) / slant);
  const double along = away.dotProduct(frame.direction), down = away.dotProduct(frame.advance);
  for (const TableGrid::Fragment& fragment : grid().fragments) {
    const double x = along - fragment.offset;
    if (x < -xTolerance || x > width() + xTolerance) continue;
    for (const TableGrid::Band& band : fragment.bands) {
      const double y = down - band.start;
      if (y < -yTolerance || y > grid().rowsBetween(band.first, band.last + 1) + yTolerance) continue;
      // With rows 10 high, y = 12 passes the first row and stops in the second. The last row and
      // column also take what lies beyond them within the tolerance.
      row = band.first;
      while (row < band.last && y > grid().rowsBetween(band.first, row + 1)) ++row;
      column = 0;
      while (column < numColumns() - 1 && x > grid().columnsBetween(0, column + 1)) ++column;
      // Row and column can be both input and output, since they are passed by value. They stay as
      // they are when the cell isn't merged.
      isMergedCell(row, column, &row, nullptr, &column, nullptr);
      content = 0;
      item = kHitCell;
      return true;
    }
  }
  return false;
}
