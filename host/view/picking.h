#pragma once

#include <functional>
#include <vector>

#include "kxbase/geometry.h"
#include "kxdb/object_id.h"

class KxDbDatabase;
class KxDbEntity;

using EntityTest = std::function<bool(const KxDbEntity& entity)>;
// Whether a path to an entity, from the inside out, leads to what the user may mean.
using PathTest = std::function<bool(const std::vector<KxDbObjectId>& path)>;

// What a point means that is given for an entity.
enum class Aim {
  View,  // what is seen there
  Space  // of that, first what the point lies on in space
};
// That of the point which the user has just given for one. With the mouse he means what he sees, and so he
// does without a height of his own where he looks straight at the plane in which he types.
Aim lastAim(const KxDbDatabase& database, const KxGePoint3d& point);

// The entity of an open drawing's current space that is drawn at a point of the user's coordinate system, or
// as close to it as the pick box reaches; null when there is none. One that is wanted goes before others.
// Where nothing is drawn, or only an area, a text is also found by the point at which it starts or was put.
KxDbObjectId entityAt(const KxDbDatabase& database, const KxGePoint3d& point, const EntityTest& wanted = {},
                      Aim aim = Aim::View);
// The same where the user means a table also by a point inside a cell, with nothing drawn there that is
// wanted.
KxDbObjectId entityOrTableAt(const KxDbDatabase& database, const KxGePoint3d& point,
                             const EntityTest& wanted = {}, Aim aim = Aim::View);
// The same down into blocks: first the block's own, and the references that show it there follow it, from the
// inside out. Of several at one place it is the topmost that fits; empty when there is none.
std::vector<KxDbObjectId> entityPathAt(const KxDbDatabase& database, const KxGePoint3d& point,
                                       const PathTest& fits = {}, Aim aim = Aim::View);
// The same for what a viewport shows at a point of the paper; the viewport comes last.
std::vector<KxDbObjectId> modelPathAt(const KxDbDatabase& database, const KxGePoint3d& point,
                                      const PathTest& fits = {});
