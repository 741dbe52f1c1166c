/*
 * Deletes absent objects for good, along with the references that their owners hold to them. The
 * ids are grouped by owner first, so that each owner is gone through once for all that it loses.
 * Every owner is dealt with before the first object is discarded.
 */
#include "host/kxdb/absent_objects.h"

#include <map>
#include <set>

#include "host/kxdb/drawing_state.h"
#include "host/kxdb/file/object_record.h"
#include "host/kxdb/file/written_members.h"
#include "kxdb/block.h"
#include "kxdb/database.h"

namespace {

// Hears whether an object refers to any of some others.
class Search : public WrittenMembers {
 public:
  explicit Search(const std::set<KxDbObjectId>& ids) : ids_(ids) {}

  bool hasFound = false;

 private:
  void writeId(KxDbReference, KxDbObjectId id) override { hasFound = hasFound || ids_.contains(id); }

  const std::set<KxDbObjectId>& ids_;
};

void leaveLists(KxDbObjectId owner, const std::set<KxDbObjectId>& ids) {
  const ObjectSlot* slot = findSlot(owner);
  if (!slot || slot->presence == Presence::Absent) return;
  if (slot->object->isKindOf(KxDbBlockTableRecord::desc()))
    return ObjectAccess::disown(static_cast<KxDbBlockTableRecord&>(*slot->object), ids);
  Search search(ids);
  // Writing the owner into the search changes nothing in it. An owner that refers to none of the
  // ids is then left alone.
  ObjectAccess::write(*slot->object, search);
  if (!search.hasFound) return;
  ObjectRecord members(*slot->object);
  // The lost ids become null in the copy, and other references keep their value.
  members.translate(
      [&](const StoredId& stored) { return ids.contains(stored.id) ? KxDbObjectId() : stored.id; });
  members.writeTo(*slot->object);
}

}  // namespace

void discardAbsent(const std::vector<KxDbObjectId>& ids) {
  std::map<KxDbObjectId, std::set<KxDbObjectId>> lost;  // by their owners
  for (const KxDbObjectId id : ids) {
    const ObjectSlot* slot = findSlot(id);
    // An id that is unknown, present again or still open somewhere is passed over.
    if (slot && slot->presence == Presence::Absent && !slot->isOpen())
      lost[slot->object->ownerId()].insert(id);
  }
  for (const auto& [owner, owned] : lost) leaveLists(owner, owned);
  for (const auto& [owner, owned] : lost)
    for (const KxDbObjectId id : owned) {
      id.database()->state().objects.erase(id.handle());
      discardObject(id);
    }
}
