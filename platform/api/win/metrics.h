#pragma once

#include "win/gdi.h"

constexpr int SM_CXSCREEN = 0;
constexpr int SM_CYSCREEN = 1;
constexpr int SM_CXVSCROLL = 2;
constexpr int SM_CYHSCROLL = 3;
constexpr int SM_CYCAPTION = 4;
constexpr int SM_CXBORDER = 5;
constexpr int SM_CYBORDER = 6;
constexpr int SM_CXICON = 11;
constexpr int SM_CYICON = 12;
constexpr int SM_CXSIZEFRAME = 32;  // of a window whose size the user can change
constexpr int SM_CYSIZEFRAME = 33;
constexpr int SM_CXDOUBLECLK = 36;  // in which the clicks of a double click lie
constexpr int SM_CYDOUBLECLK = 37;
constexpr int SM_CXSMICON = 49;
constexpr int SM_CYSMICON = 50;

// The measures of the screen and of what every window has, in pixels.
int GetSystemMetrics(int measure);

// The font of the texts below icons on the desktop, as a LOGFONTW.
constexpr UINT SPI_GETICONTITLELOGFONT = 0x001F;
// Answers whether there is such a setting.
BOOL SystemParametersInfoW(UINT setting, UINT size, void* value, UINT options);
