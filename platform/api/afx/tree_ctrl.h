#pragma once

#include "afx/image_list.h"
#include "win/tree_view.h"

// A tree of items. Without a parent an item stands at the top.
class CTreeCtrl : public CWnd {
 public:
  ~CTreeCtrl() override;

  HTREEITEM InsertItem(LPCWSTR text, HTREEITEM parent = TVI_ROOT, HTREEITEM after = TVI_LAST);
  HTREEITEM InsertItem(LPCWSTR text, int image, int selectedImage, HTREEITEM parent = TVI_ROOT,
                       HTREEITEM after = TVI_LAST);
  // With all that is below it.
  BOOL DeleteItem(HTREEITEM item);
  BOOL DeleteAllItems() { return DeleteItem(TVI_ROOT); }
  UINT GetCount() const;

  // Null where there is none.
  HTREEITEM GetRootItem() const { return GetChildItem(TVI_ROOT); }
  HTREEITEM GetChildItem(HTREEITEM item) const;
  HTREEITEM GetNextSiblingItem(HTREEITEM item) const;
  HTREEITEM GetPrevSiblingItem(HTREEITEM item) const;
  HTREEITEM GetParentItem(HTREEITEM item) const;
  BOOL ItemHasChildren(HTREEITEM item) const { return GetChildItem(item) != nullptr; }

  CString GetItemText(HTREEITEM item) const;
  BOOL SetItemText(HTREEITEM item, LPCWSTR text);
  std::uintptr_t GetItemData(HTREEITEM item) const;
  BOOL SetItemData(HTREEITEM item, std::uintptr_t data);
  BOOL SetItemImage(HTREEITEM item, int image, int selectedImage);
  UINT GetItemState(HTREEITEM item, UINT mask) const;
  BOOL SetItemState(HTREEITEM item, UINT state, UINT mask);
  void SetImageList(CImageList* images, int which);
  BOOL GetCheck(HTREEITEM item) const;

  HTREEITEM GetSelectedItem() const;
  BOOL SelectItem(HTREEITEM item);
  BOOL Expand(HTREEITEM item, UINT how);
  HTREEITEM HitTest(CPoint point, UINT* flags = nullptr) const;
  CWnd* EditLabel(HTREEITEM item);
  // Answers false when an edit is open afterwards, because what was typed is to be mended.
  BOOL EndEditLabelNow(BOOL cancel);
  CWnd* GetEditControl() const;
};
