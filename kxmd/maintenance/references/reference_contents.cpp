#include "maintenance/references/reference_contents.h"

#include "kxdb/attribute.h"
#include "kxdb/database.h"
#include "kxdb/dynamic_blocks.h"

KxDbObjectId definitionOf(const KxDbBlockReference& reference) {
  const KxDbObjectId dynamic = kxdbGetDynamicBlockTableRecordId(reference.objectId());
  return dynamic.isNull() ? reference.blockTableRecord() : dynamic;
}

KxDbObjectId contentsOf(const KxDbBlockTableRecord& block) {
  if (!block.isFromExternalReference()) return block.objectId();
  const KxDbDatabase* drawing = block.xrefDatabase(true);
  return drawing ? drawing->modelSpaceId() : KxDbObjectId();
}

KxDbObjectId blockOf(KxDbObjectId id) {
  const KxDbObjectPointer<KxDbBlockReference> reference(id);
  return reference ? reference->blockTableRecord() : KxDbObjectId();
}

KxDbObjectId contentsOfReference(KxDbObjectId reference) {
  const KxDbObjectPointer<KxDbBlockTableRecord> block(blockOf(reference));
  return block ? contentsOf(*block) : KxDbObjectId();
}

void collectBlockObjects(KxDbObjectId reference, KxArray<KxDbObjectId>& workingSet,
                         bool showAttributeDefinitions, Collected mode) {
  const KxDbObjectPointer<KxDbBlockTableRecord> contents(contentsOfReference(reference));
  if (!contents) return;
  for (const KxDbObjectId& id : contents->entityIds()) {
    const bool isDefinition = id.objectClass()->isDerivedFrom(KxDbAttributeDefinition::desc());
    const bool isWanted = mode == Collected::All || (showAttributeDefinitions && isDefinition);
    if (isWanted && !(mode == Collected::AttributeDefinitions && workingSet.contains(id)))
      workingSet.append(id);
  }
}
