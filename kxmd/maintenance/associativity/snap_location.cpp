/*
 * Works out where the point of a dimension's snap reference lies now. locate copies the referenced
 * geometry into the outermost space, turns the stored snap type into a mode, gathers candidate
 * points for that mode and lets pickSnapCandidate choose the one that fits the old parameter or
 * point best. Gathering can lead back into locate for the reference that was snapped from, so one
 * Locating carries the list of references under way through the whole search. The caller's point
 * changes only when a new one is found; otherwise the result tells lost geometry from geometry
 * that can't be reached at present.
 */
#include "maintenance/associativity/snap_location.h"

#include <algorithm>

#include "access/fuzzy_equal.h"
#include "access/object_access.h"
#include "access/turns.h"
#include "kxdb/block_reference.h"
#include "kxdb/ellipse.h"
#include "kxdb/leader.h"
#include "kxdb/mtext.h"
#include "kxdb/other_curves.h"
#include "kxdb/point.h"
#include "kxdb/text.h"
#include "kxdb/viewport.h"
#include "maintenance/associativity/segment_geometry.h"
#include "maintenance/associativity/world_copy.h"

namespace {

const KxDbCurve* asCurve(const KxDbEntity& entity) {
  return entity.isKindOf(KxDbCurve::desc()) ? static_cast<const KxDbCurve*>(&entity) : nullptr;
}

// An object that is in use elsewhere is there all the same.
bool isFollowed(const KxDbDimAssoc& association, KxDbObjectId id) {
  // An object that opens must have the association among its persistent reactors; one that doesn't
  // open counts as gone only when it is erased. Both callers rule out a null id first.
  const auto object = openObjectSafe(id, KxDb::kForRead);
  return object ? object->hasPersistentReactor(association.objectId()) : !id.isErased();
}

// Types 1 to 10 serve as modes unchanged and 11 becomes the apparent intersection. Everything
// else, 0 and negative numbers included, falls back to the start point.
int snapModeOf(int osnapType) {
  constexpr int kApparentIntersection = 11;
  if (osnapType >= 1 && osnapType <= 10) return osnapType;
  return osnapType == kApparentIntersection ? KxDb::kOsModeApint : KxDb::kOsModeStart;
}

// Finds one reference's point. References from which others were snapped to may form a ring in a damaged
// drawing.
class Locating {
 public:
  explicit Locating(const KxDbDimAssoc& association) : association_(association) {}

  SnapLocation locate(const KxDbOsnapPointRef& reference, KxGePoint3d& point, double& param,
                      SnapStart start = SnapStart::Parameter);

 private:
  using Points = KxArray<KxGePoint3d>;

  KxGePoint3d lastPoint(const KxDbOsnapPointRef& reference, const KxGePoint3d& point);
  bool gather(const KxDbOsnapPointRef& reference, const KxDbEntity& entity, int mode, double param,
              const KxGePoint3d& point, Points& candidates);
  static bool snap(const KxDbEntity& entity, int mode, int marker, const KxGePoint3d& pick,
                   const KxGePoint3d& last, Points& candidates) {
    // The entity already lies in the outermost space, hence the identity.
    return entity.getOsnapPoints(static_cast<KxDb::OsnapMode>(mode), marker, pick, last,
                                 KxGeMatrix3d::kIdentity, candidates) == Kstx::eOk;
  }
  static bool addPointAt(const KxDbCurve& curve, double param, Points& candidates) {
    KxGePoint3d at;
    if (curve.getPointAtParam(param, at) != Kstx::eOk) return false;
    candidates.append(at);
    return true;
  }
  static bool gatherOfEllipse(const KxDbEllipse& ellipse, double param, const KxGePoint3d& point,
                              Points& candidates);

