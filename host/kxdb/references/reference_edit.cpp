/*
 * Answers what belongs to an open reference edit and moves objects in or out of it. Membership
 * follows from an object's handle and two sorted lists, so that whatever is drawn during the edit
 * belongs to it without being listed. The drawing's state names the one open edit, and the
 * locking, adding and removing here find it through referenceEditOf. The search for circles
 * follows references through blocks and external drawings.
 */
#include "host/kxdb/references/reference_edit.h"

#include <algorithm>
#include <set>

#include "host/kxdb/drawing_state.h"
#include "host/kxdb/drawings.h"
#include "host/kxdb/file/member_walk.h"
#include "kxdb/block_reference.h"
#include "kxdb/database.h"

static auto membersOf(const EditedCopy*) { return std::tuple(&EditedCopy::original, &EditedCopy::copy); }

KXDB_DEFINE(KxDbReferenceEdit, KxDbObject, nullptr, KXDB_REFERENCE_EDIT_MEMBERS)

bool KxDbReferenceEdit::isOutside(KxDbObjectId id) const {
  const auto holds = [id](const auto& list) { return std::binary_search(list.begin(), list.end(), id); };
  // If firstOwn_ is 500, object 499 is outside unless it was taken in, and object 500 is inside
  // unless it was put outside. The binary search relies on both lists being sorted by id.
  return static_cast<std::int64_t>(id.handle()) < firstOwn_ ? !holds(takenIn_) : holds(outside_);
}

std::vector<KxDbObjectId> KxDbReferenceEdit::workingSet() const {
  std::vector<KxDbObjectId> set;
  const auto* owner = liveObject<KxDbBlockTableRecord>(space());
  if (!owner) return set;
  for (const KxDbObjectId& id : owner->entityIds())
    if (!isOutside(id)) set.push_back(id);
  return set;
}

bool KxDbReferenceEdit::isOfOtherDrawing() const { return block().database() != database(); }

const KxDbReferenceEdit* referenceEditOf(const KxDbDatabase& drawing) {
  return liveObject<KxDbReferenceEdit>(drawing.state().referenceEdit);
}

// What an entity consists of is locked with it.
bool isLockedByReferenceEdit(const KxDbObject& object) {
  constexpr int kDeepest = 10;
  const KxDbReferenceEdit* edit = object.database() ? referenceEditOf(*object.database()) : nullptr;
  if (!edit || !edit->locksOthers() || !object.isKindOf(KxDbEntity::desc())) return false;
  const KxDbObject* part = &object;
  // Climbs from a part to the entity that lies directly in the edited space, and that one decides.
  // The climb ends without a lock when an owner isn't an entity, as for objects in other blocks,
  // or after ten levels.
  for (int i = 0; part && i < kDeepest; ++i) {
    if (part->ownerId() == edit->space()) return edit->isOutside(part->objectId());
    part = liveObject<KxDbEntity>(part->ownerId());
  }
  return false;
}

void leaveOutEdited(const std::vector<KxDbObjectId>& references, std::vector<KxDbObjectId>& entities) {
  // There must be at least one reference, as the first one tells the drawing.
  const KxDbDatabase* drawing = references.front().database();
  const KxDbReferenceEdit* edit = drawing ? referenceEditOf(*drawing) : nullptr;
  if (!edit) return;
  const KxArray<KxDbSoftPointerId> path = edit->path();
  // The chain runs from the outside in, but the path of the edit from the inside out, so one of
  // them is read backwards. Through another chain the same block is shown whole.
  if (!std::equal(references.rbegin(), references.rend(), path.begin(), path.end())) return;
  std::vector<KxDbObjectId> edited = editedElsewhere(*edit);
  std::sort(edited.begin(), edited.end());
  std::erase_if(entities,
                [&](KxDbObjectId id) { return std::binary_search(edited.begin(), edited.end(), id); });
}

KxDbObjectId blockShownBy(KxDbObjectId reference) {
  const auto* shown = liveObject<KxDbBlockReference>(reference);
  const auto* block = shown ? liveObject<KxDbBlockTableRecord>(shown->blockTableRecord()) : nullptr;
  if (!block) return {};
  if (!block->isFromExternalReference()) return block->objectId();
  const KxDbDatabase* drawing = block->xrefDatabase(true);
  // An external reference whose drawing isn't there gives a null id, which callers take as showing
  // nothing.
  return drawing ? drawing->modelSpaceId() : KxDbObjectId();
}

