/*
 * Ends a reference edit by saving its working set into the block it came from, leaving it unsaved,
 * or discarding it. Saving runs a WorkingSetReturn, directly or through saveIntoFile when the
 * block belongs to another drawing. A failed save returns before anything of the edit is erased,
 * so the edit stays open. Otherwise the working copies go first, then what was brought along and
 * nothing reaches any longer, and last the edit object, which the earlier steps still read.
 */
#include <algorithm>

#include "host/host.h"
#include "host/kxdb/drawing_state.h"
#include "host/kxdb/drawings.h"
#include "host/kxdb/references/edited_names.h"
#include "host/kxdb/references/edited_objects.h"
#include "host/kxdb/references/measured_files.h"
#include "host/kxdb/references/reference_edit.h"
#include "host/kxdb/references/saved_edits.h"
#include "host/kxdb/references/unedited_set.h"
#include "host/kxdb/references/working_set_return.h"
#include "host/kxdb/used_objects.h"
#include "kxdb/block.h"
#include "kxdb/data_link.h"
#include "kxdb/database.h"

namespace {

// What came only for the time of the edit, and what was attached or linked meanwhile for the edited drawing.
void dropUnused(const KxDbDatabase& drawing, const KxDbReferenceEdit& edit) {
  const KxArray<KxDbSoftPointerId> brought = edit.brought();
  IdSet leaving(brought.begin(), brought.end());
  // Handles grow with age, so the walk starts at the first object made since the edit began: with
  // firstOwn 500, object 499 is passed over and 500 is looked at.
  for (auto own = drawing.state().objects.lower_bound(static_cast<KxDbHandle>(edit.firstOwn()));
       own != drawing.state().objects.end(); ++own) {
    const auto* block = liveObject<KxDbBlockTableRecord>(own->second);
    if ((block && block->isFromExternalReference()) || liveObject<KxDbDataLink>(own->second))
      leaving.insert(own->second);
  }
  std::erase_if(leaving, [](KxDbObjectId id) { return id.isErased(); });
  if (leaving.empty()) return;
  const IdSet used = objectsInReach(drawing, leaving);
  std::vector<KxDbObjectId> unused(leaving.begin(), leaving.end());
  std::erase_if(unused, [&](KxDbObjectId id) { return used.contains(id); });
  std::sort(unused.begin(), unused.end());
  eraseAll(unused);
}

// Copies go even when they have left the working set, while objects that were taken into it stay
// in the drawing. The binary search needs takenIn in ascending order.
std::vector<KxDbObjectId> discarded(const KxDbReferenceEdit& edit) {
  std::vector<KxDbObjectId> gone;
  for (const EditedCopy& pair : edit.copies()) gone.push_back(pair.copy);
  const KxArray<KxDbSoftPointerId> takenIn = edit.takenIn();
  for (const KxDbObjectId& id : edit.workingSet())
    if (!std::binary_search(takenIn.begin(), takenIn.end(), id)) gone.push_back(id);
  return gone;
}

}  // namespace

// losses may be null. Discarding leaves it untouched, and only a save into another drawing fills
// in more than leftOver.
Kstx::ErrorStatus endReferenceEdit(KxDbDatabase& drawing, ReferenceEditEnd end, ReferenceEditLosses* losses) {
  const KxDbReferenceEdit* edit = referenceEditOf(drawing);
  if (!edit) return Kstx::eInvalidInput;
  const LockedLayersOpen all;
  const bool isOfFile = edit->isOfOtherDrawing() && end != ReferenceEditEnd::SaveHere;
  if (end == ReferenceEditEnd::Discard) takeBackFromFile(*edit);
  std::vector<KxDbObjectId> gone = end == ReferenceEditEnd::Discard ? discarded(*edit) : edit->workingSet();
  if (end != ReferenceEditEnd::Discard) {
    // Stable, because returned() is matched with gone by index below. If 2 of 5 objects close a
    // circle, leftOver is 2 and the first 3 go on; those 2 are neither returned nor erased.
    const auto staying = std::stable_partition(gone.begin(), gone.end(),
                                               [&](KxDbObjectId id) { return !closesCircle(*edit, id); });
    if (losses) losses->leftOver = static_cast<std::size_t>(gone.end() - staying);
    gone.erase(staying, gone.end());
    WorkingSetReturn way(*edit);
    if (!edit->isOfOtherDrawing()) {
      const Kstx::ErrorStatus status = way.run(gone);
      if (status != Kstx::eOk) return status;
      if (end == ReferenceEditEnd::Save) Host::current().drawings.afterCopying(way.mapping);
    } else if (end == ReferenceEditEnd::Save && !isUnedited(*edit)) {
      KxDbDatabase* other = edit->block().database();  // null when a colleague has removed the block
      const Kstx::ErrorStatus status =
          other ? saveIntoFile(*edit, *other, [&] { return way.run(gone); }) : Kstx::eFileAccess;
      if (status != Kstx::eOk) return status;
      if (losses) losses->freed = way.freed;
      if (losses) losses->changedHere = editedNamesOf(edit->objectId()).changedHere();
      // Should undo bring this edit back, the next save finds here which objects in the block to
      // change.
      for (const auto& [object, copy] : way.mapping.pairs())
        if (copy.isCloned) savedOf(*edit)[object] = copy.value;
    }
    // Without a run, returned() is empty and the whole working set goes.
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
