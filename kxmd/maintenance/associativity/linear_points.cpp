/*
 * Fits aligned, rotated and ordinate dimensions to the points that their association now gives.
 * Each applyPoints() first tries movesAsAWhole(), which shifts the entire dimension when both
 * points made the same move. Otherwise it works out from the old points where the dimension line,
 * the text or the leader's end belongs, and stores the new points.
 */
#include <algorithm>
#include <numbers>

#include "access/fuzzy_equal.h"
#include "kxbase/lines.h"
#include "maintenance/associativity/apply_points.h"
#include "maintenance/associativity/dimension_update.h"

namespace {

KxGeVector3d directionInPlane(const KxGeVector3d& normal, double angle) {
  return KxGeMatrix3d::planeToWorld(normal) * KxGeVector3d{std::cos(angle), std::sin(angle), 0};
}

}  // namespace

// The first move sets the displacement that the others must match, so the list must not be empty.
// (0,0) to (5,0) and (10,0) to (15,0) are the same; if the second ends at (16,0), they aren't.
bool areSame(std::initializer_list<PointMove> moves) {
  const KxGeVector3d way = moves.begin()->to - moves.begin()->from;
  return std::all_of(moves.begin(), moves.end(),
                     [&](const PointMove& move) { return isSamePlace(move.from + way, move.to); });
}

bool movesAsAWhole(KxDbDimension& dimension, std::initializer_list<PointMove> moves) {
  if (!areSame(moves)) return false;
  const KxGeVector3d way = moves.begin()->to - moves.begin()->from;
  // Points that stayed in place count as a common move too: the answer is true and the dimension
  // isn't touched.
  if (way.length() > 0) dimension.transformBy(KxGeMatrix3d::translation(way));
  return true;
}

// The dimension line keeps its angle to what is measured, and its distance.
void applyPoints(KxDbAlignedDimension& dimension, const AssocPoints& points) {
  const KxGePoint3d x1 = dimension.xLine1Point(), x2 = dimension.xLine2Point();
  if (movesAsAWhole(dimension, {{x1, points[0]}, {x2, points[1]}})) return;
  const KxGeVector3d before = x2 - x1, now = points[1] - points[0], toLine = dimension.dimLinePoint() - x2;
  const bool hasDirections = before.length() > kZero && now.length() > kZero;
  const double angle = before.angleTo(toLine, dimension.normal());
  dimension.setXLine1Point(points[0]);
  dimension.setXLine2Point(points[1]);
  // From (0,0)-(10,0) with the line through (10,5), the angle is 90 degrees and the distance 5.
  // New points (0,0)-(0,20) put the line through (-5,20). Without a direction before or now there
  // is no angle to keep, so the old offset is used as it is.
  dimension.setDimLinePoint(
      points[1] +
      (hasDirections ? now.rotateBy(angle, dimension.normal()).normal() * toLine.length() : toLine));
}

namespace {

// Where text along the dimension line belongs when the ends of the span have moved.
double movedAlong(double text, double x1, double x2, double new1, double new2) {
  // With a span of 0 to 10 that becomes 0 to 20, text at 5 lies halfway and goes to 10, while text
  // at 12 keeps its distance of 2 beyond the end and goes to 22. If the span turns round to 0 to
  // -20, side is -1 and the latter goes to -22.
  if (std::abs(x2 - x1) <= kZero) return text + new1 - x1;
  const double part = (text - x1) / (x2 - x1);
  if (part >= 0 && part <= 1) return new1 + part * (new2 - new1);
  const double side = (new2 - new1) * (x2 - x1) < 0 ? -1 : 1;
  return part < 0 ? new1 + side * (text - x1) : new2 + side * (text - x2);
}

void moveWithText(KxDbRotatedDimension& dimension, const KxGeVector3d& way, const AssocPoints& points) {
  const KxGeVector3d along = directionInPlane(dimension.normal(), dimension.rotation());
  const auto place = [&](const KxGePoint3d& point) { return point.asVector().dotProduct(along); };
  const KxGePoint3d text = dimension.textPosition();
  const double moved = movedAlong(place(text), place(dimension.xLine1Point()), place(dimension.xLine2Point()),
                                  place(points[0]), place(points[1]));
  // Along the dimension line the text follows movedAlong(); across it, it shares the move of the
  // first point.
  const KxGeVector3d across = way - along * way.dotProduct(along);
  dimension.setDimLinePoint(dimension.dimLinePoint() + way);
  dimension.setTextPosition(text + along * (moved - place(text)) + across);
}

}  // namespace

void applyPoints(KxDbRotatedDimension& dimension, const AssocPoints& points) {
  if (movesAsAWhole(dimension, {{dimension.xLine1Point(), points[0]}, {dimension.xLine2Point(), points[1]}}))
    return;
  const KxGeVector3d way1 = points[0] - dimension.xLine1Point(), way2 = points[1] - dimension.xLine2Point();
  const bool hadLength = !fuzzyEqual(dimension.xLine1Point().distanceTo(dimension.xLine2Point()), 0, kZero);
  if (!dimension.isUsingDefaultTextPosition() && hadLength)
    moveWithText(dimension, way1, points);
  else if (!way1.isZeroLength() && !fuzzyEqual(way1.x, 0, kZero))
    dimension.setDimLinePoint(dimension.dimLinePoint() + way1);
  else if (!way2.isZeroLength() && !fuzzyEqual(way2.y, 0, kZero))
    dimension.setDimLinePoint(dimension.dimLinePoint() + way2);
  // Stored last, since moveWithText() reads the old points from the dimension.
  dimension.setXLine1Point(points[0]);
  dimension.setXLine2Point(points[1]);
}

// The leader's end only follows along the axis that is measured.
void applyPoints(KxDbOrdinateDimension& dimension, const AssocPoints& points) {
  if (movesAsAWhole(dimension, {{dimension.origin(), points[0]}, {dimension.definingPoint(), points[1]}}))
    return;
  const KxGeVector3d way = points[1] - dimension.definingPoint();
  const double turn = dimension.rotation() + (dimension.isUsingXAxis() ? 0 : std::numbers::pi / 2);
  const KxGeVector3d measured = directionInPlane(dimension.normal(), turn);
  // Keeps the leader's end level with the feature. Measuring X without rotation and with normal Z,
  // a move of (3,4,2) takes the end along by (3,0,2).
  const KxGeVector3d raised = dimension.normal() * way.dotProduct(dimension.normal());
  dimension.setLeaderEndPoint(dimension.leaderEndPoint() + measured * way.dotProduct(measured) + raised);
  dimension.setOrigin(points[0]);
  dimension.setDefiningPoint(points[1]);
}
