/*
 * Lets the user open a sheet set file, pick a component in its tree and choose what the field
 * shows of it. The combo box sets currentDatabase_, fillTree builds the tree from that, and
 * takeSelection derives currentComponent_ and the contents of the inner property page. prepareFor
 * starts this chain once the kind of page is known, either from the existing field or from the
 * last choice, which outlives the dialog. While the code itself fills or selects in the tree,
 * isFilling_ keeps the notifications from being taken for the user's actions.
 */
#include "fields/pages/sheet_set_page.h"

#include <map>

#include "access/local_message.h"
#include "access/scoped_value.h"
#include "afx/data_exchange.h"
#include "fields/pages/sheet_code.h"
#include "kstx/message_box.h"
#include "kstx/nav_dialog.h"
#include "kxcore/paths.h"
#include "win/dialog.h"

namespace {

constexpr int kSheetSets = 40196, kBrowse = 40197, kTree = 40199, kLink = 40209, kFrame = 40216;

constexpr _dlgControlTag kSizing[] = {{kSheetSets, 16, 50}, {kBrowse, 1, 50}, {kTree, 16, 50},
                                      {kTree, 32, 100},     {kFrame, 1, 50},  {kFrame, 16, 50},
                                      {kFrame, 32, 100},    {kLink, 1, 50},   {kLink, 2, 100}};

// What the user chose last, for as long as the module is loaded.
struct LastChoice {
  KxString file;
  // Used again only with the same file, since an id is looked up within the tree of its own sheet
  // set.
  KxString componentId;
};
std::map<unsigned, LastChoice> lastChoices;  // by the kind of the page
// One flag for the trees of both kinds of page; like lastChoices it outlives the dialog.
bool expandRoot = false;

}  // namespace

BEGIN_MESSAGE_MAP(CVrFdUiFieldFormatSheetSetDialog, CVrFdUiFieldFormatBaseDialog)
ON_NOTIFY(TVN_SELCHANGED, kTree, &CVrFdUiFieldFormatSheetSetDialog::onSelectionChanged)
ON_NOTIFY(TVN_ITEMEXPANDED, kTree, &CVrFdUiFieldFormatSheetSetDialog::onItemExpanded)
ON_BN_CLICKED(kBrowse, &CVrFdUiFieldFormatSheetSetDialog::onBrowse)
ON_CBN_SELCHANGE(kSheetSets, &CVrFdUiFieldFormatSheetSetDialog::onSheetSetChanged)
ON_BN_CLICKED(kLink, &CVrFdUiFieldFormatSheetSetDialog::refreshPreview)
END_MESSAGE_MAP()

void CVrFdUiFieldFormatSheetSetDialog::DoDataExchange(CDataExchange* exchange) {
  CVrFdUiFieldFormatBaseDialog::DoDataExchange(exchange);
  DDX_Control(exchange, kTree, componentTree_);
  DDX_Control(exchange, kSheetSets, sheetSetBox_);
}

BOOL CVrFdUiFieldFormatSheetSetDialog::OnInitDialog() {
  CVrFdUiFieldFormatBaseDialog::OnInitDialog();
  // The inner window must exist before layoutPages, which otherwise returns without placing it,
  // and before anything fills its lists.
  propertyPage_.create();
  propertyPage_.ShowWindow(SW_SHOW);
  // The default for a new field; loadExistingField replaces it with what the code says.
  CheckDlgButton(kLink, BST_CHECKED);
  SetControlProperty(kSizing, static_cast<int>(std::size(kSizing)));
  layoutPages();
  componentTree_.loadImages();
  for (SMDatabase* database : library_.databases()) listSheetSet(database);
  // The tree stays empty for now: what it holds depends on pageKind_, which prepareFor sets.
  currentDatabase_ = library_.current();
  selectListed(currentDatabase_);
  return TRUE;
}

void CVrFdUiFieldFormatSheetSetDialog::layoutPages() {
  const CWnd* frame = m_hWnd ? GetDlgItem(kFrame) : nullptr;
  // Does nothing while either window is missing, so a call before creation is harmless.
  if (!frame || !propertyPage_.m_hWnd) return;
  CRect place;
  frame->GetWindowRect(&place);
  // GetWindowRect gives screen coordinates, but MoveWindow on a child expects those of its
  // parent's client area.
  ScreenToClient(&place);
  propertyPage_.MoveWindow(place);
}

