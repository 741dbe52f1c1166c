/*
 * Pastes the clipboard into the selected cells of a table by first making an entity of it, inside
 * a transaction that is kept only if the table changed.
 */
#include "access/transaction.h"
#include "clipboard/clip_manager.h"
#include "clipboard/paste/new_reference.h"
#include "clipboard/paste/paste_clipboard_command.h"
#include "kxdb/open.h"
#include "tables/copying/cell_paste.h"

// A paste that the table refuses leaves nothing of the copied drawing, and no step of undo.
bool CPasteClipboardCommand::pasteIntoTableCell(KxDbObjectId id) {
  if (!id.isValid()) return false;
  probeSpreadsheets();
  if (dropClipboardFiles()) return false;
  // Set back so that the range of an earlier paste doesn't reach the table.
  sourceCellRange = {0, 0, 0, 0};
  DrawingTransaction transaction(&database);
  std::unique_ptr<KxDbEntity> pasted = pasteClipboardDrawing(PasteAs::Objects, true);
  // Text or an object is tried only when the clipboard has no drawing, not when its drawing
  // failed.
  if (!pasted && !hasClipboardDrawing()) pasted = pasteTextOrObject();
  if (!pasted && !drawingRefused) tellNothingToPaste();
  if (!pasted) return false;
  bool isChanged = false;
  if (const KxDbObjectPointer<KxDbTable> table(id, KxDb::kForWrite); table) {
    pasteIntoTableSelection(*pasted, *table, sourceCellRange);
    isChanged = table->isModified();
  }
  // The entity goes first, as it may refer to the block that is dropped next.
  pasted.reset();
  dropPastedBlockDefinition(newBlock);
  if (isChanged) transaction.keep();
  return isChanged;
}
