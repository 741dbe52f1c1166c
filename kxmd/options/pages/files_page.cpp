/*
 * Shows the file locations of the profile as a tree in which entries can be browsed for, added,
 * removed, moved and retyped. Each item carries a pointer to its FileLocationNode, and the
 * handlers change node and item together. The nodes are committed in saveSettings, after which
 * fonts, path environment and enterprise menus follow if their values changed. A label edit runs
 * from OnBeginLabel to OnEndLabel, and ExchangeData ends one that is still open before the page is
 * stored.
 */
#include "options/pages/files_page.h"

#include "access/display_scale.h"
#include "access/host_access.h"
#include "access/local_message.h"
#include "access/resource_scope.h"
#include "afx/data_exchange.h"
#include "afx/pictures.h"
#include "kxcore/file_locations.h"
#include "kxcore/profile_values.h"
#include "kxcore/system.h"
#include "options/pages/enterprise_menu.h"
#include "win/keys.h"

namespace {

constexpr int kTree = 42032, kBrowse = 42034, kAdd = 42035, kRemove = 42036, kMoveUp = 42037,
              kMoveDown = 42038, kSetCurrent = 42039;

constexpr ControlTip kTips[] = {
    {kBrowse, 30452, L"选择文件或文件夹。"},       {kAdd, 30453, L"在选定的列表中添加一个路径。"},
    {kRemove, 30454, L"删除选定的路径。"},         {kMoveUp, 30455, L"将选定的路径上移一位。"},
    {kMoveDown, 30456, L"将选定的路径下移一位。"}, {kSetCurrent, 30457, L"将选定的项目置为当前。"}};

// saveSettings calls this before and after the commit to see whether the path changed.
KxString supportPath() {
  KxString path;
  hostProfileValues()->readString(L"General", L"KSTX", path);
  return path;
}

}  // namespace

BEGIN_MESSAGE_MAP(COptionsPagePath, COptionsPageBase)
ON_BN_CLICKED(kBrowse, &COptionsPagePath::OnBrowse)
ON_BN_CLICKED(kAdd, &COptionsPagePath::OnAdd)
ON_BN_CLICKED(kRemove, &COptionsPagePath::OnRemove)
ON_BN_CLICKED(kMoveUp, &COptionsPagePath::OnMoveUp)
ON_BN_CLICKED(kMoveDown, &COptionsPagePath::OnMoveDown)
ON_BN_CLICKED(kSetCurrent, &COptionsPagePath::OnSetCurrent)
ON_NOTIFY(TVN_SELCHANGED, kTree, &COptionsPagePath::OnSelected)
ON_NOTIFY(TVN_ITEMEXPANDED, kTree, &COptionsPagePath::OnOpened)
ON_NOTIFY(NM_CLICK, kTree, &COptionsPagePath::OnClick)
ON_NOTIFY(NM_DBLCLK, kTree, &COptionsPagePath::OnDoubleClick)
ON_NOTIFY(TVN_BEGINLABELEDIT, kTree, &COptionsPagePath::OnBeginLabel)
ON_NOTIFY(TVN_ENDLABELEDIT, kTree, &COptionsPagePath::OnEndLabel)
END_MESSAGE_MAP()

void COptionsPagePath::DoDataExchange(CDataExchange* exchange) {
  COptionsPageBase::DoDataExchange(exchange);
  DDX_Control(exchange, kTree, tree_);
}

// --- the tree

void COptionsPagePath::initHelpTexts() {
  // The tree takes up the extra width and height, while the buttons beside it just shift to the
  // right.
  letFollow(kHeightens, 100, {kTree});
  letFollow(kWidens, 100, {kTree});
  letFollow(kMovesRight, 100, {kBrowse, kAdd, kRemove, kMoveUp, kMoveDown, kSetCurrent});
  loadPictures();
  explainControls(kTips);
  const KxString about = messageText(
      30451,
      L"指定文件夹，以供 %s "
      L"在其中查找当前文件夹中所不存在的文字字体、自定义文件、插件、要插入的图形、线型和填充图案。");
  explainControl(tree_, KxString().format(about, CVrSystem::instance()->vrAppInfo()->appName()));
}

