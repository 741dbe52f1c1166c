/*
 * Names the handle with all bits set, which FindFirstFileW answers instead of null.
 */
#pragma once

#include "win/types.h"

inline const HANDLE INVALID_HANDLE_VALUE = reinterpret_cast<HANDLE>(~std::uintptr_t{0});
