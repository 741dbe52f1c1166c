#pragma once

#include "kstx/color_boxes.h"

class InplaceSession;

// The colours of the formatting panel.
class CInplaceColorComboBox : public CKxUiTrueColorComboBoxExtend {
 public:
  explicit CInplaceColorComboBox(InplaceSession& session) : session_(session) {}

  BOOL GetCurrentLayerColor(KxCmColor& color) override;
  int OnSelectOther(int current, int& chosen) override;

  KxCmColor layerColor;     // of the edited text
  bool colorChosen = true;  // false when the user gave up choosing another one

 private:
  InplaceSession& session_;
};
