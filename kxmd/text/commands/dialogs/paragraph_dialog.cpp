/*
 * Shows one paragraph format and collects in changes_ what the user has touched, so that the
 * result can be applied to paragraphs that differ in the rest. Clicks, typing and a new line
 * spacing type put control ids into set_, and noteChanges turns these into values once OnOK has
 * checked the fields. Tab stops go their own way through tabs_, which keeps its own list of
 * changes. Text that the dialog writes raises the same EN_CHANGE as typing, so isShowing_ has to
 * be true meanwhile.
 */
#include "text/commands/dialogs/paragraph_dialog.h"

#include <algorithm>

#include "access/display_scale.h"
#include "access/local_message.h"
#include "access/scoped_value.h"
#include "afx/dc.h"
#include "kxbase/status.h"
#include "kxcore/units.h"
#include "text/commands/dialogs/paragraph_controls.h"
#include "text/model/tolerance.h"

namespace {

constexpr UINT kTemplate = 40300;
constexpr int kMultiple = 3;  // of the line spacing
constexpr int kDecimal = 2;   // units

// For paragraphs that have none of their own.
struct Remembered {
  int alignment = 1;
  double spaceBefore = 0;
  double spaceAfter = 0;
  TextEditorLineSpacing lineSpacing{kMultiple, 1};
};
// Outlives the dialog, so the next one can start from it. OnOK replaces all of it, OnCancel only
// the alignment.
Remembered remembered;

// Places of the two spaces in lengths_, which must have the same order as
// ParagraphChanges::kLengths.
constexpr std::size_t kBefore = 3, kAfter = 4;

LengthField indentField(int id, double textHeight) { return {.id = id, .most = 10000 * textHeight}; }
// For a text height of 2.5 the bounds are 0.625 and 10, and zero is allowed besides.
LengthField spaceField(int id, double textHeight) {
  return {.id = id, .least = 0.25 * textHeight, .most = 4 * textHeight, .mayBeZero = true};
}

// What was right for another text may be too much or too little for this one.
double fittingSpace(double space, const LengthField& field) {
  // Zero means no space and must not be raised to the least one. A remembered 12 becomes 10 in a
  // text of height 2.5.
  return space == 0 ? 0 : std::clamp(space, field.least, field.most);
}

KxString decimalText(double value) {
  KxString text;
  kxdbRToS3(value, kDecimal, -1, text);
  return text;
}

KxString factorText(double factor) { return decimalText(factor) + L"x"; }
bool readFactor(const wchar_t* typed, double& factor) {
  std::wstring number(typed);
  // Takes off the x that factorText puts at the end, so 1.5x and 1.5 are read alike.
  if (number.ends_with(L'x') || number.ends_with(L'X')) number.pop_back();
  return kxdbDisToF(number.c_str(), kDecimal, &factor) == RTNORM;
}

}  // namespace

// The range from kAlignmentOn to kSpacingOn takes in the five alignment buttons between the two
// check boxes, so OnChosen notes these too.
BEGIN_MESSAGE_MAP(CParagraphDlg, CKxUiDialog)
ON_COMMAND_RANGE(kTabLeft, kTabDecimal, &CParagraphDlg::OnTabType)
ON_CONTROL_RANGE(BN_CLICKED, kAlignmentOn, kSpacingOn, &CParagraphDlg::OnChosen)
ON_CONTROL_RANGE(BN_CLICKED, kLineSpacingOn, kLineSpacingOn, &CParagraphDlg::OnChosen)
ON_CONTROL_RANGE(EN_CHANGE, kFirstIndent, kRightIndent, &CParagraphDlg::OnTyped)
ON_CONTROL_RANGE(EN_CHANGE, kSpaceBefore, kSpaceAfter, &CParagraphDlg::OnTyped)
ON_CONTROL_RANGE(EN_CHANGE, kLineSpacing, kLineSpacing, &CParagraphDlg::OnTyped)
ON_BN_CLICKED(kAddTab, &CParagraphDlg::OnAddTab)
ON_BN_CLICKED(kChangeTab, &CParagraphDlg::OnChangeTab)
ON_BN_CLICKED(kRemoveTab, &CParagraphDlg::OnRemoveTab)
ON_NOTIFY(LVN_ITEMCHANGED, kTabStops, &CParagraphDlg::OnTabChosen)
ON_CBN_SELCHANGE(kDecimalSign, &CParagraphDlg::OnDecimalSign)
ON_CBN_SELCHANGE(kLineSpacingType, &CParagraphDlg::OnLineSpacingType)
ON_CONTROL_RANGE(EN_KILLFOCUS, kFirstIndent, kRightIndent, &CParagraphDlg::OnLengthLeft)
ON_CONTROL_RANGE(EN_KILLFOCUS, kSpaceBefore, kSpaceAfter, &CParagraphDlg::OnLengthLeft)
ON_EN_KILLFOCUS(kTabPosition, &CParagraphDlg::OnTabPositionLeft)
ON_EN_KILLFOCUS(kLineSpacing, &CParagraphDlg::OnLineSpacingLeft)
ON_WM_PAINT()
END_MESSAGE_MAP()

