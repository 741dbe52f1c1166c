#include <algorithm>
#include <map>
#include <optional>
#include <set>

#include "host/host.h"
#include "host/kxcore/typed_text.h"
#include "host/kxcore/variables.h"
#include "host/kxdb/deep_clone.h"
#include "host/kxdb/dimensions/following.h"
#include "host/kxdb/drawing_state.h"
#include "host/kxdb/drawings.h"
#include "host/kxdb/fields/field_results.h"
#include "host/kxdb/file/drawing_file.h"
#include "host/kxdb/references/edited_names.h"
#include "host/kxdb/references/external_files.h"
#include "host/kxdb/references/inserted_file.h"
#include "host/kxdb/references/measured_files.h"
#include "host/kxdb/references/outside_relations.h"
#include "host/kxdb/references/reference_edit.h"
#include "host/kxdb/used_objects.h"
#include "kxcore/drawing_operations.h"
#include "kxdb/block_reference.h"
#include "kxdb/clone.h"
#include "kxdb/data_link.h"
#include "kxdb/database.h"
#include "kxdb/dimension_association.h"
#include "kxdb/layer.h"
#include "kxdb/registered_application.h"
#include "platform/machine/file_turn.h"
#include "platform/machine/files.h"
#include "platform/machine/machine.h"
#include "strings/characters.h"

namespace {

constexpr const wchar_t* kSaving = L"REFCLOSE";

// An edit that was written to another drawing's file.
struct Saving {
  KxDbObjectId edit;
  const KxDbDatabase* other;
  std::wstring file;
};

// Undo brings an edit back that was saved, but not the earlier contents of another drawing's file: only
// discarding the edit does. For each edit: what its objects have become there.
struct SavedObjects {
  std::map<KxDbObjectId, std::map<KxDbObjectId, KxDbObjectId>> ofEdits;
  std::vector<Saving> savings;
  std::map<const KxDbDatabase*, std::size_t> knownFiles;  // what they held when an edit began or was saved
  std::map<std::wstring, std::size_t> written;            // what edits have left in files
  std::map<KxDbObjectId, EditedNames> names;              // of each edit
};

std::wstring fileKey(std::wstring_view file) { return text::upper(file); }

std::size_t& knownFileOf(const KxDbDatabase& other) {
  return Host::current().part<SavedObjects>().knownFiles[&other];
}

std::map<KxDbObjectId, KxDbObjectId>& savedOf(const KxDbReferenceEdit& edit) {
  return Host::current().part<SavedObjects>().ofEdits[edit.objectId()];
}

EditedNames& namesOf(const KxDbReferenceEdit& edit) {
  return Host::current().part<SavedObjects>().names[edit.objectId()];
}

KxGeMatrix3d transformOf(const KxArray<KxDbObjectId>& path) {
  KxGeMatrix3d whole;
  for (const KxDbObjectId& id : path)
    if (const auto* reference = liveObject<KxDbBlockReference>(id))
      whole = reference->blockTransform() * whole;
  return whole;
}

// The last one first: dimensions mostly come after what they measure, and don't outlive it then.
void eraseAll(const std::vector<KxDbObjectId>& ids) {
  for (auto id = ids.rbegin(); id != ids.rend(); ++id)
    if (const KxDbObjectPointer<KxDbObject> object(*id, KxDb::kForWrite); object) object->erase();
}

// Transforms copies of objects. One that can't be transformed goes, and is null.
std::vector<KxDbObjectId> placeCopies(const std::vector<KxDbObjectId>& ids, const KxDbIdMapping& mapping,
                                      const KxGeMatrix3d& transform) {
  std::vector<KxDbObjectId> copies;
  for (const KxDbObjectId& id : ids) {
    const KxDbObjectPointer<KxDbEntity> copy(mapping.compute(id).value, KxDb::kForWrite);
    const bool fits =
        copy && (transform == KxGeMatrix3d::kIdentity || copy->transformBy(transform) == Kstx::eOk);
    copies.push_back(fits ? copy->objectId() : KxDbObjectId());
    if (copy && !fits) copy->erase();
  }
  return copies;
}

void announceCopies(KxDbIdMapping& mapping) { Host::current().drawings.afterCopying(mapping); }

std::vector<KxDbObjectId> entitiesOf(KxDbObjectId block) {
  const auto* record = liveObject<KxDbBlockTableRecord>(block);
  const KxArray<KxDbObjectId> ids = record ? record->entityIds() : KxArray<KxDbObjectId>();
  return {ids.begin(), ids.end()};
}

// Brings the working set back into the block that it is for. The objects there change, and stay what they are
// for all that follows them.
class Return {
 public:
  explicit Return(const KxDbReferenceEdit& edit) : edit_(edit) {}

