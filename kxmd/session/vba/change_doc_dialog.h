#pragma once

#include "afx/controls.h"
#include "dialogs/explained_dialog.h"
#include "kxcore/documents.h"

// Asks in which drawing a macro is to be made.
class CKxVbaChangeDocDlg : public CExplainedDialog {
 public:
  CKxVbaChangeDocDlg(CWnd* parent, KxString macroName);

  KxApDocument* chosen() const { return chosen_; }

 protected:
  void DoDataExchange(CDataExchange* exchange) override;
  BOOL OnInitDialog() override;
  void OnOK() override;

  DECLARE_MESSAGE_MAP()

 private:
  void showPrompt();

  CListBox drawings_;
  KxApDocument* chosen_ = nullptr;
  const KxString macroName_;
};
