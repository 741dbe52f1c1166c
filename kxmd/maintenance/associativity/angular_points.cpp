/*
 * Moves angular and arc dimensions to new points while the arc keeps its side of the rays. Each
 * applyPoints() first tries to move the dimension as a whole and is done if that succeeds.
 * Otherwise the old geometry is measured before the new points are set, because the setters
 * overwrite what it is read from. Rays serves the dimensions with a centre point; for two lines
 * the centre is their meeting point, which may be missing before or after. Angles run round the
 * normal, up to a full turn.
 */
#include <array>
#include <optional>
#include <utility>

#include "access/turns.h"
#include "kxbase/lines.h"
#include "kxbase/midway.h"
#include "maintenance/associativity/apply_points.h"

namespace {

// A point in a direction from another one; where there is no direction it keeps its earlier offset.
KxGePoint3d placed(const KxGePoint3d& from, const KxGeVector3d& direction, double distance,
                   const KxGeVector3d& offset) {
  return from + (direction.length() > kZero ? direction.normal() * distance : offset);
}

// Two rays from a centre, before and after they moved, in the plane in which the dimension's text lies.
struct Rays {
  template <typename Dimension>
  Rays(const Dimension& dimension, const AssocPoints& points) : normal(dimension.normal()) {
    // Flattened along the normal, so that the angles between the rays do not depend on how high
    // each point lies over the plane.
    const KxGePlane plane{dimension.textPosition(), normal};
    const auto flat = [&](const KxGePoint3d& point) { return point.project(plane, normal); };
    center = flat(dimension.centerPoint());
    newCenter = flat(points[2]);
    a = flat(dimension.xLine1Point()) - center;
    b = flat(dimension.xLine2Point()) - center;
    newA = flat(points[0]) - newCenter;
    newB = flat(points[1]) - newCenter;
    angle = a.angleTo(b, normal);
    newAngle = newA.angleTo(newB, normal);
    toArc = dimension.arcPoint() - center;
    // From 170 to 190 degrees counts, as does the way back; from 100 to 170 does not.
    isCrossing = (newAngle > kHalfTurn && angle < kHalfTurn) || (newAngle < kHalfTurn && angle > kHalfTurn);
    // After a crossing the arc changes sides in terms of a and b. With an arc at 85 of 170 degrees
    // and a new angle of 190 this is false, and arcPoint() goes 85 degrees on from newB, into the
    // part that is still 170 wide.
    isArcInside = (a.angleTo(toArc, normal) <= angle) != isCrossing;
  }

  // In the middle of the same side as before.
  KxGePoint3d arcPoint() const {
    const KxGeVector3d middle =
        isArcInside ? newA.rotateBy(newAngle / 2, normal) : newB.rotateBy((kFullTurn - newAngle) / 2, normal);
    return placed(newCenter, middle, toArc.length(), toArc);
  }

  KxGeVector3d normal;
  KxGePoint3d center, newCenter;
  KxGeVector3d a, b, newA, newB, toArc;
  double angle, newAngle;
  bool isCrossing;  // one ray went past the other
  bool isArcInside;
};

// The direction of a text that stood at some place between two rays or beyond one of them.
KxGeVector3d textDirection(const KxGeVector3d& text, const KxGeVector3d& a, const KxGeVector3d& b,
                           const KxGeVector3d& newA, const KxGeVector3d& newB, double newAngle,
                           const KxGeVector3d& normal) {
  // The share of the angle at which the text stands. Rays on top of each other have no share, and
  // the text counts as beyond them.
  const double angle = a.angleTo(b, normal), part = angle > kZero ? a.angleTo(text, normal) / angle : 1;
  // A text at 30 of 90 degrees has a share of a third; with a new angle of 60 it comes to 20
  // degrees from newA.
  if (part < 1) return newA.rotateBy(part * newAngle, normal);
  const double before = text.angleTo(a, normal);
  // Beyond the rays the text keeps its angle to the nearer one. With 90 degrees between them, a
  // text 20 before a stays 20 before newA, and one 30 past b stays 30 past newB.
  return (kFullTurn - angle) / 2 > before ? newA.rotateBy(before, -normal)
                                          : newB.rotateBy(b.angleTo(text, normal), normal);
}

template <typename Dimension>
bool movesWithRays(Dimension& dimension, const AssocPoints& points) {
  // The points are those of the two extension lines, then the centre; Rays and setRays() count on
  // the same order.
  return movesAsAWhole(dimension, {{dimension.xLine1Point(), points[0]},
                                   {dimension.xLine2Point(), points[1]},
                                   {dimension.centerPoint(), points[2]}});
}

template <typename Dimension>
void setRays(Dimension& dimension, const AssocPoints& points, const Rays& rays) {
  dimension.setXLine1Point(points[0]);
  dimension.setXLine2Point(points[1]);
  dimension.setCenterPoint(points[2]);
  dimension.setArcPoint(rays.arcPoint());
}

}  // namespace