void COptionsPagePath::loadPictures() {
  constexpr int kSize = 20, kCount = 31;
  constexpr UINT kStrip = 10016;
  constexpr COLORREF kTransparent = RGB(255, 0, 255);
  // Has to be in place before LoadBitmap, which looks for the strip in the current resource
  // module.
  const ResourceModuleScope resources;
  const int size = scaleForDpi(kSize);
  pictures_.Create(size, size, ILC_COLOR24 | ILC_MASK, kCount, 1);
  CBitmap strip;
  strip.LoadBitmap(kStrip);
  if (size == kSize) {
    pictures_.Add(&strip, kTransparent);
  } else {
    CClientDC screen(this);
    CMemoryDC from(&screen), to(&screen);
    CBitmap scaled;
    scaled.CreateCompatibleBitmap(&screen, size * kCount, size);
    from.SelectObject(strip.m_hObject);
    to.SelectObject(scaled.m_hObject);
    // The strip is a row of 31 pictures, each 20 by 20. If they are to be 30 high, 620 by 20 is
    // stretched to 930 by 30, so each picture still fills its own cell.
    StretchBlt(to.m_hDC, 0, 0, size * kCount, size, from.m_hDC, 0, 0, kSize * kCount, kSize, SRCCOPY);
    pictures_.Add(&scaled, kTransparent);
  }
  // The tree doesn't own the list, so pictures_ has to live as long as the tree shows it.
  tree_.SetImageList(&pictures_, TVSIL_NORMAL);
}

void COptionsPagePath::loadSettings() {
  // An edit still open would belong to an item that the next line deletes. TRUE cancels it and
  // drops the typed text.
  tree_.EndEditLabelNow(TRUE);
  // Only the items go, not the nodes they point to.
  tree_.DeleteAllItems();
  for (FileLocationNode* node : hostProfileValues()->fileLocations()) {
    node->prepare();
    insert(*node, TVI_ROOT);
  }
  tree_.SelectItem(tree_.GetRootItem());
}

HTREEITEM COptionsPagePath::insert(FileLocationNode& node, HTREEITEM parent) {
  const int picture = node.collapsedIcon();
  const HTREEITEM item = tree_.InsertItem(node.label(), picture, picture, parent);
  // nodeOf reads this pointer back, so a node must not be deleted while its item can still be
  // asked for it.
  tree_.SetItemData(item, reinterpret_cast<std::uintptr_t>(&node));
  // Calls itself for the children, so a whole branch is added in the order of the node's list.
  for (FileLocationNode* child : node.children) insert(*child, item);
  return item;
}

// Searches just the top level, without regard to case. An unknown name leaves the selection as it
// is.
void COptionsPagePath::selectHeading(const KxString& name) {
  for (HTREEITEM item = tree_.GetRootItem(); item; item = tree_.GetNextSiblingItem(item))
    if (name.compareNoCase(nodeOf(item)->label()) == 0) {
      tree_.SelectItem(item);
      return;
    }
}

// Gives null for no item, which lets OnSelected ask for the parent of a top-level item.
FileLocationNode* COptionsPagePath::nodeOf(HTREEITEM item) const {
  return item ? reinterpret_cast<FileLocationNode*>(tree_.GetItemData(item)) : nullptr;
}

// True for an entry below the top level that has no children and isn't read-only. Browsing,
// removing, moving and typing all depend on this test, and it guarantees the parent that
// removeEntry and move use.
bool COptionsPagePath::isEditable(HTREEITEM item) const {
  return item && tree_.GetParentItem(item) && !tree_.ItemHasChildren(item) &&
         !(nodeOf(item)->flags() & FileLocationNode::kReadOnly);
}

