#pragma once

#include <memory>
#include <optional>
#include <vector>

#include "kxdb/dimension_association.h"

class KxDbDatabase;
class KxDbViewport;

// Lets points of dimensions or leaders follow geometry from now on: everything that has to know of the other
// does then. Points count as the association has them. Answers for each whether it follows.
struct PointToAttach {
  KxDbObjectId dimension;
  int point = 0;
  KxDbOsnapPointRef reference;
};
std::vector<bool> attachPoints(const std::vector<PointToAttach>& points);
inline bool attachPoint(KxDbObjectId dimension, int point, const KxDbOsnapPointRef& reference) {
  return attachPoints({{dimension, point, reference}})[0];
}

// Behind which a dimension on paper measures; null where what it follows lies in its own space.
const KxDbViewport* viewportOf(const KxDbDimAssoc& association);

// What lies at points of a space, or behind one of its viewports: an end, a middle, a centre, a node or an
// intersection, also in blocks, in external references and, on paper, behind viewports. Of several things at
// one point that goes first which has another point of its group too.
using Snaps = std::vector<std::optional<KxDbOsnapPointRef>>;
std::vector<Snaps> snapsAt(const KxDbDatabase& drawing, KxDbObjectId spaceOrViewport,
                           const std::vector<std::vector<KxGePoint3d>>& groups);
// The entity at the end of a path, or the named part of it, as it lies in the outermost space; null when it
// can't be shown there.
std::unique_ptr<KxDbEntity> placedPart(const KxDbFullSubentPath& path);
// The path to the segment of a curve that comes closest to a point of that space.
KxDbFullSubentPath pathToSegment(const KxDbFullSubentPath& path, const KxGePoint3d& point);
// The same for one mode and the geometry at the end of a path.
KxDbOsnapPointRef snapTo(const KxDbFullSubentPath& path, KxDb::OsnapMode mode, const KxGePoint3d& point);
