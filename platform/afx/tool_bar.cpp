/*
 * Serves a tool bar's calls from the ToolBar behind the window handle, which keeps the buttons, so
 * Create comes first. Some methods take a button's place in the row and others its command id;
 * CommandToIndex turns an id into a place. Commands and notices that reach the bar are passed to
 * its parent.
 */
#include "afx/tool_bar.h"

#include "platform/controls/tool_bar.h"
#include "platform/machine/call_log.h"
#include "platform/machine/machine.h"

namespace {
ToolBar& bar(const CWnd* window) { return controlBehind<ToolBar>(window->m_hWnd); }
}  // namespace

CToolBar::~CToolBar() = default;

BOOL CToolBar::Create(CWnd* parent, DWORD style, UINT id) {
  return Create(L"ToolbarWindow32", L"", style, {}, parent, id);
}

void CToolBar::SetSizes(SIZE button, SIZE) { bar(this).buttonSize = button; }

void CToolBar::SetImageList(CImageList* pictures) {
  // Only the number of pictures is logged; the list itself is not kept.
  Machine::current().calls.add(L"CToolBar::SetImageList", L"%d", pictures->GetImageCount());
}
void CToolBar::SetDisabledImageList(CImageList* pictures) {
  Machine::current().calls.add(L"CToolBar::SetDisabledImageList", L"%d", pictures->GetImageCount());
}

BOOL CToolBar::AddButtons(std::span<const TBBUTTON> buttons) {
  for (const TBBUTTON& button : buttons) bar(this).buttons.push_back({button});
  return TRUE;
}

void CToolBar::SetButtonText(int index, LPCWSTR text) {
  bar(this).buttons.at(static_cast<std::size_t>(index)).text = text;
}

void CToolBar::GetItemRect(int index, RECT* place) const {
  *place = bar(this).placeOf(static_cast<std::size_t>(index));
}

int CToolBar::CommandToIndex(UINT id) const {
  const auto& buttons = bar(this).buttons;
  for (std::size_t i = 0; i < buttons.size(); ++i)
    if (buttons[i].idCommand == static_cast<int>(id)) return static_cast<int>(i);
  return -1;
}

UINT CToolBar::GetState(UINT id) const {
  const ToolBar::Button* button = bar(this).find(id);
  return button ? button->fsState : 0;
}

void CToolBar::SetState(UINT id, UINT state) {
  ToolBar::Button* button = bar(this).find(id);
  // An unchanged state returns before Invalidate, so setting it again causes no repaint.
  if (!button || button->fsState == state) return;
  button->fsState = static_cast<BYTE>(state);
  Invalidate();
}

void CToolBar::ChangeBitmap(UINT id, int picture) {
  if (ToolBar::Button* button = bar(this).find(id)) button->iBitmap = picture;
  Invalidate();
}

BOOL CToolBar::OnCommand(WPARAM wParam, LPARAM lParam) {
  // CWnd::WindowProc answers a handled command with 1, so a nonzero answer means that the parent
  // has dealt with it.
  return GetParent()->SendMessage(WM_COMMAND, wParam, lParam) != 0;
}

// Counts as handled whatever the parent does, so the parent's answer is returned and no default
// handling follows.
BOOL CToolBar::OnNotify(WPARAM wParam, LPARAM lParam, LRESULT* result) {
  *result = GetParent()->SendMessage(WM_NOTIFY, wParam, lParam);
  return TRUE;
}