  Kstx::ErrorStatus run(const std::vector<KxDbObjectId>& objects) {
    const std::vector<KxDbObjectId> before = entitiesOf(edit_.block()), edited = editedElsewhere(edit_);
    const OutsideRelations outside(edited);
    // After an end that was undone, the file may have what was changed back since.
    const std::vector<KxDbObjectId> changed = namesOf(edit_).cameAlong(!isSavedInFile(edit_.objectId()));
    {
      DeepClone work(edit_.database(), edit_.block().database(), mapping, SameNames::KeptWhereAlike);
      leadBack(edit_.blocks());
      work.changeInstead(originals());
      for (const KxDbObjectId& id : objects) {
        const Kstx::ErrorStatus status = work.copyInto(edit_.block(), id, true);
        if (status == Kstx::eOk) continue;
        work.eraseCopies();
        return status;
      }
      work.changeNamesakes(changed);
      work.finish();
    }
    // Whoever changes a layer has seen it.
    for (const KxDbObjectId& id : changed)
      if (const KxDbObjectPointer<KxDbLayerTableRecord> layer(mapping.compute(id).value, KxDb::kForWrite);
          layer)
        layer->setIsReconciled(true);
    returned_ = placeCopies(objects, mapping, edit_.toWorld().inverse());
    showHidden();
    const std::set<KxDbObjectId> present(returned_.begin(), returned_.end());
    std::vector<KxDbObjectId> gone = edited;
    std::erase_if(gone, [&](KxDbObjectId id) { return present.contains(id); });
    eraseAll(gone);
    putInOrder(before, objects);
    freed = outside.restore();
    noteInsertedFile(edit_.block(), {});
    moveFollowers();
    return Kstx::eOk;
  }

  // What has become of the objects, in their order.
  const std::vector<KxDbObjectId>& returned() const { return returned_; }
  KxDbIdMapping mapping;
  int freed = 0;  // dimensions that no longer follow what wasn't edited with them

 private:
  // Which objects of the block the edited ones are: those of which they were made, and those that an earlier
  // end has left there.
  std::map<KxDbObjectId, KxDbObjectId> originals() const {
    std::map<KxDbObjectId, KxDbObjectId> known = savedOf(edit_);
    for (const KxArray<EditedCopy>& pairs : {edit_.copies(), edit_.parts()})
      for (const EditedCopy& pair : pairs) known.emplace(pair.copy, pair.original);
    return known;
  }

  // References to blocks that came along for the time of the edit show those of their own drawing again.
  void leadBack(const KxArray<EditedCopy>& blocks) {
    const auto lead = [this](KxDbObjectId copy, KxDbObjectId original) {
      mapping.assign({.key = copy, .value = original});
    };
    for (const EditedCopy& pair : blocks) {
      if (!liveObject<KxDbBlockTableRecord>(pair.original)) continue;
      lead(pair.copy, pair.original);
      const std::vector<KxDbObjectId> copies = entitiesOf(pair.copy), originals = entitiesOf(pair.original);
      if (copies.size() != originals.size()) continue;
      for (std::size_t i = 0; i < copies.size(); ++i) lead(copies[i], originals[i]);
    }
  }

  // Nothing could show what was hidden during the edit when it lies in the block.
  void showHidden() const {
    for (const KxDbObjectId& id : returned_)
      if (const KxDbObjectPointer<KxDbEntity> copy(id, KxDb::kForWrite); copy)
        copy->setVisibility(KxDb::kVisible);
  }

