/*
 * Builds a field code from an optional property name and the format selected in a list, and hands
 * it to the host dialog, which returns the text to show. The page for texts serves several kinds
 * of field: prepareFor switches between them, shows the name box for the two kinds that need a
 * name, and keeps in names_ what was left in it for each.
 */
#include "fields/pages/choice_pages.h"

#include "dialogs/control_text.h"
#include "fields/custom_sheet_properties.h"
#include "fields/field_code.h"
#include "fields/field_dialog.h"

namespace {

constexpr int kCaption = 40091, kValue = 40092, kFormats = 40094, kNameLabel = 40095, kName = 40096;

constexpr _dlgControlTag kSizing[] = {{kValue, 16, 100},    {kFormats, 16, 100},   {kFormats, 32, 100},
                                      {kNameLabel, 2, 100}, {kNameLabel, 16, 100}, {kName, 2, 100},
                                      {kName, 16, 100}};

bool isNamed(unsigned pageKind) {
  return pageKind == kSheetSetPropertyPage || pageKind == kSheetPropertyPage;
}

}  // namespace

BEGIN_MESSAGE_MAP(FormatChoicePage, FieldPage)
ON_LBN_SELCHANGE(kFormats, &FormatChoicePage::refreshPreview)
END_MESSAGE_MAP()

BOOL FormatChoicePage::OnInitDialog() {
  FieldPage::OnInitDialog();
  formats_.SubclassDlgItem(kFormats, this);
  formats_.fill(kind_.choices, kind_.setting);
  // Comes after fill, so that the format of an existing field replaces the selection that the
  // saved setting made.
  if (isExisting()) formats_.select(hostFieldDialog().existingFormat, kind_.token);
  SetControlProperty(kSizing, static_cast<int>(std::size(kSizing)));
  return TRUE;
}

void FormatChoicePage::refreshPreview() {
  const KxString format = formats_.format();
  FieldCodeDetails details;
  details.versionSuffix = evaluatorSuffix(format);
  SetDlgItemText(kCaption, hostFieldDialog().selectedFieldName() + L":");
  SetDlgItemText(kValue,
                 hostFieldDialog().setFieldFromCode(propertyName() + formatClause(format).view(), details));
}

void FormatChoicePage::saveSettings() {
  // A page that isn't showing leaves the saved setting alone.
  if (IsWindowVisible()) formats_.saveSelection(kind_.setting);
}

bool FormatChoicePage::isExisting() const { return hostFieldDialog().isExisting(kind_.pageKind); }

// --- texts

BEGIN_MESSAGE_MAP(CVrFdUiFieldStringDialog, FormatChoicePage)
ON_CBN_SELCHANGE(kName, &CVrFdUiFieldStringDialog::refreshPreview)
ON_CBN_EDITCHANGE(kName, &CVrFdUiFieldStringDialog::refreshPreview)
END_MESSAGE_MAP()

BOOL CVrFdUiFieldStringDialog::OnInitDialog() {
  nameBox_.SubclassDlgItem(kName, this);
  const ExistingField& existing = hostFieldDialog();
  // Puts the name from the existing field where fillCustomPropertyCombo will look for it once its
  // kind of page is prepared.
  if (isNamed(existing.existingPageKind)) names_[existing.existingPageKind] = existing.existingExpression;
  return FormatChoicePage::OnInitDialog();
}

bool CVrFdUiFieldStringDialog::isExisting() const {
  return FormatChoicePage::isExisting() || isNamed(hostFieldDialog().existingPageKind);
}

void CVrFdUiFieldStringDialog::prepareFor(unsigned pageKind) {
  // Must run before pageKind_ changes, because propertyName depends on it. A name typed for a
  // sheet is thus there again after a visit to the sheet set's page.
  if (isNamed(pageKind_)) names_[pageKind_] = propertyName();
  pageKind_ = pageKind;
  for (const int id : {kNameLabel, kName}) GetDlgItem(id)->ShowWindow(isNamed(pageKind) ? SW_SHOW : SW_HIDE);
  if (isNamed(pageKind)) fillCustomPropertyCombo();
}

// A name that the sheet set doesn't know stays as well.
void CVrFdUiFieldStringDialog::fillCustomPropertyCombo() {
  nameBox_.ResetContent();
  for (const KxString& name : customSheetProperties(pageKind_ == kSheetSetPropertyPage))
    nameBox_.AddString(name);
  // On the first visit the lookup creates an empty entry, and the first known name is selected. If
  // there are no names either, the box stays blank.
  const KxString& name = names_[pageKind_];
  if (name.isEmpty())
    nameBox_.SetCurSel(0);
  else
    nameBox_.SetWindowText(name);
}

KxString CVrFdUiFieldStringDialog::propertyName() const {
  if (!isNamed(pageKind_)) return {};
  return chosenText(nameBox_);
}

// Only the two kinds with a name can fail, namely when that name is empty.
bool CVrFdUiFieldStringDialog::validateAndApply() { return !isNamed(pageKind_) || !propertyName().isEmpty(); }
