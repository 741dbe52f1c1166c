#include <algorithm>

#include "access/complain.h"
#include "access/local_message.h"
#include "access/modeless_operation.h"
#include "kxcore/input_state.h"
#include "tables/copying/cell_paste.h"
#include "tables/editor/message_filter.h"
#include "tables/editor/selected_tables.h"
#include "tables/editor/table_editor.h"
#include "win/keys.h"

// What keys do to the selected cells.

namespace {

constexpr const wchar_t* kLabel = L"TABLEDIT";

// Whatever the key did, the next one is for the view too.
struct ViewFocus {
  ~ViewFocus() { focusDrawingView(); }
};

// Keys that write something on any keyboard, from one to the other. All others are for the host.
constexpr struct {
  int first, last;
} kWriting[] = {
    {VK_SPACE, VK_SPACE}, {'0', '9'},   {'A', 'Z'}, {VK_NUMPAD0, 0x6F},  // with the signs beside the digits
    {0xBA, 0xC2},         {0xDB, 0xE2},                                  // signs, and letters such as Ä
    {0xE7, 0xE7},                                                        // any character
};

bool writes(int key) {
  return std::ranges::any_of(kWriting,
                             [&](const auto& keys) { return key >= keys.first && key <= keys.last; });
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
  if (key != 'C' && editor.refusesChange()) return true;
  if (key == 'V' && !canPasteIntoCells()) return true;
  const ModelessOperation operation(kLabel);
  key == 'C' ? editor.copyCells() : key == 'X' ? editor.cutCells() : editor.pasteCells();
  return true;
}

// The key that begins a text comes to its editor as the first letter.
bool editText(CKxTableMsgFilter& filter, KxEdTableInplaceEditor& editor, int key) {
  const bool isOnlyStart = key == VK_SPACE || key == VK_F2;
  if (editor.refusesChange()) return true;
  if (editor.editCellText(!isOnlyStart, key == VK_F2) == CVrTableEditor::kLocked) {
    printLockedCell();
    return true;
  }
  filter.isEditActive = false;
  editor.endEdit();
  return isOnlyStart;
}

}  // namespace

void printLockedCell() { complain(L"%s", messageText(45133, L"\nCannot edit a data locked cell.\n")); }

bool CKxTableMsgFilter::onKeyDown(const MSG& message) {
  KxEdTableInplaceEditor* editor = KxEdTableInplaceEditor::current();
  if (isAskingCorner || !editor) return false;
  const ViewFocus focus;
  const int key = static_cast<int>(message.wParam);
  const bool withCtrl = vredIsPressCtrl() && !vredIsPressAlt();  // both together write letters
  if (key == VK_DELETE) {
    if (!editor->refusesChange()) editor->deleteAllContents(true);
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
  return (writes(key) || key == VK_F2) && editText(*this, *editor, key);
}