void applyPoints(KxDb3PointAngularDimension& dimension, const AssocPoints& points) {
  // Rays reads the earlier points out of the dimension, so it is built before setRays() changes
  // them.
  if (!movesWithRays(dimension, points)) setRays(dimension, points, Rays(dimension, points));
}

void applyPoints(KxDbArcDimension& dimension, const AssocPoints& points) {
  if (movesWithRays(dimension, points)) return;
  Rays rays(dimension, points);
  const KxGeVector3d text = dimension.textPosition() - rays.center;
  setRays(dimension, points, rays);
  dimension.setLeader1Point(points[0]);
  dimension.setLeader2Point(points[1]);
  if (dimension.isUsingDefaultTextPosition()) return;
  const bool isArcOutside = rays.a.angleTo(rays.toArc, rays.normal) > rays.angle;
  double angle = rays.angle;
  if (isArcOutside) {
    angle = kFullTurn - angle;
    std::swap(rays.a, rays.b);
  }
  // True just when isArcInside is false: the arc now lies on the way from newB to newA, so the new
  // rays trade places.
  if (isArcOutside != rays.isCrossing) std::swap(rays.newA, rays.newB);
  const KxGeVector3d direction =
      textDirection(text, rays.a, rays.b, rays.newA, rays.newB, angle, rays.normal);
  dimension.setTextPosition(placed(rays.newCenter, direction, text.length(), text));
}

