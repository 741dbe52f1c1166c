#pragma once

#include "win/types.h"

struct HMENU__;
using HMENU = HMENU__*;

constexpr UINT MF_STRING = 0x0000;
constexpr UINT MF_GRAYED = 0x0001;
constexpr UINT MF_CHECKED = 0x0008;
constexpr UINT MF_POPUP = 0x0010;
constexpr UINT MF_SEPARATOR = 0x0800;

HMENU CreatePopupMenu();
// With MF_POPUP the id is the handle of a menu, which goes with this one from now on.
BOOL AppendMenuW(HMENU menu, UINT flags, std::uintptr_t id, LPCWSTR text);
BOOL DestroyMenu(HMENU menu);

// Answers the chosen item's id, or 0.
int TrackPopupMenu(HMENU menu, int x, int y);
