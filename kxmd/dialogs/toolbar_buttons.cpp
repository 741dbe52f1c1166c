#include "dialogs/toolbar_buttons.h"

#include "access/display_scale.h"
#include "access/local_message.h"
#include "dialogs/icons.h"

namespace {

constexpr BYTE kStyles[] = {BTNS_SEP,        BTNS_SEP,           BTNS_BUTTON, BTNS_CHECK,
                            BTNS_CHECKGROUP, BTNS_WHOLEDROPDOWN, BTNS_BUTTON, BTNS_DROPDOWN};

}  // namespace

void addButtons(CToolBar& bar, std::span<const ToolbarButton> rows) {
  constexpr int kGapWidth = 8;
  std::vector<TBBUTTON> buttons;
  for (const ToolbarButton& row : rows) {
    const int picture = row.kind == ToolbarButton::Gap     ? kGapWidth
                        : row.kind == ToolbarButton::Place ? scaleForDpi(row.picture)
                                                           : row.picture;
    const BYTE state = row.kind == ToolbarButton::Label ? BYTE{0} : TBSTATE_ENABLED;
    buttons.push_back({picture, row.id, state, kStyles[row.kind]});
  }
  bar.AddButtons(buttons);
  for (int i = 0; const ToolbarButton& row : rows) {
    if (row.text) bar.SetButtonText(i, messageText(row.text, row.defaultText));
    ++i;
  }
}

void loadPictures(CImageList& list, SIZE size, std::span<const int> icons) {
  list.Create(size.cx, size.cy, ILC_COLOR32 | ILC_MASK, static_cast<int>(icons.size()), 10);
  for (const int id : icons) {
    const HICON icon = moduleIcon(id, size.cx, size.cy);
    list.Add(icon);
    DestroyIcon(icon);
  }
}

void createBox(CWnd& box, CToolBar& bar, int id, int listHeight, DWORD style) {
  RECT place;
  bar.GetItemRect(bar.CommandToIndex(static_cast<UINT>(id)), &place);
  place.bottom += scaleForDpi(listHeight);
  box.Create(L"ComboBox", L"", WS_CHILD | WS_VISIBLE | style, place, &bar, static_cast<UINT>(id));
}

POINT belowButton(const CToolBar& bar, UINT id) {
  CRect place;
  bar.GetItemRect(bar.CommandToIndex(id), &place);
  bar.ClientToScreen(&place);
  return {place.left, place.bottom};
}

void CToolCmdUI::set(UINT state, bool on) {
  const UINT present = bar_.GetState(id_);
  bar_.SetState(id_, on ? present | state : present & ~state);
}

void CToolCmdUI::Enable(bool on) { set(TBSTATE_ENABLED, on); }
void CToolCmdUI::SetCheck(bool on) { set(TBSTATE_CHECKED, on); }
