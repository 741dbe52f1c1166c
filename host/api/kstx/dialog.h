#pragma once

#include "afx/dialog.h"
#include "kxbase/string.h"

// How a control follows when its dialog changes its size: by so much of the change.
struct _dlgControlTag {
  int id;
  int kind;  // 1 moves it right, 2 moves it down, 16 widens it, 32 heightens it
  int percent;
};

class CKdUiBaseDialog : public CDialog {
 public:
  using CDialog::CDialog;
  ~CKdUiBaseDialog() override;

  // Hides the dialog, so that the user can answer prompts and other dialogs. One of the other two must
  // follow.
  void BeginEditorCommand();
  void CompleteEditorCommand(BOOL showAgain = TRUE);
  // Ends the dialog as cancelled.
  void CancelEditorCommand();

  // From the controls to the members, or back. Answers false when an entry was refused.
  virtual BOOL ExchangeData(BOOL save) { return UpdateData(save); }
  static CWnd* AppMainWindow();
};

class CKdUiDialog : public CKdUiBaseDialog {
 public:
  using CKdUiBaseDialog::CKdUiBaseDialog;
  ~CKdUiDialog() override;

  // The name under which the user's profile keeps the dialog's data.
  void SetDialogName(const wchar_t* name) { name_ = name; }
  // The key of that data below HKEY_CURRENT_USER.
  KxString GetDialogKey() const;
  BOOL GetDialogData(const wchar_t* name, DWORD& value) const;
  BOOL SetDialogData(const wchar_t* name, DWORD value) const;

  void SetControlProperty(const _dlgControlTag* tags, int count);
  // Keeps size and place for the next time.
  void StorePixelData();
  void DoDialogHelp();

 private:
  KxString name_;
};

class CKxUiDialog : public CKdUiDialog {
 public:
  using CKdUiDialog::CKdUiDialog;
  ~CKxUiDialog() override;
};
