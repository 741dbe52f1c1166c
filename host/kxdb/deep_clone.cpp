/*
 * Copies objects together with what they own and need, within one drawing or into another. First
 * copyInto, copyAll and changeNamesakes put new objects of the same classes into their owners,
 * while keep pairs them with their sources in mapping_ and stores the sources' members in copies_.
 * Then finish brings whatever those members lead to, translates the ids through mapping_ and
 * writes the members into the copies. Objects listed in originals_ change instead of being copied,
 * and changed_ holds their former state for restoreFollowers and eraseCopies.
 */
#include "host/kxdb/deep_clone.h"

#include <algorithm>
#include <set>

#include "host/host.h"
#include "host/kxdb/drawing_state.h"
#include "host/kxdb/kept_parts.h"
#include "host/kxdb/layouts.h"
#include "host/kxdb/named_objects.h"
#include "host/kxdb/named_places.h"
#include "host/kxdb/references/chosen_files.h"
#include "host/kxdb/references/reference_edit.h"
#include "kxdb/database.h"
#include "kxdb/dependent_records.h"
#include "kxdb/dictionary.h"
#include "kxdb/dimension_association.h"
#include "kxdb/field.h"
#include "kxdb/hatch.h"
#include "kxdb/leader.h"
#include "kxdb/table.h"
#include "kxdb/viewport.h"

// The run-time class makes the object, so a source held by its base type still gives one of its
// own class. Both copyInto and bring test the result for null.
KxDbObjectPointer<KxDbObject> newObjectLike(const KxDbObject& object) {
  return KxDbObjectPointer<KxDbObject>(static_cast<KxDbObject*>(object.isA()->create()));
}

// Each owner is opened once and stays open in owners_. The reference stays good while counterpart
// adds further owners, because a map doesn't move its entries. A failed open is kept too, so
// callers test the pointer.
const KxDbObjectPointer<KxDbObject>& DeepClone::openOwner(KxDbObjectId id) {
  const auto [entry, isNew] = owners_.try_emplace(id);
  if (isNew) entry->second = KxDbObjectPointer<KxDbObject>(id, KxDb::kForWrite);
  return entry->second;
}

namespace {

// The casts rest on the checks that addNamed makes first. A table record must have its name before
// the table takes it, whereas a dictionary gets the name along with the object.
Kstx::ErrorStatus add(KxDbObject& owner, const KxString& name, KxDbObject* clone) {
  if (owner.isKindOf(KxDbDictionary::desc())) return static_cast<KxDbDictionary&>(owner).setAt(name, clone);
  auto* record = static_cast<KxDbSymbolTableRecord*>(clone);
  record->setName(name);
  return static_cast<KxDbSymbolTable&>(owner).add(record);
}

}  // namespace

// Adds the clone under its source's name, or answers the object that it has already in that owner. Where
// something else has the name, the clone gets a free one.
Kstx::ErrorStatus DeepClone::addNamed(KxDbObject& owner, const KxDbObject& source, KxDbObject* clone,
                                      KxDbObjectId& holder) {
  const bool isTable = owner.isKindOf(KxDbSymbolTable::desc());
  if (isTable && !source.isKindOf(KxDbSymbolTableRecord::desc())) return Kstx::eNotThatKindOfClass;
  const KxString name = nameInDrawing(source.objectId());
  if ((!isTable && !owner.isKindOf(KxDbDictionary::desc())) || name.isEmpty()) return Kstx::eInvalidInput;
  // Within one drawing a taken name is simply a duplicate. Between two, placeAmong may answer
  // another name or the object that counts instead.
  const NamedPlace place =
      sameDrawing_ ? NamedPlace{name, namedIn(owner, name)}
                   : placeAmong(owner, source, name, mapping_, sameNames_ == SameNames::KeptWhereAlike);
  holder = place.holder;
  if (!holder.isNull()) return Kstx::eDuplicateKey;
  const Kstx::ErrorStatus status = add(owner, place.name, clone);
  // Remembered because finish writes the source's members over the clone later and has to give it
  // this name again.
  if (status == Kstx::eOk && place.name != name) newNames_[clone->objectId()] = place.name;
  return status;
}

