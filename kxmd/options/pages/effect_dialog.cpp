/*
 * Edits how selected objects and selection areas look, with previews that follow the controls
 * before the values are stored. The constructor reads the effect, shading and opacity,
 * DoDataExchange passes them to the controls, and OnOK writes them back. The two colours have no
 * members of their own: they live in the colour lists, which OnInitDialog sets. The preview filter
 * is a dialog of its own with its own variable.
 */
#include "options/pages/effect_dialog.h"

#include "access/variables.h"
#include "afx/data_exchange.h"
#include "dialogs/dialog_exchange.h"
#include "options/pages/check_bits_dialog.h"
#include "options/pages/chosen_color.h"
#include "options/typed_number.h"
#include "win/dialog.h"

namespace {

constexpr UINT kTemplate = 42550, kFilterTemplate = 42565;
// The effect buttons must be numbered in a row, as an effect is the distance from the first: 42552
// is effect 1.
constexpr int kFirstEffect = 42551, kLastEffect = 42553, kFilter = 42554, kAreaPreview = 42555,
              kShaded = 42556, kObjectPreview = 42557, kWindowColor = 42558, kCrossingColor = 42559,
              kOpacity = 42560, kOpacitySlider = 42561;

// Which objects aren't shown beforehand.
class CPreviewFilterDlg : public CheckBitsDialog {
 public:
  CPreviewFilterDlg() : CheckBitsDialog(kFilterTemplate, L"PREVIEWFILTER", kBoxes) {}

 private:
  // The bits don't follow the control numbers throughout: 42569 has 32, while 42570 has 8 and
  // 42571 has 16.
  static constexpr Box kBoxes[] = {{42566, 1}, {42567, 2}, {42568, 4}, {42570, 8}, {42571, 16}, {42569, 32}};
};

}  // namespace

BEGIN_MESSAGE_MAP(CEffectSettingDlg, CKxUiDialog)
ON_CONTROL_RANGE(BN_CLICKED, kFirstEffect, kLastEffect, &CEffectSettingDlg::OnEffect)
ON_BN_CLICKED(kShaded, &CEffectSettingDlg::OnAreaChanged)
ON_BN_CLICKED(kFilter, &CEffectSettingDlg::OnFilter)
ON_CBN_SELCHANGE(kWindowColor, &CEffectSettingDlg::OnAreaChanged)
ON_CBN_SELCHANGE(kCrossingColor, &CEffectSettingDlg::OnAreaChanged)
ON_EN_KILLFOCUS(kOpacity, &CEffectSettingDlg::OnOpacityLeft)
ON_WM_HSCROLL()
ON_BN_CLICKED(IDHELP, &CKdUiDialog::DoDialogHelp)
END_MESSAGE_MAP()

CEffectSettingDlg::CEffectSettingDlg()
    : CKxUiDialog(kTemplate),
      effect_(integerVariable(L"PREVIEWEFFECT").value_or(0)),
      isShaded_(integerVariable(L"SELECTIONAREA").value_or(0)),
      opacity_(integerVariable(L"SELECTIONAREAOPACITY").value_or(0)) {
  // A selection area has no layer or block to take a colour from, so the lists go without these
  // two entries.
  for (CKxUiColorComboBox* list : {&windowColor_, &crossingColor_}) {
    list->SetUseByLayer(FALSE);
    list->SetUseByBlock(FALSE);
  }
}

void CEffectSettingDlg::DoDataExchange(CDataExchange* exchange) {
  CKxUiDialog::DoDataExchange(exchange);
  DDX_Control(exchange, kWindowColor, windowColor_);
  DDX_Control(exchange, kCrossingColor, crossingColor_);
  DDX_Control(exchange, kOpacitySlider, opacitySlider_);
  DDX_Control(exchange, kObjectPreview, objectPreview_);
  DDX_Control(exchange, kAreaPreview, areaPreview_);
  DDX_Radio(exchange, kFirstEffect, effect_);
  DDX_Check(exchange, kShaded, isShaded_);
  DDX_Slider(exchange, kOpacitySlider, opacity_);
  // opacity_ is exchanged twice. On saving, the typed text is read last and wins: with the slider
  // at 25 and 40 typed, 40 is stored.
  ddxIntInRange(*exchange, kOpacity, opacity_, 0, 100, false);
}

BOOL CEffectSettingDlg::OnInitDialog() {
  CKxUiDialog::OnInitDialog();
  opacitySlider_.SetRange(0, 100);
  opacitySlider_.SetTicFreq(1);
  // Set after the range, because a slider limits its position to the range it has at that moment.
  opacitySlider_.SetPos(opacity_);
  chooseColor(windowColor_, integerVariable(L"WINDOWAREACOLOR").value_or(150));
  // An unreadable crossing colour leaves the list without a choice, and OnOK then doesn't write
  // it. The window colour falls back to 150 instead.
  chooseColor(crossingColor_, integerVariable(L"CROSSINGAREACOLOR"));
  objectPreview_.setEffect(effect_);
  // Comes last, since it reads the lists, the slider and the check box.
  showArea();
  return TRUE;
}

void CEffectSettingDlg::showArea() {
  CAreaSelectCtrl::Look look;
  // With nothing chosen, the defaults of Look stay: 150 for the window and 100 for the crossing
  // area.
  look.windowColor = chosenColor(windowColor_).value_or(look.windowColor);
  look.crossingColor = chosenColor(crossingColor_).value_or(look.crossingColor);
  look.opacity = opacitySlider_.GetPos();
  look.isShaded = IsDlgButtonChecked(kShaded) != 0;
  areaPreview_.setLook(look);
}

BOOL CEffectSettingDlg::OnEffect() {
  // The call gives a control number, so 42553 becomes effect 2.
  objectPreview_.setEffect(GetCheckedRadioButton(kFirstEffect, kLastEffect) - kFirstEffect);
  return TRUE;
}

BOOL CEffectSettingDlg::OnAreaChanged() {
  showArea();
  return TRUE;
}

void CEffectSettingDlg::OnHScroll(UINT, UINT, CScrollBar*) {
  // Setting the text doesn't call OnOpacityLeft, which waits for the focus to leave, so slider and
  // text don't chase each other.
  SetDlgItemText(kOpacity, std::to_wstring(opacitySlider_.GetPos()).c_str());
  showArea();
}

BOOL CEffectSettingDlg::OnOpacityLeft() {
  const auto typed = typedNumber(*GetDlgItem(kOpacity));
  if (!typed || *typed < 0 || *typed > 100) return TRUE;  // OK names the range
  opacitySlider_.SetPos(*typed);
  showArea();
  return TRUE;
}

BOOL CEffectSettingDlg::OnFilter() {
  // Stores its bits on its own OK, so cancelling this dialog afterwards doesn't undo them.
  CPreviewFilterDlg().DoModal();
  return TRUE;
}

void CEffectSettingDlg::OnOK() {
  // A typed opacity outside 0 to 100 stops here, before anything is written, and the dialog stays
  // open.
  if (!UpdateData(TRUE)) return;
  // -1 means that no button is selected, as after a stored effect that has none.
  if (effect_ >= 0) setIntegerVariable(L"PREVIEWEFFECT", effect_);
  setIntegerVariable(L"SELECTIONAREA", isShaded_);
  if (const auto color = chosenColor(windowColor_)) setIntegerVariable(L"WINDOWAREACOLOR", *color);
  if (const auto color = chosenColor(crossingColor_)) setIntegerVariable(L"CROSSINGAREACOLOR", *color);
  setIntegerVariable(L"SELECTIONAREAOPACITY", opacity_);
  CKxUiDialog::OnOK();
}
