/*
 * Keeps a date picture that comes either from the selected sample or from what the user typed, and
 * picture() decides by whether a sample is selected. Selecting a sample writes its picture into
 * the edit box; typing there clears the selection. Both ways end in setFieldFromCode with the
 * quotes escaped.
 */
#include "fields/pages/date_page.h"

#include "access/local_message.h"
#include "dialogs/control_text.h"
#include "fields/field_code.h"
#include "fields/field_dialog.h"

namespace {

constexpr int kSamplesLabel = 40111, kFormatLabel = 40112, kSamples = 40113, kPicture = 40114, kHints = 40115,
              kHintText = 40116, kFirstOfFileNames = 40117, kLastOfFileNames = 40120;

constexpr _dlgControlTag kSizing[] = {{kPicture, 16, 50}, {kSamples, 16, 50}, {kSamples, 32, 100},
                                      {kHintText, 1, 50}, {kHints, 1, 50},    {kHints, 16, 50},
                                      {kHints, 32, 100}};

}  // namespace

BEGIN_MESSAGE_MAP(CVrFdUiFieldDateDialog, FieldPage)
ON_LBN_SELCHANGE(kSamples, &CVrFdUiFieldDateDialog::refreshPreview)
ON_EN_CHANGE(kPicture, &CVrFdUiFieldDateDialog::OnPictureEdited)
END_MESSAGE_MAP()

BOOL CVrFdUiFieldDateDialog::OnInitDialog() {
  FieldPage::OnInitDialog();
  SetDlgItemText(kFormatLabel, messageText(31648, L"日期格式(&D):"));
  SetDlgItemText(kSamplesLabel, messageText(31649, L"样例(&X):"));
  SetDlgItemText(
      kHintText,
      messageText(31655,
                  L"M\t-   月\nd\t-   日\ny\t-   年\n\nh\t-   小时\nm\t-   分钟\ntt\t- 上午或下午\n\n"
                  L",\t-   分隔符\n.\t-   分隔符\n/\t-   分隔符\n\n月份样例:\n\nM\t-   8\nMM\t-   08\n"
                  L"MMM\t-   八月\nMMMM\t-  八月"));
  for (const int id : {kHints, kHintText}) GetDlgItem(id)->ShowWindow(SW_SHOW);
  // The dialog also holds controls for file names, which are hidden here, and its edit box has to
  // be made writable.
  for (int id = kFirstOfFileNames; id <= kLastOfFileNames; ++id) GetDlgItem(id)->ShowWindow(SW_HIDE);
  GetDlgItem(kPicture)->SendMessage(EM_SETREADONLY, FALSE);
  samples_.SubclassDlgItem(kSamples, this);
  samples_.fillWithDates(L"Date", -1);
  // The samples must be filled in first, since readExisting searches them.
  if (hostFieldDialog().isExisting(kDatePage)) readExisting();
  SetControlProperty(kSizing, static_cast<int>(std::size(kSizing)));
  return TRUE;
}

void CVrFdUiFieldDateDialog::readExisting() {
  const KxString& format = hostFieldDialog().existingFormat;
  if (samples_.select(format)) return;
  samples_.SetCurSel(-1);
  // Held without escapes, as the user would type it; they are added again whenever the code is
  // built.
  picture_ = unescapeQuotes(format);
}

KxString CVrFdUiFieldDateDialog::picture() const {
  return samples_.GetCurSel() < 0 ? picture_ : samples_.format();
}

void CVrFdUiFieldDateDialog::refreshPreview() {
  // This sets off OnPictureEdited through EN_CHANGE, which finds the text unchanged and returns.
  SetDlgItemText(kPicture, picture());
  hostFieldDialog().setFieldFromCode(formatClause(escapeQuotes(picture())));
}

// The page itself also writes there.
void CVrFdUiFieldDateDialog::OnPictureEdited() {
  const KxString typed = controlText(*this, kPicture);
  // Without this test, selecting a sample would clear its own selection. After M/d/yyyy was
  // selected, its text arrives here and is ignored; one more d makes M/dd/yyyy, which differs and
  // becomes the typed picture.
  if (picture() == typed) return;
  picture_ = typed;
  samples_.SetCurSel(-1);
  // The edit box isn't written again, so the caret stays where the user is typing.
  hostFieldDialog().setFieldFromCode(formatClause(escapeQuotes(picture_)));
}
