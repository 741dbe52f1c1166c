#pragma once

#include "kstx/dialog.h"

// Which new layers are looked for, and when the user is told of them.
class CNewLayerNotifySettings : public CKxUiDialog {
 public:
  CNewLayerNotifySettings();

 protected:
  BOOL OnInitDialog() override;
  void OnOK() override;
  void enableControls();

  DECLARE_MESSAGE_MAP()
};
