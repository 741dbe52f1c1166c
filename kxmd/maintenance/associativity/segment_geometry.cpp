/*
 * Gives the shape of single curves and polyline segments, and converts curve parameters and
 * angles. getArcGeometry() reads radius, centre and angles of arcs, circles and polyline segments,
 * with a default result for anything else. The two make functions build a separate line or arc for
 * the segment that starts at a vertex, using endOfSegment() to find where it ends. The caller owns
 * the entity they return.
 */
#include "maintenance/associativity/segment_geometry.h"

#include <optional>

#include "access/fuzzy_equal.h"
#include "access/object_access.h"
#include "access/turns.h"
#include "kxdb/arc.h"
#include "kxdb/polyline.h"

namespace {

constexpr double kStraightBulge = 1e-10;

ArcGeometry segmentOf(const KxDbPolyline& polyline, int segment) {
  KxGeCircArc arc;
  // The sign is tested before the cast, which would turn -1 into a huge index.
  if (segment < 0 || polyline.getArcSegAt(static_cast<unsigned>(segment), arc) != Kstx::eOk) return {};
  return {arc.radius, arc.center, arc.startAngle, arc.endAngle};
}

// Measured from the X axis of the plane that the normal defines, which is where an arc's angles
// start.
double angleIn(const KxGeVector3d& normal, const KxGeVector3d& direction) {
  return (KxGeMatrix3d::planeToWorld(normal) * KxGeVector3d::kXAxis).angleTo(direction, normal);
}

// Where the segment from a vertex ends; an open polyline's last one has no length.
template <typename Vertex>
KxGePoint3d endOfSegment(const KxDbVertexPolyline& polyline, const Vertex& vertex) {
  // Remembers the first vertex for the way back. In a closed polyline A, B, C the segment from C
  // ends at A; in an open one it ends at C itself. Fit vertices are passed over as ends.
  std::optional<KxGePoint3d> first;
  bool isPast = false;
  for (const KxDbObjectId& id : polyline.vertexIds()) {
    if (id == vertex.objectId()) {
      isPast = true;
      continue;
    }
    const auto other = openObjectSafe<Vertex>(id, KxDb::kForRead);
    if (!other || other->vertexType() == kKxDbFitVertex) continue;
    if (isPast) return other->position();
    if (!first) first = other->position();
  }
  return polyline.isClosedByFlag() && first ? *first : vertex.position();
}

std::unique_ptr<KxDbEntity> makeLine(const KxGePoint3d& from, const KxGePoint3d& to) {
  auto line = std::make_unique<KxDbLine>();
  line->setStartPoint(from);
  line->setEndPoint(to);
  return line;
}

}  // namespace

ArcGeometry getArcGeometry(const KxDbEntity& entity, int segment) {
  if (entity.isKindOf(KxDbArc::desc())) {
    const auto& arc = static_cast<const KxDbArc&>(entity);
    return {arc.radius(), arc.center(), arc.startAngle(), arc.endAngle()};
  }
  if (entity.isKindOf(KxDbCircle::desc())) {
    const auto& circle = static_cast<const KxDbCircle&>(entity);
    return {circle.radius(), circle.center(), 0, kFullTurn};
  }
  if (entity.isKindOf(KxDbPolyline::desc()))
    return segmentOf(static_cast<const KxDbPolyline&>(entity), segment);
  // An old-style polyline is converted into a temporary light one, so that both kinds share
  // segmentOf().
  KxDbPolyline light;
  const bool isConverted = entity.isKindOf(KxDb2dPolyline::desc()) &&
                           light.convertFrom(static_cast<const KxDb2dPolyline&>(entity)) == Kstx::eOk;
  return isConverted ? segmentOf(light, segment) : ArcGeometry();
}

