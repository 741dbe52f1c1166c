#include "dialogs/icons.h"

#include "afx/dc.h"
#include "win/modules.h"

HICON moduleIcon(int id, int width, int height) {
  return static_cast<HICON>(
      LoadImageW(GetModuleHandleW(L"kxmd"), MAKEINTRESOURCEW(LOWORD(id)), IMAGE_ICON, width, height, 0));
}

BEGIN_MESSAGE_MAP(KxStatic, CWnd)
ON_WM_PAINT()
END_MESSAGE_MAP()

void KxStatic::OnPaint() {
  CPaintDC context(this);
  CRect area;
  GetClientRect(&area);
  if (icon_) DrawIconEx(context.m_hDC, 0, 0, icon_, area.Width(), area.Height());
}
