/*
 * Small steps for editing a block's objects outside of it: listing them, moving their copies by a
 * matrix, comparing their values and erasing them.
 */
#include "host/kxdb/references/edited_objects.h"

#include <cmath>

#include "host/kxdb/drawings.h"
#include "kxdb/block.h"
#include "kxdb/clone.h"

std::vector<KxDbObjectId> entitiesOf(KxDbObjectId block) {
  const auto* record = liveObject<KxDbBlockTableRecord>(block);
  const KxArray<KxDbObjectId> ids = record ? record->entityIds() : KxArray<KxDbObjectId>();
  return {ids.begin(), ids.end()};
}

std::vector<KxDbObjectId> placeCopies(const std::vector<KxDbObjectId>& ids, const KxDbIdMapping& mapping,
                                      const KxGeMatrix3d& transform) {
  std::vector<KxDbObjectId> copies;
  for (const KxDbObjectId& id : ids) {
    const KxDbObjectPointer<KxDbEntity> copy(mapping.compute(id).value, KxDb::kForWrite);
    const bool fits =
        copy && (transform == KxGeMatrix3d::kIdentity || copy->transformBy(transform) == Kstx::eOk);
    // A null id holds the place of a copy that failed, so that the copy at an index still belongs
    // to the id at the same index.
    copies.push_back(fits ? copy->objectId() : KxDbObjectId());
    if (copy && !fits) copy->erase();
  }
  return copies;
}

bool isNearlySame(const StoredValue& one, const StoredValue& other) {
  constexpr double kNone = 1e-6;
  const auto *number = std::get_if<double>(&one), *otherNumber = std::get_if<double>(&other);
  const auto *point = std::get_if<KxGePoint3d>(&one), *otherPoint = std::get_if<KxGePoint3d>(&other);
  // So 10.0 and 10.0000005 are the same, while 10.0 and 10.00001 aren't. Only two numbers or two
  // points get this tolerance; other pairs have to be equal.
  if (number && otherNumber) return std::abs(*number - *otherNumber) < kNone;
  return point && otherPoint ? point->distanceTo(*otherPoint) < kNone : one == other;
}

void eraseAll(const std::vector<KxDbObjectId>& ids) {
  for (auto id = ids.rbegin(); id != ids.rend(); ++id)
    if (const KxDbObjectPointer<KxDbObject> object(*id, KxDb::kForWrite); object) object->erase();
}
