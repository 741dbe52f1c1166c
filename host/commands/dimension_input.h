#pragma once

#include "host/commands/new_entity.h"
#include "host/kxdb/dimensions/attaching.h"
#include "kxbase/status.h"
#include "kxcore/coordinates.h"
#include "kxcore/prompts.h"
#include "kxdb/leader.h"

// A point in world coordinates.
inline bool askPoint(const wchar_t* prompt, KxGePoint3d& point, const KxGePoint3d* base = nullptr) {
  if (kxedGetPoint(base, prompt, point) != RTNORM) return false;
  point = kxdbUcs2Wcs(point);
  return true;
}

// Of the plane in which the user draws.
inline KxGeVector3d planeNormal() { return kxdbUcs2Wcs(KxGeVector3d::kZAxis); }

// Draws a new dimension, or nothing when that fails.
template <typename Dimension, typename SetUp>
KxDbObjectId addDimension(SetUp setUp) {
  auto made = std::make_unique<Dimension>();
  made->setNormal(planeNormal());
  const KxDbDatabase& drawing = *kxdbHostApplicationServices()->workingDatabase();
  if constexpr (std::is_same_v<Dimension, KxDbMLeader>)
    made->setMLeaderStyle(drawing.mleaderstyle());
  else
    made->setDimensionStyle(drawing.dimstyle());
  setUp(*made);
  const auto added = draw(std::move(made));
  return added ? added->objectId() : KxDbObjectId();
}

// Lets the points follow what lies there.
inline void attachAt(KxDbObjectId dimension, std::initializer_list<KxGePoint3d> points) {
  const KxDbDatabase& drawing = *dimension.database();
  int index = 0;
  for (const KxGePoint3d& point : points) {
    const auto reference = snapAt(drawing, drawing.currentSpaceId(), point);
    if (reference) attachPoint(dimension, index, *reference);
    ++index;
  }
}
