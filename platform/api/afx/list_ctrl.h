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
  int GetColumnCount() const;
  int GetColumnWidth(int column) const;

  int GetItemCount() const;
  // Answers where the row went.
  int InsertItem(int at, LPCWSTR text, int image = 0);
  BOOL DeleteItem(int row);
  BOOL DeleteAllItems();
  CString GetItemText(int row, int column) const;
  BOOL SetItemText(int row, int column, LPCWSTR text);
  std::uintptr_t GetItemData(int row) const;
  BOOL SetItemData(int row, std::uintptr_t data);

  UINT GetItemState(int row, UINT mask) const;
  // Of all rows when it is -1.
  BOOL SetItemState(int row, UINT state, UINT mask);
  int GetNextItem(int after, int flags) const;
  UINT GetSelectedCount() const;
  POSITION GetFirstSelectedItemPosition() const;
  int GetNextSelectedItem(POSITION& position) const;

  DWORD GetExtendedStyle() const;
  // Answers the styles that were set before.
  DWORD SetExtendedStyle(DWORD style);

  BOOL GetSubItemRect(int row, int column, int part, CRect& rect) const;
  CWnd* EditLabel(int row);

  // Of one with the style for it.
  virtual void DrawItem(LPDRAWITEMSTRUCT) {}
  virtual void MeasureItem(LPMEASUREITEMSTRUCT) {}

  DECLARE_MESSAGE_MAP()
};
