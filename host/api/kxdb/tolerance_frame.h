#pragma once

#include "kxbase/geometry.h"
#include "kxdb/entity.h"

#define KXDB_FCF_MEMBERS(F, OWN)                                 \
  F(KxString, text, setText, {})                                 \
  F(KxGePoint3d, location, setLocation, {})                      \
  F(KxGeVector3d, normal, setNormal, KxGeVector3d::kZAxis)       \
  F(KxGeVector3d, direction, setDirection, KxGeVector3d::kXAxis) \
  F(KxDbHardPointerId, dimensionStyle, setDimensionStyle, {})

// A frame that tells how far a shape may differ from its drawing.
class KxDbFcf : public KxDbEntity {
  KXRX_DECLARE(KxDbFcf)
  KXDB_MEMBERS(KXDB_FCF_MEMBERS)
};
