/*
 * Edits the caller's InplaceOptions through a reference, so these must outlive the dialog, and
 * remembers the first state of the switch for Cancel.
 */
#pragma once

#include "dialogs/icons.h"
#include "kstx/dialog.h"
#include "text/editor/options.h"

// How typed fractions are stacked by themselves.
class CAutoStackDlg : public CKxUiDialog {
 public:
  explicit CAutoStackDlg(InplaceOptions& options);

 protected:
  BOOL OnInitDialog() override;
  void OnOK() override;
  void OnCancel() override;
  void OnSwitch();

  DECLARE_MESSAGE_MAP()

 private:
  void updateEnabled();

  InplaceOptions& options_;
  bool wasOn_ = false;
  KxStatic pictures_[5];
};
