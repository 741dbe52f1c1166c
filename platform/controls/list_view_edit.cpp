/*
 * Lets the user change a row's first text in place. editLabel asks the parent, lays a child edit
 * over the first column and gives it the focus; labelProcedure turns Enter, Esc or loss of focus
 * into a call of endEdit. endEdit closes the edit and reports to the parent, whose answer decides
 * whether the row takes the text.
 */
#include <utility>

#include "platform/controls/list_view.h"
#include "platform/machine/machine.h"
#include "win/dialog.h"

namespace {

// Enter or leaving the edit keeps what was typed, Esc drops it.
LRESULT labelProcedure(HWND edit, UINT message, WPARAM wParam, LPARAM lParam) {
  ListView& list = controlBehind<ListView>(GetParent(edit));
  const bool isEnd = message == WM_KEYDOWN && (wParam == VK_RETURN || wParam == VK_ESCAPE);
  if (isEnd || message == WM_KILLFOCUS) {
    list.endEdit(!isEnd || wParam == VK_RETURN);
    return 0;
  }
  if (message == WM_GETDLGCODE) return DLGC_WANTALLKEYS;
  return classProcedure(edit, message, wParam, lParam);
}

}  // namespace

HWND ListView::editLabel(int at) {
  if (!(window_.style & LVS_EDITLABELS) || !has(at)) return nullptr;
  endEdit(false);
  NMLVDISPINFOW notice{};
  notice.item.iItem = at;
  if (notify(notice.hdr, LVN_BEGINLABELEDIT)) return nullptr;
  editedRow_ = at;
  edit_ = Machine::current().windows.create({.parent = window_.handle,
                                             .style = WS_CHILD | WS_VISIBLE,
                                             .text = text(at, 0),
                                             .place = rectOf(at, 0),
                                             .className = L"Edit",
                                             .procedure = labelProcedure});
  SetFocus(edit_);
  SendMessageW(edit_, EM_SETSEL, 0, -1);
  return edit_;
}

void ListView::endEdit(bool keeps) {
  if (!edit_) return;
  // Both members are cleared before DestroyWindow, since destroying the focused edit can bring
  // WM_KILLFOCUS: the endEdit called from there then finds no edit and returns. The text is copied
  // first because it belongs to the window.
  const HWND edit = std::exchange(edit_, nullptr);
  const int at = std::exchange(editedRow_, -1);
  std::wstring typed = Machine::current().windows.find(edit)->text;
  DestroyWindow(edit);
  NMLVDISPINFOW notice{};
  notice.item.iItem = at;
  notice.item.pszText = keeps ? typed.data() : nullptr;
  if (notify(notice.hdr, LVN_ENDLABELEDIT) && keeps) setText(at, 0, typed);
}
