#pragma once

#include "kxbase/string.h"

// The key, in the current user's part of the registry, in which the current profile keeps what a dialog
// remembers.
KxString dialogSettingsPath(const wchar_t* dialog);
