/*
 * Lets the user switch automatic stacking on or off and choose how stacked fractions look. The
 * switch is a setting outside the dialog, written through InplaceOptions as soon as it is clicked,
 * while the other choices wait in their controls until OnOK copies them to options_. Cancelling
 * puts the switch back to the state that OnInitDialog read.
 */
#include "text/commands/dialogs/auto_stack_dialog.h"

namespace {
constexpr UINT kTemplate = 40390;
constexpr int kOn = 40391, kRemoveLeading = 40392, kDiagonal = 40393, kHorizontal = 40394;
constexpr int kSwitched[] = {kRemoveLeading, kDiagonal, kHorizontal, 40395, 40397, 40398, 40399, 40406};

// A sign for the whole dialog, then fractions as they are typed and as they are stacked.
constexpr struct {
  UINT control;
  int icon;
  int size;
} kPictures[] = {
    {40396, 64415, 32}, {40402, 64435, 24}, {40403, 64436, 28}, {40404, 64437, 24}, {40405, 64438, 28}};
}  // namespace

BEGIN_MESSAGE_MAP(CAutoStackDlg, CKxUiDialog)
ON_BN_CLICKED(kOn, &CAutoStackDlg::OnSwitch)
END_MESSAGE_MAP()

CAutoStackDlg::CAutoStackDlg(InplaceOptions& options) : CKxUiDialog(kTemplate), options_(options) {}

BOOL CAutoStackDlg::OnInitDialog() {
  CKxUiDialog::OnInitDialog();
  wasOn_ = InplaceOptions::autoStack();
  CheckDlgButton(kOn, wasOn_);
  CheckDlgButton(kRemoveLeading, options_.removeLeading);
  CheckRadioButton(kDiagonal, kHorizontal, options_.horizontalFraction ? kHorizontal : kDiagonal);
  // pictures_ has five places, one for each entry here, so a further entry in kPictures needs a
  // larger array as well.
  for (std::size_t i = 0; i < std::size(kPictures); ++i) {
    const auto& [control, icon, size] = kPictures[i];
    pictures_[i].SubclassDlgItem(control, this);
    pictures_[i].setIcon(moduleIcon(icon, size, size));
  }
  updateEnabled();
  return TRUE;
}

void CAutoStackDlg::updateEnabled() {
  // Follows the stored setting and not the check box, so OnSwitch has to store the new state
  // before it calls this.
  for (const int id : kSwitched) GetDlgItem(id)->EnableWindow(InplaceOptions::autoStack());
}

// Counts at once, until the user cancels.
void CAutoStackDlg::OnSwitch() {
  InplaceOptions::setAutoStack(IsDlgButtonChecked(kOn) == BST_CHECKED);
  updateEnabled();
}

void CAutoStackDlg::OnCancel() {
  if (InplaceOptions::autoStack() != wasOn_) InplaceOptions::setAutoStack(wasOn_);
  CKxUiDialog::OnCancel();
}

void CAutoStackDlg::OnOK() {
  options_.removeLeading = IsDlgButtonChecked(kRemoveLeading) == BST_CHECKED;
  options_.horizontalFraction = IsDlgButtonChecked(kHorizontal) == BST_CHECKED;
  CKxUiDialog::OnOK();
}