  // As they lie above each other in the edit. What was taken in lay below the block's own ones there just by
  // its age, and comes above them.
  std::vector<KxDbObjectId> inEditOrder(const std::vector<KxDbObjectId>& objects,
                                        const std::set<KxDbObjectId>& old) const {
    const KxArray<KxDbSoftPointerId> takenIn = edit_.takenIn();
    std::set<KxDbObjectId> taken;
    std::vector<KxDbObjectId> order;
    for (std::size_t i = 0; i < objects.size(); ++i) {
      if (returned_[i].isNull()) continue;
      order.push_back(returned_[i]);
      if (std::binary_search(takenIn.begin(), takenIn.end(), objects[i])) taken.insert(returned_[i]);
    }
    const auto topmostOld =
        std::find_if(order.rbegin(), order.rend(), [&](KxDbObjectId id) { return old.contains(id); });
    std::stable_partition(order.begin(), topmostOld.base(),
                          [&](KxDbObjectId id) { return !taken.contains(id); });
    return order;
  }

  // What wasn't edited keeps as many of the edited ones below it as before.
  void putInOrder(const std::vector<KxDbObjectId>& before, const std::vector<KxDbObjectId>& objects) const {
    const std::set<KxDbObjectId> old(before.begin(), before.end()),
        present(returned_.begin(), returned_.end());
    std::vector<KxDbObjectId> order;
    auto next = before.begin();
    const auto takeOthers = [&] {
      for (; next != before.end() && !present.contains(*next); ++next)
        if (!next->isErased()) order.push_back(*next);
    };
    takeOthers();
    for (const KxDbObjectId& id : inEditOrder(objects, old)) {
      order.push_back(id);
      if (!old.contains(id)) continue;
      ++next;
      takeOthers();
    }
    const KxDbObjectPointer<KxDbBlockTableRecord> block(edit_.block(), KxDb::kForWrite);
    if (block) ObjectAccess::setOrder(*block, order);
  }

  // A drawing that isn't at hand has nobody else who does it.
  void moveFollowers() const {
    const std::set<KxDbObjectId> own(returned_.begin(), returned_.end());
    std::set<KxDbObjectId> followers;
    for (const KxDbObjectId& id : returned_) {
      const auto* object = liveObject<KxDbEntity>(id);
      for (const KxDbObjectId& follower : object ? object->persistentReactors() : KxArray<KxDbObjectId>())
        if (const auto* association = liveObject<KxDbDimAssoc>(follower);
            association && !own.contains(association->dimObjId()))
          followers.insert(follower);
    }
    for (const KxDbObjectId& follower : followers) moveToGeometry(follower);
  }

  const KxDbReferenceEdit& edit_;
  std::vector<KxDbObjectId> returned_;
};

// What saving changes in the other drawing can be taken back as a whole.
class SavingStep {
 public:
  explicit SavingStep(KxDbDatabase& other) : journal_(other.state().journal) { journal_.beginStep(kSaving); }
  ~SavingStep() { journal_.endStep(); }
  SavingStep(const SavingStep&) = delete;
  SavingStep& operator=(const SavingStep&) = delete;