// What holds other objects keeps them.
bool DeepClone::canReplace(KxDbObjectId holder, const KxDbObject& source) const {
  const KxRxClass* holderClass = holder.objectClass();
  // Wanted either for the whole run or for single sources, which changeNamesakes puts into
  // replacing_.
  const bool isWanted = sameNames_ == SameNames::Replaced || replacing_.contains(source.objectId());
  return isWanted && holderClass == source.isA() && holderClass != KxDbBlockTableRecord::desc() &&
         holderClass != KxDbDictionary::desc();
}

KxDbObjectPointer<KxDbObject> DeepClone::originalOf(const KxDbObject& source, KxDbObjectId owner) {
  const auto found = originals_.find(source.objectId());
  if (found == originals_.end() || found->second.database() != destination_) return {};
  KxDbObjectPointer<KxDbObject> object(found->second, KxDb::kForWrite, true);
  if (!object || object->isA() != source.isA()) return {};
  // The state is saved before the next two lines alter it: eraseCopies needs to know whether the
  // object was erased, and restoreFollowers what it owned and who followed it.
  changed_[object->objectId()] = {object->isErased(), ObjectRecord(*object), object->persistentReactors()};
  object->erase(false);
  object->setOwnerId(owner);
  return object;
}

Kstx::ErrorStatus DeepClone::copyInto(KxDbObjectId ownerId, KxDbObjectId id, bool primary) {
  // An id that is given twice, or has already come along with another object, gets one copy and
  // counts as done.
  if (mapping_.pairs().contains(id)) return Kstx::eOk;
  betweenTwo();
  const auto* source = liveObject<KxDbObject>(id);
  const KxDbObjectPointer<KxDbObject>& owner = openOwner(ownerId);
  if (!owner) return owner.status();
  KxDbObjectPointer<KxDbObject> clone =
      source->isKindOf(KxDbEntity::desc()) ? originalOf(*source, ownerId) : KxDbObjectPointer<KxDbObject>();
  if (clone) {
    keep(*source, std::move(clone), primary);
    return Kstx::eOk;
  }
  clone = newObjectLike(*source);
  if (!clone) return Kstx::eNotThatKindOfClass;
  KxDbObjectId holder;
  Kstx::ErrorStatus status = Kstx::eOk;
  // A block takes entities and nothing else; tables and dictionaries take their contents by name.
  if (owner->isKindOf(KxDbBlockTableRecord::desc()))
    status = clone->isKindOf(KxDbEntity::desc())
                 ? static_cast<KxDbBlockTableRecord&>(*owner).appendKxDbEntity(
                       static_cast<KxDbEntity*>(clone.get()))
                 : Kstx::eNotThatKindOfClass;
  else
    status = addNamed(*owner, *source, clone.get(), holder);
  if (status == Kstx::eOk) keep(*source, std::move(clone), primary);
  // Without a holder the clone was either added or refused, and the status says which. With one,
  // the name was taken: that isn't a failure, so from here on the answer is eOk and copyAll goes
  // on.
  if (holder.isNull()) return status;
  // A null id opens nothing, so a holder that may not be replaced takes the else branch below.
  // There the source is paired with it as not cloned: references lead to it, but its contents
  // stay.
  KxDbObjectPointer<KxDbObject> replaced(canReplace(holder, *source) ? holder : KxDbObjectId(),
                                         KxDb::kForWrite);
  if (replaced && replaced->setOwnerId(ownerId) == Kstx::eOk)  // which undo hears of, before all else changes
    keep(*source, std::move(replaced), primary);
  else
    mapping_.assign({.key = id, .value = holder, .isCloned = false, .isPrimary = primary});
  return Kstx::eOk;
}

