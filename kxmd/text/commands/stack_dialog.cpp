#include "text/commands/stack_dialog.h"

#include "access/local_message.h"
#include "kstx/message_box.h"
#include "kxbase/status.h"
#include "kxcore/units.h"
#include "text/commands/auto_stack_dialog.h"
#include "text/model/contents_text.h"
#include "text/model/stack.h"
#include "win/dialog.h"

namespace {

constexpr UINT kTemplate = 40360;
constexpr int kUpper = 40361, kLower = 40362, kStyle = 40363, kPosition = 40364, kSize = 40365,
              kAutoStack = 40367;
constexpr std::wstring_view kSeparators = L"/#^~";
constexpr int kSizes[] = {100, 90, 80, 75, 70, 66, 50};

std::wstring shownText(const KxString& stacked) {
  const KxString plain = unescapePercentSigns(stacked, 0);
  std::wstring text;
  for (std::size_t i = 0; i < plain.view().size(); ++i) {
    if (plain.view()[i] == L'\\' && i + 1 < plain.view().size()) ++i;
    text += plain.view()[i];
  }
  return text;
}

KxString stackedText(const wchar_t* shown) {
  std::wstring text;
  for (const wchar_t c : std::wstring_view(shown)) {
    if (c == L'\\' || c == L';') text += L'\\';
    text += c;
  }
  return escapePercentSigns(text, 0);
}

KxString sizeText(double scale) {
  return KxString().format(L"%d%%", static_cast<int>((scale + 0.005) * 100));
}

}  // namespace

BEGIN_MESSAGE_MAP(CStackDlg, CKxUiDialog)
ON_CBN_SELCHANGE(kPosition, &CStackDlg::OnPosition)
ON_BN_CLICKED(kAutoStack, &CStackDlg::OnAutoStack)
END_MESSAGE_MAP()

CStackDlg::CStackDlg(TextEditorStack& stack, int& position, bool hasOtherStacks, InplaceOptions& options)
    : CKxUiDialog(kTemplate),
      stack_(stack),
      position_(position),
      hasOtherStacks_(hasOtherStacks),
      shownPosition_(position),
      scale_(stack.scale()),
      options_(options) {}

BOOL CStackDlg::OnInitDialog() {
  CKxUiDialog::OnInitDialog();
  SetDlgItemText(kUpper, shownText(stack_.upper()).c_str());
  SetDlgItemText(kLower, shownText(stack_.lower()).c_str());

  styles_.SubclassDlgItem(kStyle, this);
  const KxString fraction = messageText(32601, L"分数");
  for (const KxString& kind : {messageText(32602, L"水平"), messageText(32603, L"斜")})
    styles_.AddString(KxString().format(L"%s(%s)", fraction, kind));
  styles_.AddString(messageText(32604, L"公差"));
  styles_.AddString(messageText(46008, L"Decimal"));
  styles_.loadPictures(64566, 16);
  const std::size_t style = kSeparators.find(stack_.separator());
  styles_.SetCurSel(style == kSeparators.npos ? -1 : static_cast<int>(style));

  positions_.SubclassDlgItem(kPosition, this);
  for (const KxString& place :
       {messageText(32605, L"上"), messageText(32606, L"中"), messageText(32607, L"下")})
    positions_.AddString(place);
  positions_.loadPictures(64567, 24);
  positions_.SetCurSel(position_);

  sizes_.SubclassDlgItem(kSize, this);
  for (const int size : kSizes) sizes_.AddString(KxString().format(L"%d%%", size));
  sizes_.SetWindowText(sizeText(scale_));
  explainControls();
  return TRUE;
}

void CStackDlg::explainControls() {
  const struct {
    int id;
    KxString text;
  } explained[] = {
      {kUpper,
       messageText(46001, L"Edits the number in the upper part or first half of a stacked fraction.")},
      {kLower,
       messageText(46002, L"Edits the number in the lower part or second half of a stacked fraction.")},
      {kStyle, messageText(46003,
                           L"Specifies a style format for stacked text:horizontalfraction,diagonal "
                           L"fraction,tolerance,and decimal.")},
      {kPosition, messageText(46004,
                              L"Specifies a style format for stacked text:horizontal fraction,diagonal "
                              L"fraction,tolerance,and decimal.")},
      {kSize, messageText(46005,
                          L"Controls the size of the stacked text as a percentageof the size of the "
                          L"current   text style (from 25 to 125 percent).")},
      {kAutoStack,
       messageText(46007,
                   L"Displays the AutoStack Properties dialog box.AutoStack only stacks numeric "
                   L"characters  immediately before and after the carat,slash,and pound characters.To "
                   L"stack nonnumeric characters,or text that includes  spaces,select the text and "
                   L"choose Stack from the text editor shortcut menu.")},
  };
  tips_.Create(this);
  for (const auto& control : explained) tips_.AddTool(GetDlgItem(control.id), control.text);
  tips_.Activate(TRUE);
}

BOOL CStackDlg::PreTranslateMessage(MSG* message) {
  if (tips_.m_hWnd) tips_.RelayEvent(message);
  return CKxUiDialog::PreTranslateMessage(message);
}

void CStackDlg::OnPosition() {
  constexpr UINT kYesNoQuestion = 0x24;
  const bool isWanted =
      !hasOtherStacks_ ||
      KxUiMessageBox(messageText(32608, L"改变堆栈对齐方式将影响该对象的所有堆栈，是否如此？"), nullptr,
                     kYesNoQuestion) == IDYES;
  if (isWanted) shownPosition_ = positions_.GetCurSel();
  positions_.SetCurSel(shownPosition_);
}

void CStackDlg::OnAutoStack() { CAutoStackDlg(options_).DoModal(); }

bool CStackDlg::takeSize() {
  CString typed;
  sizes_.GetWindowText(typed);
  if (std::wstring_view(typed) == sizeText(scale_).view()) return true;
  std::wstring number(typed);
  if (const std::size_t sign = number.find(L'%'); sign != number.npos) number.resize(sign);
  double size = 0;
  constexpr double kTolerance = 1e-10;
  if (kxdbDisToF(number.c_str(), -1, &size) == RTNORM && size >= 25 - kTolerance &&
      size <= 125 + kTolerance) {
    scale_ = size / 100;
    return true;
  }
  KxUiMessageBox(messageText(32609, L"Please provide a scale factor within the range of 25 and 125."),
                 nullptr, 0x30);
  sizes_.SetWindowText(sizeText(scale_));
  sizes_.SetFocus();
  return false;
}

// A text that wasn't changed keeps its fields.
void CStackDlg::OnOK() {
  if (!takeSize()) return;
  position_ = shownPosition_;
  const int style = styles_.GetCurSel();
  if (style >= 0) stack_.setSeparator(kSeparators[static_cast<std::size_t>(style)]);
  if (stack_.separator() != L'~') stack_.setDecimalChar(L'.');
  CString upper, lower;
  GetDlgItemText(kUpper, upper);
  GetDlgItemText(kLower, lower);
  if (upper != shownText(stack_.upper()).c_str()) stack_.setUpper(stackedText(upper));
  if (lower != shownText(stack_.lower()).c_str()) stack_.setLower(stackedText(lower));
  stack_.setScale(scale_);
  CKxUiDialog::OnOK();
}
