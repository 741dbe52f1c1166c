/*
 * Opens an edit by copying the wanted objects of a block into the current space, where its
 * reference shows them. The id mapping of that copy then yields the lists that the edit object
 * keeps: pairs of originals and copies, their parts, blocks and names. The edit is made only after
 * copying has succeeded, and becomes the drawing's open one before its members are filled. Names,
 * and for another drawing the unedited state, are noted last because they build on the finished
 * edit.
 */
#include <algorithm>
#include <set>

#include "host/host.h"
#include "host/kxdb/deep_clone.h"
#include "host/kxdb/drawing_state.h"
#include "host/kxdb/drawings.h"
#include "host/kxdb/references/edited_names.h"
#include "host/kxdb/references/edited_objects.h"
#include "host/kxdb/references/reference_edit.h"
#include "host/kxdb/references/saved_edits.h"
#include "host/kxdb/references/unedited_set.h"
#include "kxcore/drawing_operations.h"
#include "kxdb/block_reference.h"
#include "kxdb/clone.h"
#include "kxdb/data_link.h"
#include "kxdb/database.h"
#include "kxdb/registered_application.h"

namespace {

// The path runs from the inside out, so each further transform goes on the left. If the inner
// reference moves by 5 and the outer one scales by 2, the point 0 goes to 5 and then to 10.
KxGeMatrix3d transformOf(const KxArray<KxDbObjectId>& path) {
  KxGeMatrix3d whole;
  for (const KxDbObjectId& id : path)
    if (const auto* reference = liveObject<KxDbBlockReference>(id))
      whole = reference->blockTransform() * whole;
  return whole;
}

// Blocks of the other drawing that the copies show.
KxArray<EditedCopy> blocksOf(const KxDbIdMapping& mapping) {
  KxArray<EditedCopy> blocks;
  for (const auto& [original, copy] : mapping.pairs()) {
    const auto* block = liveObject<KxDbBlockTableRecord>(original);
    // Only blocks that were really copied count, not those matched with one that was here.
    // Anonymous blocks, whose names begin with an asterisk, and external references are left out.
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
    // The class is asked of the copy's id and may be null, in which case the pair is passed over.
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
  // Climbs the owners of an original through the mapping until it meets an object that was itself
  // asked to be copied. An attribute of a copied reference gets there at once; an object whose
  // chain leaves the mapping first is no part.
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

Kstx::ErrorStatus beginReferenceEdit(KxDbDatabase& drawing, const ReferenceEditWish& wish) {
  // A drawing has at most one open edit, so a second is refused here.
  if (wish.path.isEmpty() || referenceEditOf(drawing)) return Kstx::eInvalidInput;
  const KxDbObjectId block = blockShownBy(wish.path[0]), space = drawing.currentSpaceId();
  // The order of the block is kept, not that of the wish, as the wanted objects merely filter this
  // list.
  std::vector<KxDbObjectId> originals = entitiesOf(block);
  const std::set<KxDbObjectId> wanted(wish.objects.begin(), wish.objects.end());
  // What is hidden there stays as it is: a copy couldn't be shown again by those who have hidden it.
  std::erase_if(originals, [&](KxDbObjectId id) {
    const auto* entity = liveObject<KxDbEntity>(id);
    return !wanted.contains(id) || !entity || entity->visibility() == KxDb::kInvisible;
  });
  if (originals.empty()) return Kstx::eInvalidInput;

  const LockedLayersOpen all;
  // Must be read before anything is copied: the copies then get handles from here on and belong to
  // the working set by themselves, while all that was here before lies outside.
  const auto firstOwn = static_cast<std::int64_t>(drawing.state().nextHandle);
  KxArray<KxDbSoftPointerId> mayComeBack;  // with OOPS
  // These have handles from before the edit and would lie outside once they return, so they are
  // taken in beforehand. They are sorted because isOutside searches the list by halves.
  for (const KxDbObjectId& id : vrdbGetCommandEraseEntity(&drawing)) mayComeBack.append(id);
  std::sort(mayComeBack.begin(), mayComeBack.end());
  KxDbIdMapping mapping;
  const KxGeMatrix3d toWorld = transformOf(wish.path);
  const Kstx::ErrorStatus status =
      DeepClone(block.database(), &drawing, mapping, SameNames::KeptWhereAlike).copyAll(originals, space);
  if (status != Kstx::eOk) return status;
  const std::vector<KxDbObjectId> copies = placeCopies(originals, mapping, toWorld);
  KxArray<EditedCopy> pairs;
  // The copies stand in the order of the originals, with a null id where none could be placed.
  // Such originals get no pair, and without a single pair no edit is opened.
  for (std::size_t i = 0; i < originals.size(); ++i)
    if (!copies[i].isNull()) pairs.append({originals[i], copies[i]});
  if (pairs.isEmpty()) return Kstx::eNotApplicable;

  const KxDbObjectPointer<KxDbReferenceEdit> edit(new KxDbReferenceEdit);
  makeResident(&drawing, edit.get(), {});
  // From here on referenceEditOf finds the edit, and another beginReferenceEdit is refused.
  drawing.state().referenceEdit = edit->objectId();
  KxArray<KxDbSoftPointerId> path;
  for (const KxDbObjectId& id : wish.path) path.append(id);
  edit->setPath(path);
  edit->setSpace(space);
  edit->setBlock(block);
  noteKnownFile(*block.database());
  edit->setLocksOthers(wish.locksOthers);
  edit->setCopies(pairs);
  edit->setParts(partsOf(mapping));
  edit->setBlocks(blocksOf(mapping));
  edit->setBrought(broughtBy(mapping));
  edit->setFirstOwn(firstOwn);
  edit->setTakenIn(mayComeBack);
  // The transform is stored as an origin and three axes, from which toWorld builds it again. The
  // axes keep their length, so a reference scaled by 2 gives axes of length 2 and the scale isn't
  // lost.
  edit->setOrigin(toWorld * KxGePoint3d());
  edit->setXAxis(toWorld * KxGeVector3d::kXAxis);
  edit->setYAxis(toWorld * KxGeVector3d::kYAxis);
  edit->setZAxis(toWorld * KxGeVector3d::kZAxis);
  Host::current().drawings.afterCopying(mapping);
  // Kept under the id of the edit, so it can't be done before the edit is in the drawing.
  editedNamesOf(edit->objectId()) = EditedNames(mapping);
  if (edit->isOfOtherDrawing()) noteUnedited(*edit);
  return status;
}
