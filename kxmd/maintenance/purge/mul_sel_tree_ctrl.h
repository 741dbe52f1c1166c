#pragma once

#include <vector>

#include "afx/tree_ctrl.h"

// A tree in which several items can be selected at once, with Ctrl and Shift.
class KstxMulSelTreeCtrl : public CTreeCtrl {
 public:
  // In the order in which they stand.
  std::vector<HTREEITEM> selectedItems() const;
  // Deletes all items.
  void clear();

  bool multiSelect = false;
  HTREEITEM anchor = nullptr;  // where a range starts

 protected:
  void OnLButtonDown(UINT flags, CPoint point);
  BOOL OnItemExpanded(NMTREEVIEW* notice, LRESULT* result);

  DECLARE_MESSAGE_MAP()

 private:
  void select(const std::vector<HTREEITEM>& items);
  std::vector<HTREEITEM> rangeTo(HTREEITEM item) const;
  void tellOwner();
};
