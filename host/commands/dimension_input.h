#pragma once

#include "host/commands/new_entity.h"
#include "host/commands/point_input.h"
#include "host/kxdb/dimensions/attaching.h"
#include "kxdb/leader.h"

// A point in world coordinates.
inline bool askPoint(const wchar_t* prompt, KxGePoint3d& point) {
  if (!askUserPoint(prompt, point)) return false;
  point = kxdbUcs2Wcs(point);
  return true;
}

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

// Lets the points follow what lies there, as many as can.
inline void attachAt(KxDbObjectId dimension, const std::vector<KxGePoint3d>& points) {
  const KxDbDatabase& drawing = *dimension.database();
  for (std::size_t i = 0; i < points.size() && i < KxDbDimAssoc::kMaxPointRefs; ++i) {
    const auto reference = snapAt(drawing, drawing.currentSpaceId(), points[i]);
    if (reference) attachPoint(dimension, static_cast<int>(i), *reference);
  }
}
