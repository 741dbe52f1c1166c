#pragma once

#include "kstx/tab_dialog.h"
#include "maintenance/references/identify_page.h"
#include "maintenance/references/refedit_settings_page.h"

// Asks which reference of a nesting is to be edited, and how.
class CRefEditDlg : public CKxUiTabMainDialog {
 public:
  explicit CRefEditDlg(RefEditRequest& request);

  std::intptr_t DoModal() override;

 protected:
  void DoDataExchange(CDataExchange* exchange) override;
  BOOL OnInitDialog() override;
  void OnOK() override;

 private:
  void readOptions();
  void storeOptions();
  const RefNestNode* nodeOfPath() const;
  // Each tells the user why not.
  bool isXrefEditable() const;
  bool confirmDynamicBlock() const;

  RefEditRequest& request_;
  CIdentifyPage identifyPage_;
  CSettingsPage settingsPage_;
  CKdUiTab tabs_;
};
