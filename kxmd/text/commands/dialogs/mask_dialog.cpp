/*
 * Edits the background of a text in the caller's TextEditorWipeout, and can keep such a value in
 * the registry for the current profile. The controls are copied into mask_ in OnOK and nowhere
 * else, so a cancelled dialog leaves the mask as it was. The static loadSettings and saveSettings
 * stand apart from this: the dialog itself calls neither.
 */
#include "text/commands/dialogs/mask_dialog.h"

#include <cwchar>

#include "access/variables.h"
#include "kstx/registry_access.h"
#include "kxcore/profile_names.h"

namespace {

constexpr UINT kTemplate = 40340;
constexpr int kFactor = 40341, kOn = 40342, kColor = 40343, kDrawingBackground = 40344;
constexpr double kLeast = 1, kMost = 5, kUsual = 1.5;
constexpr wchar_t kOnValue[] = L"TextMask_Enable", kBackgroundValue[] = L"TextMask_UseBackgroundColor",
                  kFactorValue[] = L"TextMask_BackgroundScale", kColorValue[] = L"TextMask_BackgroundColor";

KxString settingsKey() {
  return KxString().format(L"%s\\%s\\%s\\MTEXT", kxutProfileFileName(), kxutProfileRootName(),
                           kxutCurrentProfileName());
}

bool isUsable(double factor) { return factor >= kLeast && factor <= kMost; }

KxString factorText(double factor) {
  return KxString().format(L"%.*f", integerVariable(L"LUPREC").value_or(4), factor);
}

}  // namespace

TextEditorWipeout CWipeoutDlg::loadSettings() {
  const CKdUiRegistryAccess key(HKEY_CURRENT_USER, settingsKey());
  DWORD isOn = 0, usesBackground = 0;
  KxString factor, color;
  key.GetDWord(kOnValue, isOn);
  key.GetDWord(kBackgroundValue, usesBackground);
  key.GetString(kFactorValue, factor);
  key.GetString(kColorValue, color);
  // A stored factor that doesn't begin with a number is read as 0. The constructor takes 1.5
  // instead of a factor outside 1 to 5, so such a value does no harm to the field.
  TextEditorWipeout mask{isOn == 1, {}, usesBackground == 1, std::wcstod(factor, nullptr)};
  const long index = std::wcstol(color, nullptr, 10);
  // Indexes from 1 to 255 are kept. Text without a number gives 0, and both 0 and 300 end up as 1.
  mask.fillColor.setColorIndex(static_cast<std::uint16_t>(index >= 1 && index <= 255 ? index : 1));
  return mask;
}

void CWipeoutDlg::saveSettings(const TextEditorWipeout& mask) {
  const CKdUiRegistryWriteAccess key(HKEY_CURRENT_USER, settingsKey());
  key.SetDWord(kOnValue, mask.useBackground);
  key.SetDWord(kBackgroundValue, mask.useDrawingBackground);
  key.SetString(kFactorValue, KxString().format(L"%f", mask.scaleFactor));
  // With the drawing background on, 1 is stored in place of the colour, so the index chosen before
  // doesn't come back with loadSettings.
  const int index = mask.useDrawingBackground ? 1 : mask.fillColor.colorIndex();
  key.SetString(kColorValue, KxString().format(L"%d", index));
}

BEGIN_MESSAGE_MAP(CWipeoutDlg, CKxUiDialog)
ON_BN_CLICKED(kOn, &CWipeoutDlg::OnSwitched)
ON_BN_CLICKED(kDrawingBackground, &CWipeoutDlg::OnSwitched)
ON_EN_KILLFOCUS(kFactor, &CWipeoutDlg::OnFactorLeft)
END_MESSAGE_MAP()

CWipeoutDlg::CWipeoutDlg(TextEditorWipeout& mask)
    : CKxUiDialog(kTemplate),
      mask_(mask),
      factor_{.id = kFactor,
              .value = isUsable(mask.scaleFactor) ? mask.scaleFactor : kUsual,
              .least = kLeast,
              .most = kMost,
              .write = factorText} {}

BOOL CWipeoutDlg::OnInitDialog() {
  CKxUiDialog::OnInitDialog();
  factor_.show(*this);
  CheckDlgButton(kOn, mask_.useBackground);
  CheckDlgButton(kDrawingBackground, mask_.useDrawingBackground);
  colors_.SetUseByLayer(FALSE);
  colors_.SetUseByBlock(FALSE);
  colors_.SubclassDlgItem(kColor, this);
  // A colour by index is shown in either state, a true colour only while the mask is on. Otherwise
  // the first item is selected.
  const bool hasColor = mask_.fillColor.isByACI() || (mask_.useBackground && mask_.fillColor.isByColor());
  colors_.SetCurSel(hasColor ? colors_.AddColorToMRU(mask_.fillColor) : 0);
  OnSwitched();
  return TRUE;
}

void CWipeoutDlg::OnSwitched() {
  // The colour box depends on both switches: it is enabled only with the mask on and the drawing
  // background off.
  GetDlgItem(kFactor)->EnableWindow(isOn(kOn));
  GetDlgItem(kDrawingBackground)->EnableWindow(isOn(kOn));
  colors_.EnableWindow(isOn(kOn) && !isOn(kDrawingBackground));
}

bool CWipeoutDlg::checkFactor() {
  return factor_.check(*this, numberBetweenMessage(factorText(kLeast), factorText(kMost)));
}

void CWipeoutDlg::OnFactorLeft() {
  if (isFieldLeftForAnother(*this)) checkFactor();
}

void CWipeoutDlg::OnOK() {
  // The field of the factor is disabled while the mask is off, so a wrong number in it must not
  // keep the dialog open.
  if (isOn(kOn) && !checkFactor()) return;
  mask_.useBackground = isOn(kOn);
  // With the mask switched off, the factor, the colour and the drawing background keep their
  // earlier values.
  if (mask_.useBackground) {
    mask_.useDrawingBackground = isOn(kDrawingBackground);
    mask_.scaleFactor = factor_.value;
    colors_.GetCurrentItemColor(mask_.fillColor);
  }
  CKxUiDialog::OnOK();
}
