#pragma once

#include "dialogs/length_field.h"
#include "kstx/dialog.h"

// Asks for one length.
class CMtextSetDlg : public CKxUiDialog {
 public:
  // Without an upper limit when that is below the lower one.
  CMtextSetDlg(const KxString& title, const KxString& label, double value, double least, double most);

  double value() const { return field_.value; }

 protected:
  BOOL OnInitDialog() override;
  void OnOK() override;
  void OnValueLeft();

  DECLARE_MESSAGE_MAP()

 private:
  bool check();

  const KxString title_;
  const KxString label_;
  LengthField field_;
};