CParagraphDlg::CParagraphDlg(const TextEditorParagraphFormat& format, double textHeight)
    : CKxUiDialog(kTemplate),
      format_(format),
      textHeight_(textHeight),
      lengths_{indentField(kFirstIndent, textHeight), indentField(kLeftIndent, textHeight),
               indentField(kRightIndent, textHeight), spaceField(kSpaceBefore, textHeight),
               spaceField(kSpaceAfter, textHeight)},
      lineSpacing_(format.lineSpacing.style == 0 ? remembered.lineSpacing : format.lineSpacing),
      tabs_(textHeight) {}

BOOL CParagraphDlg::OnInitDialog() {
  CKxUiDialog::OnInitDialog();
  const auto list = [&](int box, std::initializer_list<KxString> texts) {
    for (const KxString& text : texts)
      GetDlgItem(box)->SendMessage(CB_ADDSTRING, 0,
                                   reinterpret_cast<LPARAM>(static_cast<const wchar_t*>(text)));
  };
  list(kDecimalSign,
       {messageText(32801, L"“.”句号"), messageText(32802, L"“,”逗号"), messageText(32803, L"“ ”空格")});
  list(kLineSpacingType,
       {messageText(32804, L"精确"), messageText(32805, L"至少"), messageText(32806, L"多个")});

  // One space is enough to switch the spacing on, and the other is then shown as it is, even if it
  // is zero. The remembered spaces are used only when the paragraph has neither.
  const bool hasSpace = format_.spaceBefore > kTolerance || format_.spaceAfter > kTolerance;
  for (std::size_t i = 0; i < lengths_.size(); ++i)
    lengths_[i].value = format_.*ParagraphChanges::kLengths[i];
  if (!hasSpace) {
    lengths_[kBefore].value = fittingSpace(remembered.spaceBefore, lengths_[kBefore]);
    lengths_[kAfter].value = fittingSpace(remembered.spaceAfter, lengths_[kAfter]);
  }
  for (const LengthField& length : lengths_) length.show(*this);
  CheckDlgButton(kSpacingOn, hasSpace);
  CheckDlgButton(kAlignmentOn, format_.alignment != 0);
  // Alignments count from 1, so 3 checks 40315 - 1 + 3 = 40317. 0 means that the paragraph has
  // none, and the remembered one is checked behind the disabled buttons.
  CheckRadioButton(kFirstAlignment, kLastAlignment,
                   kFirstAlignment - 1 + (format_.alignment ? format_.alignment : remembered.alignment));
  CheckDlgButton(kLineSpacingOn, format_.lineSpacing.style != 0);
  // Styles count from 1 and the entries of the box from 0, so style 3 selects the last of the
  // three.
  GetDlgItem(kLineSpacingType)->SendMessage(CB_SETCURSEL, static_cast<WPARAM>(lineSpacing_.style - 1));
  showLineSpacing();
  tabs_.open(*this, format_.tabStops);
  updateEnabled();
  // Has to come after the fields are filled, or their first texts would count as typed and be
  // applied to the paragraphs.
  isShowing_ = false;
  return TRUE;
}

void CParagraphDlg::OnChosen(UINT id) {
  // CheckDlgButton and CheckRadioButton send no BN_CLICKED, so unlike OnTyped this needn't look at
  // isShowing_.
  set_.insert(static_cast<int>(id));
  updateEnabled();
}

