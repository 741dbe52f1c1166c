/*
 * Implements the flat polyline, whose vertices are stored as plane coordinates with a bulge, next
 * to one normal and one elevation. Geometry is derived on demand: each pair of neighbouring
 * vertices becomes a line or arc in world coordinates, with parameters from the segment's index to
 * the index plus 1. Edits go the other way, bringing world input into the plane, changing a copy
 * of the vertices and setting them as a whole.
 */
#include "kxdb/polyline.h"

#include "host/kxdb/curves/bulge_piece.h"
#include "host/kxdb/curves/round_piece.h"
#include "host/kxdb/entities/facing.h"
#include "host/kxdb/entities/listing.h"
#include "host/kxdb/file/member_walk.h"
#include "kxcore/print.h"
#include "kxdb/arc.h"
#include "kxdb/open.h"
#include "kxdb/subentity.h"
#include "kxdb/vertex_polylines.h"

static auto membersOf(const KxDbPolylineVertex*) {
  return std::tuple(&KxDbPolylineVertex::point, &KxDbPolylineVertex::bulge);
}

KXDB_DEFINE(KxDbPolyline, KxDbCurve, L"LWPOLYLINE", KXDB_POLYLINE_MEMBERS)

namespace {

KxDbCurvePiece bulgePiece(const BulgePoint& from, const KxGePoint3d& to, int index,
                          const KxGeVector3d& normal) {
  const double start = index;
  const KxGeVector3d chord = to - from.point;
  KxDbCurvePiece piece{.start = start, .end = start + 1, .base = start, .origin = from.point, .u = chord};
  // A bulge near 0 would put the centre endlessly far away, and a chord without length has no
  // direction, so both become straight pieces.
  if (std::abs(from.bulge) <= kStraightBulge || chord.isZeroLength()) return piece;
  const KxGeVector3d left = normal.crossProduct(chord);
  // The centre lies on the chord's perpendicular bisector. From (0, 0) to (2, 0) with normal z and
  // bulge 0.5, the factor is 0.75 / 2 = 0.375, so the centre is (1, 0.75) and the radius 1.25. For
  // bulges beyond 1 the factor turns negative and the centre changes sides.
  piece.origin = from.point + chord * 0.5 + left * ((1 - from.bulge * from.bulge) / (4 * from.bulge));
  piece.u = from.point - piece.origin;
  piece.v = normal.crossProduct(piece.u);
  // The bulge is the tangent of a quarter of the angle, so bulge 1 turns by half a circle. Its
  // sign gives the direction, while v stays a quarter turn from u about the normal.
  piece.turn = 4 * std::atan(from.bulge);
  return piece;
}

}  // namespace

KxArray<KxDbCurvePiece> bulgePieces(const std::vector<BulgePoint>& points, bool isClosed,
                                    const KxGeVector3d& normal) {
  KxArray<KxDbCurvePiece> pieces;
  const int count = static_cast<int>(points.size());
  // Four points give 3 pieces when open and 4 when closed, the last one leading back to the first
  // point through the remainder.
  for (int i = 0; i + (isClosed ? 0 : 1) < count && count > 1; ++i)
    pieces.append(bulgePiece(points[i], points[(i + 1) % count].point, i, normal));
  return pieces;
}

KxDbCurvePiece PolylineParts::segment(int index) const {
  return bulgePiece(vertex(index), vertex(index + 1).point, index, normal_);
}

std::unique_ptr<KxDbCurve> segmentOf(const KxDbCurvePiece& piece) {
  if (piece.isStraight()) {
    auto line = std::make_unique<KxDbLine>();
    line->setStartPoint(piece.pointAt(piece.start));
    line->setEndPoint(piece.pointAt(piece.end));
    return line;
  }
  auto arc = std::make_unique<KxDbArc>();
  const KxGeVector3d normal = piece.u.crossProduct(piece.v).normal();
  const auto angle = [&](double param) { return angleInPlane(piece.pointAt(param) - piece.origin, normal); };
  arc->setCenter(piece.origin);
  arc->setRadius(piece.u.length());
  arc->setNormal(normal);
  // An arc entity runs counterclockwise about its normal, so a piece that turns the other way
  // swaps its ends.
  arc->setStartAngle(angle(piece.turn > 0 ? piece.start : piece.end));
  arc->setEndAngle(angle(piece.turn > 0 ? piece.end : piece.start));
  return arc;
}

Kstx::ErrorStatus KxDbPolyline::getBulgeAt(unsigned index, double& bulge) const {
  if (index >= numVerts()) return Kstx::eOutOfRange;
  bulge = vertices_[static_cast<int>(index)].bulge;
  return Kstx::eOk;
}