void CVrFdUiFieldFormatSheetSetDialog::prepareFor(unsigned pageKind) {
  if (pageKind == pageKind_) return;
  pageKind_ = pageKind;
  // The field is loaded once. If the user goes from sheets to views and back, the second visit
  // takes the last choice instead of the field again.
  if (!wasLoaded_ && hostFieldDialog().isExisting(pageKind)) {
    wasLoaded_ = true;
    loadExistingField();
  } else {
    restoreLastSheetSet();
    fillTree();
  }
}

// --- sheet sets

void CVrFdUiFieldFormatSheetSetDialog::listSheetSet(SMDatabase* database) {
  const SMComponent* sheetSet = library_.tools->getSheetSet(database);
  if (!sheetSet) return;
  const int at = sheetSetBox_.AddString(library_.tools->getName(sheetSet));
  // The row carries its database, so lookups don't depend on the position or on names being
  // unique.
  sheetSetBox_.SetItemData(at, reinterpret_cast<std::uintptr_t>(database));
}

void CVrFdUiFieldFormatSheetSetDialog::selectListed(const SMDatabase* database) {
  // Ends at -1 when no row has this database, or the box is empty, and SetCurSel(-1) then clears
  // the selection.
  int at = sheetSetBox_.GetCount() - 1;
  while (at >= 0 && sheetSetBox_.GetItemData(at) != reinterpret_cast<std::uintptr_t>(database)) --at;
  sheetSetBox_.SetCurSel(at);
}

bool CVrFdUiFieldFormatSheetSetDialog::openSheetSet(const KxString& file) {
  const int known = library_.databases().length();
  SMDatabase* database = library_.open(file);
  if (!database) return false;
  // A longer list means that the file wasn't open before: going from 2 to 3 adds a row, while
  // staying at 2 just selects the present one. Filling the tree is up to the caller.
  if (library_.databases().length() > known) listSheetSet(database);
  currentDatabase_ = database;
  selectListed(database);
  return true;
}

void CVrFdUiFieldFormatSheetSetDialog::restoreLastSheetSet() {
  // On the first visit the entry is created empty, and the current sheet set stays. It also stays
  // when the file can't be opened.
  if (const KxString& file = lastChoices[pageKind_].file; !file.isEmpty()) openSheetSet(file);
}

void CVrFdUiFieldFormatSheetSetDialog::onSheetSetChanged() {
  const int selected = sheetSetBox_.GetCurSel();
  if (selected < 0) return;
  auto* database = reinterpret_cast<SMDatabase*>(sheetSetBox_.GetItemData(selected));
  if (database == currentDatabase_) return;
  currentDatabase_ = database;
  fillTree();
  refreshPreview();
}

void CVrFdUiFieldFormatSheetSetDialog::onBrowse() {
  const KxString caption = messageText(31844, L"Open Sheet Set");
  CNavFilterArray filters{CNavFilter(L"*.dst")};
  filters.first().SetDescription(messageText(31843, L"Sheet Set"));
  for (;;) {
    CNavDataArray chosen;
    CKxUiNavDialog dialog(chosen, filters, this);
    dialog.SetDialogCaption(caption);
    dialog.SetCreatingFile(false);
    dialog.SetReadOnlyHidden(true);
    if (dialog.DoModal() != IDOK) return;
    const KxString file = chosen.first().GetText();
    // Only a wrong extension asks again; .DST in capitals passes. Cancelling or a file that can't
    // be opened ends the method with the previous sheet set still in place.
    if (kxutPathFindExtension(file).compareNoCase(L".dst") != 0) {
      KxUiMessageBox(messageText(31845, L"Sheet Set file is not valid."), caption, MB_ICONEXCLAMATION);
      continue;
    }
    if (openSheetSet(file)) break;
    KxUiMessageBox(
        messageText(31846, L"Cannot find the specified file.\nPlease verify that the file exists."), caption,
        MB_ICONEXCLAMATION);
    return;
  }
  fillTree();
  refreshPreview();
}

// --- components

