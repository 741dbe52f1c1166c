#pragma once

#include <vector>

#include "afx/check_list.h"
#include "kstx/dialog.h"

// Which toolbars are shown. They appear at once, and are as before when the user cancels.
class CToolbarSelectD : public CKxUiDialog {
 public:
  CToolbarSelectD();

 protected:
  BOOL OnInitDialog() override;
  void OnOK() override;
  void OnCancel() override;
  void OnCheckChange();

  DECLARE_MESSAGE_MAP()

 private:
  CCheckListBox toolbars_;
  std::vector<bool> shownBefore_;
};
