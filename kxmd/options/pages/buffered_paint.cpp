#include "options/pages/buffered_paint.h"

#include "afx/pictures.h"

void paintBuffered(CWnd& window, COLORREF background, const std::function<void(CDC&, const CRect&)>& draw) {
  CPaintDC screen(&window);
  CRect area;
  window.GetClientRect(&area);
  CBitmap bitmap;
  if (!bitmap.CreateCompatibleBitmap(&screen, area.Width(), area.Height())) return;
  CMemoryDC memory(&screen);
  memory.SelectObject(bitmap.m_hObject);
  memory.FillSolidRect(&area, background);
  draw(memory, area);
  BitBlt(screen.m_hDC, 0, 0, area.Width(), area.Height(), memory.m_hDC, 0, 0, SRCCOPY);
}

void drawOutline(CDC& context, const CRect& place, int penStyle, int penWidth, COLORREF color) {
  CPen pen(penStyle, penWidth, color);
  const HGDIOBJ before = context.SelectObject(pen.m_hObject);
  context.MoveTo(place.left, place.top);
  context.LineTo(place.right, place.top);
  context.LineTo(place.right, place.bottom);
  context.LineTo(place.left, place.bottom);
  context.LineTo(place.left, place.top);
  context.SelectObject(before);
}
