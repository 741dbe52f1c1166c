/*
 * Ties copied references of dynamic blocks to the blocks that the target drawing has under their
 * names. The reactor fills its map while objects are cloned, and reassociateReferences() works
 * through it once the insertion is over. A separate check finds out beforehand whether a source
 * has constrained blocks that make this necessary. Without the tools for dynamic blocks all of it
 * does nothing.
 */
#include "clipboard/paste/dynamic_references.h"

#include <algorithm>

#include "access/named_blocks.h"
#include "kxdb/associative_network.h"
#include "kxdb/block_reference.h"
#include "kxdb/block_tools.h"
#include "kxdb/clone.h"
#include "kxdb/database.h"
#include "kxdb/eval_watcher.h"
#include "kxdb/hatch.h"

namespace {

// Sets the state of the watcher over hatches for as long as it lives and gives back the former one
// at its end. It can't be copied, as each copy would restore the state once more.
class HatchesHeld {
 public:
  HatchesHeld()
      : watcher_(static_cast<KxDbEvalWatcherPE*>(KxDbHatch::desc()->getX(KxDbEvalWatcherPE::desc()))),
        before_(watcher_ ? watcher_->state() : short{0}) {
    if (watcher_) watcher_->setState(1);
  }
  ~HatchesHeld() {
    if (!watcher_) return;
    watcher_->reset(0);
    watcher_->setState(before_);
  }
  HatchesHeld(const HatchesHeld&) = delete;
  HatchesHeld& operator=(const HatchesHeld&) = delete;

 private:
  // Must stay before before_, which is initialized from it.
  KxDbEvalWatcherPE* watcher_;
  const short before_;
};

// The dynamic block behind the nameless one that a reference shows; null for any other reference.
KxDbObjectId dynamicBlockBehind(const KxDbDynBlocksTools& tools, KxDbObjectId id) {
  if (!tools.isDynamicBlockReference(id)) return {};
  const KxDbObjectPointer<KxDbBlockReference> reference(id);
  return reference ? tools.dynamicBlockOf(reference->blockTableRecord()) : KxDbObjectId();
}

// One group of 2D constraints among the actions of the block's network is enough; a block without
// a network has none.
bool hasConstraints(KxDbObjectId block) {
  const KxDbObjectPointer<KxDbAssocNetwork> network(KxDbAssocNetwork::getInstanceFromObject(block));
  if (!network) return false;
  const auto actions = network->getActions();
  return std::any_of(actions.begin(), actions.end(), [](const KxDbObjectId& action) {
    return action.isValid() && action.objectClass()->isDerivedFrom(KxDbAssoc2dConstraintGroup::desc());
  });
}

}  // namespace

void KxPastEditorReactor::onDeepCloneEnd(KxDbIdMapping& mapping) {
  const KxDbDynBlocksTools* tools = kxdbGetDynBlocksTools(false);
  if (!tools || !mapping.origDb() || !mapping.destDb()) return;
  const KxDbObjectPointer<KxDbBlockTableRecord> space(mapping.origDb()->modelSpaceId());
  if (!space) return;
  // Looks at what lies directly in the source's model space, not at references inside other
  // blocks.
  for (const KxDbObjectId& id : space->entityIds()) {
    const KxDbObjectId dynamic = dynamicBlockBehind(*tools, id);
    if (dynamic.isNull()) continue;
    const KxDbIdPair block = mapping.compute(dynamic), reference = mapping.compute(id);
    // A block that wasn't cloned but has a counterpart was there before. If both drawings have
    // "Door", the copied reference is entered under the target's "Door".
    if (!block.isCloned && !block.value.isNull() && reference.isCloned)
      references[block.value].push_back(reference.value);
  }
}

void reassociateReferences(const KxPastEditorReactor& copied) {
  KxDbDynBlocksTools* tools = kxdbGetDynBlocksTools(false);
  if (!tools || copied.references.empty()) return;
  // Created only when there is something to tie, and lives until the last reference is done.
  const HatchesHeld held;
  for (const auto& [block, references] : copied.references)
    for (const KxDbObjectId& reference : references) tools->reassociate(reference, block);
}

bool hasConstrainedDynamicBlockConflict(const KxDbDatabase& target, const KxDbDatabase& source) {
  const KxDbDynBlocksTools* tools = kxdbGetDynBlocksTools(false);
  const KxDbObjectPointer<KxDbBlockTable> blocks(source.symbolTableId(KxDbBlockTable::desc()));
  if (!tools || !blocks) return false;
  const auto ids = blocks->recordIds();
  return std::any_of(ids.begin(), ids.end(), [&](const KxDbObjectId& id) {
    // The name is looked up last, for blocks that are dynamic and constrained; others of the same
    // name are no conflict.
    if (!tools->isDynamicBlock(id) || !hasConstraints(id)) return false;
    const KxDbObjectPointer<KxDbBlockTableRecord> block(id);
    return block && !findBlock(target, block->getName()).isNull();
  });
}
