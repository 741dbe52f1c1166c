#include "kstx/task_dialog.h"

#include <algorithm>

#include "afx/dialog.h"
#include "platform/dialogs/template.h"
#include "win/controls.h"
#include "win/dialog.h"

namespace {

constexpr int kCheck = 1000;

constexpr struct {
  int flag;
  int id;
} kButtons[] = {{kTaskOk, IDOK},       {kTaskYes, IDYES},       {kTaskNo, IDNO},
                {kTaskRetry, IDRETRY}, {kTaskCancel, IDCANCEL}, {kTaskClose, IDCLOSE}};

const wchar_t* iconText(int icon) {
  return icon == kTaskWarningIcon ? L"(!)" : icon == kTaskErrorIcon ? L"(x)" : L"(i)";
}

}  // namespace

class CKxUiTaskDialog::Window : public CDialog {
 public:
  Window(const DialogTemplate& from, CKxUiTaskDialog& dialog)
      : CDialog(from, dialog.parent_), dialog_(dialog) {}

  void switchButtons() {
    for (const auto& button : kButtons)
      ::EnableWindow(::GetDlgItem(m_hWnd, button.id), !(dialog_.disabled_ & button.flag));
  }

 protected:
  BOOL OnInitDialog() override {
    ::SendMessageW(::GetDlgItem(m_hWnd, kCheck), BM_SETCHECK, static_cast<WPARAM>(dialog_.isChecked_), 0);
    switchButtons();
    return TRUE;
  }

  BOOL OnCommand(WPARAM wParam, LPARAM lParam) override {
    const int id = LOWORD(wParam);
    if (id == kCheck) {
      dialog_.isChecked_ = ::SendMessageW(reinterpret_cast<HWND>(lParam), BM_GETCHECK, 0, 0) == BST_CHECKED;
      dialog_.OnVerificationCheckboxClicked(dialog_.isChecked_);
    } else if (::GetDlgItem(m_hWnd, id) || (id == IDCANCEL && dialog_.options_ & kTaskMayCancel)) {
      EndDialog(id);
    }
    return TRUE;
  }

 private:
  CKxUiTaskDialog& dialog_;
};

CKxUiTaskDialog::~CKxUiTaskDialog() = default;

void CKxUiTaskDialog::OnVerificationCheckboxClicked(BOOL) {}

void CKxUiTaskDialog::SetCommonButtonOptions(int disabled) {
  disabled_ = disabled;
  if (window_) window_->switchButtons();
}

int CKxUiTaskDialog::DoModal() {
  DialogTemplate look{.caption = title_};
  const auto add = [&](int id, ControlKind kind, const wchar_t* text) {
    if (*text) look.controls.push_back({id, kind, text});
  };
  if (icon_) add(kNoId, ControlKind::Label, iconText(icon_));
  add(kNoId, ControlKind::Label, instruction_);
  add(kNoId, ControlKind::Label, content_);
  for (const Link& link : links_) add(link.id, ControlKind::CommandLink, link.text);
  // A dialog without any button can be closed all the same.
  const int buttons = buttons_ || !links_.empty() ? buttons_ : kTaskOk;
  for (const auto& button : kButtons)
    if (buttons & button.flag) add(button.id, ControlKind::Push, buttonText(button.id));
  add(kCheck, ControlKind::Check, checkText_);
  Window window(look, *this);
  window_ = &window;
  const int result = static_cast<int>(window.DoModal());
  window_ = nullptr;
  return result;
}
