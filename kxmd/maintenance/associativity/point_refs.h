#pragma once

#include <array>
#include <set>

#include "kxdb/dimension.h"
#include "kxdb/dimension_association.h"
#include "kxdb/open.h"

// The points of a dimension or leader in the order in which its association refers to them.
using AssocPoints = std::array<KxGePoint3d, KxDbDimAssoc::kMaxPointRefs>;

// Null for an absent reference and for one of another kind.
std::shared_ptr<const KxDbOsnapPointRef> osnapPointRef(const KxDbDimAssoc& association, int index);

// Reads the points as the object has them, and answers how many it has. The others stay as they are.
int getDimAssocPoints(const KxDbDimAssoc& association, AssocPoints& points);

// The outermost objects of all paths.
KxArray<KxDbObjectId> collectPointRefIds(const KxDbDimAssoc& association);
bool isReferenceTo(const KxDbOsnapPointRef& reference, KxDbObjectId id);
bool pointRefsReferenceObject(const KxDbDimAssoc& association, KxDbObjectId id);
bool otherPointRefReferencesObject(const KxDbDimAssoc& association, KxDbObjectId id, int index);

// Each takes references away from an association that is open for writing, and erases it with the last one.
// The user is told of the first when asked for, and of the second when none is left.
void detachPointRefsFromObject(KxDbDimAssoc& association, KxDbObjectId id, bool report);
void detachPointRefAt(KxDbDimAssoc& association, int index);
bool eraseDimAssocIfUnreferenced(KxDbDimAssoc& association);

// While a dimension is erased, its association keeps the references, but hears nothing of their geometry.
void stopFollowing(const KxDbDimAssoc& association);
void followAgain(const KxDbDimAssoc& association);

// Lets a dimension or leader that is open for writing no longer follow what isn't among the objects that move
// with it.
void detachRefsOutsideSet(KxDbEntity& dimension, const std::set<KxDbObjectId>& movedIds);

// The association in an object's extension dictionary, open for writing, or null.
KxDbObjectPointer<KxDbDimAssoc> openDimAssocOf(const KxDbObject& object);

void reportDisassociation();
