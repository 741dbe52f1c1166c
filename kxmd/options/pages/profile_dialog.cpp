/*
 * Asks for a profile's name and description and, for an import, one option. The name is checked
 * when the user moves on to the description and again in OnOK, which closes the dialog only with
 * valid input. The option lives in a global, so it outlasts the dialog.
 */
#include "options/pages/profile_dialog.h"

#include "access/local_message.h"
#include "afx/data_exchange.h"
#include "dialogs/control_text.h"
#include "kstx/message_box.h"
#include "kxcore/profile_manager.h"
#include "win/dialog.h"

int profileImportOption = 1;

namespace {

constexpr UINT kTemplate = 42400;
constexpr int kName = 42402, kDescription = 42404, kImportOption = 42405;

constexpr ControlTip kTips[] = {{kName, 30401, L"为选定的配置指定新的配置名称。"},
                                {kDescription, 30402, L"为选定的配置指定新的或经过更新的说明。"}};

}  // namespace

BEGIN_MESSAGE_MAP(CProfileInfoDialog, Explained<CKxUiDialog>)
ON_EN_KILLFOCUS(kName, &CProfileInfoDialog::OnNameLeft)
ON_EN_SETFOCUS(kDescription, &CProfileInfoDialog::OnDescriptionEntered)
ON_BN_CLICKED(IDHELP, &CKdUiDialog::DoDialogHelp)
END_MESSAGE_MAP()

CProfileInfoDialog::CProfileInfoDialog(const KxString& title, const KxString& name,
                                       const KxString& description, bool showsImportOption)
    : Explained<CKxUiDialog>(kTemplate),
      title_(title),
      name_(name.view()),
      description_(description.view()),
      showsImportOption_(showsImportOption) {}

void CProfileInfoDialog::DoDataExchange(CDataExchange* exchange) {
  CKxUiDialog::DoDataExchange(exchange);
  DDX_Text(exchange, kName, name_);
  // MFC wants each length check right after the exchange of its own field, so that a failure
  // returns the focus there.
  DDV_MaxChars(exchange, name_, 64);
  DDX_Text(exchange, kDescription, description_);
  DDV_MaxChars(exchange, description_, 256);
  DDX_Check(exchange, kImportOption, profileImportOption);
}

BOOL CProfileInfoDialog::OnInitDialog() {
  CKxUiDialog::OnInitDialog();
  SetWindowText(title_);
  // Hidden, the box still takes part in the exchange and hands the option back unchanged.
  if (!showsImportOption_) GetDlgItem(kImportOption)->ShowWindow(SW_HIDE);
  explainControls(kTips);
  return TRUE;
}

BOOL CProfileInfoDialog::OnNameLeft() {
  nameLeft_ = true;
  return TRUE;
}

// Once until the name is left again.
BOOL CProfileInfoDialog::OnDescriptionEntered() {
  // The message box takes the focus from the name and so sets nameLeft_ again; the flag can be
  // cleared only after validateName returns.
  if (nameLeft_ && !validateName()) nameLeft_ = false;
  return TRUE;
}

bool CProfileInfoDialog::validateName() {
  const KxString name = controlText(*this, kName);
  if (!name.isEmpty() && name.view().find_first_of(L"\\/?\":*|") == std::wstring_view::npos) return true;
  // Focus moves before the message, so closing the box leads back to the name.
  GetDlgItem(kName)->SetFocus();
  const KxString why = name.isEmpty() ? messageText(30403, L"请输入配置名称。")
                                      : KxString().format(messageText(30404, L"配置名称错误: %s"), name);
  KxUiMessageBox(why, nullptr, MB_ICONEXCLAMATION);
  return false;
}

void CProfileInfoDialog::OnOK() {
  if (!validateName() || !UpdateData(TRUE)) return;
  kxapSaveCurrentSettings();
  CKxUiDialog::OnOK();
}
