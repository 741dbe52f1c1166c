/*
 * Shows dialogs made from templates and runs the modal ones. Create and DoModal both find a
 * template and let open make the window, add its controls and send WM_INITDIALOG. DoModal then
 * hands over to useDialog until EndDialog is called or the window is gone, and destroys the window
 * afterwards. stepAside and stepBack hide and restore a chain of dialogs opened from one another.
 */
#include "afx/dialog.h"

#include "platform/dialogs/modal_owner.h"
#include "platform/dialogs/template.h"
#include "platform/machine/faults.h"
#include "platform/machine/machine.h"
#include "platform/machine/modules.h"
#include "platform/machine/windows.h"
#include "platform/user/keys.h"
#include "platform/user/steps.h"
#include "win/dialog.h"

// Where a dialog was opened from another one, that one.
static CDialog* dialogBelow(const CDialog& dialog) { return dynamic_cast<CDialog*>(dialog.GetParent()); }

BEGIN_MESSAGE_MAP(CDialog, CWnd)
ON_MESSAGE(WM_INITDIALOG, &CDialog::handleInitDialog)
ON_WM_CLOSE()
ON_COMMAND(IDOK, &CDialog::OnOK)
ON_COMMAND(IDCANCEL, &CDialog::OnCancel)
END_MESSAGE_MAP()

CDialog::~CDialog() = default;

const DialogTemplate* CDialog::findTemplate() const {
  Machine& machine = Machine::current();
  const DialogTemplate* from = template_ ? template_ : machine.modules.findDialog(templateId_);
  if (!from) machine.faults.add(text::format(L"there is no dialog template %d", templateId_));
  return from;
}

void CDialog::open(const DialogTemplate& from, CWnd* owner) {
  Create(kDialogClass, from.caption, from.style, {}, owner, templateId_);
  addControls(m_hWnd, from);
  // Neither a page nor a dialog that nobody sees yet takes the focus from what the user does.
  const bool takesFocus = !(from.style & WS_CHILD) && from.style & WS_VISIBLE;
  if (takesFocus) ::SetFocus(m_hWnd);
  // By the system's convention an answer of 0 means that the handler has placed the focus itself,
  // as MessageBox does, so it is left there.
  if (SendMessage(WM_INITDIALOG) && takesFocus) focusNextControl(m_hWnd, false);
}

BOOL CDialog::Create(UINT templateId, CWnd* parent) {
  templateId_ = templateId;
  const DialogTemplate* from = findTemplate();
  if (from) open(*from, parent ? parent : FromHandle(Machine::current().windows.main));
  return from != nullptr;
}

namespace {

// The main window, or the dialog that keeps the user from it.
HWND windowInFront() {
  const HWND main = Machine::current().windows.main;
  const HWND active = GetActiveWindow();
  return IsWindowEnabled(main) || !active ? main : active;
}

}  // namespace

std::intptr_t CDialog::DoModal() {
  const DialogTemplate* from = findTemplate();
  if (!from) return -1;
  const HWND owner = topLevelOf(parent_ ? parent_->m_hWnd : windowInFront());
  ModalOwner whileOpen(owner);
  owner_ = &whileOpen;
  // Both are reset before open, since an OnInitDialog may already call EndDialog; a later reset
  // would lose that end and its result.
  isOver_ = false;
  result_ = -1;
  open(*from, FromHandle(owner));
  const auto isOver = [&] { return isOver_ || !IsWindow(m_hWnd); };
  if (!useDialog(m_hWnd, from->channel, isOver)) {
    SendMessage(WM_COMMAND, IDCANCEL);
    // An override of OnCancel may decline to close, but useDialog has already returned, so the end
    // is forced.
    if (!isOver()) EndDialog(IDCANCEL);
  }
  DestroyWindow();
  owner_ = nullptr;
  return result_;
}

// Only records the end and hides the window; DoModal destroys it later, so a handler can still
// read the controls after this call.
void CDialog::EndDialog(int result) {
  result_ = result;
  isOver_ = true;
  ShowWindow(SW_HIDE);
  if (owner_) owner_->free();
}

void CDialog::stepAside() {
  focusBefore_ = GetFocus();
  ShowWindow(SW_HIDE);
  if (owner_) owner_->free();
  if (CDialog* below = dialogBelow(*this)) below->stepAside();
}

// Starts at the lowest dialog, the reverse of stepAside, so this one is shown and focused last.
// One that has ended stays hidden.
void CDialog::stepBack() {
  if (isOver_) return;
  if (CDialog* below = dialogBelow(*this)) below->stepBack();
  if (owner_) owner_->take();
  ShowWindow(SW_SHOW);
  ::SetFocus(focusBefore_);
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