void CVrFdUiFieldFormatSheetSetDialog::fillTree() {
  const SMTools* tools = library_.tools;
  SMComponent* sheetSet = currentDatabase_ ? tools->getSheetSet(currentDatabase_) : nullptr;
  // Selecting items below sends TVN_SELCHANGED, which is ignored until this goes out of scope.
  // takeSelection at the end does the work once instead.
  const ScopedValue filling(isFilling_, true);
  if (sheetSet) {
    const KxString file = tools->getDatabaseFileName(currentDatabase_);
    LastChoice& last = lastChoices[pageKind_];
    pageKind_ == kSheetPage ? componentTree_.fillWithSheets(*tools, sheetSet)
                            : componentTree_.fillWithViews(*tools, sheetSet);
    const bool isSameFile = last.file.compareNoCase(file.view()) == 0;
    if (!isSameFile || !componentTree_.selectId(*tools, last.componentId))
      componentTree_.SelectItem(componentTree_.GetRootItem());
    if (expandRoot) componentTree_.Expand(componentTree_.GetRootItem(), TVE_EXPAND);
    // Must follow the comparison above, which needs the file of the previous choice.
    last.file = file;
  } else {
    componentTree_.DeleteAllItems();
  }
  takeSelection();
}

void CVrFdUiFieldFormatSheetSetDialog::takeSelection() {
  currentComponent_ = componentTree_.selected();
  // Without a selection the remembered id is kept, so it can still be found the next time.
  if (currentComponent_) lastChoices[pageKind_].componentId = library_.tools->getId(currentComponent_);
  updatePropertyPage();
}

void CVrFdUiFieldFormatSheetSetDialog::onSelectionChanged(NMHDR*, LRESULT* result) {
  *result = 0;
  if (isFilling_ || !componentTree_.selected()) return;
  takeSelection();
  refreshPreview();
}

void CVrFdUiFieldFormatSheetSetDialog::onItemExpanded(NMTREEVIEW* notice, LRESULT* result) {
  *result = 0;
  const HTREEITEM root = componentTree_.GetRootItem();
  // Only the user's expanding and collapsing of the root is remembered, not that of other items.
  if (!isFilling_ && notice->itemNew.hItem == root)
    expandRoot = componentTree_.GetItemState(root, TVIS_EXPANDED) != 0;
}

void CVrFdUiFieldFormatSheetSetDialog::updatePropertyPage() {
  using Page = CVrFdUiFieldFrmSheetSetWnd;
  std::optional<Page::PropertyKind> kind;
  if (currentComponent_) switch (library_.tools->getComponentType(currentComponent_)) {
      case SMTools::kSheetSet:
        kind = Page::kOfSheetSet;
        break;
      case SMTools::kSheet:
        kind = Page::kOfSheet;
        break;
      case SMTools::kSheetView:
        kind = Page::kOfView;
        break;
      default:
        break;  // these have a name and nothing else
    }
  // Subsets and view categories get no kind, but they keep the case list because their name can be
  // formatted.
  propertyPage_.fillCaseList(!currentComponent_);
  kind ? propertyPage_.fillPropertyList(*kind, currentComponent_) : propertyPage_.showPropertyList(false);
  // The same two types for which linkClause can give a link.
  GetDlgItem(kLink)->ShowWindow(kind && kind != Page::kOfSheetSet ? SW_SHOW : SW_HIDE);
}

// A field whose sheet set or component is gone shows nothing here, and the dialog keeps it as it is.
void CVrFdUiFieldFormatSheetSetDialog::loadExistingField() {
  const SheetRequest request = sheetRequestIn(hostFieldDialog().existingRawCode);
  const std::optional<SheetPath> path = sheetPathIn(request.text);
  CheckDlgButton(kLink, request.hasLink ? BST_CHECKED : BST_UNCHECKED);
  if (!path || !openSheetSet(path->file)) {
    currentDatabase_ = nullptr;
    selectListed(nullptr);
  }
  fillTree();
  // With no database the tree and the lists are already empty, so there is nothing to select.
  if (!currentDatabase_) return;
  {
    const ScopedValue filling(isFilling_, true);
    const bool isWhole = path->componentId.isEmpty();
    // An empty id means the sheet set itself, the root. An id that isn't found clears the
    // selection, replacing the one that fillTree made.
    if (isWhole || !componentTree_.selectId(*library_.tools, path->componentId))
      componentTree_.SelectItem(isWhole ? componentTree_.GetRootItem() : nullptr);
  }
  takeSelection();
  // Only after takeSelection, which refills both lists and would undo these selections.
  propertyPage_.selectCase(hostFieldDialog().existingFormat);
  propertyPage_.selectProperty(path->property);
}
