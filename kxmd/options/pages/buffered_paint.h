#pragma once

#include <functional>

#include "afx/wnd.h"

// Paints a window on a bitmap first and then at once. The drawing begins on an area of one colour.
void paintBuffered(CWnd& window, COLORREF background, const std::function<void(CDC&, const CRect&)>& draw);

// A rectangle without a filling, from its left upper corner and round to it again.
void drawOutline(CDC& context, const CRect& place, int penStyle, int penWidth, COLORREF color);
