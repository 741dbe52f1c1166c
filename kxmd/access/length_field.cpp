#include "access/length_field.h"

#include "afx/wnd.h"
#include "kstx/message_box.h"
#include "kxbase/status.h"
#include "kxcore/units.h"

namespace {

constexpr int kCurrent = -1;
constexpr double kTolerance = 1e-10;

}  // namespace

KxString shownLength(double value) {
  KxString text;
  kxdbRToS3(value, kCurrent, kCurrent, text);
  return text;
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
  double length = 0;
  if (kxdbDisToF(typed, kCurrent, &length) != RTNORM) return false;
  const bool isInRange =
      length >= least - kTolerance && (most < least - kTolerance || length <= most + kTolerance);
  if (!isInRange && !(mayBeZero && length == 0)) return false;
  value = length;
  isMixed = false;
  return true;
}

void LengthField::refuse(CWnd& dialog, const KxString& message) const {
  constexpr UINT kExclamation = 0x30;
  KxUiMessageBox(message, nullptr, kExclamation);
  show(dialog);
  CWnd* field = dialog.GetDlgItem(id);
  field->SendMessage(EM_SETSEL, 0, -1);
  field->SetFocus();
}
