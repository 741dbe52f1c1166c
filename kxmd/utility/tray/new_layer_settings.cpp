/*
 * Edits LAYEREVALCTL, LAYEREVAL and LAYERNOTIFY, read when the dialog opens and written on OK.
 * LAYERNOTIFY holds two things: its absolute value is the sum of the chosen occasions, and its
 * sign says whether the user is told.
 */
#include "utility/tray/new_layer_settings.h"

#include <cstdlib>

#include "access/variables.h"

namespace {

constexpr UINT kTemplate = 42735;
constexpr int kEvaluates = 42736, kLooks = 42737, kFromOthers = 42739, kAll = 42740, kNotifies = 42741;

// The occasions, as LAYERNOTIFY counts them.
constexpr struct {
  int control;
  int bit;
} kOccasions[] = {{42747, 1}, {42742, 2}, {42744, 4}, {42746, 8}, {42743, 16}, {42745, 32}};

}  // namespace

BEGIN_MESSAGE_MAP(CNewLayerNotifySettings, CKxUiDialog)
ON_BN_CLICKED(kEvaluates, &CNewLayerNotifySettings::enableControls)
ON_BN_CLICKED(kLooks, &CNewLayerNotifySettings::enableControls)
ON_BN_CLICKED(kNotifies, &CNewLayerNotifySettings::enableControls)
ON_BN_CLICKED(IDHELP, &CKdUiDialog::DoDialogHelp)
END_MESSAGE_MAP()

CNewLayerNotifySettings::CNewLayerNotifySettings() : CKxUiDialog(kTemplate) {}

BOOL CNewLayerNotifySettings::OnInitDialog() {
  CKxUiDialog::OnInitDialog();
  const int looks = integerVariable(L"LAYEREVAL").value_or(0);
  const int notifies = integerVariable(L"LAYERNOTIFY").value_or(0);
  CheckDlgButton(kEvaluates, integerVariable(L"LAYEREVALCTL").value_or(0) != 0);
  CheckDlgButton(kLooks, looks != 0);
  // A value of 0 also selects kFromOthers, so the pair is never without a choice.
  CheckRadioButton(kFromOthers, kAll, looks == 2 ? kAll : kFromOthers);
  CheckDlgButton(kNotifies, notifies > 0);
  // With -5 the boxes for 1 and 4 are checked, though kNotifies is not.
  for (const auto& [control, bit] : kOccasions) CheckDlgButton(control, (std::abs(notifies) & bit) != 0);
  enableControls();
  return TRUE;
}

// Each level needs the one above it.
void CNewLayerNotifySettings::enableControls() {
  const auto isOn = [&](int id) { return GetDlgItem(id)->IsWindowEnabled() && IsDlgButtonChecked(id) == 1; };
  // The order matters: isOn also asks whether the control is enabled, which the line before has
  // just settled. With kEvaluates off, everything below goes grey even where it is checked.
  GetDlgItem(kLooks)->EnableWindow(isOn(kEvaluates));
  for (const int id : {kFromOthers, kAll, kNotifies}) GetDlgItem(id)->EnableWindow(isOn(kLooks));
  for (const auto& [control, bit] : kOccasions) GetDlgItem(control)->EnableWindow(isOn(kNotifies));
}

// The occasions stay chosen while nobody is to be told.
void CNewLayerNotifySettings::OnOK() {
  const auto isChecked = [&](int id) { return IsDlgButtonChecked(id) == 1; };
  int occasions = 0;
  for (const auto& [control, bit] : kOccasions)
    if (isChecked(control)) occasions += bit;
  setIntegerVariable(L"LAYEREVALCTL", isChecked(kEvaluates));
  // 0 doesn't record which radio button was chosen, so kAll is lost when kLooks is off.
  setIntegerVariable(L"LAYEREVAL", !isChecked(kLooks) ? 0 : isChecked(kAll) ? 2 : 1);
  // Occasions 1 and 4 give 5, or -5 with kNotifies off. Without occasions the result is 0 either
  // way, and kNotifies opens unchecked next time.
  setIntegerVariable(L"LAYERNOTIFY", isChecked(kNotifies) ? occasions : -occasions);
  CKxUiDialog::OnOK();
}
