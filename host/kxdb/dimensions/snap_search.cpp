#include <algorithm>
#include <array>
#include <set>

#include "host/kxdb/curves/bulge_piece.h"
#include "host/kxdb/curves/geometry_of.h"
#include "host/kxdb/dimensions/attaching.h"
#include "host/kxdb/dimensions/snap_walk.h"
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
  if (leadsThroughStandIn(way.ids)) return;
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

std::unique_ptr<KxDbEntity> partOf(const SnapWay& way) {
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

std::unique_ptr<KxDbEntity> placedPart(const SnapWay& way) {
  const std::unique_ptr<KxDbEntity> part = partOf(way);
  KxDbEntity* placed = nullptr;
  if (part) part->getTransformedCopy(way.toSpace, placed);
  return std::unique_ptr<KxDbEntity>(placed);
}

double paramAt(const SnapWay& way, const KxGePoint3d& point) {
  const std::unique_ptr<KxDbEntity> placed = placedPart(way);
  if (!placed || !placed->isKindOf(KxDbCurve::desc())) return 0;
  const auto& curve = static_cast<const KxDbCurve&>(*placed);
  double param = 0, length = 0;
  if (curve.getParamAtPoint(point, param) != Kstx::eOk) return 0;
  const bool isLine =
      curve.isKindOf(KxDbLine::desc()) && curve.getEndParam(length) == Kstx::eOk && length > 0;
  return isLine ? param / length : param;
}

SnapWay wayAlong(const KxDbFullSubentPath& path) {
  SnapWay way{
      .ids = path.objectIds(), .toSpace = {}, .type = path.subentType(), .subent = path.subentIndex()};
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

KxDbOsnapPointRef referenceTo(const SnapWay& way, KxDb::OsnapMode mode, const KxGePoint3d& point) {
  KxDbOsnapPointRef reference;
  reference.setOsnapType(mode);
  setPath(way, reference);
  reference.setNearPointParam(paramAt(way, point));
  return reference;
}

// Which kinds of points go first when several things lie there, behind the centre of a whole circle: lines
// end at a hole because of that. Either end is as good as the other, and by chance many things have their
// middles somewhere.
constexpr std::array kPreferred{KxDb::kOsModeEnd, KxDb::kOsModeNode, KxDb::kOsModeIns,
                                KxDb::kOsModeCen, KxDb::kOsModeQuad, KxDb::kOsModeMid};

std::size_t placeInOrder(KxDb::OsnapMode mode, const SnapWay& way) {
  const auto* curve = liveObject<KxDbCurve>(way.ids.last());
  if (mode == KxDb::kOsModeCen && !way.subent && curve && curve->isClosed()) return 0;
  const KxDb::OsnapMode kind = mode == KxDb::kOsModeStart ? KxDb::kOsModeEnd : mode;
  return 1 +
         static_cast<std::size_t>(std::find(kPreferred.begin(), kPreferred.end(), kind) - kPreferred.begin());
}

using Entities = std::set<KxDbObjectId>;

// What has to do with a point.
class WalkAt : public SnapWalk {
 protected:
  explicit WalkAt(const KxGePoint3d& point) : point_(point) {
    const KxGeVector3d away{reach(point), reach(point), reach(point)};
    around_.least = point - away;
    around_.most = point + away;
  }

  static double reach(const KxGePoint3d& point) { return 1000 * nearness(point); }

  const KxGePoint3d point_;

 private:
  bool matters(const Box& box) const override { return around_.touches(box); }

  Box around_;
};

// What has an end, a middle or the like at a point.
class EntitiesAt : public WalkAt {
 public:
  explicit EntitiesAt(const KxGePoint3d& point) : WalkAt(point) {}
  Entities found;

 private:
  void offer(KxDb::OsnapMode, const KxGePoint3d& at, const SnapWay& way) override {
    if (isNear(point_, at)) found.insert(way.ids.last());
  }
  void passCurve(const std::vector<KxDbCurvePiece>&, const SnapWay&) override {}
};

class SnapSearch : public WalkAt {
 public:
  // Some entities go before others that have a point of the same kind there.
  SnapSearch(const KxGePoint3d& point, const Entities& first) : WalkAt(point), first_(first) {}

  std::optional<KxDbOsnapPointRef> found() const {
    if (best_ < kNone) return ::referenceTo(way_, mode_, point_);
    for (std::size_t i = 1; i < passing_.size(); ++i)
      for (std::size_t j = 0; j < i; ++j)
        if (meetHere(passing_[j], passing_[i])) return referenceTo(passing_[j].way, passing_[i].way);
    return std::nullopt;
  }

 private:
  struct Passing {
    std::vector<KxDbCurvePiece> pieces;
    SnapWay way;
  };

  static constexpr std::size_t kNone = 2 * (1 + kPreferred.size());

  void offer(KxDb::OsnapMode mode, const KxGePoint3d& at, const SnapWay& way) override {
    if (!isNear(point_, at) || leadsThroughStandIn(way.ids)) return;
    const std::size_t rank = 2 * placeInOrder(mode, way) + !first_.contains(way.ids.last());
    if (rank >= best_) return;
    best_ = rank;
    mode_ = mode;
    way_ = way;
  }

  void passCurve(const std::vector<KxDbCurvePiece>& pieces, const SnapWay& way) override {
    Passing curve{.pieces = {}, .way = way};
    std::copy_if(pieces.begin(), pieces.end(), std::back_inserter(curve.pieces),
                 [&](const KxDbCurvePiece& piece) { return isOn(piece, point_); });
    if (!curve.pieces.empty() && !leadsThroughStandIn(way.ids)) passing_.push_back(std::move(curve));
  }

  // Two that lie on each other, as the outlines of neighbours do, don't cross anywhere.
  bool meetHere(const Passing& one, const Passing& other) const {
    for (const KxDbCurvePiece& a : one.pieces)
      for (const KxDbCurvePiece& b : other.pieces)
        for (const KxGePoint3d& meeting : meetings(a, {}, b, {}))
          if (meeting.distanceTo(point_) <= reach(point_)) return true;
    return false;
  }

  KxDbOsnapPointRef referenceTo(const SnapWay& one, const SnapWay& other) const {
    KxDbOsnapPointRef reference = ::referenceTo(one, KxDb::kOsModeIntersec, point_), crossing;
    setPath(other, crossing);
    reference.setIntIdPath(crossing.getIdPath());
    reference.setXrefIntHandles(crossing.getXrefHandles());
    return reference;
  }

  const Entities& first_;
  std::size_t best_ = kNone;
  KxDb::OsnapMode mode_{};
  SnapWay way_;
  std::vector<Passing> passing_;
};

}  // namespace

std::vector<std::optional<KxDbOsnapPointRef>> snapsAt(const KxDbDatabase& drawing,
                                                      KxDbObjectId spaceOrViewport,
                                                      const std::vector<KxGePoint3d>& points) {
  Entities once, often;
  for (const KxGePoint3d& point : points) {
    EntitiesAt search(point);
    search.walk(drawing, spaceOrViewport, point);
    for (const KxDbObjectId& id : search.found)
      if (!once.insert(id).second) often.insert(id);
  }
  std::vector<std::optional<KxDbOsnapPointRef>> found;
  for (const KxGePoint3d& point : points) {
    SnapSearch search(point, often);
    search.walk(drawing, spaceOrViewport, point);
    found.push_back(search.found());
  }
  return found;
}

std::unique_ptr<KxDbEntity> placedPart(const KxDbFullSubentPath& path) { return placedPart(wayAlong(path)); }

KxDbFullSubentPath pathToSegment(const KxDbFullSubentPath& path, const KxGePoint3d& point) {
  const SnapWay way = wayAlong(path);
  const auto* entity = liveObject<KxDbEntity>(way.ids.last());
  const std::vector<KxDbCurvePiece> pieces = entity ? piecesOf(*entity) : std::vector<KxDbCurvePiece>();
  if (pieces.empty()) return path;
  const auto distance = [&](const KxDbCurvePiece& piece) {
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
