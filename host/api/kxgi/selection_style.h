#pragma once

#include "win/gdi.h"

// How selected objects are drawn.
struct KxGiSelectionStyle {
  static COLORREF defalutHLColor();
};
