#pragma once

#include <vector>

#include "kxbase/string.h"
#include "win/types.h"

class CWnd;

// The buttons that a task dialog can have.
constexpr int kTaskOk = 0x1, kTaskYes = 0x2, kTaskNo = 0x4, kTaskCancel = 0x8, kTaskRetry = 0x10,
              kTaskClose = 0x20;

constexpr int kTaskMayCancel = 8, kTaskUsesLinks = 16;  // options

constexpr int kTaskWarningIcon = 65535, kTaskErrorIcon = 65534, kTaskInformationIcon = 65533;

// A question with its answers as buttons or as links, and a check box that can keep it from being asked
// again.
class CKxUiTaskDialog {
 public:
  explicit CKxUiTaskDialog(CWnd* parent = nullptr) : parent_(parent) {}
  virtual ~CKxUiTaskDialog();

  void SetWindowTitle(const wchar_t* text) { title_ = text; }
  void SetMainInstruction(const wchar_t* text) { instruction_ = text; }
  void SetContent(const wchar_t* text) { content_ = text; }
  void SetMainIcon(int icon) { icon_ = icon; }
  void SetOptions(int options) { options_ = options; }
  void SetCommonButtons(int buttons) { buttons_ = buttons; }
  // Switches these buttons off and all others on, also while the dialog is open.
  void SetCommonButtonOptions(int disabled);
  void AddCommandLink(int id, const wchar_t* text) { links_.push_back({id, text}); }
  void SetVerificationCheckboxText(const wchar_t* text) { checkText_ = text; }
  BOOL GetVerificationCheckboxState() const { return isChecked_; }

  // Answers the id of the button or link: 2 when the dialog was cancelled.
  int DoModal();

 protected:
  virtual void OnVerificationCheckboxClicked(BOOL checked);

 private:
  class Window;
  struct Link {
    int id;
    KxString text;
  };

  CWnd* parent_;
  KxString title_, instruction_, content_, checkText_;
  std::vector<Link> links_;
  int icon_ = 0;
  int options_ = 0;
  int buttons_ = 0;
  int disabled_ = 0;
  BOOL isChecked_ = FALSE;
  Window* window_ = nullptr;
};
