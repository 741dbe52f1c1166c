#include "afx/dialog.h"

#include "platform/dialogs/template.h"
#include "platform/machine/machine.h"
#include "platform/user/keys.h"
#include "platform/user/steps.h"
#include "win/dialog.h"

namespace {

// Keeps the user from the window below a modal dialog.
class ModalOwner {
 public:
  explicit ModalOwner(HWND owner)
      : owner_(owner), focus_(GetFocus()), wasDisabled_(::EnableWindow(owner, FALSE)) {}
  ~ModalOwner() {
    if (!wasDisabled_) ::EnableWindow(owner_, TRUE);
    SetFocus(focus_);
  }
  ModalOwner(const ModalOwner&) = delete;
  ModalOwner& operator=(const ModalOwner&) = delete;

 private:
  HWND owner_;
  HWND focus_;
  BOOL wasDisabled_;
};

HWND topLevel(HWND window) {
  const Windows& windows = Machine::current().windows;
  for (auto at = windows.find(window); at; at = windows.find(at->parent))
    if (!(at->style & WS_CHILD)) return at->handle;
  return nullptr;
}

}  // namespace

BEGIN_MESSAGE_MAP(CDialog, CWnd)
ON_MESSAGE(WM_INITDIALOG, &CDialog::handleInitDialog)
ON_COMMAND(IDOK, &CDialog::OnOK)
ON_COMMAND(IDCANCEL, &CDialog::OnCancel)
END_MESSAGE_MAP()

CDialog::~CDialog() = default;

std::intptr_t CDialog::DoModal() {
  Machine& machine = Machine::current();
  const DialogTemplate* from = template_ ? template_ : machine.modules.findDialog(templateId_);
  if (!from) {
    machine.faults.add(text::format(L"there is no dialog template %d", templateId_));
    return -1;
  }
  const HWND owner = topLevel(parent_ ? parent_->m_hWnd : machine.windows.main);
  const ModalOwner whileOpen(owner);
  isOver_ = false;
  result_ = -1;
  Create(L"", from->caption, WS_VISIBLE, {}, FromHandle(owner), templateId_);
  addControls(m_hWnd, *from);
  ::SetFocus(m_hWnd);
  if (SendMessage(WM_INITDIALOG)) focusNextControl(m_hWnd, false);
  const auto isOver = [&] { return isOver_ || !IsWindow(m_hWnd); };
  if (!useDialog(m_hWnd, from->channel, isOver)) {
    SendMessage(WM_COMMAND, IDCANCEL);
    if (!isOver()) EndDialog(IDCANCEL);
  }
  DestroyWindow();
  return result_;
}

void CDialog::EndDialog(int result) {
  result_ = result;
  isOver_ = true;
}

BOOL CDialog::PreTranslateMessage(MSG* message) { return IsDialogMessageW(m_hWnd, message); }

BOOL CDialog::OnInitDialog() {
  UpdateData(FALSE);
  return TRUE;
}

void CDialog::OnOK() {
  if (UpdateData(TRUE)) EndDialog(IDOK);
}

void CDialog::OnCancel() { EndDialog(IDCANCEL); }
