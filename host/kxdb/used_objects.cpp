/*
 * Finds what a drawing uses by following references from its header, from the objects that the
 * settings name and, on request, from some others. The filer is handed to each reached object's
 * write, hears the ids written there, marks those that count as used and queues those not yet
 * reached, until none wait. Purging then strikes the used ids from the caller's list.
 */
#include "host/kxdb/used_objects.h"

#include "host/kxdb/drawing_state.h"
#include "host/kxdb/drawings.h"
#include "host/kxdb/file/written_members.h"
#include "host/kxdb/gone_objects.h"
#include "host/kxdb/settings.h"
#include "kxcore/drawing_operations.h"
#include "kxdb/block.h"
#include "kxdb/database.h"
#include "kxdb/viewport.h"

namespace {

// Hears where an object leads. That its table or dictionary lists it is no use of an object, nor are the
// links to its owner and to those that follow it, nor that a viewport doesn't show what lies on a layer.
class ReferenceFiler : public WrittenMembers {
 public:
  explicit ReferenceFiler(const IdSet& doubtful) : doubtful_(doubtful) {}

  // Sets what writeId tests, so it must be called before the ids of that class's part are written.
  void writeClass(const KxRxClass* owner) override {
    areLinks_ = owner == KxDbObject::desc() || owner == KxDbViewport::desc();
  }

  IdSet used;
  std::vector<KxDbObjectId> waiting;

 private:
  void writeId(KxDbReference kind, KxDbObjectId id) override {
    if (kind == KxDbReference::SoftPointer && areLinks_) return;
    // A soft owner marks nothing as used, but what it lists is still followed for its own
    // references. A doubtful object is the exception: only another kind of reference leads into
    // it.
    if (kind != KxDbReference::SoftOwner)
      used.insert(id);
    else if (doubtful_.contains(id))
      return;
    // An owned object is passed over once it is erased itself; for a pointer isGone decides.
    // Through reached_ this method queues an id only once, so circles of references come to an
    // end.
    const bool isOwned = kind == KxDbReference::SoftOwner || kind == KxDbReference::HardOwner;
    // What is erased with its block may be named still, as tables are by their links.
    if (!(isOwned ? id.isErased() : isGone(id)) && reached_.insert(id).second) waiting.push_back(id);
  }

  const IdSet& doubtful_;
  bool areLinks_ = false;
  IdSet reached_;
};

IdSet usedFrom(const KxDbDatabase& drawing, const KxArray<KxDbObjectId>& others, const IdSet& doubtful) {
  ReferenceFiler references(doubtful);
  // The header and the others are mere starting points and aren't marked as used for that; the
  // objects that the settings name are marked as well.
  references.waiting = {drawing.state().header};
  references.waiting.insert(references.waiting.end(), others.begin(), others.end());
  for (const KxDbObjectId& id : settings().namedObjects(drawing))
    if (references.used.insert(id).second) references.waiting.push_back(id);
  while (!references.waiting.empty()) {
    const KxDbObjectId id = references.waiting.back();
    // The id must leave the list before the write, which may append to the same vector.
    references.waiting.pop_back();
    ObjectAccess::write(*findSlot(id)->object, references);
  }
  // A member isn't moved by a plain return; without the move the set would be copied.
  return std::move(references.used);
}

}  // namespace

IdSet usedObjects(const KxDbDatabase& drawing, const IdSet& doubtful) {
  return usedFrom(drawing, KxArray<KxDbObjectId>(), doubtful);
}

std::vector<KxDbObjectId> plainBlocks(const KxDbDatabase& drawing) {
  std::vector<KxDbObjectId> blocks;
  const KxDbObjectPointer<KxDbBlockTable> table(drawing.symbolTableId(KxDbBlockTable::desc()));
  if (table)
    for (const KxDbObjectId& id : table->recordIds())
      if (const auto* block = liveObject<KxDbBlockTableRecord>(id); block && block->getLayoutId().isNull())
        blocks.push_back(id);
  return blocks;
}

// With all plain blocks doubtful, the table's listing no longer leads into a block, so what lies
// in an unused one stays out.
IdSet shownObjects(const KxDbDatabase& drawing) {
  const std::vector<KxDbObjectId> blocks = plainBlocks(drawing);
  return usedObjects(drawing, IdSet(blocks.begin(), blocks.end()));
}

IdSet objectsInReach(const KxDbDatabase& drawing, const IdSet& doubtful) {
  return usedFrom(drawing, vrdbGetCommandEraseEntity(&drawing), doubtful);
}

// Leaves in ids those that aren't used, in their order. When the state holds another answer than
// eOk, that is returned and ids stays as it was.
Kstx::ErrorStatus KxDbDatabase::purge(KxArray<KxDbObjectId>& ids) const {
  if (state_->purgeAnswer != Kstx::eOk) return state_->purgeAnswer;
  const IdSet used = usedObjects(*this);
  KxArray<KxDbObjectId> unused;
  for (const KxDbObjectId& id : ids)
    if (!used.contains(id)) unused.append(id);
  ids = std::move(unused);
  return Kstx::eOk;
}
