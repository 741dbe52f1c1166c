#pragma once

#include "kxbase/string.h"

// What a text command tells first: the current style and the height that new text will have.
void showTextBanner(const KxString& styleName, const KxString& justification);
void showMTextBanner();
