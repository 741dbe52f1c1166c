#pragma once

#include "kxdb/block.h"

class KxDbAttribute;

#define KXDB_BLOCK_REFERENCE_MEMBERS(F, OWN)                              \
  F(KxDbHardPointerId, blockTableRecord, setBlockTableRecord, {})         \
  F(KxGePoint3d, position, setPosition, {})                               \
  F(KxGeVector3d, scaleFactors, setScaleFactors, (KxGeVector3d{1, 1, 1})) \
  F(double, rotation, setRotation, 0)                                     \
  F(KxGeVector3d, normal, setNormal, KxGeVector3d::kZAxis)                \
  OWN(KxArray<KxDbHardOwnerId>, attributes, KxArray<KxDbHardOwnerId>())

// Shows a block at a place of its own.
class KxDbBlockReference : public KxDbEntity {
  KXRX_DECLARE(KxDbBlockReference)
  KXDB_MEMBERS(KXDB_BLOCK_REFERENCE_MEMBERS)

 public:
  // From the block's own coordinates to those that the reference lies in.
  KxGeMatrix3d blockTransform() const;

  // Texts of its own. A new one stays open for writing.
  Kstx::ErrorStatus appendAttribute(KxDbAttribute* attribute);
  KxArray<KxDbObjectId> attributeIds() const;

  Kstx::ErrorStatus transformBy(const KxGeMatrix3d& transform) override;

 protected:
  bool subWorldDraw(KxGiWorldDraw* draw) override;
};
