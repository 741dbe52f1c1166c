/*
 * Shows the drawing's purgeable and kept items in two trees, one visible at a time, and purges
 * from the first. OnInitDialog reads the remembered options, creates the engine and fills the
 * trees; updateControls then derives what is visible and enabled from the engine's lists, the view
 * and the empty objects option. It must run again whenever one of these changes. OnDestroy stores
 * the options and frees the engine. Where dialogs can't be used, the command goes to the prompts
 * instead.
 */
#include "maintenance/purge/purge_dialog.h"

#include <algorithm>

#include "access/local_message.h"
#include "access/resource_scope.h"
#include "access/working_drawing.h"
#include "afx/data_exchange.h"
#include "afx/menu.h"
#include "kxcore/menu_macro.h"
#include "maintenance/purge/purge.h"
#include "maintenance/purge/purge_dialog_ids.h"
#include "maintenance/purge/purge_orphans.h"
#include "maintenance/purge/purge_reasons.h"
#include "win/keys.h"

namespace {

constexpr UINT kTemplate = 40020, kContextMenuMessage = 0x1401;

// The options that the dialog remembers.
constexpr const wchar_t *kConfirmData = L"Confirm", *kNestedData = L"Nested",
                        *kEmptyObjectsData = L"EmptyObj", *kOrphanedData = L"Orphaned";

constexpr ControlTip kTips[] = {
    {kViewPurgeable, 32434,
     L"Switches the tree view to display a summary of named objects in the current drawing that you can "
     L"purge."},
    {kViewKept, 32435,
     L"Switches the tree view to display a summary of named objects in the current drawing that you can't "
     L"purge."},
    {kPurgeableTree, 32436,
     L"Lists the named objects that are not used in the current drawing and that can be purged."},
    {kKeptTree, 32437, L"Lists named objects that cannot be removed from the drawing."},
    {kReason, 32438, L"Displays information detailing why you can't purge the selected item. "},
    {kConfirm, 32439, L"Displays the Confirm Purge dialog box when you purge an item."},
    {kNested, 32440,
     L"Removes all unused named objects from the drawing even if they are contained within or refrenced by "
     L"other unused named objects."},
    {kEmptyObjects, 32441,
     L"Deletes geometry of zero length(lines,arcs,polylines and so on) in non-block objectes. Also deletes "
     L"mtext and text that contains only spaces(no text) in non-block objects."},
    {kPurgeButton, 32442, L"Purges the selected items."},
    {kPurgeAllButton, 32443, L"Purges all unused items."},
};

}  // namespace

// The range entries rely on the numbering of the ids. A button whose id lies between kConfirm and
// kEmptyObjects reaches OnOption, which takes an id it doesn't know for the empty objects option.
BEGIN_MESSAGE_MAP(KstxPurgeDlg, CExplainedDialog)
ON_WM_DESTROY()
ON_CONTROL_RANGE(BN_CLICKED, kViewPurgeable, kViewKept, &KstxPurgeDlg::OnView)
ON_CONTROL_RANGE(BN_CLICKED, kConfirm, kEmptyObjects, &KstxPurgeDlg::OnOption)
ON_CONTROL_RANGE(BN_CLICKED, kOrphaned, kOrphaned, &KstxPurgeDlg::OnOption)
ON_BN_CLICKED(kPurgeButton, &KstxPurgeDlg::OnPurge)
ON_BN_CLICKED(kPurgeAllButton, &KstxPurgeDlg::OnPurgeAll)
ON_BN_CLICKED(kCloseButton, &KstxPurgeDlg::OnCancel)
ON_BN_CLICKED(kHelpButton, &CKdUiDialog::DoDialogHelp)
ON_NOTIFY(TVN_SELCHANGED, kPurgeableTree, &KstxPurgeDlg::OnSelectionChanged)
ON_NOTIFY(TVN_SELCHANGED, kKeptTree, &KstxPurgeDlg::OnKeptChanged)
ON_NOTIFY(NM_RCLICK, kPurgeableTree, &KstxPurgeDlg::OnRightClick)
ON_MESSAGE(kContextMenuMessage, &KstxPurgeDlg::OnContextMenu)
END_MESSAGE_MAP()

KstxPurgeDlg::KstxPurgeDlg() : CExplainedDialog(kTemplate) { SetDialogName(L"PurgeDialog"); }

// Ties the members to their controls; until this has run, calls on the trees have no window to
// work on.
void KstxPurgeDlg::DoDataExchange(CDataExchange* exchange) {
  CExplainedDialog::DoDataExchange(exchange);
  DDX_Control(exchange, kPurgeableTree, purgeableTree_);
  DDX_Control(exchange, kKeptTree, keptTree_);
  DDX_Control(exchange, kReason, reason_);
}

