#pragma once

#include "win/controls.h"

// The list of a combo box, which opens and closes.

constexpr UINT CBN_SELENDCANCEL = 10;

constexpr DWORD CBS_HASSTRINGS = 0x0200;

constexpr UINT CB_SHOWDROPDOWN = 0x014F;
constexpr UINT CB_GETCOMBOBOXINFO = 0x0164;
// Of the entry above the list for -1, else of all in the list.
constexpr UINT CB_SETITEMHEIGHT = 0x0153;
constexpr UINT CB_GETITEMHEIGHT = 0x0154;

constexpr UINT LB_GETITEMRECT = 0x0198;

// The list is a window of its own, with the messages of a list box.
struct COMBOBOXINFO {
  DWORD cbSize = sizeof(COMBOBOXINFO);
  HWND hwndCombo = nullptr;
  HWND hwndList = nullptr;
};
constexpr UINT CB_GETDROPPEDSTATE = 0x0157;
