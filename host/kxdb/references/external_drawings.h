#pragma once

#include <vector>

#include "kxdb/block_reference.h"

// Hidden by itself, whatever its layer says.
bool isHidden(const KxDbEntity& entity);

// The entities of a block that can be seen, in drawing order.
std::vector<KxDbObjectId> shownEntities(const KxDbBlockTableRecord& block);

// How many times the contents of another drawing were shown.
int externalBlocksShown();

// What a reference shows for as long as this lives: the entities of its block, or those of the drawing that
// the block stands for. Nothing when that block is being shown already, for none stands inside itself.
class ShownBlock {
 public:
  explicit ShownBlock(const KxDbBlockReference& reference);
  ~ShownBlock();
  ShownBlock(const ShownBlock&) = delete;
  ShownBlock& operator=(const ShownBlock&) = delete;

  const std::vector<KxDbObjectId>& entities() const { return entities_; }

 private:
  std::vector<KxDbObjectId> entities_;
  std::size_t depth_;
};
