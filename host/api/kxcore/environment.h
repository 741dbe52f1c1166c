#pragma once

#include "kxbase/string.h"

// A value that the user gave the application from outside. Answers 5100 when there is one.
int kxedGetEnv(const wchar_t* name, KxString& value);
// Whether a feature that only some editions have is offered here; 0 is help on the web.
int kxapDisableFeature(int feature);
