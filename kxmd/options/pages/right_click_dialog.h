#pragma once

#include "dialogs/control_tips.h"
#include "kstx/dialog.h"

// What a right-click in the drawing does.
class CRClickDialog : public Explained<CKxUiDialog> {
 public:
  // With a value of SHORTCUTMENU.
  explicit CRClickDialog(int shortcutMenu);

  int shortcutMenu() const;

 protected:
  BOOL OnInitDialog() override;
  void DoDataExchange(CDataExchange* exchange) override;
  void OnOK() override;
  BOOL OnTimeSensitive();

  DECLARE_MESSAGE_MAP()

 private:
  void enableControls();

  int defaultMode_;
  int editMode_;
  int commandMode_;
  int isTimeSensitive_;
  int longClick_ = 250;  // in milliseconds
};
