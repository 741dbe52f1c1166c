/*
 * Makes the groups of the copies, then lets the copies take the places of their originals.
 */
#include "host/kxdb/copied_relations.h"

#include "host/kxdb/copied_groups.h"
#include "host/kxdb/fields/successors.h"

void keepRelations(const KxDbIdMapping& copies, KxDbObjectId owner) {
  groupCopies(copies, owner);
  takePlacesOfOriginals(copies);
}
