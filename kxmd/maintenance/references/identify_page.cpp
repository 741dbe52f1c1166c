/*
 * Shows the nesting of a picked reference as a tree, with a preview of the chosen block, and
 * writes the choice into the request. OnInitDialog builds the items from request_.root; they hold
 * the addresses of its nodes, so these must stay in place while the page is in use. A new
 * selection moves the highlight in the drawing, calls onNodeChosen and updates path and preview.
 * OK stores the path of the chosen node, and both OK and Cancel take the highlight off.
 */
#include "maintenance/references/identify_page.h"

#include <algorithm>

#include "access/display_scale.h"
#include "access/host_access.h"
#include "afx/data_exchange.h"
#include "kstx/load_image.h"
#include "kxcore/documents.h"
#include "kxcore/drawing_view.h"
#include "kxdb/attribute.h"
#include "maintenance/references/refedit_dialog_ids.h"
#include "maintenance/references/reference_checks.h"
#include "maintenance/references/reference_contents.h"

BEGIN_MESSAGE_MAP(CIdentifyPage, CKxUiTabChildDialog)
ON_NOTIFY(TVN_SELCHANGED, kNestingTree, &CIdentifyPage::OnSelectionChanged)
ON_STN_CLICKED(kBlockPreview, &CIdentifyPage::OnPreviewClicked)
END_MESSAGE_MAP()

namespace {

constexpr ControlTip kTips[] = {
    {kNestingTree, 42901, L"显示选定要进行在位编辑的参照以及选定参照中嵌套的所有参照。"},
    {kSelectAutomatically, 42902, L"控制嵌套对象是否自动包含在参照编辑任务中。"},
    {kPromptToSelect, 42903, L"控制是否在参照编辑任务中逐个选择嵌套对象。"},
};

constexpr _dlgControlTag kAnchors[] = {{kNestingTree, 16, 100},
                                       {kNestingTree, 32, 100},
                                       {kPathLabel, 2, 100},
                                       {kXrefPath, 2, 100},
                                       {kXrefPath, 16, 100},
                                       {kSelectAutomatically, 2, 100},
                                       {kSelectAutomatically, 16, 100},
                                       {kPromptToSelect, 2, 100},
                                       {kPromptToSelect, 16, 100},
                                       {kPreviewLabel, 1, 100},
                                       {kBlockPreview, 1, 100}};

// From the node up to the root.
ReferencePath pathOf(const RefNestNode& node) {
  ReferencePath path;
  // The node itself comes first and the outermost reference last: for C inside B inside A the path
  // is C, B, A. Code that reads path[0] or path.last() relies on this order.
  for (const RefNestNode* at = &node; at; at = at->parent) path.append(at->reference);
  return path;
}

bool hasAttributeDefinitions(const KxDbBlockTableRecord& block) {
  const KxDbObjectPointer<KxDbBlockTableRecord> contents(contentsOf(block));
  if (!contents) return false;
  const KxArray<KxDbObjectId> ids = contents->entityIds();
  return std::any_of(ids.begin(), ids.end(), [](KxDbObjectId id) {
    // The id already knows the class, so none of the entities has to be opened for this.
    return id.objectClass()->isDerivedFrom(KxDbAttributeDefinition::desc());
  });
}

KxString shownName(const RefNestNode& node) {
  const KxDbObjectPointer<KxDbBlockTableRecord> block(blockOf(node.reference));
  // A block that can't be opened or has no contents gets an item without a name; its place in the
  // tree stays.
  return block && !contentsOf(*block).isNull() ? block->getName() : KxString();
}

}  // namespace

CIdentifyPage::CIdentifyPage(RefEditRequest& request)
    : Explained<CKxUiTabChildDialog>(kIdentifyTemplate), request_(request) {}

void CIdentifyPage::DoDataExchange(CDataExchange* exchange) {
  CKxUiTabChildDialog::DoDataExchange(exchange);
  DDX_Control(exchange, kNestingTree, tree_);
  DDX_Control(exchange, kXrefPath, xrefPath_);
  DDX_Control(exchange, kBlockPreview, preview_);
}

BOOL CIdentifyPage::OnInitDialog() {
  // The base class has to run first: it leads to DoDataExchange, which ties the members used below
  // to their controls.
  CKxUiTabChildDialog::OnInitDialog();
  SetControlProperty(kAnchors, std::size(kAnchors));
  explainControls(kTips);
  loadImages();
  preview_.prepare();
  tree_.Expand(addItem(*request_.root, TVI_ROOT), TVE_EXPAND);
  return TRUE;
}

