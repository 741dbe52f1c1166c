#pragma once

#include "afx/controls.h"
#include "kstx/tab_dialog.h"
#include "session/applications/app_list_ctrl.h"

class CApploadDlg;

// What the host has loaded.
class CAppLoadedPage : public CKxUiTabChildDialog {
 public:
  explicit CAppLoadedPage(CApploadDlg& owner) : owner_(owner) {}

  void OnTabActivation(BOOL becomesActive) override;
  void OnMainDialogOK() override;

  CAppListCtrl list;

 protected:
  BOOL OnInitDialog() override;
  void OnItemChanged(NMHDR*, LRESULT*);

  DECLARE_MESSAGE_MAP()

 private:
  void collectLoadedApplications();
  void listVbaProjects();

  CApploadDlg& owner_;
};

// What was loaded before, to be loaded again.
class CAppHistoryPage : public CKxUiTabChildDialog {
 public:
  explicit CAppHistoryPage(CApploadDlg& owner) : owner_(owner) {}

  void OnTabActivation(BOOL becomesActive) override;
  void OnMainDialogOK() override;

  CAppListCtrl list;

 protected:
  BOOL OnInitDialog() override;
  void OnDoubleClick(NMHDR*, LRESULT*);

  DECLARE_MESSAGE_MAP()

 private:
  CApploadDlg& owner_;
};

class CApploadDlg : public CKxUiTabMainDialog {
 public:
  CApploadDlg();

  void OnLoad();
  // Of the buttons that belong to one tab only.
  void showHistoryTab(bool history);
  void updateUnloadButton();
  // In the dialog and on the command line; an empty one takes the last away.
  void showResult(const KxString& message);

 protected:
  void DoDataExchange(CDataExchange* exchange) override;
  BOOL OnInitDialog() override;
  void OnUnload();
  void OnRemove();
  void OnStartupSuite();
  void OnCloseButton();
  LRESULT OnDropped(WPARAM loaded, LPARAM);

  DECLARE_MESSAGE_MAP()

 private:
  void listLoaded(const KxArray<KxString>& loaded, const KxString& requested);

  CAppLoadedPage loaded_{*this};
  CAppHistoryPage history_{*this};
  bool isHistoryTab_ = false;
  CKdUiTab tabs_;
  CButton saveHistory_;
};
