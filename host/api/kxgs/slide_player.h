#pragma once

#include "kxdb/color.h"
#include "win/types.h"

// Is told what a view shows, in pixels of its window.
class KxGsSlidePlayer {
 public:
  virtual ~KxGsSlidePlayer();
  // Of all that follows.
  virtual void setColor(const KxCmEntityColor& color) = 0;
  virtual void addPolyline(int count, const POINT* points, bool closed) = 0;
  virtual void addFilledPolygon(int count, const POINT* points, bool filled) = 0;
};
