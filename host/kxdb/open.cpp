/*
 * Governs how objects are opened, changed and closed, and how they enter and leave a drawing.
 * makeResident puts an object into a slot and leaves it open for writing; kxdbOpenObject opens it
 * again later, for one writer or for many readers. beginChange and erase note the earlier state
 * and set flags in the slot, which close() or downgradeOpen() act on when writing ends. Each open
 * is taken in the ledger and given back by close(), so the two have to pair.
 */
#include "kxdb/open.h"

#include "host/host.h"
#include "host/kxdb/dimensions/block.h"
#include "host/kxdb/drawing_state.h"
#include "host/kxdb/drawings.h"
#include "host/kxdb/fields/field_following.h"
#include "host/kxdb/fields/text_field.h"
#include "host/kxdb/header.h"
#include "host/kxdb/notices.h"
#include "host/kxdb/references/reference_edit.h"
#include "host/kxdb/returned_objects.h"
#include "host/text/text_placing.h"
#include "kxdb/database.h"
#include "kxdb/entity.h"
#include "kxdb/field.h"
#include "kxdb/layer.h"
#include "kxdb/vertex_polylines.h"
#include "kxdb/view_records.h"
#include "platform/machine/faults.h"
#include "platform/machine/ledger.h"
#include "platform/machine/machine.h"

void DrawingState::noteChange(const KxDbObject& object) {
  dbmod |= 1;
  if (object.isKindOf(KxDbField::desc())) ++fieldLooks;
  // Variables and views alter nothing that is drawn, so the extents outlive a change to them.
  const bool isSeen =
      !object.isKindOf(KxDbHeader::desc()) && !object.isKindOf(KxDbAbstractViewTableRecord::desc());
  if (!isSeen) return;
  if (object.isKindOf(KxDbReferenceEdit::desc()) && object.ownerId().isNull() &&
      liveObject<KxDbReferenceEdit>(object.objectId()))
    referenceEdit = object.objectId();  // undo may bring another one back
  extents.forget();
  extents.entities.noteChange(object);
}

namespace {

constexpr const wchar_t* kOpenObject = L"open object";

Ledger& ledger() { return Host::current().machine.ledger; }

Kstx::ErrorStatus mayWrite(const ObjectSlot& slot) {
  if (slot.writing) return Kstx::eWasOpenForWrite;
  // This switch lifts both locks at once, that of the layer and that of a reference being edited.
  if (!Host::current().drawings.lockedLayersOpen &&
      (isOnLockedLayer(*slot.object) || isLockedByReferenceEdit(*slot.object)))
    return Kstx::eOnLockedLayer;
  return Kstx::eOk;
}

Kstx::ErrorStatus openForWrite(ObjectSlot& slot) {
  if (slot.readers > 0) return Kstx::eWasOpenForRead;
  // endWriting clears the writing flag before it tells the reactors, so this is what stops them
  // from opening the object for writing meanwhile. One that is still being written falls through
  // and gets eWasOpenForWrite.
  if (slot.notifying > 0 && !slot.writing) return Kstx::eWasNotifying;
  const Kstx::ErrorStatus status = mayWrite(slot);
  if (status == Kstx::eOk) slot.writing = true;
  return status;
}

Kstx::ErrorStatus openForRead(ObjectSlot& slot) {
  // Fields are the exception: they may be read while someone writes them, so their slot can have
  // readers and a writer together.
  if (slot.writing && !slot.object->isKindOf(KxDbField::desc())) return Kstx::eWasOpenForWrite;
  ++slot.readers;
  return Kstx::eOk;
}

void keepForUndo(const ObjectSlot& slot, KxDbObjectId id) {
  DrawingState& drawing = slot.database->state();
  // The journal has to see the object before it changes; called afterwards, undo would bring back
  // the changed state.
  drawing.journal.keep(id);
  drawing.noteChange(*slot.object);
  drawing.results.noteChange(*slot.object);
}

void endWriting(ObjectSlot& slot, KxDbObjectId id) {
  // This flag with a live object means that it was erased and is back, so what it uses is brought
  // back as well.
  if (slot.erasedChanged && slot.presence == Presence::Live) bringBackUsed(*slot.object);
  // Placing the text and redrawing come while the slot is still open for writing, so that they can
  // change the object, and before the reactors hear of it.
  if (slot.modified) placeChangedText(*slot.object);
  if (slot.modified) redrawBeforeClosing(*slot.object);
  slot.writing = false;
  // The change was noted when it began. Noting it again forgets extents that were worked out in
  // between, and catches what beginAdding marked without a note.
  if (slot.modified || slot.erasedChanged) slot.database->state().noteChange(*slot.object);
  const bool isField = slot.object->isKindOf(KxDbField::desc());
  if (slot.modified && !isField) slot.database->state().results.noteChange(*slot.object);
  if (slot.modified && isField) followField(static_cast<const KxDbField&>(*slot.object));
  // Comes last, so that the reactors find the object finished and can open it for reading.
  announceChanges(id);
}

}  // namespace

