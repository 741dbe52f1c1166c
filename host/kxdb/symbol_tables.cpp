#include <algorithm>
#include <map>
#include <set>

#include "host/kxdb/data_link_updates.h"
#include "host/kxdb/drawing_state.h"
#include "host/kxdb/file/member_walk.h"
#include "host/kxdb/layouts.h"
#include "host/kxdb/live_ids.h"
#include "host/kxdb/references/file_way_members.h"
#include "kxdb/block.h"
#include "kxdb/database.h"
#include "kxdb/layer.h"
#include "kxdb/ole_frame.h"
#include "kxdb/table.h"
#include "kxdb/text_style.h"
#include "kxdb/viewport.h"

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

Kstx::ErrorStatus KxDbLayerTableRecord::setIsFrozen(bool isFrozen) {
  const bool isCurrent = database() && database()->clayer() == objectId();
  return isFrozen && isCurrent ? Kstx::eNotApplicable : change(isFrozen_, isFrozen);
}

namespace {

NameIndex& namesIn(const KxDbSymbolTable& table, const KxArray<KxDbSoftOwnerId>& records) {
  const auto [entry, isNew] = table.database()->state().names.try_emplace(table.objectId());
  NameIndex& names = entry->second;
  if (!isNew) return names;
  for (const KxDbObjectId& id : records) {
    const ObjectSlot* slot = findSlot(id);
    const auto* record = slot ? KxDbSymbolTableRecord::cast(slot->object.get()) : nullptr;
    if (record) names.add(record->getName().view(), id);
  }
  return names;
}

}  // namespace

Kstx::ErrorStatus KxDbSymbolTableRecord::setName(const KxString& name) {
  if (name.isEmpty()) return Kstx::eInvalidInput;
  const auto* table = liveObject<KxDbSymbolTable>(ownerId());
  if (table && !table->takesOneNameTwice()) {
    const KxDbObjectId holder = namesIn(*table, table->records_).findSpelt(name.view());
    if (!holder.isNull() && holder != objectId()) return Kstx::eDuplicateKey;
  }
  const KxString before = name_;
  const Kstx::ErrorStatus status = change(name_, name);
  if (!table || status != Kstx::eOk) return status;
  NameIndex& names = namesIn(*table, table->records_);
  names.remove(before.view(), objectId());
  names.add(name_.view(), objectId());
  return status;
}

Kstx::ErrorStatus KxDbSymbolTable::add(KxDbSymbolTableRecord* record) {
  if (!record) return Kstx::eNullPtr;
  if (!database()) return Kstx::eNotInDatabase;
  if (!record->isKindOf(recordClass())) return Kstx::eNotThatKindOfClass;
  if (record->getName().isEmpty()) return Kstx::eInvalidInput;
  const KxDbObjectId holder = namesIn(*this, records_).findSpelt(record->getName().view());
  if (!takesOneNameTwice() && !holder.isNull()) return Kstx::eDuplicateKey;
  Kstx::ErrorStatus status = beginAdding();
  if (status == Kstx::eOk) status = makeResident(database(), record, objectId());
  if (status != Kstx::eOk) return status;
  namesIn(*this, records_).add(record->getName().view(), record->objectId());
  records_.append(record->objectId());
  return status;
}

Kstx::ErrorStatus KxDbSymbolTable::getIdAt(const KxString& name, KxDbObjectId& id) const {
  const KxDbObjectId found = database() ? namesIn(*this, records_).find(name.view()) : KxDbObjectId();
  if (found.isNull()) return Kstx::eKeyNotFound;
  id = found;
  return Kstx::eOk;
}

bool KxDbSymbolTable::has(const KxString& name) const {
  KxDbObjectId id;
  return getIdAt(name, id) == Kstx::eOk;
}

KxArray<KxDbObjectId> KxDbSymbolTable::recordIds() const { return liveIds(records_); }

Kstx::ErrorStatus KxDbBlockTableRecord::appendKxDbEntity(KxDbEntity* entity) {
  if (!entity) return Kstx::eNullPtr;
  if (!database()) return Kstx::eNotInDatabase;
  Kstx::ErrorStatus status = beginAdding();
  if (status == Kstx::eOk) status = makeResident(database(), entity, objectId());
  if (status != Kstx::eOk) return status;
  entities_.append(entity->objectId());
  if (entity->layerId().isNull()) entity->setLayer(database()->clayer());
  if (entity->linetypeId().isNull()) entity->setLinetype(database()->celtype());
  if (auto* viewport = KxDbViewport::cast(entity)) numberViewport(*viewport, *this);
  if (auto* table = KxDbTable::cast(entity)) startLinksOf(*table);
  if (auto* frame = KxDbOle2Frame::cast(entity)) frame->keepFontRecord();
  return Kstx::eOk;
}

Kstx::ErrorStatus KxDbBlockTableRecord::assumeOwnershipOf(const KxArray<KxDbObjectId>& ids) {
  std::map<KxDbObjectId, std::set<KxDbObjectId>> taken;  // from which block
  for (const KxDbObjectId& id : ids) {
    const auto* entity = liveObject<KxDbEntity>(id);
    if (!entity) return Kstx::eWasErased;
    if (id.database() != database()) return Kstx::eWrongDatabase;
    if (entity->ownerId() != objectId()) taken[entity->ownerId()].insert(id);
  }
  const LockedLayersOpen inside;
  Kstx::ErrorStatus status = beginChange();
  for (const auto& [from, entities] : taken) {
    const KxDbObjectPointer<KxDbBlockTableRecord> block(from, KxDb::kForWrite);
    if (status == Kstx::eOk) status = block ? block->beginChange() : block.status();
    if (status != Kstx::eOk) return status;
    KxArray<KxDbHardOwnerId> left;
    for (const KxDbHardOwnerId& id : block->entities_)
      if (!entities.contains(id)) left.append(id);
    block->entities_ = left;
  }
  for (const KxDbObjectId& id : ids) {
    const KxDbObjectPointer<KxDbEntity> entity(id, KxDb::kForWrite);
    if (!entity) return entity.status();
    if (entity->ownerId() == objectId()) continue;
    entity->setOwnerId(objectId());
    entities_.append(id);
  }
  return status;
}

KxArray<KxDbObjectId> KxDbBlockTableRecord::entityIds() const { return liveIds(entities_); }

Kstx::ErrorStatus KxDbBlockTableRecord::moveInOrder(const KxArray<KxDbObjectId>& ids, bool toFront) {
  const std::set<KxDbObjectId> moved(ids.begin(), ids.end());
  const auto comesFirst = [&](const KxDbObjectId& id) { return moved.contains(id) != toFront; };
  const KxArray<KxDbObjectId> order = entityIds();
  if (std::is_partitioned(order.begin(), order.end(), comesFirst)) return Kstx::eOk;
  const Kstx::ErrorStatus status = beginChange();
  if (status == Kstx::eOk) std::stable_partition(entities_.begin(), entities_.end(), comesFirst);
  return status;
}
