#pragma once

#include <span>

#include "dialogs/control_tips.h"
#include "kstx/dialog.h"

// Check boxes for the bits of one system variable, which is written when the user confirms.
class CheckBitsDialog : public Explained<CKxUiDialog> {
 public:
  struct Box {
    int control;
    int bit;
  };
  CheckBitsDialog(UINT templateId, const wchar_t* variable, std::span<const Box> boxes,
                  std::span<const ControlTip> tips = {});

 protected:
  BOOL OnInitDialog() override;
  void OnOK() override;

  DECLARE_MESSAGE_MAP()

 private:
  const wchar_t* variable_;
  const std::span<const Box> boxes_;
  const std::span<const ControlTip> tips_;
};
