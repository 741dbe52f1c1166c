#pragma once

#include "win/types.h"

// Puts values in the place of names such as %USERPROFILE%; a name without a value stays. Answers the room
// that the whole text needs with its terminator. When that is more than there is, the buffer is left alone.
DWORD ExpandEnvironmentStringsW(LPCWSTR text, LPWSTR buffer, DWORD size);
