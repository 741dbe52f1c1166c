#pragma once

#include "afx/tree_ctrl.h"

// A tree with check boxes in which an item goes with all that is below it.
class MyExTreeCtrl : public CTreeCtrl {
 public:
  // The pictures of the boxes. A mixed one has items of both kinds below it.
  enum State { Unticked = 1, Ticked = 2, Mixed = 3 };
  // Tells the parent that the user has unticked an item, with its text.
  static constexpr UINT kUnticked = 2024;

  int checkState(HTREEITEM item) const;
  // Of this item alone.
  void setPicture(HTREEITEM item, int state);
  // Toggling is for a click, after which the tree itself still goes on to the next picture.
  void setCheckState(HTREEITEM item, int state, bool toggle);
  // From the item's parent to the top.
  void updateAncestors(HTREEITEM item);

 protected:
  BOOL OnClick(NMHDR*, LRESULT*);
  void OnKeyDown(UINT key, UINT, UINT);

  DECLARE_MESSAGE_MAP()

 private:
  void setChildrenState(HTREEITEM item, int state);
  void toggleByUser(HTREEITEM item);
};
