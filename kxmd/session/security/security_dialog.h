#pragma once

#include <vector>

#include "afx/controls.h"
#include "afx/list_ctrl.h"
#include "kstx/tab_dialog.h"
#include "win/certificates.h"

class CSecurityDlg;

class CSecurityLevelPage : public CKxUiTabChildDialog {
 public:
  explicit CSecurityLevelPage(CSecurityDlg& owner) : owner_(owner) {}

 protected:
  BOOL OnInitDialog() override;
  BOOL OnLevel(UINT button);

  DECLARE_MESSAGE_MAP()

 private:
  CSecurityDlg& owner_;
};

// Whose programs run without a question.
class CTrustedPublishersPage : public CKxUiTabChildDialog {
 public:
  ~CTrustedPublishersPage() override;

  // What the user has removed goes for good. Answers the first error, or 0.
  DWORD removeFromStore();

 protected:
  void DoDataExchange(CDataExchange* exchange) override;
  BOOL OnInitDialog() override;
  void OnDestroy();
  void OnView();
  void OnRemove();
  void OnClick(NMHDR*, LRESULT*);

  DECLARE_MESSAGE_MAP()

 private:
  void addColumns();
  void fillList();
  void addRow(PCCERT_CONTEXT certificate);
  void enableButtons(bool enabled);
  PCCERT_CONTEXT certificateAt(int row) const;

  HCERTSTORE store_ = nullptr;
  std::vector<PCCERT_CONTEXT> removed_;  // the last one last
  CListCtrl list_;
  CButton view_;
  CButton remove_;
};

class CSecurityDlg : public CKxUiTabMainDialog {
 public:
  CSecurityDlg();

  int level = 2;

 protected:
  void DoDataExchange(CDataExchange* exchange) override;
  BOOL OnInitDialog() override;
  void OnOK() override;

 private:
  CKdUiTab tabs_;
  CSecurityLevelPage levels_{*this};
  CTrustedPublishersPage publishers_;
};