bool isOnLockedLayer(const KxDbObject& object) {
  if (!object.isKindOf(KxDbEntity::desc())) return false;
  const auto* layer = liveObject<KxDbLayerTableRecord>(static_cast<const KxDbEntity&>(object).layerId());
  return layer && layer->isLocked();
}

Kstx::ErrorStatus kxdbOpenObject(KxDbObject*& object, KxDbObjectId id, KxDb::OpenMode mode, bool openErased) {
  // The caller's pointer is null after every failure, never left over from an earlier open.
  object = nullptr;
  if (id.isNull()) return Kstx::eNullObjectId;
  ObjectSlot* slot = findSlot(id);
  if (!slot) return Kstx::eInvalidInput;
  // An absent object, one whose addition was undone for example, can't be opened even with
  // openErased.
  if (slot->presence == Presence::Absent || (slot->presence == Presence::Erased && !openErased))
    return Kstx::eWasErased;
  const Kstx::ErrorStatus status = mode == KxDb::kForWrite ? openForWrite(*slot) : openForRead(*slot);
  if (status != Kstx::eOk) return status;
  ledger().take(kOpenObject);
  object = slot->object.get();
  return Kstx::eOk;
}

Kstx::ErrorStatus kxdbUpgradeOpen(KxDbObject* object) {
  if (!object) return Kstx::eNullPtr;
  return object->isWriteEnabled() ? Kstx::eOk : object->upgradeOpen();
}

Kstx::ErrorStatus KxDbObject::close() {
  ObjectSlot* slot = findSlot(id_);
  if (!slot) return Kstx::eNotInDatabase;
  // Readers go first. It matters for a field that is read while it is written: its first close
  // ends the reading, and only the next one ends the writing.
  if (slot->readers > 0)
    --slot->readers;
  else if (slot->writing)
    endWriting(*slot, id_);
  else
    return Kstx::eNotOpenForRead;
  ledger().give(kOpenObject);
  announceClosing(id_);
  return Kstx::eOk;
}

Kstx::ErrorStatus KxDbObject::upgradeOpen() {
  ObjectSlot* slot = findSlot(id_);
  if (!slot) return Kstx::eNotInDatabase;
  // One reader is the caller himself; a second one would see the object change under him.
  if (slot->readers > 1) return Kstx::eWasOpenForRead;
  const Kstx::ErrorStatus status = mayWrite(*slot);
  if (status != Kstx::eOk) return status;
  if (slot->readers == 0) return Kstx::eNotOpenForRead;
  // The one open turns from reading into writing, so the ledger's count stays right without a take
  // or a give.
  slot->readers = 0;
  slot->writing = true;
  return Kstx::eOk;
}

Kstx::ErrorStatus KxDbObject::downgradeOpen() {
  ObjectSlot* slot = findSlot(id_);
  if (!slot) return Kstx::eNotInDatabase;
  if (!slot->writing) return Kstx::eNotOpenForWrite;
  // The reactors are told here, before the reader is counted. The object stays open, so the ledger
  // isn't touched and objectClosed isn't sent.
  endWriting(*slot, id_);
  ++slot->readers;
  return Kstx::eOk;
}

