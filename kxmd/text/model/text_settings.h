#pragma once

#include <optional>

#include "kxbase/string.h"
#include "kxdb/open.h"
#include "kxdb/text_style.h"

// What text gets that is drawn now.
KxString currentTextStyleName();
void setCurrentTextStyleName(const KxString& name);
KxDbObjectId currentTextStyleId();  // null when there is no such style
KxDbObjectPointer<KxDbTextStyleTableRecord> openCurrentTextStyle();
double currentTextSize();
int setCurrentTextSize(double size);
std::optional<double> currentTextRotation();
int setCurrentTextRotation(double angle);
int currentLineSpacingStyle();  // 1 at least, 2 exactly

// Also true inside a viewport of a layout.
bool isModelSpaceCurrent();
