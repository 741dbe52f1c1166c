/*
 * Builds block references for a paste, fills in their attributes and takes them apart again.
 * Attributes are added only once a reference stands in the drawing, because that step opens it by
 * its id. When exploding fails, the reference is kept and gets its attributes then. A definition
 * that was needed just for exploding can be erased last, and its name goes into INSNAME.
 */
#include "clipboard/paste/new_reference.h"

#include "access/named_service.h"
#include "access/object_access.h"
#include "access/variables.h"
#include "clipboard/paste/place_entity.h"
#include "kxcore/attribute_edit.h"
#include "kxcore/drawing_operations.h"
#include "kxdb/attribute.h"
#include "kxdb/database.h"
#include "kxdb/reference_attributes.h"

std::unique_ptr<KxDbBlockReference> makeBlockReference(KxDbDatabase& drawing, KxDbObjectId block,
                                                       const KxGePoint3d& position) {
  auto reference = std::make_unique<KxDbBlockReference>();
  reference->setBlockTableRecord(block);
  placeEntityInUcs(reference.get(), &drawing, position);
  return reference;
}

void appendAttributesFromDefinitions(KxDbObjectId id) {
  const auto reference = openObjectSafe<KxDbBlockReference>(id, KxDb::kForWrite);
  const KxDbObjectPointer<KxDbBlockTableRecord> block(reference ? reference->blockTableRecord()
                                                                : KxDbObjectId());
  if (!block) return;
  for (const KxDbObjectId& entity : block->entityIds())
    if (const KxDbObjectPointer<KxDbAttributeDefinition> definition(entity); definition)
      kxdbAddAttribute(*reference, *definition, definition->textString());
}

bool explodeReference(KxDbObjectId id, KxArray<KxDbObjectId>& parts) {
  {
    // The inner scope closes the reference again before appendAttributesFromDefinitions opens the
    // same id for writing.
    const auto reference = openObjectSafe<KxDbBlockReference>(id, KxDb::kForWrite);
    if (!reference) return false;
    if (kxedExplode(*reference, id.database()->currentSpaceId(), parts) == Kstx::eOk) reference->erase();
  }
  if (!id.isErased()) appendAttributesFromDefinitions(id);
  return id.isErased();
}

void promptPastedAttributes(KxDbObjectId id, bool force) {
  // Without force both variables must be 1; any other value of either skips the prompt.
  if (!force && (integerVariable(L"ATTREQ") != 1 || integerVariable(L"ATTDIA") != 1)) return;
  const KxDbObjectPointer<KxDbBlockReference> reference(id);
  if (!reference || reference->attributeIds().isEmpty()) return;
  if (auto* editor = namedService<CVrEditAttribute>(CVrEditAttribute::kName)) editor->edit(id);
}

void dropPastedBlockDefinition(KxDbObjectId id) {
  KxString name;
  {
    const KxDbObjectPointer<KxDbBlockTableRecord> block(id, KxDb::kForWrite);
    if (!block) return;
    // Read before the erase and set after the block is closed.
    name = block->getName();
    block->erase();
  }
  setTextVariable(L"INSNAME", name);
}
