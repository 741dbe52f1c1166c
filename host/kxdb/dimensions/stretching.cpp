/*
 * Stretches dimensions and leaders whose points may hang on other geometry. A Stretching is made
 * from the entity before anything moves: it sorts the caught points into those that go along at
 * once and those left to the association, and notes where the points and the text that the user
 * places shall end. stretchFollowing then moves the first, closes the entity, has the association
 * brought to its geometry, and opens the entity again to put the noted points and the text in
 * their places.
 */
#include "host/kxdb/dimensions/stretching.h"

#include <algorithm>
#include <map>
#include <optional>

#include "host/kxdb/dimensions/following.h"
#include "kxdb/angular_dimensions.h"
#include "kxdb/dimension_association.h"
#include "kxdb/leader.h"
#include "kxdb/open.h"
#include "kxdb/round_dimensions.h"

namespace {

// For each of an object's points the one of its association on which it hangs. The others are where the user
// wants them; that of an arc only tells its radius and its side.
constexpr int kPlace = -1, kArc = -2;
// The position in a row is the number of a stretch point, the value that of the association's
// point. Points 4 and 5 of an arc dimension, for example, hang on the association's points 0 and 1
// again.
const struct {
  KxRxClass* (*desc)();
  std::vector<int> points;
} kHangingOn[] = {
    {KxDbAlignedDimension::desc, {0, 1, kPlace}},
    {KxDbRotatedDimension::desc, {0, 1, kPlace}},
    {KxDbOrdinateDimension::desc, {0, 1, kPlace}},
    {KxDbRadialDimension::desc, {1, 1}},
    {KxDbDiametricDimension::desc, {1, 1}},
    {KxDbRadialDimensionLarge::desc, {1, 1, kPlace, kPlace}},
    {KxDb3PointAngularDimension::desc, {0, 1, 2, kArc}},
    {KxDb2LineAngularDimension::desc, {0, 1, 2, 3, kArc}},
    {KxDbArcDimension::desc, {0, 1, 2, kArc, 0, 1}},
    {KxDbLeader::desc, {0}},
};

int hangsOn(const KxDbEntity& entity, int point) {
  // All points of a multileader but its last may hang on something: of three, 0 and 1 give
  // themselves and 2 gives kPlace.
  if (entity.isKindOf(KxDbMLeader::desc()))
    return point + 1 < entity.getStretchPoints().length() ? point : kPlace;
  for (const auto& kind : kHangingOn)
    if (entity.isKindOf(kind.desc()))
      return point < static_cast<int>(kind.points.size()) ? kind.points[static_cast<std::size_t>(point)]
                                                          : kPlace;
  // Points beyond a row and kinds that have none count as placed by the user.
  return kPlace;
}

// Both ends of a radius or a diameter hang on one circle, which moves as a whole or not at all.
bool measuresRadius(const KxDbEntity& entity) {
  // Two points with kPlace would be equal as well, so the first test keeps them out.
  return hangsOn(entity, 0) != kPlace && hangsOn(entity, 0) == hangsOn(entity, 1);
}

class Stretching {
 public:
  Stretching(const KxDbEntity& entity, const CaughtPoints& caught, const KxGeVector3d& way);
  Kstx::ErrorStatus moveOwn(KxDbEntity& entity, const KxGeVector3d& way) const;
  void place(KxDbEntity& entity) const;

 private:
  bool isWhole_;
  KxArray<int> free_;
  std::map<int, KxGePoint3d> places_;  // where the user wants some points
  std::optional<KxGePoint3d> text_;
};

Stretching::Stretching(const KxDbEntity& entity, const CaughtPoints& caught, const KxGeVector3d& way) {
  const KxArray<KxGePoint3d> points = entity.getStretchPoints();
  const KxDbDimAssoc* association = associationOf(entity);
  isWhole_ = caught.indices.length() == points.length();
  for (const int i : caught.indices) {
    const int hangs = hangsOn(entity, i);
    // The goal is taken from the place before the move, as the association may shift the point
    // before place() runs.
    if (hangs == kPlace) places_.emplace(i, points[i] + way);
    // The point on an arc goes along only when it is caught alone. One that hangs on geometry goes
    // along only while the association doesn't follow there.
    const bool isFree = hangs == kArc ? caught.indices.length() == 1
                                      : hangs == kPlace || !association || !isFollowing(*association, hangs);
    if (isFree) free_.append(i);
  }
  // Only one end was caught here, and moving it alone would change the circle, so neither moves.
  if (measuresRadius(entity) && free_.contains(0) != free_.contains(1)) {
    free_.remove(0);
    free_.remove(1);
  }
  const auto* dimension =
      entity.isKindOf(KxDbDimension::desc()) ? static_cast<const KxDbDimension*>(&entity) : nullptr;
  if (dimension && caught.withText) text_ = dimension->textPosition() + way;
}

Kstx::ErrorStatus Stretching::moveOwn(KxDbEntity& entity, const KxGeVector3d& way) const {
  // With all points caught the entity moves as one, also with points that follow something; the
  // association brings those back afterwards.
  return isWhole_ ? entity.transformBy(KxGeMatrix3d::translation(way))
                  : entity.moveStretchPointsAt(free_, way);
}

// Some of them have gone along with the geometry, others haven't.
void Stretching::place(KxDbEntity& entity) const {
  // The way is measured from where the point is now, and anew for each, since moving one may shift
  // others. A point that is already at its goal gets a way of zero.
  for (const auto& [index, wanted] : places_)
    entity.moveStretchPointsAt({index}, wanted - entity.getStretchPoints()[index]);
  // The cast holds because text_ is set for dimensions only.
  if (text_) static_cast<KxDbDimension&>(entity).setTextPosition(*text_);
}

}  // namespace

bool mayFollow(const KxDbEntity& entity) {
  return entity.isKindOf(KxDbDimension::desc()) || entity.isKindOf(KxDbLeader::desc()) ||
         entity.isKindOf(KxDbMLeader::desc());
}

Kstx::ErrorStatus stretchFollowing(KxDbObjectId id, const CaughtPoints& caught, const KxGeVector3d& way) {
  KxDbObjectPointer<KxDbEntity> entity(id, KxDb::kForWrite);
  if (!entity) return entity.status();
  const Stretching stretching(*entity, caught, way);
  const KxDbDimAssoc* association = associationOf(*entity);
  const Kstx::ErrorStatus status = stretching.moveOwn(*entity, way);
  if (status != Kstx::eOk) return status;
  entity.close();
  if (association) moveToGeometry(association->objectId());
  if (const KxDbObjectPointer<KxDbEntity> moved(id, KxDb::kForWrite); moved) stretching.place(*moved);
  return status;
}
