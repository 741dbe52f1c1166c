/*
 * Finds where the geometry of two entities coincides and notes the stretches with both. Each
 * entity is wrapped in a class for a point, a simple curve or a composite one, which can test
 * itself against another and make new entities from its stretches. A spatial index over the
 * compared set picks the candidates for each base entity, so that distant pairs are not tested.
 * Findings gather in the found record of an entity over many pairs, and it has to be cut after the
 * last of them.
 */
#include "maintenance/comparison/overlap.h"

#include <numeric>

#include "access/turns.h"
#include "kxdb/point.h"
#include "maintenance/comparison/overlap_tests.h"
#include "maintenance/comparison/places.h"

void OverlapRecord::add(double start, double end) {
  starts.append(start);
  ends.append(end);
}

// A whole overlap swallows everything: stretches noted before are dropped, and later ones are
// ignored.
void OverlapRecord::addAll(const OverlapRecord& other) {
  if (whole) return;
  if (other.whole) {
    *this = OverlapRecord();
    whole = true;
    return;
  }
  for (int i = 0; i < other.starts.length(); ++i) add(other.starts[i], other.ends[i]);
}

namespace {

using Kind = KxGeEntity3d::Kind;

// The composite-wide stretches of what was found of one of its curves.
OverlapRecord toCompositeIntervals(const KxGeCompositeCurve3d& composite, int index, OverlapRecord record) {
  const KxDbCurvePiece& piece = composite.curves()[static_cast<std::size_t>(index)]->piece();
  // One curve that coincides as a whole is just a stretch of the composite, whose other curves may
  // have no match. So it is written out as the interval of its piece.
  if (record.whole) {
    record = OverlapRecord();
    record.add(piece.start, piece.end);
  }
  for (KxArray<double>* params : {&record.starts, &record.ends})
    for (double& param : *params) param = composite.localToGlobalParam(param, index);
  return record;
}

class CKxOverlapSimple : public CKxOverlapEnt {
 public:
  explicit CKxOverlapSimple(std::unique_ptr<KxGeSimpleCurve3d> curve) : curve_(std::move(curve)) {}

  const KxGeSimpleCurve3d& geEntity() const override { return *curve_; }
  Part createPart(double lower, double upper) const override {
    constexpr double kSameAngle = 1e-10;
    // A full turn gives the closed curve back instead of an arc whose ends meet. Parameters of a
    // straight piece are no angles, so a stretch from 0 to 10 there is cut like a shorter one.
    if (!curve_->piece().isStraight() && upper - lower >= kFullTurn - kSameAngle) return createWhole();
    // The interval is set on a copy, as curve_ is still needed for other stretches.
    auto part = curve_->copy();
    auto& curve = static_cast<KxGeSimpleCurve3d&>(*part);
    curve.setInterval(lower, upper);
    return KxDbCurve::createFromKxGeCurve(curve);
  }
  Part createWhole() const override { return KxDbCurve::createFromKxGeCurve(*curve_); }
  bool overlapWith(const CKxOverlapEnt& other, OverlapRecord& own, OverlapRecord& others) const override {
    // The kinds are compared first, because the cast holds only for a simple curve.
    return other.geEntity().kind() == curve_->kind() &&
           overlapCurves(*curve_, static_cast<const KxGeSimpleCurve3d&>(other.geEntity()), tolerance, own,
                         others);
  }

 private:
  const std::unique_ptr<KxGeSimpleCurve3d> curve_;
};

class CKxOverlapComposite : public CKxOverlapEnt {
 public:
  explicit CKxOverlapComposite(std::unique_ptr<KxGeCompositeCurve3d> curve);

  const KxGeCompositeCurve3d& geEntity() const override { return *curve_; }
  Part createPart(double lower, double upper) const override;
  Part createWhole() const override { return KxDbCurve::createFromKxGeCurve(*curve_); }
  bool overlapWith(const CKxOverlapEnt& other, OverlapRecord& own, OverlapRecord& others) const override;

