#pragma once

#include "afx/tree_ctrl.h"
#include "sheetset/tools.h"

// The components of a sheet set.
class SheetTree : public CTreeCtrl {
 public:
  void loadImages();

  // Shows the set with its subsets and sheets, or else with its views by their categories. Selects nothing.
  void fillWithSheets(const SMTools& tools, SMComponent* sheetSet);
  void fillWithViews(const SMTools& tools, SMComponent* sheetSet);

  // Null when nothing is selected.
  SMComponent* selected() const;
  // Answers whether there is such a component.
  bool selectId(const SMTools& tools, const KxString& id);

 private:
  HTREEITEM add(SMComponent* component, const KxString& name, int image, HTREEITEM parent);
  void addChildren(const SMTools& tools, const SMComponent* container, HTREEITEM parent);
  HTREEITEM find(const SMTools& tools, const KxString& id, HTREEITEM item) const;

  CImageList images_;
};
