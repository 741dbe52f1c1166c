#pragma once

#include <set>
#include <vector>

#include "host/kxdb/drawings.h"
#include "host/kxdb/references/reference_edit.h"
#include "kxdb/block.h"
#include "kxdb/block_reference.h"
#include "kxdb/curves.h"
#include "kxdb/dimension.h"

// A point that a reference shows of a block or another drawing; that of a circle is its centre.
struct ShownPart {
  KxGePoint3d at;
  double radius = 0;
};

// Some parts of a block, and how they are moved inside it.
struct MovedParts {
  KxDbObjectId block;
  std::set<KxDbObjectId> parts = {};
  KxGeMatrix3d way = {};
};

// Where a reference lies, and all that it shows but for dimensions. They may lie as after a change of a
// block.
inline void addShownParts(KxDbObjectId id, const KxGeMatrix3d& toWorld, const MovedParts* moved,
                          std::vector<ShownPart>& shown) {
  const auto& reference = *liveObject<KxDbBlockReference>(id);
  const KxDbObjectId block = blockShownBy(id);
  const KxGeMatrix3d inside = toWorld * reference.blockTransform();
  shown.push_back({toWorld * reference.position()});
  for (const KxDbObjectId& part : liveObject<KxDbBlockTableRecord>(block)->entityIds()) {
    const bool isMoved = moved && moved->block == block && moved->parts.contains(part);
    const KxGeMatrix3d way = isMoved ? inside * moved->way : inside;
    const auto* entity = liveObject<KxDbEntity>(part);
    const auto* circle = liveObject<KxDbCircle>(part);
    if (entity->isKindOf(KxDbBlockReference::desc()))
      addShownParts(part, way, moved, shown);
    else if (circle)
      shown.push_back({way * circle->center(), circle->radius() * way.scale()});
    else if (!entity->isKindOf(KxDbDimension::desc()))
      for (const KxGePoint3d& point : entity->getStretchPoints()) shown.push_back({way * point});
  }
}
