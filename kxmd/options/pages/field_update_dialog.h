#pragma once

#include "options/pages/check_bits_dialog.h"

// When fields are updated by themselves.
class CFieldUpdateDialog : public CheckBitsDialog {
 public:
  CFieldUpdateDialog();
};
