#include "session/applications/app_list_ctrl.h"

#include "access/host_access.h"
#include "access/local_message.h"
#include "dialogs/interface_font.h"
#include "kstx/dialog.h"
#include "kxcore/applications.h"
#include "kxcore/frame_services.h"
#include "kxcore/path_parts.h"
#include "kxcore/system.h"
#include "session/applications/file_types.h"
#include "session/applications/path_lists.h"
#include "win/drop_files.h"

namespace {

constexpr int kFileColumn = 0, kPathColumn = 1;
constexpr int kMargin = 2;

KxString widthName(const wchar_t* names, int column) {
  return KxString().format(L"%sColumnWidth%d", names, column + 1);
}

CString cutToWidth(const CDC& context, const CString& text, int width) {
  const auto fits = [&](const std::wstring& part) { return context.GetTextExtent(part.c_str()).cx <= width; };
  const std::wstring whole = static_cast<LPCWSTR>(text);
  if (fits(whole)) return text;
  std::size_t length = 1;
  while (length < whole.size() && fits(whole.substr(0, length))) ++length;
  while (length > 1 && !fits(whole.substr(0, length) + L"...")) --length;
  const std::wstring cut = whole.substr(0, length) + L"...";
  return fits(cut) ? cut.c_str() : L"...";
}

}  // namespace

BEGIN_MESSAGE_MAP(CAppListCtrl, CListCtrl)
ON_WM_DROPFILES()
END_MESSAGE_MAP()

void CAppListCtrl::setUp(const CKdUiDialog& dialog, const wchar_t* widthNames) {
  ModifyStyleEx(0, WS_EX_ACCEPTFILES);
  SetExtendedStyle(GetExtendedStyle() | LVS_EX_FULLROWSELECT);
  const KxString headers[] = {messageText(42679, L"文件"), messageText(42680, L"路径")};
  constexpr DWORD kWidths[] = {80, 240};
  for (int column : {kFileColumn, kPathColumn}) {
    DWORD width = kWidths[column];
    dialog.GetDialogData(widthName(widthNames, column), width);
    InsertColumn(column, headers[column], LVCFMT_LEFT, static_cast<int>(width));
  }
}

void CAppListCtrl::storeColumnWidths(const CKdUiDialog& dialog, const wchar_t* widthNames) const {
  for (int column : {kFileColumn, kPathColumn})
    dialog.SetDialogData(widthName(widthNames, column), static_cast<DWORD>(GetColumnWidth(column)));
}

int CAppListCtrl::find(const KxString& path) const {
  for (int row = 0; row < GetItemCount(); ++row)
    if (path.compareNoCase(static_cast<LPCWSTR>(GetItemText(row, kPathColumn))) == 0) return row;
  return -1;
}

void CAppListCtrl::addAppListItem(const KxString& path, bool locked) {
  if (find(path) >= 0) return;
  const int row = InsertItem(0, fileNameOf(path));
  SetItemData(row, locked || isLispFile(path));
  SetItemText(row, kPathColumn, path);
}

void CAppListCtrl::addStored(const KxArray<KxString>& stored) {
  KxArray<KxString> once;
  for (const KxString& path : stored)
    if (!containsPath(once, path)) once.append(path);
  for (int i = once.length() - 1; i >= 0; --i) addAppListItem(once[i], false);
}

void CAppListCtrl::append(const KxString& path) {
  const int row = InsertItem(GetItemCount(), fileNameOf(path));
  SetItemText(row, kPathColumn, path);
}

KxArray<KxString> CAppListCtrl::paths() const {
  KxArray<KxString> all;
  for (int row = 0; row < GetItemCount(); ++row)
    all.append(static_cast<LPCWSTR>(GetItemText(row, kPathColumn)));
  return all;
}

KxArray<KxString> CAppListCtrl::selectedPaths() const {
  KxArray<KxString> selected;
  for (POSITION next = GetFirstSelectedItemPosition(); next;)
    selected.append(static_cast<LPCWSTR>(GetItemText(GetNextSelectedItem(next), kPathColumn)));
  return selected;
}

void CAppListCtrl::deleteSelected() {
  for (int row = GetItemCount() - 1; row >= 0; --row)
    if (GetItemState(row, LVIS_SELECTED)) DeleteItem(row);
}

void CAppListCtrl::deletePaths(const KxArray<KxString>& gone) {
  for (const KxString& path : gone)
    for (int row = find(path); row >= 0; row = find(path)) DeleteItem(row);
}

// Of the rows from the first dropped one on.
void CAppListCtrl::keepLoaded(int firstDropped, const KxArray<KxString>& loaded) {
  for (int row = GetItemCount() - 1; row >= firstDropped; --row) {
    const KxString path = static_cast<LPCWSTR>(GetItemText(row, kPathColumn));
    if (containsPath(loaded, path))
      SetItemData(row, isLispFile(path));
    else
      DeleteItem(row);
  }
}

void CAppListCtrl::OnDropFiles(HDROP drop) {
  constexpr UINT kCount = 0xFFFFFFFF;
  const int firstDropped = GetItemCount();
  auto dropped = std::make_unique<KxArray<KxString>>();
  for (UINT i = 0; i < DragQueryFileW(drop, kCount, nullptr, 0); ++i) {
    std::wstring path(DragQueryFileW(drop, i, nullptr, 0), L'\0');
    DragQueryFileW(drop, i, path.data(), static_cast<UINT>(path.size() + 1));
    dropped->append(path);
    append(path);
  }
  if (CVrFrameServices* frame = hostFrameServices()) frame->loadApplications(*dropped);
  if (listsLoaded) keepLoaded(firstDropped, *dropped);
  if (CWnd* dialog = GetParent() ? GetParent()->GetParent() : nullptr)
    dialog->SendMessage(kDroppedMessage, reinterpret_cast<WPARAM>(dropped.release()));
  DragFinish(drop);
}

void CAppListCtrl::MeasureItem(LPMEASUREITEMSTRUCT item) {
  constexpr int kLineHeight = 13;  // of the interface's font
  item->itemHeight = kLineHeight + 2 * kMargin;
}

void CAppListCtrl::drawColumn(CDC& context, int row, int column) const {
  CRect place;
  GetSubItemRect(row, column, LVIR_LABEL, place);
  place.top += kMargin;
  place.bottom -= kMargin;
  context.DrawText(cutToWidth(context, GetItemText(row, column), place.Width()), &place,
                   DT_LEFT | DT_SINGLELINE);
}

void CAppListCtrl::DrawItem(LPDRAWITEMSTRUCT item) {
  const int row = static_cast<int>(item->itemID);
  const bool isMarked = (item->itemState & ODS_SELECTED) && !isLocked(row);
  CDC& context = *CDC::FromHandle(item->hDC);
  context.FillSolidRect(&item->rcItem, GetSysColor(isMarked ? COLOR_HIGHLIGHT : COLOR_WINDOW));
  context.SetBkMode(TRANSPARENT);
  context.SetTextColor(isLocked(row) ? GetSysColor(COLOR_GRAYTEXT)
                       : isMarked    ? ~GetSysColor(COLOR_WINDOWTEXT) & 0xFFFFFF
                                     : GetSysColor(COLOR_WINDOWTEXT));
  const InterfaceFont font(context);
  for (int column : {kFileColumn, kPathColumn}) drawColumn(context, row, column);
  if (item->itemState & ODS_FOCUS) context.DrawFocusRect(&item->rcItem);
}
