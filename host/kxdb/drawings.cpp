/*
 * Holds the objects of all drawings in one row of slots and finds them by id. The lower 32 bits of
 * an id's number are the place of its slot, counted from 1; the upper ones rise each time the
 * place is used again, so that ids of an earlier object no longer fit. The questions that an id
 * answers all go through findSlot, and an id that leads nowhere gives null, 0 or erased.
 */
#include "host/kxdb/drawings.h"

#include <random>

#include "host/host.h"
#include "host/kxdb/drawing_state.h"
#include "kxdb/block.h"
#include "kxdb/data_link.h"
#include "kxdb/database.h"
#include "kxdb/field.h"
#include "kxdb/ole_frame.h"
#include "kxdb/table.h"

KXRX_DEFINE(KxDbHostApplicationServices, KxRxObject, nullptr)

KxDbHostApplicationServices* kxdbHostApplicationServices() { return &Host::current().drawings.services; }

namespace {

std::uint64_t randomNumber() {
  std::random_device device;
  // Two draws of 32 bits fill the upper and the lower half.
  return std::uint64_t{device()} << 32 | device();
}

}  // namespace

Drawings::Drawings() : session_(randomNumber()) {}
Drawings::~Drawings() = default;

KxDbDatabase& Drawings::scratch() {
  if (!scratch_) {
    scratch_ = std::make_unique<KxDbDatabase>(false);
    scratch_->state().journal.recording = false;
  }
  return *scratch_;
}

ObjectSlot* Drawings::find(KxDbObjectId id) {
  // Noted before any test, so ids that lead nowhere are among them too.
  if (seen) seen->insert(id);
  const std::uint64_t place = placeOf(id);
  if (place == 0 || place > slots_.size()) return nullptr;
  ObjectSlot& slot = slots_[place - 1];
  // The place alone isn't enough: it may hold a later object, whose number is higher by a multiple
  // of kPlaces.
  return slot.database && slot.number == id.number() ? &slot : nullptr;
}

KxDbObjectId Drawings::meant(std::int64_t remembered) const {
  // The same session number undoes what remembered() did. 0 is refused by itself, as it would turn
  // into the session number.
  const KxDbObjectId id(static_cast<std::uint64_t>(remembered) ^ session_);
  return remembered != 0 && id.isValid() ? id : KxDbObjectId();
}

namespace {

// Null for objects that aren't listed by their class.
std::set<KxDbObjectId>* listWith(const ObjectSlot& slot) {
  if (slot.object->isKindOf(KxDbTable::desc())) return &slot.database->state().tables;
  if (slot.object->isKindOf(KxDbField::desc())) return &slot.database->state().fields;
  for (const KxRxClass* user : {KxDbBlockTableRecord::desc(), KxDbDataLink::desc(), KxDbOle2Frame::desc()})
    if (slot.object->isKindOf(user)) return &slot.database->state().usersOfFiles;
  return nullptr;
}

}  // namespace

KxDbObjectId Drawings::add(KxDbDatabase* database, KxDbHandle handle, std::unique_ptr<KxDbObject> object) {
  // Places that were left are taken from the front and returned at the back, so each rests as long
  // as possible. A deque that grows at its end leaves pointers to its slots valid.
  if (free_.empty()) {
    slots_.emplace_back();
    free_.push_back(slots_.size());
  }
  const KxDbObjectId id(free_.front());
  free_.pop_front();
  ObjectAccess::setId(*object, id);
  ObjectSlot& slot = slots_[placeOf(id) - 1];
  slot.number = id.number();
  slot.database = database;
  slot.handle = handle;
  slot.object = std::move(object);
  // The object is still Absent here; making it live is up to the caller.
  if (auto* sought = listWith(slot)) sought->insert(sought->end(), id);
  return id;
}

void Drawings::remove(KxDbObjectId id) {
  ObjectSlot* slot = find(id);
  if (!slot) return;
  // The list is chosen by the object's class, so this comes before the slot is emptied.
  if (auto* sought = listWith(*slot)) sought->erase(id);
  *slot = ObjectSlot();
  // Number 1 becomes 4294967297, which leads to place 1 again but no longer equals the old id.
  free_.push_back(id.number() + kPlaces);
}

ObjectSlot* findSlot(KxDbObjectId id) {
  Host* host = Host::find();
  return host ? host->drawings.find(id) : nullptr;
}

void ObjectAccess::read(KxDbObject& object, KxDbDwgFiler& filer) {
  if (object.database()) object.database()->state().filledHatches.forgetFollowersOf(object);
  object.readMembers(filer);
  if (!object.database()) return;
  std::map<KxDbObjectId, NameIndex>& names = object.database()->state().names;
  if (names.empty()) return;
  // Reading may have changed a name, so the indexes of the object itself and of its owner are
  // dropped.
  names.erase(object.objectId());
  names.erase(object.ownerId());
}

// A count instead of a flag, so that the end of an inner one doesn't lock the layers for an outer
// one.
LockedLayersOpen::LockedLayersOpen() { ++Host::current().drawings.lockedLayersOpen; }
LockedLayersOpen::~LockedLayersOpen() { --Host::current().drawings.lockedLayersOpen; }

bool KxDbObjectId::isValid() const { return findSlot(*this) != nullptr; }

bool KxDbObjectId::isErased() const {
  const ObjectSlot* slot = findSlot(*this);
  return !slot || slot->presence != Presence::Live;
}

KxRxClass* KxDbObjectId::objectClass() const {
  const ObjectSlot* slot = findSlot(*this);
  return slot ? slot->object->isA() : nullptr;
}

KxDbDatabase* KxDbObjectId::database() const {
  const ObjectSlot* slot = findSlot(*this);
  return slot ? slot->database : nullptr;
}

KxDbHandle KxDbObjectId::handle() const {
  const ObjectSlot* slot = findSlot(*this);
  return slot ? slot->handle : 0;
}
