#include <algorithm>
#include <array>

#include "host/kxdb/curves/bulge_piece.h"
#include "host/kxdb/curves/geometry_of.h"
#include "host/kxdb/curves/nearness.h"
#include "host/kxdb/dimensions/attaching.h"
#include "host/kxdb/drawings.h"
#include "host/kxdb/references/external_drawings.h"
#include "host/kxdb/viewed_through.h"
#include "host/kxdb/viewports_at.h"
#include "kxdb/database.h"
#include "kxdb/leader.h"
#include "kxdb/other_curves.h"
#include "kxdb/polyline.h"
#include "kxdb/vertex_polylines.h"
#include "kxdb/viewport.h"
#include "kxgs/vectorize_view.h"

namespace {

// Leads down to an entity, also through other drawings, and from its coordinates to those where the point
// lies.
struct Way {
  KxArray<KxDbObjectId> ids = KxArray<KxDbObjectId>();
  KxGeMatrix3d toSpace = {};
  KxDb::SubentType type = KxDb::kNullSubentType;
  int subent = 0;
};

// What lies in another drawing is named by handles, from the second level on; a viewport isn't a level.
void setPath(const Way& way, KxDbOsnapPointRef& reference) {
  const auto isElsewhere = [&](const KxDbObjectId& id) { return id.database() != way.ids[0].database(); };
  const auto elsewhere = std::find_if(way.ids.begin(), way.ids.end(), isElsewhere);
  KxArray<KxDbObjectId> own;
  for (auto id = way.ids.begin(); id != elsewhere; ++id) own.append(*id);
  reference.setIdPath(KxDbFullSubentPath(own, way.type, way.subent));
  if (elsewhere == way.ids.end()) return;
  KxArray<KxDbHandle> handles;
  const int first = way.ids[0].objectClass() == KxDbViewport::desc() ? 2 : 1;
  for (int i = first; i < way.ids.length(); ++i) handles.append(way.ids[i].handle());
  reference.setXrefHandles(handles);
}

std::unique_ptr<KxDbEntity> partOf(const Way& way) {
  const auto* entity = liveObject<KxDbEntity>(way.ids.last());
  const auto* polyline = entity ? liveObject<KxDbVertexPolyline>(entity->ownerId()) : nullptr;
  if (!entity) return nullptr;
  if (polyline) {
    const KxArray<KxDbCurvePiece> pieces = polyline->pieces();
    const int index = polyline->curveVertexIds().find(way.ids.last());
    return index >= 0 && index < pieces.length() ? segmentOf(pieces[index]) : nullptr;
  }
  const KxDbFullSubentPath path(way.ids, way.type, way.subent);
  return std::unique_ptr<KxDbEntity>(path.hasSubent() ? entity->subentPtr(path)
                                                      : static_cast<KxDbEntity*>(entity->clone()));
}

std::unique_ptr<KxDbEntity> placedPart(const Way& way) {
  const std::unique_ptr<KxDbEntity> part = partOf(way);
  KxDbEntity* placed = nullptr;
  if (part) part->getTransformedCopy(way.toSpace, placed);
  return std::unique_ptr<KxDbEntity>(placed);
}

double paramAt(const Way& way, const KxGePoint3d& point) {
  const std::unique_ptr<KxDbEntity> placed = placedPart(way);
  if (!placed || !placed->isKindOf(KxDbCurve::desc())) return 0;
  const auto& curve = static_cast<const KxDbCurve&>(*placed);
  double param = 0, length = 0;
  if (curve.getParamAtPoint(point, param) != Kstx::eOk) return 0;
  const bool isLine =
      curve.isKindOf(KxDbLine::desc()) && curve.getEndParam(length) == Kstx::eOk && length > 0;
  return isLine ? param / length : param;
}

// The part of an entity that is one of its pieces.
Way wayToPart(const KxDbEntity& entity, int index, Way way) {
  if (entity.isKindOf(KxDbPolyline::desc())) {
    way.type = KxDb::kEdgeSubentType;
    way.subent = index + 1;
  }
  if (entity.isKindOf(KxDbVertexPolyline::desc()))
    way.ids.append(static_cast<const KxDbVertexPolyline&>(entity).curveVertexIds()[index]);
  return way;
}

Way wayAlong(const KxDbFullSubentPath& path) {
  Way way{.ids = path.objectIds(), .toSpace = {}, .type = path.subentType(), .subent = path.subentIndex()};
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

KxDbOsnapPointRef referenceTo(const Way& way, KxDb::OsnapMode mode, const KxGePoint3d& point) {
  KxDbOsnapPointRef reference;
  reference.setOsnapType(mode);
  setPath(way, reference);
  reference.setNearPointParam(paramAt(way, point));
  return reference;
}

// What goes first when several things lie at the point.
constexpr std::array kPreferred{KxDb::kOsModeEnd, KxDb::kOsModeStart, KxDb::kOsModeNode, KxDb::kOsModeIns,
                                KxDb::kOsModeMid, KxDb::kOsModeCen,   KxDb::kOsModeQuad};

class SnapSearch {
 public:
  explicit SnapSearch(const KxGePoint3d& point) : point_(point) {}

  void walk(const std::vector<KxDbObjectId>& entities, const Way& outside) {
    for (const KxDbObjectId& id : entities) {
      Way way = outside;
      way.ids.append(id);
      const auto* entity = liveObject<KxDbEntity>(id);
      if (!entity) continue;
      if (entity->isKindOf(KxDbBlockReference::desc())) {
        const auto& reference = static_cast<const KxDbBlockReference&>(*entity);
        const ShownBlock block(reference);
        way.toSpace = way.toSpace * reference.blockTransform();
        walk(block.entities(), way);
      } else if (!entity->isKindOf(KxDbLeader::desc()) && !entity->isKindOf(KxDbHelix::desc())) {
        look(*entity, way);
      }
    }
  }

  std::optional<KxDbOsnapPointRef> found() const {
    if (best_ < kPreferred.size()) return referenceTo(way_, kPreferred[best_], point_);
    if (crossing_.size() < 2) return std::nullopt;
    KxDbOsnapPointRef reference = referenceTo(crossing_[0], KxDb::kOsModeIntersec, point_), other;
    setPath(crossing_[1], other);
    reference.setIntIdPath(other.getIdPath());
    reference.setXrefIntHandles(other.getXrefHandles());
    return reference;
  }

 private:
  void offer(KxDb::OsnapMode mode, const KxGePoint3d& at, const Way& way) {
    const auto rank =
        static_cast<std::size_t>(std::find(kPreferred.begin(), kPreferred.end(), mode) - kPreferred.begin());
    if (rank >= best_ || !isNear(point_, at)) return;
    best_ = rank;
    way_ = way;
  }

  void look(const KxDbEntity& entity, const Way& way) {
    if (!entity.isKindOf(KxDbCurve::desc())) {
      for (const KxDb::OsnapMode mode : {KxDb::kOsModeNode, KxDb::kOsModeIns}) {
        KxArray<KxGePoint3d> points;
        entity.getOsnapPoints(mode, 0, {}, {}, {}, points);
        for (const KxGePoint3d& at : points) offer(mode, way.toSpace * at, way);
      }
      return;
    }
    const KxArray<KxDbCurvePiece> pieces = static_cast<const KxDbCurve&>(entity).pieces();
    bool isOnCurve = false;
    for (int i = 0; i < pieces.length(); ++i) {
      const KxDbCurvePiece piece = pieces[i].transformed(way.toSpace);
      lookAt(piece, wayToPart(entity, i, way));
      isOnCurve = isOnCurve || isOn(piece, point_);
    }
    if (isOnCurve) crossing_.push_back(way);
  }

  void lookAt(const KxDbCurvePiece& piece, const Way& way) {
    const auto at = [&](double param) { return piece.pointAt(param); };
    const bool isWhole = !piece.isStraight() && piece.isFinite() && isNear(at(piece.start), at(piece.end));
    if (std::isfinite(piece.end) && !isWhole) offer(KxDb::kOsModeEnd, at(piece.end), way);
    if (std::isfinite(piece.start) && !isWhole) offer(KxDb::kOsModeStart, at(piece.start), way);
    if (piece.isFinite() && !isWhole) offer(KxDb::kOsModeMid, at((piece.start + piece.end) / 2), way);
    if (piece.isStraight()) return;
    offer(KxDb::kOsModeCen, piece.origin, way);
    if (way.subent > 0 || piece.base != 0) return;  // a segment has no axes of its own
    for (const KxGeVector3d& out : {piece.u, piece.v, -piece.u, -piece.v})
      if (const KxGePoint3d quadrant = piece.origin + out; isOn(piece, quadrant))
        offer(KxDb::kOsModeQuad, quadrant, way);
  }

  const KxGePoint3d point_;
  std::size_t best_ = kPreferred.size();
  Way way_;
  std::vector<Way> crossing_;
};

}  // namespace

std::optional<KxDbOsnapPointRef> snapAt(const KxDbDatabase& drawing, KxDbObjectId spaceId,
                                        const KxGePoint3d& point) {
  const auto* space = liveObject<KxDbBlockTableRecord>(spaceId);
  if (!space) return std::nullopt;
  SnapSearch search(point);
  search.walk(shownEntities(*space), Way());
  if (spaceId != drawing.paperSpaceId()) return search.found();
  for (const auto& [viewport, toPaper] : viewportsAt(drawing, point)) {
    const ViewedThrough through(viewport);
    search.walk(shownEntities(*liveObject<KxDbBlockTableRecord>(drawing.modelSpaceId())),
                Way{.ids = {viewport}, .toSpace = toPaper});
  }
  return search.found();
}

std::unique_ptr<KxDbEntity> placedPart(const KxDbFullSubentPath& path) { return placedPart(wayAlong(path)); }

KxDbFullSubentPath pathToSegment(const KxDbFullSubentPath& path, const KxGePoint3d& point) {
  const Way way = wayAlong(path);
  const auto* entity = liveObject<KxDbEntity>(way.ids.last());
  const std::vector<KxDbCurvePiece> pieces = entity ? piecesOf(*entity) : std::vector<KxDbCurvePiece>();
  if (pieces.empty()) return path;
  const auto distance = [&](const KxDbCurvePiece& piece) {
    const KxDbCurvePiece placed = piece.transformed(way.toSpace);
    return placed.pointAt(placed.paramNear(point)).distanceTo(point);
  };
  const auto nearest = std::min_element(
      pieces.begin(), pieces.end(), [&](const auto& a, const auto& b) { return distance(a) < distance(b); });
  const Way part = wayToPart(*entity, static_cast<int>(nearest - pieces.begin()), way);
  return KxDbFullSubentPath(part.ids, part.type, part.subent);
}

KxDbOsnapPointRef snapTo(const KxDbFullSubentPath& path, KxDb::OsnapMode mode, const KxGePoint3d& point) {
  return referenceTo(wayAlong(path), mode, point);
}