HTREEITEM COptionsPagePath::containerOf(HTREEITEM item) const {
  const auto isContainer = [&](HTREEITEM of) {
    return of && nodeOf(of)->flags() & FileLocationNode::kContainer;
  };
  // A container stands for itself and an entry for the container right above it, so Add works with
  // either selected. Null means that there is nowhere to add.
  if (!item || isContainer(item)) return item;
  const HTREEITEM parent = tree_.GetParentItem(item);
  return isContainer(parent) ? parent : nullptr;
}

// Separates deleting from emptying: OnRemove and OnEndLabel delete an entry only if another one
// stays in its list.
bool COptionsPagePath::hasSibling(HTREEITEM item) const {
  return tree_.GetPrevSiblingItem(item) || tree_.GetNextSiblingItem(item);
}

void COptionsPagePath::enableButtons() {
  const HTREEITEM item = tree_.GetSelectedItem();
  const bool editable = isEditable(item);
  // An item with children isn't editable but keeps the button, because OnBrowse then steps down to
  // its first child.
  GetDlgItem(kBrowse)->EnableWindow(editable || (item && tree_.ItemHasChildren(item)));
  GetDlgItem(kAdd)->EnableWindow(containerOf(item) != nullptr);
  GetDlgItem(kRemove)->EnableWindow(editable);
  GetDlgItem(kMoveUp)->EnableWindow(editable && tree_.GetPrevSiblingItem(item));
  GetDlgItem(kMoveDown)->EnableWindow(editable && tree_.GetNextSiblingItem(item));
  GetDlgItem(kSetCurrent)->EnableWindow(FALSE);
}

void COptionsPagePath::OnSelected(NMHDR*, LRESULT*) {
  enableButtons();
  const HTREEITEM item = tree_.GetSelectedItem();
  if (!item) return;
  const FileLocationNode* parent = nodeOf(tree_.GetParentItem(item));
  const wchar_t* help = nodeOf(item)->helpText();
  // An entry without a help text borrows that of its parent.
  if (!help && parent) help = parent->helpText();
  explainControl(tree_, help ? KxString(help) : messageText(30458, L"无法获取帮助"));
}

void COptionsPagePath::OnOpened(NMHDR* notice, LRESULT*) {
  const auto& opened = *reinterpret_cast<const NMTREEVIEW*>(notice);
  const FileLocationNode& node = *nodeOf(opened.itemNew.hItem);
  const int picture = opened.action == TVE_EXPAND ? node.expandedIcon() : node.collapsedIcon();
  tree_.SetItemImage(opened.itemNew.hItem, picture, picture);
}

void COptionsPagePath::OnClick(NMHDR*, LRESULT*) {
  // The notice doesn't say where the click was, so the cursor is asked. Selecting the item here is
  // also what lets OnDoubleClick go by the selection.
  POINT at{};
  GetCursorPos(&at);
  ::ScreenToClient(tree_.m_hWnd, &at);
  if (const HTREEITEM item = tree_.HitTest(at)) tree_.SelectItem(item);
}

// --- what the user does with an entry

BOOL COptionsPagePath::OnBrowse() {
  const HTREEITEM item = tree_.GetSelectedItem();
  // On an item with children this press just selects the first child; the next one works on that
  // child.
  if (const HTREEITEM first = item ? tree_.GetChildItem(item) : nullptr) {
    tree_.SelectItem(first);
    return TRUE;
  }
  if (!isEditable(item)) return TRUE;
  KxString text = nodeOf(item)->label();
  // browse() starts from the current label and changes text, which reaches node and tree only if
  // the call succeeds.
  if (nodeOf(item)->browse(text, this)) {
    setModified();
    setLabel(item, text);
  }
  enableButtons();
  tree_.SelectItem(item);
  tree_.SetFocus();
  return TRUE;
}

void COptionsPagePath::OnDoubleClick(NMHDR* notice, LRESULT* result) {
  OnClick(notice, result);
  // A double click on an item with children opens or closes it, and OnBrowse would move the
  // selection away, so such items are left out.
  if (const HTREEITEM item = tree_.GetSelectedItem(); item && !tree_.ItemHasChildren(item)) OnBrowse();
}

