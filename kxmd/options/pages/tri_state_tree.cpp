/*
 * Keeps the boxes of a tree consistent, with the state held in each item's state image and not in
 * members. A click on a box or the space key goes through toggleByUser to setCheckState, which
 * sets the item, then what is below it, then recomputes its ancestors. The parent window is told
 * when the user's toggle takes a tick away.
 */
#include "options/pages/tri_state_tree.h"

#include "win/keys.h"

BEGIN_MESSAGE_MAP(MyExTreeCtrl, CTreeCtrl)
ON_NOTIFY_REFLECT(NM_CLICK, &MyExTreeCtrl::OnClick)
ON_WM_KEYDOWN()
END_MESSAGE_MAP()

int MyExTreeCtrl::checkState(HTREEITEM item) const {
  return static_cast<int>(GetItemState(item, TVIS_STATEIMAGEMASK) / INDEXTOSTATEIMAGEMASK(1));
}

void MyExTreeCtrl::setPicture(HTREEITEM item, int state) {
  SetItemState(item, INDEXTOSTATEIMAGEMASK(state), TVIS_STATEIMAGEMASK);
}

void MyExTreeCtrl::setChildrenState(HTREEITEM item, int state) {
  for (HTREEITEM child = GetChildItem(item); child; child = GetNextSiblingItem(child)) {
    // State 0 is an item without a box: it stays so, but the items below it are still reached.
    if (checkState(child)) setPicture(child, state);
    setChildrenState(child, state);
  }
}

void MyExTreeCtrl::updateAncestors(HTREEITEM item) {
  for (HTREEITEM parent = GetParentItem(item); parent; parent = GetParentItem(parent)) {
    const HTREEITEM first = GetChildItem(parent);
    int state = checkState(first);
    for (HTREEITEM child = first; child; child = GetNextSiblingItem(child))
      if (checkState(child) != state) state = Mixed;
    setPicture(parent, state);
  }
}

void MyExTreeCtrl::setCheckState(HTREEITEM item, int state, bool toggle) {
  if (toggle) state = checkState(item) == Unticked ? Ticked : Unticked;
  setPicture(item, state);
  setChildrenState(item, state);
  updateAncestors(item);
  // The tree's own step still follows, from 1 to 2 to 3 and back to 1, so Ticked is put back to 1
  // and Unticked to 3. The ancestors come first, while the true state stands.
  if (toggle) setPicture(item, state == Unticked ? Mixed : state - 1);
}

void MyExTreeCtrl::toggleByUser(HTREEITEM item) {
  // Read before toggling; a mixed item becomes unticked too.
  const bool isUnticked = checkState(item) != Unticked;
  setCheckState(item, Unticked, true);
  const CString text = GetItemText(item);
  if (isUnticked)
    GetParent()->SendMessage(kUnticked, reinterpret_cast<WPARAM>(item),
                             reinterpret_cast<LPARAM>(static_cast<LPCWSTR>(text)));
}

BOOL MyExTreeCtrl::OnClick(NMHDR*, LRESULT* result) {
  POINT at{};
  GetCursorPos(&at);
  ::ScreenToClient(m_hWnd, &at);
  UINT where = 0;
  const HTREEITEM item = HitTest(at, &where);
  if (item && where & TVHT_ONITEMSTATEICON) toggleByUser(item);
  *result = 0;
  return TRUE;
}

void MyExTreeCtrl::OnKeyDown(UINT key, UINT, UINT) {
  const HTREEITEM item = GetSelectedItem();
  if (key == VK_SPACE && item) toggleByUser(item);
  Default();
}
