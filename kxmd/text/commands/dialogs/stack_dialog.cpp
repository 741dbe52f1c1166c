/*
 * Edits one stack: its two texts, its separator and its scale, and with them the position that all
 * stacks of the text share. The controls are filled in OnInitDialog and written back in OnOK after
 * the size has passed its check, so Cancel leaves the stack and the position alone. Texts lose
 * their escapes in shownText on the way to the fields and get them again in stackedText. The
 * dialog for automatic stacking works on options_ directly, so what was accepted there stays even
 * if this dialog is cancelled.
 */
#include "text/commands/dialogs/stack_dialog.h"

#include "access/local_message.h"
#include "kstx/message_box.h"
#include "text/commands/dialogs/auto_stack_dialog.h"
#include "text/model/contents_text.h"
#include "text/model/stack.h"
#include "win/dialog.h"

namespace {

constexpr UINT kTemplate = 40360;
constexpr int kUpper = 40361, kLower = 40362, kStyle = 40363, kPosition = 40364, kSize = 40365,
              kAutoStack = 40367;
// In the order of the entries in the style box, so that an index there is an index here: 0 is the
// slash and 3 the tilde.
constexpr std::wstring_view kSeparators = L"/#^~";
constexpr int kSizes[] = {100, 90, 80, 75, 70, 66, 50};

std::wstring shownText(const KxString& stacked) {
  const KxString plain = unescapePercentSigns(stacked, 0);
  std::wstring text;
  for (std::size_t i = 0; i < plain.view().size(); ++i) {
    // Skips the backslash and takes the next character whatever it is, so a\;b is shown as a;b and
    // a double backslash as one. A single backslash at the very end has nothing to escape and
    // stays.
    if (plain.view()[i] == L'\\' && i + 1 < plain.view().size()) ++i;
    text += plain.view()[i];
  }
  return text;
}

KxString stackedText(const wchar_t* shown) {
  std::wstring text;
  for (const wchar_t c : std::wstring_view(shown)) {
    // The counterpart of shownText: 1;2 becomes 1\;2. Percent signs follow in a step of their own,
    // the reverse of the order there.
    if (c == L'\\' || c == L';') text += L'\\';
    text += c;
  }
  return escapePercentSigns(text, 0);
}

KxString sizeText(double scale) {
  // The cast cuts off decimals, so half a percent is added to round. 0.29 * 100 comes out just
  // below 29 and would be shown as 28%; with the addition it is 29.5 and gives 29%.
  return KxString().format(L"%d%%", static_cast<int>((scale + 0.005) * 100));
}
bool readSize(const wchar_t* typed, double& scale) {
  const std::wstring_view text = typed;
  // Drops the percent sign and what follows it, so 80% and 80 both give 0.8. Without a sign, find
  // gives npos and substr takes the whole text.
  if (!readLength(std::wstring(text.substr(0, text.find(L'%'))).c_str(), scale)) return false;
  scale /= 100;
  return true;
}

constexpr ControlTip kTips[] = {
    {kUpper, 46001, L"Edits the number in the upper part or first half of a stacked fraction."},
    {kLower, 46002, L"Edits the number in the lower part or second half of a stacked fraction."},
    {kStyle, 46003,
     L"Specifies a style format for stacked text:horizontalfraction,diagonal fraction,tolerance,and "
     L"decimal."},
    {kPosition, 46004,
     L"Specifies a style format for stacked text:horizontal fraction,diagonal fraction,tolerance,and "
     L"decimal."},
    {kSize, 46005,
     L"Controls the size of the stacked text as a percentageof the size of the current   text style (from 25 "
     L"to 125 percent)."},
    {kAutoStack, 46007,
     L"Displays the AutoStack Properties dialog box.AutoStack only stacks numeric characters  immediately "
     L"before and after the carat,slash,and pound characters.To stack nonnumeric characters,or text that "
     L"includes  spaces,select the text and choose Stack from the text editor shortcut menu."},
};

}  // namespace

BEGIN_MESSAGE_MAP(CStackDlg, CExplainedDialog)
ON_CBN_SELCHANGE(kPosition, &CStackDlg::OnPosition)
ON_BN_CLICKED(kAutoStack, &CStackDlg::OnAutoStack)
END_MESSAGE_MAP()

CStackDlg::CStackDlg(TextEditorStack& stack, int& position, bool hasOtherStacks, InplaceOptions& options)
    : CExplainedDialog(kTemplate),
      stack_(stack),
      position_(position),
      hasOtherStacks_(hasOtherStacks),
      shownPosition_(position),
      size_{.id = kSize,
            .value = stack.scale(),
            .least = 0.25,
            .most = 1.25,
            .write = sizeText,
            .read = readSize},
      options_(options) {}

BOOL CStackDlg::OnInitDialog() {
  CExplainedDialog::OnInitDialog();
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
  // A separator that isn't in the list leaves the box without a selection, and OnOK then keeps
  // that separator.
  styles_.SetCurSel(style == kSeparators.npos ? -1 : static_cast<int>(style));

  positions_.SubclassDlgItem(kPosition, this);
  for (const KxString& place :
       {messageText(32605, L"上"), messageText(32606, L"中"), messageText(32607, L"下")})
    positions_.AddString(place);
  positions_.loadPictures(64567, 24);
  positions_.SetCurSel(position_);

  sizes_.SubclassDlgItem(kSize, this);
  for (const int size : kSizes) sizes_.AddString(KxString().format(L"%d%%", size));
  size_.show(*this);
  explainControls(kTips);
  return TRUE;
}

void CStackDlg::OnPosition() {
  // The user is asked only if other stacks would move along with this one.
  const bool isWanted =
      !hasOtherStacks_ ||
      KxUiMessageBox(messageText(32608, L"改变堆栈对齐方式将影响该对象的所有堆栈，是否如此？"), nullptr,
                     MB_YESNO | MB_ICONQUESTION) == IDYES;
  if (isWanted) shownPosition_ = positions_.GetCurSel();
  // After a refusal this puts the box back to the last accepted position. After consent it changes
  // nothing.
  positions_.SetCurSel(shownPosition_);
}

void CStackDlg::OnAutoStack() { CAutoStackDlg(options_).DoModal(); }

// A text that wasn't changed keeps its fields.
void CStackDlg::OnOK() {
  if (!size_.check(*this,
                   messageText(32609, L"Please provide a scale factor within the range of 25 and 125.")))
    return;
  position_ = shownPosition_;
  const int style = styles_.GetCurSel();
  // Has to come before the decimal character, which depends on the separator just chosen.
  if (style >= 0) stack_.setSeparator(kSeparators[static_cast<std::size_t>(style)]);
  if (stack_.separator() != L'~') stack_.setDecimalChar(L'.');
  CString upper, lower;
  GetDlgItemText(kUpper, upper);
  GetDlgItemText(kLower, lower);
  // Compared in the form shown, because a stored a\;b differs from its field a;b even when nobody
  // has touched it.
  if (upper != shownText(stack_.upper()).c_str()) stack_.setUpper(stackedText(upper));
  if (lower != shownText(stack_.lower()).c_str()) stack_.setLower(stackedText(lower));
  stack_.setScale(size_.value);
  CExplainedDialog::OnOK();
}
