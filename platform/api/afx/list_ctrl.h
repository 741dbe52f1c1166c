#pragma once

#include "afx/wnd.h"
#include "win/list_view.h"

class CImageList;
using POSITION = std::uintptr_t;  // 0 at the end

// A list of rows with columns.
class CListCtrl : public CWnd {
 public:
  ~CListCtrl() override;

  int InsertColumn(int at, LPCWSTR text, int format = LVCFMT_LEFT, int width = -1, int subItem = -1);
  BOOL DeleteColumn(int at);
  int GetColumnCount() const;
  int GetColumnWidth(int column) const;
  BOOL SetColumnWidth(int column, int width);

  int GetItemCount() const;
  // Answers where the row went.
  int InsertItem(int at, LPCWSTR text, int image = 0);
  int InsertItem(const LVITEMW* item);
  BOOL DeleteItem(int row);
  BOOL DeleteAllItems();
  CString GetItemText(int row, int column) const;
  BOOL SetItemText(int row, int column, LPCWSTR text);
  std::uintptr_t GetItemData(int row) const;
  BOOL SetItemData(int row, std::uintptr_t data);
  // The row with this data, or -1.
  int FindItemData(std::uintptr_t data) const;

  UINT GetItemState(int row, UINT mask) const;
  // Of all rows when it is -1.
  BOOL SetItemState(int row, UINT state, UINT mask);
  BOOL GetCheck(int row) const;
  BOOL SetCheck(int row, BOOL checked = TRUE);
  int GetNextItem(int after, int flags) const;
  UINT GetSelectedCount() const;
  POSITION GetFirstSelectedItemPosition() const;
  int GetNextSelectedItem(POSITION& position) const;
  int GetSelectionMark() const { return GetNextItem(-1, LVNI_FOCUSED); }

  DWORD GetExtendedStyle() const;
  // Answers the styles that were set before.
  DWORD SetExtendedStyle(DWORD style);

  BOOL GetItemRect(int row, RECT* rect, UINT part) const;
  BOOL GetSubItemRect(int row, int column, int part, CRect& rect) const;
  int HitTest(CPoint point) const;
  BOOL EnsureVisible(int row, BOOL partly) const;
  CWnd* EditLabel(int row);

  // Answers with a number below 0 when the first comes before the second.
  using Comparison = int (*)(LPARAM first, LPARAM second, LPARAM with);
  BOOL SortItems(Comparison compare, std::uintptr_t with);

  // Of one with the style for it.
  virtual void DrawItem(LPDRAWITEMSTRUCT) {}
  virtual void MeasureItem(LPMEASUREITEMSTRUCT) {}

  DECLARE_MESSAGE_MAP()
};