void COptionsPagePath::setLabel(HTREEITEM item, const wchar_t* text) {
  nodeOf(item)->setLabel(text);
  tree_.SetItemText(item, text);
}

void COptionsPagePath::edit(HTREEITEM item) {
  tree_.SelectItem(item);
  // The tree needs the focus before a label edit can start.
  tree_.SetFocus();
  tree_.EditLabel(item);
}

BOOL COptionsPagePath::OnAdd() {
  const HTREEITEM container = containerOf(tree_.GetSelectedItem());
  if (!container) return TRUE;
  setModified();
  FileLocationNode& node = *nodeOf(container);
  // A list whose single entry is still empty gets no second one; that entry is edited instead.
  if (node.children.length() == 1 && !*node.children.first()->label()) {
    edit(tree_.GetChildItem(container));
  } else if (FileLocationNode* added = node.createChild()) {
    // The node joins the list of its parent as well as the tree, because move and loadSettings
    // build the items from that list.
    node.children.append(added);
    edit(insert(*added, container));
  }
  return TRUE;
}

BOOL COptionsPagePath::OnRemove() {
  const HTREEITEM item = tree_.GetSelectedItem();
  if (!isEditable(item)) return TRUE;
  setModified();
  if (hasSibling(item)) {
    removeEntry(item);
    tree_.SetFocus();
  } else {
    // The only entry stays as an empty one, ready for typing, and OnAdd uses it again later.
    setLabel(item, L"");
    edit(item);
  }
  return TRUE;
}

void COptionsPagePath::removeEntry(HTREEITEM item) {
  FileLocationNode* node = nodeOf(item);
  const HTREEITEM before = tree_.GetPrevSiblingItem(item);
  // The one above is preferred. Callers have checked with hasSibling that there is one or the
  // other.
  const HTREEITEM neighbour = before ? before : tree_.GetNextSiblingItem(item);
  nodeOf(tree_.GetParentItem(item))->children.remove(node);
  // The order matters: the selection moves while the item and its node still exist, then the item
  // goes, and the node is deleted last because the item points to it.
  tree_.SelectItem(neighbour);
  tree_.DeleteItem(item);
  delete node;
}

BOOL COptionsPagePath::move(int places) {
  const HTREEITEM item = tree_.GetSelectedItem();
  if (!isEditable(item)) return TRUE;
  setModified();
  const HTREEITEM parent = tree_.GetParentItem(item);
  FileLocationNode* node = nodeOf(item);
  KxArray<FileLocationNode*>& siblings = nodeOf(parent)->children;
  // In a list of three the last place is 2, so moving it down gives 3, which is past the end, and
  // nothing happens.
  const int to = siblings.find(node) + places;
  if (to < 0 || to >= siblings.length()) return TRUE;
  siblings.remove(node);
  // The place counts in the list without the node: moving A down in A, B, C leaves B, C, and
  // inserting at 1 gives B, A, C.
  siblings.insertAt(to, node);
  while (const HTREEITEM child = tree_.GetChildItem(parent)) tree_.DeleteItem(child);
  // The items are built anew from the list, so the old handle is gone and the one for the moved
  // node has to be caught on the way.
  HTREEITEM moved = nullptr;
  for (FileLocationNode* sibling : siblings)
    if (const HTREEITEM inserted = insert(*sibling, parent); sibling == node) moved = inserted;
  tree_.SelectItem(moved);
  tree_.SetFocus();
  return TRUE;
}

BOOL COptionsPagePath::OnSetCurrent() {
  setModified();
  return TRUE;
}

// --- typing