void CIdentifyPage::loadImages() {
  const int side = scaleForDpi(16);
  images_.Create(side, side, ILC_COLOR24 | ILC_MASK, 1, 1);
  HICON icon = kstxLoadImage(L"BLOCK", side, side);
  if (!icon) icon = kstxLoadImage(L"DEFAULTICON", side, side);
  if (!icon) return;
  images_.Add(icon);
  // The image list has its own copy by now, so the icon can go.
  DestroyIcon(icon);
  tree_.SetImageList(&images_, 0);
}

HTREEITEM CIdentifyPage::addItem(const RefNestNode& node, HTREEITEM parent) {
  const HTREEITEM item = tree_.InsertItem(shownName(node), 0, 0, parent);
  // findItem and OnSelectionChanged get back to the node through this address.
  tree_.SetItemData(item, reinterpret_cast<std::uintptr_t>(&node));
  for (const auto& child : node.children) addItem(*child, item);
  // This has to wait for the children, since an item without any can't be expanded.
  tree_.Expand(item, TVE_EXPAND);
  return item;
}

// Looks at an item, then at all below it, and only then at its next sibling. Null when no item
// holds the node, in which case select changes nothing.
HTREEITEM CIdentifyPage::findItem(const RefNestNode& node, HTREEITEM from) const {
  for (HTREEITEM item = from; item; item = tree_.GetNextSiblingItem(item)) {
    if (tree_.GetItemData(item) == reinterpret_cast<std::uintptr_t>(&node)) return item;
    if (const HTREEITEM below = findItem(node, tree_.GetChildItem(item))) return below;
  }
  return nullptr;
}

void CIdentifyPage::select(const RefNestNode& node) {
  if (const HTREEITEM item = findItem(node, tree_.GetRootItem())) tree_.SelectItem(item);
}

void CIdentifyPage::OnSelectionChanged(NMHDR*, LRESULT*) {
  // The old highlight must go while chosen_ still points to its node.
  if (chosen_) highlight(*chosen_, false);
  const HTREEITEM item = tree_.GetSelectedItem();
  chosen_ = item ? reinterpret_cast<const RefNestNode*>(tree_.GetItemData(item)) : nullptr;
  const KxDbObjectPointer<KxDbBlockTableRecord> block(chosen_ ? blockOf(chosen_->reference) : KxDbObjectId());
  if (!block) return;
  if (!block->isFromExternalReference()) highlight(*chosen_, true);
  if (onNodeChosen) onNodeChosen(hasAttributeDefinitions(*block));
  // Only a node that stands for an external drawing has a name, so a block inside one shows the
  // path of the nearest drawing around it. If there is none, the walk ends at the root, whose
  // empty name clears the field.
  const RefNestNode* named = chosen_;
  while (named->parent && named->name.isEmpty()) named = named->parent;
  xrefPath_.SetWindowText(named->name);
  // This drawing may be given up, so that a large block doesn't hold up the way through the tree.
  // OnPreviewClicked offers the full one.
  preview_.show(*block, true);
}

// Each call makes a new highlighter for the path of the node, for switching off too. Without a
// running task there is none, and only the view is refreshed.
void CIdentifyPage::highlight(const RefNestNode& node, bool on) {
  CVrReferenceEditManager* manager = currentReferenceEdits();
  CVrReferenceEditTask* task = manager ? manager->task(false) : nullptr;
  highlighter_ = task ? task->pathHighlighter(pathOf(node)) : nullptr;
  if (highlighter_) highlighter_->highlight(node.reference, on);
  CVrDocContext* context = currentViewContext();
  if (CVrInputCenter* view = context ? context->drawingView(true) : nullptr) view->refreshView(false);
}

void CIdentifyPage::OnPreviewClicked() {
  const KxDbObjectPointer<KxDbBlockTableRecord> block(chosen_ ? blockOf(chosen_->reference) : KxDbObjectId());
  if (block && preview_.isIncomplete(*block)) preview_.show(*block, false);
}

void CIdentifyPage::OnMainDialogOK() {
  // Without a choice the request keeps the path that it came with.
  if (!chosen_) return;
  request_.path = pathOf(*chosen_);
  highlight(*chosen_, false);
}

void CIdentifyPage::OnMainDialogCancel() {
  if (chosen_) highlight(*chosen_, false);
}
