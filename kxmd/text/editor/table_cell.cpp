/*
 * Takes the user from one table cell to another by key. moveToOtherCell picks the target while the
 * table is open for reading, has the session keep what was typed, and then asks the table service
 * to edit the new cell. Tab past the last cell adds a row first.
 */
#include "text/editor/table_cell.h"

#include "access/named_service.h"
#include "kxcore/input_state.h"
#include "kxcore/table_service.h"
#include "tables/overlay/overlay_drawable.h"
#include "text/editor/inplace_editor.h"
#include "text/editor/session.h"
#include "win/keys.h"

namespace {

std::optional<CellPlace> findTarget(const KxDbTable& table, const CellPlace& from, int key) {
  using Way = CellSearch::Way;
  const CellSearch search(table, from);
  const bool runsUp = table.flowDirection() == KxDbTable::kRowsRunUp;
  // Where rows run up, the next row down on the screen has a lower number, so the two ways change
  // places.
  const Way down = runsUp ? Way::Lower : Way::Higher, up = runsUp ? Way::Higher : Way::Lower;
  switch (key) {
    case VK_TAB:
      return vredIsPressShift() ? search.previous() : search.next();
    case VK_RETURN:
    case VK_DOWN:
      return search.vertical(down);
    case VK_UP:
      return search.vertical(up);
    case VK_LEFT:
      return search.left();
    case VK_RIGHT:
      return search.right();
    default:
      return std::nullopt;
  }
}

// Its cells can be edited, whatever the last row was locked for.
std::optional<CellPlace> appendRow(const EditedCell& cell) {
  const KxDbObjectPointer<KxDbTable> table(cell.table, KxDb::kForWrite);
  if (!table) return std::nullopt;
  const int row = table->numRows();
  const bool wasLinked = table->isLinked(cell.place.row, cell.place.column);
  if (table->insertRowsAndInherit(row, row - 1, 1) != Kstx::eOk) return std::nullopt;
  // The link lock is lifted only if the cell that the user comes from was linked; other bits of
  // the state stay as inherited.
  const KxDb::CellState locks = KxDb::kCellContentLocked | (wasLinked ? KxDb::kCellLinked : 0);
  for (int column = 0; column < table->numColumns(); ++column)
    if (const KxDb::CellState state = table->cellState(row, column); state & locks)
      table->setCellState(row, column, state & ~locks);
  return CellPlace{row, 0, TableBreaks(*table).fragmentShowingRow(row, -1)};
}

}  // namespace

void moveToOtherCell(InplaceSession& session, int key) {
  if (key == VK_RETURN && vredIsPressCtrl()) {
    session.finishCell();
    return;
  }
  const EditedCell cell = session.editor.editedCell();
  KxDbObjectPointer<KxDbTable> table(cell.table);
  auto* service = namedService<CVrTableService>(CVrTableService::kName);
  if (!table || !table->has(cell.place.row, cell.place.column)) return;
  const bool endsEdit = key == VK_RETURN && CellSearch(*table, cell.place).isInLastRow();
  std::optional<CellPlace> target = endsEdit ? std::nullopt : findTarget(*table, cell.place, key);
  // Closed before the cell is finished and before appendRow opens the same table for writing.
  table.close();
  if (endsEdit) {
    session.finishCell();
    return;
  }
  if (!service) return;
  const bool appends = !target && key == VK_TAB && !vredIsPressShift();
  // Without a target, arrows and Shift+Tab leave the edit open. The row is added only after
  // finishCell has succeeded, so a user who has to stay in his cell doesn't get an extra row.
  if ((!target && !appends) || !session.finishCell()) return;
  if (appends) target = appendRow(cell);
  if (!target) return;
  session.editor.goOnToCell();
  service->editCell(cell.table, target->row, target->column, target->fragment,
                    firstTextContentIndex(cell.table, target->row, target->column), false, false, false);
}
