#include "text/commands/auto_stack_dialog.h"

#include "access/variables.h"

namespace {
constexpr UINT kTemplate = 40390;
constexpr int kOn = 40391, kRemoveLeading = 40392, kDiagonal = 40393, kHorizontal = 40394;
constexpr wchar_t kVariable[] = L"MTEXTAUTOSTACK";
}  // namespace

BEGIN_MESSAGE_MAP(CAutoStackDlg, CKxUiDialog)
ON_BN_CLICKED(kOn, &CAutoStackDlg::OnSwitch)
END_MESSAGE_MAP()

CAutoStackDlg::CAutoStackDlg(InplaceOptions& options) : CKxUiDialog(kTemplate), options_(options) {}

BOOL CAutoStackDlg::OnInitDialog() {
  CKxUiDialog::OnInitDialog();
  if (const auto isOn = integerVariable(kVariable)) options_.autoStack = *isOn != 0;
  CheckDlgButton(kOn, options_.autoStack);
  CheckDlgButton(kRemoveLeading, options_.removeLeading);
  CheckRadioButton(kDiagonal, kHorizontal, options_.horizontalFraction ? kHorizontal : kDiagonal);
  updateEnabled();
  return TRUE;
}

void CAutoStackDlg::updateEnabled() {
  for (const int id : {kRemoveLeading, kDiagonal, kHorizontal})
    GetDlgItem(id)->EnableWindow(options_.autoStack);
}

// Counts at once, also when the dialog is cancelled then.
void CAutoStackDlg::OnSwitch() {
  options_.autoStack = IsDlgButtonChecked(kOn) == BST_CHECKED;
  setIntegerVariable(kVariable, options_.autoStack);
  updateEnabled();
}

void CAutoStackDlg::OnOK() {
  options_.removeLeading = IsDlgButtonChecked(kRemoveLeading) == BST_CHECKED;
  options_.horizontalFraction = IsDlgButtonChecked(kHorizontal) == BST_CHECKED;
  CKxUiDialog::OnOK();
}
