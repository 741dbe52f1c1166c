/*
 * Loads bitmaps from the module that carries them, draws bitmap buttons and runs link controls.
 * LoadBitmaps fills up to four pictures, and DrawItem picks one by the button's state. A link
 * takes its colour from its hover and visited flags, which the mouse and click handlers set.
 */
#include "afx/pictures.h"

#include <cstring>

#include "platform/machine/machine.h"
#include "platform/machine/modules.h"
#include "win/shell.h"

CBitmap::~CBitmap() = default;
CMemoryDC::~CMemoryDC() { DeleteDC(m_hDC); }
CBitmapButton::~CBitmapButton() = default;
CMFCLinkCtrl::~CMFCLinkCtrl() = default;

HINSTANCE AfxFindResourceHandle(LPCWSTR name, LPCWSTR type) {
  // name holds a number, as MAKEINTRESOURCEW makes it, and must not be read as text. Types other
  // than bitmap and dialog match no module.
  const auto id = static_cast<UINT>(reinterpret_cast<std::uintptr_t>(name));
  return Machine::current().modules.findCarrier([&](const Modules::Module& module) {
    return type == RT_BITMAP ? module.bitmaps.contains(id) : type == RT_DIALOG && module.dialogs.contains(id);
  });
}

BOOL CBitmap::LoadBitmap(UINT id) {
  const HINSTANCE module = AfxFindResourceHandle(MAKEINTRESOURCEW(id), RT_BITMAP);
  return Attach(static_cast<HBITMAP>(LoadImageW(module, MAKEINTRESOURCEW(id), IMAGE_BITMAP, 0, 0, 0)));
}

BOOL CBitmapButton::LoadBitmaps(UINT normal, UINT selected, UINT focused, UINT disabled) {
  // An id of 0 counts as success and only clears the old picture, so the three state pictures are
  // optional.
  const auto load = [](CBitmap& bitmap, UINT id) {
    bitmap.DeleteObject();
    return !id || bitmap.LoadBitmap(id);
  };
  const bool hasFirst = normal && load(m_bitmap, normal);
  const bool hasOthers =
      load(m_bitmapSel, selected) && load(m_bitmapFocus, focused) && load(m_bitmapDisabled, disabled);
  return hasFirst && hasOthers;
}

void CBitmapButton::DrawItem(LPDRAWITEMSTRUCT item) {
  CBitmap* picture = &m_bitmap;
  const auto use = [&](UINT state, CBitmap& other) {
    if (item->itemState & state && other.m_hObject) picture = &other;
  };
  // Later calls win, so selected beats disabled and disabled beats focused; a state without a
  // picture of its own keeps the one found before.
  use(ODS_FOCUS, m_bitmapFocus);
  use(ODS_DISABLED, m_bitmapDisabled);
  use(ODS_SELECTED, m_bitmapSel);
  BITMAP size;
  if (!picture->GetBitmap(&size)) return;
  CMemoryDC memory;
  memory.SelectObject(picture->m_hObject);
  BitBlt(item->hDC, item->rcItem.left, item->rcItem.top, size.bmWidth, size.bmHeight, memory.m_hDC, 0, 0,
         SRCCOPY);
}

BEGIN_MESSAGE_MAP(CMFCLinkCtrl, CButton)
ON_CONTROL_REFLECT(BN_CLICKED, &CMFCLinkCtrl::OnClicked)
ON_WM_PAINT()
ON_WM_MOUSEMOVE()
ON_WM_MOUSELEAVE()
END_MESSAGE_MAP()

void CMFCLinkCtrl::OnPaint() {
  CPaintDC context(this);
  CRect area;
  GetClientRect(&area);
  OnDraw(&context, area, 0);
}

void CMFCLinkCtrl::OnDraw(CDC* context, const CRect& area, UINT) {
  constexpr COLORREF kLink = RGB(0, 102, 204), kHovered = RGB(0, 68, 160), kVisited = RGB(102, 0, 153);
  CString text;
  GetWindowText(text);
  context->SetTextColor(m_bHover ? kHovered : m_bVisited ? kVisited : kLink);
  CRect place = area;
  context->DrawText(text, &place, m_bMultilineText ? DT_WORDBREAK : DT_SINGLELINE);
}

BOOL CMFCLinkCtrl::OnClicked() {
  // With m_bDefaultClickProcess set, nothing is launched here and the link does not turn visited.
  if (m_bDefaultClickProcess) return FALSE;
  CString link = m_strURL;
  // The control's own text serves as the link when no URL is set; the prefix goes in front of
  // either.
  if (link.IsEmpty()) GetWindowText(link);
  ShellExecuteW(nullptr, nullptr, CString((std::wstring(m_strPrefix) + std::wstring(link)).c_str()), nullptr,
                nullptr, SW_SHOWNORMAL);
  m_bVisited = TRUE;
  Invalidate();
  return TRUE;
}

void CMFCLinkCtrl::OnMouseMove(UINT keys, CPoint at) {
  m_bHover = TRUE;
  CButton::OnMouseMove(keys, at);
}

void CMFCLinkCtrl::OnMouseLeave() {
  m_bHover = FALSE;
  Invalidate();
}
