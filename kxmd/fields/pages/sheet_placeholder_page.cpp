/*
 * Lets the user choose a property of a sheet or view that is still open, and turns it into a field
 * code such as ?Sheet.Title. The row selected in the first list steers the rest: the formats
 * offered, whether the name and link boxes show, and the entry of kPlaceholders that goes into the
 * code. Selected rows are kept as settings, and an existing field is loaded by writing those
 * settings before the lists are filled. User changes end in refreshPreview, which gives the code
 * to the host dialog and shows the text that comes back.
 */
#include "fields/pages/sheet_placeholder_page.h"

#include "access/local_message.h"
#include "afx/data_exchange.h"
#include "dialogs/control_text.h"
#include "fields/field_code.h"
#include "fields/field_settings.h"
#include "fields/pages/sheet_code.h"

namespace {

constexpr int kListLabel = 40214, kList = 40215, kLink = 40219, kNameLabel = 40220, kName = 40221,
              kValueLabel = 40222, kValue = 40223, kFormatLabel = 40224, kFormats = 40225;
// The property page stores its case under the same name, String, and with the same kTextCases
// table, so a stored row means the same case on both pages.
constexpr const wchar_t *kPlaceholderSetting = L"SheetInplaceHolder", *kCaseSetting = L"String",
                        *kScaleSetting = L"Scale";

constexpr _dlgControlTag kSizing[] = {{kListLabel, 16, 50}, {kValueLabel, 1, 50},  {kValue, 1, 50},
                                      {kValue, 16, 50},     {kFormatLabel, 1, 50}, {kFormatLabel, 16, 50},
                                      {kFormats, 1, 50},    {kFormats, 16, 50},    {kFormats, 32, 100},
                                      {kList, 16, 50},      {kList, 32, 100},      {kNameLabel, 16, 50},
                                      {kNameLabel, 2, 100}, {kName, 2, 100},       {kName, 16, 50},
                                      {kLink, 1, 50},       {kLink, 2, 100}};

struct Placeholder {
  std::uint32_t message;
  const wchar_t* text;
  const wchar_t* component;
  const wchar_t* property;  // empty for one that the user types
  bool isLater = false;     // the evaluators of the first version don't know it
};

// The position here is also the row in the list and the number in the setting. Moving or inserting
// an entry shifts kCustom, kScale and the meaning of numbers already stored.
constexpr Placeholder kPlaceholders[] = {
    {31853, L"SheetNumberAndTitle", L"?Sheet", L"NumberAndTitle"},
    {31854, L"SheetTitle", L"?Sheet", L"Title"},
    {31855, L"SheetNumber", L"?Sheet", L"Number"},
    {31856, L"SheetDescription", L"?Sheet", L"Description"},
    {31857, L"RevisionNumber", L"?Sheet", L"RevisionNumber", true},
    {31858, L"RevisionDate", L"?Sheet", L"RevisionDate", true},
    {31859, L"IssuePurpose", L"?Sheet", L"IssuePurpose", true},
    {31860, L"Category", L"?Sheet", L"Category", true},
    {31867, L"Custom", L"?Sheet", L""},
    {31864, L"ViewNumberAndTitle", L"?View", L"NumberAndTitle"},
    {31865, L"ViewTitle", L"?View", L"Title"},
    {31866, L"ViewNumber", L"?View", L"Number"},
    {31868, L"ViewportScale", L"?View", L"ViewportScale"},
};
// Counted from 0: Custom comes after the eight sheet properties in rows 0 to 7, and ViewportScale
// is the last entry, row 12.
constexpr int kCustom = 8, kScale = 12;

}  // namespace

BEGIN_MESSAGE_MAP(CVrFdUiFieldFormatSheetSetInplaceDialog, CVrFdUiFieldFormatBaseDialog)
ON_LBN_SELCHANGE(kList, &CVrFdUiFieldFormatSheetSetInplaceDialog::onPlaceholderChanged)
ON_LBN_SELCHANGE(kFormats, &CVrFdUiFieldFormatSheetSetInplaceDialog::onFormatChanged)
ON_EN_CHANGE(kName, &CVrFdUiFieldFormatSheetSetInplaceDialog::refreshPreview)
ON_BN_CLICKED(kLink, &CVrFdUiFieldFormatSheetSetInplaceDialog::refreshPreview)
END_MESSAGE_MAP()

void CVrFdUiFieldFormatSheetSetInplaceDialog::DoDataExchange(CDataExchange* exchange) {
  CVrFdUiFieldFormatBaseDialog::DoDataExchange(exchange);
  DDX_Control(exchange, kList, placeholderList_);
  DDX_Control(exchange, kFormats, formatList_);
}

BOOL CVrFdUiFieldFormatSheetSetInplaceDialog::OnInitDialog() {
  CVrFdUiFieldFormatBaseDialog::OnInitDialog();
  // The order counts: loading writes the settings that both fill methods read, and fillFormatList
  // asks which placeholder is selected, so the placeholder list has to be filled before it.
  loadExistingField();
  fillPlaceholderList();
  fillFormatList();
  SetControlProperty(kSizing, static_cast<int>(std::size(kSizing)));
  return TRUE;
}

