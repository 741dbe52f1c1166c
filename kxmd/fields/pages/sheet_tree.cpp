/*
 * Fills a tree control with one sheet set, either nested by subsets or grouped by view categories,
 * and finds or reads back the component behind an item. Both fills empty the tree first and put
 * the set itself at the root. Each item's data holds a bare component pointer, which selected and
 * find cast back, so the items are of use only while those components exist.
 */
#include "fields/pages/sheet_tree.h"

#include "access/display_scale.h"
#include "kstx/load_image.h"

namespace {

// The values are indexes into images_, so their order must stay that in which loadImages adds the
// icons.
enum Image { kSheetImage, kCategoryImage, kViewImage };

}  // namespace

void SheetTree::loadImages() {
  const int side = scaleForDpi(16);
  images_.Create(side, side, ILC_COLOR24 | ILC_MASK, 10, 10);
  for (const wchar_t* name : {L"SHEETSET", L"VIEWCATEGORY", L"SHEETVIEW"}) {
    const HICON icon = kstxLoadImage(name, side, side);
    images_.Add(icon);
    // The image list keeps its own copy of the picture, so the icon can go at once.
    DestroyIcon(icon);
  }
  SetImageList(&images_, 0);
}

HTREEITEM SheetTree::add(SMComponent* component, const KxString& name, int image, HTREEITEM parent) {
  const HTREEITEM item = InsertItem(name, image, image, parent);
  SetItemData(item, reinterpret_cast<std::uintptr_t>(component));
  return item;
}

void SheetTree::addChildren(const SMTools& tools, const SMComponent* container, HTREEITEM parent) {
  KxArray<SMComponent*> children;
  tools.getChildComponents(container, children, false);
  for (SMComponent* child : children) {
    KxString name, id;
    bool isSubset = false;
    if (!tools.getComponentInfo(child, name, id, isSubset)) continue;
    const HTREEITEM item = add(child, name, kSheetImage, parent);
    // Only subsets are searched further; a sheet ends the recursion.
    if (isSubset) addChildren(tools, child, item);
  }
}

void SheetTree::fillWithSheets(const SMTools& tools, SMComponent* sheetSet) {
  DeleteAllItems();
  addChildren(tools, sheetSet, add(sheetSet, tools.getName(sheetSet), kSheetImage, TVI_ROOT));
}

void SheetTree::fillWithViews(const SMTools& tools, SMComponent* sheetSet) {
  DeleteAllItems();
  const HTREEITEM root = add(sheetSet, tools.getName(sheetSet), kSheetImage, TVI_ROOT);
  KxArray<SMViewCategory> categories;
  KxArray<SMComponent*> views;
  tools.getViewCategories(sheetSet, categories);
  tools.getSheetViews(sheetSet, views);
  for (const SMViewCategory& group : categories) {
    const HTREEITEM parent =
        group.name.isEmpty() ? root : add(group.category, group.name, kCategoryImage, root);
    // The index stays put after a removal, because the next view moves into the freed place. Views
    // whose category equals no group's name are left out of the tree.
    for (int i = 0; i < views.length();) {
      KxString category, number, title;
      if (!tools.getViewInfo(views[i], category, number, title) || !(category == group.name)) {
        ++i;
        continue;
      }
      add(views[i], number.isEmpty() ? title : number + L" - " + title.view(), kViewImage, parent);
      views.removeAt(i);  // categories may share a name
    }
  }
}

SMComponent* SheetTree::selected() const {
  const HTREEITEM item = GetSelectedItem();
  return item ? reinterpret_cast<SMComponent*>(GetItemData(item)) : nullptr;
}

// Goes depth first: an item, then all below it, then its next sibling. A null item, as for a
// leaf's children, finds nothing.
HTREEITEM SheetTree::find(const SMTools& tools, const KxString& id, HTREEITEM item) const {
  for (; item; item = GetNextSiblingItem(item)) {
    if (tools.getId(reinterpret_cast<SMComponent*>(GetItemData(item))) == id) return item;
    if (const HTREEITEM below = find(tools, id, GetChildItem(item))) return below;
  }
  return nullptr;
}

bool SheetTree::selectId(const SMTools& tools, const KxString& id) {
  const HTREEITEM item = id.isEmpty() ? nullptr : find(tools, id, GetRootItem());
  return item && SelectItem(item);
}
