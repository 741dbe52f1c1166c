#include "kxdb/block_reference.h"

#include <cmath>

#include "host/kxdb/entities/facing.h"
#include "host/kxdb/external_drawings.h"
#include "host/kxdb/member_walk.h"
#include "kxdb/open.h"
#include "kxgi/draw.h"

KXDB_DEFINE(KxDbBlockReference, KxDbEntity, L"INSERT", KXDB_BLOCK_REFERENCE_MEMBERS)

KxGeMatrix3d KxDbBlockReference::blockTransform() const {
  const KxDbObjectPointer<KxDbBlockTableRecord> block(blockTableRecord());
  const KxGeVector3d base = block ? block->origin().asVector() : KxGeVector3d();
  const KxGeVector3d scale = scaleFactors();
  return KxGeMatrix3d::translation(position().asVector()) * KxGeMatrix3d::planeToWorld(normal()) *
         KxGeMatrix3d::rotation(rotation(), KxGeVector3d::kZAxis) *
         KxGeMatrix3d::alignment({}, {scale.x, 0, 0}, {0, scale.y, 0}, {0, 0, scale.z}) *
         KxGeMatrix3d::translation(-base);
}

// A mirrored block lies on its back, and is turned over by a negative factor.
Kstx::ErrorStatus KxDbBlockReference::transformBy(const KxGeMatrix3d& transform) {
  if (!transform.isUniScaledOrtho()) return Kstx::eCannotScaleNonUniformly;
  const KxGeMatrix3d whole = transform * blockTransform();
  const KxGeVector3d x = whole * KxGeVector3d::kXAxis, y = whole * KxGeVector3d::kYAxis,
                     z = whole * KxGeVector3d::kZAxis;
  const KxGeVector3d up = x.crossProduct(y).normal();
  setNormal(up);
  setRotation(angleInPlane(x, up));
  setScaleFactors({x.length(), y.length(), std::copysign(z.length(), z.dotProduct(up))});
  return setPosition(transform * position());
}

bool KxDbBlockReference::subWorldDraw(KxGiWorldDraw* draw) {
  const ShownBlock block(*this);
  const KxGiSubEntityTraits own = draw->subEntityTraits();
  const KxGiModelTransform placed(draw->geometry(), blockTransform());
  for (const KxDbObjectId id : block.entities()) {
    const KxDbObjectPointer<KxDbEntity> entity(id);
    if (!entity) continue;
    draw->subEntityTraits() = own;
    entity->setAttributes(&draw->subEntityTraits());
    entity->worldDraw(draw);
  }
  return true;
}
