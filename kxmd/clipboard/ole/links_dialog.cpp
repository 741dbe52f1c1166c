#include "clipboard/ole/links_dialog.h"

#include <algorithm>

#include "win/bitmaps.h"
#include "win/metafile_records.h"
#include "win/text_ellipsis.h"

DWORD CKstxOleUILinkInfo::GetNextLink(DWORD link) {
  return link < static_cast<DWORD>(items_.length()) ? link + 1 : 0;
}

bool CKstxOleUILinkInfo::select(DWORD link) {
  const bool isKnown = link > 0 && link <= static_cast<DWORD>(items_.length());
  m_pSelectedItem = isKnown ? items_[static_cast<int>(link) - 1] : nullptr;
  return isKnown;
}

HRESULT CKstxOleUILinkInfo::SetLinkUpdateOptions(DWORD link, DWORD options) {
  return select(link) ? COleUILinkInfo::SetLinkUpdateOptions(link, options) : E_INVALIDARG;
}
HRESULT CKstxOleUILinkInfo::GetLinkUpdateOptions(DWORD link, DWORD* options) {
  return select(link) ? COleUILinkInfo::GetLinkUpdateOptions(link, options) : E_INVALIDARG;
}
HRESULT CKstxOleUILinkInfo::SetLinkSource(DWORD link, LPCWSTR name) {
  return select(link) ? COleUILinkInfo::SetLinkSource(link, name) : E_INVALIDARG;
}
HRESULT CKstxOleUILinkInfo::GetLinkSource(DWORD link, OleLinkSource* source) {
  return select(link) ? COleUILinkInfo::GetLinkSource(link, source) : E_INVALIDARG;
}
HRESULT CKstxOleUILinkInfo::OpenLinkSource(DWORD link) {
  return select(link) ? COleUILinkInfo::OpenLinkSource(link) : E_INVALIDARG;
}
HRESULT CKstxOleUILinkInfo::UpdateLink(DWORD link, BOOL showsErrors) {
  return select(link) ? COleUILinkInfo::UpdateLink(link, showsErrors) : E_INVALIDARG;
}
HRESULT CKstxOleUILinkInfo::CancelLink(DWORD link) {
  return select(link) ? COleUILinkInfo::CancelLink(link) : E_INVALIDARG;
}

namespace {

constexpr UINT ID_HELP = 57670;

UINT linksDialogHook(HWND dialog, UINT message, WPARAM wParam, LPARAM lParam) {
  if (message == WM_INITDIALOG) return COleDialog::DialogProcedure(dialog, message, wParam, lParam);
  if (message != WM_COMMAND || LOWORD(wParam) != IDC_OLEUIHELP) return 0;
  SendMessageW(dialog, WM_COMMAND, ID_HELP, 0);
  return 1;
}

int collectLinkRowText(HDC context, HANDLETABLE* objects, const ENHMETARECORD* record, int count,
                       LPARAM data) {
  if (record->iType == EMR_EXTTEXTOUTA || record->iType == EMR_EXTTEXTOUTW)
    reinterpret_cast<std::vector<std::wstring>*>(data)->push_back(textOf(*record));
  PlayEnhMetaFileRecord(context, objects, record, static_cast<UINT>(count));
  return 1;
}

}  // namespace

BEGIN_MESSAGE_MAP(CKstxOleLinksDialog, COleDialog)
ON_MESSAGE(WM_DRAWITEM, &CKstxOleLinksDialog::OnDrawItem)
END_MESSAGE_MAP()

CKstxOleLinksDialog::CKstxOleLinksDialog(const KxArray<COleClientItem*>& items) : links_(items) {
  setup_.lpfnHook = linksDialogHook;
  setup_.lpOleUILinkContainer = &links_;
}

std::intptr_t CKstxOleLinksDialog::DoModal() {
  links_.m_bUpdateLinks = TRUE;
  setup_.hWndOwner = PreModal();
  const std::intptr_t result = MapResult(OleUIEditLinksW(&setup_));
  PostModal();
  return result;
}

