#pragma once

#include <vector>

#include "kxbase/geometry.h"
#include "kxdb/object_id.h"

class KxDbDatabase;

// The entities of an open drawing's current space that are drawn as a whole between two points of the screen,
// given in the user's coordinate system.
std::vector<KxDbObjectId> entitiesBetween(const KxDbDatabase& database, const KxGePoint3d& corner,
                                          const KxGePoint3d& opposite);
// Those of which something is drawn there.
std::vector<KxDbObjectId> entitiesTouching(const KxDbDatabase& database, const KxGePoint3d& corner,
                                           const KxGePoint3d& opposite);
// Whether the second point lies to the right of the first on the screen.
bool isLeftOf(const KxGePoint3d& point, const KxGePoint3d& other);
// Those of which something is drawn inside a polygon, however little of the screen that takes.
std::vector<KxDbObjectId> entitiesAcross(const KxDbDatabase& database,
                                         const std::vector<KxGePoint3d>& polygon);
