#pragma once

#include "afx/check_list.h"
#include "kstx/dialog.h"

// Which toolbars are shown. They appear at once.
class CToolbarSelectD : public CKxUiDialog {
 public:
  CToolbarSelectD();

 protected:
  BOOL OnInitDialog() override;
  void OnOK() override;
  void OnCheckChange();

  DECLARE_MESSAGE_MAP()

 private:
  CCheckListBox toolbars_;
};