 private:
  Journal& journal_;
};

bool isFileKnown(const KxDbDatabase& other) {
  return !isFileChanged(other) && other.state().fileHash == knownFileOf(other);
}

void noteWritten(KxDbDatabase& other) {
  knownFileOf(other) = other.state().fileHash;
  Host::current().part<SavedObjects>().written[fileKey(other.getFilename().view())] = other.state().fileHash;
  if (KxDbDatabase* shownIn = other.state().shownIn)
    for (const auto& [name, file] : shownIn->state().externalFiles)
      if (file->drawing() == &other) file->noteWritten();
}

// The file is written whole, or nothing has happened.
Kstx::ErrorStatus returnIntoFile(Return& way, const std::vector<KxDbObjectId>& objects, KxDbDatabase& other) {
  const FileTurn turn(Host::current().machine.files.real(other.getFilename().view()));
  // It may also have been read again since, before undo brought the edit back.
  if (!turn.isOurs() || !isFileKnown(other)) return Kstx::eFileAccess;
  const SavingStep step(other);
  other.transactionManager()->startTransaction();
  bringFieldsUpToDate(other);  // only then they notice what changes
  Kstx::ErrorStatus status = way.run(objects);
  bringFieldsUpToDate(other);
  if (status == Kstx::eOk) status = other.saveAs(other.getFilename());
  if (status != Kstx::eOk) {
    other.transactionManager()->abortTransaction();
    return status;
  }
  other.transactionManager()->endTransaction();
  other.state().journal.holdStep();  // discarding takes back as many as were saved
  noteWritten(other);
  return status;
}

bool takeBackSavings(Journal& journal, std::size_t savings) {
  while (savings > 0 && journal.canUndo()) {
    if (journal.steps()[journal.done() - 1].label == kSaving) --savings;
    journal.undo();
  }
  return savings == 0;
}

// The other drawing's file gets back what it held before the edit was saved, and before the later ones that
// undo has taken back too. Nothing happens when somebody else has changed it since.
void takeBackFromFile(const KxDbReferenceEdit& edit) {
  std::vector<Saving>& all = Host::current().part<SavedObjects>().savings;
  const auto first = std::find_if(all.begin(), all.end(),
                                  [&](const Saving& saving) { return saving.edit == edit.objectId(); });
  KxDbDatabase* other = first == all.end() ? nullptr : edit.block().database();
  if (!other) return;
  const FileTurn turn(Host::current().machine.files.real(other->getFilename().view()));
  if (!turn.isOurs() || !isFileKnown(*other)) return;
  const auto own =
      std::stable_partition(first, all.end(), [&](const Saving& saving) { return saving.other != other; });
  Journal& journal = other->state().journal;
  const std::size_t done = journal.done();
  if (takeBackSavings(journal, static_cast<std::size_t>(all.end() - own)) &&
      other->saveAs(other->getFilename()) == Kstx::eOk) {
    all.erase(own, all.end());
    savedOf(edit).clear();
    return noteWritten(*other);
  }
  while (journal.done() < done && journal.canRedo()) journal.redo();
}

// New dimensions may want it too.
bool isLayerForDimensions(KxDbObjectId id) {
  const auto* layer = liveObject<KxDbLayerTableRecord>(id);
  const auto wanted = Host::current().variables.get(L"DIMLAYER", id.database());
  return layer && layer->getName().compareNoCase(std::get<std::wstring>(*wanted)) == 0;
}

// What came only for the time of the edit, and what was attached or linked meanwhile for the edited drawing.
void dropUnused(const KxDbDatabase& drawing, const KxDbReferenceEdit& edit) {
  const KxArray<KxDbSoftPointerId> brought = edit.brought();
  IdSet leaving(brought.begin(), brought.end());
  for (auto own = drawing.state().objects.lower_bound(static_cast<KxDbHandle>(edit.firstOwn()));
       own != drawing.state().objects.end(); ++own) {
    const auto* block = liveObject<KxDbBlockTableRecord>(own->second);
    if ((block && block->isFromExternalReference()) || liveObject<KxDbDataLink>(own->second))
      leaving.insert(own->second);
  }
  std::erase_if(leaving, [](KxDbObjectId id) { return id.isErased() || isLayerForDimensions(id); });
  if (leaving.empty()) return;
  const IdSet used = objectsInReach(drawing, leaving);
  std::vector<KxDbObjectId> unused(leaving.begin(), leaving.end());
  std::erase_if(unused, [&](KxDbObjectId id) { return used.contains(id); });
  std::sort(unused.begin(), unused.end());
  eraseAll(unused);
}

std::vector<KxDbObjectId> discarded(const KxDbReferenceEdit& edit) {
  std::vector<KxDbObjectId> gone;
  for (const EditedCopy& pair : edit.copies()) gone.push_back(pair.copy);
  const KxArray<KxDbSoftPointerId> takenIn = edit.takenIn();
  for (const KxDbObjectId& id : edit.workingSet())
    if (!std::binary_search(takenIn.begin(), takenIn.end(), id)) gone.push_back(id);
  return gone;
}

// Blocks of the other drawing that the copies show.
KxArray<EditedCopy> blocksOf(const KxDbIdMapping& mapping) {
  KxArray<EditedCopy> blocks;
  for (const auto& [original, copy] : mapping.pairs()) {
    const auto* block = liveObject<KxDbBlockTableRecord>(original);
    if (copy.isCloned && block && !block->isFromExternalReference() &&
        !block->getName().view().starts_with(L'*'))
      blocks.append({original, copy.value});
  }
  return blocks;
}

// All that came along into tables and among the data links. Data of applications names theirs without an id.
KxArray<KxDbSoftPointerId> broughtBy(const KxDbIdMapping& mapping) {
  KxArray<KxDbSoftPointerId> brought;
  for (const auto& [original, copy] : mapping.pairs()) {
    const KxRxClass* kind = copy.value.objectClass();
    const bool isNamed = kind && (kind->isDerivedFrom(KxDbSymbolTableRecord::desc()) ||
                                  kind->isDerivedFrom(KxDbDataLink::desc()));
    if (copy.isCloned && isNamed && !kind->isDerivedFrom(KxDbRegAppTableRecord::desc()))
      brought.append(copy.value);
  }
  return brought;
}

// What copies own, and the originals do.
KxArray<EditedCopy> partsOf(const KxDbIdMapping& mapping) {
  const auto isPart = [&](KxDbObjectId id) {
    const KxDbIdPair* above = nullptr;
    for (;;) {
      const auto owner = mapping.pairs().find(liveObject<KxDbObject>(id)->ownerId());
      above = owner == mapping.pairs().end() ? nullptr : &owner->second;
      if (!above || above->isPrimary) return above != nullptr;
      id = above->key;
    }
  };
  KxArray<EditedCopy> parts;
  for (const auto& [original, copy] : mapping.pairs())
    if (copy.isCloned && !copy.isPrimary && isPart(original)) parts.append({original, copy.value});
  return parts;
}

}  // namespace

