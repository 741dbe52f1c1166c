#pragma once

#include "afx/controls.h"
#include "dialogs/explained_dialog.h"

// Loads and unloads customisation files.
class CMenuLoadDlg : public CExplainedDialog {
 public:
  CMenuLoadDlg();

 protected:
  BOOL OnInitDialog() override;
  void OnUnload();
  void OnLoad();
  void OnBrowse();
  void enableLoad();

  DECLARE_MESSAGE_MAP()

 private:
  // Selects a group, or the first one.
  void fillList(const KxString& selected = {});

  CListBox groups_;
};
