#include "host/kxdb/file/ownership.h"

#include <algorithm>
#include <map>
#include <memory>

#include "host/kxdb/header.h"
#include "kxdb/attribute.h"
#include "kxdb/block.h"
#include "kxdb/block_reference.h"
#include "kxdb/dictionary.h"
#include "kxdb/dimension.h"
#include "kxdb/field.h"
#include "kxdb/layout.h"
#include "kxdb/vertex_polylines.h"
#include "kxdb/viewport.h"

namespace {

// What a block owns beside its entities.
bool isOfBlock(const ObjectKind& object) {
  return object.is(KxDbLayout::desc()) || object.is(KxDbDictionary::desc()) || object.is(KxDbField::desc());
}

const KxRxClass* recordsOf(const KxRxClass* table) {
  static std::map<const KxRxClass*, const KxRxClass*> known;
  const auto [entry, isNew] = known.try_emplace(table);
  if (isNew)
    entry->second =
        std::unique_ptr<KxDbSymbolTable>(static_cast<KxDbSymbolTable*>(table->create()))->recordClass();
  return entry->second;
}

// The name is the first text behind the class that has it.
bool isNamed(const std::vector<StoredValue>& members, const wchar_t* name) {
  const auto from = std::find(members.begin(), members.end(), StoredValue(KxDbSymbolTableRecord::desc()));
  return from != members.end() && from + 1 != members.end() && *(from + 1) == StoredValue(KxString(name));
}

}  // namespace

ObjectKind ObjectKind::of(const KxDbObject& object) {
  return {object.isA(),
          object.isKindOf(KxDbBlockTableRecord::desc()) &&
              static_cast<const KxDbBlockTableRecord&>(object).getName() == kKxDbDimensionBlock};
}

ObjectKind ObjectKind::of(const StoredDrawing::Object& object) {
  ObjectKind kind{kxrxFindKxRxClass(object.className.c_str())};
  kind.isDimensionBlock =
      kind.is(KxDbBlockTableRecord::desc()) && isNamed(object.members.values, kKxDbDimensionBlock);
  return kind;
}

bool isVertex(const ObjectKind& object) {
  return object.is(KxDb2dVertex::desc()) || object.is(KxDb3dPolylineVertex::desc());
}

bool mayOwn(const ObjectKind& owner, const ObjectKind& object) {
  if (object.is(KxDbHeader::desc())) return false;
  if (object.is(KxDbViewport::desc()) && owner.is(KxDbLayout::desc())) return true;
  if (isVertex(object)) return owner.is(KxDbVertexPolyline::desc());
  if (object.isDimensionBlock) return owner.is(KxDbDimension::desc());
  if (object.record == KxDbAttribute::desc() && owner.is(KxDbBlockReference::desc())) return true;
  if (object.is(KxDbEntity::desc())) return owner.is(KxDbBlockTableRecord::desc());
  if (object.is(KxDbSymbolTable::desc())) return owner.is(KxDbHeader::desc());
  if (owner.is(KxDbBlockTableRecord::desc())) return isOfBlock(object);
  return !object.is(KxDbSymbolTableRecord::desc()) ||
         (owner.is(KxDbSymbolTable::desc()) && object.is(recordsOf(owner.record)));
}
