/*
 * Ends the editing of a table and puts the editor back to its idle state. The destructor runs the
 * same steps, so endEdit has to cope with a table that is gone or was never set.
 */
#include <cmath>

#include "access/host_access.h"
#include "kxcore/documents.h"
#include "kxcore/grip_selection.h"
#include "kxcore/selection_sets.h"
#include "kxdb/open.h"
#include "tables/editor/message_filter.h"
#include "tables/editor/table_editor.h"
#include "tables/toolbar/toolbar.h"

namespace {

bool hasRowWithoutHeight(const KxDbTable& table) {
  constexpr double kNone = 1e-8;
  for (int row = 0; row < table.numRows(); ++row)
    if (table.rowHeight(row) < kNone) return true;
  return false;
}

}  // namespace

KxEdTableInplaceEditor::KxEdTableInplaceEditor() = default;

KxEdTableInplaceEditor::~KxEdTableInplaceEditor() { KxEdTableInplaceEditor::endEdit(); }

void KxEdTableInplaceEditor::unhighlight() {
  if (const KxDbObjectPointer<KxDbTable> table(tableId_, KxDb::kForRead, true); table) table->unhighlight();
}

void KxEdTableInplaceEditor::endEdit() {
  hasShownMenu = false;
  showToolbar(false);
  editEnding();
  range_ = {};
  hideOverlay();
  unhighlight();
  // The exchange clears the flag, so a second endEdit leaves a later selection alone.
  if (std::exchange(deselectsOnEnd, false)) {
    kxedSSSetFirst(nullptr, nullptr);
    CVrDocContext* context = documentViewContext();
    // hadGrips_ is cleared even when there is no context, because the exchange is evaluated first.
    CVrGripSelection* grips = std::exchange(hadGrips_, false) && context ? context->gripSelection() : nullptr;
    if (grips) {
      grips->setActive(true);
      grips->refresh(false);
    }
  }
  if (const KxDbObjectPointer<KxDbTable> table(tableId_); table) {
    table->setSubSelection({});
    // A table with a row height below 1e-8 is left without finishEdit.
    if (!hasRowWithoutHeight(*table)) table->finishEdit();
  }
  isEditing_ = false;
  // The id is cleared last, since unhighlight and the steps on the table open it by this id.
  tableId_ = KxDbObjectId();
}

void KxEdTableInplaceEditor::cancelEdit() {
  if (CKxTableMsgFilter* filter = CKxTableMsgFilter::current()) filter->endTableSelection();
}