BOOL KstxPurgeDlg::OnInitDialog() {
  // MFC runs DoDataExchange from here, so the trees can't be used before this call.
  CExplainedDialog::OnInitDialog();
  loadImages();
  anchorControls();
  purgeableTree_.multiSelect = true;
  const auto read = [this](const wchar_t* name, bool& option) {
    DWORD value = 0;
    // An option that was never stored keeps its initial value; of stored values just 1 means on.
    if (GetDialogData(name, value)) option = value == 1;
  };
  read(kConfirmData, confirm_);
  read(kNestedData, nested_);
  read(kEmptyObjectsData, emptyObjects_);
  read(kOrphanedData, orphaned_);
  engine_ = std::make_unique<PurgeEngine>(workingDrawing(), L"All", L"*");
  // Has to come before the trees are filled, so that they don't list linetypes that this removes.
  if (orphaned_) purgeOrphanedDgnLinetypes(engine_->database);
  refresh();
  purgeableTree_.SelectItem(nullptr);
  CheckRadioButton(kViewPurgeable, kViewKept, kViewPurgeable);
  for (const auto& [control, isOn] :
       {std::pair(kConfirm, confirm_), std::pair(kNested, nested_), std::pair(kEmptyObjects, emptyObjects_),
        std::pair(kOrphaned, orphaned_)})
    CheckDlgButton(control, isOn ? BST_CHECKED : BST_UNCHECKED);
  updateControls();
  // Needs the enabled states that updateControls has just set. With nothing to purge, the first
  // two are off and the close button gets the focus.
  focusFirstEnabled({kPurgeButton, kPurgeAllButton, kCloseButton});
  explainControls(kTips);
  // FALSE tells Windows that the focus has been set here; TRUE would move it to the first control.
  return FALSE;
}

// A letter works a control without Alt.
BOOL KstxPurgeDlg::PreTranslateMessage(MSG* message) {
  // WM_SYSCHAR is what Alt with a letter sends, and dialogs look for mnemonics on it. The message
  // is changed in place, before the base class sees it.
  if (message->message == WM_CHAR) message->message = WM_SYSCHAR;
  return CExplainedDialog::PreTranslateMessage(message);
}

void KstxPurgeDlg::OnDestroy() {
  // Writes an option only if it differs from what is stored. The last argument stands in when
  // nothing is stored: for Confirm that is 1, so leaving it on writes nothing and switching it off
  // writes 0.
  const auto save = [this](const wchar_t* name, bool option, DWORD stored = 0) {
    GetDialogData(name, stored);
    if (option != (stored == 1)) SetDialogData(name, option);
  };
  save(kConfirmData, confirm_, 1);
  save(kNestedData, nested_);
  save(kEmptyObjectsData, emptyObjects_);
  save(kOrphanedData, orphaned_);
  StorePixelData();
  // From here on updateControls and showReason return at once, so a late call while the windows go
  // away doesn't reach into a missing engine.
  engine_.reset();
  CExplainedDialog::OnDestroy();
}

// Enter works the button that has the focus, and the later ones only when the earlier ones are off.
void KstxPurgeDlg::OnOK() {
  const auto hasFocus = [this](int id) { return GetFocus() == GetDlgItem(id)->m_hWnd; };
  if (GetDlgItem(kPurgeButton)->IsWindowEnabled()) {
    if (hasFocus(kPurgeButton)) OnPurge();
  } else if (GetDlgItem(kPurgeAllButton)->IsWindowEnabled()) {
    if (hasFocus(kPurgeAllButton)) OnPurgeAll();
  } else if (hasFocus(kCloseButton)) {
    OnCancel();
  }
}

void KstxPurgeDlg::OnView(UINT id) {
  showsPurgeable_ = id == kViewPurgeable;
  // Must come before the focus is set, since a hidden tree can't take it.
  updateControls();
  (showsPurgeable_ ? purgeableTree_ : keptTree_).SetFocus();
}

void KstxPurgeDlg::OnOption(UINT id) {
  const bool isOn = IsDlgButtonChecked(static_cast<int>(id)) == BST_CHECKED;
  (id == kConfirm ? confirm_ : id == kNested ? nested_ : id == kOrphaned ? orphaned_ : emptyObjects_) = isOn;
  // The other options don't enter into updateControls; they matter when something is purged or the
  // dialog opens.
  if (id != kEmptyObjects) return;
  updateControls();
  GetDlgItem(kEmptyObjects)->SetFocus();
}

