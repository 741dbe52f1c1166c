/*
 * Connects the menu, the keys and the mouse with the fields in the control. A command on a field
 * finds its run from the selection, selects it as a whole and has showField or
 * convertSelectionToText change it. Both rebuild runs_, so a pointer to a run must not be used
 * after them. Arrow keys and clicks are handled so that a field is passed or selected in one
 * piece.
 */
#include <algorithm>

#include "access/scoped_value.h"
#include "dialogs/menu_row.h"
#include "fields/field_dialog.h"
#include "fields/field_edit.h"
#include "win/clipboard_formats.h"
#include "win/context_menu.h"
#include "win/cursor.h"
#include "win/keys.h"

// What the user can do in the control: its menu, its keys and the mouse.

namespace {

// Shared by the menu rows and the message map. Values that aren't given count on from the one
// before: kCopy is 769 and kSelectAll 1796.
enum Command : UINT {
  kUndo = 199,
  kCut = 768,
  kCopy,
  kPaste,
  kDelete,
  kEditField = 1792,
  kUpdateField,
  kConvertField,
  kInsertField,
  kSelectAll
};

struct MenuState {
  bool canUndo;
  bool hasSelection;
  bool isOnField;
};
using Row = MenuRow<MenuState>;

UINT needsSelection(const MenuState& state, unsigned) { return greyedIf(!state.hasSelection); }
bool isOnField(const MenuState& state) { return state.isOnField; }

// The three field rows and the insert row have opposite conditions, so one state of the menu calls
// for one or the other.
constexpr Row kMenu[] = {
    {43009, L"&Undo", kUndo, [](const MenuState& state, unsigned) { return greyedIf(!state.canUndo); }},
    Row::separator(),
    {43010, L"Cu&t", kCut, needsSelection},
    {43011, L"&Copy", kCopy, needsSelection},
    {43012, L"&Paste", kPaste,
     [](const MenuState&, unsigned) { return greyedIf(!IsClipboardFormatAvailable(CF_UNICODETEXT)); }},
    {43013, L"&Delete", kDelete, needsSelection},
    Row::separator(),
    {43016, L"Edit Field...", kEditField, nullptr, isOnField},
    {43017, L"Update Field", kUpdateField, nullptr, isOnField},
    {43018, L"Convert Field To Text", kConvertField, nullptr, isOnField},
    {43014, L"&InsertFiled...", kInsertField, nullptr,
     [](const MenuState& state) { return !state.isOnField; }},
    Row::separator(),
    {43015, L"Select &All", kSelectAll},
};

bool isOneOf(int key, std::initializer_list<int> keys) {
  return std::find(keys.begin(), keys.end(), key) != keys.end();
}

}  // namespace

BEGIN_MESSAGE_MAP(CFieldEditCtrl, CRichEditCtrl)
ON_WM_SETCURSOR()
ON_MESSAGE(WM_CONTEXTMENU, &CFieldEditCtrl::OnContextMenu)
ON_WM_LBUTTONUP()
ON_WM_LBUTTONDBLCLK()
ON_CONTROL_REFLECT(EN_CHANGE, &CFieldEditCtrl::OnChanged)
ON_NOTIFY_REFLECT(EN_PROTECTED, &CFieldEditCtrl::OnProtected)
ON_COMMAND(kUndo, &CFieldEditCtrl::OnUndo)
ON_COMMAND(kCut, &CFieldEditCtrl::OnCut)
ON_COMMAND(kCopy, &CFieldEditCtrl::OnCopy)
ON_COMMAND(kPaste, &CFieldEditCtrl::OnPaste)
ON_COMMAND(kDelete, &CFieldEditCtrl::OnDelete)
ON_COMMAND(kEditField, &CFieldEditCtrl::OnEditField)
ON_COMMAND(kUpdateField, &CFieldEditCtrl::OnUpdateField)
ON_COMMAND(kConvertField, &CFieldEditCtrl::OnConvertFieldToText)
ON_COMMAND(kInsertField, &CFieldEditCtrl::OnInsertField)
ON_COMMAND(kSelectAll, &CFieldEditCtrl::OnSelectAll)
END_MESSAGE_MAP()

void CFieldEditCtrl::OnContextMenu(CWnd*, CPoint point) {
  const CHARRANGE selected = selection();
  CMenu menu;
  menu.CreatePopupMenu();
  fill(menu, kMenu, MenuState{CanUndo() != 0, selected.cpMin < selected.cpMax, selectedRun() != nullptr});
  // TrackPopupMenu returns once the menu is closed, so the flag covers just the time in which
  // OnSetCursor has to show an arrow.
  isMenuOpen_ = true;
  menu.TrackPopupMenu(TPM_RIGHTBUTTON, point.x, point.y, this);
  isMenuOpen_ = false;
}

BOOL CFieldEditCtrl::OnSetCursor(CWnd* window, UINT area, UINT message) {
  if (!isMenuOpen_) return CRichEditCtrl::OnSetCursor(window, area, message);
  SetCursor(LoadCursorW(nullptr, IDC_ARROW));
  return TRUE;
}

// --- fields

bool CFieldEditCtrl::chooseField(std::unique_ptr<FieldNode> node) {
  CVrFdUiFieldDialog dialog(std::move(node), this);
  // Passed on so that a field nested in an expression knows the table of the outer dialog as well.
  if (fieldDialog) dialog.hostTableId = fieldDialog->hostTableId;
  if (dialog.DoModal() != IDOK) return false;
  // Children are appended and none is replaced, so the numbers held in runs_ and marked_ stay
  // right. The field goes to the selection, which the caller has to set before.
  rootNode->children.push_back(std::move(dialog.rootFieldNode));
  showField(rootNode->children.size() - 1);
  return true;
}

