#pragma once

#include "win/controls.h"
#include "win/gdi.h"

struct PAINTSTRUCT {
  HDC hdc = nullptr;
  BOOL fErase = FALSE;
  RECT rcPaint = {};
};

// Between the two a window is painted anew.
HDC BeginPaint(HWND window, PAINTSTRUCT* paint);
BOOL EndPaint(HWND window, const PAINTSTRUCT* paint);
// Draws over what is there.
HDC GetDC(HWND window);
int ReleaseDC(HWND window, HDC context);

// The window is painted once nothing else is left to be done. A part of it is not told from the whole.
BOOL InvalidateRect(HWND window, const RECT* rect, BOOL erase);
BOOL ValidateRect(HWND window, const RECT* rect);
// Paints it now, when it has to be.
BOOL UpdateWindow(HWND window);

constexpr UINT RDW_INVALIDATE = 0x001;
constexpr UINT RDW_ERASE = 0x004;
constexpr UINT RDW_ALLCHILDREN = 0x080;
constexpr UINT RDW_UPDATENOW = 0x100;
constexpr UINT RDW_FRAME = 0x400;
// The window as a whole, whatever the region.
BOOL RedrawWindow(HWND window, const RECT* area, void* region, UINT options);

// The kinds of controls that ask for their colours, as the class library tells them.
constexpr UINT CTLCOLOR_EDIT = 1;
constexpr UINT CTLCOLOR_LISTBOX = 2;
constexpr UINT CTLCOLOR_BTN = 3;
constexpr UINT CTLCOLOR_DLG = 4;
constexpr UINT CTLCOLOR_STATIC = 6;

constexpr UINT ODT_LISTBOX = 2;
constexpr UINT ODT_COMBOBOX = 3;
constexpr UINT ODT_BUTTON = 4;
constexpr UINT ODT_STATIC = 5;
constexpr UINT ODT_LISTVIEW = 102;

constexpr UINT ODA_DRAWENTIRE = 1;

constexpr UINT ODS_SELECTED = 0x01;
constexpr UINT ODS_DISABLED = 0x04;
constexpr UINT ODS_FOCUS = 0x10;

// A part of a control that its owner draws.
struct DRAWITEMSTRUCT {
  UINT CtlType = 0;
  UINT CtlID = 0;
  UINT itemID = 0;
  UINT itemAction = ODA_DRAWENTIRE;
  UINT itemState = 0;
  HWND hwndItem = nullptr;
  HDC hDC = nullptr;
  RECT rcItem = {};
  std::uintptr_t itemData = 0;
};
using LPDRAWITEMSTRUCT = DRAWITEMSTRUCT*;

struct MEASUREITEMSTRUCT {
  UINT CtlType = 0;
  UINT CtlID = 0;
  UINT itemID = 0;
  UINT itemWidth = 0;
  UINT itemHeight = 0;
  std::uintptr_t itemData = 0;
};
using LPMEASUREITEMSTRUCT = MEASUREITEMSTRUCT*;
