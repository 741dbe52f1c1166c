#pragma once

#include "afx/image_list.h"
#include "kstx/dialog.h"
#include "options/pages/hidden_messages.h"
#include "options/pages/tri_state_tree.h"

// Lists the messages that don't come any more, so that the user can tick those that are to come again.
class CHideMsg : public CKxUiDialog {
 public:
  CHideMsg();

 protected:
  BOOL OnInitDialog() override;
  void OnOK() override;
  BOOL OnSearch();
  void OnSelected(NMHDR*, LRESULT*);
  LRESULT OnUnticked(WPARAM item, LPARAM text);
  void OnSize(UINT, int, int);

  DECLARE_MESSAGE_MAP()

 private:
  void fillTree();
  HTREEITEM groupOf(HTREEITEM root, const KxString& category);
  void showWhetherMixed();
  void syncFromTree();
  void showThatNoneIsHidden();

  CRect area_;  // at the last layout
  CImageList states_;
  MyExTreeCtrl tree_;
  std::vector<HiddenMessageEntry> messages_;
};