// Members are written only once every object has its place. If the second of three ids fails, the
// copy of the first is erased, the third isn't tried and finish doesn't run.
Kstx::ErrorStatus DeepClone::copyAll(const std::vector<KxDbObjectId>& ids, KxDbObjectId owner) {
  for (const KxDbObjectId& id : ids) {
    const Kstx::ErrorStatus status = copyInto(owner, id, true);
    if (status == Kstx::eOk) continue;
    eraseCopies();
    return status;
  }
  finish();
  return Kstx::eOk;
}

// The clone must have its id by now, so it has to be in its owner already. The pair is made first
// because the next line moves the pointer away. Being added at the end of copies_, the copy still
// gets its turn in the first loop of finish.
void DeepClone::keep(const KxDbObject& source, KxDbObjectPointer<KxDbObject> clone, bool primary) {
  mapping_.assign(
      {.key = source.objectId(), .value = clone->objectId(), .isCloned = true, .isPrimary = primary});
  copies_.push_back({std::move(clone), source.objectId(), CopiedMembers(source)});
}

// The table, or the dictionary of the same path, that the other drawing has or gets; null for other owners.
KxDbObjectId DeepClone::counterpart(KxDbObjectId owner) {
  // The path is followed upwards by recursion until it meets the named objects dictionary, which
  // both drawings have. For a dictionary B inside A, the counterpart of A is found or made first,
  // then B is looked up in it and made if absent. A dictionary whose owner isn't a dictionary has
  // no such path and gets null, so bring leaves its entries behind.
  if (owner == owner.database()->namedObjectsDictionaryId()) return destination_->namedObjectsDictionaryId();
  const auto* dictionary = liveObject<KxDbDictionary>(owner);
  if (!dictionary) return destination_->symbolTableId(owner.objectClass());
  const auto* above = liveObject<KxDbDictionary>(dictionary->ownerId());
  KxString name;
  if (!above || above->nameAt(owner, name) != Kstx::eOk) return {};
  const KxDbObjectPointer<KxDbObject>& parent = openOwner(counterpart(above->objectId()));
  KxDbObjectId present;
  if (!parent || static_cast<KxDbDictionary&>(*parent).getAt(name, present) == Kstx::eOk) return present;
  KxDbObjectPointer<KxDbObject> made(new KxDbDictionary);
  static_cast<KxDbDictionary&>(*parent).setAt(name, made.get());
  present = made->objectId();
  // Kept open here so that openOwner finds it and doesn't open it a second time.
  owners_[present] = std::move(made);
  return present;
}

// Into another drawing: what is used, and layers and styles that are only mentioned. Those of an attached
// drawing belong to it.
bool DeepClone::comesAlong(const StoredId& reference, const KxDbObject& source) const {
  // Within one drawing, references to shared objects can stay as they are.
  if (sameDrawing_) return false;
  if (reference.kind == KxDbReference::HardPointer) return true;
  const auto* record = dynamic_cast<const KxDbSymbolTableRecord*>(&source);
  if (!record || record->isKindOf(KxDbBlockTableRecord::desc())) return false;
  const auto* table =
      liveObject<KxDbSymbolTable>(destination_->symbolTableId(record->ownerId().objectClass()));
  // A dependent record comes only when contents are replaced or its name is there already;
  // addNamed then settles which of the two counts.
  return sameNames_ == SameNames::Replaced || !kxdbIsDependent(*record) ||
         (table && table->has(record->getName()));
}

void DeepClone::bring(const StoredId& reference, KxDbObjectId owner) {
  const auto* source = liveObject<KxDbObject>(reference.id);
  // This also ends circles: two objects that refer to each other are each brought once.
  if (!source || mapping_.pairs().contains(reference.id)) return;
  // What is owned goes under the copy of its owner. Anything else goes into the table or
  // dictionary that matches its own place. Failures aren't reported; the reference then finds no
  // pair and translated makes it null.
  if (reference.isOwned()) {
    KxDbObjectPointer<KxDbObject> clone = originalOf(*source, owner);
    if (clone) return keep(*source, std::move(clone), false);
    clone = newObjectLike(*source);
    if (clone && makeResident(destination_, clone.get(), owner) == Kstx::eOk)
      keep(*source, std::move(clone), false);
  } else if (comesAlong(reference, *source)) {
    const KxDbObjectId place = source->ownerId().isErased() ? KxDbObjectId() : counterpart(source->ownerId());
    if (!place.isNull()) copyInto(place, reference.id, false);
  }
}