  const KxDbDimAssoc& association_;
  // Only grows during a search, which is what ends a ring of references.
  std::vector<const KxDbOsnapPointRef*> underWay_;
  // Set when the other object of an intersection can't be reached, also on the way to a last
  // point, and not cleared again. It turns a failed search from Lost into Unavailable.
  bool isUnavailable_ = false;
};

// Locates the reference that this one was snapped from, beginning at the same old point, and gives
// that point back when there is no such reference, when it is under way already or when it can't
// be found. If A was snapped from B and B from A, the search for A asks for B, B finds A in the
// list and goes on with the old point.
KxGePoint3d Locating::lastPoint(const KxDbOsnapPointRef& reference, const KxGePoint3d& point) {
  underWay_.push_back(&reference);
  const auto last = osnapPointRef(association_, reference.lastPointRef());
  if (!last || std::find(underWay_.begin(), underWay_.end(), last.get()) != underWay_.end()) return point;
  KxGePoint3d at = point;
  double param = 0;
  return locate(*last, at, param) == SnapLocation::Found ? at : point;
}

// A quadrant stays the one that it was, though the axes of the ellipse may have changed places.
bool Locating::gatherOfEllipse(const KxDbEllipse& ellipse, double param, const KxGePoint3d& point,
                               Points& candidates) {
  KxGePoint3d at;
  // A point that still lies on one of the four quadrants is kept as it is, whatever the parameter
  // says.
  for (int quarter = 0; quarter < 4; ++quarter)
    if (ellipse.getPointAtParam(quarter * kQuarterTurn, at) == Kstx::eOk && at.isEqualTo(point)) {
      candidates.append(point);
      return true;
    }
  if (ellipse.getPointAtParam(param, at) != Kstx::eOk) return false;
  // The old point's direction from the centre is compared with that of the parameter's place, and
  // a difference of a quarter or half turn is made up in the parameter. With the old point at 0
  // and the parameter's place at 270 degrees the difference is -270, which also means one quarter
  // forward. Other differences leave the parameter alone.
  const double turned = angleOrDefault(ellipse.center(), point, 0) - angleOrDefault(ellipse.center(), at, 0);
  const auto is = [&](double angle, double tolerance) { return fuzzyEqual(turned, angle, tolerance); };
  if (is(kQuarterTurn, 1e-9) || is(-3 * kQuarterTurn, 1e-9))
    param += kQuarterTurn;
  else if (is(-kQuarterTurn, 1e-9) || is(3 * kQuarterTurn, 1e-9))
    param -= kQuarterTurn;
  else if (is(kHalfTurn, 1e-10))
    param += kHalfTurn;
  else if (is(-kHalfTurn, 1e-10))
    param -= kHalfTurn;
  return addPointAt(ellipse, param, candidates);
}

// Appends the places that the mode allows. True doesn't promise that there are any, so locate
// tests the list as well.
bool Locating::gather(const KxDbOsnapPointRef& reference, const KxDbEntity& entity, int mode, double param,
                      const KxGePoint3d& point, Points& candidates) {
  const KxDbCurve* curve = asCurve(entity);
  const auto snapTo = [&](int snapMode) {
    return snap(entity, snapMode, reference.getIdPath().subentIndex(), point, lastPoint(reference, point),
                candidates);
  };
  KxGePoint3d end;
  switch (mode) {
    case KxDb::kOsModeStart:
    case KxDb::kOsModeEnd: {
      const auto get = mode == KxDb::kOsModeStart ? &KxDbCurve::getStartPoint : &KxDbCurve::getEndPoint;
      // Without a usable curve end both modes ask for end snaps, and pickSnapCandidate has to
      // choose among what comes back.
      if (!curve || (curve->*get)(end) != Kstx::eOk) return snapTo(KxDb::kOsModeEnd);
      candidates.append(end);
      return true;
    }
    case KxDb::kOsModeMid:
    case KxDb::kOsModeCen:
    case KxDb::kOsModeNode:
    case KxDb::kOsModeIns:
    case KxDb::kOsModeTan:
      return snapTo(mode);
    case KxDb::kOsModeQuad:
    case KxDb::kOsModePerp:
      if (entity.isKindOf(KxDbEllipse::desc()))
        return gatherOfEllipse(static_cast<const KxDbEllipse&>(entity), param, point, candidates);
      // A radius above 0 means an arc or a circle here, as -1 names no segment, so curve isn't
      // null.
      if (getArcGeometry(entity, -1).radius > 0) return addPointAt(*curve, param, candidates);
      return snapTo(mode);
    case KxDb::kOsModeNear:
      return curve ? addPointAt(*curve, param, candidates) : snapTo(mode);
    case KxDb::kOsModeIntersec:
    case KxDb::kOsModeApint: {
      const WorldCopy other =
          makeWorldCopyOfPathEntity(reference.getIntIdPath(), reference.getXrefIntHandles());
      isUnavailable_ = isUnavailable_ || other.isUnavailable;
      if (!other.entity) return false;
      // Two plain entities may also meet where only their extensions cross. With a block reference
      // on either side, only a crossing on both objects counts.
      const bool hasBlock =
          entity.isKindOf(KxDbBlockReference::desc()) || other.entity->isKindOf(KxDbBlockReference::desc());
      return entity.intersectWith(other.entity.get(), hasBlock ? KxDb::kOnBothOperands : KxDb::kExtendBoth,
                                  candidates) == Kstx::eOk;
    }
    default:
      return false;
  }
}

SnapLocation Locating::locate(const KxDbOsnapPointRef& reference, KxGePoint3d& point, double& param,
                              SnapStart start) {
  if (reference.getIdPath().objectIds().isEmpty()) return SnapLocation::Lost;
  // Goes out to the caller even when the search then fails.
  param = reference.nearPointParam();
  const WorldCopy copy = makeWorldCopyOfPathEntity(reference.getIdPath(), reference.getXrefHandles());
  if (copy.isUnavailable) return SnapLocation::Unavailable;
  int mode = snapModeOf(reference.osnapType());
  // An arc runs counter-clockwise, but a segment with a negative bulge runs clockwise, so the
  // segment's start is the arc's end and the other way round.
  if (copy.bulge < 0 && mode == KxDb::kOsModeStart)
    mode = KxDb::kOsModeEnd;
  else if (copy.bulge < 0 && mode == KxDb::kOsModeEnd)
    mode = KxDb::kOsModeStart;
  if (!copy.entity || !snapModeFits(*copy.entity, mode)) return SnapLocation::Lost;
  const KxDbCurve* curve = asCurve(*copy.entity);
  // own is in the curve's own measure, param in the one that references keep. If a moved point
  // turns out not to lie on the curve, the kept parameter is converted and used after all.
  double own = param;
  double atPoint = 0;
  if (start == SnapStart::Point && curve && curve->getParamAtPoint(point, atPoint) == Kstx::eOk)
    own = atPoint;
  else if (curve)
    convertCurveParam(*curve, own, false);
  Points candidates;
  const bool isGathered = gather(reference, *copy.entity, mode, own, point, candidates);
  if (!isGathered || candidates.isEmpty())
    return isUnavailable_ ? SnapLocation::Unavailable : SnapLocation::Lost;
  point = candidates[pickSnapCandidate(*copy.entity, own, point, mode, candidates)];
  // A point off the curve, such as a centre, has no parameter there, and the kept one stays.
  if (curve && curve->getParamAtPoint(point, own) == Kstx::eOk) {
    convertCurveParam(*curve, own, true);
    param = own;
  }
  return SnapLocation::Found;
}

}  // namespace

