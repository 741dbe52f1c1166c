/*
 * Turns the choices on the number pages into format tokens and reads such tokens back into the
 * controls. UnitFormatPage does the common work for units and precisions, steered by the Kind that
 * each derived page passes to it; the area and point pages override its virtual methods for square
 * feet, separators and components. During initialisation the saved settings fill the controls
 * first, and the format of an existing field then replaces them. The unit has to be selected
 * before the precisions are listed, because each unit has its own.
 */
#include "fields/pages/number_format_pages.h"

#include "access/local_message.h"
#include "fields/field_settings.h"
#include "fields/pages/format_tokens.h"

namespace {

constexpr int kPrecisionLabel = 40153, kSeparatorLabel = 40154, kUnits = 40156, kPrecision = 40157,
              kSeparator = 40158, kX = 40159, kY = 40160, kZ = 40161, kAdditional = 40162;

// The order gives the bits: X is 1, Y is 2 and Z is 4. Both components and parseFormat walk the
// rows in this order.
constexpr struct {
  int id;
  const wchar_t* setting;
} kComponents[] = {{kX, L"CheckX"}, {kY, L"CheckY"}, {kZ, L"CheckZ"}};  // a bit of %pt each
// With all three shown, pageFormat writes no %pt, and parseFormat reads a missing %pt as this
// value.
constexpr int kAllComponents = 7;

// The first separator is the default and has an empty token, so a format without %ls stands for
// it. The numbers in the others are the character codes of the semicolon and the slash.
constexpr struct {
  std::uint32_t message;
  const wchar_t* text;
  const wchar_t* token;
} kSeparators[] = {
    {31758, L"“,”(逗点)", L""}, {31759, L"“;”(分号)", L"%ls59"}, {31760, L"“/”(斜线)", L"%ls47"}};

// These are positions in the unit list, to be compared with unit(), not the numbers that follow
// %lu.
constexpr int kArchitectural = 3, kEngineering = 4;  // among the units of areas

}  // namespace

// --- units and precisions

BEGIN_MESSAGE_MAP(UnitFormatPage, CVrFdUiFieldFrmBaseWnd)
ON_CBN_SELCHANGE(kPrecision, &UnitFormatPage::OnPrecisionChanged)
ON_BN_CLICKED(kAdditional, &UnitFormatPage::OnAdditionalFormat)
END_MESSAGE_MAP()

BOOL UnitFormatPage::OnInitDialog() {
  CVrFdUiFieldFrmBaseWnd::OnInitDialog();
  unitList_.SubclassDlgItem(kUnits, this);
  precisionBox_.SubclassDlgItem(kPrecision, this);
  show({kPrecisionLabel, kPrecision, kAdditional});
  for (const UnitChoice& choice : kind_.units) unitList_.AddString(messageText(choice.message, choice.text));
  unitList_.SetCurSel(readFieldDialogSetting(kind_.unitSetting, unitList_.GetCount(), kind_.defaultUnit));
  // A unit without precisions gives no list to bound the saved index by, so this bound is used and
  // the index is kept for other units. Otherwise the bound is one more than the choices, for the
  // entry of the current precision: 9 choices make 10 entries, 0 to 9.
  constexpr int kMostPrecisions = 10;
  const auto count = static_cast<int>(precisions().choices.size());
  precisionIndex_ =
      readFieldDialogSetting(kind_.precisionSetting, count == 0 ? kMostPrecisions : count + 1, 0);
  fillPrecisionList();
  // This comes last so that the format of the edited field wins over the saved settings.
  if (const KxString* format = existingFormat()) parseFormat(*format);
  return TRUE;
}

const PrecisionChoices& UnitFormatPage::precisions() const {
  // Needs a selected unit, as the -1 of an empty selection would become a huge index.
  return kind_.units[static_cast<std::size_t>(unit())].precisions;
}

void UnitFormatPage::fillPrecisionList() {
  const PrecisionChoices& list = precisions();
  precisionBox_.ResetContent();
  for (const int id : {kPrecisionLabel, kPrecision}) GetDlgItem(id)->EnableWindow(!list.choices.empty());
  // Returning here keeps precisionIndex_, so the user's precision comes back with the next unit
  // that has any. The emptied box has no selection, and precisionToken then gives nothing.
  if (list.choices.empty()) return;
  // The arrays are compared by address, so this holds only while the angle page passes kAngleUnits
  // itself and not a copy.
  const bool isAngle = kind_.units.data() == kAngleUnits.data();
  precisionBox_.AddString(messageText(isAngle ? 31716 : 31663, L"当前精度"));
  // The messages of the choices are numbered in sequence from firstMessage, in the order of the
  // list.
  std::uint32_t message = list.firstMessage;
  for (const PrecisionChoice& choice : list.choices)
    precisionBox_.AddString(messageText(message++, choice.text));
  // An index beyond a shorter list falls back to the current precision, and stays there for later
  // units too.
  if (precisionIndex_ >= precisionBox_.GetCount()) precisionIndex_ = 0;
  precisionBox_.SetCurSel(precisionIndex_);
}

