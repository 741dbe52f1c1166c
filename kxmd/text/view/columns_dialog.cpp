/*
 * Lets the user edit the columns of a text, and keeps count, width, gutter and total in step. All
 * changes go to edited_, and the caller's settings are written only by OnOK. A field is taken when
 * it is left for another or on OK, and take then recomputes the values that depend on it. show
 * writes edited_ back to the fields, so anything typed but not yet taken is lost there.
 */
#include "text/view/columns_dialog.h"

#include <algorithm>

#include "access/local_message.h"
#include "kstx/message_box.h"
#include "text/model/tolerance.h"
#include "win/dialog.h"

namespace {

constexpr UINT kTemplate = 40410;
// The order of these numbers counts: a type is kNone less its button, and the message map and OnOK
// use whole ranges.
constexpr int kDynamic = 40411, kStatic = 40412, kNone = 40413, kAutoHeight = 40414, kManualHeight = 40415,
              kCount = 40416, kHeight = 40417, kWidth = 40418, kGutter = 40419, kTotal = 40420;
constexpr int kLeastCount = 2, kMostCount = 100;

constexpr struct {
  int id;
  double ColumnSettings::*value;
} kLengths[] = {{kHeight, &ColumnSettings::height},
                {kWidth, &ColumnSettings::width},
                {kGutter, &ColumnSettings::gutter},
                {kTotal, &ColumnSettings::total}};

constexpr struct {
  std::uint32_t id;
  const wchar_t* text;
} kTypeTip{32791, L"显示要创建的栏类型选择。"},
    kWidthTip{32794, L"显示并指定控制栏和栏间距宽度值。栏间距值是默认的多行文字高度的五倍。"};
constexpr ControlTip kTips[] = {
    {kDynamic, kTypeTip.id, kTypeTip.text},
    {kStatic, kTypeTip.id, kTypeTip.text},
    {kNone, kTypeTip.id, kTypeTip.text},
    {kAutoHeight, kTypeTip.id, kTypeTip.text},
    {kManualHeight, kTypeTip.id, kTypeTip.text},
    {kCount, 32792, L"设置栏数。仅当您选择\"静态栏\"时，此设置才能处于激活状态。"},
    {kHeight, 32793, L"当\"自动高度\"及\"动态栏\"或\"静态栏\"处于选中状态时，将显示多行文字高度。"},
    {kWidth, kWidthTip.id, kWidthTip.text},
    {kGutter, kWidthTip.id, kWidthTip.text},
    {kTotal, kWidthTip.id, kWidthTip.text},
};

}  // namespace

BEGIN_MESSAGE_MAP(CColumnsDlg, CExplainedDialog)
ON_COMMAND_RANGE(kDynamic, kNone, &CColumnsDlg::OnType)
ON_COMMAND_RANGE(kAutoHeight, kManualHeight, &CColumnsDlg::OnHeightKind)
ON_CONTROL_RANGE(EN_KILLFOCUS, kCount, kTotal, &CColumnsDlg::OnFieldLeft)
END_MESSAGE_MAP()

CColumnsDlg::CColumnsDlg(ColumnSettings& settings, double textHeight)
    : CExplainedDialog(kTemplate), settings_(settings), edited_(settings), textHeight_(textHeight) {}

BOOL CColumnsDlg::OnInitDialog() {
  // The base class comes first, as it creates the controls that the rest fills.
  CExplainedDialog::OnInitDialog();
  // Type 1 gives 40412, the static button, and type 2 gives 40411, the dynamic one.
  CheckRadioButton(kDynamic, kNone, kNone - edited_.type);
  CheckRadioButton(kAutoHeight, kManualHeight, edited_.hasAutoHeight ? kAutoHeight : kManualHeight);
  show();
  updateEnabled();
  explainControls(kTips);
  return TRUE;
}

void CColumnsDlg::show() {
  SetDlgItemText(kCount, KxString().format(L"%d", edited_.count));
  for (const auto& length : kLengths) SetDlgItemText(length.id, shownLength(edited_.*length.value));
}

// This also decides what gets checked, since take passes over disabled fields.
void CColumnsDlg::updateEnabled() {
  const bool isDynamic = edited_.type == KxDbMText::kDynamicColumns;
  const bool isStatic = edited_.type == KxDbMText::kStaticColumns;
  const auto enable = [&](std::initializer_list<int> ids, bool on) {
    for (const int id : ids) GetDlgItem(id)->EnableWindow(on);
  };
  enable({kAutoHeight, kManualHeight}, isDynamic);
  enable({kCount, kTotal}, isStatic);
  enable({kHeight}, isStatic || (isDynamic && isOn(kAutoHeight)));
  enable({kWidth, kGutter}, isStatic || isDynamic);
}