std::vector<KxDbObjectId> editedElsewhere(const KxDbReferenceEdit& edit) {
  std::vector<KxDbObjectId> ids;
  for (const EditedCopy& pair : edit.copies()) ids.push_back(pair.original);
  for (const auto& [object, saved] : savedOf(edit))
    if (!saved.isErased() && liveObject<KxDbObject>(saved)->ownerId() == edit.block()) ids.push_back(saved);
  std::sort(ids.begin(), ids.end());
  ids.erase(std::unique(ids.begin(), ids.end()), ids.end());
  std::erase_if(ids, [](KxDbObjectId id) { return id.isErased(); });
  return ids;
}

bool isSavedInFile(KxDbObjectId edit) {
  const std::vector<Saving>& all = Host::current().part<SavedObjects>().savings;
  return std::any_of(all.begin(), all.end(), [&](const Saving& saving) { return saving.edit == edit; });
}

std::vector<std::wstring> filesAheadOf(const KxDbDatabase& drawing) {
  std::vector<std::wstring> files;
  for (const Saving& saving : Host::current().part<SavedObjects>().savings)
    if (const ObjectSlot* edit = findSlot(saving.edit);
        edit && edit->database == &drawing && edit->presence == Presence::Absent &&
        std::find(files.begin(), files.end(), saving.file) == files.end())
      files.push_back(saving.file);
  return files;
}

bool isWrittenByReferenceEdit(std::wstring_view file, std::size_t contents) {
  const auto& written = Host::current().part<SavedObjects>().written;
  const auto found = written.find(fileKey(file));
  return found != written.end() && found->second == contents;
}