void CParagraphDlg::OnTyped(UINT id) {
  if (!isShowing_) set_.insert(static_cast<int>(id));
}

bool CParagraphDlg::isSet(int first, int last) const {
  // The set is ordered, so the first id not below the range decides. With only 40316 in it, the
  // range 40314 to 40319 is set and 40323 to 40325 is not.
  const auto found = set_.lower_bound(first);
  return found != set_.end() && *found <= last;
}

int CParagraphDlg::chosenAlignment() const {
  // Without a checked button GetCheckedRadioButton gives 0 and the result is far below 1, which is
  // why OnCancel raises it.
  return GetCheckedRadioButton(kFirstAlignment, kLastAlignment) - kFirstAlignment + 1;
}

void CParagraphDlg::updateEnabled() {
  tabs_.updateEnabled();
  for (int id = kFirstAlignment; id <= kLastAlignment; ++id) GetDlgItem(id)->EnableWindow(isOn(kAlignmentOn));
  for (const int id : {kSpaceBefore, kSpaceAfter}) GetDlgItem(id)->EnableWindow(isOn(kSpacingOn));
  for (const int id : {kLineSpacingType, kLineSpacing}) GetDlgItem(id)->EnableWindow(isOn(kLineSpacingOn));
}

bool CParagraphDlg::check(LengthField& field) {
  // Whatever the check writes into the field must not count as typed by the user.
  const ScopedValue showing(isShowing_, true);
  return field.check(*this, rangeMessage(shownLength(field.least), shownLength(field.most)));
}

void CParagraphDlg::leave(LengthField& field) {
  if (isFieldLeftForAnother(*this)) check(field);
}

void CParagraphDlg::OnLengthLeft(UINT id) {
  for (LengthField& length : lengths_)
    if (length.id == static_cast<int>(id)) return leave(length);
}

// --- line spacing: a factor with an x, or a length

LengthField CParagraphDlg::lineSpacingField() const {
  // The field is built anew for each use, as its bounds and its way of reading and writing depend
  // on the style. lineSpacing_ holds a factor in either case: with a text height of 2, a factor of
  // 1.5 is shown as a factor for kMultiple and as the length 3 for the other styles.
  const double factor = lineSpacing_.factor;
  if (lineSpacing_.style == kMultiple)
    return {.id = kLineSpacing,
            .value = factor,
            .least = 0.25,
            .most = 4,
            .write = factorText,
            .read = readFactor};
  return {.id = kLineSpacing,
          .value = factor * textHeight_,
          .least = 0.25 * textHeight_,
          .most = 4 * textHeight_};
}

void CParagraphDlg::showLineSpacing() {
  const ScopedValue showing(isShowing_, true);
  lineSpacingField().show(*this);
}

bool CParagraphDlg::checkLineSpacing() {
  LengthField field = lineSpacingField();
  // An untouched field isn't read back, so the factor keeps its exact value and not the one its
  // text shows.
  if (field.isUntouched(*this)) return true;
  const bool isFactor = lineSpacing_.style == kMultiple;
  const ScopedValue showing(isShowing_, true);
  const auto text = isFactor ? decimalText : shownLength;
  if (!field.check(*this, rangeMessage(text(field.least), text(field.most)))) return false;
  // A length is turned back into a factor of the text height: 3 in a text of height 2 gives 1.5.
  lineSpacing_.factor = isFactor ? field.value : field.value / textHeight_;
  return true;
}

void CParagraphDlg::OnLineSpacingLeft() {
  if (isFieldLeftForAnother(*this)) checkLineSpacing();
}

void CParagraphDlg::OnLineSpacingType() {
  // Lies between kLineSpacingOn and kLineSpacing, so noteChanges finds it in that range even if
  // nothing was typed.
  set_.insert(kLineSpacingType);
  lineSpacing_.style = static_cast<int>(GetDlgItem(kLineSpacingType)->SendMessage(CB_GETCURSEL)) + 1;
  // The factor stays the same while its meaning in the field changes, so the field has to be
  // written again.
  showLineSpacing();
}

// --- tab stops

bool CParagraphDlg::addTab() {
  // tabs_ takes the value of its position field as it stands, so the check has to come first.
  const bool isValid = check(tabs_.position());
  if (isValid) tabs_.add();
  return isValid;
}

