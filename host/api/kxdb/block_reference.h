#pragma once

#include "kxdb/block.h"

class KxDbAttribute;

#define KXDB_BLOCK_REFERENCE_MEMBERS(F, OWN)                      \
  F(KxDbHardPointerId, blockTableRecord, setBlockTableRecord, {}) \
  F(KxGePoint3d, position, setPosition, {})                       \
  OWN(KxGeVector3d, scaleFactors, (KxGeVector3d{1, 1, 1}))        \
  OWN(double, rotation, 0)                                        \
  F(KxGeVector3d, normal, setNormal, KxGeVector3d::kZAxis)        \
  OWN(KxArray<KxDbHardOwnerId>, attributes, KxArray<KxDbHardOwnerId>())

// Shows a block at a place of its own.
class KxDbBlockReference : public KxDbEntity {
  KXRX_DECLARE(KxDbBlockReference)
  KXDB_MEMBERS(KXDB_BLOCK_REFERENCE_MEMBERS)

 public:
  const KxGeVector3d& scaleFactors() const { return scaleFactors_; }
  virtual Kstx::ErrorStatus setScaleFactors(const KxGeVector3d& factors) {
    return change(scaleFactors_, factors);
  }
  // From the x axis that its plane has by itself.
  virtual double rotation() const { return rotation_; }
  virtual Kstx::ErrorStatus setRotation(double angle) { return change(rotation_, angle); }
  // From the block's own coordinates to those that the reference lies in.
  KxGeMatrix3d blockTransform() const;

  // Texts of its own. A new one stays open for writing.
  Kstx::ErrorStatus appendAttribute(KxDbAttribute* attribute);
  KxArray<KxDbObjectId> attributeIds() const;

  void list() const override;
  Kstx::ErrorStatus transformBy(const KxGeMatrix3d& transform) override;

 protected:
  bool subWorldDraw(KxGiWorldDraw* draw) override;
};

// Shows it several times in rows and columns. This host only knows the first.
class KxDbMInsertBlock : public KxDbBlockReference {
  KXRX_DECLARE(KxDbMInsertBlock)
};
