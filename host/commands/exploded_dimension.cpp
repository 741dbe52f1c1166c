/*
 * Reads how new dimensions hold together and can replace a dimension with copies of the entities
 * in its block.
 */
#include "host/commands/exploded_dimension.h"

#include "host/host.h"
#include "host/kxcore/variables.h"
#include "kxdb/block.h"
#include "kxdb/clone.h"
#include "kxdb/dimension.h"
#include "kxdb/open.h"

short dimensionAssociativity(const KxDbDatabase& drawing) {
  return std::get<short>(*Host::current().variables.get(L"DIMASSOC", &drawing));
}

void explodeDimension(KxDbObjectId id) {
  const KxDbObjectPointer<KxDbDimension> dimension(id, KxDb::kForWrite);
  if (!dimension) return;
  KxArray<KxDbObjectId> parts;
  if (const KxDbObjectPointer<KxDbBlockTableRecord> block(dimension->dimBlockId()); block)
    parts = block->entityIds();
  KxDbIdMapping mapping;
  // The copies go to the dimension's owner first; if that fails, the dimension stays whole.
  if (kxdbDeepCloneObjects(parts, dimension->ownerId(), mapping) == Kstx::eOk) dimension->erase();
}