KxString UnitFormatPage::unitToken() const { return kind_.units[static_cast<std::size_t>(unit())].token; }

KxString UnitFormatPage::precisionToken() const {
  const int selected = precisionBox_.GetCurSel();  // the first is the drawing's
  if (selected < 1) return {};
  // The entry for the current precision shifts the choices by one: entry 3 is choices[2], and a
  // code of 4 there gives "%pr4".
  return KxString().format(L"%%pr%d", precisions().choices[static_cast<std::size_t>(selected - 1)].code);
}

int UnitFormatPage::unitIn(const KxString& format) const {
  const std::optional<int> code = codeOf(format, kind_.token);
  // A format without the unit token selects the first unit; a code that the list lacks keeps the
  // present one.
  if (!code) return 0;
  for (std::size_t i = 0; i < kind_.units.size(); ++i)
    if (codeOf(kind_.units[i].token, kind_.token) == code) return static_cast<int>(i);
  return unit();
}

void UnitFormatPage::parseFormat(const KxString& format) {
  // The unit decides which precisions are listed, so it is set before the list is filled and
  // searched.
  unitList_.SetCurSel(unitIn(format));
  fillPrecisionList();
  const std::optional<int> code = codeOf(format, L"%pr");
  // A missing %pr means the current precision. A code that is not among the choices leaves the
  // entry that fillPrecisionList selected.
  if (!code) precisionBox_.SetCurSel(0);
  const auto choices = precisions().choices;
  for (std::size_t i = 0; i < choices.size(); ++i)
    if (choices[i].code == code) precisionBox_.SetCurSel(static_cast<int>(i + 1));
}

void UnitFormatPage::saveSettings() const {
  writeFieldDialogSetting(kind_.unitSetting, unit());
  writeFieldDialogSetting(kind_.precisionSetting, precisionIndex_);
}

void UnitFormatPage::OnChanged() {
  // Another unit may have other precisions, so the box is refilled before the base class handles
  // the change.
  fillPrecisionList();
  CVrFdUiFieldFrmBaseWnd::OnChanged();
}

void UnitFormatPage::OnPrecisionChanged() {
  // Stores the choice first, since a later refill selects from precisionIndex_ and would otherwise
  // bring back the former entry.
  precisionIndex_ = precisionBox_.GetCurSel();
  CVrFdUiFieldFrmBaseWnd::OnChanged();
}

void UnitFormatPage::OnAdditionalFormat() {
  CVrFdUiFieldSysFrmOtherWnd window(*this, kind_.valueType, pageFormat(), additionalTokens());
  if (window.DoModal() != IDOK) return;
  // Goes through the virtual setter so that the area page can drop the tokens that its unit
  // implies.
  setAdditionalTokens(window.result);
  CVrFdUiFieldFrmBaseWnd::OnChanged();
}

// --- real numbers

CVrFdUiFieldFrmRealWnd::CVrFdUiFieldFrmRealWnd(CVrFdUiFieldFormatBaseDialog& owner, Layout layout,
                                               int defaultUnit)
    : UnitFormatPage(
          owner, {L"%lu", kLengthUnits, L"LUnits", L"LUprec", defaultUnit, CVrFdUiFieldSysFrmOtherWnd::kReal},
          layout) {}

void CVrFdUiFieldLspFrmRealWnd::saveSettings() const {
  // The real-number and point pages use the same LUnits and LUprec settings, so a hidden page must
  // not overwrite them.
  if (IsWindowVisible()) CVrFdUiFieldFrmRealWnd::saveSettings();
}

// --- areas

CVrFdUiFieldFrmAreaWnd::CVrFdUiFieldFrmAreaWnd(CVrFdUiFieldFormatBaseDialog& owner)
    : UnitFormatPage(
          owner, {L"%lu", kAreaUnits, L"LUnitsArea", L"LUprecArea", 1, CVrFdUiFieldSysFrmOtherWnd::kReal}) {}

bool CVrFdUiFieldFrmAreaWnd::isInFeet() const { return unit() == kArchitectural || unit() == kEngineering; }

KxString CVrFdUiFieldFrmAreaWnd::additionalTokens() const {
  // In a unit of feet, an empty additional format still yields the square feet tokens; tokens of
  // the user's own replace them.
  return additionalFormat.isEmpty() && isInFeet() ? KxString(kSquareFeet) : additionalFormat;
}

// Square feet belong to the unit, and go with it.
void CVrFdUiFieldFrmAreaWnd::setAdditionalTokens(const KxString& tokens) {
  // Storing the implied tokens as empty lets them vanish when the user turns to a unit that is not
  // in feet.
  additionalFormat = isInFeet() && tokens == kSquareFeet ? KxString() : tokens;
}

void CVrFdUiFieldFrmAreaWnd::readAdditionalFormat(const KxString& format) {
  UnitFormatPage::readAdditionalFormat(format);
  // Treats the tokens of an existing format in the same way, but asks the format itself for a unit
  // and not the list.
  if (additionalFormat == kSquareFeet && codeOf(format, L"%lu")) additionalFormat.setEmpty();
}

