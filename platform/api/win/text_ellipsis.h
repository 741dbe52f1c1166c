#pragma once

#include "win/gdi.h"

// For DrawTextW: a text that is too long ends in dots; "&" marks no letter.
constexpr UINT DT_END_ELLIPSIS = 0x8000;
// A path that is too long has them before its last part.
constexpr UINT DT_PATH_ELLIPSIS = 0x4000;
constexpr UINT DT_NOPREFIX = 0x0800;