Kstx::ErrorStatus KxDbPolyline::getArcSegAt(unsigned index, KxGeCircArc& arc) const {
  const KxArray<KxDbCurvePiece> all = pieces();
  if (index >= static_cast<unsigned>(all.length())) return Kstx::eOutOfRange;
  const int from = static_cast<int>(index);
  if (all[from].isStraight()) return Kstx::eNotApplicable;
  // The closing segment ends at the first vertex.
  const int to = (from + 1) % vertices_.length();
  arc = KxGeCircArc::ofBulge(vertices_[from].point, vertices_[to].point, vertices_[from].bulge);
  arc.center = all[from].origin;
  return Kstx::eOk;
}

Kstx::ErrorStatus KxDbPolyline::convertFrom(const KxDb2dPolyline& source) {
  KxArray<KxDbPolylineVertex> all;
  for (const KxDbObjectId& id : source.vertexIds()) {
    // Vertices are gathered before anything is set, so one that can't be opened leaves this
    // polyline unchanged.
    const KxDbObjectPointer<KxDb2dVertex> vertex(id);
    if (!vertex) return vertex.status();
    if (vertex->vertexType() != kKxDbFitVertex)
      all.append({{vertex->position().x, vertex->position().y}, vertex->bulge()});
  }
  setNormal(source.normal());
  setElevation(source.elevation());
  setClosed(source.isClosedByFlag());
  return setVertices(all);
}

KxArray<KxDbCurvePiece> KxDbPolyline::pieces() const {
  const PolylineParts parts(*this);
  KxArray<KxDbCurvePiece> pieces;
  for (int i = 0; i < parts.segments(); ++i) pieces.append(parts.segment(i));
  return pieces;
}

Kstx::ErrorStatus KxDbPolyline::transformBy(const KxGeMatrix3d& transform) {
  const auto isBent = [](const KxDbPolylineVertex& vertex) {
    return std::abs(vertex.bulge) > kStraightBulge;
  };
  // Uneven scaling would make an ellipse of an arc, which a bulge can't express. The refusal comes
  // before any change.
  if (!transform.isUniScaledOrtho() && std::any_of(vertices_.begin(), vertices_.end(), isBent))
    return Kstx::eCannotScaleNonUniformly;
  const KxGeVector3d facing = transformedNormal(transform, normal());
  // Leads from old plane coordinates to the world, through the transform, and into the coordinates
  // of the new plane.
  const KxGeMatrix3d change =
      KxGeMatrix3d::planeToWorld(facing).inverse() * transform * KxGeMatrix3d::planeToWorld(normal());
  KxArray<KxDbPolylineVertex> all = vertices();
  // Gives the new elevation when there are no vertices. Otherwise the last vertex supplies it, as
  // all of them share one height.
  KxGePoint3d flat = change * KxGePoint3d{0, 0, elevation()};
  for (KxDbPolylineVertex& vertex : all) {
    flat = change * KxGePoint3d{vertex.point.x, vertex.point.y, elevation()};
    vertex.point = {flat.x, flat.y};
  }
  setNormal(facing);
  setElevation(flat.z);
  return setVertices(all);
}

KxArray<KxGePoint3d> KxDbPolyline::getStretchPoints() const {
  const KxGeMatrix3d plane = KxGeMatrix3d::planeToWorld(normal());
  KxArray<KxGePoint3d> points;
  // The order is that of the vertices, because moveStretchPointsAt takes its indices as positions
  // in the vertex array.
  for (const KxDbPolylineVertex& vertex : vertices_)
    points.append(plane * KxGePoint3d{vertex.point.x, vertex.point.y, elevation()});
  return points;
}

Kstx::ErrorStatus KxDbPolyline::moveStretchPointsAt(const KxArray<int>& indices, const KxGeVector3d& offset) {
  if (indices.isEmpty()) return Kstx::eOk;
  const KxGeVector3d flat = KxGeMatrix3d::planeToWorld(normal()).inverse() * offset;
  KxArray<KxDbPolylineVertex> all = vertices();
  // The part of the offset along the normal is dropped, so the vertices stay in their plane and
  // the elevation keeps its value.
  for (const int i : indices) all[i].point = {all[i].point.x + flat.x, all[i].point.y + flat.y};
  return setVertices(all);
}

KxDbEntity* KxDbPolyline::subentPtr(const KxDbFullSubentPath& path) const {
  const PolylineParts parts(*this);
  // Edges are counted from 1 and segments from 0, so an index of 0 becomes -1 and is refused.
  const int segment = path.subentIndex() - 1;
  if (path.subentType() != KxDb::kEdgeSubentType || segment < 0 || segment >= parts.segments())
    return nullptr;
  // The caller takes ownership of the new entity.
  return segmentOf(parts.segment(segment)).release();
}

void KxDbPolyline::list() const {
  KxDbCurve::list();
  // Goes by the flag, so a polyline whose ends merely meet is listed as open.
  kxutPrintf(L"  %s\n", isClosedByFlag() ? L"Closed" : L"Open");
  listVertices(getStretchPoints(), pieces());
}
