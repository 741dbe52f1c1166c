#include "clipboard/copy/copy_clipboard_command.h"
#include "kxcore/print.h"

bool copyTableCellsToClipboard(CCopyClipboardCommand&, KxDbObjectId, CellCopyMode mode) {
  kxutPrintf(L"%s table cells is not available yet.\n", mode == CellCopyMode::Cut ? L"Cutting" : L"Copying");
  return false;
}
