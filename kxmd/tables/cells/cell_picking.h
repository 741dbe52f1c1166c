#pragma once

#include "tables/cells/cell_geometry.h"
#include "tables/cells/cell_ranges.h"

// What lies at a point on the screen; all -1 when there is nothing.
struct TableCellHit {
  int row = -1;
  int column = -1;
  int fragment = -1;
  bool isOnBorder = false;

  bool isInCell() const { return row >= 0 && !isOnBorder; }
};

enum class CellHitMode { Cells, BordersFirst };

// Also finds the rows that fragments repeat, where they are shown. The first cell that has the point counts.
TableCellHit hitTestTableCell(const KxDbTable& table, const KxGePoint3d& screenPoint, CellHitMode mode);

// The merged block or the cell at the first point, and all cells from there to a second one, which may lie
// outside the table. They stay among the rows where the first one lies. Writes both results only when there
// is a cell.
bool pickTableCell(const KxDbTable& table, const TablePoints& points, TableCellRange& range, int& fragment);

// From the anchor to where a drag ended; one that is too short for a drag gives the anchor.
bool extendRangeByDrag(const KxDbTable& table, const TableCellRange& anchor, const TablePoints& points,
                       TableCellRange& range, int fragment);

// The fragment that is shown at a point in the world.
bool pickTableFragment(const KxDbTable& table, const KxGePoint3d& point, int& fragment);