namespace {

bool leadsTo(KxDbObjectId reference, KxDbObjectId target, const KxDbDatabase* drawing,
             std::set<KxDbObjectId>& seen) {
  const KxDbObjectId shown = blockShownBy(reference);
  const auto* block = liveObject<KxDbBlockTableRecord>(shown);
  // A block that was visited has either given no match or is still being searched further up, so
  // it needn't be entered again. This also ends the search in blocks that contain themselves.
  if (!block || !seen.insert(shown).second) return false;
  // A drawing can't show itself either.
  const bool isOther = target.database() != drawing;
  if (shown == target || (isOther && shown.database() == target.database())) return true;
  const KxArray<KxDbObjectId> parts = block->entityIds();
  return std::any_of(parts.begin(), parts.end(),
                     [&](KxDbObjectId part) { return leadsTo(part, target, drawing, seen); });
}

}  // namespace

bool leadsTo(KxDbObjectId reference, KxDbObjectId block) {
  std::set<KxDbObjectId> seen;
  return leadsTo(reference, block, reference.database(), seen);
}

bool closesCircle(const KxDbReferenceEdit& edit, KxDbObjectId id) {
  if (!leadsTo(id, edit.block())) return false;
  const KxArray<EditedCopy> copies = edit.copies();
  const auto own =
      std::find_if(copies.begin(), copies.end(), [&](const EditedCopy& pair) { return pair.copy == id; });
  // A copy whose original already led to the block brings no new circle, so it may stay in the
  // edit.
  return own == copies.end() || !leadsTo(own->original, edit.block());
}

int addToReferenceEdit(KxDbDatabase& drawing, const KxArray<KxDbObjectId>& ids) {
  const KxDbReferenceEdit* open = referenceEditOf(drawing);
  if (!open) return 0;
  KxArray<KxDbSoftPointerId> outside = open->outside(), takenIn = open->takenIn();
  int changed = 0;
  // The set drops duplicates, so an object counts once although isOutside still answers from the
  // unchanged lists of the open edit.
  for (const KxDbObjectId& id : std::set<KxDbObjectId>(ids.begin(), ids.end())) {
    if (id.isErased() || !open->isOutside(id) || closesCircle(*open, id)) continue;
    ++changed;
    outside.remove(id);
    const auto place = std::lower_bound(takenIn.begin(), takenIn.end(), id) - takenIn.begin();
    const KxArray<EditedCopy> copies = open->copies();
    const bool isCopy =
        std::any_of(copies.begin(), copies.end(), [&](const EditedCopy& pair) { return pair.copy == id; });
    // Copies have handles from firstOwn on, so leaving the outside list is enough for them. Others
    // go in at their sorted place.
    if (!isCopy) takenIn.insertAt(static_cast<int>(place), id);
  }
  const KxDbObjectPointer<KxDbReferenceEdit> edit(open->objectId(), KxDb::kForWrite);
  edit->setOutside(outside);
  edit->setTakenIn(takenIn);
  return changed;
}

int removeFromReferenceEdit(KxDbDatabase& drawing, const KxArray<KxDbObjectId>& ids) {
  const KxDbReferenceEdit* open = referenceEditOf(drawing);
  if (!open) return 0;
  KxArray<KxDbSoftPointerId> outside = open->outside(), takenIn = open->takenIn();
  int changed = 0;
  for (const KxDbObjectId& id : std::set<KxDbObjectId>(ids.begin(), ids.end())) {
    const auto* entity = liveObject<KxDbEntity>(id);
    // Only what lies directly in the space can change sides; parts go with the entity that owns
    // them.
    if (!entity || entity->ownerId() != open->space() || open->isOutside(id)) continue;
    const auto place = std::lower_bound(outside.begin(), outside.end(), id) - outside.begin();
    // Both lists are needed: an older object becomes outside by leaving takenIn, a newer one by
    // entering outside.
    outside.insertAt(static_cast<int>(place), id);
    takenIn.remove(id);
    ++changed;
  }
  const KxDbObjectPointer<KxDbReferenceEdit> edit(open->objectId(), KxDb::kForWrite);
  edit->setOutside(outside);
  edit->setTakenIn(takenIn);
  return changed;
}
