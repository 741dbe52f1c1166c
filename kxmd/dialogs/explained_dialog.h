#pragma once

#include "dialogs/control_tips.h"
#include "kstx/dialog.h"

class CExplainedDialog : public Explained<CKxUiDialog> {
 public:
  using Explained<CKxUiDialog>::Explained;

 protected:
  // On its parent.
  void centre();
};
