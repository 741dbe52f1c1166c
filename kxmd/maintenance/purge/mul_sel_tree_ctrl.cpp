/*
 * Adds selection of several items to a tree control, with Ctrl, Shift and plain clicks. The
 * selection lives in the state bits of the items, not in a list, and anchor marks where a Shift
 * range starts. After each change made by a click or a collapse, the owner gets a selection
 * notice. Items are gathered from the first root downwards, so the tree is expected to have a
 * single root.
 */
#include "maintenance/purge/mul_sel_tree_ctrl.h"

#include <algorithm>

#include "win/keys.h"

BEGIN_MESSAGE_MAP(KstxMulSelTreeCtrl, CTreeCtrl)
ON_WM_LBUTTONDOWN()
ON_NOTIFY_REFLECT(TVN_ITEMEXPANDED, &KstxMulSelTreeCtrl::OnItemExpanded)
END_MESSAGE_MAP()

namespace {

// The item and all below it, or only those that are shown.
void addAll(const CTreeCtrl& tree, HTREEITEM item, bool onlyShown, std::vector<HTREEITEM>& all) {
  if (!item) return;
  all.push_back(item);
  // A closed item is counted itself, but what lies below it is out of sight.
  if (onlyShown && !tree.GetItemState(item, TVIS_EXPANDED)) return;
  for (HTREEITEM child = tree.GetChildItem(item); child; child = tree.GetNextSiblingItem(child))
    addAll(tree, child, onlyShown, all);
}

std::vector<HTREEITEM> itemsFrom(const CTreeCtrl& tree, HTREEITEM item, bool onlyShown = false) {
  std::vector<HTREEITEM> all;
  addAll(tree, item, onlyShown, all);
  return all;
}

}  // namespace

std::vector<HTREEITEM> KstxMulSelTreeCtrl::selectedItems() const {
  std::vector<HTREEITEM> selected = itemsFrom(*this, GetRootItem());
  std::erase_if(selected, [this](HTREEITEM item) { return !GetItemState(item, TVIS_SELECTED); });
  return selected;
}

void KstxMulSelTreeCtrl::clear() {
  // The handle dies with its item, so it mustn't outlive the deletion.
  anchor = nullptr;
  DeleteAllItems();
}

void KstxMulSelTreeCtrl::select(const std::vector<HTREEITEM>& items) {
  for (const HTREEITEM item : itemsFrom(*this, GetRootItem())) SetItemState(item, 0, TVIS_SELECTED);
  for (const HTREEITEM item : items) SetItemState(item, TVIS_SELECTED, TVIS_SELECTED);
}

// Only the item when the start of the range is out of sight.
std::vector<HTREEITEM> KstxMulSelTreeCtrl::rangeTo(HTREEITEM item) const {
  const std::vector<HTREEITEM> shown = itemsFrom(*this, GetRootItem(), true);
  auto first = std::find(shown.begin(), shown.end(), anchor),
       last = std::find(shown.begin(), shown.end(), item);
  if (first == shown.end() || last == shown.end()) return {item};
  // The anchor may lie below the clicked item, so the ends are put in order. The end of a range is
  // exclusive, hence one past the last.
  if (last < first) std::swap(first, last);
  return {first, last + 1};
}

// The dialog heard of the click before the selection was whole.
void KstxMulSelTreeCtrl::tellOwner() {
  NMTREEVIEW notice{};
  // Just the header is filled. The old and new items stay empty, so a handler has to ask
  // selectedItems for the selection.
  notice.hdr = {m_hWnd, static_cast<std::uintptr_t>(GetDlgCtrlID()), TVN_SELCHANGED};
  GetParent()->SendMessage(WM_NOTIFY, notice.hdr.idFrom, reinterpret_cast<LPARAM>(&notice));
}

void KstxMulSelTreeCtrl::OnLButtonDown(UINT flags, CPoint point) {
  // Must be read before Default, whose own handling of the click leaves one item selected.
  std::vector<HTREEITEM> selected = selectedItems();
  Default();
  UINT place = 0;
  const HTREEITEM hit = multiSelect ? HitTest(point, &place) : nullptr;
  // Clicks beside an item, or on its button, have been dealt with by Default and leave the anchor
  // alone.
  if (!hit || !(place & TVHT_ONITEM)) return;
  if (!anchor) anchor = GetRootItem();
  if (flags & MK_CONTROL) {
    // Ctrl takes out an item that was selected and adds one that wasn't; the anchor stays.
    if (std::erase(selected, hit) == 0) selected.push_back(hit);
    select(selected);
  } else if (flags & MK_SHIFT) {
    // The anchor stays here too. After a click on the second item, Shift on the fifth selects 2 to
    // 5, and Shift on the third then selects 2 to 3.
    select(rangeTo(hit));
  } else {
    anchor = hit;
    select({hit});
  }
  Invalidate();
  UpdateWindow();
  tellOwner();
}

// What can't be seen isn't selected.
BOOL KstxMulSelTreeCtrl::OnItemExpanded(NMTREEVIEW* notice, LRESULT*) {
  if (!multiSelect || notice->action != TVE_COLLAPSE) return FALSE;
  // The old anchor may be among the items now hidden, and a range can't start there, so the closed
  // item takes its place.
  anchor = notice->itemNew.hItem;
  for (const HTREEITEM item : itemsFrom(*this, anchor))
    if (item != anchor) SetItemState(item, 0, TVIS_SELECTED);
  tellOwner();
  return FALSE;
}