BOOL COptionsPagePath::PreTranslateMessage(MSG* message) {
  // Messages can arrive before the tree is bound to its window, when it can't be asked for a
  // selection.
  const HTREEITEM item = tree_.m_hWnd ? tree_.GetSelectedItem() : nullptr;
  if (message->message != WM_KEYDOWN || message->wParam != VK_F2)
    return COptionsPageBase::PreTranslateMessage(message);
  // F2 goes no further even if no edit starts. An entry that isn't editable is refused by
  // OnBeginLabel.
  if (item && !tree_.ItemHasChildren(item) && !tree_.GetEditControl()) tree_.EditLabel(item);
  return TRUE;
}

void COptionsPagePath::OnBeginLabel(NMHDR* notice, LRESULT* isRefused) {
  const HTREEITEM item = reinterpret_cast<const NMTVDISPINFOW*>(notice)->item.hItem;
  *isRefused = !isEditable(item);
  if (*isRefused) return;
  // Moving would delete the item that is being edited. enableButtons sets both buttons again when
  // the edit has ended.
  GetDlgItem(kMoveUp)->EnableWindow(FALSE);
  GetDlgItem(kMoveDown)->EnableWindow(FALSE);
  setModified();
}

// Esc always ends the edit, and so does a click on what makes it pointless. A text that can't stay goes on
// being edited.
void COptionsPagePath::OnEndLabel(NMHDR* notice, LRESULT* isTaken) {
  const auto& edited = reinterpret_cast<const NMTVDISPINFOW*>(notice)->item;
  const HTREEITEM item = edited.hItem;
  // A click on a button moves the focus before the edit ends, so the focus tells what ended it.
  const HWND focus = GetFocus();
  const bool isDropped = focus == GetDlgItem(kBrowse)->m_hWnd || focus == GetDlgItem(kRemove)->m_hWnd ||
                         focus == GetParent()->GetDlgItem(IDCANCEL)->m_hWnd;
  // After Esc pszText is null and the old label counts. If that is empty too, as for an entry just
  // added, the entry is removed again, provided it has a sibling.
  const KxString text = edited.pszText && !isDropped ? edited.pszText : nodeOf(item)->label();
  *isTaken = FALSE;
  if (isDropped) return enableButtons();
  if (text.isEmpty() && hasSibling(item)) {
    removeEntry(item);
  } else if (edited.pszText) {
    if (!text.isEmpty() && !nodeOf(item)->validate(text)) {
      if (CWnd* again = tree_.EditLabel(item)) {
        // The new edit field starts with the old label, so the refused text is put back and
        // selected as a whole.
        again->SetWindowText(text);
        again->SendMessage(EM_SETSEL, 0, -1);
      }
      return;
    }
    // Sets the node alone; the tree takes the text over by itself once the notice returns TRUE.
    nodeOf(item)->setLabel(text);
    *isTaken = TRUE;
  }
  enableButtons();
}

BOOL COptionsPagePath::ExchangeData(BOOL save) {
  // FALSE keeps the typed text, which would otherwise miss the commit. If the edit can't be ended,
  // the exchange fails and nothing is stored.
  if (save && tree_.GetEditControl() && !tree_.EndEditLabelNow(FALSE)) return FALSE;
  return COptionsPageBase::ExchangeData(save);
}

// --- storing

void COptionsPagePath::OnMainDialogApply() {
  const bool wasModified = isModified();
  COptionsPageBase::OnMainDialogApply();
  // A flag that was set and is now clear shows that the apply went through, and the tree is built
  // anew from the committed nodes. If it is still set, the tree stays as the user left it.
  if (wasModified && !isModified()) loadSettings();
}

void COptionsPagePath::saveSettings() {
  // Both values are read before the commit, which may overwrite them.
  const KxString pathBefore = supportPath();
  const KxString menuBefore = enterpriseMenuFile();
  for (FileLocationNode* node : hostProfileValues()->fileLocations()) node->commit();
  // Fonts and the path environment are refreshed only for a changed support path.
  if (!(supportPath() == pathBefore)) {
    kxedRefreshFonts();
    kxedUpdatePathEnv();
  }
  // Needs the commit to be done, since it compares the file that the profile names now with the
  // one from before.
  followEnterpriseMenu(menuBefore);
}
