/*
 * Turns the boxes of a dialog into one string of format tokens, and such a string back into boxes.
 * OnInitDialog spreads the start format over the boxes; from then on each change runs
 * buildAdditionalFormat, whose string updatePreview appends to the page's format, and OK stores
 * the same string in result. The page's own format is only read, for the preview and to decide
 * which zero boxes are enabled. A box that is disabled adds nothing to the string, so enabling
 * comes before the final preview of the setup.
 */
#include "fields/pages/additional_format_window.h"

#include <cmath>
#include <span>

#include "access/fuzzy_equal.h"
#include "access/local_message.h"
#include "access/variables.h"
#include "dialogs/control_text.h"
#include "fields/pages/format_tokens.h"
#include "kstx/message_box.h"
#include "kxbase/status.h"
#include "kxcore/help.h"
#include "kxcore/units.h"

namespace {

constexpr UINT kTemplate = 40170;
constexpr int kValue = 40171, kPreview = 40172, kFactor = 40173, kPrefix = 40174, kSuffix = 40175,
              kDecimals = 40176, kThousands = 40177, kThousandsLabel = 40192, kFirstZeros = 40178,
              kOk = 40182, kCancel = 40183, kHelp = 40184;
constexpr int kZeroBoxes = 4;  // a bit of %zs each

constexpr _dlgControlTag kSizing[] = {
    {40185, 16, 100},     {40186, 16, 100},   {40187, 16, 100},    {40188, 16, 100},  {40189, 16, 100},
    {40190, 16, 100},     {kFactor, 16, 100}, {kPreview, 16, 100}, {kPrefix, 16, 50}, {40191, 1, 50},
    {kSuffix, 1, 50},     {kSuffix, 16, 50},  {kDecimals, 16, 50}, {40192, 1, 50},    {kThousands, 1, 50},
    {kThousands, 16, 50}, {40178, 1, 50},     {40179, 1, 50},      {kOk, 1, 100},     {kCancel, 1, 100},
    {kHelp, 1, 100},
};

struct Separator {
  std::uint32_t message;
  const wchar_t* text;
  int code;  // the character's; 0 for what needs no token
};

// Positions in kDecimalSigns and at the same time entries of the combo box, so table and names
// must keep the same order. The space has no name because it clashes with no thousands sign.
enum { kPointSign, kCommaSign };  // among the decimal signs
constexpr Separator kDecimalSigns[] = {
    {31765, L"“.” (句点)", 0}, {31766, L"“,” (逗点)", L','}, {31767, L"“ ” (空格)", L' '}};

// Counts from 1 because entry 0 of kThousandsSigns stands for no sign.
enum { kCommaBetween = 1, kPointBetween };  // thousands
constexpr Separator kThousandsSigns[] = {{31761, L"(无)", 0},
                                         {31762, L"“,” (逗点)", L','},
                                         {31763, L"“.” (句点)", L'.'},
                                         {31764, L"“'” (单引号)", L'\''}};

// Expects an empty box that keeps the order of the table, since tokenOf uses the selected entry as
// an index into the same table. The first sign is selected as soon as it is added and a later one
// replaces it on a match, so a missing or unknown code leaves the first. A code of 44 selects the
// comma.
void fill(CComboBox& box, std::span<const Separator> signs, std::optional<int> code) {
  for (const Separator& sign : signs) {
    const int entry = box.AddString(messageText(sign.message, sign.text));
    if (entry == 0 || sign.code == code) box.SetCurSel(entry);
  }
}

KxString tokenOf(const wchar_t* token, const CComboBox& box, std::span<const Separator> signs) {
  // A disabled box counts as its first entry and a box without a selection as code 0; both give no
  // token, as the first sign in either table has code 0.
  const int selected = box.IsWindowEnabled() ? box.GetCurSel() : 0;
  const int code = selected < 0 ? 0 : signs[static_cast<std::size_t>(selected)].code;
  // The token goes in as an argument, so its percent sign isn't read as a placeholder: %th with
  // the code 44 becomes %th44.
  return code == 0 ? KxString() : KxString().format(L"%s%d", token, code);
}

constexpr double kSameFactor = 1e-10;

// A factor of 1 changes nothing and gets no token. 0.5 becomes %ct8[0.5], while 100000, being at
// the limit, is written with an exponent as %ct8[1.0000000000000000e+05].
KxString factorToken(double factor) {
  constexpr double kLarge = 100000, kSmall = 1e-5;
  if (fuzzyEqual(factor, 1, kSameFactor)) return {};
  return KxString().format(factor >= kLarge || factor <= kSmall ? L"%%ct8[%.16e]" : L"%%ct8[%.16g]", factor);
}

}  // namespace

