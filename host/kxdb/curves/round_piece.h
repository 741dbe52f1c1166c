#pragma once

#include <numbers>

#include "kxdb/curves.h"

constexpr double kFullTurn = 2 * std::numbers::pi;

// An arc whose parameter is the angle from the x axis that its plane has by itself.
inline KxDbCurvePiece roundPiece(const KxGePoint3d& center, double radius, const KxGeVector3d& normal,
                                 double start, double end) {
  const KxGeMatrix3d plane = KxGeMatrix3d::planeToWorld(normal);
  return {.start = start,
          .end = end,
          .origin = center,
          .u = plane * KxGeVector3d::kXAxis * radius,
          .v = plane * KxGeVector3d::kYAxis * radius,
          .turn = 1};
}

// How far an arc goes against the clock from one angle to another: above 0, and at most a full turn.
inline double turnBetween(double start, double end) {
  const double turn = std::fmod(end - start, kFullTurn);
  return turn > 0 ? turn : turn + kFullTurn;
}

// The side of a flat shape that was in front: a mirrored one lies on its back, so that it goes on in the same
// direction.
inline KxGeVector3d transformedNormal(const KxGeMatrix3d& transform, const KxGeVector3d& normal) {
  const KxGeMatrix3d plane = KxGeMatrix3d::planeToWorld(normal);
  return (transform * (plane * KxGeVector3d::kXAxis))
      .crossProduct(transform * (plane * KxGeVector3d::kYAxis))
      .normal();
}