// A paired id becomes its copy or the object that stands for it. In the same drawing an unpaired
// layer, for example, stays the layer of both objects, but an unpaired owned part becomes null,
// since it can't have two owners.
KxDbObjectId DeepClone::translated(const StoredId& reference) const {
  if (mapping_.pairs().contains(reference.id)) return mapping_.compute(reference.id).value;
  return sameDrawing_ && !reference.isOwned() ? reference.id : KxDbObjectId();
}

void DeepClone::changeNamesakes(const std::vector<KxDbObjectId>& ids) {
  // Filled before anything is brought, because canReplace looks here. As hard pointers the ids
  // pass comesAlong when the drawings differ, and the empty owner isn't used, as such a reference
  // owns nothing.
  replacing_.insert(ids.begin(), ids.end());
  for (const KxDbObjectId& id : ids) bring({KxDbReference::HardPointer, id}, {});
}

void DeepClone::bringUsed(const ObjectRecord& members, KxDbObjectId owner) {
  for (const StoredValue& value : members.values)
    if (const auto* reference = std::get_if<StoredId>(&value)) bring(*reference, owner);
}

void DeepClone::translate(ObjectRecord& members) const {
  members.translate([&](const StoredId& reference) { return translated(reference); });
}

void DeepClone::finish() {
  // The loop goes by index because bringUsed adds to copies_ while it runs: a copied block
  // reference brings its block, whose later turn brings the entities in it. Growing a deque at its
  // end leaves references to its elements valid, so the members being read stay in place.
  for (std::size_t i = 0; i < copies_.size(); ++i)
    bringUsed(copies_[i].members, copies_[i].object->objectId());
  // After the loop above, when it is known what has been cloned, and before translate, which needs
  // the pairs made here.
  if (!sameDrawing_)
    for (const Copy& copy : copies_) followKeptParts(copy);
  for (Copy& copy : copies_) {
    betweenTwo();
    // Read before the members are written and set again after them, so that the copy stays with
    // the owner it was put into.
    const KxDbObjectId owner = copy.object->ownerId();
    // Changes the stored members themselves. From here on they hold the ids of copies, on which
    // followPartsOfCopiedBlocks relies.
    translate(copy.members);
    copy.members.writeTo(*copy.object);
    copy.object->setOwnerId(owner);
    freeFromOutlinesLeftBehind(copy);
    freeFromTextLeftBehind(copy);
    rememberParts(copy);
    if (auto* field = KxDbField::cast(copy.object.get()); field && !sameDrawing_)
      field->meanSameObjects(*liveObject<KxDbField>(copy.source));
    if (!sameDrawing_) useSameFile(*copy.object, *liveObject<KxDbObject>(copy.source));
    if (const auto renamed = newNames_.find(copy.object->objectId()); renamed != newNames_.end())
      rename(*copy.object, renamed->second);
    const auto* block = liveObject<KxDbBlockTableRecord>(owner);
    if (auto* viewport = KxDbViewport::cast(copy.object.get()); viewport && block)
      numberViewport(*viewport, *block);
  }
  // Has to come before restoreFollowers, or it would take away again the followers that are put
  // back there.
  if (sameDrawing_) dropOtherReactors();
  restoreFollowers();
  if (sameDrawing_) followPartsOfCopiedBlocks();
  for (const Copy& copy : copies_)
    if (copy.object->isA() == KxDbTable::desc()) static_cast<const KxDbTable&>(*copy.object).enterIntoLinks();
}

