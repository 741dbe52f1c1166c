#pragma once

#include "kxdb/color.h"
#include "win/gdi.h"

// Colours of the screen as colours of drawings, and back.

inline KxCmColor colorFromScreen(COLORREF shown) {
  KxCmColor color;
  color.setRGB(GetRValue(shown), GetGValue(shown), GetBValue(shown));
  return color;
}

// Of a colour that has parts of its own, and no index.
inline COLORREF colorOnScreen(const KxCmEntityColor& color) {
  return RGB(color.red(), color.green(), color.blue());
}