void CParagraphDlg::OnChangeTab() {
  if (check(tabs_.position())) tabs_.changeSelected();
}

// --- the end

void CParagraphDlg::OnOK() {
  // The spaces are disabled while spacing is off. The user couldn't correct them then, so they
  // aren't checked.
  for (LengthField& length : lengths_)
    if (GetDlgItem(length.id)->IsWindowEnabled() && !check(length)) return;
  if (isOn(kLineSpacingOn) && !checkLineSpacing()) return;
  // Enter in the position field adds the tab stop and leaves the dialog open. The focus then goes
  // to OK, so that the next Enter closes it. If the position is refused, the focus isn't moved
  // there.
  if (GetFocus() == GetDlgItem(kTabPosition)->m_hWnd) {
    if (addTab()) GetDlgItem(IDOK)->SetFocus();
    return;
  }
  noteChanges();
  // Values of parts that are switched off are kept as well. The spaces are lengths and not
  // factors, so OnInitDialog has to fit them to the next text.
  remembered = {chosenAlignment(), lengths_[kBefore].value, lengths_[kAfter].value, lineSpacing_};
  CKxUiDialog::OnOK();
}

// Switching something on or off also sets what belongs to it.
void CParagraphDlg::noteChanges() {
  const bool hasSpacing = isOn(kSpacingOn);
  for (std::size_t i = 0; i < lengths_.size(); ++i) {
    const LengthField& length = lengths_[i];
    const bool isSpace = i >= kBefore;
    // A click on the spacing switch records both spaces, even if neither was typed: 0 for each
    // when it is off, the shown lengths when it is on.
    if (isSet(length.id, length.id) || (isSpace && isSet(kSpacingOn, kSpacingOn)))
      changes_.lengths[i] = isSpace && !hasSpacing ? 0 : length.value;
  }
  // Here 0 is a recorded value that takes the alignment away, unlike an empty one, which leaves it
  // to each paragraph.
  if (isSet(kAlignmentOn, kLastAlignment)) changes_.alignment = isOn(kAlignmentOn) ? chosenAlignment() : 0;
  if (isSet(kLineSpacingOn, kLineSpacing))
    changes_.lineSpacing = isOn(kLineSpacingOn) ? lineSpacing_ : TextEditorLineSpacing();
  changes_.tabStops = tabs_.changes();
}

void CParagraphDlg::OnCancel() {
  remembered.alignment = std::max(chosenAlignment(), 1);
  CKxUiDialog::OnCancel();
}

// Shows what each type of tab stop does, beside its button.
void CParagraphDlg::OnPaint() {
  // The points are offsets from the upper left corner of the button, before scaling. Each sign has
  // four, so a shorter one repeats its last point. The decimal sign takes two entries: the lines
  // of the centre sign, and a short stroke from 3 to 5 beside them.
  constexpr struct {
    int button;
    POINT points[4];
  } kSigns[] = {
      {kTabLeft, {{25, 3}, {25, 10}, {30, 10}, {30, 10}}},
      {kTabRight, {{28, 3}, {28, 10}, {22, 10}, {22, 10}}},
      {kTabCentre, {{26, 3}, {26, 10}, {31, 10}, {21, 10}}},
      {kTabDecimal, {{26, 3}, {26, 10}, {31, 10}, {21, 10}}},
      {kTabDecimal, {{30, 3}, {30, 5}, {30, 5}, {30, 5}}},
  };
  CPaintDC context(this);
  CPen pen(0, 2, RGB(0, 0, 0));
  CGdiObject* before = context.SelectObject(&pen);
  for (const auto& sign : kSigns) {
    CRect button;
    GetDlgItem(sign.button)->GetWindowRect(&button);
    ScreenToClient(&button);
    const auto x = [&](const POINT& p) { return button.left + scaleForDpi(p.x); };
    const auto y = [&](const POINT& p) { return button.top + scaleForDpi(p.y); };
    context.MoveTo(x(sign.points[0]), y(sign.points[0]));
    for (int i = 1; i < 4; ++i) context.LineTo(x(sign.points[i]), y(sign.points[i]));
  }
  // The pen is destroyed before the context, so it must no longer be selected when the function
  // ends.
  context.SelectObject(before);
}