 private:
  std::vector<int> curvesNear(const KxGeSimpleCurve3d& other) const;

  const std::unique_ptr<KxGeCompositeCurve3d> curve_;
  std::unique_ptr<const PlaceIndex> index_;  // of many curves
};

CKxOverlapComposite::CKxOverlapComposite(std::unique_ptr<KxGeCompositeCurve3d> curve)
    : curve_(std::move(curve)) {
  constexpr std::size_t kMany = 32;
  // With fewer than 32 curves no index is made, and curvesNear answers with all of them.
  if (curve_->curves().size() < kMany) return;
  PlaceIndex::NumberedPlaces places;
  // The size before the append is the number of the place, so the first gets 0. These numbers are
  // later used as indexes into curves(), which needs one place per curve in the same order.
  for (const Place& place : placesOf(*curve_)) places.emplace_back(place, static_cast<int>(places.size()));
  index_ = std::make_unique<const PlaceIndex>(places);
}

std::vector<int> CKxOverlapComposite::curvesNear(const KxGeSimpleCurve3d& other) const {
  if (index_) return index_->near({placeOf(other)}, tolerance);
  std::vector<int> all(curve_->curves().size());
  std::iota(all.begin(), all.end(), 0);
  return all;
}

// Goes through the curves from the one that holds lower and copies what lies in the stretch. With
// two pieces of 0 to 5 at offsets 0 and 5, a stretch from 3 to 8 takes 3 to 5 of the first and 0
// to 3 of the second.
CKxOverlapEnt::Part CKxOverlapComposite::createPart(double lower, double upper) const {
  KxGeCompositeCurve3d::Curves copies;
  int first = 0;
  curve_->globalToLocalParam(lower, first);
  for (int i = first; i < static_cast<int>(curve_->curves().size()); ++i) {
    const KxGeSimpleCurve3d& curve = *curve_->curves()[static_cast<std::size_t>(i)];
    const double offset = curve_->localToGlobalParam(0, i);
    if (curve.piece().start + offset >= upper) break;
    const double from = std::max(lower - offset, curve.piece().start);
    const double to = std::min(upper - offset, curve.piece().end);
    // Leaves out slivers at the ends of the stretch that are no longer than the tolerance. If
    // nothing else remains, the answer is null.
    if (from >= to || curve.length(from, to) <= tolerance.equalPoint) continue;
    copies.emplace_back(static_cast<KxGeSimpleCurve3d*>(curve.copy().release()));
    copies.back()->setInterval(from, to);
  }
  return copies.empty() ? nullptr : KxDbCurve::createFromKxGeCurve(KxGeCompositeCurve3d(std::move(copies)));
}

bool CKxOverlapComposite::overlapWith(const CKxOverlapEnt& other, OverlapRecord& own,
                                      OverlapRecord& others) const {
  const KxGeEntity3d& geometry = other.geEntity();
  // Points are turned away here, since what isn't a composite is cast to a simple curve below.
  if (geometry.kind() == Kind::kPosition) return false;
  const auto* composite =
      geometry.kind() == Kind::kComposite ? &static_cast<const KxGeCompositeCurve3d&>(geometry) : nullptr;
  const int count = composite ? static_cast<int>(composite->curves().size()) : 1;
  bool isAny = false;
  for (int j = 0; j < count; ++j) {
    const KxGeSimpleCurve3d& theirs = composite ? *composite->curves()[static_cast<std::size_t>(j)]
                                                : static_cast<const KxGeSimpleCurve3d&>(geometry);
    for (const int i : curvesNear(theirs)) {
      // Fresh for each pair: the parameters are still those of the single curves, and a whole
      // overlap must be converted before it is merged, or it would claim the entire composite.
      OverlapRecord ofOwn, ofOther;
      if (!overlapCurves(*curve_->curves()[static_cast<std::size_t>(i)], theirs, tolerance, ofOwn, ofOther))
        continue;
      isAny = true;
      own.addAll(toCompositeIntervals(*curve_, i, std::move(ofOwn)));
      // A simple curve on the other side is noted by its own parameters, which need no conversion.
      others.addAll(composite ? toCompositeIntervals(*composite, j, std::move(ofOther)) : ofOther);
    }
  }
  return isAny;
}

// Coincides as a whole or not at all.
class CKxOverlapPoint : public CKxOverlapEnt {
 public:
  explicit CKxOverlapPoint(std::unique_ptr<KxGePosition3d> position) : position_(std::move(position)) {}

