/*
 * Shows the fonts and sizes found in an object and lets the user set how high its text is to be.
 * Choosing a font fills the list of sizes, and choosing a size writes the height of that record
 * into the field; each size entry carries the index of its record in fonts_. The records hold
 * millimetres, and the field shows them divided by millimetresPerUnit_. Once the dialog has ended
 * with OK, font() and textHeight() hold the answer.
 */
#include "clipboard/ole/scale_dialog.h"

#include <cmath>
#include <set>

#include "dialogs/control_text.h"
#include "kxbase/status.h"
#include "kxcore/units.h"

namespace {

constexpr double kSmallestHeight = 1e-5;

// The values count up from kTemplate, so kFonts is 42751 and kTimesFifth 42757, while kTimes5 is
// set by itself. A new entry in between shifts those after it away from the controls of the
// dialog.
enum Control {
  kTemplate = 42750,
  kFonts,
  kSizes,
  kHeight,
  kFromSize,
  kTimes10,
  kTimesTenth,
  kTimesFifth,
  kTimes5 = 42760
};

template <int precision>
KxString formatDistance(double value) {
  KxString text;
  return kxdbRToS3(std::abs(value), -1, precision, text) == RTNORM ? text : KxString();
}

}  // namespace

BEGIN_MESSAGE_MAP(CScaleOleDlg, CKxUiDialog)
ON_CBN_SELCHANGE(kFonts, &CScaleOleDlg::onFontChange)
ON_CBN_SELCHANGE(kSizes, &CScaleOleDlg::onSizeChange)
ON_CBN_KILLFOCUS(kFonts, &CScaleOleDlg::keepFont)
ON_CBN_KILLFOCUS(kSizes, &CScaleOleDlg::keepSize)
ON_BN_CLICKED(kFromSize, &CScaleOleDlg::onSizeChange)
ON_BN_CLICKED(kTimes5, &CScaleOleDlg::multiplyHeight<500>)
ON_BN_CLICKED(kTimesFifth, &CScaleOleDlg::multiplyHeight<20>)
ON_BN_CLICKED(kTimes10, &CScaleOleDlg::multiplyHeight<1000>)
ON_BN_CLICKED(kTimesTenth, &CScaleOleDlg::multiplyHeight<10>)
END_MESSAGE_MAP()

CScaleOleDlg::CScaleOleDlg(std::vector<OleFontRecord> fonts, int font, double millimetresPerUnit)
    : CKxUiDialog(kTemplate),
      fonts_(std::move(fonts)),
      font_(font),
      millimetresPerUnit_(millimetresPerUnit),
      height_{kHeight, 0} {}

// The height is what the text has now, and only a change of the size makes it that of the font.
BOOL CScaleOleDlg::OnInitDialog() {
  fontBox_.SubclassDlgItem(kFonts, this);
  sizeBox_.SubclassDlgItem(kSizes, this);
  const BOOL focusesFirst = CKxUiDialog::OnInitDialog();
  fillFontList();
  // Filling the lists has already written the font's own height through onSizeChange, so the
  // present height must come after it.
  if (const int shown = chosenRecord(); shown >= 0)
    showHeight(fonts_[static_cast<std::size_t>(shown)].textHeight, formatDistance<-1>);
  // The preselection is used up. From here on a change of the font starts with the first of its
  // sizes.
  font_ = -1;
  return focusesFirst;
}

void CScaleOleDlg::fillFontList() {
  std::set<std::wstring_view> names;
  for (const OleFontRecord& font : fonts_)
    if (names.insert(font.faceName.view()).second) fontBox_.AddString(font.faceName);
  fontBox_.EnableWindow(!fonts_.empty());
  sizeBox_.EnableWindow(!fonts_.empty());
  if (fonts_.empty()) return;
  const bool isKnown = font_ >= 0 && font_ < static_cast<int>(fonts_.size());
  // A font that isn't known, or isn't found in the list, gives way to the first entry.
  const int entry =
      isKnown ? fontBox_.FindStringExact(-1, fonts_[static_cast<std::size_t>(font_)].faceName) : 0;
  fontBox_.SetCurSel(std::max(entry, 0));
  onFontChange();
}

void CScaleOleDlg::onFontChange() {
  shownFont_ = fontBox_.GetCurSel();
  const KxString name = chosenText(fontBox_);
  sizeBox_.ResetContent();
  int entry = 0;
  for (std::size_t i = 0; i < fonts_.size(); ++i) {
    // The negation comes before the comparison: a result other than 0 turns into false, which
    // equals 0, so records of other fonts are skipped.
    if (!fonts_[i].faceName.compareNoCase(name.view()) == 0) continue;
    const int added = sizeBox_.AddString(formatDistance<1>(fonts_[i].pointSize));
    sizeBox_.SetItemData(added, i);
    if (static_cast<int>(i) == font_) entry = added;
  }
  if (sizeBox_.GetCount() == 0) return;
  sizeBox_.SetCurSel(entry);
  onSizeChange();
}

int CScaleOleDlg::chosenRecord() const {
  const int entry = sizeBox_.GetCurSel();
  return entry < 0 ? -1 : static_cast<int>(sizeBox_.GetItemData(entry));
}

void CScaleOleDlg::showHeight(double height, KxString (*write)(double)) {
  height_.value = height / millimetresPerUnit_;
  height_.write = write;
  height_.show(*this);
}

void CScaleOleDlg::onSizeChange() {
  shownSize_ = sizeBox_.GetCurSel();
  if (const int record = chosenRecord(); record >= 0)
    showHeight(fonts_[static_cast<std::size_t>(record)].ownHeight(), formatDistance<5>);
}

template <int percent>
void CScaleOleDlg::multiplyHeight() {
  // A height of 2.5 becomes 12.5 with 500 percent and 0.5 with 20. When the field can't be read,
  // nothing changes.
  if (height_.take(*this)) showHeight(textHeight() * percent / 100, formatDistance<-1>);
}

void CScaleOleDlg::OnOK() {
  font_ = chosenRecord();
  // Without a record there is no font to answer with, so OK counts as Cancel here.
  if (font_ < 0) return OnCancel();
  if (height_.take(*this) && height_.value >= kSmallestHeight) return CKxUiDialog::OnOK();
  CWnd& box = *GetDlgItem(kHeight);
  box.SendMessage(EM_SETSEL, 0, controlText(box).length() - 1);
  box.SetFocus();
}
