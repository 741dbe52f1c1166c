#include "tables/toolbar/style_box.h"

#include "win/drop_list.h"
#include "win/keys.h"

namespace TableUITools {

bool isStyleSeparator(const CComboBox& box, int entry) {
  CString text;
  if (entry >= 0 && entry < box.GetCount()) box.GetLBText(entry, text);
  return text == styleSeparatorText;
}

BEGIN_MESSAGE_MAP(CKxComboxList, CKdUiListBox)
ON_WM_LBUTTONDOWN()
ON_WM_LBUTTONDBLCLK()
ON_WM_MOUSEMOVE()
ON_WM_MOUSELEAVE()
END_MESSAGE_MAP()

int CKxComboxList::entryAt(const CPoint& at, RECT& place) const {
  for (int entry = 0; entry < GetCount(); ++entry)
    if (SendMessage(LB_GETITEMRECT, static_cast<WPARAM>(entry), reinterpret_cast<LPARAM>(&place)) != LB_ERR &&
        CRect(place).PtInRect(at))
      return entry;
  return -1;
}

void CKxComboxList::OnLButtonDown(UINT, CPoint at) {
  RECT place;
  if (!isStyleSeparator(box_, entryAt(at, place))) Default();
}

// The tip stands below its entry.
void CKxComboxList::OnMouseMove(UINT, CPoint at) {
  Default();
  CRect place;
  const int entry = entryAt(at, place);
  if (entry < 0 || isStyleSeparator(box_, entry)) return tip_.hide();
  CString text;
  GetText(entry, text);
  const int width = place.Width();
  place.OffsetRect(at.x - place.left, 2 * place.Height());
  ClientToScreen(&place);
  tip_.showText(*this, text, place.TopLeft(), width);
}

void CKxComboxList::OnMouseLeave() {
  tip_.hide();
  Default();
}

BEGIN_MESSAGE_MAP(CKxTableStyleDDYCombox, CKdUiComboBox)
ON_WM_KEYDOWN()
END_MESSAGE_MAP()

void CKxTableStyleDDYCombox::PreSubclassWindow() {
  CKdUiComboBox::PreSubclassWindow();
  COMBOBOXINFO info;
  if (SendMessage(CB_GETCOMBOBOXINFO, 0, reinterpret_cast<LPARAM>(&info)))
    list_.SubclassWindow(info.hwndList);
}

void CKxTableStyleDDYCombox::DrawItem(LPDRAWITEMSTRUCT item) {
  if (!isStyleSeparator(*this, static_cast<int>(item->itemID))) return CKdUiComboBox::DrawItem(item);
  CDC* context = CDC::FromHandle(item->hDC);
  const int middle = (item->rcItem.top + item->rcItem.bottom) / 2;
  context->MoveTo(item->rcItem.left, middle);
  context->LineTo(item->rcItem.right, middle);
}

// Home and the arrows lead past the lines. The parent hears of each choice.
void CKxTableStyleDDYCombox::OnKeyDown(UINT key, UINT, UINT) {
  if (key < VK_PRIOR || key > VK_DOWN) {
    Default();
    return;
  }
  const int selected = GetCurSel(), last = GetCount() - 1;
  if (selected < 0 || key == VK_PRIOR || key == VK_NEXT) return;
  const bool goesDown = key == VK_HOME || key == VK_RIGHT || key == VK_DOWN;
  int to = key == VK_HOME ? 0 : key == VK_END ? last : selected + (goesDown ? 1 : -1);
  while (isStyleSeparator(*this, to)) to += goesDown ? 1 : -1;
  if (to < 0 || to > last || to == selected) return;
  SetCurSel(to);
  GetParent()->SendMessage(WM_COMMAND, MAKEWPARAM(GetDlgCtrlID(), static_cast<int>(CBN_SELCHANGE)),
                           reinterpret_cast<LPARAM>(m_hWnd));
}

}  // namespace TableUITools
