#pragma once

#include "slide/slide.h"

// The part of a slide that can be seen; its edges belong to it.
struct SlideArea {
  LONG xMin = 0;
  LONG yMin = 0;
  LONG xMax = 0;
  LONG yMax = 0;
};

enum ClipResult { kNothingVisible = 0, kUnchanged = 1, kClipped = 2 };
ClipResult clipSegmentToRect(const SlideArea& area, LONG& x1, LONG& y1, LONG& x2, LONG& y2);

// The visible parts of a fill take its place in the list; false when there are none.
bool clipPolygonRecordToRect(SlideRecordList& records, int index, const SlideArea& area);

// Turns the pixels of a window into points of a slide of this part of it, and leaves out what lies outside.
void fitSlideRecordsToView(SlideRecordList& records, LONG left, LONG top, LONG width, LONG height);
