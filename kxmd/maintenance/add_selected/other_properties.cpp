/*
 * Adds to the general settings the style and scale of a multileader, the style of a table or the
 * name of a block. Each apply() lets the base class go first, so an entity of another kind still
 * passes on its general settings although the answer is false.
 */
#include "maintenance/add_selected/other_properties.h"

#include "kxdb/block_reference.h"
#include "kxdb/leader.h"
#include "kxdb/table.h"

bool CDbMleaderProperty::apply(const KxDbEntity* entity, KxDbDatabase* database) {
  if (!CDbEntProperty::apply(entity, database) || !entity->isKindOf(KxDbMLeader::desc())) return false;
  const auto& leader = static_cast<const KxDbMLeader&>(*entity);
  style_.set(*database, leader.mleaderStyle());
  scale_.set(*database, leader.scale());
  return true;
}

bool CDbTableProperty::apply(const KxDbEntity* entity, KxDbDatabase* database) {
  if (!CDbEntProperty::apply(entity, database) || !entity->isKindOf(KxDbTable::desc())) return false;
  style_.set(*database, static_cast<const KxDbTable&>(*entity).tableStyle());
  return true;
}

// Only a block with a name of its own can be inserted by it.
bool CDbBlockReferenceProperty::apply(const KxDbEntity* entity, KxDbDatabase* database) {
  if (!CDbEntProperty::apply(entity, database) || !entity->isKindOf(KxDbBlockReference::desc())) return false;
  const KxDbObjectPointer<KxDbBlockTableRecord> block(
      static_cast<const KxDbBlockReference&>(*entity).blockTableRecord());
  // INSNAME stays as it is here, and the answer tells whether save() found a name in it: true for
  // "DOOR", false for an empty one.
  if (!block || block->isFromExternalReference()) return !blockName_.before().value_or(L"").isEmpty();
  const KxString name = block->getName();
  if (name.isEmpty() || name.view().starts_with(L'*')) return false;
  blockName_.set(*database, name);
  return true;
}
