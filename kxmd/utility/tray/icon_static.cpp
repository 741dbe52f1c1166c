/*
 * Paints a button as an icon over its client area, on a grey ground only if its name is HELP_ICON;
 * without an icon none is drawn.
 */
#include "utility/tray/icon_static.h"

BEGIN_MESSAGE_MAP(KxIconStatic, CButton)
ON_WM_PAINT()
END_MESSAGE_MAP()

void KxIconStatic::OnPaint() {
  constexpr COLORREF kDialogGrey = 0xF0F0F0;
  CPaintDC context(this);
  CRect area;
  GetClientRect(&area);
  if (name_ == L"HELP_ICON") context.FillSolidRect(&area, kDialogGrey);
  if (icon_)
    DrawStateW(context.m_hDC, nullptr, nullptr, reinterpret_cast<LPARAM>(icon_), 0, 0, 0, area.Width(),
               area.Height(), DST_ICON);
}
