/*
 * Works out which part of the selected cells a fragment of a broken table shows, places grips
 * around it and tells whether a press hit one. Positions start from the origin of the fragment's
 * first own row and add row heights along one axis and column widths along the other. Asking for
 * the grips can cut the table's selection to the fragment, and a press that misses puts the
 * earlier selection back.
 */
#include "tables/cells/selection_grips.h"

#include <algorithm>

#include "access/host_access.h"
#include "kxcore/documents.h"
#include "kxcore/grip_selection.h"
#include "tables/cells/cell_picking.h"

std::optional<ShownSelection> shownSelection(const KxDbTable& table, const TableBreaks& breaks, int fragment,
                                             const TableCellRange& selected) {
  const TableAxes axes(table);
  const KxArray<int>& own = breaks.fragments[fragment];
  const KxArray<int> above = breaks.topLabelsOf(fragment), below = breaks.bottomLabelsOf(fragment);
  TableCellRange range = selected;
  const auto first = originOfCell(table, axes, *own.begin(), 0);
  if (!first) return std::nullopt;

  const KxArray<int>* rows = &own;
  KxGePoint3d start = *first;
  // Repeated labels lie outside the fragment's own rows, so the start goes back by the labels'
  // heights for those above, or forward by the own rows for those below. A selection that begins
  // before the fragment is cut: with own rows 10 to 19, rows 8 to 12 become 10 to 12.
  if (!own.contains(range.topRow) && above.contains(range.topRow)) {
    rows = &above;
    start = start - axes.advance * rowHeights(table, above);
  } else if (!own.contains(range.topRow) && below.contains(range.topRow)) {
    rows = &below;
    start = start + axes.advance * rowHeights(table, own);
  } else if (range.topRow < *own.begin()) {
    range.topRow = *own.begin();
  }
  // With own rows 10 to 19, rows 20 to 22 would end at 19, before they begin, so nothing is shown.
  range.bottomRow = std::min(range.bottomRow, rows->last());
  if (range.topRow > range.bottomRow) return std::nullopt;
  return ShownSelection{range,
                        start + axes.advance * rowHeights(table, *rows->begin(), range.topRow - 1) +
                            axes.direction * columnWidths(table, 0, range.leftColumn - 1),
                        columnWidths(table, range.leftColumn, range.rightColumn),
                        rowHeights(table, range.topRow, range.bottomRow)};
}

TablePoints selectionGripPoints(KxDbTable& table, const KxGePoint3d& point) {
  int fragment = 0;
  if (!table.hasSubSelection() || !pickTableFragment(table, point, fragment)) return TablePoints();
  const TableCellRange selected = table.getSubSelection();
  const auto shown = shownSelection(table, TableBreaks(table), fragment, selected);
  if (!shown) return TablePoints();
  if (shown->range.topRow != selected.topRow) table.setSubSelection(shown->range);
  const TableAxes axes(table);
  const KxGeVector3d along = axes.direction * shown->width, across = axes.advance * shown->height;
  // With a width of 40 and a height of 10 the points lie at 20/0, 40/5, 20/10, 0/5 and 40/10 from
  // the start.
  return {shown->start + along * 0.5, shown->start + along + across * 0.5,
          shown->start + along * 0.5 + across, shown->start + across * 0.5, shown->start + along + across};
}

bool isPointOnSelectionGrip(const KxGePoint3d& point, KxDbObjectId tableId) {
  constexpr double kOnGrip = 1e-5;
  CVrDocContext* context = tableId.isNull() ? nullptr : documentViewContext();
  const CVrGripSelection* grips = context ? context->gripSelection() : nullptr;
  if (!grips || !grips->isActive() || !grips->isShown()) return false;
  KxGePoint3d pressed = point;
  grips->gripAt(point, pressed);
  const KxDbObjectPointer<KxDbTable> table(tableId);
  if (!table) return false;
  const TableCellRange selected = table->getSubSelection();
  const TablePoints own = selectionGripPoints(*table, pressed);
  const bool isOnGrip = std::any_of(
      own.begin(), own.end(), [&](const KxGePoint3d& grip) { return grip.distanceTo(pressed) < kOnGrip; });
  // selectionGripPoints may have cut the selection, which is to last only after a hit.
  if (!isOnGrip) table->setSubSelection(selected);
  return isOnGrip;
}