std::unique_ptr<KxDbEntity> makeSegmentEntityFor2dVertex(KxDbObjectId polylineId,
                                                         const KxDb2dVertex& vertex) {
  const auto polyline = openObjectSafe<KxDb2dPolyline>(polylineId, KxDb::kForRead);
  if (!polyline) return nullptr;
  const KxGePoint3d from = vertex.position(), to = endOfSegment(*polyline, vertex);
  const KxGeMatrix3d toWorld = KxGeMatrix3d::planeToWorld(polyline->normal());
  const auto inWorld = [&](const KxGePoint3d& flat) {
    // Vertices hold flat coordinates in the polyline's plane; the height comes from its elevation.
    return toWorld * KxGePoint3d{flat.x, flat.y, polyline->elevation()};
  };
  const KxGePoint3d start = inWorld(from), end = inWorld(to);
  // Coinciding ends would leave no chord to build an arc on, so they yield a line of no length.
  if (std::abs(vertex.bulge()) <= kStraightBulge || start.isEqualTo(end)) return makeLine(start, end);
  const KxGeCircArc shape = KxGeCircArc::ofBulge({from.x, from.y}, {to.x, to.y}, vertex.bulge());
  auto arc = std::make_unique<KxDbArc>();
  const KxGePoint3d center = inWorld(shape.center);
  // An arc runs counterclockwise, so a negative bulge swaps the ends. Bulge -1 from (0,0) to (2,0)
  // has its centre at (1,0): the arc starts at angle 0, towards (2,0), and ends at pi, passing
  // through (1,1).
  const bool isClockwise = vertex.bulge() < 0;
  arc->setCenter(center);
  arc->setRadius(shape.radius);
  arc->setNormal(polyline->normal());
  arc->setStartAngle(angleIn(polyline->normal(), (isClockwise ? end : start) - center));
  arc->setEndAngle(angleIn(polyline->normal(), (isClockwise ? start : end) - center));
  return arc;
}

std::unique_ptr<KxDbEntity> makeSegmentLineFor3dVertex(KxDbObjectId polylineId,
                                                       const KxDb3dPolylineVertex& vertex) {
  const auto polyline = openObjectSafe<KxDb3dPolyline>(polylineId, KxDb::kForRead);
  // These vertices are used as they are, without a plane or elevation.
  return polyline ? makeLine(vertex.position(), endOfSegment(*polyline, vertex)) : nullptr;
}

void convertCurveParam(const KxDbCurve& curve, double& param, bool normalise) {
  if (curve.isKindOf(KxDbLine::desc())) {
    const auto& line = static_cast<const KxDbLine&>(curve);
    const double length = line.startPoint().distanceTo(line.endPoint());
    // On a line of length 20, normalising turns 5 into 0.25, and the other way 0.25 becomes 5. A
    // line of no length leaves the value alone.
    if (length > KxGeContext::gTol.equalPoint) param = normalise ? param / length : param * length;
    return;
  }
  double start = 0;
  if (normalise || !curve.isKindOf(KxDbArc::desc()) || curve.getStartParam(start) != Kstx::eOk) return;
  // A value a rounding error below the start would otherwise gain a whole turn in the next step.
  if (fuzzyEqual(start, param, 1e-10)) param = start;
  // Brings the value into the turn that begins at the start: with a start of 3*pi/2, pi/2 becomes
  // 5*pi/2.
  param -= kFullTurn * std::floor((param - start) / kFullTurn);
}

double angleOrDefault(const KxGePoint3d& from, const KxGePoint3d& to, double otherwise) {
  constexpr double kAlmostZero = 5e-6;
  if (!from.isEqualTo(to)) return kxutAngle({from.x, from.y}, {to.x, to.y});
  // fmod keeps the sign, hence the correction after it: -pi/2 becomes 3*pi/2. A result just short
  // of a full turn is given as 0, so that rounding doesn't tell equal directions apart.
  double angle = std::fmod(otherwise, kFullTurn);
  if (angle < 0) angle += kFullTurn;
  return angle > kFullTurn - kAlmostZero ? 0 : angle;
}
