/*
 * Translates between the bits of %fn and three radio buttons with a box for the extension. The
 * setup first applies the saved settings and then lets an existing field's format override them.
 * On each change refreshPreview puts the format for upper and lower case and the number from
 * parts() together and gives them to the host dialog.
 */
#include "fields/pages/file_name_page.h"

#include "fields/field_code.h"
#include "fields/field_dialog.h"
#include "fields/field_settings.h"
#include "fields/pages/format_tokens.h"

namespace {

constexpr int kCaption = 40112, kCases = 40113, kValue = 40114, kFirstMode = 40117, kLastMode = 40119,
              kExtension = 40120, kOfDates[] = {40115, 40116};

constexpr _dlgControlTag kSizing[] = {{kValue, 16, 50}, {kCases, 16, 50}, {kCases, 32, 100},  {40117, 1, 50},
                                      {40118, 1, 50},   {40119, 1, 50},   {kExtension, 1, 50}};

// The bits add up: path, name and extension together are 7.
enum Part { kPath = 1, kName = 2, kEnding = 4 };  // bits of %fn

}  // namespace

BEGIN_MESSAGE_MAP(CVrFdUiFieldFileDialog, FieldPage)
ON_LBN_SELCHANGE(kCases, &CVrFdUiFieldFileDialog::refreshPreview)
ON_CONTROL_RANGE(BN_CLICKED, kFirstMode, kExtension, &CVrFdUiFieldFileDialog::refreshPreview)
END_MESSAGE_MAP()

BOOL CVrFdUiFieldFileDialog::OnInitDialog() {
  FieldPage::OnInitDialog();
  for (int id = kFirstMode; id <= kExtension; ++id) GetDlgItem(id)->ShowWindow(SW_SHOW);
  for (const int id : kOfDates) GetDlgItem(id)->ShowWindow(SW_HIDE);
  cases_.SubclassDlgItem(kCases, this);
  cases_.fill(kTextCases, L"FileName");
  const int mode = readFieldDialogSetting(L"FileMode", 3, kPathAndName);
  // A path alone has no extension, so a saved check mark is ignored in that mode.
  showParts(mode, mode != kPathOnly && readFieldDialogSetting(L"FileExts", 2, 1) != 0);
  if (hostFieldDialog().isExisting(kFileNamePage)) parseExistingFileFormat();
  SetControlProperty(kSizing, static_cast<int>(std::size(kSizing)));
  return TRUE;
}

int CVrFdUiFieldFileDialog::pathMode() const {
  // The mode is the distance from the first button, so the buttons must be numbered in the order
  // of the modes.
  return GetCheckedRadioButton(kFirstMode, kLastMode) - kFirstMode;
}

void CVrFdUiFieldFileDialog::showParts(int pathMode, bool withExtension) {
  CheckRadioButton(kFirstMode, kLastMode, kFirstMode + pathMode);
  CheckDlgButton(kExtension, withExtension);
}

void CVrFdUiFieldFileDialog::parseExistingFileFormat() {
  const KxString& format = hostFieldDialog().existingFormat;
  cases_.select(format, L"%tc");
  // A format that says nothing about the parts leaves those from the saved settings.
  if (format.find(L"%fn") < 0) return;
  // If codeOf finds no number, the path alone is assumed. %fn6 is 2 + 4, the name with its
  // extension. Sums without a meaning here, such as 5, change nothing.
  switch (const int shown = codeOf(format, L"%fn").value_or(kPath)) {
    case kPath:
      return showParts(kPathOnly, false);
    case kName:
    case kName | kEnding:
      return showParts(kNameOnly, shown & kEnding);
    case kPath | kName:
    case kPath | kName | kEnding:
      return showParts(kPathAndName, shown & kEnding);
    default:
      return;
  }
}

// In path mode the extension box is disabled but may still be checked, so it is only asked in the
// other two modes. Path and name without extension give 3.
int CVrFdUiFieldFileDialog::parts() const {
  if (pathMode() == kPathOnly) return kPath;
  return (pathMode() == kPathAndName ? kPath | kName : kName) |
         (IsDlgButtonChecked(kExtension) ? kEnding : 0);
}

void CVrFdUiFieldFileDialog::refreshPreview() {
  GetDlgItem(kExtension)->EnableWindow(pathMode() != kPathOnly);
  // The doubled percent sign yields a single one: with no case format and all parts the result is
  // %fn7.
  const KxString format = KxString().format(L"%s%%fn%d", cases_.format(), parts());
  SetDlgItemText(kCaption, hostFieldDialog().selectedFieldName() + L":");
  SetDlgItemText(kValue, hostFieldDialog().setFieldFromCode(formatClause(format)));
}

void CVrFdUiFieldFileDialog::saveSettings() {
  cases_.saveSelection(L"FileName");
  writeFieldDialogSetting(L"FileMode", pathMode());
  // The check mark is saved even when the mode is path only; OnInitDialog disregards it in that
  // case.
  writeFieldDialogSetting(L"FileExts", static_cast<int>(IsDlgButtonChecked(kExtension)));
}
