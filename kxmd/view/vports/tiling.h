#pragma once

#include <optional>

#include "kxbase/array.h"
#include "kxbase/geometry.h"

// A viewport's place: in the display of model space, from 0 to 1, or on the paper of a layout.
struct VportsRectangle {
  KxGePoint2d lowerLeft;
  KxGePoint2d upperRight;

  friend bool operator==(const VportsRectangle&, const VportsRectangle&) = default;
};

// Divide a rectangle into viewports with a gap between them. All answer false when it is too small for that,
// and leave the tiles alone that an unknown arrangement has.
bool splitTwo(const VportsRectangle& area, int arrangement, double gap, VportsRectangle (&tiles)[2]);
bool tileThree(const VportsRectangle& area, int arrangement, double gap, VportsRectangle (&tiles)[3]);
bool tileFour(const VportsRectangle& area, int arrangement, double gap, VportsRectangle (&tiles)[4]);
// One to four tiles; none when the rectangle is too small.
KxArray<VportsRectangle> divideArea(const VportsRectangle& area, int tileCount, int arrangement, double gap);

// The rectangle that two viewports fill together, when they do.
std::optional<VportsRectangle> joinedRectangle(const VportsRectangle& dominant, const VportsRectangle& other,
                                               double tolerance = KxGeTol().equalPoint);
