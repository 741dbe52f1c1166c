#pragma once

#include <functional>
#include <vector>

#include "host/kxdb/references/seen_layer.h"
#include "host/kxgi/entity_boxes.h"
#include "kxdb/block_reference.h"

// Hidden by itself, whatever its layer says.
bool isHidden(const KxDbEntity& entity);
// Neither that nor on a layer that can't be seen.
bool isShown(const KxDbEntity& entity);

// Asked how far an entity reaches before that is looked at itself.
using BoxTest = std::function<bool(const EntityBox&)>;

// The entities of a block that can be seen, in drawing order; with a test those that pass it.
std::vector<KxDbObjectId> shownEntities(const KxDbBlockTableRecord& block, const BoxTest& matters = {});

// The block whose entities a reference to this one shows: it itself, or the model space of the drawing that
// it stands for.
const KxDbBlockTableRecord* contentsOf(KxDbObjectId block);

// The entity when it shows a block; a table shows none as a whole.
const KxDbBlockReference* plainReference(KxDbObjectId id);

// How many times the contents of a block were shown.
int blocksShownSoFar();

// Of blocks inside one another; what lies deeper isn't drawn.
constexpr std::size_t kDeepestBlocks = 200;

// What a reference shows for as long as this lives: the entities of its block, or those of the drawing that
// the block stands for, and its own texts. Of a block that is being shown already only the texts, for none
// stands inside itself.
class ShownBlock {
 public:
  explicit ShownBlock(const KxDbBlockReference& reference, const BoxTest& matters = {});
  ~ShownBlock();
  ShownBlock(const ShownBlock&) = delete;
  ShownBlock& operator=(const ShownBlock&) = delete;

  const std::vector<KxDbObjectId>& entities() const { return entities_; }
  // Its attributes, which lie where the reference does.
  const std::vector<KxDbObjectId>& texts() const { return texts_; }

 private:
  const SeenThrough seenThrough_;
  std::vector<KxDbObjectId> entities_;
  std::vector<KxDbObjectId> texts_;
  std::size_t depth_;
};
