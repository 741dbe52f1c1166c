#pragma once

#include "win/types.h"

struct HCURSOR__;
using HCURSOR = HCURSOR__*;

// The system's own cursors.
constexpr UINT IDC_ARROW = 32512;
constexpr UINT IDC_IBEAM = 32513;
constexpr UINT IDC_SIZEWE = 32644;
constexpr UINT IDC_SIZENS = 32645;

HCURSOR LoadCursorW(HINSTANCE module, UINT id);
// Answers the cursor that was shown before.
HCURSOR SetCursor(HCURSOR cursor);

constexpr DWORD TME_HOVER = 1;
constexpr DWORD TME_LEAVE = 2;

struct TRACKMOUSEEVENT {
  DWORD cbSize;
  DWORD dwFlags;
  HWND hwndTrack;
  DWORD dwHoverTime;
};
BOOL TrackMouseEvent(TRACKMOUSEEVENT* event);
