#include "dialogs/image_list_box.h"

namespace {

// What the context had before comes back.
class DrawingColors {
 public:
  DrawingColors(CDC& context, COLORREF text, COLORREF background)
      : context_(context), text_(context.SetTextColor(text)), background_(context.SetBkColor(background)) {}
  ~DrawingColors() {
    context_.SetTextColor(text_);
    context_.SetBkColor(background_);
  }
  DrawingColors(const DrawingColors&) = delete;
  DrawingColors& operator=(const DrawingColors&) = delete;

  COLORREF backgroundBefore() const { return background_; }

 private:
  CDC& context_;
  const COLORREF text_;
  const COLORREF background_;
};

}  // namespace

void CImageListComboBox::loadPictures(UINT bitmap, int width) {
  imageWidth_ = width;
  images_.Create(bitmap, width, GetCount(), RGB(255, 0, 0));
}

void CImageListComboBox::DrawItem(LPDRAWITEMSTRUCT item) {
  const int index = static_cast<int>(item->itemID);
  if (index == -1) return;
  CDC& context = *CDC::FromHandle(item->hDC);
  const bool isSelected = item->itemState & ODS_SELECTED;
  const CRect all = item->rcItem;
  const CRect text(all.left + imageWidth_, all.top, all.right, all.bottom);
  const DrawingColors colors(context, GetSysColor(isSelected ? COLOR_HIGHLIGHTTEXT : COLOR_WINDOWTEXT),
                             GetSysColor(COLOR_WINDOW));
  context.FillSolidRect(&all, IsWindowEnabled() ? GetSysColor(COLOR_WINDOW) : colors.backgroundBefore());
  images_.Draw(&context, index, all.TopLeft(), ILD_TRANSPARENT);
  if (isSelected) context.FillSolidRect(&text, GetSysColor(COLOR_HIGHLIGHT));
  if (isSelected && item->itemState & ODS_FOCUS && ::GetFocus() == m_hWnd) context.DrawFocusRect(&text);

  CString label;
  GetLBText(index, label);
  CRect line(text.left + 1, text.top, text.right, text.bottom);
  context.DrawText(label, &line, DT_SINGLELINE | DT_VCENTER);
}
