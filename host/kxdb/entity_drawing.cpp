/*
 * Turns entities into calls on a drawing target: attributes go to its traits, shapes to its
 * geometry. Simple entities pass on their own points and sizes. A block reference draws no shape
 * itself; it clones each entity of its block, transforms the clone into place and has it draw
 * itself, which for nested blocks comes back to the same method. A depth counter kept in the host
 * limits that recursion.
 */
#include "host/host.h"
#include "host/kxdb/external_drawings.h"
#include "kxdb/block_reference.h"
#include "kxdb/curves.h"
#include "kxdb/layer.h"
#include "kxdb/open.h"
#include "kxdb/point.h"
#include "kxdb/solid.h"
#include "kxdb/text.h"
#include "kxgi/draw.h"

// A colour by layer is replaced by that of the layer. If the layer cannot be opened, or the colour
// is by block, nothing is set and the traits keep the colour they had.
unsigned KxDbEntity::subSetAttributes(KxGiSubEntityTraits* traits) {
  KxCmEntityColor own = color();
  if (own.isByLayer()) {
    const KxDbObjectPointer<KxDbLayerTableRecord> layer(layerId());
    if (layer) own = layer->color();
  }
  if (!own.isByLayer() && !own.isByBlock()) traits->setTrueColor(own);
  return 0;
}

bool KxDbLine::subWorldDraw(KxGiWorldDraw* draw) {
  const KxGePoint3d ends[] = {startPoint(), endPoint()};
  draw->geometry().polyline(2, ends);
  return true;
}

bool KxDbCircle::subWorldDraw(KxGiWorldDraw* draw) {
  draw->geometry().circle(center(), radius(), normal());
  return true;
}

bool KxDbPoint::subWorldDraw(KxGiWorldDraw* draw) {
  // A local copy, because the polyline call needs the address of a point. A point is drawn as a
  // polyline with a single vertex.
  const KxGePoint3d at = position();
  draw->geometry().polyline(1, &at);
  return true;
}

bool KxDbSolid::subWorldDraw(KxGiWorldDraw* draw) {
  const KxArray<KxGePoint3d> corners = points();
  draw->subEntityTraits().setFillType(kKxGiFillAlways);
  draw->geometry().polygon(corners.length(), corners.asArrayPtr());
  return true;
}

bool KxDbText::subWorldDraw(KxGiWorldDraw* draw) {
  const KxGeVector3d direction =
      KxGeMatrix3d::planeToWorld(normal()) * KxGeVector3d{std::cos(rotation()), std::sin(rotation()), 0};
  draw->geometry().text(position(), normal(), direction, height(), widthFactor(), oblique(), textString());
  return true;
}

bool KxDbBlockReference::subWorldDraw(KxGiWorldDraw* draw) {
  constexpr int kDeepest = 20;  // a block of a damaged drawing may contain itself
  // A reference to the shared counter, not a copy, so that nested references see how deep they
  // are. With the test below, depths 0 to 20 are drawn and deeper ones end quietly.
  int& depth = Host::current().drawings.blocksInDrawing;
  const KxDbObjectPointer<KxDbBlockTableRecord> block(blockTableRecord());
  if (!block || depth > kDeepest) return true;
  const KxGeMatrix3d toWorld = blockTransform();
  ++depth;
  for (const KxDbObjectId id : blockContents(*block)) {
    const KxDbObjectPointer<KxDbEntity> entity(id);
    // The transform is applied to a clone, so the block's own entity stays as it is for its other
    // references.
    const KxDbObjectPointer<KxDbEntity> shown(entity ? static_cast<KxDbEntity*>(entity->clone()) : nullptr);
    // An entity that refuses the transform is left out, for example a circle under factors 2, 1,
    // 1. Skipping with continue still reaches the decrement after the loop, which must balance the
    // increment.
    if (!shown || shown->transformBy(toWorld) != Kstx::eOk) continue;
    shown->setAttributes(&draw->subEntityTraits());
    shown->worldDraw(draw);
  }
  --depth;
  return true;
}
