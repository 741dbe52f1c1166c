/*
 * Measures objects along the axes of the current view and turns the left corner of their common
 * box into user coordinates. SeenExtents keeps two boxes, one in view coordinates for what can be
 * measured there directly and one in world coordinates for the rest. They are joined only when the
 * result is asked for.
 */
#include "clipboard/copy/base_point.h"

#include "access/host_access.h"
#include "access/host_view.h"
#include "kxcore/coordinates.h"
#include "kxdb/arc.h"
#include "kxdb/block_reference.h"
#include "kxdb/database.h"
#include "kxdb/other_curves.h"
#include "kxdb/polyline.h"
#include "kxgi/extents.h"
#include "view/extents.h"

namespace {

// The extents of objects in the directions of a view.
class SeenExtents {
 public:
  SeenExtents(const KxGeMatrix3d& view, bool isPrecise) : view_(view), isPrecise_(isPrecise) {}

  // Lines are measured by their ends, and endless lines and rays count with their base point
  // alone. A round object whose turned copy fails falls back to the world box, as do all the
  // others.
  void add(KxDbEntity& entity) {
    if (const auto* line = KxDbLine::cast(&entity)) {
      seen_.add(view_ * line->startPoint());
      seen_.add(view_ * line->endPoint());
    } else if (const auto* endless = KxDbXline::cast(&entity)) {
      seen_.add(view_ * endless->basePoint());
    } else if (const auto* ray = KxDbRay::cast(&entity)) {
      seen_.add(view_ * ray->basePoint());
    } else if (!isPrecise_ || !isRound(entity) || !addTurned(entity)) {
      addWorld(entity);
    }
  }

  Extents get() const {
    Extents all = seen_;
    if (world_.isEmpty()) return all;
    // All eight corners have to be turned, since any of them can be outermost in the view. The
    // result may be larger than the objects: a square of side 1 seen at 45 degrees becomes about
    // 1.41 wide.
    for (const double x : {world_.least.x, world_.most.x})
      for (const double y : {world_.least.y, world_.most.y})
        for (const double z : {world_.least.z, world_.most.z}) all.add(view_ * KxGePoint3d{x, y, z});
    return all;
  }

 private:
  // For these the turned corners of a world box would lie too far out: with a circle of radius 1
  // seen at 45 degrees, at 1.41 instead of 1. Only these exact classes count, not those derived
  // from them.
  static bool isRound(const KxDbEntity& entity) {
    const KxRxClass* type = entity.isA();
    return type == KxDbArc::desc() || type == KxDbCircle::desc() || type == KxDbPolyline::desc();
  }

  bool addTurned(const KxDbEntity& entity) {
    KxDbEntity* made = nullptr;
    if (entity.getTransformedCopy(view_, made) != Kstx::eOk) return false;
    // The copy belongs to the caller. It is already in view coordinates, so its extents go to the
    // seen box.
    const std::unique_ptr<KxDbEntity> copy(made);
    return addExtents(*copy, seen_);
  }

  // What is endless in a block counts as the origin when the block has nothing else.
  void addWorld(KxDbEntity& entity) {
    const auto* reference = KxDbBlockReference::cast(&entity);
    // The extents are added by the condition itself; only a block reference without any goes on.
    if (addExtents(entity, world_) || !reference) return;
    const KxDbObjectPointer<KxDbBlockTableRecord> block(reference->blockTableRecord());
    if (block && !block->entityIds().isEmpty()) world_.add({});
  }

  static bool addExtents(KxDbEntity& entity, Extents& to) {
    KxGePoint3d least, most;
    if (!kxgiGetDrawableExtents(entity, least, most)) return false;
    to.add(least);
    to.add(most);
    return true;
  }

  const KxGeMatrix3d view_;
  const bool isPrecise_;
  Extents seen_, world_;
};

}  // namespace

KxGePoint3d selectionBasePoint(const KxDbDatabase* drawing, const KxArray<KxDbObjectId>& ids, bool isUpper) {
  constexpr int kManyObjects = 100;  // measuring each curve takes too long then
  const KxGsView* shown = gsViewOf(drawingViewOf(currentViewContext()));
  const KxGeMatrix3d view = shown ? shown->viewingMatrix() : KxGeMatrix3d::kIdentity;
  SeenExtents extents(view, ids.length() < kManyObjects);
  for (const KxDbObjectId& id : ids)
    if (const KxDbObjectPointer<KxDbEntity> entity(id); entity) extents.add(*entity);
  const Extents seen = extents.get();
  if (seen.isEmpty()) return {};
  // The corner is picked in view coordinates, where left and upper have their meaning, then goes
  // back to the world and from there to the user's system.
  KxGePoint3d corner = kxdbWcs2Ucs(
      view.inverse() * KxGePoint3d{seen.least.x, isUpper ? seen.most.y : seen.least.y, seen.least.z});
  // The depth found in the view is replaced by the plane on which the user draws.
  if (drawing) corner.z = drawing->currentSpaceId() == drawing->paperSpaceId() ? 0 : drawing->elevation();
  return corner;
}
