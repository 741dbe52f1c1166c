#pragma once

#include <map>

#include "kxbase/array.h"
#include "kxbase/geometry.h"
#include "kxdb/object_id.h"

class KxDbDatabase;

// By their originals.
using CloneMap = std::map<KxDbObjectId, KxDbObjectId>;

// Copies entities of one drawing and one owner, that of the last of them, into a block. Their order in the
// drawing stays; groups whose members were all copied get a counterpart. Answers the copies.
KxArray<KxDbObjectId> deepCloneIntoSpace(const KxArray<KxDbObjectId>& ids, KxDbObjectId owner,
                                         const KxGeMatrix3d& transform = {});

// Makes anonymous groups of the copies, which no longer follow any object.
void replicateGroupsForClones(const KxDbDatabase& source, const KxDbDatabase& target, const CloneMap& clones);
KxArray<KxDbObjectId> collectGroupsOfObject(KxDbObjectId id, const KxDbDatabase& database);
void removePersistentReactors(const KxArray<KxDbObjectId>& ids);
