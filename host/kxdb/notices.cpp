/*
 * Passes on what happened to an object: to the drawing's reactors, to the object's own, and to the
 * watchers among its persistent reactors. The slot gathers flags while the object is open for
 * writing, and announceChanges spends them once writing ends. For undo and redo announceMove
 * compares the present state with an earlier one instead.
 */
#include "host/kxdb/notices.h"

#include <utility>

#include "host/kxdb/drawing_state.h"
#include "host/kxdb/header.h"
#include "kxdb/database.h"
#include "kxdb/eval_watcher.h"
#include "platform/machine/ledger.h"
#include "platform/machine/machine.h"

KXRX_DEFINE_ABSTRACT(KxDbEvalWatcherPE, KxRxObject)
KXRX_DEFINE(KxDbObjectReactor, KxRxObject, nullptr)

namespace {

constexpr const wchar_t* kObjectReactor = L"object reactor";

template <typename Notify>
void tell(const KxDbDatabase* database, Notify notify) {
  database->state().reactors.walk([&](KxDbDatabaseReactor* reactor) { notify(*reactor); });
}

// The earlier members are unpacked into a header of their own, so that the two can be compared
// variable by variable.
void announceVariables(const KxDbHeader& now, const PackedRecord& earlier) {
  KxDbHeader before;
  earlier.writeTo(before);
  for (const std::wstring& name : now.differences(before))
    tell(now.database(),
         [&](KxDbDatabaseReactor& reactor) { reactor.headerSysVarChanged(now.database(), name.c_str()); });
}

void tellWatcher(KxDbObject* watching, const KxDbObject* notifying) {
  if (auto* watcher = KxDbEvalWatcherPE::cast(watching)) watcher->modified(watching, notifying);
}

void tellWatchers(KxDbObject* changed) {
  tellWatcher(changed, changed);
  // persistentReactors() returns a copy, so a watcher may change the list during the walk.
  for (const KxDbObjectId& id : changed->persistentReactors()) {
    // Opened for writing so that the watcher may change its object. Where that fails, because
    // somebody has it open, say, the watcher gets it as it stands.
    const KxDbObjectPointer<KxDbObject> open(id, KxDb::kForWrite);
    tellWatcher(open ? open.get() : liveObject<KxDbObject>(id), changed);
  }
}

}  // namespace

void announceChanges(KxDbObjectId id) {
  ObjectSlot& slot = *findSlot(id);
  const KxDbDatabase* database = slot.database;
  const KxDbObject* object = slot.object.get();
  if (id == database->state().header) {  // reactors hear of its variables instead
    slot.appended = slot.modified = false;
    return;
  }
  // While this is above zero, openForWrite answers eWasNotifying: reactors may read the object but
  // not open it for writing.
  ++slot.notifying;
  // Cleared before the telling, so that a nested round doesn't tell of it again.
  if (std::exchange(slot.appended, false))
    tell(database, [&](KxDbDatabaseReactor& reactor) { reactor.objectAppended(database, object); });
  const bool erasedChanged = std::exchange(slot.erasedChanged, false);
  if (erasedChanged)
    tell(database, [&](KxDbDatabaseReactor& reactor) {
      reactor.objectErased(database, object, slot.presence == Presence::Erased);
    });
  if (slot.modified)
    tell(database, [&](KxDbDatabaseReactor& reactor) { reactor.objectModified(database, object); });
  if (slot.modified) slot.reactors.walk([&](KxDbObjectReactor* reactor) { reactor->modified(object); });
  if (slot.modified || erasedChanged) tellWatchers(slot.object.get());
  // This flag stays up until the outermost round is over, so that isModified() still says yes to
  // the reactors.
  if (--slot.notifying == 0) slot.modified = false;
}

void announceClosing(KxDbObjectId id) {
  findSlot(id)->reactors.walk([&](KxDbObjectReactor* reactor) { reactor->objectClosed(id); });
}

void KxDbObject::addReactor(KxDbObjectReactor* reactor) const {
  ObjectSlot* slot = findSlot(id_);
  // A reactor added twice counts once, which keeps the ledger's takes and gives in pairs.
  if (!slot || !reactor || slot->reactors.contains(reactor)) return;
  slot->reactors.add(reactor);
  Machine::current().ledger.take(kObjectReactor, reactor);
}

void KxDbObject::removeReactor(KxDbObjectReactor* reactor) const {
  ObjectSlot* slot = findSlot(id_);
  if (slot && slot->reactors.remove(reactor)) Machine::current().ledger.give(kObjectReactor, reactor);
}

void dropReactors(const KxDbObject& object) {
  findSlot(object.objectId())->reactors.walk([&](KxDbObjectReactor* reactor) {
    object.removeReactor(reactor);
  });
}

void announceMove(KxDbObjectId id, const Journal::ObjectState& earlier) {
  const ObjectSlot& slot = *findSlot(id);
  const KxDbDatabase* database = slot.database;
  const KxDbObject* object = slot.object.get();
  if (object->isKindOf(KxDbHeader::desc())) {
    announceVariables(static_cast<const KxDbHeader&>(*object), earlier.members);
    return;
  }
  tell(database, [&](KxDbDatabaseReactor& reactor) {
    // Absent is tested first on both sides: undoing an addition ends there, redoing it starts
    // there. Only then does a difference mean erased or brought back.
    if (slot.presence == Presence::Absent)
      reactor.objectUnAppended(database, object);
    else if (earlier.presence == Presence::Absent)
      reactor.objectReAppended(database, object);
    else if (slot.presence != earlier.presence)
      reactor.objectErased(database, object, slot.presence == Presence::Erased);
    else
      reactor.objectModified(database, object);
  });
}
