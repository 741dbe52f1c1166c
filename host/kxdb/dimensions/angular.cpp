/*
 * Measures and draws dimensions of angles and of arc lengths. For an angle, openingOf lays the
 * directions into the plane of the dimension and turns them into an opening that runs against the
 * clock on the side of the arc point; measurement returns its angle and addParts draws its arc,
 * arrows and text. Two lines first need raysTowards to find where they meet and which half of each
 * is meant. A stretch moves the points through the base class and then sets the arc point anew
 * from the side it was on.
 */
#include "kxdb/angular_dimensions.h"

#include <optional>

#include "host/kxcore/angles.h"
#include "host/kxdb/curves/round_piece.h"
#include "host/kxdb/dimensions/parts.h"
#include "host/kxdb/dimensions/point_visiting.h"
#include "host/kxdb/file/member_walk.h"
#include "kxbase/lines.h"
#include "kxbase/midway.h"
#include "strings/characters.h"

KXDB_DEFINE(KxDb3PointAngularDimension, KxDbDimension, L"DIMENSION", KXDB_3_POINT_ANGULAR_DIMENSION_MEMBERS)
KXDB_DEFINE(KxDb2LineAngularDimension, KxDbDimension, L"DIMENSION", KXDB_2_LINE_ANGULAR_DIMENSION_MEMBERS)
KXDB_DEFINE(KxDbArcDimension, KxDbDimension, L"ARC_DIMENSION", KXDB_ARC_DIMENSION_MEMBERS)
KXDB_VISIT_POINTS(KxDb3PointAngularDimension, KXDB_3_POINT_ANGULAR_DIMENSION_POINTS)
KXDB_VISIT_POINTS(KxDb2LineAngularDimension, KXDB_2_LINE_ANGULAR_DIMENSION_POINTS)
KXDB_VISIT_POINTS(KxDbArcDimension, KXDB_ARC_DIMENSION_POINTS)

