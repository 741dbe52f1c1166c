#pragma once

#include "afx/controls.h"

// A label that leaves out the middle of a text that is too long for it.
class CLongTextStatic : public CStatic {
 protected:
  void OnPaint();

  DECLARE_MESSAGE_MAP()
};
