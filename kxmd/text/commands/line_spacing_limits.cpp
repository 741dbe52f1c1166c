/*
 * Keeps the distance between lines within 0.25 to 4 times the normal step and tells the user the
 * range when it is not. With a text height of 3 the step is 5, so the distance may run from 1.25
 * to 20.
 */
#include "text/commands/line_spacing_limits.h"

#include "access/complain.h"
#include "access/local_message.h"
#include "access/replace_text.h"
#include "dialogs/length_field.h"
#include "kxcore/units.h"

namespace {

void printLimits(double textHeight) {
  KxString limits = messageText(31304, L"请指定一个介于 %1 (%2x) 和 %3 (%4x)(闭区间)之间值作为行距。");
  limits = replaceAllText(limits, L"%1", shownLength(lineStep(textHeight) * kLeastLineSpacing));
  limits = replaceAllText(limits, L"%2", L"0.25");
  limits = replaceAllText(limits, L"%3", shownLength(lineStep(textHeight) * kMostLineSpacing));
  limits = replaceAllText(limits, L"%4", L"4");
  complain(L"\n%s", limits);
}

}  // namespace

double lineSpacingLimit(double textHeight, double factor) {
  double limit = lineStep(textHeight) * factor;
  // Reading the shown text back gives the limit with its displayed rounding, so a user may type
  // exactly what the message printed.
  kxdbDisToF(shownLength(limit), -1, &limit);
  return limit;
}

bool checkLineSpacingDistance(double distance, double textHeight) {
  // The text height must not be zero, as the step divides here.
  const double factor = distance / lineStep(textHeight);
  const bool isTooLittle =
      factor < kLeastLineSpacing && distance < lineSpacingLimit(textHeight, kLeastLineSpacing) - 1e-16;
  // Both tests must fail for a refusal. At height 1 the upper limit is 6.66667; if shown as
  // 6.6667, typing that gives a factor just above 4 but is still accepted.
  const bool isTooMuch =
      factor > kMostLineSpacing && distance > lineSpacingLimit(textHeight, kMostLineSpacing) + 1e-16;
  if (isTooLittle || isTooMuch) printLimits(textHeight);
  return !isTooLittle && !isTooMuch;
}
