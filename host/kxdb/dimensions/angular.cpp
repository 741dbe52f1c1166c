#include "kxdb/angular_dimensions.h"

#include "host/kxcore/angles.h"
#include "host/kxdb/curves/round_piece.h"
#include "host/kxdb/dimensions/parts.h"
#include "host/kxdb/dimensions/point_visiting.h"
#include "host/kxdb/entities/listing.h"
#include "host/kxdb/file/member_walk.h"
#include "kxbase/lines.h"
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

// Between two directions, on the side of a point.
Opening openingWith(const KxGePoint3d& center, const KxGeVector3d& a, const KxGeVector3d& b,
                    const KxGePoint3d& inside, const KxGeVector3d& normal) {
  const double angle = a.angleTo(b, normal);
  if (a.angleTo(inside - center, normal) <= angle) return {center, a, b, angle};
  return {center, b, a, kFullTurn - angle};
}

template <typename Dimension>
Opening openingOf(const Dimension& dimension) {
  return openingWith(dimension.centerPoint(), dimension.xLine1Point() - dimension.centerPoint(),
                     dimension.xLine2Point() - dimension.centerPoint(), dimension.arcPoint(),
                     dimension.normal());
}

// Lines that don't meet have no angle between them.
Opening openingOf(const KxDb2LineAngularDimension& dimension) {
  const auto line1 = KxGeLine3d::through(dimension.xLine1Start(), dimension.xLine1End());
  const auto line2 = KxGeLine3d::through(dimension.xLine2Start(), dimension.xLine2End());
  KxGePoint3d center;
  if (!line1.intersectWith(line2, center)) return {};
  const KxGeVector3d to = dimension.arcPoint() - center;
  KxGeVector3d a = line1.direction.normal(), b = line2.direction.normal();
  const double along = a.dotProduct(b), onA = to.dotProduct(a), onB = to.dotProduct(b);
  if (onA < onB * along) a = -a;
  if (onB < onA * along) b = -b;
  if (a.crossProduct(b).dotProduct(dimension.normal()) < 0) std::swap(a, b);
  return {center, a, b, a.angleTo(b)};
}

void addOpening(const Opening& opening, const KxGePoint3d& arcPoint, DimensionParts& parts) {
  const double radius = arcPoint.distanceTo(opening.center);
  const KxGeVector3d start = opening.from.normal() * radius, end = opening.to.normal() * radius;
  parts.addArc(opening.center, start, opening.angle);
  parts.addArrow(opening.center + start, -parts.normal.crossProduct(start));
  parts.addArrow(opening.center + end, parts.normal.crossProduct(end));
  const KxGeVector3d middle = start.rotateBy(opening.angle / 2, parts.normal);
  parts.setText(opening.center + middle, parts.normal.crossProduct(middle));
}

// With a sign for degrees, which no one types.
KxString shownOpening(double angle) {
  constexpr wchar_t kDegrees = L'\u00B0';
  std::wstring text(shown(Turn{angle}).view());
  if (const std::size_t mark = text.find(L'd'); mark != std::wstring::npos)
    text[mark] = kDegrees;
  else if (text::isDigit(text.back()))
    text += kDegrees;
  return text;
}

// Between the ends of two extension lines.
template <typename Dimension>
void addExtendedOpening(const Dimension& dimension, DimensionParts& parts) {
  const KxGePoint3d center = dimension.centerPoint();
  const double radius = dimension.arcPoint().distanceTo(center);
  for (const KxGePoint3d& point : {dimension.xLine1Point(), dimension.xLine2Point()})
    parts.addExtensionLine(point, center + (point - center).normal() * radius);
  addOpening(openingOf(dimension), dimension.arcPoint(), parts);
}

}  // namespace

double KxDb3PointAngularDimension::measurement() const { return openingOf(*this).angle; }
KxString KxDb3PointAngularDimension::measurementText() const { return shownOpening(measurement()); }
void KxDb3PointAngularDimension::addParts(DimensionParts& parts) const { addExtendedOpening(*this, parts); }

double KxDb2LineAngularDimension::measurement() const { return openingOf(*this).angle; }
KxString KxDb2LineAngularDimension::measurementText() const { return shownOpening(measurement()); }
void KxDb2LineAngularDimension::addParts(DimensionParts& parts) const {
  addOpening(openingOf(*this), arcPoint(), parts);
}

double KxDbArcDimension::measurement() const {
  return openingOf(*this).angle * centerPoint().distanceTo(xLine1Point());
}
KxString KxDbArcDimension::measurementText() const {
  return KxString().format(L"\u2322%s", KxDbDimension::measurementText());
}
void KxDbArcDimension::addParts(DimensionParts& parts) const { addExtendedOpening(*this, parts); }
