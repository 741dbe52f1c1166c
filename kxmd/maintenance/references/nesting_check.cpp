/*
 * Finds out whether the blocks below a definition nest without leading back. Search builds a graph
 * with one node for each definition that it reaches and an edge to each definition used inside it,
 * and findCycles then judges the whole graph. NestingCheck keeps both kinds of answers by
 * definition, so that a repeated question needs no new graph.
 */
#include "maintenance/references/nesting_check.h"

#include <map>

#include "maintenance/references/reference_contents.h"

namespace {

class Search {
 public:
  // Answers whether everything below the definition could be opened.
  bool run(KxDbObjectId start) {
    nodeOf(start);
    // addReferences appends nodes while this loop runs, so numNodes grows until no new definition
    // turns up. As a definition gets only one node, the loop ends even when blocks contain each
    // other.
    for (int next = 0; next < graph.numNodes(); ++next) {
      auto* node = static_cast<CDbRefGraphNode*>(graph.node(next));
      const KxDbObjectPointer<KxDbBlockTableRecord> block(node->data);
      if (!block) return false;
      const KxDbObjectPointer<KxDbBlockTableRecord> contents(contentsOf(*block));
      if (contents && !addReferences(*node, *contents)) return false;
    }
    return true;
  }

  CDbRefGraph graph;

 private:
  // One for each definition, however many references it has.
  KxDbGraphNode* nodeOf(KxDbObjectId definition) {
    KxDbGraphNode*& node = nodes_[definition];
    if (!node) node = graph.addNode(std::make_unique<CDbRefGraphNode>(definition));
    return node;
  }

  bool addReferences(CDbRefGraphNode& from, const KxDbBlockTableRecord& contents) {
    std::set<KxDbObjectId> found;
    for (const KxDbObjectId& id : contents.entityIds()) {
      if (id.objectClass() != KxDbBlockReference::desc()) continue;
      const KxDbObjectPointer<KxDbBlockReference> reference(id);
      if (!reference) return false;
      // Ten references to the same block give a single edge.
      if (found.insert(definitionOf(*reference)).second)
        graph.addEdge(&from, nodeOf(definitionOf(*reference)));
    }
    return true;
  }

  std::map<KxDbObjectId, KxDbGraphNode*> nodes_;
};

}  // namespace

bool NestingCheck::hasAcyclicNesting(const KxDbBlockReference& reference) {
  const KxDbObjectId definition = definitionOf(reference);
  if (acyclic_.contains(definition)) return true;
  if (others_.contains(definition)) return false;
  Search search;
  if (!search.run(definition) || search.graph.findCycles()) {
    // Only the start is noted: a definition below it may well be free of cycles, and gets its own
    // search when asked for.
    others_.insert(definition);
    return false;
  }
  // A graph without cycles clears every definition in it, not just the start.
  for (int i = 0; i < search.graph.numNodes(); ++i)
    acyclic_.insert(static_cast<const CDbRefGraphNode*>(search.graph.node(i))->data);
  return true;
}
