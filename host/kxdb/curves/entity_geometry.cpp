/*
 * Gives entities their common geometry: the pieces they consist of, copies under a transform,
 * meeting points and stretch points. Block references are taken apart into the pieces of what they
 * show, so meetings work for them as for curves. The versions for stretching are meant for
 * entities without their own, and move the whole entity.
 */
#include "host/kxdb/curves/geometry_of.h"
#include "host/kxdb/curves/nearness.h"
#include "host/kxdb/drawings.h"
#include "host/kxdb/references/external_drawings.h"
#include "kxdb/ellipse.h"
#include "kxdb/mtext.h"
#include "kxdb/subentity.h"
#include "kxdb/text.h"

std::vector<KxDbCurvePiece> piecesOf(const KxDbEntity& entity) {
  std::vector<KxDbCurvePiece> all;
  if (entity.isKindOf(KxDbCurve::desc())) {
    const KxArray<KxDbCurvePiece> own = static_cast<const KxDbCurve&>(entity).pieces();
    all.assign(own.begin(), own.end());
  }
  if (!entity.isKindOf(KxDbBlockReference::desc())) return all;
  const auto& reference = static_cast<const KxDbBlockReference&>(entity);
  const ShownBlock block(reference);
  const KxGeMatrix3d toOutside = reference.blockTransform();
  // Calls itself for references inside the block, and each level applies its own transform on the
  // way out. Entities that are neither curves nor references add nothing.
  for (const KxDbObjectId& id : block.entities())
    for (const KxDbCurvePiece& piece : piecesOf(*liveObject<KxDbEntity>(id)))
      all.push_back(piece.transformed(toOutside));
  return all;
}

namespace {

// Polylines go on only beyond their own ends.
Reach reachOf(std::size_t index, std::size_t count, bool extended) {
  // A single line is first and last at once, and so goes on at both ends.
  return {extended && index == 0, extended && index + 1 == count};
}

// A text that can't be distorted stands at the right place at least.
template <typename Text>
KxDbEntity* movedText(const Text& text, const KxGePoint3d& at, const KxGeMatrix3d& transform) {
  auto* copy = static_cast<Text*>(text.clone());
  // The text keeps its size and direction and is just shifted. At (2,0) under a doubling it moves
  // by (2,0), to where the transform puts its point.
  copy->transformBy(KxGeMatrix3d::translation(transform * at - at));
  return copy;
}

KxDbEntity* unevenCopy(const KxDbEntity& entity, const KxGeMatrix3d& transform) {
  if (entity.isKindOf(KxDbText::desc())) {
    const auto& text = static_cast<const KxDbText&>(entity);
    return movedText(text, text.position(), transform);
  }
  if (entity.isKindOf(KxDbMText::desc())) {
    const auto& text = static_cast<const KxDbMText&>(entity);
    return movedText(text, text.location(), transform);
  }
  const std::vector<KxDbCurvePiece> pieces = piecesOf(entity);
  // One round piece can become an ellipse. Anything made of several pieces, or of none, has no
  // uneven copy.
  if (pieces.size() != 1 || pieces[0].isStraight()) return nullptr;
  auto ellipse = std::make_unique<KxDbEllipse>();
  ellipse->setLayer(entity.layerId());
  ellipse->setColor(entity.color());
  return ellipse->setShape(pieces[0].transformed(transform)) == Kstx::eOk ? ellipse.release() : nullptr;
}

}  // namespace

Kstx::ErrorStatus KxDbEntity::getTransformedCopy(const KxGeMatrix3d& transform, KxDbEntity*& copy) const {
  // A transform that fails may leave its copy changed, so that one is dropped and the other way
  // starts again from the entity itself. The caller owns what it gets.
  std::unique_ptr<KxDbEntity> same(static_cast<KxDbEntity*>(clone()));
  const bool isSame = same && same->transformBy(transform) == Kstx::eOk;
  copy = isSame ? same.release() : unevenCopy(*this, transform);
  return copy ? Kstx::eOk : Kstx::eCannotScaleNonUniformly;
}

Kstx::ErrorStatus KxDbEntity::intersectWith(const KxDbEntity* other, KxDb::Intersect type,
                                            KxArray<KxGePoint3d>& points) const {
  if (!other) return Kstx::eNullPtr;
  const std::vector<KxDbCurvePiece> own = piecesOf(*this), others = piecesOf(*other);
  for (std::size_t i = 0; i < own.size(); ++i)
    for (std::size_t j = 0; j < others.size(); ++j)
      for (const KxGePoint3d& point :
           meetings(own[i], reachOf(i, own.size(), type & KxDb::kExtendThis), others[j],
                    reachOf(j, others.size(), type & KxDb::kExtendArg))) {
        // A line through a corner of a polyline meets both segments there, but gives one point.
        // Points already in the array count as known too, so results of several calls can be
        // collected in it.
        const bool isKnown = std::any_of(points.begin(), points.end(),
                                         [&](const KxGePoint3d& known) { return isNear(known, point); });
        if (!isKnown) points.append(point);
      }
  return Kstx::eOk;
}

// Entities have no parts to hand out unless their class says otherwise.
KxDbEntity* KxDbEntity::subentPtr(const KxDbFullSubentPath&) const { return nullptr; }

KxArray<KxGePoint3d> KxDbEntity::getStretchPoints() const {
  KxArray<KxGePoint3d> points;
  // The first kind of point that exists is taken: centre, then insertion point, then node. One
  // point remains, so 0 is the sole index.
  for (const KxDb::OsnapMode mode : {KxDb::kOsModeCen, KxDb::kOsModeIns, KxDb::kOsModeNode}) {
    if (points.isEmpty()) getOsnapPoints(mode, 0, {}, {}, {}, points);
  }
  return points.isEmpty() ? points : KxArray<KxGePoint3d>{points[0]};
}

Kstx::ErrorStatus KxDbEntity::moveStretchPointsAt(const KxArray<int>& indices, const KxGeVector3d& offset) {
  // Which index is given makes no difference; the whole entity moves.
  return indices.isEmpty() ? Kstx::eOk : transformBy(KxGeMatrix3d::translation(offset));
}
