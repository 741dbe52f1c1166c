#pragma once

#include "kxbase/string.h"

// What the user wrote about a profile; empty when it has none that can be used.
KxString profileDescription(const KxString& profile);
// Leaves the text as it is then.
void readProfileDescription(const wchar_t* profile, KxString& text);
