#pragma once

#include "kstx/dialog.h"

// Lets the user work in the drawing for a while.
class HiddenDialog {
 public:
  explicit HiddenDialog(CKdUiBaseDialog& dialog) : dialog_(dialog) { dialog.BeginEditorCommand(); }
  ~HiddenDialog() { dialog_.CompleteEditorCommand(TRUE); }
  HiddenDialog(const HiddenDialog&) = delete;
  HiddenDialog& operator=(const HiddenDialog&) = delete;

 private:
  CKdUiBaseDialog& dialog_;
};
