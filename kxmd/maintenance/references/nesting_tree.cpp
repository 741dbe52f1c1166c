/*
 * Builds the tree of references below a given one by opening its definition and descending into
 * the block references found there. A child is linked to its parent before expand goes on with it,
 * and one NestingCheck serves the whole tree. Leaving out children whose nesting leads back is
 * what makes the recursion end.
 */
#include "maintenance/references/nesting_tree.h"

#include "kxdb/dynamic_blocks.h"
#include "maintenance/references/nesting_check.h"
#include "maintenance/references/reference_contents.h"

namespace {

class NestingTree {
 public:
  void expand(RefNestNode& node, const KxDbBlockReference& reference) {
    const KxDbObjectPointer<KxDbBlockTableRecord> block(definitionOf(reference));
    if (!block) return;
    const bool isExternal = block->isFromExternalReference();
    if (isExternal) node.name = block->pathName();
    const KxDbObjectPointer<KxDbBlockTableRecord> contents(contentsOf(*block));
    if (!contents) return;
    for (const KxDbObjectId& id : contents->entityIds()) {
      if (id.objectClass() != KxDbBlockReference::desc() || id == node.reference) continue;
      const KxDbObjectPointer<KxDbBlockReference> child(id);
      // A child of the very block that is being expanded is dropped here, before any graph is
      // built for it.
      if (!child || child->blockTableRecord() == block->objectId()) continue;
      if (isExternal && kxdbIsDynamicBlock(definitionOf(*child))) continue;
      if (!check_.hasAcyclicNesting(*child)) continue;
      node.children.push_back(std::make_unique<RefNestNode>());
      RefNestNode& added = *node.children.back();
      added.reference = id;
      // The parent owns its children through pointers, so this address stays good when the vector
      // grows.
      added.parent = &node;
      expand(added, *child);
    }
  }

 private:
  NestingCheck check_;
};

}  // namespace

std::unique_ptr<RefNestNode> buildNestingTreeRoot(KxDbObjectId id) {
  const KxDbObjectPointer<KxDbBlockReference> reference(id);
  if (!reference) return nullptr;
  auto root = std::make_unique<RefNestNode>();
  root->reference = id;
  NestingTree().expand(*root, *reference);
  return root;
}
