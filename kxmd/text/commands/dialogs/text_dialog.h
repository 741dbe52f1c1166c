#pragma once

#include "kstx/dialog.h"

class KxDbText;

// Has the user edit a single-line text in a dialog where he prefers that. Answers false when he doesn't.
bool editInTextDialog(KxDbText& text);

class CTextDlg : public CKxUiDialog {
 public:
  explicit CTextDlg(const KxString& initial);

  CString text;

 protected:
  void DoDataExchange(CDataExchange* exchange) override;
  void OnAssist();

  DECLARE_MESSAGE_MAP()
};
