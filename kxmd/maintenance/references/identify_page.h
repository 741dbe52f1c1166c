#pragma once

#include <functional>

#include "afx/tree_ctrl.h"
#include "dialogs/control_tips.h"
#include "kstx/tab_dialog.h"
#include "kxcore/reference_edit.h"
#include "maintenance/references/block_previews.h"
#include "maintenance/references/refedit_request.h"

// Shows the references of a nesting, and the chosen one in the drawing.
class CIdentifyPage : public Explained<CKxUiTabChildDialog> {
 public:
  explicit CIdentifyPage(RefEditRequest& request);

  // Also without such an item in the tree.
  void select(const RefNestNode& node);
  void releaseHighlighter() { highlighter_.reset(); }

  void OnMainDialogOK() override;
  void OnMainDialogCancel() override;

  // Told whether the chosen block has definitions of attributes.
  std::function<void(bool)> onNodeChosen;

 protected:
  void DoDataExchange(CDataExchange* exchange) override;
  BOOL OnInitDialog() override;
  void OnSelectionChanged(NMHDR*, LRESULT*);
  void OnPreviewClicked();

  DECLARE_MESSAGE_MAP()

 private:
  void loadImages();
  HTREEITEM addItem(const RefNestNode& node, HTREEITEM parent);
  HTREEITEM findItem(const RefNestNode& node, HTREEITEM from) const;
  void highlight(const RefNestNode& node, bool on);

  RefEditRequest& request_;
  CTreeCtrl tree_;
  CStatic xrefPath_;
  CBlockPreview preview_;
  CImageList images_;
  std::unique_ptr<CVrPathHighlighter> highlighter_;
  const RefNestNode* chosen_ = nullptr;
};