void CFieldEditCtrl::OnInsertField() {
  // After a cancel the selection stays where it was.
  if (chooseField(nullptr)) SetSel(-1, -1);
}

void CFieldEditCtrl::OnEditField() {
  const FieldRun* run = selectedRun();
  if (!run) return;
  SetSel(run->start, run->end);
  // The user edits a copy, so a cancel leaves the field as it was. After OK the copy is a new
  // child, and the former one stays in the root node without a place in the text.
  chooseField(rootNode->children[run->child]->clone());
  // Read from the control, because run is no longer valid if a field was chosen.
  const int end = selection().cpMax;
  SetSel(end, end);
}

void CFieldEditCtrl::OnUpdateField() {
  const FieldRun* run = selectedRun();
  if (!run) return;
  const std::size_t child = run->child;
  rootNode->children[child]->evaluate();
  SetSel(run->start, run->end);
  // Shows the same child with its new value under a new mark; run is not to be used after this.
  showField(child);
}

void CFieldEditCtrl::OnConvertFieldToText() {
  const FieldRun* run = selectedRun();
  if (!run) return;
  // Kept because the conversion rebuilds runs_. The text keeps its length, so this is still the
  // place behind it.
  const int end = run->end;
  SetSel(run->start, end);
  convertSelectionToText();
  SetSel(end, end);
}

// --- text

void CFieldEditCtrl::OnCut() {
  // Cut copies what is selected, so the selection is widened before and the clipboard gets the
  // whole value.
  selectWholeRuns();
  Cut();
}

// Plain text brings no formats along, and so no cookies that marked_ doesn't know.
void CFieldEditCtrl::OnPaste() { PasteSpecial(CF_UNICODETEXT); }

// A step without a name is a part of something that the control did; those that follow one another go
// together.
void CFieldEditCtrl::moveThroughSteps(bool isUndo) {
  {
    const ScopedValue quiet(isQuiet_, true);
    const auto name = [&] { return isUndo ? GetUndoName() : GetRedoName(); };
    const bool isNamed = name() != UID_UNKNOWN;
    // A named step is taken alone. With two nameless steps on top of a typing step, an undo takes
    // both and stops at the typing. When nothing is left, Undo or Redo answers zero and ends the
    // loop.
    while ((isUndo ? Undo() : Redo()) && !isNamed && name() == UID_UNKNOWN) {
    }
  }
  // OnChanged was kept quiet, so the sync is made here. It leaves out the conversion of typed
  // codes, which would at once redo a conversion that the user has just undone.
  syncCodeText();
}

BOOL CFieldEditCtrl::PreTranslateMessage(MSG* message) {
  constexpr struct {
    int key;
    void (CFieldEditCtrl::*run)();
  } kKeys[] = {{'V', &CFieldEditCtrl::OnPaste},
               {'X', &CFieldEditCtrl::OnCut},
               {'Y', &CFieldEditCtrl::OnRedo},
               {'Z', &CFieldEditCtrl::OnUndo}};
  if (message->message == WM_KEYDOWN) {
    const int pressed = static_cast<int>(message->wParam);
    // GetKeyState sets the high bit of a key that is held down, which makes the value negative.
    if (GetKeyState(VK_CONTROL) >= 0) {
      if (passRun(pressed)) return TRUE;
    } else {
      for (const auto& known : kKeys) {
        if (known.key != pressed) continue;
        (this->*known.run)();
        // Ends the handling here, so that the control doesn't also carry out its own command for
        // the same key.
        return TRUE;
      }
    }
  }
  return CRichEditCtrl::PreTranslateMessage(message);
}

bool CFieldEditCtrl::passRun(int key) {
  const bool isBack = isOneOf(key, {VK_HOME, VK_LEFT, VK_UP, VK_PRIOR});
  if (!isBack && !isOneOf(key, {VK_RIGHT, VK_DOWN, VK_END, VK_NEXT})) return false;
  const bool selects = GetKeyState(VK_SHIFT) < 0, goesOn = std::exchange(isSelecting_, selects);
  const CHARRANGE selected = selection();
  // The anchor is kept while a selection with Shift goes on and ends at it; otherwise it is the
  // start of the selection. The caret is the other end. With 5 to 9 selected and the anchor at 9,
  // Shift+Left looks at character 4, and a field from 2 to 5 extends the selection to 2 to 9.
  if (selected.cpMin == selected.cpMax || !goesOn || anchor_ != selected.cpMax) anchor_ = selected.cpMin;
  const int caret = anchor_ == selected.cpMin ? selected.cpMax : selected.cpMin;
  const FieldRun* run = findFieldRun(isBack ? caret - 1 : caret);
  // In ordinary text the control moves the caret itself. Going back from the start looks at
  // position -1, where no run is found.
  if (!run) return false;
  const int to = isBack ? run->start : run->end;
  SetSel(selects ? anchor_ : to, to);
  return true;
}

// --- mouse

void CFieldEditCtrl::OnLButtonUp(UINT flags, CPoint point) {
  CRichEditCtrl::OnLButtonUp(flags, point);
  const CHARRANGE selected = selection();
  // The base class has set the caret by now. A selection made by dragging is left as it is.
  const FieldRun* run = selected.cpMin == selected.cpMax ? findFieldRun(selected.cpMin) : nullptr;
  if (run) SetSel(run->start, run->end);
}

void CFieldEditCtrl::OnLButtonDblClk(UINT flags, CPoint point) {
  CRichEditCtrl::OnLButtonDblClk(flags, point);
  const FieldRun* run = findFieldRun(selection().cpMin);
  if (!run) return;
  SetSel(run->start, run->end);
  // A captured mouse would keep its messages in this window while the modal dialog is open.
  ReleaseCapture();
  OnEditField();
}
