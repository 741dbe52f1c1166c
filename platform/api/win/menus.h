#pragma once

#include "win/types.h"

struct HMENU__;
using HMENU = HMENU__*;

constexpr UINT MF_STRING = 0x0000;
constexpr UINT MF_GRAYED = 0x0001;
constexpr UINT MF_DISABLED = 0x0002;  // can't be chosen, but doesn't look so
constexpr UINT MF_CHECKED = 0x0008;
constexpr UINT MF_POPUP = 0x0010;
constexpr UINT MF_SEPARATOR = 0x0800;
constexpr UINT MF_ENABLED = 0x0000;
constexpr UINT MF_UNCHECKED = 0x0000;
constexpr UINT MF_BYCOMMAND = 0x0000;
constexpr UINT MF_BYPOSITION = 0x0400;

// Of a bitmap for an entry of a menu.
struct HGDIOBJ__;

HMENU CreatePopupMenu();
// With MF_POPUP the id is the handle of a menu, which goes with this one from now on.
BOOL AppendMenuW(HMENU menu, UINT flags, std::uintptr_t id, LPCWSTR text);
BOOL DestroyMenu(HMENU menu);

// An entry is named by its id, which is looked for in submenus too, or by its position.
BOOL InsertMenuW(HMENU menu, UINT entry, UINT flags, std::uintptr_t id, LPCWSTR text);
BOOL ModifyMenuW(HMENU menu, UINT entry, UINT flags, std::uintptr_t id, LPCWSTR text);
// With its submenu.
BOOL DeleteMenu(HMENU menu, UINT entry, UINT flags);
// Leaves its submenu to the caller.
BOOL RemoveMenu(HMENU menu, UINT entry, UINT flags);
// Both answer the state that was set before, or -1 when there is no such entry.
int EnableMenuItem(HMENU menu, UINT entry, UINT flags);
int CheckMenuItem(HMENU menu, UINT entry, UINT flags);
// Marks one of several entries, and no other of them.
BOOL CheckMenuRadioItem(HMENU menu, UINT first, UINT last, UINT checked, UINT flags);
BOOL SetMenuItemBitmaps(HMENU menu, UINT entry, UINT flags, HGDIOBJ__* unchecked, HGDIOBJ__* checked);

int GetMenuItemCount(HMENU menu);
HMENU GetSubMenu(HMENU menu, int position);
// All bits are set for a submenu, and when there is no such entry.
UINT GetMenuItemID(HMENU menu, int position);
UINT GetMenuState(HMENU menu, UINT entry, UINT flags);
// Answers the length of the text, which is cut to the room there is.
int GetMenuStringW(HMENU menu, UINT entry, LPWSTR text, int room, UINT flags);

// Answers the chosen item's id, or 0.
int TrackPopupMenu(HMENU menu, int x, int y);
