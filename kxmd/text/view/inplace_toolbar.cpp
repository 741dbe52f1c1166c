/*
 * Passes WM_VSCROLL from the toolbar on to its parent window, rebuilt with the same code, position
 * and control handle.
 */
#include "text/view/inplace_toolbar.h"

BEGIN_MESSAGE_MAP(InplaceToolbar, CToolBar)
ON_WM_VSCROLL()
END_MESSAGE_MAP()

void InplaceToolbar::OnVScroll(UINT code, UINT position, CScrollBar* bar) {
  GetParent()->SendMessage(WM_VSCROLL, MAKEWPARAM(static_cast<int>(code), static_cast<int>(position)),
                           reinterpret_cast<LPARAM>(bar ? bar->m_hWnd : nullptr));
}