bool KxDbObject::isReadEnabled() const {
  const ObjectSlot* slot = findSlot(id_);
  // An object without a slot belongs to no drawing, and whoever holds it may read and write it
  // freely.
  return !slot || slot->readers > 0 || slot->writing;
}

bool KxDbObject::isWriteEnabled() const {
  const ObjectSlot* slot = findSlot(id_);
  return !slot || slot->writing;
}

bool KxDbObject::isModified() const {
  const ObjectSlot* slot = findSlot(id_);
  return slot && slot->modified;
}

Kstx::ErrorStatus KxDbObject::beginChange() {
  // Outside a drawing there is nothing to undo and nobody to tell.
  if (id_.isNull()) return Kstx::eOk;
  ObjectSlot* slot = findSlot(id_);
  if (!slot || !slot->writing) return Kstx::eNotOpenForWrite;
  keepForUndo(*slot, id_);
  slot->modified = true;
  return Kstx::eOk;
}

// Like beginChange, but without a note for undo, and an object outside a drawing is refused.
Kstx::ErrorStatus KxDbObject::beginAdding() {
  ObjectSlot* slot = findSlot(id_);
  if (!slot || !slot->writing) return Kstx::eNotOpenForWrite;
  slot->modified = true;
  return Kstx::eOk;
}

Kstx::ErrorStatus KxDbObject::erase(bool erasing) {
  ObjectSlot* slot = findSlot(id_);
  if (!slot) return Kstx::eNotInDatabase;
  if (!slot->writing) return Kstx::eNotOpenForWrite;
  const Presence wanted = erasing ? Presence::Erased : Presence::Live;
  // Erasing twice is an error, but bringing back an object that is live does no harm and changes
  // nothing.
  if (slot->presence == wanted) return erasing ? Kstx::eWasErased : Kstx::eOk;
  keepForUndo(*slot, id_);
  // The notes are taken while the presence is still the old one. Reactors hear of the erasing only
  // when writing ends, by way of erasedChanged.
  if (erasing) slot->database->state().erased.note(*this);
  slot->database->state().filledHatches.forgetFollowersOf(*this);
  slot->presence = wanted;
  slot->erasedChanged = true;
  return Kstx::eOk;
}

Kstx::ErrorStatus makeResident(KxDbDatabase* database, KxDbObject* object, KxDbObjectId owner) {
  // On this failure the object still belongs to the caller. Past it the drawings own it, and the
  // caller has only to close it.
  if (!object->objectId().isNull()) return Kstx::eAlreadyInDb;
  object->setOwnerId(owner);
  DrawingState& drawing = database->state();
  const KxDbHandle handle = drawing.nextHandle++;
  const KxDbObjectId id = Host::current().drawings.add(database, handle, std::unique_ptr<KxDbObject>(object));
  drawing.objects[handle] = id;
  ObjectSlot& slot = *findSlot(id);
  // Noted before the presence becomes Live, so that undo can take the object back out of the
  // drawing.
  keepForUndo(slot, id);
  slot.presence = Presence::Live;
  slot.writing = slot.appended = slot.modified = true;
  ledger().take(kOpenObject);
  // Fields and vertices come along only now, as they need the id and the database that the object
  // has just got.
  bringTextField(*object);
  if (object->isKindOf(KxDbVertexPolyline::desc())) static_cast<KxDbVertexPolyline*>(object)->bringVertices();
  return Kstx::eOk;
}

void discardObject(KxDbObjectId id) {
  const ObjectSlot& slot = *findSlot(id);
  if (slot.isOpen()) {
    Host::current().machine.faults.add(
        text::format(L"%s %x was still open when its drawing went", slot.object->isA()->name(), slot.handle));
    // Gives back one for each reader and one for the writer: two readers and no writer make two.
    for (int i = slot.readers + slot.writing; i > 0; --i) ledger().give(kOpenObject);
  }
  // The reactors are found through the slot, so they have to go before it does.
  dropReactors(*slot.object);
  if (slot.highlighted) ledger().give(L"highlighted entity");
  Host::current().drawings.remove(id);
}
