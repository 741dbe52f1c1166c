#pragma once

#include "afx/controls.h"

// A button with one of the host's own pictures.
class CKdUiOwnerDrawButton : public CButton {
 public:
  ~CKdUiOwnerDrawButton() override;

  // Takes over a dialog's button and gives it its picture.
  BOOL AutoLoad(UINT id, CWnd* dialog);
};

// For picking something in the drawing.
class CKxUiSelectButton : public CKdUiOwnerDrawButton {
 public:
  ~CKxUiSelectButton() override;
};