  const KxGePosition3d& geEntity() const override { return *position_; }
  // A point has no stretches, so there is nothing to cut.
  Part createPart(double, double) const override { return nullptr; }
  Part createWhole() const override {
    auto point = std::make_unique<KxDbPoint>();
    point->setPosition(position_->point3d());
    return point;
  }
  bool overlapWith(const CKxOverlapEnt& other, OverlapRecord& own, OverlapRecord& others) const override {
    const KxGeEntity3d& geometry = other.geEntity();
    own.whole = others.whole =
        geometry.kind() == Kind::kPosition &&
        static_cast<const KxGePosition3d&>(geometry).point3d().isEqualTo(position_->point3d(), tolerance);
    return own.whole;
  }

 private:
  const std::unique_ptr<KxGePosition3d> position_;
};

// The cast is unchecked; the caller must have looked at the kind of the geometry.
template <typename Entity, typename Geometry>
std::unique_ptr<CKxOverlapEnt> make(std::unique_ptr<KxGeEntity3d> geometry) {
  return std::make_unique<Entity>(std::unique_ptr<Geometry>(static_cast<Geometry*>(geometry.release())));
}

}  // namespace

std::unique_ptr<CKxOverlapEnt> createOverlapEntity(KxDbObjectId entityId,
                                                   std::unique_ptr<KxGeEntity3d> geometry,
                                                   const KxGeTol& tolerance) {
  if (!geometry) return nullptr;
  // Read before the geometry is moved away.
  const Kind kind = geometry->kind();
  auto entity = kind == Kind::kPosition ? make<CKxOverlapPoint, KxGePosition3d>(std::move(geometry))
                : kind == Kind::kComposite
                    ? make<CKxOverlapComposite, KxGeCompositeCurve3d>(std::move(geometry))
                    : make<CKxOverlapSimple, KxGeSimpleCurve3d>(std::move(geometry));
  entity->entityId = entityId;
  // Set after construction, so the constructors can't use the tolerance.
  entity->tolerance = tolerance;
  return entity;
}

void overlapEntities(CKxOverlapEnt& base, CKxOverlapEnt& compared) {
  OverlapRecord ofBase, ofCompared;
  // A composite can test itself against a simple curve, but not the other way round, so it has to
  // lead. When the compared entity leads, the records change places with it.
  const bool isAny = base.geEntity().kind() == Kind::kComposite
                         ? base.overlapWith(compared, ofBase, ofCompared)
                         : compared.overlapWith(base, ofCompared, ofBase);
  if (!isAny) return;
  base.found.addAll(ofBase);
  compared.found.addAll(ofCompared);
}

void overlapSets(const OverlapEntities& base, const OverlapEntities& compared) {
  // The number of a place is the index of its entity. An entity with several places enters them
  // all under the same number. Neither set may hold null, which createOverlapEntity can return.
  PlaceIndex::NumberedPlaces places;
  for (std::size_t i = 0; i < compared.size(); ++i)
    for (const Place& place : placesOf(compared[i]->geEntity()))
      places.emplace_back(place, static_cast<int>(i));
  const PlaceIndex index(places);
  for (const auto& entity : base)
    for (const int i : index.near(placesOf(entity->geEntity()), entity->tolerance))
      overlapEntities(*entity, *compared[static_cast<std::size_t>(i)]);
}
