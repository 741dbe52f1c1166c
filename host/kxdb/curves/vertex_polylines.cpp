/*
 * Polylines whose vertices are objects of their own. The shared base works on places, which are
 * world points with the id and bulge of their vertex: places() of the derived class gathers them,
 * the base builds pieces from them or moves the copies, and setPlaces() writes them back. While
 * the polyline has no database its vertices wait in looseVertices_, and bringVertices makes them
 * residents once it has one.
 */
#include "kxdb/vertex_polylines.h"

#include "host/kxdb/curves/bulge_piece.h"
#include "host/kxdb/curves/round_piece.h"
#include "host/kxdb/drawing_state.h"
#include "host/kxdb/entities/listing.h"
#include "host/kxdb/file/member_walk.h"
#include "host/kxdb/live_ids.h"
#include "kxcore/print.h"

// Both vertex classes share one name, and so do both polylines, so the name alone can't tell them
// apart.
KXDB_DEFINE(KxDb2dVertex, KxDbEntity, L"VERTEX", KXDB_2D_VERTEX_MEMBERS)
KXDB_DEFINE(KxDb3dPolylineVertex, KxDbEntity, L"VERTEX", KXDB_3D_VERTEX_MEMBERS)
KXDB_DEFINE_ABSTRACT(KxDbVertexPolyline, KxDbCurve, KXDB_VERTEX_POLYLINE_MEMBERS)
KXDB_DEFINE(KxDb2dPolyline, KxDbVertexPolyline, L"POLYLINE", KXDB_2D_POLYLINE_MEMBERS)
KXRX_DEFINE(KxDb3dPolyline, KxDbVertexPolyline, L"POLYLINE")

KxDbVertexPolyline::~KxDbVertexPolyline() = default;

// Without a database the polyline takes ownership of the vertex. With one the vertex becomes a
// resident under the polyline and takes its layer, and it isn't closed here.
Kstx::ErrorStatus KxDbVertexPolyline::appendVertex(KxDbEntity* vertex) {
  if (!vertex) return Kstx::eNullPtr;
  if (!vertex->objectId().isNull()) return Kstx::eAlreadyInDb;
  if (!database()) {
    looseVertices_.emplace_back(vertex);
    return Kstx::eOk;
  }
  Kstx::ErrorStatus status = beginChange();
  if (status == Kstx::eOk) status = makeResident(database(), vertex, objectId());
  if (status != Kstx::eOk) return status;
  vertices_.append(vertex->objectId());
  return vertex->setLayer(layerId());
}

void KxDbVertexPolyline::bringVertices() {
  // The member is emptied before the walk, because appendVertex can add to it. release() keeps the
  // vertex from being deleted here when the drawing has it.
  for (std::unique_ptr<KxDbEntity>& vertex : std::exchange(looseVertices_, {})) {
    const KxDbObjectPointer<KxDbEntity> brought(vertex.release());
    appendVertex(brought.get());
  }
}

KxArray<KxDbObjectId> KxDbVertexPolyline::vertexIds() const { return liveIds(vertices_); }

KxArray<KxDbObjectId> KxDbVertexPolyline::curveVertexIds() const {
  KxArray<KxDbObjectId> ids;
  for (const Place& place : places()) ids.append(place.id);
  return ids;
}

KxArray<KxDbCurvePiece> KxDbVertexPolyline::pieces() const {
  std::vector<BulgePoint> points;
  for (const Place& place : places()) points.push_back({place.point, place.bulge});
  return bulgePieces(points, isClosedByFlag(), plane());
}

Kstx::ErrorStatus KxDbVertexPolyline::transformBy(const KxGeMatrix3d& transform) {
  // The checks and moves are made on copies, so a refusal at a later vertex leaves the earlier
  // ones where they were. Uneven scaling would turn an arc into part of an ellipse, which no bulge
  // can express.
  KxArray<Place> moved = places();
  for (Place& place : moved) {
    if (!transform.isUniScaledOrtho() && std::abs(place.bulge) > kStraightBulge)
      return Kstx::eCannotScaleNonUniformly;
    place.point = transform * place.point;
  }
  // Bulges aren't written back, as a mirror turns the normal over instead: for the normal (0,0,1),
  // mirroring x gives the axes (-1,0,0) and (0,1,0), whose cross product is (0,0,-1).
  return setPlaces(moved, transformedNormal(transform, plane()));
}

