/*
 * Reads and sets the current text defaults through system variables, so nothing is cached here and
 * a changed variable counts at the next call. The current style is found by its name each time.
 */
#include "text/model/text_settings.h"

#include "access/variables.h"
#include "kxbase/status.h"
#include "text/model/text_styles.h"

KxString currentTextStyleName() { return textVariable(L"TEXTSTYLE").value_or(L""); }

void setCurrentTextStyleName(const KxString& name) { setTextVariable(L"TEXTSTYLE", name); }

KxDbObjectId currentTextStyleId() {
  const auto style = openCurrentTextStyle();
  return style ? style->objectId() : KxDbObjectId();
}

KxDbObjectPointer<KxDbTextStyleTableRecord> openCurrentTextStyle() {
  return openTextStyle(currentTextStyleName());
}

double currentTextSize() { return realVariable(L"TEXTSIZE").value_or(0); }
int setCurrentTextSize(double size) { return setRealVariable(L"TEXTSIZE", size); }
std::optional<double> currentTextRotation() { return realVariable(L"TEXTROTATE"); }
int setCurrentTextRotation(double angle) { return setRealVariable(L"TEXTROTATE", angle); }

// Every value but 2, also a missing one, counts as 1.
int currentLineSpacingStyle() { return integerVariable(L"TSPACETYPE") == 2 ? 2 : 1; }

bool isModelSpaceCurrent() {
  constexpr int kPaper = 1;
  // With TILEMODE 0, CVPORT 1 is the paper itself; a higher number is a viewport, which counts as
  // model space.
  return integerVariable(L"TILEMODE") != 0 || integerVariable(L"CVPORT") != kPaper;
}
