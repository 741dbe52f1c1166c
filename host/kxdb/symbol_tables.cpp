#include <algorithm>

#include "host/kxdb/drawing_state.h"
#include "host/kxdb/member_walk.h"
#include "kxdb/block.h"
#include "kxdb/database.h"
#include "kxdb/layer.h"
#include "kxdb/text_style.h"

KXDB_DEFINE_ABSTRACT(KxDbSymbolTableRecord, KxDbObject, KXDB_SYMBOL_RECORD_MEMBERS)
KXDB_DEFINE_ABSTRACT(KxDbSymbolTable, KxDbObject, KXDB_SYMBOL_TABLE_MEMBERS)
KXDB_DEFINE(KxDbLayerTableRecord, KxDbSymbolTableRecord, L"LAYER", KXDB_LAYER_MEMBERS)
KXRX_DEFINE(KxDbLayerTable, KxDbSymbolTable, nullptr)
KXDB_DEFINE(KxDbTextStyleTableRecord, KxDbSymbolTableRecord, L"STYLE", KXDB_TEXT_STYLE_MEMBERS)
KXRX_DEFINE(KxDbTextStyleTable, KxDbSymbolTable, nullptr)
KXDB_DEFINE(KxDbBlockTableRecord, KxDbSymbolTableRecord, L"BLOCK_RECORD", KXDB_BLOCK_MEMBERS)
KXRX_DEFINE(KxDbBlockTable, KxDbSymbolTable, nullptr)

const KxRxClass* KxDbSymbolTable::recordClass() const { return KxDbSymbolTableRecord::desc(); }
const KxRxClass* KxDbLayerTable::recordClass() const { return KxDbLayerTableRecord::desc(); }
const KxRxClass* KxDbTextStyleTable::recordClass() const { return KxDbTextStyleTableRecord::desc(); }
const KxRxClass* KxDbBlockTable::recordClass() const { return KxDbBlockTableRecord::desc(); }

namespace {

template <typename Id>
KxArray<KxDbObjectId> liveIds(const KxArray<Id>& ids) {
  KxArray<KxDbObjectId> live;
  for (const Id& id : ids)
    if (!id.isErased()) live.append(id);
  return live;
}

}  // namespace

Kstx::ErrorStatus KxDbSymbolTableRecord::setName(const KxString& name) {
  if (name.isEmpty()) return Kstx::eInvalidInput;
  KxDbObjectId holder;
  const auto* table = liveObject<KxDbSymbolTable>(ownerId());
  if (table && table->getIdAt(name, holder) == Kstx::eOk && holder != objectId()) return Kstx::eDuplicateKey;
  return change(name_, name);
}

Kstx::ErrorStatus KxDbSymbolTable::add(KxDbSymbolTableRecord* record) {
  if (!record) return Kstx::eNullPtr;
  if (!database()) return Kstx::eNotInDatabase;
  if (!record->isKindOf(recordClass())) return Kstx::eNotThatKindOfClass;
  if (record->getName().isEmpty()) return Kstx::eInvalidInput;
  if (has(record->getName())) return Kstx::eDuplicateKey;
  Kstx::ErrorStatus status = beginChange();
  if (status == Kstx::eOk) status = makeResident(database(), record, objectId());
  if (status == Kstx::eOk) records_.append(record->objectId());
  return status;
}

Kstx::ErrorStatus KxDbSymbolTable::getIdAt(const KxString& name, KxDbObjectId& id) const {
  for (const KxDbObjectId& record : records_) {
    const auto* live = liveObject<KxDbSymbolTableRecord>(record);
    if (!live || live->getName().compareNoCase(name.view()) != 0) continue;
    id = record;
    return Kstx::eOk;
  }
  return Kstx::eKeyNotFound;
}

bool KxDbSymbolTable::has(const KxString& name) const {
  KxDbObjectId id;
  return getIdAt(name, id) == Kstx::eOk;
}

KxArray<KxDbObjectId> KxDbSymbolTable::recordIds() const { return liveIds(records_); }

Kstx::ErrorStatus KxDbBlockTableRecord::appendKxDbEntity(KxDbEntity* entity) {
  if (!entity) return Kstx::eNullPtr;
  if (!database()) return Kstx::eNotInDatabase;
  Kstx::ErrorStatus status = beginChange();
  if (status == Kstx::eOk) status = makeResident(database(), entity, objectId());
  if (status != Kstx::eOk) return status;
  entities_.append(entity->objectId());
  if (entity->layerId().isNull()) entity->setLayer(database()->clayer());
  return Kstx::eOk;
}

KxArray<KxDbObjectId> KxDbBlockTableRecord::entityIds() const { return liveIds(entities_); }

Kstx::ErrorStatus KxDbBlockTableRecord::moveInOrder(const KxArray<KxDbObjectId>& ids, bool toFront) {
  const Kstx::ErrorStatus status = beginChange();
  if (status == Kstx::eOk)
    std::stable_partition(entities_.begin(), entities_.end(),
                          [&](const KxDbObjectId& id) { return ids.contains(id) != toFront; });
  return status;
}