KxArray<KxGePoint3d> KxDbVertexPolyline::getStretchPoints() const {
  KxArray<KxGePoint3d> points;
  for (const Place& place : places()) points.append(place.point);
  return points;
}

Kstx::ErrorStatus KxDbVertexPolyline::moveStretchPointsAt(const KxArray<int>& indices,
                                                          const KxGeVector3d& offset) {
  if (indices.isEmpty()) return Kstx::eOk;
  KxArray<Place> moved = places();
  // Indices count in the order of getStretchPoints, since both come from places(), and must lie
  // within it.
  for (const int i : indices) moved[i].point = moved[i].point + offset;
  return setPlaces(moved, plane());
}

void KxDbVertexPolyline::list() const {
  KxDbCurve::list();
  kxutPrintf(L"  %s\n", isClosedByFlag() ? L"Closed" : L"Open");
  listVertices(getStretchPoints(), pieces());
}

namespace {

// Loose vertices come first, with a null id. The class is checked before the cast, and residents
// that are gone or are fit vertices are passed over.
template <typename Vertex, typename Add>
void walkVertices(const KxDbVertexPolyline& polyline,
                  const std::vector<std::unique_ptr<KxDbEntity>>& looseVertices, Add add) {
  for (const std::unique_ptr<KxDbEntity>& loose : looseVertices)
    if (loose->isKindOf(Vertex::desc())) add(KxDbObjectId(), static_cast<const Vertex&>(*loose));
  for (const KxDbObjectId& id : polyline.vertexIds()) {
    const auto* vertex = liveObject<Vertex>(id);
    if (vertex && vertex->vertexType() != kKxDbFitVertex) add(id, *vertex);
  }
}

}  // namespace

KxArray<KxDbVertexPolyline::Place> KxDb2dPolyline::places() const {
  KxArray<Place> all;
  const KxGeMatrix3d toWorld = KxGeMatrix3d::planeToWorld(normal());
  walkVertices<KxDb2dVertex>(*this, looseVertices(), [&](KxDbObjectId id, const KxDb2dVertex& vertex) {
    const KxGePoint3d flat = vertex.position();
    // The height comes from the polyline, not from the vertex: (1,2) at elevation 5 with the
    // normal (0,0,1) becomes (1,2,5).
    all.append({id, toWorld * KxGePoint3d{flat.x, flat.y, elevation()}, vertex.bulge()});
  });
  return all;
}

// The polyline changes with any of its vertices, so that whatever follows it hears of that.
Kstx::ErrorStatus KxDb2dPolyline::setPlaces(const KxArray<Place>& places, const KxGeVector3d& newNormal) {
  Kstx::ErrorStatus status = setNormal(newNormal);
  // Built from the new normal, because places() will read the points back with that one.
  const KxGeMatrix3d fromWorld = KxGeMatrix3d::planeToWorld(newNormal).inverse();
  for (const Place& place : places) {
    const KxDbObjectPointer<KxDb2dVertex> vertex(place.id, KxDb::kForWrite);
    if (!vertex) return vertex.status();
    const KxGePoint3d flat = fromWorld * place.point;
    status = vertex->setPosition({flat.x, flat.y, 0});
    // The vertices share one plane, so each gives the same height. Moved by 3 along z, the place
    // (1,2,5) leaves (1,2,0) in its vertex and 8 as the elevation.
    setElevation(flat.z);
  }
  return status;
}

KxArray<KxDbVertexPolyline::Place> KxDb3dPolyline::places() const {
  KxArray<Place> all;
  walkVertices<KxDb3dPolylineVertex>(*this, looseVertices(),
                                     [&](KxDbObjectId id, const KxDb3dPolylineVertex& vertex) {
                                       all.append({id, vertex.position()});
                                     });
  return all;
}

Kstx::ErrorStatus KxDb3dPolyline::setPlaces(const KxArray<Place>& places, const KxGeVector3d&) {
  // Only vertices are written below, so the polyline's own change has to be announced here. Their
  // positions are in world coordinates, which is why the normal goes unused.
  Kstx::ErrorStatus status = beginChange();
  for (const Place& place : places) {
    const KxDbObjectPointer<KxDb3dPolylineVertex> vertex(place.id, KxDb::kForWrite);
    if (!vertex) return vertex.status();
    status = vertex->setPosition(place.point);
  }
  return status;
}
