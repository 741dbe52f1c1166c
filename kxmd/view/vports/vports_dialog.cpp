#include "view/vports/vports_dialog.h"

#include "access/local_message.h"
#include "afx/data_exchange.h"
#include "dialogs/dialog_help.h"

namespace {
constexpr UINT kTemplate = 40430, kNewTemplate = 40450, kNamedTemplate = 40480;
constexpr int kTabs = 40431, kOk = 40432, kCancel = 40433, kHelp = 40434;
}  // namespace

BEGIN_MESSAGE_MAP(CVrVportsDialog, CKxUiTabMainDialog)
ON_BN_CLICKED(kOk, &CVrVportsDialog::onVportsOk)
ON_BN_CLICKED(kCancel, &CVrVportsDialog::OnCancel)
ON_BN_CLICKED(kHelp, &CVrVportsDialog::DoDialogHelp)
ON_MESSAGE(WM_HELP, &CVrVportsDialog::OnHelpInfo)
END_MESSAGE_MAP()

CVrVportsDialog::CVrVportsDialog(int firstTab) : CKxUiTabMainDialog(kTemplate), activeTab(firstTab) {}

void CVrVportsDialog::DoDataExchange(CDataExchange* exchange) {
  CKxUiTabMainDialog::DoDataExchange(exchange);
  DDX_Control(exchange, kTabs, tabs_);
}

BOOL CVrVportsDialog::OnInitDialog() {
  CKxUiTabMainDialog::OnInitDialog();
  SetKstxTabPointer(&tabs_);
  AddTab(0, messageText(30001, L"新建视口"), kNewTemplate, &newPage);
  AddTab(1, messageText(30002, L"命名视口"), kNamedTemplate, &namedPage);
  tabs_.SetActiveTab(activeTab);
  return TRUE;
}

void CVrVportsDialog::onVportsOk() {
  activeTab = tabs_.GetActiveTab();
  if (!newPage.validateNewConfigurationName()) return;
  newName = newPage.storeSettings();
  CKxUiTabMainDialog::OnOK();
}

LRESULT CVrVportsDialog::OnHelpInfo(WPARAM, LPARAM help) {
  return onDialogHelpInfo(reinterpret_cast<const HELPINFO*>(help));
}
