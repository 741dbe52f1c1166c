#pragma once

#include "win/types.h"

struct HCURSOR__;
using HCURSOR = HCURSOR__*;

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