Kstx::ErrorStatus beginReferenceEdit(KxDbDatabase& drawing, const ReferenceEditWish& wish) {
  if (wish.path.isEmpty() || referenceEditOf(drawing)) return Kstx::eInvalidInput;
  const KxDbObjectId block = blockShownBy(wish.path[0]), space = drawing.currentSpaceId();
  std::vector<KxDbObjectId> originals = entitiesOf(block);
  const std::set<KxDbObjectId> wanted(wish.objects.begin(), wish.objects.end());
  // What is hidden there stays as it is: a copy couldn't be shown again by those who have hidden it.
  std::erase_if(originals, [&](KxDbObjectId id) {
    const auto* entity = liveObject<KxDbEntity>(id);
    return !wanted.contains(id) || !entity || entity->visibility() == KxDb::kInvisible;
  });
  if (originals.empty()) return Kstx::eInvalidInput;

  const LockedLayersOpen all;
  const auto firstOwn = static_cast<std::int64_t>(drawing.state().nextHandle);
  KxArray<KxDbSoftPointerId> mayComeBack;  // with OOPS
  for (const KxDbObjectId& id : vrdbGetCommandEraseEntity(&drawing)) mayComeBack.append(id);
  std::sort(mayComeBack.begin(), mayComeBack.end());
  KxDbIdMapping mapping;
  const KxGeMatrix3d toWorld = transformOf(wish.path);
  const Kstx::ErrorStatus status =
      DeepClone(block.database(), &drawing, mapping, SameNames::KeptWhereAlike).copyAll(originals, space);
  if (status != Kstx::eOk) return status;
  const std::vector<KxDbObjectId> copies = placeCopies(originals, mapping, toWorld);
  KxArray<EditedCopy> pairs;
  for (std::size_t i = 0; i < originals.size(); ++i)
    if (!copies[i].isNull()) pairs.append({originals[i], copies[i]});
  if (pairs.isEmpty()) return Kstx::eNotApplicable;

  const KxDbObjectPointer<KxDbReferenceEdit> edit(new KxDbReferenceEdit);
  makeResident(&drawing, edit.get(), {});
  drawing.state().referenceEdit = edit->objectId();
  KxArray<KxDbSoftPointerId> path;
  for (const KxDbObjectId& id : wish.path) path.append(id);
  edit->setPath(path);
  edit->setSpace(space);
  edit->setBlock(block);
  knownFileOf(*block.database()) = block.database()->state().fileHash;
  edit->setLocksOthers(wish.locksOthers);
  edit->setCopies(pairs);
  edit->setParts(partsOf(mapping));
  edit->setBlocks(blocksOf(mapping));
  edit->setBrought(broughtBy(mapping));
  edit->setFirstOwn(firstOwn);
  edit->setTakenIn(mayComeBack);
  edit->setOrigin(toWorld * KxGePoint3d());
  edit->setXAxis(toWorld * KxGeVector3d::kXAxis);
  edit->setYAxis(toWorld * KxGeVector3d::kYAxis);
  edit->setZAxis(toWorld * KxGeVector3d::kZAxis);
  announceCopies(mapping);
  namesOf(*edit) = EditedNames(mapping);
  return status;
}

Kstx::ErrorStatus endReferenceEdit(KxDbDatabase& drawing, ReferenceEditEnd end, ReferenceEditLosses* losses) {
  const KxDbReferenceEdit* edit = referenceEditOf(drawing);
  if (!edit) return Kstx::eInvalidInput;
  const LockedLayersOpen all;
  const bool isOfFile = edit->isOfOtherDrawing() && end != ReferenceEditEnd::SaveHere;
  if (end == ReferenceEditEnd::Discard) takeBackFromFile(*edit);
  std::vector<KxDbObjectId> gone = end == ReferenceEditEnd::Discard ? discarded(*edit) : edit->workingSet();
  if (end != ReferenceEditEnd::Discard) {
    const auto staying = std::stable_partition(gone.begin(), gone.end(),
                                               [&](KxDbObjectId id) { return !closesCircle(*edit, id); });
    if (losses) losses->leftOver = static_cast<std::size_t>(gone.end() - staying);
    gone.erase(staying, gone.end());
    Return way(*edit);
    if (!edit->isOfOtherDrawing()) {
      const Kstx::ErrorStatus status = way.run(gone);
      if (status != Kstx::eOk) return status;
      if (end == ReferenceEditEnd::Save) announceCopies(way.mapping);
    } else if (end == ReferenceEditEnd::Save) {
      KxDbDatabase* other = edit->block().database();  // null when a colleague has removed the block
      const Kstx::ErrorStatus status = other ? returnIntoFile(way, gone, *other) : Kstx::eFileAccess;
      if (status != Kstx::eOk) return status;
      if (losses) losses->freed = way.freed;
      if (losses) losses->changedHere = namesOf(*edit).changedHere();
      for (const auto& [object, copy] : way.mapping.pairs())
        if (copy.isCloned) savedOf(*edit)[object] = copy.value;
      Host::current().part<SavedObjects>().savings.push_back(
          {edit->objectId(), other, std::wstring(other->getFilename().view())});
    }
    for (std::size_t i = 0; i < way.returned().size(); ++i)
      if (way.returned()[i].isNull()) gone[i].setNull();  // it stays where it is
  }
  {
    const UnnoticedErasing copies(drawing.state().erased);
    eraseAll(gone);
  }
  dropUnused(drawing, *edit);
  KxDbObjectPointer<KxDbObject>(edit->objectId(), KxDb::kForWrite)->erase();
  drawing.state().extents.forget();
  drawing.state().extents.entities.forgetReferences();
  if (isOfFile) followFiles(drawing);  // what the file lacks now is gone
  return Kstx::eOk;
}

