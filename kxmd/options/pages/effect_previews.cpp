/*
 * Draws two small pictures of how selection looks. The common base paints a black ground through
 * paintBuffered and leaves the rest to draw(), which each control overrides. The setters keep the
 * new look and invalidate the control, so the drawing follows with the next paint message.
 */
#include "options/pages/effect_previews.h"

#include "afx/pictures.h"
#include "kxcore/environment_colors.h"
#include "options/pages/buffered_paint.h"
#include "win/alpha_blend.h"

namespace {

constexpr COLORREF kRed = RGB(255, 0, 0), kWhite = RGB(255, 255, 255);

// Half as wide and high as the area: 100 by 60 at the origin gives 25, 15, 75, 45.
CRect middleOf(const CRect& area) {
  const int x = area.Width() / 4, y = area.Height() / 4;
  return {area.left + x, area.top + y, area.right - x, area.bottom - y};
}

}  // namespace

BEGIN_MESSAGE_MAP(CEffectPreviewCtrl, CStatic)
ON_WM_PAINT()
END_MESSAGE_MAP()

void CEffectPreviewCtrl::OnPaint() {
  paintBuffered(*this, RGB(0, 0, 0), [&](CDC& context, const CRect& area) { draw(context, area); });
}

void CSelectPreviewCtrl::setEffect(int effect) {
  effect_ = effect;
  Invalidate();
}

void CSelectPreviewCtrl::draw(CDC& context, const CRect& area) {
  const CRect object = middleOf(area);
  // Effect 0 is a thin dotted outline, 1 a thick solid one, and 2 the solid one with white dots on
  // top.
  drawOutline(context, object, effect_ ? PS_SOLID : PS_DOT, effect_ ? 3 : 1, kRed);
  if (effect_ == 2) drawOutline(context, object, PS_DOT, 1, kWhite);
  // The cursor: a box 10 wide and cross hairs 40 long, both centred on left + 2, bottom - 2.
  drawOutline(context, {object.left - 3, object.bottom - 7, object.left + 7, object.bottom + 3}, PS_SOLID, 1,
              kWhite);
  CPen pen(PS_SOLID, 1, kWhite);
  const HGDIOBJ before = context.SelectObject(pen.m_hObject);
  context.MoveTo(object.left - 18, object.bottom - 2);
  context.LineTo(object.left + 22, object.bottom - 2);
  context.MoveTo(object.left + 2, object.bottom - 22);
  context.LineTo(object.left + 2, object.bottom + 18);
  // The pen has to leave the context before it is destroyed at the end of the method.
  context.SelectObject(before);
}

void CAreaSelectCtrl::setLook(const Look& look) {
  look_ = look;
  Invalidate();
}

void CAreaSelectCtrl::draw(CDC& context, const CRect& area) {
  const CRect object = middleOf(area);
  const LONG middle = object.top + object.Height() / 2;
  drawOutline(context, object, PS_SOLID, 1, kRed);
  const CRect crossing{object.left - 20, middle - 10, object.left + 20, middle + 30};
  // Shading comes before the outline, which would otherwise be tinted by the fill.
  shade(context, crossing, look_.crossingColor);
  drawOutline(context, crossing, PS_DOT, 1, kWhite);
  const CRect window{object.right - 20, middle - 30, object.right + 20, middle + 10};
  shade(context, window, look_.windowColor);
  drawOutline(context, window, PS_SOLID, 1, kWhite);
}

void CAreaSelectCtrl::shade(CDC& context, const CRect& place, int color) const {
  if (look_.opacity < 1 || !look_.isShaded) return;
  const int width = place.Width(), height = place.Height();
  // Declared before the memory context, so that the context is destroyed first and lets go of the
  // bitmap.
  CBitmap bitmap;
  bitmap.CreateCompatibleBitmap(&context, width, height);
  CMemoryDC memory(&context);
  memory.SelectObject(bitmap.m_hObject);
  const CRect whole{0, 0, width, height};
  memory.FillSolidRect(&whole, kxedGetRGB(color));
  // Turns percent into 0 to 255: 25 gives 25 * 255 / 100 = 63. Dividing first would give 0 for
  // anything below 100.
  const BLENDFUNCTION how{.SourceConstantAlpha = static_cast<BYTE>(look_.opacity * 255 / 100)};
  AlphaBlend(context.m_hDC, place.left, place.top, width, height, memory.m_hDC, 0, 0, width, height, how);
}
