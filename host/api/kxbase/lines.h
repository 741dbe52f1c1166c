#pragma once

#include "kxbase/geometry.h"

struct KxGePlane {
  KxGePoint3d point;
  KxGeVector3d normal;
};

// Without an end on either side.
struct KxGeLine3d {
  KxGePoint3d point;
  KxGeVector3d direction;

  static KxGeLine3d through(const KxGePoint3d& a, const KxGePoint3d& b) { return {a, b - a}; }

  // False for lines that are parallel or pass each other.
  bool intersectWith(const KxGeLine3d& other, KxGePoint3d& meeting,
                     const KxGeTol& tol = KxGeContext::gTol) const;
  KxGePoint3d closestPointTo(const KxGePoint3d& beside) const;
};

// Angles go against the clock, the end above the start.
struct KxGeCircArc {
  KxGePoint3d center;
  double radius = 0;
  double startAngle = 0;
  double endAngle = 0;

  // In the plane of the points. The bulge is the tangent of a quarter of the angle, below 0 with the clock;
  // the arc then starts at the second point.
  static KxGeCircArc ofBulge(const KxGePoint2d& from, const KxGePoint2d& to, double bulge);
};

// The direction in the XY plane, from 0 to 2 pi.
double kxutAngle(const KxGePoint2d& from, const KxGePoint2d& to);
