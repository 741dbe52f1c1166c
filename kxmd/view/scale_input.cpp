/*
 * Splits a typed scale into its number and an optional X or XP, in capitals or not.
 */
#include "view/scale_input.h"

#include "kxbase/status.h"
#include "kxcore/units.h"

int parseScaleInput(const wchar_t* text, double& value) {
  const KxString upper = KxString(text).makeUpper();
  std::wstring_view number = upper.view();
  int mode = kLimitsScale;
  const std::size_t x = number.find(L'X');
  // 2XP splits into 2 and XP, while 2XY is refused. A leading X leaves no number to split off.
  if (x != 0 && x != std::wstring_view::npos) {
    const std::wstring_view unit = number.substr(x);
    if (unit != L"X" && unit != L"XP") return kNoScale;
    mode = unit == L"X" ? kViewScale : kPaperScale;
    number = number.substr(0, x);
  }
  return kxdbDisToF(KxString(number), 0, &value) == RTNORM ? mode : kNoScale;
}
