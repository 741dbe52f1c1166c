#pragma once

#include "afx/wnd.h"

struct DialogTemplate;

// A dialog made from a template of a resource module.
class CDialog : public CWnd {
 public:
  explicit CDialog(UINT templateId, CWnd* parent = nullptr) : templateId_(templateId), parent_(parent) {}
  // From a template in memory, which must outlive the dialog.
  explicit CDialog(const DialogTemplate& from, CWnd* parent = nullptr) : template_(&from), parent_(parent) {}
  ~CDialog() override;

  // Answers what EndDialog was given, or -1 when there is no such template.
  virtual std::intptr_t DoModal();
  void EndDialog(int result);

  BOOL PreTranslateMessage(MSG* message) override;

 protected:
  // Answers whether the first control is to have the focus.
  virtual BOOL OnInitDialog();
  virtual void OnOK();
  virtual void OnCancel();

  DECLARE_MESSAGE_MAP()

 private:
  LRESULT handleInitDialog(WPARAM, LPARAM) { return OnInitDialog(); }

  UINT templateId_ = 0;
  const DialogTemplate* template_ = nullptr;
  CWnd* parent_;
  bool isOver_ = false;
  int result_ = -1;
};
