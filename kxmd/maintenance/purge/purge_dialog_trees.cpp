/*
 * Builds the contents of both trees from the engine's lists. loadImages() gives each tree its
 * icons, whose order has to match the category numbers, and refresh() empties the trees, collects
 * again and has fill() build a root, the category nodes and the objects below them. Category nodes
 * carry their number as item data, which choices() reads back to find the keyword.
 */
#include <algorithm>

#include "access/display_scale.h"
#include "access/local_message.h"
#include "kstx/load_image.h"
#include "maintenance/purge/purge_dialog.h"
#include "maintenance/purge/purge_dialog_ids.h"
#include "strings/characters.h"

namespace {

// The root's, then one for each category that has names.
constexpr const wchar_t* kIcons[] = {L"PURGEROOT", L"DINSER",   L"DIMSTY",     L"LAYERS",       L"LINETYPE",
                                     L"SHAPE",     L"TXTSTYLE", L"MLINESTYLE", L"PLOTSTYLE",    L"TABLESTYLE",
                                     L"REGAPP",    L"SPHERE",   L"GOUREDGES",  L"MLEADERSTYLE", L"NEWGROUP"};

void loadInto(CImageList& images, UINT colors) {
  const int side = scaleForDpi(16);
  images.Create(side, side, colors | ILC_MASK, 1, 1);
  for (const wchar_t* name : kIcons) {
    HICON icon = kstxLoadImage(name, side, side);
    // The default icon keeps a failed load from shifting the index of the images after it.
    if (!icon) icon = kstxLoadImage(L"DEFAULTICON", side, side);
    images.Add(icon);
    // The image list has its own copy of the icon by now, so the handle is freed here.
    DestroyIcon(icon);
  }
}

struct Row {
  KxString text;
  std::uint32_t category;
};

void sortByText(std::vector<Row>& rows) {
  std::stable_sort(rows.begin(), rows.end(),
                   [](const Row& a, const Row& b) { return a.text.compareNoCase(b.text.view()) < 0; });
}

}  // namespace

void KstxPurgeDlg::loadImages() {
  loadInto(purgeableImages_, ILC_COLOR24);
  loadInto(keptImages_, ILC_COLOR4);
  purgeableTree_.SetImageList(&purgeableImages_, 0);
  keptTree_.SetImageList(&keptImages_, 0);
}

void KstxPurgeDlg::anchorControls() {
  constexpr _dlgControlTag kAnchors[] = {
      {kPurgeFrame, 16, 100},    {kPurgeFrame, 32, 100},    {kOptionsFrame, 16, 100},
      {kOptionsFrame, 2, 100},   {kPurgeableTree, 16, 100}, {kPurgeableTree, 32, 100},
      {kKeptTree, 16, 100},      {kKeptTree, 32, 70},       {kReason, 16, 100},
      {kReason, 32, 30},         {kReason, 2, 70},          {kConfirm, 2, 100},
      {kNested, 2, 100},         {kEmptyObjects, 2, 100},   {kOrphaned, 2, 100},
      {kPurgeButton, 1, 100},    {kPurgeButton, 2, 100},    {kPurgeAllButton, 1, 100},
      {kPurgeAllButton, 2, 100}, {kCloseButton, 1, 100},    {kCloseButton, 2, 100},
      {kHelpButton, 1, 100},     {kHelpButton, 2, 100}};
  SetControlProperty(kAnchors, std::size(kAnchors));
}

void KstxPurgeDlg::fill(KstxMulSelTreeCtrl& tree, const std::vector<PurgeItem>& items) {
  std::vector<Row> categories, objects;
  for (std::uint32_t index = kPurgeBlocks; index < kPurgeCategoryCount; ++index) {
    // Registered applications get no node, so their entry in parents stays null.
    if (index == kPurgeApplications) continue;
    categories.push_back({{}, index});
    purgeCategoryName(index, categories.back().text);
  }
  for (const PurgeItem& item : items) objects.push_back({item.name, item.category});
  sortByText(categories);
  sortByText(objects);

  const HTREEITEM root = tree.InsertItem(messageText(32422, L"所有项目"));
  HTREEITEM parents[kPurgeCategoryCount] = {};
  const auto insert = [&](const Row& row, HTREEITEM parent) {
    // Image 0 is the root's, so category 2 takes image 1. A new category needs its icon at the
    // matching place in kIcons.
    const int image = static_cast<int>(row.category) - 1;
    return tree.InsertItem(row.text, image, image, parent);
  };
  for (const Row& row : categories) {
    parents[row.category] = insert(row, root);
    tree.SetItemData(parents[row.category], row.category);
  }
  // Objects sorted by name over all categories stay sorted under each parent. Those whose category
  // has no node are passed over.
  for (const Row& row : objects)
    if (parents[row.category]) insert(row, parents[row.category]);
  tree.Expand(root, TVE_EXPAND);
}

void KstxPurgeDlg::refresh() {
  purgeableTree_.clear();
  keptTree_.clear();
  engine_->collect(0);
  fill(purgeableTree_, engine_->purgeable);
  fill(keptTree_, engine_->kept);
  // Each tree ends with its root selected, since clearing it dropped the earlier selection.
  purgeableTree_.SelectItem(purgeableTree_.GetRootItem());
  keptTree_.SelectItem(keptTree_.GetRootItem());
}
