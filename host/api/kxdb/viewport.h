#pragma once

#include "kxbase/geometry.h"
#include "kxdb/entity.h"

#define KXDB_VIEWPORT_MEMBERS(F, OWN)             \
  F(int, number, setNumber, 0)                    \
  F(KxGePoint3d, centerPoint, setCenterPoint, {}) \
  F(double, width, setWidth, 1)                   \
  F(double, height, setHeight, 1)                 \
  F(bool, isLocked, setIsLocked, false)

// A hole in the paper through which a layout shows model space.
class KxDbViewport : public KxDbEntity {
  KXRX_DECLARE(KxDbViewport)
  KXDB_MEMBERS(KXDB_VIEWPORT_MEMBERS)
};