// The boxes for zeros share one range here and are reached as kFirstZeros + i elsewhere, so their
// numbers must stay consecutive.
BEGIN_MESSAGE_MAP(CVrFdUiFieldSysFrmOtherWnd, CKxUiDialog)
ON_EN_CHANGE(kFactor, &CVrFdUiFieldSysFrmOtherWnd::updatePreview)
ON_EN_CHANGE(kPrefix, &CVrFdUiFieldSysFrmOtherWnd::updatePreview)
ON_EN_CHANGE(kSuffix, &CVrFdUiFieldSysFrmOtherWnd::updatePreview)
ON_CBN_SELCHANGE(kDecimals, &CVrFdUiFieldSysFrmOtherWnd::OnDecimalSeparator)
ON_CBN_SELCHANGE(kThousands, &CVrFdUiFieldSysFrmOtherWnd::OnThousandsSeparator)
ON_CONTROL_RANGE(BN_CLICKED, kFirstZeros, kFirstZeros + kZeroBoxes - 1,
                 &CVrFdUiFieldSysFrmOtherWnd::updatePreview)
ON_BN_CLICKED(kOk, &CVrFdUiFieldSysFrmOtherWnd::OnOK)
ON_BN_CLICKED(kCancel, &CVrFdUiFieldSysFrmOtherWnd::OnCancel)
ON_BN_CLICKED(kHelp, &CVrFdUiFieldSysFrmOtherWnd::OnHelp)
ON_MESSAGE(WM_HELP, &CVrFdUiFieldSysFrmOtherWnd::OnHelpInfo)
END_MESSAGE_MAP()

CVrFdUiFieldSysFrmOtherWnd::CVrFdUiFieldSysFrmOtherWnd(CVrFdUiFieldFrmBaseWnd& page, ValueType valueType,
                                                       const KxString& pageFormat,
                                                       const KxString& startFormat)
    : CKxUiDialog(kTemplate, &page),
      page_(page),
      valueType_(valueType),
      pageFormat_(pageFormat),
      startFormat_(startFormat) {}

// Both combo boxes must be attached before showStartFormat: writing into the edit boxes sends
// EN_CHANGE, which already runs updatePreview and reads them. Those early previews see boxes that
// are only partly filled; the call after the value is set gives the one that stays.
BOOL CVrFdUiFieldSysFrmOtherWnd::OnInitDialog() {
  CKxUiDialog::OnInitDialog();
  decimals_.SubclassDlgItem(kDecimals, this);
  thousands_.SubclassDlgItem(kThousands, this);
  const BOOL isReal = valueType_ == kReal;
  // Points and angles get neither a factor nor thousands signs. The disabled boxes then count as a
  // factor of 1 and as no sign.
  for (const int id : {kFactor, kThousands, kThousandsLabel}) GetDlgItem(id)->EnableWindow(isReal);
  fill(decimals_, kDecimalSigns, codeOf(startFormat_, L"%ds"));
  fill(thousands_, kThousandsSigns, codeOf(startFormat_, L"%th"));
  enableZeros();
  showStartFormat();
  SetDlgItemText(kValue, page_.valueText());
  updatePreview();
  SetControlProperty(kSizing, static_cast<int>(std::size(kSizing)));
  return TRUE;
}

void CVrFdUiFieldSysFrmOtherWnd::showStartFormat() {
  // Square feet are one fixed format, so the suffix is supplied here instead of being taken from
  // affixesOf. buildAdditionalFormat recognises the same suffix and factor and turns them back
  // into kSquareFeet.
  const bool isSquareFeet = startFormat_.find(L"%qf1 SQ. FT.") >= 0;
  const ValueAffixes affixes = isSquareFeet ? ValueAffixes{{}, L" SQ. FT."} : affixesOf(startFormat_);
  SetDlgItemText(kFactor, KxString().format(L"%.16g", conversionFactorOf(startFormat_)));
  SetDlgItemText(kPrefix, affixes.prefix);
  SetDlgItemText(kSuffix, affixes.suffix);
  const int zeros = codeOf(startFormat_, L"%zs").value_or(0);
  // Box i shows bit i: %zs5 is 1 + 4 and checks the first and the third box.
  for (int i = 0; i < kZeroBoxes; ++i) CheckDlgButton(kFirstZeros + i, zeros >> i & 1);
}

// The first two boxes are about feet and inches, the others about decimals, as square feet are.
void CVrFdUiFieldSysFrmOtherWnd::enableZeros() {
  enum { kEngineering = 3, kArchitectural = 4, kCurrent = 6 };
  int units = codeOf(pageFormat_, L"%lu").value_or(0);
  // The page may leave the units to the drawing; LUNITS then tells which they are. This has to
  // happen before the comparisons below, which know only real units.
  if (units == kCurrent) units = integerVariable(L"LUNITS").value_or(0);
  constexpr int kArea = 1;
  // An area overrides whatever units were found, so that the boxes about decimals are the ones
  // enabled.
  if (codeOf(pageFormat_, L"%qf") == kArea) units = 0;
  for (int i = 0; i < kZeroBoxes; ++i) {
    const bool isAboutFeet = i < 2;
    // Units 3 enable all four boxes. With 4 the first two are enabled, as both sides of the
    // comparison are true for them; with 2 both sides are false for the last two, which enables
    // those instead.
    GetDlgItem(kFirstZeros + i)
        ->EnableWindow(units == kEngineering || (units == kArchitectural) == isAboutFeet);
  }
}

