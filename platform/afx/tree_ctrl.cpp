/*
 * Serves a tree control's calls from the TreeView behind the window handle. An HTREEITEM points to
 * a TreeItem that the tree owns, so methods that need only the item read or change it directly,
 * while those about order, selection, layout or editing ask the tree. A handle must not be used
 * once its item is gone.
 */
#include "afx/tree_ctrl.h"

#include "platform/controls/tree_view.h"
#include "platform/machine/call_log.h"
#include "platform/machine/machine.h"

namespace {

TreeView& tree(const CTreeCtrl* control) { return controlBehind<TreeView>(control->m_hWnd); }

// Null and TVI_ROOT both mean the unseen root, whose children are the top items; TVI_ROOT is only
// a marker and must not be dereferenced.
const TreeItem& itemOrRoot(const CTreeCtrl* control, HTREEITEM item) {
  return item && item != TVI_ROOT ? *item : tree(control).root;
}

}  // namespace

CTreeCtrl::~CTreeCtrl() = default;

HTREEITEM CTreeCtrl::InsertItem(LPCWSTR text, HTREEITEM parent, HTREEITEM after) {
  return InsertItem(text, 0, 0, parent, after);
}

HTREEITEM CTreeCtrl::InsertItem(LPCWSTR text, int image, int selectedImage, HTREEITEM parent,
                                HTREEITEM after) {
  return tree(this).insert(
      std::make_unique<TreeItem>(TreeItem{text ? text : L"", parent, image, selectedImage}), after);
}

BOOL CTreeCtrl::DeleteItem(HTREEITEM item) { return tree(this).remove(item); }
UINT CTreeCtrl::GetCount() const { return static_cast<UINT>(tree(this).count()); }

HTREEITEM CTreeCtrl::GetChildItem(HTREEITEM item) const {
  const auto& children = itemOrRoot(this, item).children;
  return children.empty() ? nullptr : children.front().get();
}

HTREEITEM CTreeCtrl::GetNextSiblingItem(HTREEITEM item) const { return tree(this).next(item); }
HTREEITEM CTreeCtrl::GetPrevSiblingItem(HTREEITEM item) const { return tree(this).previous(item); }

HTREEITEM CTreeCtrl::GetParentItem(HTREEITEM item) const {
  // The root is hidden from callers, so a top item answers null and a walk upwards ends there.
  return item->parent == &tree(this).root ? nullptr : item->parent;
}

// Like the other methods that go straight to the item, this needs a real one, not null or
// TVI_ROOT.
CString CTreeCtrl::GetItemText(HTREEITEM item) const { return std::wstring_view(item->text); }

BOOL CTreeCtrl::SetItemText(HTREEITEM item, LPCWSTR text) {
  item->text = text ? text : L"";
  return TRUE;
}

std::uintptr_t CTreeCtrl::GetItemData(HTREEITEM item) const { return item->data; }

BOOL CTreeCtrl::SetItemData(HTREEITEM item, std::uintptr_t data) {
  item->data = data;
  return TRUE;
}

BOOL CTreeCtrl::SetItemImage(HTREEITEM item, int image, int selectedImage) {
  item->image = image;
  item->selectedImage = selectedImage;
  return TRUE;
}

UINT CTreeCtrl::GetItemState(HTREEITEM item, UINT mask) const { return item->state & mask; }

BOOL CTreeCtrl::SetItemState(HTREEITEM item, UINT state, UINT mask) {
  // Only bits in the mask change: an old state of 0x1002 with mask 0xF000 and new state 0x2000
  // becomes 0x2002.
  item->state = (item->state & ~mask) | (state & mask);
  return TRUE;
}

BOOL CTreeCtrl::GetCheck(HTREEITEM item) const {
  return GetItemState(item, TVIS_STATEIMAGEMASK) == TreeView::kChecked;
}

HTREEITEM CTreeCtrl::GetSelectedItem() const { return tree(this).selected; }

BOOL CTreeCtrl::SelectItem(HTREEITEM item) {
  tree(this).select(item);
  // The answer comes from what is selected afterwards, not from the call itself.
  return tree(this).selected == item;
}

BOOL CTreeCtrl::Expand(HTREEITEM item, UINT how) {
  tree(this).expand(item, how);
  return TRUE;
}

HTREEITEM CTreeCtrl::HitTest(CPoint point, UINT* flags) const {
  const HTREEITEM item = tree(this).itemAt(point);
  // Without an item the flags are left as they were.
  if (!item || !flags) return item;
  // The check box is tested first, then the sides; the right edge lies outside. For a label from
  // 40 to 100, x 30 is indent, 99 label and 100 right.
  const RECT rect = tree(this).rectOf(item);
  *flags = tree(this).isOnCheck(item, point) ? TVHT_ONITEMSTATEICON
           : point.x < rect.left             ? TVHT_ONITEMINDENT
           : point.x >= rect.right           ? TVHT_ONITEMRIGHT
                                             : TVHT_ONITEMLABEL;
  return item;
}

void CTreeCtrl::SetImageList(CImageList* images, int which) {
  // The first state image stands for no state, so 3 images give 2 states; a list of 1 or fewer
  // leaves the number as it is.
  if (which == TVSIL_STATE && images->GetImageCount() > 1) tree(this).states = images->GetImageCount() - 1;
  Machine::current().calls.add(L"CTreeCtrl::SetImageList", L"%d images, %d", images->GetImageCount(), which);
}

CWnd* CTreeCtrl::EditLabel(HTREEITEM item) { return FromHandle(tree(this).editLabel(item)); }

BOOL CTreeCtrl::EndEditLabelNow(BOOL cancel) {
  tree(this).endEdit(!cancel);
  // Success means that no edit control is left, whichever way the edit was to end.
  return !GetEditControl();
}

CWnd* CTreeCtrl::GetEditControl() const {
  const HWND edit = tree(this).edit();
  return edit ? FromHandle(edit) : nullptr;
}
