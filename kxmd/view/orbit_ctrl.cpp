/*
 * Draws the aids of an orbit for each viewport. The arc-ball is laid out in eye coordinates around
 * the middle of the viewport, so it stays in place on the screen, while the compass stands at a
 * world point and turns with the view. Both take their size from arcBallRadius and so follow the
 * shorter side of the viewport.
 */
#include "view/orbit_ctrl.h"

#include <algorithm>
#include <numbers>

#include "kxdb/open.h"
#include "kxdb/viewport_data.h"
#include "kxgi/draw.h"

namespace {

constexpr std::uint16_t kGreen = 3;

// On a circle around the origin, in the plane of two directions at a right angle.
std::vector<KxGeVector3d> circle(double radius, int samples, const KxGeVector3d& x, const KxGeVector3d& y) {
  std::vector<KxGeVector3d> points;
  for (int i = 0; i < samples; ++i) {
    // The start isn't repeated at the end: 4 samples give the directions x, y, -x and -y.
    const double angle = 2 * std::numbers::pi * i / samples;
    points.push_back(x * (radius * std::cos(angle)) + y * (radius * std::sin(angle)));
  }
  return points;
}

void drawCircle(KxGiViewportDraw& draw, const KxGePoint3d& centre, double radius, int samples) {
  std::vector<KxGePoint3d> points;
  for (const KxGeVector3d& offset : circle(radius, samples, KxGeVector3d::kXAxis, KxGeVector3d::kYAxis))
    points.push_back(centre + offset);
  draw.geometry().polygonEye(samples, points.data());
}

// The handles are centred on the big circle, above, below, right and left. A radius of 350 gives
// them 350 / 20 = 17.5.
void drawArcBall(KxGiViewportDraw& draw, const KxGePoint3d& centre, double radius) {
  drawCircle(draw, centre, radius, 48);
  for (const KxGeVector3d& side : {KxGeVector3d{0, 1, 0}, {0, -1, 0}, {1, 0, 0}, {-1, 0, 0}})
    drawCircle(draw, centre + side * radius, radius / kHandlesPerArcBall, 16);
}

}  // namespace

double arcBallRadius(double viewWidth, double viewHeight) {
  // The diameter is 7/9 of the shorter side: 1200 by 900 gives 900 / 9 * 7 * 0.5 = 350.
  return std::min(viewWidth, viewHeight) / 9 * 7 * 0.5;
}

unsigned KxOrbitCtrl::subSetAttributes(KxGiSubEntityTraits*) { return 1; }
// False leaves the drawing to subViewportDraw, as the picture depends on the viewport.
bool KxOrbitCtrl::subWorldDraw(KxGiWorldDraw*) { return false; }

void KxOrbitCtrl::subViewportDraw(KxGiViewportDraw* draw) {
  if (!showCompass && !showArcBall) return;
  draw->subEntityTraits().setColor(kGreen);
  // The circles are polygons and would cover the drawing if they were filled.
  draw->subEntityTraits().setFillType(kKxGiFillNever);
  KxGePoint2d low, high;
  draw->getViewportCorners(low, high);
  const double radius = arcBallRadius(high.x - low.x, high.y - low.y);
  const KxGePoint3d centre{(low.x + high.x) / 2, (low.y + high.y) / 2, 0};
  if (showArcBall) drawArcBall(*draw, centre, radius);
  if (showCompass) drawCompass(*draw, centre, radius);
}

void KxOrbitCtrl::drawCompass(KxGiViewportDraw& draw, const KxGePoint3d& viewCentre, double radius) {
  const KxDbObjectPointer<KxDbObject> viewport(draw.viewportObjectId());
  const auto* data = KxDbAbstractViewportData::cast(viewport.get());
  if (!data) return;
  // Later drawings keep this world point, so the compass doesn't slide along when the view
  // changes.
  if (compassCentre_.isEqualTo(KxGePoint3d::kOrigin))
    compassCentre_ = draw.eyeToWorldTransform() * viewCentre;

  KxGePoint3d origin;
  KxGeVector3d x, y;
  data->getUcs(viewport.get(), origin, x, y);
  const KxGeVector3d z = x.crossProduct(y);
  for (const KxGeVector3d& normal : {z, x, y}) drawRing(draw, normal.normal(), radius);
  // Strokes of the letters X, Y and Z, from -1 to 1 in both directions; drawLetter scales them.
  const Axis axes[] = {{x, {{{-1, 1}, {1, -1}}, {{1, 1}, {-1, -1}}}},
                       {y, {{{-1, 1}, {0, 0}, {0, -1}}, {{1, 1}, {0, 0}}}},
                       {z, {{{-1, 1}, {1, 1}, {-1, -1}, {1, -1}}}}};
  for (const Axis& axis : axes) drawLetter(draw, axis, radius);
}

// Of short ticks across the ring, which are dots for who looks along them.
void KxOrbitCtrl::drawRing(KxGiViewportDraw& draw, const KxGeVector3d& normal, double radius) const {
  const KxGeVector3d view = (draw.eyeToWorldTransform() * KxGeVector3d::kZAxis).normal();
  // Seen along the normal, both ends of a tick fall on one spot, so a single point is drawn.
  const int pointsInTick = view.crossProduct(normal).isZeroLength() ? 1 : 2;
  // A tick reaches equally far to both sides of the ring: with a radius of 80 it is 2 long.
  const KxGeVector3d half = normal * (radius / 80), x = normal.perpVector();
  for (const KxGeVector3d& offset : circle(radius, 48, x, normal.crossProduct(x))) {
    const KxGePoint3d at = compassCentre_ + offset;
    const KxGePoint3d tick[] = {at - half, at + half};
    draw.geometry().polyline(pointsInTick, tick);
  }
}

void KxOrbitCtrl::drawLetter(KxGiViewportDraw& draw, const Axis& axis, double radius) const {
  const double half = radius / 20;
  // The place is found in world coordinates, just outside the ring, but the strokes are added in
  // eye coordinates, so the letter faces the user however the axis is turned.
  const KxGePoint3d anchor =
      draw.eyeToWorldTransform().inverse() * (compassCentre_ + axis.direction.normal() * (radius + half));
  for (const std::vector<KxGePoint2d>& line : axis.letter) {
    std::vector<KxGePoint3d> points;
    for (const KxGePoint2d& point : line)
      points.push_back(anchor + KxGeVector3d{point.x * half, point.y * half, 0});
    draw.geometry().polylineEye(static_cast<int>(points.size()), points.data());
  }
}
