#pragma once

#include "kxbase/array.h"
#include "kxbase/string.h"

enum class ApplicationUse { LoadNow, LoadAtStart };

// Lets the user choose application files, and appends them.
void chooseApplicationFiles(KxArray<KxString>& chosen, ApplicationUse use);
