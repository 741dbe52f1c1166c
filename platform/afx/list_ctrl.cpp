/*
 * Serves the list control's calls from the ListView behind the window handle. Columns, rows,
 * selection and item data live there and not in this object, so the window must exist before a
 * call.
 */
#include "afx/list_ctrl.h"

#include <algorithm>

#include "platform/controls/list_view.h"

namespace {
ListView& list(const CListCtrl* control) { return controlBehind<ListView>(control->m_hWnd); }
}  // namespace

CListCtrl::~CListCtrl() = default;

// A parent that is a CWnd hands these two back from DefWindowProc when its own map has not handled
// them.
BEGIN_MESSAGE_MAP(CListCtrl, CWnd)
ON_MESSAGE_REFLECT(WM_DRAWITEM, &CListCtrl::DrawItem)
ON_MESSAGE_REFLECT(WM_MEASUREITEM, &CListCtrl::MeasureItem)
END_MESSAGE_MAP()

int CListCtrl::InsertColumn(int at, LPCWSTR text, int format, int width, int) {
  auto& columns = list(this).columns;
  // A place outside the columns moves to the nearest end: with 3 columns, -1 becomes 0 and 9
  // becomes 3.
  at = std::clamp(at, 0, static_cast<int>(columns.size()));
  columns.insert(columns.begin() + at, {text, std::max(width, 0), format});
  return at;
}

int CListCtrl::GetColumnCount() const { return static_cast<int>(list(this).columns.size()); }

int CListCtrl::GetColumnWidth(int column) const {
  const bool exists = column >= 0 && column < GetColumnCount();
  return exists ? list(this).columns[static_cast<std::size_t>(column)].width : 0;
}

int CListCtrl::GetItemCount() const { return list(this).count(); }

int CListCtrl::InsertItem(int at, LPCWSTR text, int image) {
  return list(this).insert(at, {.texts = {text ? text : L""}, .image = image});
}

BOOL CListCtrl::DeleteItem(int row) { return list(this).remove(row); }

BOOL CListCtrl::DeleteAllItems() {
  list(this).clear();
  return TRUE;
}

CString CListCtrl::GetItemText(int row, int column) const {
  return std::wstring_view(list(this).text(row, column));
}

BOOL CListCtrl::SetItemText(int row, int column, LPCWSTR text) {
  list(this).setText(row, column, text ? text : L"");
  return list(this).has(row);
}

std::uintptr_t CListCtrl::GetItemData(int row) const {
  return list(this).has(row) ? list(this).row(row).data : 0;
}

BOOL CListCtrl::SetItemData(int row, std::uintptr_t data) {
  if (!list(this).has(row)) return FALSE;
  list(this).row(row).data = data;
  return TRUE;
}

UINT CListCtrl::GetItemState(int row, UINT mask) const {
  return list(this).has(row) ? list(this).row(row).state & mask : 0;
}

BOOL CListCtrl::SetItemState(int row, UINT state, UINT mask) {
  list(this).setState(row, state, mask);
  // A negative row is accepted, as the system's list view takes -1 for all rows.
  return row < 0 || list(this).has(row);
}

// Only LVNI_FOCUSED and LVNI_SELECTED are translated into row states; other flags have no effect.
int CListCtrl::GetNextItem(int after, int flags) const {
  return list(this).next(
      after, (flags & LVNI_FOCUSED ? LVIS_FOCUSED : 0) | (flags & LVNI_SELECTED ? LVIS_SELECTED : 0));
}

UINT CListCtrl::GetSelectedCount() const {
  const auto& rows = list(this).rows;
  return static_cast<UINT>(
      std::count_if(rows.begin(), rows.end(), [](const auto& row) { return row.state & LVIS_SELECTED; }));
}

// A position is the row plus 1, so that 0 can mean the end: row 0 gives 1, and no row, -1, gives
// 0.
POSITION CListCtrl::GetFirstSelectedItemPosition() const {
  return static_cast<POSITION>(GetNextItem(-1, LVNI_SELECTED) + 1);
}

int CListCtrl::GetNextSelectedItem(POSITION& position) const {
  const int row = static_cast<int>(position) - 1;
  // The next position is found before the row is returned, so the caller may unselect that row.
  // With rows 0 and 3 selected, position 1 answers row 0 and becomes 4. Stop at position 0, which
  // would answer -1 and start again.
  position = static_cast<POSITION>(GetNextItem(row, LVNI_SELECTED) + 1);
  return row;
}

DWORD CListCtrl::GetExtendedStyle() const { return list(this).extendedStyle(); }
DWORD CListCtrl::SetExtendedStyle(DWORD style) { return list(this).setExtendedStyle(style); }

BOOL CListCtrl::GetSubItemRect(int row, int column, int, CRect& rect) const {
  rect = list(this).rectOf(row, column);
  return list(this).has(row);
}

CWnd* CListCtrl::EditLabel(int row) { return FromHandle(list(this).editLabel(row)); }
