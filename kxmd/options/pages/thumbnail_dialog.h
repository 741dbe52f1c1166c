#pragma once

#include "afx/common_controls.h"
#include "dialogs/control_tips.h"
#include "kstx/dialog.h"

// The small pictures by which a drawing is known in lists of files.
class CThumbPreviewDlg : public Explained<CKxUiDialog> {
 public:
  CThumbPreviewDlg();

 protected:
  BOOL OnInitDialog() override;
  void DoDataExchange(CDataExchange* exchange) override;
  void OnOK() override;
  void OnHScroll(UINT, UINT, CScrollBar*);
  BOOL OnSwitched();

  DECLARE_MESSAGE_MAP()

 private:
  void readVariables();
  void enableControls();
  void showTexts();

  int saves_ = 1;
  int view_ = 0;
  int updates_ = 1;
  int timing_ = 1;
  int size_ = 3;
  CSliderCtrl timingSlider_;
  CSliderCtrl sizeSlider_;
};
