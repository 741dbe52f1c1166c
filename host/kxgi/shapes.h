#pragma once

#include <array>
#include <vector>

#include "host/text/metrics.h"
#include "kxbase/geometry.h"

// What drawn shapes consist of, in the coordinates in which they are given.

// A circle is drawn with straight sides.
std::vector<KxGePoint3d> cornersOfCircle(const KxGePoint3d& center, double radius,
                                         const KxGeVector3d& normal);

// How far a line of text reaches to the right and up for its height.
struct TextAxes {
  TextAxes(const KxGeVector3d& normal, const KxGeVector3d& direction, double height, double widthFactor,
           double oblique);

  KxGeVector3d right, up;
};

// The box around the ink of a character.
std::array<KxGePoint3d, 4> cornersOfInk(const CharacterBox& box, const KxGePoint3d& start,
                                        const TextAxes& axes);
