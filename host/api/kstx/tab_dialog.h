#pragma once

#include <vector>

#include "afx/common_controls.h"
#include "kstx/dialog.h"

class CKdUiTabMainDialog;

// A page of a dialog with tabs. Its parent is that dialog.
class CKdUiTabChildDialog : public CKdUiDialog {
 public:
  using CKdUiDialog::CKdUiDialog;
  ~CKdUiTabChildDialog() override;

  virtual void OnTabActivation(BOOL becomesActive);
  // Answers whether the user may leave the page.
  virtual BOOL OnTabChanging();
  virtual void OnMainDialogOK();
  virtual void OnMainDialogCancel();
  virtual void OnMainDialogApply();
};

// The tabs of such a dialog.
class CKdUiTab : public CTabCtrl {
 public:
  ~CKdUiTab() override;

  int GetActiveTab() const { return GetCurSel(); }
  BOOL SetActiveTab(int tab);
  // Null when there is none.
  CKdUiTabChildDialog* GetPage(int tab) const;

 private:
  friend class CKdUiTabMainDialog;
  CKdUiTabMainDialog* dialog_ = nullptr;
};

class CKdUiTabMainDialog : public CKdUiDialog {
 public:
  using CKdUiDialog::CKdUiDialog;
  ~CKdUiTabMainDialog() override;

  void SetKstxTabPointer(CKdUiTab* tab);
  // Makes the page's window. The caller keeps the page.
  int AddTab(int at, const wchar_t* text, UINT templateId, CKdUiTabChildDialog* page);
  // Lets every page store what the user changed.
  void RaiseApplyEvent();

 protected:
  BOOL OnNotify(WPARAM wParam, LPARAM lParam, LRESULT* result) override;
  // Stays open when the active page refuses what stands on it.
  void OnOK() override;
  void OnCancel() override;

 private:
  friend class CKdUiTab;
  void show(int tab);

  CKdUiTab* tab_ = nullptr;
  std::vector<CKdUiTabChildDialog*> pages_;
  CKdUiTabChildDialog* active_ = nullptr;
};

class CKxUiTabChildDialog : public CKdUiTabChildDialog {
 public:
  using CKdUiTabChildDialog::CKdUiTabChildDialog;
  ~CKxUiTabChildDialog() override;
};

class CKxUiTabMainDialog : public CKdUiTabMainDialog {
 public:
  using CKdUiTabMainDialog::CKdUiTabMainDialog;
  ~CKxUiTabMainDialog() override;
};
