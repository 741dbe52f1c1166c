/*
 * Decides which object may own which, by the owner, by the class whose member names the object,
 * and by the object's own kind. ObjectKind::of finds that kind from a live object or from stored
 * members, and mayOwn compares it with what the naming class may have. A block named
 * kKxDbDimensionBlock needs its flag because its class alone doesn't tell it from other blocks.
 */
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
#include "kxdb/dimension_style.h"
#include "kxdb/field.h"
#include "kxdb/layout.h"
#include "kxdb/table.h"
#include "kxdb/vertex_polylines.h"
#include "kxdb/viewport.h"

namespace {

// Of a table's class; none for an abstract one.
const KxRxClass* recordsOf(const KxRxClass* table) {
  // Only an instance can tell the class of its records, so one is made for each table class and
  // the answer is kept. Where create gives nothing, the null from try_emplace stays and is the
  // answer from then on.
  static std::map<const KxRxClass*, const KxRxClass*> known;
  const auto [entry, isNew] = known.try_emplace(table);
  if (isNew)
    if (const std::unique_ptr<KxDbSymbolTable> made(static_cast<KxDbSymbolTable*>(table->create())); made)
      entry->second = made->recordClass();
  return entry->second;
}

// The name is the first text behind the class that has it.
bool isNamed(const std::vector<StoredValue>& members, const wchar_t* name) {
  // Both tests for the end come before the value is read: a list without this class, or one that
  // stops right behind it, counts as not named.
  const auto from = findClass(members.begin(), members.end(), KxDbSymbolTableRecord::desc());
  return from != members.end() && from + 1 != members.end() && *(from + 1) == StoredValue(KxString(name));
}

}  // namespace

ObjectKind ObjectKind::of(const KxDbObject& object) {
  return {object.isA(),
          object.isKindOf(KxDbBlockTableRecord::desc()) &&
              static_cast<const KxDbBlockTableRecord&>(object).getName() == kKxDbDimensionBlock};
}

ObjectKind ObjectKind::of(const StoredDrawing::Object& object) {
  // Without a known class the record is null, and is() then answers false for whatever it is
  // asked.
  return of(kxrxFindKxRxClass(object.className.c_str()), object.members);
}

ObjectKind ObjectKind::of(const KxRxClass* record, const ObjectRecord& members) {
  ObjectKind kind{record};
  kind.isDimensionBlock =
      kind.is(KxDbBlockTableRecord::desc()) && isNamed(members.values, kKxDbDimensionBlock);
  return kind;
}

bool ObjectKind::isVertex() const { return is(KxDb2dVertex::desc()) || is(KxDb3dPolylineVertex::desc()); }

bool mayOwn(const ObjectKind& owner, const OwningPlace& place, const ObjectKind& object) {
  const KxRxClass* part = place.part;
  if (part == KxDbObject::desc()) return object.is(KxDbDictionary::desc()) || object.is(KxDbField::desc());
  // What a block lists are its entities, and the reference outside a list is its layout. Vertices
  // are refused here and left to the branch for KxDbVertexPolyline.
  if (part == KxDbBlockTableRecord::desc())
    return place.isListed ? object.is(KxDbEntity::desc()) && !object.isVertex()
                          : object.is(KxDbLayout::desc());
  // The owner is tested first, because recordsOf casts what the class creates to a table. The
  // record must then be of the class that this very table holds, so that one table can't take the
  // records of another.
  if (part == KxDbSymbolTable::desc())
    return owner.is(KxDbSymbolTable::desc()) && object.is(recordsOf(owner.record)) &&
           !object.isDimensionBlock;
  if (part == KxDbLayout::desc()) return object.is(KxDbViewport::desc());
  if (part == KxDbBlockReference::desc()) return object.is(KxDbAttribute::desc());
  if (part == KxDbVertexPolyline::desc()) return object.isVertex();
  if (part == KxDbDimension::desc()) return object.isDimensionBlock;
  if (part == KxDbField::desc() || part == KxDbTable::desc()) return object.is(KxDbField::desc());
  if (part == KxDbDimStyleTableRecord::desc()) return object.is(KxDbDimStyleTableRecord::desc());
  // Earlier drawings had values for one dimension style themselves.
  if (object.is(KxDbSymbolTable::desc()) || object.is(KxDbDimStyleTableRecord::desc()))
    return owner.is(KxDbHeader::desc());
  // For the classes without a rule above, these kinds are refused, since each has its place in one
  // of those rules or, as the header, belongs to no other object.
  return !object.is(KxDbHeader::desc()) && !object.is(KxDbEntity::desc()) &&
         !object.is(KxDbSymbolTableRecord::desc());
}