namespace {

// From one direction against the clock to another.
struct Opening {
  KxGePoint3d center;
  KxGeVector3d from;
  KxGeVector3d to;
  double angle = 0;
};

// What is measured may rise or fall; the angle is the one in the plane of the dimension.
KxGeVector3d laid(const KxGeVector3d& way, const KxDbDimension& dimension) {
  const KxGeVector3d normal = dimension.normal();
  return way - normal * way.dotProduct(normal);
}

// On the level of the arc.
template <typename Dimension>
KxGePoint3d level(const KxGePoint3d& point, const Dimension& dimension) {
  return dimension.arcPoint() + laid(point - dimension.arcPoint(), dimension);
}

// Between two directions, on the side of a point.
Opening openingWith(const KxGePoint3d& center, const KxGeVector3d& a, const KxGeVector3d& b,
                    const KxGePoint3d& inside, const KxGeVector3d& normal) {
  const double angle = a.angleTo(b, normal);
  // With a at 0 and b at 90 degrees, a point at 45 gives the 90 from a to b; one at 200 lies
  // outside that, so the opening runs from b round to a, which is 270.
  if (a.angleTo(inside - center, normal) <= angle) return {center, a, b, angle};
  return {center, b, a, kFullTurn - angle};
}

template <typename Dimension>
Opening openingOf(const Dimension& dimension) {
  const KxGePoint3d center = dimension.centerPoint();
  return openingWith(level(center, dimension), laid(dimension.xLine1Point() - center, dimension),
                     laid(dimension.xLine2Point() - center, dimension), dimension.arcPoint(),
                     dimension.normal());
}

// Of two lines the directions that lead to a point from where they meet, in the plane of their dimension;
// nothing when they don't. One may pass above the other.
struct Rays {
  KxGePoint3d center;
  KxGeVector3d a, b;
};
std::optional<Rays> raysTowards(const KxGePoint3d& point, const KxDb2LineAngularDimension& dimension) {
  const auto lineThrough = [&](const KxGePoint3d& start, const KxGePoint3d& end) {
    return KxGeLine3d::through(level(start, dimension), level(end, dimension));
  };
  const KxGeLine3d line1 = lineThrough(dimension.xLine1Start(), dimension.xLine1End()),
                   line2 = lineThrough(dimension.xLine2Start(), dimension.xLine2End());
  KxGePoint3d center;
  if (!line1.intersectWith(line2, center)) return std::nullopt;
  const KxGeVector3d to = point - center, a = line1.direction.normal(), b = line2.direction.normal();
  // The point is the centre plus some length along each line, and the sign of each length picks
  // the half. With b at 60 degrees to a and the point at (1, -0.1) from the centre, onB is 0.41
  // but onA times along is 0.5, so b is turned round although onB is positive.
  const double along = a.dotProduct(b), onA = to.dotProduct(a), onB = to.dotProduct(b);
  return Rays{center, onA < onB * along ? -a : a, onB < onA * along ? -b : b};
}

Opening openingOf(const KxDb2LineAngularDimension& dimension) {
  const std::optional<Rays> rays = raysTowards(dimension.arcPoint(), dimension);
  // Parallel lines give an empty opening, which makes their measurement 0.
  if (!rays) return {};
  const bool isClockwise = rays->a.crossProduct(rays->b).dotProduct(dimension.normal()) < 0;
  // angleTo without a normal gives at most half a turn, so the two are put in the order in which
  // the sweep from the first to the second is against the clock.
  return {rays->center, isClockwise ? rays->b : rays->a, isClockwise ? rays->a : rays->b,
          rays->a.angleTo(rays->b)};
}

void addOpening(const Opening& opening, const KxGePoint3d& arcPoint, DimensionParts& parts) {
  const double radius = arcPoint.distanceTo(opening.center);
  const KxGeVector3d start = opening.from.normal() * radius, end = opening.to.normal() * radius;
  parts.addArc(opening.center, start, opening.angle);
  // The normal crossed with a radius points against the clock. It is turned round at the start, so
  // that both arrows point out of the arc.
  parts.addArrow(opening.center + start, -parts.normal.crossProduct(start));
  parts.addArrow(opening.center + end, parts.normal.crossProduct(end));
  // At radius 10 and from 0 to 90 degrees the text stands at 45, which is (7.07, 7.07) from the
  // centre, and its direction follows the arc there.
  const KxGeVector3d middle = start.rotateBy(opening.angle / 2, parts.normal);
  parts.setText(opening.center + middle, parts.normal.crossProduct(middle));
}

// With a sign for degrees, which no one types.
KxString shownOpening(const KxDbDimension& dimension) {
  constexpr wchar_t kDegrees = L'\u00B0';
  const Turn opening{dimension.measurement()};
  std::wstring text(shown(opening, -1, precisionFor(opening, dimension.dimdec())).view());
  // A text like 45d30' only gets its d replaced; one that ends in a digit, like 45, gets the sign
  // at its end. A text that ends otherwise, as with a letter for another unit, stays as it is.
  if (const std::size_t mark = text.find(L'd'); mark != std::wstring::npos)
    text[mark] = kDegrees;
  else if (text::isDigit(text.back()))
    text += kDegrees;
  return text;
}

// Between the ends of two extension lines.
template <typename Dimension>
void addExtendedOpening(const Dimension& dimension, DimensionParts& parts) {
  const KxGePoint3d center = level(dimension.centerPoint(), dimension);
  const double radius = dimension.arcPoint().distanceTo(center);
  for (const KxGePoint3d& point : {dimension.xLine1Point(), dimension.xLine2Point()})
    parts.addExtensionLine(point, center + laid(point - center, dimension).normal() * radius);
  addOpening(openingOf(dimension), dimension.arcPoint(), parts);
}

// In the middle between two directions, as far from the centre as it would be otherwise.
KxGePoint3d arcPointBetween(const KxGeVector3d& a, const KxGeVector3d& b, const KxGePoint3d& center,
                            const KxGeVector3d& otherwise) {
  // Opposite directions cancel out and have no middle, so the direction of otherwise is kept. With
  // (1, 0) and (0, 1) and a length of 5 the result is (3.54, 3.54) from the centre.
  const KxGeVector3d middle = a.normal() + b.normal();
  return center + (middle.isZeroLength() ? otherwise : middle.normal() * otherwise.length());
}

template <typename Dimension>
Kstx::ErrorStatus stretchRays(const KxArray<int>& indices, const KxGeVector3d& offset, Dimension& dimension) {
  constexpr int kArc = 3;
  const KxGeVector3d before = laid(dimension.arcPoint() - dimension.centerPoint(), dimension);
  // Taken before the points move, as the old arc point may be on the other side of them
  // afterwards. The middle of two directions lies in the smaller opening: for 0 and 90 degrees
  // that is 45, and an opening of 270 needs both turned round to get 225.
  const double side = openingOf(dimension).angle > kFullTurn / 2 ? -1 : 1;
  // Named with its class, or the call would come back to the override that called this.
  const Kstx::ErrorStatus status = dimension.KxDbDimension::moveStretchPointsAt(indices, offset);
  if (status != Kstx::eOk || indices.isEmpty()) return status;
  const KxGePoint3d center = dimension.centerPoint();
  // A drag of the arc point sets the radius; otherwise the arc keeps the one it had.
  const KxGeVector3d toArc = indices.contains(kArc) ? laid(dimension.arcPoint() - center, dimension) : before;
  return dimension.setArcPoint(arcPointBetween(laid(dimension.xLine1Point() - center, dimension) * side,
                                               laid(dimension.xLine2Point() - center, dimension) * side,
                                               center, toArc));
}

}  // namespace

