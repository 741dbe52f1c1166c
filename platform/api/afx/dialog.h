#pragma once

#include "afx/wnd.h"
#include "win/dialog.h"

struct DialogTemplate;
class ModalOwner;

// A dialog made from a template of a resource module.
class CDialog : public CWnd {
 public:
  explicit CDialog(UINT templateId = 0, CWnd* parent = nullptr) : templateId_(templateId), parent_(parent) {}
  // From a template in memory, which must outlive the dialog.
  explicit CDialog(const DialogTemplate& from, CWnd* parent = nullptr) : template_(&from), parent_(parent) {}
  ~CDialog() override;

  using CWnd::Create;
  // Opens the dialog beside what the user does, or as a page in its parent when the template is one.
  virtual BOOL Create(UINT templateId, CWnd* parent = nullptr);
  // Answers what EndDialog was given, or -1 when there is no such template.
  virtual std::intptr_t DoModal();
  // Hides the dialog. Its controls are there until DoModal returns, or until a modeless one is destroyed.
  void EndDialog(int result);

  BOOL PreTranslateMessage(MSG* message) override;

 protected:
  // Lets the user work below the dialog for a while, which stays hidden meanwhile.
  void stepAside();
  void stepBack();

  // Answers whether the first control is to have the focus.
  virtual BOOL OnInitDialog();
  virtual void OnOK();
  virtual void OnCancel();
  void OnClose() { SendMessage(WM_COMMAND, IDCANCEL); }

  DECLARE_MESSAGE_MAP()

 private:
  LRESULT handleInitDialog(WPARAM, LPARAM) { return OnInitDialog(); }
  const DialogTemplate* findTemplate() const;
  void open(const DialogTemplate& from, CWnd* owner);

  UINT templateId_ = 0;
  const DialogTemplate* template_ = nullptr;
  CWnd* parent_;
  ModalOwner* owner_ = nullptr;  // while the dialog is modal
  HWND focusBefore_ = nullptr;   // it stepped aside
  bool isOver_ = false;
  int result_ = -1;
};
