#include "text/view/inplace_toolbar.h"

BEGIN_MESSAGE_MAP(InplaceToolbar, CToolBar)
ON_WM_VSCROLL()
END_MESSAGE_MAP()

void InplaceToolbar::OnVScroll(UINT code, UINT position, CScrollBar* bar) {
  GetParent()->SendMessage(WM_VSCROLL, MAKEWPARAM(static_cast<int>(code), static_cast<int>(position)),
                           reinterpret_cast<LPARAM>(bar ? bar->m_hWnd : nullptr));
}

void CToolCmdUI::set(UINT state, bool on) {
  const UINT present = bar_.GetState(id_);
  bar_.SetState(id_, on ? present | state : present & ~state);
}

void CToolCmdUI::Enable(bool on) { set(TBSTATE_ENABLED, on); }
void CToolCmdUI::SetCheck(bool on) { set(TBSTATE_CHECKED, on); }
