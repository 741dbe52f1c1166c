#include "host/kxdb/kept_parts.h"

#include <memory>

#include "host/kxdb/drawings.h"
#include "host/kxdb/file/object_record.h"
#include "kxdb/block.h"
#include "kxdb/block_reference.h"
#include "kxdb/database.h"

namespace {

KxString shownBlock(const KxDbObject& part) {
  const auto* reference = liveObject<KxDbBlockReference>(part.objectId());
  const auto* block = reference ? liveObject<KxDbBlockTableRecord>(reference->blockTableRecord()) : nullptr;
  return block ? block->getName() : KxString();
}

// Of a copy, since what follows a part doesn't belong to its looks. Ids differ in each drawing.
std::vector<StoredValue> looksOf(const KxDbObject& part) {
  const std::unique_ptr<KxDbObject> copy(part.clone());
  if (!copy) return {};
  std::vector<StoredValue> values = ObjectRecord(*copy).values;
  std::erase_if(values, [](const StoredValue& value) { return std::holds_alternative<StoredId>(value); });
  return values;
}

bool looksLike(const KxDbObject& one, const KxDbObject& other) {
  return one.isA() == other.isA() && shownBlock(one).compareNoCase(shownBlock(other).view()) == 0 &&
         looksOf(one) == looksOf(other);
}

}  // namespace

KxDbObjectId samePartIn(const KxDbDatabase& other, KxDbObjectId id) {
  const auto* part = liveObject<KxDbEntity>(id);
  const auto* block = part ? liveObject<KxDbBlockTableRecord>(part->ownerId()) : nullptr;
  // A space, or a block that the system has named, is another one in each drawing.
  if (!block || block->getName().view().starts_with(L'*')) return {};
  const auto* blocks = liveObject<KxDbBlockTable>(other.symbolTableId(KxDbBlockTable::desc()));
  KxDbObjectId namesakeId;
  if (!blocks || blocks->getIdAt(block->getName(), namesakeId) != Kstx::eOk) return {};
  const auto* namesake = liveObject<KxDbBlockTableRecord>(namesakeId);
  const int place = block->entityIds().find(id);
  if (!namesake || place < 0 || place >= namesake->entityIds().length()) return {};
  const KxDbObjectId found = namesake->entityIds()[place];
  const auto* candidate = liveObject<KxDbEntity>(found);
  return candidate && looksLike(*part, *candidate) ? found : KxDbObjectId();
}
