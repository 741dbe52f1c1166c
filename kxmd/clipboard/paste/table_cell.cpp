#include "clipboard/clip_manager.h"
#include "clipboard/paste/new_reference.h"
#include "clipboard/paste/paste_clipboard_command.h"
#include "kxdb/open.h"
#include "tables/copying/cell_paste.h"

bool CPasteClipboardCommand::pasteIntoTableCell(KxDbObjectId id) {
  if (!id.isValid()) return false;
  probeSpreadsheets();
  if (dropClipboardFiles()) return false;
  sourceCellRange = {0, 0, 0, 0};
  std::unique_ptr<KxDbEntity> pasted = pasteClipboardDrawing(PasteAs::Objects, true);
  if (!pasted && !hasClipboardDrawing()) pasted = pasteTextOrObject();
  if (!pasted) return false;
  if (const KxDbObjectPointer<KxDbTable> table(id, KxDb::kForWrite); table)
    pasteIntoTableSelection(*pasted, *table, sourceCellRange);
  pasted.reset();
  dropPastedBlockDefinition(newBlock);
  return true;
}
