#include "host/kxdb/references/working_set_return.h"

#include <algorithm>
#include <map>

#include "host/kxdb/deep_clone.h"
#include "host/kxdb/dimensions/following.h"
#include "host/kxdb/drawings.h"
#include "host/kxdb/references/edited_names.h"
#include "host/kxdb/references/edited_objects.h"
#include "host/kxdb/references/inserted_file.h"
#include "host/kxdb/references/outside_relations.h"
#include "host/kxdb/references/saved_edits.h"
#include "kxdb/block.h"
#include "kxdb/dimension_association.h"
#include "kxdb/layer.h"

namespace {

// Which objects of the block the edited ones are: those of which they were made, and those that an earlier
// end has left there.
std::map<KxDbObjectId, KxDbObjectId> originalsOf(const KxDbReferenceEdit& edit) {
  std::map<KxDbObjectId, KxDbObjectId> known = savedOf(edit);
  for (const KxArray<EditedCopy>& pairs : {edit.copies(), edit.parts()})
    for (const EditedCopy& pair : pairs) known.emplace(pair.copy, pair.original);
  return known;
}

}  // namespace

Kstx::ErrorStatus WorkingSetReturn::run(const std::vector<KxDbObjectId>& objects) {
  const std::vector<KxDbObjectId> before = entitiesOf(edit_.block()), edited = editedElsewhere(edit_);
  const OutsideRelations outside(edited);
  // After an end that was undone, the file may have what was changed back since.
  const std::vector<KxDbObjectId> changed =
      editedNamesOf(edit_.objectId()).cameAlong(!isSavedInFile(edit_.objectId()));
  {
    DeepClone work(edit_.database(), edit_.block().database(), mapping, SameNames::KeptWhereAlike);
    leadBack(edit_.blocks());
    work.changeInstead(originalsOf(edit_));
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

// References to blocks that came along for the time of the edit show those of their own drawing again.
void WorkingSetReturn::leadBack(const KxArray<EditedCopy>& blocks) {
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
void WorkingSetReturn::showHidden() const {
  for (const KxDbObjectId& id : returned_)
    if (const KxDbObjectPointer<KxDbEntity> copy(id, KxDb::kForWrite); copy)
      copy->setVisibility(KxDb::kVisible);
}

// As they lie above each other in the edit. What was taken in lay below the block's own ones there just by
// its age, and comes above them.
std::vector<KxDbObjectId> WorkingSetReturn::inEditOrder(const std::vector<KxDbObjectId>& objects,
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
void WorkingSetReturn::putInOrder(const std::vector<KxDbObjectId>& before,
                                  const std::vector<KxDbObjectId>& objects) const {
  const std::set<KxDbObjectId> old(before.begin(), before.end()), present(returned_.begin(), returned_.end());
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
void WorkingSetReturn::moveFollowers() const {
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
