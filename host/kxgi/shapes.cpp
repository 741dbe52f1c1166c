/*
 * Works out the corners of circles and of the boxes around characters, for whoever draws them.
 */
#include "host/kxgi/shapes.h"

#include <cmath>
#include <numbers>

std::vector<KxGePoint3d> cornersOfCircle(const KxGePoint3d& center, double radius,
                                         const KxGeVector3d& normal) {
  constexpr int kSides = 64;
  // Made once for all circles. Corners are 5.625 degrees apart, number 16 being (0, 1, 0); the
  // first isn't repeated at the end.
  static const std::vector<KxGeVector3d> unit = [] {
    std::vector<KxGeVector3d> corners;
    for (int i = 0; i < kSides; ++i) {
      const double angle = 2 * std::numbers::pi * i / kSides;
      corners.push_back({std::cos(angle), std::sin(angle), 0});
    }
    return corners;
  }();
  const KxGeMatrix3d plane = KxGeMatrix3d::planeToWorld(normal);
  std::vector<KxGePoint3d> corners;
  for (const KxGeVector3d& corner : unit) corners.push_back(center + plane * (corner * radius));
  return corners;
}

TextAxes::TextAxes(const KxGeVector3d& normal, const KxGeVector3d& direction, double height,
                   double widthFactor, double oblique) {
  const KxGeVector3d along = direction.normal() * height;
  right = along * widthFactor;
  // The slant is added along the line and ignores the width factor. Direction x, normal z, height
  // 2, factor 0.5 and 45 degrees give right (1, 0, 0) and up (2, 2, 0).
  up = normal.crossProduct(direction).normal() * height + along * std::tan(oblique);
}

std::array<KxGePoint3d, 4> cornersOfInk(const CharacterBox& box, const KxGePoint3d& start,
                                        const TextAxes& axes) {
  // The axes already contain the height, so the box counts in text heights.
  const auto at = [&](double x, double y) { return start + axes.right * x + axes.up * y; };
  return {at(box.left, box.descent), at(box.right, box.descent), at(box.right, box.ascent),
          at(box.left, box.ascent)};
}
