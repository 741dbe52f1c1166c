/*
 * Asks for one number and closes with OK only when field_ accepts it. Pressing OK and leaving the
 * field both go through check(), which reads the field and shows a message when the value is
 * refused.
 */
#include "text/commands/value_dialog.h"

#include "access/local_message.h"
#include "text/model/contents_text.h"

namespace {
constexpr UINT kTemplate = 40370;
constexpr int kValue = 40371, kLabel = 40372;
}  // namespace

BEGIN_MESSAGE_MAP(CMtextSetDlg, CKxUiDialog)
ON_EN_KILLFOCUS(kValue, &CMtextSetDlg::OnValueLeft)
END_MESSAGE_MAP()

CMtextSetDlg::CMtextSetDlg(const KxString& title, const KxString& label, double value, double least,
                           double most)
    : CKxUiDialog(kTemplate),
      title_(title),
      label_(label + L":"),
      field_{.id = kValue, .value = value, .least = least, .most = most} {}

BOOL CMtextSetDlg::OnInitDialog() {
  CKxUiDialog::OnInitDialog();
  SetWindowText(title_);
  SetDlgItemText(kLabel, label_);
  field_.show(*this);
  GetDlgItem(kValue)->SendMessage(EM_SETSEL, 0, -1);
  GetDlgItem(kValue)->SetFocus();
  // FALSE tells Windows that the focus is already set; TRUE would let it choose the control
  // itself.
  return FALSE;
}

bool CMtextSetDlg::check() {
  if (isChecking_) return false;
  isChecking_ = true;  // the message takes the focus from the field as well
  const bool isValid = field_.take(*this);
  if (!isValid) {
    KxString message = messageText(32996, L"请提供正值或零。");
    // Limits of 1 and 10 are both named in the message. With 0 and -1 there is no range to name,
    // so the first message stays.
    if (field_.most >= field_.least) {
      message = messageText(61715, L"请输入 %1 到 %2 之间的数。");
      replaceFirst(message, L"%1", shownLength(field_.least));
      replaceFirst(message, L"%2", shownLength(field_.most));
    }
    field_.refuse(*this, message);
  }
  isChecking_ = false;
  return isValid;
}

void CMtextSetDlg::OnOK() {
  if (check()) CKxUiDialog::OnOK();
}

// Whoever cancels may leave anything there.
void CMtextSetDlg::OnValueLeft() {
  // The focus is null here when it went to another program, so the value is checked only on a move
  // within the dialog.
  const HWND next = GetFocus();
  if (IsChild(m_hWnd, next) && ::GetDlgCtrlID(next) != IDCANCEL && check()) field_.show(*this);
}
