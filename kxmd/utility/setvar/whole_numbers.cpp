#include <cwchar>
#include <limits>

#include "access/complain.h"
#include "access/local_message.h"
#include "access/variables.h"
#include "kstx/task_dialog.h"
#include "kxbase/status.h"
#include "kxcore/app_services.h"
#include "kxcore/prompts.h"
#include "utility/setvar/setvar.h"
#include "utility/setvar/variable_kinds.h"

namespace {

constexpr int kNoRules = 8;

// The host names the range of a variable as "0_2".
bool parseRangeMessage(const KxString& text, int& least, int& most) {
  const std::wstring all(text.view());
  const std::size_t middle = all.find(L'_');
  if (middle == all.npos) return false;
  least = static_cast<int>(std::wcstol(all.c_str(), nullptr, 10));
  most = static_cast<int>(std::wcstol(all.c_str() + middle + 1, nullptr, 10));
  return true;
}

// Lights need to know how long things are.
bool confirmUnitless() {
  CKxUiTaskDialog dialog;
  dialog.SetWindowTitle(messageText(31946, L"Lighting - Insert Units"));
  dialog.SetMainIcon(kTaskWarningIcon);
  dialog.SetMainInstruction(messageText(31947,
                                        L"When the insertion scale is set to Unitless, photometric lights "
                                        L"might not render as expected. What do "
                                        L"you want to do?"));
  dialog.SetContent(messageText(
      31948,
      L"Photometric lighting calculates the effect of light on the scene using real, physical values. When "
      L"Insert Units is set to Unitless, the calculations can be unpredictable and will not reflect "
      L"real-world "
      L"scenarios."));
  dialog.SetOptions(kTaskMayCancel | kTaskUsesLinks);
  dialog.AddCommandLink(1, messageText(31945, L"Continue"));
  dialog.SetCommonButtons(kTaskCancel);
  return dialog.DoModal() == 1;
}

enum class CubePlace { Fine, Unknown, NoViewport };

// Where the cube isn't shown everywhere, a layout shows it in its viewports only.
CubePlace cubePlace() {
  constexpr int kFirstViewport = 2;
  const auto* services = KxDbHostAppServices::cast(kxdbHostApplicationServices());
  if (!services || services->showsCubeEverywhere()) return CubePlace::Fine;
  if (!services->workingDatabase()) return CubePlace::Unknown;
  if (integerVariable(L"TILEMODE").value_or(1) != 0) return CubePlace::Fine;
  return integerVariable(L"CVPORT").value_or(0) >= kFirstViewport ? CubePlace::Fine : CubePlace::NoViewport;
}

}  // namespace

bool CVrCmdSetvar::explainRange(const KxString& refusal) const {
  int least = 0, most = 0;
  const bool isOutside = parseRangeMessage(refusal, least, most) && most > least &&
                         (value_.integer < least || value_.integer > most);
  if (!isOutside) return false;
  if (least == 0 && most == 1)
    complain(messageText(31939, L"\n仅需要 0 或 1."));
  else
    complain(messageText(31912, L"\n需要 %d 和 %d 之间的整数."), least, most);
  kxedEatCommandThroat();
  return true;
}

CVrCmdSetvar::State CVrCmdSetvar::askShort() {
  const KnownRange* range = knownIntRange(name_.view());
  const bool takesOther = name_ == L"FRAME";
  kxedInitGet(takesOther ? RSG_OTHER : kNoRules, nullptr);
  short number = 0;
  const int status = range ? kxedGetIntInRange(usualPrompt(), range->least, range->most, value_.integer)
                           : kxedGetShort(usualPrompt(), number);
  if (name_ == L"NAVVCUBEDISPLAY" && status == RTNORM) {
    const CubePlace place = cubePlace();
    if (place == CubePlace::NoViewport) refuse();
    if (place != CubePlace::Fine) return State::Done;
  }
  if (status != RTNORM && !(status == RTKWORD && takesOther)) return State::Done;
  if (!range) value_.integer = number;
  if (status == RTKWORD) value_.integer = std::numeric_limits<short>::min();
  if (name_ == L"INSUNITS" && value_.integer == 0 && !confirmUnitless()) {
    refuse();
    return State::Done;
  }
  KxString refusal;
  if (set(&refusal)) return State::Done;
  if (explainRange(refusal)) return State::Short;
  refuse();
  return State::Done;
}

CVrCmdSetvar::State CVrCmdSetvar::askLong() {
  using Limits = std::numeric_limits<int>;
  const KnownRange* range = knownIntRange(name_.view());
  kxedInitGet(kNoRules, nullptr);
  if (kxedGetIntInRange(usualPrompt(), range ? range->least : Limits::min(),
                        range ? range->most : Limits::max(), value_.integer) != RTNORM)
    return State::Done;
  if (value_.integer < 0) {
    complain(messageText(31913, L"\n需要整数值."));
    return State::Long;
  }
  return setOrRefuse();
}
