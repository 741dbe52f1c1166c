#pragma once

#include "kxbase/string.h"

// Whether a regular expression is found in the text.
bool kxutRegexMatch(const KxString& text, const KxString& expression);
