#include "dialogs/floating_toolbar.h"

#include <algorithm>

#include "afx/dc.h"

BEGIN_MESSAGE_MAP(FloatingToolbar, CWnd)
ON_WM_CLOSE()
ON_WM_ERASEBKGND()
ON_WM_MOUSEWHEEL()
ON_WM_NCHITTEST()
END_MESSAGE_MAP()

void FloatingToolbar::placeAbove(const POINT& point, int gap, const RECT& area) {
  CRect own;
  GetWindowRect(&own);
  const auto within = [](LONG at, LONG least, LONG most) { return std::max(std::min(at, most), least); };
  const LONG x = within(point.x - own.Width() / 2, area.left, area.right - own.Width());
  const LONG y = within(point.y - gap - own.Height(), area.top, area.bottom - own.Height());
  MoveWindow(CRect({x, y}, own.Size()));
}

void FloatingToolbar::giveFocusBack() { ::SetFocus(drawingView_); }

BOOL FloatingToolbar::OnEraseBkgnd(CDC* context) {
  CRect client;
  GetClientRect(&client);
  context->FillSolidRect(&client, GetSysColor(COLOR_BTNFACE));
  return TRUE;
}

LRESULT FloatingToolbar::OnNcHitTest(CPoint) {
  constexpr LRESULT kCaption = 2;
  return kCaption;
}

BOOL FloatingToolbar::OnMouseWheel(UINT keys, short distance, CPoint at) {
  giveFocusBack();
  ::PostMessageW(drawingView_, WM_MOUSEWHEEL, MAKEWPARAM(static_cast<int>(keys), distance),
                 MAKELPARAM(at.x, at.y));
  return TRUE;
}
