#include "options/pages/hidden_messages_dialog.h"

#include <algorithm>

#include "access/local_message.h"
#include "dialogs/control_place.h"
#include "dialogs/control_text.h"
#include "kxcore/system.h"
#include "win/dialog.h"

namespace {

constexpr UINT kTemplate = 42457, kStateStrip = 42237;
constexpr int kSearchLabel = 42232, kSearch = 42233, kBesideSearch = 42234, kTree = 42235, kFrame = 42236,
              kListLabel = 42239, kNoticeFrame = 42241, kNotice = 42242, kPreview = 42858;

}  // namespace

BEGIN_MESSAGE_MAP(CHideMsg, CKxUiDialog)
ON_EN_CHANGE(kSearch, &CHideMsg::OnSearch)
ON_NOTIFY(TVN_SELCHANGED, kTree, &CHideMsg::OnSelected)
ON_MESSAGE(MyExTreeCtrl::kUnticked, &CHideMsg::OnUnticked)
ON_WM_SIZE()
ON_BN_CLICKED(IDHELP, &CKdUiDialog::DoDialogHelp)
END_MESSAGE_MAP()

CHideMsg::CHideMsg() : CKxUiDialog(kTemplate) {}

BOOL CHideMsg::OnInitDialog() {
  constexpr int kStateWidth = 13;
  CKxUiDialog::OnInitDialog();
  tree_.SubclassDlgItem(kTree, this);
  states_.Create(kStateStrip, kStateWidth, 1, RGB(255, 255, 255));
  tree_.SetImageList(&states_, TVSIL_STATE);
  messages_ = readHiddenMessages();
  fillTree();
  for (const int control : {kNoticeFrame, kNotice}) GetDlgItem(control)->ShowWindow(SW_HIDE);
  if (std::none_of(messages_.begin(), messages_.end(),
                   [](const HiddenMessageEntry& message) { return message.hidden; }))
    showThatNoneIsHidden();
  SetDlgItemText(kPreview, L"");
  GetClientRect(&area_);
  return TRUE;
}

void CHideMsg::showThatNoneIsHidden() {
  for (const int control : {kSearchLabel, kSearch, kBesideSearch, kTree})
    GetDlgItem(control)->EnableWindow(FALSE);
  for (const int control : {kListLabel, kTree, kFrame, kPreview}) GetDlgItem(control)->ShowWindow(SW_HIDE);
  for (const int control : {kNoticeFrame, kNotice}) GetDlgItem(control)->ShowWindow(SW_SHOW);
  constexpr std::uint32_t kText = 340789;
  SetDlgItemText(kNotice, messageText(kText,
                                      L"No messages have been hidden. After a message has been hidden, it "
                                      L"can be viewed here and re-activated."));
}

// --- the tree

HTREEITEM CHideMsg::groupOf(HTREEITEM root, const KxString& category) {
  for (HTREEITEM group = tree_.GetChildItem(root); group; group = tree_.GetNextSiblingItem(group))
    if (tree_.GetItemText(group) == category.kszPtr()) return group;
  return tree_.InsertItem(category, root);
}

void CHideMsg::fillTree() {
  tree_.DeleteAllItems();
  if (std::none_of(messages_.begin(), messages_.end(),
                   [](const HiddenMessageEntry& message) { return message.isListed(); }))
    return;
  const HTREEITEM root = tree_.InsertItem(CVrSystem::instance()->vrAppInfo()->appName());
  for (const HiddenMessageEntry& message : messages_) {
    if (!message.isListed()) continue;
    const HTREEITEM leaf = tree_.InsertItem(message.title, groupOf(root, message.category));
    tree_.setPicture(leaf, message.checkState);
    tree_.updateAncestors(leaf);
  }
  showWhetherMixed();
  tree_.Expand(root, TVE_EXPAND);
}

// Those count too that the search leaves out.
void CHideMsg::showWhetherMixed() {
  const auto hidden = std::count_if(messages_.begin(), messages_.end(),
                                    [](const HiddenMessageEntry& message) { return message.hidden; });
  const auto ticked =
      std::count_if(messages_.begin(), messages_.end(), [](const HiddenMessageEntry& message) {
        return message.hidden && message.checkState == MyExTreeCtrl::Ticked;
      });
  if (ticked > 0 && hidden > ticked) tree_.setPicture(tree_.GetRootItem(), MyExTreeCtrl::Mixed);
}

void CHideMsg::syncFromTree() {
  const HTREEITEM root = tree_.GetRootItem();
  for (HTREEITEM group = root ? tree_.GetChildItem(root) : nullptr; group;
       group = tree_.GetNextSiblingItem(group))
    for (HTREEITEM leaf = tree_.GetChildItem(group); leaf; leaf = tree_.GetNextSiblingItem(leaf))
      for (HiddenMessageEntry& message : messages_)
        if (message.hidden && tree_.GetItemText(leaf) == message.title.kszPtr())
          message.checkState = tree_.checkState(leaf);
}

BOOL CHideMsg::OnSearch() {
  syncFromTree();
  const KxString wanted = controlText(*this, kSearch).makeUpper();
  for (HiddenMessageEntry& message : messages_)
    message.matchesFilter = KxString(message.title).makeUpper().find(wanted.view()) >= 0;
  fillTree();
  if (const HTREEITEM root = tree_.GetRootItem())
    tree_.SelectItem(tree_.GetChildItem(tree_.GetChildItem(root)));
  return TRUE;
}

void CHideMsg::OnSelected(NMHDR*, LRESULT*) {
  constexpr std::uint32_t kNoPreview = 340780;
  const HTREEITEM item = tree_.GetSelectedItem();
  const bool isGroup = item && tree_.ItemHasChildren(item);
  SetDlgItemText(kPreview, isGroup ? messageText(kNoPreview, L"No Preview Available") : L"");
}

LRESULT CHideMsg::OnUnticked(WPARAM item, LPARAM text) {
  syncFromTree();
  const bool isRoot = reinterpret_cast<HTREEITEM>(item) == tree_.GetRootItem();
  for (HiddenMessageEntry& message : messages_)
    if (message.hidden && (isRoot || message.title == reinterpret_cast<const wchar_t*>(text)))
      message.checkState = MyExTreeCtrl::Unticked;
  if (!isRoot) showWhetherMixed();
  return 0;
}

void CHideMsg::OnOK() {
  syncFromTree();
  for (const HiddenMessageEntry& message : messages_)
    if (message.hidden && message.checkState == MyExTreeCtrl::Ticked) showAgain(message);
  CKxUiDialog::OnOK();
}

// --- the layout

void CHideMsg::OnSize(UINT, int width, int) {
  Default();
  const LONG wider = width - area_.Width();
  if (!width || !area_.Width() || !wider) return;
  const auto change = [&](std::initializer_list<int> controls, LONG left, LONG right) {
    for (const int control : controls) {
      const CRect place = controlPlace(*this, control);
      GetDlgItem(control)->MoveWindow({place.left + left, place.top, place.right + right, place.bottom});
    }
  };
  change({kSearchLabel, kSearch, kBesideSearch, IDHELP, IDCANCEL, IDOK}, wider, wider);
  change({kNoticeFrame, kNotice}, wider / 2, wider / 2);
  change({kTree, kFrame}, 0, wider);
  GetClientRect(&area_);
}
