/*
 * Turns the bits of one integer variable into check boxes and back: OnInitDialog ticks each box
 * whose bit is set, and OnOK builds the number anew from the ticked ones.
 */
#include "options/pages/check_bits_dialog.h"

#include "access/variables.h"
#include "win/dialog.h"

BEGIN_MESSAGE_MAP(CheckBitsDialog, Explained<CKxUiDialog>)
ON_BN_CLICKED(IDHELP, &CKdUiDialog::DoDialogHelp)
END_MESSAGE_MAP()

CheckBitsDialog::CheckBitsDialog(UINT templateId, const wchar_t* variable, std::span<const Box> boxes,
                                 std::span<const ControlTip> tips)
    : Explained<CKxUiDialog>(templateId), variable_(variable), boxes_(boxes), tips_(tips) {}

BOOL CheckBitsDialog::OnInitDialog() {
  CKxUiDialog::OnInitDialog();
  explainControls(tips_);
  const int value = integerVariable(variable_).value_or(0);
  for (const Box& box : boxes_) CheckDlgButton(box.control, (value & box.bit) != 0);
  return TRUE;
}

void CheckBitsDialog::OnOK() {
  // Starting from zero drops a bit that has no box: with boxes for 1, 2 and 4, a stored 9 comes
  // back as 1.
  int value = 0;
  for (const Box& box : boxes_)
    if (IsDlgButtonChecked(box.control)) value |= box.bit;
  setIntegerVariable(variable_, value);
  CKxUiDialog::OnOK();
}
