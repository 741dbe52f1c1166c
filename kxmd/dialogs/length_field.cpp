#include "dialogs/length_field.h"

#include "access/local_message.h"
#include "access/replace_text.h"
#include "afx/wnd.h"
#include "kstx/message_box.h"
#include "kxbase/status.h"
#include "kxcore/units.h"
#include "win/dialog.h"

namespace {

constexpr int kCurrent = -1;
constexpr double kTolerance = 1e-10;

// The message and the way back to the field take the focus from others, which aren't checked then.
struct Refusal {
  Refusal() { isUnderWay = true; }
  ~Refusal() { isUnderWay = false; }
  Refusal(const Refusal&) = delete;
  Refusal& operator=(const Refusal&) = delete;

  static inline bool isUnderWay = false;
};

}  // namespace

KxString shownLength(double value) {
  KxString text;
  kxdbRToS3(value, kCurrent, kCurrent, text);
  return text;
}

bool readLength(const wchar_t* text, double& value) { return kxdbDisToF(text, kCurrent, &value) == RTNORM; }

KxString rangeMessage(const KxString& least, const KxString& most) {
  return KxString().format(messageText(32807, L"Please provide a value within the range of %s and %s."),
                           least, most);
}

KxString numberBetweenMessage(const KxString& least, const KxString& most) {
  const KxString message = messageText(61715, L"请输入 %1 到 %2 之间的数。");
  return replaceAllText(replaceAllText(message, L"%1", least), L"%2", most);
}

bool isFieldLeftForAnother(const CWnd& dialog) {
  const HWND next = GetFocus();
  return IsChild(dialog.m_hWnd, next) && GetDlgCtrlID(next) != IDCANCEL;
}

void LengthField::show(CWnd& dialog) const { dialog.SetDlgItemText(id, shown()); }

bool LengthField::isUntouched(const CWnd& dialog) const {
  CString typed;
  dialog.GetDlgItemText(id, typed);
  return std::wstring_view(typed) == shown().view();
}

bool LengthField::take(const CWnd& dialog) {
  if (isUntouched(dialog)) return true;
  CString typed;
  dialog.GetDlgItemText(id, typed);
  double number = 0;
  if (!read(typed, number)) return false;
  const bool isInRange =
      number >= least - kTolerance && (most < least - kTolerance || number <= most + kTolerance);
  if (!isInRange && !(mayBeZero && number == 0)) return false;
  value = number;
  isMixed = false;
  return true;
}

bool LengthField::check(CWnd& dialog, const KxString& message) {
  if (Refusal::isUnderWay) return false;
  if (take(dialog)) {
    show(dialog);
    return true;
  }
  const Refusal refusal;
  KxUiMessageBox(message, nullptr, MB_ICONEXCLAMATION);
  show(dialog);
  CWnd* field = dialog.GetDlgItem(id);
  field->SendMessage(EM_SETSEL, 0, -1);
  field->SetFocus();
  return false;
}
