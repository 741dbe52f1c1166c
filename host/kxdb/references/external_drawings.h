#pragma once

#include <functional>
#include <vector>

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

// The entity when it shows a block; a table shows none as a whole.
const KxDbBlockReference* plainReference(KxDbObjectId id);

// How many times the contents of a block were shown.
int blocksShownSoFar();

// Of blocks inside one another; what lies deeper isn't drawn.
constexpr std::size_t kDeepestBlocks = 200;

// What a reference shows for as long as this lives: the entities of its block, or those of the drawing that
// the block stands for. Nothing when that block is being shown already, for none stands inside itself.
class ShownBlock {
 public:
  explicit ShownBlock(const KxDbBlockReference& reference, const BoxTest& matters = {});
  ~ShownBlock();
  ShownBlock(const ShownBlock&) = delete;
  ShownBlock& operator=(const ShownBlock&) = delete;

  const std::vector<KxDbObjectId>& entities() const { return entities_; }

 private:
  std::vector<KxDbObjectId> entities_;
  std::size_t depth_;
};
