#include <algorithm>

#include "access/local_message.h"
#include "access/modeless_operation.h"
#include "kxcore/input_state.h"
#include "kxcore/print.h"
#include "tables/copying/cell_paste.h"
#include "tables/editor/message_filter.h"
#include "tables/editor/selected_tables.h"
#include "tables/editor/table_editor.h"
#include "win/keys.h"

// What keys do to the selected cells.

namespace {

constexpr int kF2 = VK_F1 + 1, kInputMethodKey = 229;
constexpr const wchar_t* kLabel = L"TABLEDIT";

// Whatever the key did, the next one is for the view too.
struct ViewFocus {
  ~ViewFocus() { focusDrawingView(); }
};

bool belongsToOthers(int key) {
  constexpr int kCapsLock = 0x14, kNumLock = 0x90, kLeftWindows = 0x5B, kMenuKey = 0x5D;
  constexpr int kOthers[] = {VK_INSERT, VK_CONTROL, VK_SHIFT, kCapsLock, kNumLock, VK_F1, kInputMethodKey};
  return std::ranges::find(kOthers, key) != std::end(kOthers) || (key > kF2 && key <= VK_F1 + 11) ||
         (key >= kLeftWindows && key <= kMenuKey);
}

void nudge(KxEdTableInplaceEditor& editor, int key) {
  constexpr double kStep = 2;  // pixels
  const double x = key == VK_LEFT ? -kStep : key == VK_RIGHT ? kStep : 0;
  const double y = key == VK_UP ? -kStep : key == VK_DOWN ? kStep : 0;
  const ModelessOperation operation(kLabel);
  nudgeSelectedTables({x, y, 0});
  editor.refresh();
}

// Answers whether the key is one of those that move the selection.
bool move(KxEdTableInplaceEditor& editor, int key) {
  switch (key) {
    case VK_TAB:
      editor.moveToNextCell(!vredIsPressShift());
      return true;
    case VK_LEFT:
    case VK_RIGHT:
      editor.moveToNextCell(key == VK_RIGHT);
      return true;
    case VK_UP:
    case VK_DOWN:
      editor.moveVertically(key == VK_DOWN);
      return true;
    case VK_HOME:
    case VK_END:
      editor.moveToRowEnd(key == VK_HOME);
      return true;
    case VK_PRIOR:
    case VK_NEXT:
      editor.moveToColumnEnd(key == VK_PRIOR);
      return true;
    default:
      return false;
  }
}

bool useClipboard(KxEdTableInplaceEditor& editor, int key) {
  if (key != 'C' && key != 'X' && key != 'V') return false;
  if (key != 'C' && editor.isTableLayerLocked()) return true;
  if (key == 'V' && !canPasteIntoCells()) return true;
  const ModelessOperation operation(kLabel);
  key == 'C' ? editor.copyCells() : key == 'X' ? editor.cutCells() : editor.pasteCells();
  return true;
}

// The key that begins a text comes to its editor as the first letter.
bool editText(CKxTableMsgFilter& filter, KxEdTableInplaceEditor& editor, int key) {
  const bool isOnlyStart = key == VK_SPACE || key == kF2;
  if (editor.isTableLayerLocked()) return true;
  if (editor.editCellText(!isOnlyStart, key == kF2) == CVrTableEditor::kLocked) {
    printLockedCell();
    return true;
  }
  filter.isEditActive = false;
  editor.endEdit();
  return isOnlyStart;
}

}  // namespace

void printLockedCell() { kxutComplain(L"%s", messageText(45133, L"\nCannot edit a data locked cell.\n")); }

bool CKxTableMsgFilter::onKeyDown(const MSG& message) {
  KxEdTableInplaceEditor* editor = KxEdTableInplaceEditor::current();
  if (isAskingCorner || !editor) return false;
  const ViewFocus focus;
  const int key = static_cast<int>(message.wParam);
  const bool withCtrl = vredIsPressCtrl();
  if (key == VK_DELETE) {
    if (!editor->isTableLayerLocked()) editor->deleteAllContents(true);
    return true;
  }
  if (key == VK_BACK || key == VK_RETURN || key == VK_ESCAPE) {
    endTableEdit(true);
    return false;
  }
  const bool isArrow = key >= VK_LEFT && key <= VK_DOWN;
  if (withCtrl && (isArrow || key == VK_TAB)) {
    if (isArrow) nudge(*editor, key);
    return true;
  }
  if (move(*editor, key)) return true;
  if (withCtrl) return useClipboard(*editor, key);
  return !belongsToOthers(key) && editText(*this, *editor, key);
}
