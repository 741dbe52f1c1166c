#include "clipboard/paste/paste_clipboard_command.h"
#include "kxcore/print.h"

bool CPasteClipboardCommand::pasteIntoTableCell(KxDbObjectId) {
  kxutPrintf(L"Pasting objects into table cells is not available yet.\n");
  return false;
}