// A disabled or empty box means 1. Otherwise the text is tried in units 1 to 5 and the first
// reading that succeeds and isn't practically zero wins. No value comes back when none does, so a
// typed 0 is refused just like text that is no number.
std::optional<double> CVrFdUiFieldSysFrmOtherWnd::factor() const {
  constexpr double kSmallest = 1e-100;
  constexpr int kUnits = 5;
  const KxString typed = controlText(*this, kFactor);
  if (!GetDlgItem(kFactor)->IsWindowEnabled() || typed.isEmpty()) return 1;
  for (int units = 1; units <= kUnits; ++units) {
    double value = 0;
    if (kxdbDisToF(typed, units, &value) == RTNORM && std::abs(value) > kSmallest) return value;
  }
  return std::nullopt;
}

// A check mark in a disabled box stays visible but isn't counted. The first and the fourth box
// together give 1 + 8, hence %zs9.
int CVrFdUiFieldSysFrmOtherWnd::zeros() const {
  int bits = 0;
  for (int i = 0; i < kZeroBoxes; ++i)
    if (GetDlgItem(kFirstZeros + i)->IsWindowEnabled() && IsDlgButtonChecked(kFirstZeros + i)) bits |= 1 << i;
  return bits;
}

// On failure format is left untouched, which OnOK relies on when it passes result directly.
bool CVrFdUiFieldSysFrmOtherWnd::buildAdditionalFormat(KxString& format) const {
  const std::optional<double> factor = this->factor();
  if (!factor) return false;
  const ValueAffixes affixes{controlText(*this, kPrefix), controlText(*this, kSuffix)};
  const KxString separators = tokenOf(L"%ds", decimals_, kDecimalSigns);
  const KxString thousands = tokenOf(L"%th", thousands_, kThousandsSigns);
  const KxString zeros = this->zeros() ? KxString().format(L"%%zs%d", this->zeros()) : KxString();

  constexpr double kSquareFootOfInches = 1.0 / 144;
  // kSquareFeet stands for the whole string, so it may be used only if no prefix, separator or
  // zeros would get lost.
  const bool isPlain = (affixes.prefix + separators.view() + thousands.view() + zeros.view()).isEmpty();
  // The factor has been through text with 16 digits, so 1/144 is compared with a tolerance. The
  // suffix matches in upper or lower case.
  if (isPlain && affixes.suffix.compareNoCase(L" SQ. FT.") == 0 &&
      fuzzyEqual(*factor, kSquareFootOfInches, kSameFactor))
    format = kSquareFeet;
  else
    format = affixesToken(affixes) + separators.view() + zeros.view() + factorToken(*factor).view() +
             thousands.view();
  return true;
}

// While the factor can't be read, for example halfway through typing, the last good preview stays.
void CVrFdUiFieldSysFrmOtherWnd::updatePreview() {
  KxString additional;
  if (buildAdditionalFormat(additional))
    SetDlgItemText(kPreview, page_.formattedPreview(pageFormat_ + additional.view()));
}

// The two separators never are the same sign.
void CVrFdUiFieldSysFrmOtherWnd::OnDecimalSeparator() {
  // The sign just chosen stays and the other gives way: choosing a decimal comma while thousands
  // have commas turns those into points. SetCurSel sends no CBN_SELCHANGE, so the two handlers
  // don't set each other off and each must update the preview itself.
  const int decimal = decimals_.GetCurSel(), thousands = thousands_.GetCurSel();
  if (decimal == kPointSign && thousands == kPointBetween) thousands_.SetCurSel(kCommaBetween);
  if (decimal == kCommaSign && thousands == kCommaBetween) thousands_.SetCurSel(kPointBetween);
  updatePreview();
}

void CVrFdUiFieldSysFrmOtherWnd::OnThousandsSeparator() {
  // The same exchange the other way round: a point for thousands turns a decimal point into a
  // comma. A decimal space is never changed.
  const int decimal = decimals_.GetCurSel(), thousands = thousands_.GetCurSel();
  if (thousands == kCommaBetween && decimal == kCommaSign) decimals_.SetCurSel(kPointSign);
  if (thousands == kPointBetween && decimal == kPointSign) decimals_.SetCurSel(kCommaSign);
  updatePreview();
}

// Without a valid factor the window stays open, with the whole text of the factor selected so that
// typing replaces it.
void CVrFdUiFieldSysFrmOtherWnd::OnOK() {
  if (buildAdditionalFormat(result)) return CKxUiDialog::OnOK();
  KxUiMessageBox(messageText(31768, L"Transform coefficient is invalid."), nullptr, 0);
  CWnd* factor = GetDlgItem(kFactor);
  factor->SendMessage(EM_SETSEL, 0, -1);
  factor->SetFocus();
}

void CVrFdUiFieldSysFrmOtherWnd::OnHelp() { kxedFunHelp(nullptr); }

LRESULT CVrFdUiFieldSysFrmOtherWnd::OnHelpInfo(WPARAM, LPARAM) {
  OnHelp();
  return TRUE;
}
