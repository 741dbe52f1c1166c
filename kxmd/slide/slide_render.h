#pragma once

#include "slide/slide.h"
#include "win/gdi.h"

// Draws a slide as large as the rectangle lets it be, in its middle. False when there is nothing to draw.
bool renderSlideToDC(HDC context, const RECT& rectangle, const SlideRecordList& records, double highX,
                     double highY);
