#pragma once

#include "afx/controls.h"
#include "dialogs/explained_dialog.h"

// How the user wants macros to be treated.
class CKxVBARunOptDlg : public CExplainedDialog {
 public:
  explicit CKxVBARunOptDlg(CWnd* parent);

 protected:
  void DoDataExchange(CDataExchange* exchange) override;
  BOOL OnInitDialog() override;
  void OnOkButton();

  DECLARE_MESSAGE_MAP()

 private:
  DWORD autoEmbedding_ = 0;
  DWORD showSecurityDlg_ = 1;
  DWORD allowBreakOnErrors_ = 1;
  CButton embeds_, warns_, breaks_;
};
