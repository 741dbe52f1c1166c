#pragma once

#include "kstx/tab_dialog.h"
#include "view/vports/named_viewports_page.h"
#include "view/vports/new_viewports_page.h"
#include "win/dialog.h"

class CVrVportsDialog : public CKxUiTabMainDialog {
 public:
  explicit CVrVportsDialog(int firstTab);

  CVrVportsNewDialog newPage;
  CVrVportsNamedDialog namedPage;
  // What was there when the user was ready.
  int activeTab;
  KxString newName;

 protected:
  void DoDataExchange(CDataExchange* exchange) override;
  BOOL OnInitDialog() override;
  void onVportsOk();
  LRESULT OnHelpInfo(WPARAM, LPARAM help);

  DECLARE_MESSAGE_MAP()

 private:
  CKdUiTab tabs_;
};
