/*
 * Lets the user change an item's text in an edit window laid over it. openEdit creates the edit
 * with its own procedure, which turns Enter, Esc or loss of focus into endEdit, and that hands the
 * result to the derived control's takeLabel.
 */
#include "platform/controls/label_edit.h"

#include <utility>

#include "platform/machine/machine.h"
#include "platform/machine/windows.h"
#include "win/dialog.h"

namespace {

// Enter or leaving the edit keeps what was typed, Esc drops it.
LRESULT labelProcedure(HWND edit, UINT message, WPARAM wParam, LPARAM lParam) {
  const bool isEnd = message == WM_KEYDOWN && (wParam == VK_RETURN || wParam == VK_ESCAPE);
  if (isEnd || message == WM_KILLFOCUS) {
    if (const auto owner = std::dynamic_pointer_cast<LabelledControl>(findControl(GetParent(edit))))
      owner->endEdit(!isEnd || wParam == VK_RETURN);
    return 0;
  }
  // Otherwise a dialog would take Enter and Esc for its own buttons.
  if (message == WM_GETDLGCODE) return DLGC_WANTALLKEYS | DLGC_WANTCHARS;
  return classProcedure(edit, message, wParam, lParam);
}

}  // namespace

HWND LabelledControl::openEdit(const std::wstring& text, const RECT& place) {
  edit_ = Machine::current().windows.create({.parent = window_.handle,
                                             .style = WS_CHILD | WS_VISIBLE,
                                             .text = text,
                                             .place = place,
                                             .className = L"Edit",
                                             .procedure = labelProcedure});
  SetFocus(edit_);
  SendMessageW(edit_, EM_SETSEL, 0, -1);
  return edit_;
}

void LabelledControl::endEdit(bool keeps) {
  if (!edit_) return;
  std::wstring typed = edited();
  // The text is read before the window goes. edit_ is cleared before DestroyWindow, since losing
  // the focus then calls endEdit again, which must find nothing to do.
  DestroyWindow(std::exchange(edit_, nullptr));
  takeLabel(keeps ? &typed : nullptr);
}

std::wstring LabelledControl::edited() const {
  return edit_ ? Machine::current().windows.find(edit_)->text : L"";
}
