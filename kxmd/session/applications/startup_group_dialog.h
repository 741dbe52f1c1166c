#pragma once

#include "kstx/dialog.h"
#include "session/applications/app_list_ctrl.h"

class CApploadDlg;

// The files that are loaded at every start.
class CStartupGroupDlg : public CKxUiDialog {
 public:
  explicit CStartupGroupDlg(CApploadDlg& owner);

 protected:
  BOOL OnInitDialog() override;
  void OnAdd();
  void OnRemove() { list_.deleteSelected(); }
  void OnClose();
  void tellAdded(const KxArray<KxString>& suite);

  DECLARE_MESSAGE_MAP()

 private:
  CApploadDlg& owner_;
  CAppListCtrl list_;
  KxArray<KxString> before_;  // as they were stored
};
