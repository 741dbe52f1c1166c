#pragma once

#include <vector>

#include "kxbase/geometry.h"
#include "kxdb/entity.h"

// Of the circle that a free orbit is steered with, in a view of this size. Its four handles are smaller by
// the factor below.
double arcBallRadius(double viewWidth, double viewHeight);
constexpr double kHandlesPerArcBall = 20;

// Helps to steer an orbit: the arc-ball with its handles, and a compass of rings around the axes of the
// user's coordinate system. It is shown in front of a drawing and never part of one.
class KxOrbitCtrl : public KxDbEntity {
 public:
  bool showCompass = false;
  bool showArcBall = false;

 protected:
  unsigned subSetAttributes(KxGiSubEntityTraits* traits) override;
  bool subWorldDraw(KxGiWorldDraw* draw) override;
  void subViewportDraw(KxGiViewportDraw* draw) override;

 private:
  struct Axis {
    KxGeVector3d direction;
    std::vector<std::vector<KxGePoint2d>> letter;  // lines, in its own half height
  };

  void drawCompass(KxGiViewportDraw& draw, const KxGePoint3d& viewCentre, double radius);
  void drawRing(KxGiViewportDraw& draw, const KxGeVector3d& normal, double radius) const;
  void drawLetter(KxGiViewportDraw& draw, const Axis& axis, double radius) const;

  KxGePoint3d compassCentre_;  // the origin until the first drawing fixes it
};