// The lists take what was chosen from the settings.
void CVrFdUiFieldFormatSheetSetInplaceDialog::loadExistingField() {
  const CVrFdUiFieldDialog& dialog = hostFieldDialog();
  if (!dialog.isExisting(kSheetPlaceholderPage)) return;
  const SheetRequest request = sheetRequestIn(dialog.existingRawCode);
  CheckDlgButton(kLink, request.hasLink ? BST_CHECKED : BST_UNCHECKED);
  // The first point splits the request, so a property may contain points itself: ?Sheet.A.B gives
  // ?Sheet and A.B.
  const std::size_t point = request.text.view().find(L'.');
  if (!request.text.view().starts_with(L'?') || point == std::wstring_view::npos) return;
  const KxString component = request.text.view().substr(0, point);
  const KxString property = request.text.view().substr(point + 1);
  const auto known = std::find_if(
      std::begin(kPlaceholders), std::end(kPlaceholders),
      [&](const Placeholder& each) { return component == each.component && property == each.property; });
  // For example, ?Sheet.Title is found in row 1. A name that the table lacks goes to the Custom
  // row and into the name box. An empty property would match the Custom entry's empty text, so it
  // is ruled out here.
  const bool isKnown = known != std::end(kPlaceholders) && !property.isEmpty();
  const int index = isKnown ? static_cast<int>(known - std::begin(kPlaceholders)) : kCustom;
  if (!isKnown) SetDlgItemText(kName, property);
  writeFieldDialogSetting(kPlaceholderSetting, index);
  // Stores the row of the field's format under the given setting. A format that the table doesn't
  // have leaves the setting as it was, so both tables can be tried in turn.
  const auto keepFormat = [&](std::span<const FormatChoice> formats, const wchar_t* setting) {
    for (std::size_t i = 0; i < formats.size(); ++i)
      if (dialog.existingFormat == formats[i].format) writeFieldDialogSetting(setting, static_cast<int>(i));
  };
  keepFormat(kTextCases, kCaseSetting);
  keepFormat(kScaleFormats, kScaleSetting);
}

bool CVrFdUiFieldFormatSheetSetInplaceDialog::isCustom() const {
  return placeholderList_.GetCurSel() == kCustom;
}
bool CVrFdUiFieldFormatSheetSetInplaceDialog::isScale() const {
  return placeholderList_.GetCurSel() == kScale;
}

KxString CVrFdUiFieldFormatSheetSetInplaceDialog::customName() const {
  return text::trim(controlText(*this, kName).view());
}

void CVrFdUiFieldFormatSheetSetInplaceDialog::fillPlaceholderList() {
  for (const Placeholder& each : kPlaceholders)
    placeholderList_.AddString(messageText(each.message, each.text));
  placeholderList_.SetCurSel(readFieldDialogSetting(kPlaceholderSetting, placeholderList_.GetCount(), 0));
}

void CVrFdUiFieldFormatSheetSetInplaceDialog::fillFormatList() {
  isScale() ? formatList_.fill(kScaleFormats, kScaleSetting) : formatList_.fill(kTextCases, kCaseSetting);
  // The name box serves just the Custom row, whose property is empty in the table.
  for (const int id : {kNameLabel, kName}) GetDlgItem(id)->ShowWindow(isCustom() ? SW_SHOW : SW_HIDE);
  GetDlgItem(kLink)->ShowWindow(isScale() || isCustom() ? SW_HIDE : SW_SHOW);
}

void CVrFdUiFieldFormatSheetSetInplaceDialog::onPlaceholderChanged() {
  writeFieldDialogSetting(kPlaceholderSetting, placeholderList_.GetCurSel());
  fillFormatList();
  refreshPreview();
}

void CVrFdUiFieldFormatSheetSetInplaceDialog::onFormatChanged() {
  formatList_.saveSelection(isScale() ? kScaleSetting : kCaseSetting);
  refreshPreview();
}

// The link belongs to the code also while its box is hidden.
void CVrFdUiFieldFormatSheetSetInplaceDialog::refreshPreview() {
  const int selected = placeholderList_.GetCurSel();
  // Without a selection GetCurSel is negative and must not index the table.
  if (selected < 0) return hostFieldDialog().clearFieldCode();
  const Placeholder& chosen = kPlaceholders[selected];
  SheetSetFieldData data;
  data.componentName = chosen.component;
  data.propertyName = isCustom() ? customName() : KxString(chosen.property);
  // Gives component, point, property and format clause in this order; the link clause follows the
  // format.
  KxString code =
      data.componentName + L"." + data.propertyName.view() + formatClause(formatList_.format()).view();
  if (IsDlgButtonChecked(kLink) == BST_CHECKED) code += L" \\href \"?href###0\"";
  SetDlgItemText(kValue,
                 hostFieldDialog().setSheetSetFieldFromCode(code, data, chosen.isLater ? L".16.2" : L""));
}

bool CVrFdUiFieldFormatSheetSetInplaceDialog::validateAndApply() {
  // Only the Custom row can fail. customName trims, so a name of nothing but spaces is refused
  // too.
  return !isCustom() || !customName().isEmpty();
}