// The one from which it was copied, when that still belongs to the block of that name.
KxDbObjectId DeepClone::originalPart(const Copy& follower, KxDbObjectId id) const {
  const auto* association = liveObject<KxDbDimAssoc>(follower.source);
  const auto* part = liveObject<KxDbEntity>(id);
  if (!association || !part) return {};
  // With contents replaced, an association copied from drawing A to B remembers for each such part
  // the one in A. When it is copied back, that part is found again, provided it has the same class
  // and its block the same name, in whatever case.
  for (const KxDbRememberedPart& known : association->copiedParts()) {
    const auto* original =
        known.part == id ? liveObject<KxDbEntity>(Host::current().drawings.meant(known.remembered)) : nullptr;
    if (original && original->database() == destination_ && original->isA() == part->isA() &&
        nameInDrawing(original->ownerId()).compareNoCase(nameInDrawing(part->ownerId()).view()) == 0)
      return original->objectId();
  }
  return {};
}

// Whoever brings the copy back may find the block changed.
void DeepClone::rememberParts(const Copy& copy) {
  auto* association = KxDbDimAssoc::cast(copy.object.get());
  if (!association || sameNames_ != SameNames::Replaced) return;
  KxArray<KxDbRememberedPart> parts;
  // Read from the source afresh, because the members in the copy are translated by now.
  for (const StoredValue& value : ObjectRecord(*liveObject<KxDbObject>(copy.source)).values) {
    const auto* reference = std::get_if<StoredId>(&value);
    const auto* part = reference ? liveObject<KxDbEntity>(reference->id) : nullptr;
    const KxDbIdPair pair = part ? mapping_.compute(reference->id) : KxDbIdPair();
    // Only parts that came along because they were needed, not those that were asked for.
    if (pair.isCloned && !pair.isPrimary)
      parts.append({pair.value, Host::current().drawings.remembered(pair.key)});
  }
  association->setCopiedParts(parts);
}

// A dimension may follow a point inside a block that the other drawing has already.
void DeepClone::followKeptParts(const Copy& copy) {
  for (const StoredValue& value : copy.members.values) {
    const auto* reference = std::get_if<StoredId>(&value);
    if (!reference || reference->kind != KxDbReference::SoftPointer) continue;
    const auto known = mapping_.pairs().find(reference->id);
    const bool isKnown = known != mapping_.pairs().end();
    // A pair that exists already decides; otherwise the remembered part is tried first, then the
    // matching one in the other drawing.
    KxDbObjectId kept = isKnown ? known->second.value : originalPart(copy, reference->id);
    if (!isKnown && kept.isNull()) kept = samePartIn(*destination_, reference->id);
    if ((isKnown && known->second.isCloned) || !liveObject<KxDbEntity>(kept)) continue;
    mapping_.assign({.key = reference->id, .value = kept});
    const LockedLayersOpen locked;
    const KxDbObjectPointer<KxDbObject> part(kept, KxDb::kForWrite);
    // Of those that follow the source's part, the kept part gets only the copies. If D was copied
    // to D2 and E wasn't, it gets D2 alone.
    for (const KxDbObjectId& follower : liveObject<KxDbObject>(reference->id)->persistentReactors())
      if (const KxDbIdPair pair = mapping_.compute(follower); part && pair.isCloned)
        part->addPersistentReactor(pair.value);
  }
}

// Includes the objects that changed instead, since they are in copies_ too.
IdSet DeepClone::copiedIds() const {
  IdSet copied;
  for (const Copy& copy : copies_) copied.insert(copy.object->objectId());
  return copied;
}

// What follows the original doesn't follow its copy.
void DeepClone::dropOtherReactors() {
  const IdSet copied = copiedIds();
  for (Copy& copy : copies_)
    for (const KxDbObjectId& id : copy.object->persistentReactors())
      if (!copied.contains(id)) copy.object->removePersistentReactor(id);
}

// Whatever an object owned before, and doesn't now, is gone.
void DeepClone::restoreFollowers() {
  // Parts that have themselves changed into copies are spared. This loop runs first, so that a
  // follower erased here isn't put back below.
  for (const auto& [id, before] : changed_)
    for (const StoredValue& value : before.members.values) {
      const auto* part = std::get_if<StoredId>(&value);
      if (!part || !part->isOwned() || changed_.contains(part->id)) continue;
      if (const KxDbObjectPointer<KxDbObject> gone(part->id, KxDb::kForWrite); gone) gone->erase();
    }
  for (Copy& copy : copies_) {
    const auto before = changed_.find(copy.object->objectId());
    if (before == changed_.end()) continue;
    for (const KxDbObjectId& follower : before->second.followers)
      if (!changed_.contains(follower) && !follower.isErased()) copy.object->addPersistentReactor(follower);
  }
}

