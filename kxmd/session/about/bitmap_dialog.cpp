#include "session/about/bitmap_dialog.h"

#include "afx/common_controls.h"

#include "win/painting.h"

BEGIN_MESSAGE_MAP(CBitmapDialog, CDialog)
ON_WM_ERASEBKGND()
ON_WM_CTLCOLOR()
END_MESSAGE_MAP()

CBitmapDialog::CBitmapDialog(UINT templateId, CWnd* parent)
    : CDialog(templateId, parent), transparent_(GetStockObject(HOLLOW_BRUSH)) {}

void CBitmapDialog::drawStretched(CDC& context, const CRect& area) const {
  CBitmap bitmap;
  BITMAP form;
  if (!bitmap.LoadBitmap(stretchedBitmap_) || !bitmap.GetBitmap(&form) || form.bmWidth <= 0 ||
      form.bmHeight <= 0)
    return;
  CMemoryDC source(&context);
  const HGDIOBJ before = source.SelectObject(bitmap.m_hObject);
  SetStretchBltMode(context.m_hDC, HALFTONE);
  StretchBlt(context.m_hDC, 0, 0, area.Width(), area.Height(), source.m_hDC, 0, 0, form.bmWidth,
             form.bmHeight, SRCCOPY);
  source.SelectObject(before);
}

void CBitmapDialog::drawTiled(CDC& context, const CRect& area) const {
  for (int y = 0; y < area.Height(); y += picture_.height())
    for (int x = 0; x < area.Width(); x += picture_.width()) picture_.draw(context, x, y);
}

BOOL CBitmapDialog::OnEraseBkgnd(CDC* context) {
  if (picture_.isEmpty()) return CDialog::OnEraseBkgnd(context);
  CRect area;
  GetClientRect(&area);
  if (background_ == Background::Stretched) {
    drawStretched(*context, area);
  } else if (background_ == Background::Tiled) {
    drawTiled(*context, area);
  } else {
    CDialog::OnEraseBkgnd(context);
    picture_.draw(*context, (area.Width() - picture_.width()) / 2, (area.Height() - picture_.height()) / 2);
  }
  return TRUE;
}

// A slider paints its own ground.
HBRUSH CBitmapDialog::OnCtlColor(CDC* context, CWnd* control, UINT kind) {
  const bool showsThrough =
      kind == CTLCOLOR_BTN || (kind == CTLCOLOR_STATIC && !dynamic_cast<CSliderCtrl*>(control));
  if (picture_.isEmpty() || !showsThrough) return CDialog::OnCtlColor(context, control, kind);
  context->SetBkMode(TRANSPARENT);
  return transparent_;
}
