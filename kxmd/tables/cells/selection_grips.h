#pragma once

#include "tables/cells/cell_geometry.h"
#include "tables/cells/cell_ranges.h"

// What a fragment shows of selected cells.
struct ShownSelection {
  TableCellRange range;
  KxGePoint3d start;  // of its first row
  double width = 0;
  double height = 0;
};
// None when the fragment shows no selected row.
std::optional<ShownSelection> shownSelection(const KxDbTable& table, const TableBreaks& breaks, int fragment,
                                             const TableCellRange& selected);

// The middles of the sides and the far corner of the table's selection, in the fragment that is shown at the
// point. The selection is cut to the rows of that fragment when it begins in another one.
TablePoints selectionGripPoints(KxDbTable& table, const KxGePoint3d& point);

// Whether the user pressed on one of these.
bool isPointOnSelectionGrip(const KxGePoint3d& point, KxDbObjectId tableId);