// A copied dimension on a copied block measures the same parts of it as the original, and hears of them too.
void DeepClone::followPartsOfCopiedBlocks() {
  // Say D follows a line in the block of reference R, and both are copied to D2 and R2. The
  // members of D2 hold R2 and still the original line. The line has D as a reactor and R2 leads to
  // its block, so the line gets D2 as a reactor as well.
  const IdSet copied = copiedIds();
  for (const Copy& copy : copies_) {
    KxArray<KxDbObjectId> references, parts;
    for (const StoredValue& value : copy.members.values) {
      const auto* pointer = std::get_if<StoredId>(&value);
      const auto* entity = pointer && pointer->kind == KxDbReference::SoftPointer
                               ? liveObject<KxDbEntity>(pointer->id)
                               : nullptr;
      if (!entity) continue;
      if (copied.contains(pointer->id))
        references.append(pointer->id);
      else if (entity->hasPersistentReactor(copy.source))
        parts.append(pointer->id);
    }
    const LockedLayersOpen inside;
    for (const KxDbObjectId& id : parts) {
      const KxDbObjectPointer<KxDbEntity> part(id, KxDb::kForWrite);
      const auto isSeenIn = [&](KxDbObjectId reference) { return leadsTo(reference, part->ownerId()); };
      if (part && std::any_of(references.begin(), references.end(), isSeenIn))
        part->addPersistentReactor(copy.object->objectId());
    }
  }
}

// A hatch would fill no more than those that came along, and a viewport show only what lies inside the other
// one's.
void DeepClone::freeFromOutlinesLeftBehind(const Copy& copy) {
  auto* viewport = KxDbViewport::cast(copy.object.get());
  const auto* original = viewport ? liveObject<KxDbViewport>(copy.source) : nullptr;
  // The same id as in the original means that the clip entity wasn't copied along.
  if (original && !changed_.contains(viewport->objectId()) &&
      viewport->nonRectClipEntityId() == original->nonRectClipEntityId())
    viewport->setNonRectClipEntityId({});
  auto* hatch = KxDbHatch::cast(copy.object.get());
  const auto* source = hatch ? liveObject<KxDbHatch>(copy.source) : nullptr;
  if (!source) return;
  const KxArray<KxDbObjectId> outlines = source->followedOutlines();
  // One missing outline is enough: if two of three were copied, the hatch leaves them all.
  if (outlines.isEmpty() || std::any_of(outlines.begin(), outlines.end(),
                                        [this](KxDbObjectId id) { return !mapping_.compute(id).isCloned; }))
    hatch->leaveOutlines();
}

// The text of a leader that was copied alone belongs to the other one. What changes instead keeps its own.
void DeepClone::freeFromTextLeftBehind(const Copy& copy) {
  auto* leader = KxDbLeader::cast(copy.object.get());
  const auto* source = leader ? liveObject<KxDbLeader>(copy.source) : nullptr;
  // If the text was copied too, the leader already holds the id of that copy, which differs from
  // the source's, and nothing needs doing.
  if (!source || leader->annotationObjId() != source->annotationObjId()) return;
  const auto* text = liveObject<KxDbEntity>(leader->annotationObjId());
  if (text && text->ownerId() == leader->ownerId() && !changed_.contains(leader->objectId()))
    leader->setAnnotationObjId({});
}

void DeepClone::eraseCopies() {
  for (Copy& copy : copies_) {
    // An object that changed instead is erased only if it was erased before; one that was in use
    // stays in the drawing.
    const auto original = changed_.find(copy.object->objectId());
    if (original == changed_.end() || original->second.wasErased) copy.object->erase();
  }
}