// Null for an empty path; a path of nothing but a viewport gives the viewport.
KxDbObjectId outerId(const KxDbFullSubentPath& path) {
  const KxArray<KxDbObjectId>& ids = path.objectIds();
  if (ids.isEmpty()) return {};
  const bool isThroughViewport = ids.length() > 1 && isIdOf<KxDbViewport>(ids[0]);
  return ids[isThroughViewport ? 1 : 0];
}

// The first object has to be there and followed. The second, which an intersection has, may be
// null or erased, but one that is there and no longer followed detaches the reference.
bool pointRefStillAttached(const KxDbDimAssoc& association, const KxDbOsnapPointRef& reference) {
  const KxDbObjectId outer = outerId(reference.getIdPath()), other = outerId(reference.getIntIdPath());
  if (outer.isNull() || !isFollowed(association, outer)) return false;
  return other.isNull() || other.isErased() || isFollowed(association, other);
}

SnapLocation locateSnapPoint(const KxDbDimAssoc& association, const KxDbOsnapPointRef& reference,
                             KxGePoint3d& point, double& nearPointParam, SnapStart start) {
  // A new Locating for each search, since its list and its flag are not reset.
  return Locating(association).locate(reference, point, nearPointParam, start);
}

// Curves other than helices and leaders take the whole range of modes. An entity of a kind not
// named here fits none, and locate then reports it as Lost.
bool snapModeFits(const KxDbEntity& entity, int mode) {
  if (mode < KxDb::kOsModeEnd || mode > KxDb::kOsModeStart) return false;
  const auto isA = [&](const KxRxClass* kind) { return entity.isKindOf(kind); };
  if (isA(KxDbCurve::desc())) return !isA(KxDbHelix::desc()) && !isA(KxDbLeader::desc());
  if (isA(KxDbPoint::desc())) return mode == KxDb::kOsModeNode;
  if (isA(KxDbText::desc()) || isA(KxDbMText::desc()))
    return mode == KxDb::kOsModeNode || mode == KxDb::kOsModeIns;
  return isA(KxDbShape::desc()) && mode == KxDb::kOsModeIns;
}

// Needs at least one candidate. Centres and nodes are judged by their distance from the old point,
// the rest by how far their parameter is from param. A candidate without a parameter is chosen
// only when it is the first and none of the others has one.
int pickSnapCandidate(const KxDbEntity& entity, double param, const KxGePoint3d& point, int mode,
                      const KxArray<KxGePoint3d>& candidates) {
  constexpr double kSame = 1e-10, kOffCurve = 1e99;
  const KxDbCurve* curve = asCurve(entity);
  const bool isByPlace = mode == KxDb::kOsModeCen || mode == KxDb::kOsModeNode;
  double start = 0, end = 0;
  const bool isClosed = curve && curve->isClosed() && curve->getStartParam(start) == Kstx::eOk &&
                        curve->getEndParam(end) == Kstx::eOk;
  const auto difference = [&](const KxGePoint3d& candidate) {
    if (isByPlace) return candidate.distanceTo(point);
    double own = 0;
    if (!curve || curve->getParamAtPoint(candidate, own) != Kstx::eOk) return kOffCurve;
    const double apart = std::abs(param - own);
    // On a closed curve the way across the seam counts too: in a range of 360 degrees, 350 and 10
    // are 340 apart one way and 20 the other, so 20 is taken.
    return isClosed ? std::min(apart, std::abs(end - start - apart)) : apart;
  };
  int best = 0;
  double least = difference(candidates[0]);
  for (int i = 1; i < candidates.length(); ++i) {
    if (!isByPlace && least <= kSame) break;
    const double own = difference(candidates[i]);
    // Distances must improve by more than kSame, so that of equal places the first one stays.
    if (own >= least - (isByPlace ? kSame : 0)) continue;
    best = i;
    least = own;
  }
  return best;
}