// Works out the visible and enabled controls afresh, so it can be called at any time. Suppose the
// drawing has zero-length lines but no unused names: the empty objects box is enabled and both
// purge buttons are off until it is ticked, then both are on, whatever is selected. In the view of
// kept items all three are disabled.
void KstxPurgeDlg::updateControls() {
  if (!engine_) return;
  const auto show = [this](std::initializer_list<int> controls, bool visible) {
    for (const int id : controls) GetDlgItem(id)->ShowWindow(visible ? SW_SHOW : SW_HIDE);
  };
  show({kPurgeableTree, kConfirm, kNested, kPurgeableLabel}, showsPurgeable_);
  show({kKeptTree, kReason, kKeptLabel}, !showsPurgeable_);
  const bool hasUseless = engine_->hasZeroLength || engine_->hasEmptyText;
  const bool takesUseless = hasUseless && emptyObjects_;
  const bool hasNamed = std::any_of(engine_->purgeable.begin(), engine_->purgeable.end(),
                                    [](const PurgeItem& item) { return isNamedCategory(item.category); });
  GetDlgItem(kEmptyObjects)->EnableWindow(showsPurgeable_ && hasUseless);
  GetDlgItem(kPurgeAllButton)->EnableWindow(showsPurgeable_ && (takesUseless || hasNamed));
  GetDlgItem(kPurgeButton)
      ->EnableWindow(showsPurgeable_ && (takesUseless || (hasNamed && canPurgeSelection())));
}

// An empty category alone is nothing to purge.
bool KstxPurgeDlg::canPurgeSelection() const {
  const HTREEITEM root = purgeableTree_.GetRootItem();
  const std::vector<HTREEITEM> selected = purgeableTree_.selectedItems();
  // The tree has a root, categories below it and items below those. An item passes because its
  // parent is a category, the root because it has no parent, and a category only if it has
  // children. With nothing selected the answer is false.
  return std::any_of(selected.begin(), selected.end(), [&](HTREEITEM item) {
    return purgeableTree_.GetParentItem(item) != root || purgeableTree_.ItemHasChildren(item);
  });
}

void KstxPurgeDlg::focusFirstEnabled(std::initializer_list<int> controls) {
  const auto first = std::find_if(controls.begin(), controls.end(),
                                  [this](int id) { return GetDlgItem(id)->IsWindowEnabled(); });
  if (first != controls.end()) GetDlgItem(*first)->SetFocus();
}

// Picks the text by the level of the selected node: a hint for the root or no selection, a reason
// for a category, and one for the single item otherwise.
void KstxPurgeDlg::showReason() {
  if (!engine_) return;
  const HTREEITEM item = keptTree_.GetSelectedItem(), root = keptTree_.GetRootItem();
  if (!item || item == root) return reason_.SetWindowText(reasonHint());
  const HTREEITEM parent = keptTree_.GetParentItem(item);
  // The data of a category node is its category number, which the search below also uses through
  // the parent.
  if (parent == root)
    return reason_.SetWindowText(categoryReason(static_cast<std::uint32_t>(keptTree_.GetItemData(item))));
  const CString name = keptTree_.GetItemText(item);
  // Items are found again by category and shown text, so of two with the same name the first one's
  // reason is shown. If none is found, the text is emptied.
  const auto found = std::find_if(engine_->kept.begin(), engine_->kept.end(), [&](const PurgeItem& kept) {
    return kept.category == keptTree_.GetItemData(parent) && kept.name == static_cast<LPCWSTR>(name);
  });
  reason_.SetWindowText(found == engine_->kept.end() ? KxString() : itemReason(*found, *engine_->database));
}

// Posted and not called, so that the tree finishes with the click before the menu starts its own
// message loop.
void KstxPurgeDlg::OnRightClick(NMHDR*, LRESULT*) { PostMessage(kContextMenuMessage); }

LRESULT KstxPurgeDlg::OnContextMenu(WPARAM, LPARAM) {
  CMenu menu;
  menu.CreatePopupMenu();
  // The menu mirrors the two buttons, with their captions and enabled states. Because the entries
  // carry the buttons' ids and a menu command has the same notification code as BN_CLICKED, a
  // choice arrives at OnPurgeAll or OnPurge without handlers of its own.
  for (const int id : {kPurgeAllButton, kPurgeButton}) {
    CString caption;
    GetDlgItemText(id, caption);
    menu.AppendMenu(GetDlgItem(id)->IsWindowEnabled() ? MF_STRING : MF_GRAYED,
                    static_cast<std::uintptr_t>(id), caption);
  }
  POINT cursor{};
  GetCursorPos(&cursor);
  menu.TrackPopupMenu(TPM_RIGHTBUTTON, cursor.x, cursor.y, this);
  return 0;
}

void cmdPurge() {
  if (!kxedIsDialogInteractive()) return cmdPurgeCommandLine();
  // Stands before the dialog is constructed and lasts until DoModal has returned, so it covers the
  // dialog's whole life.
  const ResourceModuleScope resources;
  KstxPurgeDlg().DoModal();
}
