#pragma once

#include "afx/controls.h"
#include "afx/list_ctrl.h"
#include "dialogs/explained_dialog.h"
#include "session/vba/projects.h"

// The loaded projects, and which drawing has one of its own. Each row of the list refers to the host's
// project.
class CKxVBAManDlg : public CExplainedDialog {
 public:
  explicit CKxVBAManDlg(bool openedFromMacros);

 protected:
  void DoDataExchange(CDataExchange* exchange) override;
  BOOL OnInitDialog() override;
  void OnItemChanged(NMLISTVIEW* notice, LRESULT* result);
  void OnDrawingChanged();
  void OnExtract();
  void OnEmbed();
  void OnNew();
  void OnSave();
  void OnLoad();
  void OnUnload();
  void OnMacros();
  void OnEditor();

  DECLARE_MESSAGE_MAP()

 private:
  CVrVBAProject* projectAt(int row) const;
  void addRow(CVrVBAProject& project);
  // The host has freed its project.
  void forget(int row) { projects_.SetItemData(row, 0); }
  void showEmbedded();
  void updateButtons();

  const bool openedFromMacros_;
  bool hasEmbedded_ = false;
  KxApDocument* document_ = nullptr;  // that is chosen
  CListCtrl projects_;
  CComboBox drawings_;
  CEdit embedded_;
};

// Answers the dialog's result; 0 when macros can't be used, or when the user wants to go back to them.
std::intptr_t showVbaManagerDialog(bool openedFromMacros);
