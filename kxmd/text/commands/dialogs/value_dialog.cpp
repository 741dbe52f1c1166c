/*
 * Asks for one length in a modal dialog and checks it against its limits, both on leaving the
 * field and on OK. The LengthField holds the number, shows it and checks it, and OnOK closes the
 * dialog only after a check that succeeds.
 */
#include "text/commands/dialogs/value_dialog.h"

#include "access/local_message.h"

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
  // FALSE keeps the focus that was just set; with TRUE the dialog would move it to its first
  // control.
  return FALSE;
}

bool CMtextSetDlg::check() {
  // A range such as 0 to -1 means no upper limit, so the message then names no range.
  const bool hasMost = field_.most >= field_.least;
  return field_.check(*this, hasMost
                                 ? numberBetweenMessage(shownLength(field_.least), shownLength(field_.most))
                                 : messageText(32996, L"请提供正值或零。"));
}

void CMtextSetDlg::OnOK() {
  if (check()) CKxUiDialog::OnOK();
}

void CMtextSetDlg::OnValueLeft() {
  if (isFieldLeftForAnother(*this)) check();
}
