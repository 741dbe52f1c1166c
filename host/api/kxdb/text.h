#pragma once

#include "kxbase/geometry.h"
#include "kxdb/annotation_members.h"
#include "kxdb/entity.h"

#define KXDB_TEXT_MEMBERS(F, OWN)                   \
  KXDB_ANNOTATION_MEMBERS(F)                        \
  F(KxGePoint3d, position, setPosition, {})         \
  F(KxString, textString, setTextString, {})        \
  F(KxDbHardPointerId, textStyle, setTextStyle, {}) \
  F(double, height, setHeight, 0)                   \
  F(double, rotation, setRotation, 0)               \
  F(double, widthFactor, setWidthFactor, 1)         \
  F(double, oblique, setOblique, 0)                 \
  F(KxGeVector3d, normal, setNormal, KxGeVector3d::kZAxis)

class KxDbText : public KxDbEntity {
  KXRX_DECLARE(KxDbText)
  KXDB_MEMBERS(KXDB_TEXT_MEMBERS)

 public:
  Kstx::ErrorStatus transformBy(const KxGeMatrix3d& transform) override;
  void list() const override;

 protected:
  bool subWorldDraw(KxGiWorldDraw* draw) override;
};
