#pragma once

#include <memory>

#include "kxdb/text.h"

// An empty line below the last one and like it; null when that is gone.
std::unique_ptr<KxDbText> makeNextLineText(KxDbObjectId last);
// The settings that the current text style gives any line.
void takeStyleShape(KxDbText& text, const KxString& styleName);
