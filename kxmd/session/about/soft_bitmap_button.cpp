#include "session/about/soft_bitmap_button.h"

#include "access/display_scale.h"
#include "win/cursor.h"
#include "win/painting.h"

namespace {

bool hasSize(const CBitmap& bitmap, BITMAP& form) {
  return bitmap.GetBitmap(&form) && form.bmWidth > 0 && form.bmHeight > 0;
}

void drawBitmap(CDC& context, const CRect& to, const CBitmap& bitmap, const BITMAP& form) {
  CMemoryDC source(&context);
  const HGDIOBJ before = source.SelectObject(bitmap.m_hObject);
  SetStretchBltMode(context.m_hDC, HALFTONE);
  StretchBlt(context.m_hDC, to.left, to.top, to.Width(), to.Height(), source.m_hDC, 0, 0, form.bmWidth,
             form.bmHeight, SRCCOPY);
  source.SelectObject(before);
}

CRect fitted(const CRect& area, const BITMAP& form) {
  const double scale = std::min(static_cast<double>(area.Width()) / form.bmWidth,
                                static_cast<double>(area.Height()) / form.bmHeight);
  const int width = static_cast<int>(form.bmWidth * scale), height = static_cast<int>(form.bmHeight * scale);
  const int left = area.left + (area.Width() - width) / 2, top = area.top + (area.Height() - height) / 2;
  return CRect(left, top, left + width, top + height);
}

}  // namespace

void scaleBitmapForDpi(CBitmap& bitmap) {
  BITMAP form;
  if (!hasSize(bitmap, form)) return;
  const int width = scaleForDpi(form.bmWidth), height = scaleForDpi(form.bmHeight);
  if (width <= form.bmWidth) return;
  CMemoryDC target;
  CBitmap larger;
  if (!larger.CreateCompatibleBitmap(&target, width, height)) return;
  const HGDIOBJ before = target.SelectObject(larger.m_hObject);
  drawBitmap(target, CRect(0, 0, width, height), bitmap, form);
  target.SelectObject(before);
  bitmap.DeleteObject();
  bitmap.Attach(larger.Detach());
}

BEGIN_MESSAGE_MAP(CSoftBitmapButton, CBitmapButton)
ON_WM_MOUSEMOVE()
ON_WM_MOUSELEAVE()
END_MESSAGE_MAP()

BOOL CSoftBitmapButton::loadScaled(UINT normal, UINT selected, UINT hovered) {
  ModifyStyle(0, BS_OWNERDRAW);
  if (!LoadBitmaps(normal, selected, hovered)) return FALSE;
  for (CBitmap* bitmap : {&m_bitmap, &m_bitmapSel, &m_bitmapFocus, &m_bitmapDisabled})
    scaleBitmapForDpi(*bitmap);
  return TRUE;
}

void CSoftBitmapButton::OnMouseMove(UINT keys, CPoint at) {
  if (!isHovered_) {
    TRACKMOUSEEVENT leaving{sizeof leaving, TME_LEAVE, m_hWnd, 0};
    TrackMouseEvent(&leaving);
    isHovered_ = true;
    Invalidate(FALSE);
  }
  CBitmapButton::OnMouseMove(keys, at);
}

void CSoftBitmapButton::OnMouseLeave() {
  isHovered_ = false;
  Invalidate(FALSE);
}

const CBitmap& CSoftBitmapButton::pictureFor(UINT state) const {
  if ((state & ODS_SELECTED) && m_bitmapSel.m_hObject) return m_bitmapSel;
  if ((state & ODS_DISABLED) && m_bitmapDisabled.m_hObject) return m_bitmapDisabled;
  return isHovered_ && m_bitmapFocus.m_hObject ? m_bitmapFocus : m_bitmap;
}

void CSoftBitmapButton::DrawItem(LPDRAWITEMSTRUCT item) {
  const CBitmap& picture = pictureFor(item->itemState);
  BITMAP form;
  if (!hasSize(picture, form)) return;
  CDC& context = *CDC::FromHandle(item->hDC);
  const CRect area(item->rcItem);
  context.FillSolidRect(&area, RGB(255, 255, 255));
  drawBitmap(context, stretches ? area : fitted(area, form), picture, form);
}
