/*
 * Prints one line on the current text style and the height of new text. Both functions get that
 * height from newTextHeight(), which works it out from the style, the current text size and the
 * annotation scale.
 */
#include "text/model/text_banners.h"

#include "access/annotation.h"
#include "access/local_message.h"
#include "kxcore/print.h"
#include "kxcore/units.h"
#include "text/model/text_settings.h"
#include "text/model/text_styles.h"
#include "text/model/tolerance.h"

namespace {

KxString newTextHeight(const KxString& styleName) {
  double height = textStyleFixedHeight(styleName);
  // A style height of zero means that the style fixes none.
  if (isZero(height)) height = currentTextSize();
  // In model space an annotative height is scaled up to look right at the current scale, so 2.5 at
  // a scale of 0.01 becomes 250.
  if (isTextStyleAnnotative(styleName) && isModelSpaceCurrent()) height /= currentAnnotationScale();
  KxString text;
  kxdbRToS3(height, -1, -1, text);
  return text;
}

}  // namespace

void showTextBanner(const KxString& styleName, const KxString& justification) {
  const KxString current = currentTextStyleName();
  const KxString annotative =
      isTextStyleAnnotative(current) ? messageText(31102, L"Yes") : messageText(31103, L"No");
  // Whatever text messageText() answers has to take four strings in the order of these arguments.
  kxutPrintf(
      messageText(31121, L"\nCurrent text style:  %s  Text height:  %s  Annotative:  %s  Justify:  %s\n"),
      current, newTextHeight(styleName), annotative, justification);
}

void showMTextBanner() {
  const KxString current = currentTextStyleName();
  const KxString annotative =
      isTextStyleAnnotative(current) ? messageText(31102, L"是") : messageText(31103, L"否");
  kxutPrintf(messageText(31101, L"\n当前文字样式:  “%s”  文字高度:  %s  注释性:  %s\n"), current,
             newTextHeight(current), annotative);
}
