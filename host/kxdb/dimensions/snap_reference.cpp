/*
 * Converts between the way to an entity, with its transform to the space, and the reference by
 * which a dimension keeps a point of it. One direction writes the path, the handles and the
 * parameter of the point. The other rebuilds the transform from a path by going through its blocks
 * and viewports, so that the part can be copied to where it is seen. Parts and segments are owned
 * by the caller, and null stands for what can't be found.
 */
#include "host/kxdb/dimensions/snap_reference.h"

#include <algorithm>

#include "host/kxdb/curves/bulge_piece.h"
#include "host/kxdb/curves/geometry_of.h"
#include "host/kxdb/dimensions/attaching.h"
#include "host/kxdb/drawings.h"
#include "host/kxdb/references/external_files.h"
#include "kxdb/block_reference.h"
#include "kxdb/polyline.h"
#include "kxdb/vertex_polylines.h"
#include "kxdb/viewport.h"
#include "kxgs/vectorize_view.h"

namespace {

// The path stays empty where what it leads to is only looked at. What lies in another drawing is named by
// handles, from the second level on; a viewport isn't a level.
void setPath(const SnapWay& way, KxDbOsnapPointRef& reference) {
  // The reference keeps its type and parameter then, but names no entity.
  if (leadsThroughStandIn(way.ids)) return;
  const auto isElsewhere = [&](const KxDbObjectId& id) { return id.database() != way.ids[0].database(); };
  const auto elsewhere = std::find_if(way.ids.begin(), way.ids.end(), isElsewhere);
  KxArray<KxDbObjectId> own;
  // Ids of this drawing end at the first one from another: of a block reference here and a line
  // there, only the block reference stays in the path.
  for (auto id = way.ids.begin(); id != elsewhere; ++id) own.append(*id);
  reference.setIdPath(KxDbFullSubentPath(own, way.type, way.subent));
  if (elsewhere == way.ids.end()) return;
  KxArray<KxDbHandle> handles;
  // The first level is already named by the path. For a viewport, a block reference and a line,
  // the handles start at 2 with the line; without the viewport they start at 1, with the line
  // again.
  const int first = way.ids[0].objectClass() == KxDbViewport::desc() ? 2 : 1;
  for (int i = first; i < way.ids.length(); ++i) handles.append(way.ids[i].handle());
  reference.setXrefHandles(handles);
}

std::unique_ptr<KxDbEntity> partOf(const SnapWay& way) {
  const auto* entity = liveObject<KxDbEntity>(way.ids.last());
  // A segment of such a polyline is named by its vertex, so the owner of the last id tells whether
  // there are pieces to choose from.
  const auto* polyline = entity ? liveObject<KxDbVertexPolyline>(entity->ownerId()) : nullptr;
  if (!entity) return nullptr;
  if (polyline) {
    const KxArray<KxDbCurvePiece> pieces = polyline->pieces();
    const int index = polyline->curveVertexIds().find(way.ids.last());
    // Piece and vertex share their index. A vertex without a piece of its own gives null.
    return index >= 0 && index < pieces.length() ? segmentOf(pieces[index]) : nullptr;
  }
  const KxDbFullSubentPath path(way.ids, way.type, way.subent);
  return std::unique_ptr<KxDbEntity>(path.hasSubent() ? entity->subentPtr(path)
                                                      : static_cast<KxDbEntity*>(entity->clone()));
}

std::unique_ptr<KxDbEntity> placedPart(const SnapWay& way) {
  const std::unique_ptr<KxDbEntity> part = partOf(way);
  KxDbEntity* placed = nullptr;
  // The copy stays null if there is no part or none was made, which the callers test for.
  if (part) part->getTransformedCopy(way.toSpace, placed);
  return std::unique_ptr<KxDbEntity>(placed);
}

// Gives 0 for what isn't a curve or doesn't have the point.
double paramAt(const SnapWay& way, const KxGePoint3d& point) {
  const std::unique_ptr<KxDbEntity> placed = placedPart(way);
  if (!placed || !placed->isKindOf(KxDbCurve::desc())) return 0;
  const auto& curve = static_cast<const KxDbCurve&>(*placed);
  double param = 0, length = 0;
  if (curve.getParamAtPoint(point, param) != Kstx::eOk) return 0;
  const bool isLine =
      curve.isKindOf(KxDbLine::desc()) && curve.getEndParam(length) == Kstx::eOk && length > 0;
  // For a line the parameter becomes a share of its whole: 4 of an end parameter of 10 gives 0.4.
  // Other curves keep their own. The test for a positive end avoids a division by zero.
  return isLine ? param / length : param;
}

SnapWay wayAlong(const KxDbFullSubentPath& path) {
  SnapWay way{
      .ids = path.objectIds(), .toSpace = {}, .type = path.subentType(), .subent = path.subentIndex()};
  // Starts at the second last id, as the last is the entity itself, and goes outwards. Each
  // transform is put in front: for a viewport V and a block B the result is V * B, so a point
  // passes through the block first.
  for (int i = way.ids.length() - 2; i >= 0; --i) {
    KxGeMatrix3d outwards;
    if (const auto* reference = liveObject<KxDbBlockReference>(way.ids[i]))
      outwards = reference->blockTransform();
    if (const auto* viewport = liveObject<KxDbViewport>(way.ids[i]))
      KxGsBaseVectorizeView(*viewport).getModelToPaper(outwards);
    way.toSpace = outwards * way.toSpace;
  }
  return way;
}

}  // namespace

KxDbOsnapPointRef referenceTo(const SnapWay& way, KxDb::OsnapMode mode, const KxGePoint3d& point) {
  KxDbOsnapPointRef reference;
  reference.setOsnapType(mode);
  setPath(way, reference);
  reference.setNearPointParam(paramAt(way, point));
  return reference;
}

void setCrossing(const SnapWay& way, KxDbOsnapPointRef& reference) {
  KxDbOsnapPointRef crossing;
  setPath(way, crossing);
  reference.setIntIdPath(crossing.getIdPath());
  reference.setXrefIntHandles(crossing.getXrefHandles());
}

std::unique_ptr<KxDbEntity> placedPart(const KxDbFullSubentPath& path) { return placedPart(wayAlong(path)); }

// An entity without pieces keeps its path. Otherwise the path leads to the piece nearest to the
// point, the first of several equally near.
KxDbFullSubentPath pathToSegment(const KxDbFullSubentPath& path, const KxGePoint3d& point) {
  const SnapWay way = wayAlong(path);
  const auto* entity = liveObject<KxDbEntity>(way.ids.last());
  const std::vector<KxDbCurvePiece> pieces = entity ? piecesOf(*entity) : std::vector<KxDbCurvePiece>();
  if (pieces.empty()) return path;
  const auto distance = [&](const KxDbCurvePiece& piece) {
    // Compared after the transform, because the point is given in the space and an uneven scale
    // can change which piece is nearest.
    const KxDbCurvePiece placed = piece.transformed(way.toSpace);
    return placed.pointAt(placed.paramNear(point)).distanceTo(point);
  };
  const auto nearest = std::min_element(
      pieces.begin(), pieces.end(), [&](const auto& a, const auto& b) { return distance(a) < distance(b); });
  const SnapWay part = wayToPart(*entity, static_cast<int>(nearest - pieces.begin()), way);
  return KxDbFullSubentPath(part.ids, part.type, part.subent);
}

KxDbOsnapPointRef snapTo(const KxDbFullSubentPath& path, KxDb::OsnapMode mode, const KxGePoint3d& point) {
  return referenceTo(wayAlong(path), mode, point);
}
