/*
 * Turns picked points and cell ranges into the selection of the edited table. Picks go through
 * selectPicked to applySelection, which extends them under Shift; from there, as from the redraw
 * and repair routes, the range reaches selectIn, which gives it to the table, stores it in range_
 * and draws it. A separate step hands the table to the host as its chosen object, with grips.
 */
#include "access/host_access.h"
#include "access/owned.h"
#include "kxcore/documents.h"
#include "kxcore/grip_selection.h"
#include "kxcore/input_state.h"
#include "kxcore/system.h"
#include "kxdb/entity_name.h"
#include "kxdb/open.h"
#include "tables/cells/cell_picking.h"
#include "tables/editor/table_editor.h"

KxEdTableInplaceEditor* KxEdTableInplaceEditor::current() {
  CVrSystem* system = CVrSystem::instance();
  return system ? dynamic_cast<KxEdTableInplaceEditor*>(system->tableEditor()) : nullptr;
}

void KxEdTableInplaceEditor::setBreakFragment(int index) {
  if (index != -1) fragment_ = index;
}

bool KxEdTableInplaceEditor::selectPicked(const TablePoints& points) {
  KxDbObjectPointer<KxDbTable> table(tableId_);
  TableCellRange range;
  if (!table || !pickTableCell(*table, points, range, fragment_)) return false;
  // applySelection opens the same table again, so this opening ends first.
  table.close();
  applySelection(range);
  return true;
}

bool KxEdTableInplaceEditor::selectCellsBetween(const KxGePoint3d& from, const KxGePoint3d& to) {
  if (!selectPicked({from, to})) return false;
  selectTableAsPickfirst();
  return true;
}

bool KxEdTableInplaceEditor::selectCellAt(const KxGePoint3d& point) { return selectPicked({point}); }

void KxEdTableInplaceEditor::setRangeAndRedraw(const TableCellRange& range, bool redraw) {
  // A range with an unset side swaps the id for a null one, so nothing opens and the call does
  // nothing.
  const KxDbObjectPointer<KxDbTable> table(hasUnsetSide(range) ? KxDbObjectId() : tableId_);
  if (table) selectIn(*table, range, redraw);
}

void KxEdTableInplaceEditor::applySelection(TableCellRange range) {
  const KxDbObjectPointer<KxDbTable> table(tableId_);
  if (!table) return;
  if (vredIsPressShift() && table->hasSubSelection())
    range = extendCellRange(*table, table->getSubSelection(), range, fragment_);
  selectIn(*table, range);
  updateToolbar();
}

bool KxEdTableInplaceEditor::selectIn(KxDbTable& table, const TableCellRange& wanted, bool redraw) {
  const TableCellRange range = normalizedCellRange(table, wanted);
  // range_ changes only after the table has accepted the range, so a refusal leaves both as they
  // were.
  if (table.setSubSelection(range) != Kstx::eOk) return false;
  range_ = range;
  isToldOfLock_ = false;
  redrawSelection(table, redraw);
  return true;
}

void KxEdTableInplaceEditor::keepSelectionInside() {
  const KxDbObjectPointer<KxDbTable> table(hasUnsetSide(range_) ? KxDbObjectId() : tableId_);
  if (!table) return;
  // Only column 0 counts as content here. With five rows of which 3 and 4 are empty there,
  // lastUsed goes 4, 3, 2; row 0 is taken even when it is empty too.
  int lastUsed = table->numRows() - 1;
  while (lastUsed > 0 && table->numContents(lastUsed, 0) == 0) --lastUsed;
  selectIn(*table, isRangeInsideTable(range_, *table) ? range_ : TableCellRange{lastUsed, 0, lastUsed, 0});
}

bool KxEdTableInplaceEditor::selectTableAsPickfirst() {
  KxGdsName name;
  if (kxdbGetGdsName(name, tableId_) != Kstx::eOk) return false;
  kxedSSSetFirst(nullptr, nullptr);
  CVrDocContext* context = documentViewContext();
  CVrGripSelection* grips = context ? context->gripSelection() : nullptr;
  if (!grips) return false;
  // Remembered so that a failure further down can switch the grips on again; they are off while
  // the host's choice is replaced.
  if (grips->isActive()) hadGrips_ = true;
  grips->setActive(false);

  SelectionSet chosen;
  if (kxedSSAdd(&name, nullptr, chosen.name) == RTNORM && kxedSSSetFirst(&chosen.name, nullptr) == RTNORM) {
    grips->setActive(true);
    grips->select(chosen.name);
    grips->refresh(true);
    deselectsOnEnd = true;
    return true;
  }
  if (std::exchange(hadGrips_, false)) grips->setActive(true);
  return false;
}