namespace {

// What changes in a drawing meanwhile is taken back at the end, and nobody hears of it.
class PassingChange {
 public:
  explicit PassingChange(KxDbDatabase& drawing) : drawing_(drawing), unnoticed_(drawing) {
    std::swap(reactors_, drawing_.state().reactors);
    drawing_.transactionManager()->startTransaction();
  }
  ~PassingChange() {
    drawing_.transactionManager()->abortTransaction();
    std::swap(reactors_, drawing_.state().reactors);
  }
  PassingChange(const PassingChange&) = delete;
  PassingChange& operator=(const PassingChange&) = delete;

 private:
  KxDbDatabase& drawing_;
  const UnnoticedChange unnoticed_;
  WalkList<KxDbDatabaseReactor*> reactors_;
};

void showForCopy(KxDbDatabase& drawing) {
  drawing.state().journal.takeBackWork();
  writeTypedText(drawing);
}

}  // namespace

class WithoutReferenceEdit::Change {
 public:
  Change(KxDbDatabase& drawing, bool isBeforeStep) : passing_(drawing) {
    if (isBeforeStep) showForCopy(drawing);
    endReferenceEdit(drawing, ReferenceEditEnd::SaveHere);
  }

 private:
  const PassingChange passing_;
};

WithoutReferenceEdit::WithoutReferenceEdit(const KxDbDatabase& drawing, bool isBeforeStep)
    : change_(referenceEditOf(drawing) || (isBeforeStep && hasTypedText(drawing))
                  ? std::make_unique<Change>(const_cast<KxDbDatabase&>(drawing), isBeforeStep)
                  : nullptr) {}
WithoutReferenceEdit::~WithoutReferenceEdit() = default;

class WithReferenceEdit::Change {
 public:
  explicit Change(KxDbDatabase& drawing) : passing_(drawing) {
    showForCopy(drawing);
    const KxDbReferenceEdit* edit = referenceEditOf(drawing);
    if (!edit || !edit->isOfOtherDrawing()) return;
    const LockedLayersOpen all;
    other = edit->block().database();
    passingThere_.emplace(*other);
    std::vector<KxDbObjectId> objects = edit->workingSet();
    std::erase_if(objects, [&](KxDbObjectId id) { return closesCircle(*edit, id); });
    Return way(*edit);
    if (way.run(objects) != Kstx::eOk) other = nullptr;
  }

  KxDbDatabase* other = nullptr;

 private:
  const PassingChange passing_;
  std::optional<PassingChange> passingThere_;
};

WithReferenceEdit::WithReferenceEdit(KxDbDatabase& drawing)
    : change_(referenceEditOf(drawing) ? std::make_unique<Change>(drawing) : nullptr) {}
WithReferenceEdit::~WithReferenceEdit() = default;

const KxDbDatabase* WithReferenceEdit::other() const { return change_ ? change_->other : nullptr; }
