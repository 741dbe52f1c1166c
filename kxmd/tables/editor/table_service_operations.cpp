/*
 * Passes the selected cells to the host's table service and brings the editor up to date
 * afterwards. The table hook is suspended just for the call itself.
 */
#include "access/named_service.h"
#include "kxcore/table_service.h"
#include "tables/editor/message_filter.h"
#include "tables/editor/table_editor.h"

// What the host's table service does for the editor.

int KxEdTableInplaceEditor::runTableServiceOperation(int operation, bool checksFormatLock,
                                                     bool refillStyles) {
  // The lock is checked before the service is looked up; a missing service counts as done.
  if (checksFormatLock && isFormatLocked()) return kLocked;
  auto* service = namedService<CVrTableService>(CVrTableService::kName);
  if (!service) return kDone;
  {
    const SuspendedTableHook suspended;
    service->runOperation(tableId_, range_, fragment_, operation);
  }
  // After these the old range may no longer fit the table, so it is checked and shown again.
  for (const int moving : {CVrTableService::kEditLink, CVrTableService::kUpdateLink,
                           CVrTableService::kUpdateExtraction, CVrTableService::kEditExtraction})
    if (operation == moving) keepSelectionInside();
  afterOperation(refillStyles);
  return kDone;
}

// The toolbar must not lie over what the user picks.
void KxEdTableInplaceEditor::insertBlock() {
  auto* service = namedService<CVrTableService>(CVrTableService::kName);
  if (!service) return;
  if (CWnd* toolbar = toolbarWindow()) toolbar->ShowWindow(SW_HIDE);
  {
    const SuspendedTableHook suspended;
    service->insertBlock(tableId_, range_, fragment_, -1);
  }
  // The edit may have ended during the call; then the toolbar stays hidden.
  if (isEditing_) placeToolbar();
}