void CColumnsDlg::OnType(UINT id) {
  // Read before the type is overwritten, as becomeStatic needs to know the former state.
  const bool hadColumns = edited_.type != KxDbMText::kNoColumns;
  edited_.type = static_cast<KxDbMText::ColumnType>(kNone - static_cast<int>(id));
  if (edited_.type == KxDbMText::kStaticColumns) becomeStatic(hadColumns);
  updateEnabled();
}

// Columns keep what they have. A text without any keeps its width, and columns theirs where two fit.
void CColumnsDlg::becomeStatic(bool hadColumns) {
  const bool hasCount = edited_.count >= kLeastCount;
  edited_.count = std::max(edited_.count, kLeastCount);
  if (hadColumns) {
    // Width and gutter stay, and the total follows from them.
    edited_.total = widthOfColumns();
  } else if (!hasCount || !isSame(edited_.total, widthOfColumns())) {
    // A total of 100 and a width of 45 leave 10 as the gutter, and both columns keep 45. A width
    // of 60 leaves -20, so the gutter becomes five text heights and fitColumns finds a new width.
    const double left = edited_.total - 2 * edited_.width;
    if (!hasCount) edited_.gutter = left >= -kTolerance ? left : 5 * textHeight_;
    fitColumns();
  }
  show();
}

double CColumnsDlg::widthOfColumns() const {
  return edited_.count * edited_.width + (edited_.count - 1) * edited_.gutter;
}

// Keeps count and total and derives the width: 100 with three columns and gutters of 5 gives 90 /
// 3 = 30. Gutters that would use up the whole total are dropped.
void CColumnsDlg::fitColumns() {
  if (edited_.total <= (edited_.count - 1) * edited_.gutter + kTolerance) edited_.gutter = 0;
  edited_.width = (edited_.total - (edited_.count - 1) * edited_.gutter) / edited_.count;
}

bool CColumnsDlg::takeCount() {
  CString typed;
  GetDlgItemText(kCount, typed);
  wchar_t* end = nullptr;
  const long count = std::wcstol(typed, &end, 10);
  // An empty field reads as 0 and so fails the lower bound.
  if (*end == L'\0' && count >= kLeastCount && count <= kMostCount) {
    edited_.count = static_cast<int>(count);
    return true;
  }
  const KxString message = messageText(30191, L"请输入 %d 到 %d 之间的整数");
  KxUiMessageBox(KxString().format(message, kLeastCount, kMostCount), nullptr, MB_ICONEXCLAMATION);
  // Puts the last valid count back before it is selected for typing anew.
  show();
  GetDlgItem(kCount)->SendMessage(EM_SETSEL, 0, -1);
  GetDlgItem(kCount)->SetFocus();
  return false;
}

bool CColumnsDlg::takeLength(int id) {
  // The id must be one of kLengths, as the result is used without a check. The count has its own
  // method.
  const auto* length =
      std::find_if(std::begin(kLengths), std::end(kLengths), [&](const auto& one) { return one.id == id; });
  double& value = edited_.*length->value;
  const bool mayBeNarrow = id == kWidth || id == kTotal;
  // Width and total may not fall below the text height, unless the present value is smaller
  // already. With a height of 5 and a value of 3, the bound is 3, so an untouched field still
  // passes.
  LengthField field{.id = id,
                    .value = value,
                    .least = mayBeNarrow ? std::min(value, textHeight_) : 0,
                    .most = 10000 * textHeight_};
  if (!field.check(*this, rangeMessage(shownLength(field.least), shownLength(field.most)))) return false;
  value = field.value;
  return true;
}

// Answers whether the caller may go on, which is also so for a disabled field.
bool CColumnsDlg::take(int id) {
  if (!GetDlgItem(id)->IsWindowEnabled()) return true;
  if (isChecking_) return false;
  isChecking_ = true;  // a message takes the focus from the field as well
  const ColumnSettings before = edited_;
  const bool isValid = id == kCount ? takeCount() : takeLength(id);
  isChecking_ = false;
  // A field left unchanged doesn't recompute the others.
  if (!isValid || edited_ == before) return isValid;
  // A new count or total changes the width. A new width or gutter changes the total instead, and
  // only in static columns.
  if (id == kCount || id == kTotal)
    fitColumns();
  else if (id != kHeight && edited_.type == KxDbMText::kStaticColumns)
    edited_.total = widthOfColumns();
  show();
  return true;
}

void CColumnsDlg::OnFieldLeft(UINT id) {
  if (isFieldLeftForAnother(*this)) take(static_cast<int>(id));
}

void CColumnsDlg::OnOK() {
  // The field with the focus may hold text that wasn't taken yet. It goes first, because a change
  // taken from another field would call show and overwrite it.
  const int focused = ::GetDlgCtrlID(GetFocus());
  if (focused >= kCount && focused <= kTotal && !take(focused)) return;
  for (int id = kCount; id <= kTotal; ++id)
    if (!take(id)) return;
  settings_ = edited_;
  // The height button doesn't update edited_, so its state is read at the end.
  settings_.hasAutoHeight = isOn(kAutoHeight);
  CExplainedDialog::OnOK();
}
