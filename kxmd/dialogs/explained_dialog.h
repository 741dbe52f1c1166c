#pragma once

#include <span>

#include "afx/common_controls.h"
#include "kstx/dialog.h"

// What the user reads about a control.
struct ControlTip {
  int control;
  std::uint32_t message;
  const wchar_t* text;
};

// A dialog whose controls are explained.
class CExplainedDialog : public CKxUiDialog {
 public:
  using CKxUiDialog::CKxUiDialog;

  BOOL PreTranslateMessage(MSG* message) override;

 protected:
  void explainControls(std::span<const ControlTip> tips);
  // On its parent.
  void centre();

 private:
  CToolTipCtrl tips_;
};