namespace {

// The four directions in which two lines leave their meeting point.
std::array<KxGeVector3d, 4> raysOf(const std::array<KxGePoint3d, 4>& ends) {
  const KxGeVector3d a = ends[0] - ends[1], b = ends[2] - ends[3];
  // Numbers 0 and 1 belong to the first line, 2 and 3 to the second; raysAroundArc() relies on it.
  return {a, -a, b, -b};
}

bool meet(const std::array<KxGePoint3d, 4>& ends, KxGePoint3d& meeting) {
  return KxGeLine3d::through(ends[0], ends[1]).intersectWith(KxGeLine3d::through(ends[2], ends[3]), meeting);
}

// The ends of two lines in a plane; none for lines that only meet there.
std::optional<std::array<KxGePoint3d, 4>> flattened(const std::array<KxGePoint3d, 4>& ends,
                                                    const KxGePlane& plane) {
  std::array<KxGePoint3d, 4> flat = ends;
  for (KxGePoint3d& end : flat) end = end.project(plane, plane.normal);
  KxGePoint3d meeting;
  return meet(ends, meeting) == meet(flat, meeting) ? std::optional(flat) : std::nullopt;
}

// A text that the user has placed goes along.
void moveArc(KxDb2LineAngularDimension& dimension, const KxGePoint3d& to) {
  // Measured before the arc point is set, or the way would be zero.
  const KxGeVector3d way = to - dimension.arcPoint();
  dimension.setArcPoint(to);
  if (!dimension.isUsingDefaultTextPosition()) dimension.setTextPosition(dimension.textPosition() + way);
}

// The two rays, by their numbers, between which the arc lies. Parallel lines have it between them.
std::pair<std::size_t, std::size_t> raysAroundArc(const std::array<KxGeVector3d, 4>& rays,
                                                  const KxGeVector3d& toArc, const KxGeVector3d& normal,
                                                  bool areParallel) {
  if (areParallel) return {0, rays[0].dotProduct(rays[2]) > 0 ? 2 : 3};
  std::size_t first = 0;
  // Finds the last ray before the arc. With rays at 0, 180, 60 and 240 degrees and the arc at 90,
  // that is number 2 at 60. Its partner is number 1 at 180, since number 0 lies 300 degrees on.
  for (std::size_t i = 1; i < rays.size(); ++i)
    if (rays[i].angleTo(toArc, normal) < rays[first].angleTo(toArc, normal)) first = i;
  std::size_t second = first < 2 ? 2 : 0;  // of the other line
  if (rays[first].angleTo(rays[second], normal) >= kHalfTurn) ++second;
  return {first, second};
}

void placeBetweenLines(KxDb2LineAngularDimension& dimension, const std::array<KxGePoint3d, 4>& before,
                       const std::array<KxGePoint3d, 4>& now) {
  const KxGeVector3d normal = dimension.normal();
  const std::array<KxGeVector3d, 4> rays = raysOf(before), newRays = raysOf(now);
  KxGePoint3d center, newCenter;
  const bool didMeet = meet(before, center), doMeet = meet(now, newCenter);
  if (!didMeet && std::abs(rays[0].dotProduct(rays[2])) <= kZero) return;  // one had no length
  // Without an earlier meeting point both vectors are meaningless, but also unused:
  // raysAroundArc() ignores toArc for parallel lines, and the function returns before it needs the
  // text.
  const KxGeVector3d toArc = dimension.arcPoint() - center, text = dimension.textPosition() - center;
  const auto [first, second] = raysAroundArc(rays, toArc, normal, !didMeet);
  KxGeVector3d newFirst = newRays[first], newSecond = newRays[second];
  if (!doMeet) {
    // Lines that are parallel now get the arc midway between them if the chosen rays point the
    // same way; otherwise it stays.
    if (newFirst.dotProduct(newSecond) > 0)
      moveArc(dimension, midwayBetween({now[0], newRays[0]}, {now[2], newRays[2]}, dimension.arcPoint()));
    return;
  }
  double angle = newFirst.angleTo(newSecond, normal);
  const bool isTurnedPast = angle > kHalfTurn;
  // Keeps the sweep from newFirst to newSecond at half a turn or less: 190 degrees become 170.
  if (isTurnedPast) {
    std::swap(newFirst, newSecond);
    angle = kFullTurn - angle;
  }
  // Lines that were parallel, or have turned past that, meet somewhere else now, maybe far away. Their arc
  // stays where it is.
  const KxGeVector3d middle = newFirst.rotateBy(angle / 2, normal),
                     toEarlier = dimension.arcPoint() - newCenter;
  const bool isBehind = toEarlier.dotProduct(newFirst) < 0 && toEarlier.dotProduct(newSecond) < 0;
  // Uses the distance from the new meeting point, not the earlier radius. An arc that is 500 away
  // from that point stays 500 away, even if its radius was 20.
  if (!didMeet || (isTurnedPast && isBehind))
    return moveArc(dimension, placed(newCenter, isBehind ? -middle : middle, toEarlier.length(), toEarlier));
  dimension.setArcPoint(placed(newCenter, middle, toArc.length(), toArc));
  if (dimension.isUsingDefaultTextPosition()) return;
  const KxGeVector3d direction =
      textDirection(text, rays[first], rays[second], newFirst, newSecond, angle, normal);
  dimension.setTextPosition(placed(newCenter, direction, text.length(), text));
}

}  // namespace

void applyPoints(KxDb2LineAngularDimension& dimension, const AssocPoints& points) {
  const std::array before{dimension.xLine1Start(), dimension.xLine1End(), dimension.xLine2Start(),
                          dimension.xLine2End()};
  if (movesAsAWhole(
          dimension,
          {{before[0], points[0]}, {before[1], points[1]}, {before[2], points[2]}, {before[3], points[3]}}))
    return;
  dimension.setXLine1Start(points[0]);
  dimension.setXLine1End(points[1]);
  dimension.setXLine2Start(points[2]);
  dimension.setXLine2End(points[3]);
  const KxGePlane plane{dimension.textPosition(), dimension.normal()};
  // If either set of lines has no flat form, the ends are already set but arc and text stay.
  if (const auto flatBefore = flattened(before, plane), flatNow = flattened(points, plane);
      flatBefore && flatNow)
    placeBetweenLines(dimension, *flatBefore, *flatNow);
}
