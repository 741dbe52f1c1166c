#pragma once

#include "kxdb/object_id.h"

class KxDbDimAssoc;
class KxDbEntity;

// The association of a dimension or leader, or null.
const KxDbDimAssoc* associationOf(const KxDbEntity& entity);
// Whether a point of it follows geometry that is there.
bool isFollowing(const KxDbDimAssoc& association, int point);
// Brings what an association belongs to, to where its geometry is now. What is erased can't go there, and
// still follows when it comes back.
void moveToGeometry(KxDbObjectId association);
// Shows which of its points follow other geometry.
void listFollowing(const KxDbEntity& entity);