// The dialog doesn't tell its texts, but draws them.
std::vector<std::wstring> CKstxOleLinksDialog::defaultTexts(DRAWITEMSTRUCT& item) {
  const HDC screen = item.hDC;
  item.hDC = CreateEnhMetaFileW(nullptr, nullptr, nullptr, nullptr);
  Default();
  const HENHMETAFILE picture = CloseEnhMetaFile(item.hDC);
  item.hDC = screen;

  const HDC context = CreateCompatibleDC(screen);
  const HBITMAP bitmap = CreateCompatibleBitmap(screen, item.rcItem.right - item.rcItem.left,
                                                item.rcItem.bottom - item.rcItem.top);
  const HGDIOBJ before = bitmap ? SelectObject(context, bitmap) : nullptr;
  std::vector<std::wstring> texts;
  EnumEnhMetaFile(context, picture, collectLinkRowText, reinterpret_cast<LPARAM>(&texts));
  if (before) SelectObject(context, before);
  DeleteDC(context);
  DeleteObject(bitmap);
  DeleteEnhMetaFile(picture);
  return texts;
}

// Below their headings, or in fixed parts where there are none.
std::vector<RECT> CKstxOleLinksDialog::columnsOf(const RECT& row) const {
  std::vector<RECT> columns(3, row);
  const HWND list = ::GetDlgItem(m_hWnd, IDC_EL_LINKSLISTBOX);
  const HWND headings[] = {::GetDlgItem(m_hWnd, IDC_EL_COL1), ::GetDlgItem(m_hWnd, IDC_EL_COL2),
                           ::GetDlgItem(m_hWnd, IDC_EL_COL3)};
  if (list && std::find(std::begin(headings), std::end(headings), nullptr) == std::end(headings)) {
    for (std::size_t i = 0; i < columns.size(); ++i) {
      RECT heading;
      ::GetWindowRect(headings[i], &heading);
      FromHandle(list)->ScreenToClient(&heading);
      columns[i].left = heading.left;
      columns[i].right = heading.right;
    }
    return columns;
  }
  const LONG width = row.right - row.left;
  columns[0].right = columns[1].left = row.left + width * 19 / 36;
  columns[1].right = columns[2].left = columns[1].left + width * 10 / 36;
  return columns;
}

LRESULT CKstxOleLinksDialog::OnDrawItem(WPARAM control, LPARAM parameter) {
  constexpr UINT ODS_COMBOBOXEDIT = 0x1000;
  auto& item = *reinterpret_cast<DRAWITEMSTRUCT*>(parameter);
  if (control != IDC_EL_LINKSLISTBOX || item.CtlType != ODT_LISTBOX || item.itemID == static_cast<UINT>(-1))
    return Default();
  const std::vector<std::wstring> texts = defaultTexts(item);
  if (texts.empty()) return Default();

  const bool isPlain = !(item.itemState & ODS_COMBOBOXEDIT),
             isSelected = isPlain && item.itemState & ODS_SELECTED;
  if (isPlain)
    FillRect(item.hDC, &item.rcItem, GetSysColorBrush(isSelected ? COLOR_HIGHLIGHT : COLOR_WINDOW));
  const COLORREF color =
      SetTextColor(item.hDC, GetSysColor(isSelected ? COLOR_HIGHLIGHTTEXT : COLOR_WINDOWTEXT));
  const int mode = SetBkMode(item.hDC, TRANSPARENT);
  std::vector<RECT> columns = columnsOf(item.rcItem);
  for (std::size_t i = 0; i < std::min(texts.size(), columns.size()); ++i)
    DrawTextW(item.hDC, texts[i].c_str(), static_cast<int>(texts[i].size()), &columns[i],
              DT_SINGLELINE | DT_VCENTER | (i == 0 ? DT_PATH_ELLIPSIS : 0));
  SetBkMode(item.hDC, mode);
  SetTextColor(item.hDC, color);
  return TRUE;
}
