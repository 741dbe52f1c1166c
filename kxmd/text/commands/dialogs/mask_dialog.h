#pragma once

#include "dialogs/length_field.h"
#include "kstx/color_boxes.h"
#include "kstx/dialog.h"
#include "text/model/wipeout.h"

// The background behind a multiline text.
class CWipeoutDlg : public CKxUiDialog {
 public:
  explicit CWipeoutDlg(TextEditorWipeout& mask);

  // What new texts begin with: the user's last choice.
  static TextEditorWipeout loadSettings();
  static void saveSettings(const TextEditorWipeout& mask);

 protected:
  BOOL OnInitDialog() override;
  void OnOK() override;
  void OnSwitched();
  void OnFactorLeft();

  DECLARE_MESSAGE_MAP()

 private:
  bool isOn(int id) const { return IsDlgButtonChecked(id) == BST_CHECKED; }
  bool checkFactor();

  TextEditorWipeout& mask_;
  LengthField factor_;
  CKxUiTrueColorComboBox colors_;
};