double KxDb3PointAngularDimension::measurement() const { return openingOf(*this).angle; }
KxString KxDb3PointAngularDimension::measurementText() const { return shownOpening(*this); }
Kstx::ErrorStatus KxDb3PointAngularDimension::moveStretchPointsAt(const KxArray<int>& indices,
                                                                  const KxGeVector3d& offset) {
  return stretchRays(indices, offset, *this);
}
void KxDb3PointAngularDimension::addParts(DimensionParts& parts) const { addExtendedOpening(*this, parts); }

double KxDb2LineAngularDimension::measurement() const { return openingOf(*this).angle; }
KxString KxDb2LineAngularDimension::measurementText() const { return shownOpening(*this); }
Kstx::ErrorStatus KxDb2LineAngularDimension::moveStretchPointsAt(const KxArray<int>& indices,
                                                                 const KxGeVector3d& offset) {
  constexpr int kArc = 4;
  const KxGePoint3d before = arcPoint();
  const std::optional<Rays> rays = raysTowards(before, *this);
  // Kept from before the move, to know later whether each ray ran along its line or against it.
  const KxGeVector3d line1 = laid(xLine1End() - xLine1Start(), *this),
                     line2 = laid(xLine2End() - xLine2Start(), *this);
  const Kstx::ErrorStatus status = KxDbDimension::moveStretchPointsAt(indices, offset);
  if (status != Kstx::eOk || indices.isEmpty() || (!rays && line1.dotProduct(line2) == 0)) return status;
  // Without rays, thus for parallel lines, the second is turned to point the same way as the
  // first.
  const double side1 = rays && rays->a.dotProduct(line1) < 0 ? -1 : 1,
               side2 = (rays ? rays->b : line1).dotProduct(line2) < 0 ? -1 : 1;
  const KxGeVector3d a = laid(xLine1End() - xLine1Start(), *this) * side1,
                     b = laid(xLine2End() - xLine2Start(), *this) * side2;
  const std::optional<Rays> now = raysTowards(before, *this);
  // Lines that are parallel now get their arc point midway only when both point the same way;
  // otherwise it is left alone.
  if (!now)
    return a.dotProduct(b) > 0 ? setArcPoint(midwayBetween({level(xLine1Start(), *this), a},
                                                           {level(xLine2Start(), *this), b}, arcPoint()))
                               : status;
  // Lines that were parallel, or have turned past that, meet somewhere else now, maybe far away. Their arc
  // stays where it is.
  const KxGeVector3d toArc = arcPoint() - now->center;
  // Rays at 0 and 10 degrees that are now at 0 and -10 have changed the sign of their cross
  // product. The lines then meet at their other end, which can leave the arc behind both rays.
  const bool isTurnedPast = rays && rays->a.crossProduct(rays->b).dotProduct(a.crossProduct(b)) < 0;
  const bool isBehind = toArc.dotProduct(a) < 0 && toArc.dotProduct(b) < 0;
  if (!rays || (isTurnedPast && isBehind))
    return setArcPoint(arcPointBetween(isBehind ? -a : a, isBehind ? -b : b, now->center, toArc));
  return setArcPoint(
      arcPointBetween(a, b, now->center, indices.contains(kArc) ? toArc : before - rays->center));
}
void KxDb2LineAngularDimension::addParts(DimensionParts& parts) const {
  if (raysTowards(arcPoint(), *this))
    addOpening(openingOf(*this), arcPoint(), parts);
  else
    parts.setText(arcPoint(), {});  // lines that don't meet have no angle between them
}

// As long as the arc is, also where that lies in another plane.
double KxDbArcDimension::measurement() const {
  // Not laid into the plane, which could shorten them. With a radius of 10 and a quarter turn the
  // result is 15.71.
  const KxGeVector3d start = xLine1Point() - centerPoint(), end = xLine2Point() - centerPoint();
  return openingWith(centerPoint(), start, end, arcPoint(), normal()).angle * start.length();
}
KxString KxDbArcDimension::measurementText() const {
  return KxString().format(L"\u2322%s", KxDbDimension::measurementText());
}
Kstx::ErrorStatus KxDbArcDimension::moveStretchPointsAt(const KxArray<int>& indices,
                                                        const KxGeVector3d& offset) {
  return stretchRays(indices, offset, *this);
}
void KxDbArcDimension::addParts(DimensionParts& parts) const { addExtendedOpening(*this, parts); }