int CVrFdUiFieldFrmAreaWnd::unitIn(const KxString& format) const {
  // With a unit code present, the square feet text settles the unit before the number after %lu is
  // looked at.
  return codeOf(format, L"%lu") && format.find(L"SQ. FT.") >= 0 ? kArchitectural
                                                                : UnitFormatPage::unitIn(format);
}

// --- points

BEGIN_MESSAGE_MAP(CVrFdUiFieldFrmPointWnd, UnitFormatPage)
ON_CBN_SELCHANGE(kSeparator, &CVrFdUiFieldFrmPointWnd::OnSeparatorChanged)
ON_COMMAND_RANGE(kX, kZ, &CVrFdUiFieldFrmPointWnd::OnComponentToggled)
END_MESSAGE_MAP()

CVrFdUiFieldFrmPointWnd::CVrFdUiFieldFrmPointWnd(CVrFdUiFieldFormatBaseDialog& owner)
    : UnitFormatPage(owner,
                     {L"%lu", kLengthUnits, L"LUnits", L"LUprec", 1, CVrFdUiFieldSysFrmOtherWnd::kPoint}) {}

BOOL CVrFdUiFieldFrmPointWnd::OnInitDialog() {
  // The controls of this page must be ready before the base class runs, because its OnInitDialog
  // may call parseFormat, which sets them.
  separatorBox_.SubclassDlgItem(kSeparator, this);
  show({kSeparatorLabel, kSeparator, kX, kY, kZ});
  for (const auto& each : kSeparators) separatorBox_.AddString(messageText(each.message, each.text));
  separatorBox_.SetCurSel(readFieldDialogSetting(L"Labels", separatorBox_.GetCount(), 0));
  for (const auto& each : kComponents) CheckDlgButton(each.id, readFieldDialogSetting(each.setting, 2, 1));
  return UnitFormatPage::OnInitDialog();
}

// Adds up the bits of the checked boxes: X and Z give 1 + 4 = 5, which pageFormat writes as
// "%pt5".
int CVrFdUiFieldFrmPointWnd::components() const {
  int bits = 0, bit = 1;
  for (const auto& each : kComponents) {
    if (IsDlgButtonChecked(each.id)) bits |= bit;
    bit *= 2;
  }
  return bits;
}

KxString CVrFdUiFieldFrmPointWnd::pageFormat() const {
  KxString format = unitToken();
  if (const int shown = components(); shown != 0 && shown != kAllComponents)
    format += KxString().format(L"%%pt%d", shown).view();
  // The tokens follow in the order unit, components, separator, precision. With the unit token
  // "%lu2", X and Y checked, a semicolon and precision code 4, the result is "%lu2%pt3%ls59%pr4".
  return format + kSeparators[separatorBox_.GetCurSel()].token + precisionToken().view();
}

void CVrFdUiFieldFrmPointWnd::parseFormat(const KxString& format) {
  UnitFormatPage::parseFormat(format);
  const std::optional<int> separator = codeOf(format, L"%ls");
  if (!separator) separatorBox_.SetCurSel(0);
  // Starts at 1, as the first separator has no code to compare.
  for (int i = 1; i < separatorBox_.GetCount(); ++i)
    if (codeOf(kSeparators[i].token, L"%ls") == separator) separatorBox_.SetCurSel(i);
  // Takes the lowest bit for X and shifts for the next box: 5 checks X, clears Y and checks Z.
  int bits = codeOf(format, L"%pt").value_or(kAllComponents);
  for (const auto& each : kComponents) {
    CheckDlgButton(each.id, bits & 1);
    bits >>= 1;
  }
}

// One of them always stays.
void CVrFdUiFieldFrmPointWnd::OnComponentToggled(UINT id) {
  // The box has already changed when this runs. Checking it again restores the former state, so
  // there is no change to pass on.
  if (components() == 0)
    CheckDlgButton(static_cast<int>(id), BST_CHECKED);
  else
    CVrFdUiFieldFrmBaseWnd::OnChanged();
}

void CVrFdUiFieldFrmPointWnd::saveSettings() const {
  // Unit and precision are shared with the real-number page and saved only while this page is
  // visible; the separator and the components are saved regardless.
  if (IsWindowVisible()) UnitFormatPage::saveSettings();
  writeFieldDialogSetting(L"Labels", separatorBox_.GetCurSel());
  for (const auto& each : kComponents) writeFieldDialogSetting(each.setting, IsDlgButtonChecked(each.id));
}

// --- angles

CVrFdUiFieldFrmAngleDialog::CVrFdUiFieldFrmAngleDialog(CVrFdUiFieldFormatBaseDialog& owner)
    : UnitFormatPage(owner,
                     {L"%au", kAngleUnits, L"AUnits", L"AUprec", 1, CVrFdUiFieldSysFrmOtherWnd::kAngle}) {}
