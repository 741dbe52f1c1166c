/*
 * Paints a picture as the ground of a dialog, stretched, tiled or centred, and lets labels and
 * buttons show it through. An empty picture_ switches this off, and erasing and control colours go
 * to CDialog. The stretched form draws from the resource in stretchedBitmap_, the other two from
 * picture_. The palette handlers keep the colours right on displays that use palettes.
 */
#include "session/about/bitmap_dialog.h"

#include "afx/common_controls.h"

#include "win/painting.h"

BEGIN_MESSAGE_MAP(CBitmapDialog, CDialog)
ON_WM_ERASEBKGND()
ON_WM_CTLCOLOR()
ON_MESSAGE(WM_QUERYNEWPALETTE, &CBitmapDialog::OnQueryNewPalette)
ON_MESSAGE(WM_PALETTECHANGED, &CBitmapDialog::OnPaletteChanged)
END_MESSAGE_MAP()

CBitmapDialog::CBitmapDialog(UINT templateId, CWnd* parent)
    : CDialog(templateId, parent), transparent_(GetStockObject(HOLLOW_BRUSH)) {}

void CBitmapDialog::drawStretched(CDC& context, const CRect& area) const {
  CBitmap bitmap;
  BITMAP form;
  // The sizes are tested before they serve as the source of the stretching; on failure nothing is
  // drawn.
  if (!bitmap.LoadBitmap(stretchedBitmap_) || !bitmap.GetBitmap(&form) || form.bmWidth <= 0 ||
      form.bmHeight <= 0)
    return;
  CMemoryDC source(&context);
  const HGDIOBJ before = source.SelectObject(bitmap.m_hObject);
  SetStretchBltMode(context.m_hDC, HALFTONE);
  StretchBlt(context.m_hDC, 0, 0, area.Width(), area.Height(), source.m_hDC, 0, 0, form.bmWidth,
             form.bmHeight, SRCCOPY);
  // A bitmap can't be deleted while it is selected, so the former one goes back before the
  // destructors run.
  source.SelectObject(before);
}

void CBitmapDialog::drawTiled(CDC& context, const CRect& area) const {
  // Tiles start at the top left and may reach past the edge: a width of 250 with a picture of 100
  // gives 0, 100 and 200.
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
    // The picture may be smaller than the window, so the ground is erased first. A larger one gets
    // a negative start, (200 - 300) / 2 = -50, and loses as much on both sides.
    CDialog::OnEraseBkgnd(context);
    picture_.draw(*context, (area.Width() - picture_.width()) / 2, (area.Height() - picture_.height()) / 2);
  }
  return TRUE;
}

bool CBitmapDialog::usePalette(bool inBackground) {
  const CClientDC context(this);
  const HPALETTE before = SelectPalette(context.m_hDC, picture_.palette(), inBackground);
  // A count above 0 means that entries were mapped anew, and then the window has to be repainted.
  const bool isChanged = RealizePalette(context.m_hDC) > 0;
  SelectPalette(context.m_hDC, before, TRUE);
  if (isChanged) Invalidate();
  return isChanged;
}

LRESULT CBitmapDialog::OnQueryNewPalette(WPARAM, LPARAM) {
  return picture_.palette() && m_hWnd ? usePalette(false) : Default();
}

LRESULT CBitmapDialog::OnPaletteChanged(WPARAM changedBy, LPARAM) {
  const auto window = reinterpret_cast<HWND>(changedBy);
  // Changes that this window or its children caused are left out; answering them by realizing
  // again could go on without end.
  if (!picture_.palette() || !m_hWnd || window == m_hWnd || IsChild(m_hWnd, window)) return Default();
  usePalette(true);
  return 0;
}

// A slider paints its own ground.
HBRUSH CBitmapDialog::OnCtlColor(CDC* context, CWnd* control, UINT kind) {
  const bool showsThrough =
      kind == CTLCOLOR_BTN || (kind == CTLCOLOR_STATIC && !dynamic_cast<CSliderCtrl*>(control));
  // The hollow brush and the transparent text ground belong together: without the second, text
  // would stand on a filled box.
  if (picture_.isEmpty() || !showsThrough) return CDialog::OnCtlColor(context, control, kind);
  context->SetBkMode(TRANSPARENT);
  return transparent_;
}
