/*
 * Paints small previews of markers at their real size on the drawing's background color. The base
 * class keeps the size, scales it for the display and decides whether there is room, and the
 * subclasses draw the shape. A setter asks for a repaint only when its value has changed.
 */
#include "options/pages/size_previews.h"

#include <utility>

#include "access/display_scale.h"
#include "kxcore/environment_colors.h"
#include "kxcore/system.h"
#include "options/pages/buffered_paint.h"

namespace {

constexpr int kCursor = 2, kSnapMarker = 7;  // elements of the drawing window

COLORREF background() {
  const CVrEnvironmentColors* colors = CVrSystem::instance()->vrEnvironmentColors();
  return colors->backgroundColor(colors->currentContext());
}

}  // namespace

BEGIN_MESSAGE_MAP(CPreviewCtrl, CStatic)
ON_WM_PAINT()
END_MESSAGE_MAP()

void CPreviewCtrl::setSize(int pixels) {
  const int size = scaleForDpi(pixels);
  if (std::exchange(size_, size) != size) Invalidate();
}

void CPreviewCtrl::OnPaint() {
  paintBuffered(*this, background(), [&](CDC& context, const CRect& area) {
    // size_ is half the side, so it may be at most half of each dimension. In an area of 60 by 40,
    // 20 is still drawn, while 21 leaves just the background.
    if (size_ > 0 && size_ <= area.Height() / 2 && size_ <= area.Width() / 2) draw(context, area);
  });
}

COLORREF CPreviewCtrl::colorOf(int element) {
  const CVrEnvironmentColors* colors = CVrSystem::instance()->vrEnvironmentColors();
  const COLORREF color = colors->elementColor(colors->currentContext(), element);
  // Flips all 24 color bits, so white on a white background turns black.
  return color == background() ? color ^ 0xFFFFFF : color;
}

CRect CPreviewCtrl::square(const CRect& area) const {
  // Centered in the area: with 40 by 40 and a size of 5 it spans 15 to 25 both ways.
  const int x = area.Width() / 2, y = area.Height() / 2;
  return {x - size_, y - size_, x + size_, y + size_};
}

void COsnapMarkStatic::draw(CDC& context, const CRect& area) {
  drawOutline(context, square(area), PS_SOLID, 2, colorOf(kSnapMarker));
}

void COsnapApertureStatic::draw(CDC& context, const CRect& area) {
  const COLORREF color = colorOf(kCursor);
  CPen pen(PS_SOLID, 1, color);
  const HGDIOBJ before = context.SelectObject(pen.m_hObject);
  context.MoveTo(area.Width() / 2, 0);
  context.LineTo(area.Width() / 2, area.Height());
  context.MoveTo(0, area.Height() / 2);
  context.LineTo(area.Width(), area.Height() / 2);
  // The old pen goes back before the new one is destroyed, since GDI can't delete a pen that is
  // still selected.
  context.SelectObject(before);
  drawOutline(context, square(area), PS_SOLID, 1, color);
}

void CPickBoxStatic::draw(CDC& context, const CRect& area) {
  drawOutline(context, square(area), PS_SOLID, 1, colorOf(kCursor));
}

void CGripStatic::setColor(int index) {
  if (std::exchange(color_, index) != index) Invalidate();
}

void CGripStatic::draw(CDC& context, const CRect& area) {
  constexpr int kFrame = 252;
  const CRect place = square(area);
  // The fill covers the whole square, so the frame has to be drawn after it.
  context.FillSolidRect(&place, kxedGetRGB(color_));
  const CBrush frame(kxedGetRGB(kFrame));
  context.FrameRect(&place, &frame);
}
