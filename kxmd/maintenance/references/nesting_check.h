#pragma once

#include <set>

#include "kxdb/block_reference.h"
#include "kxdb/graph.h"

// Stands for a block definition.
class CDbRefGraphNode : public KxDbGraphNode {
 public:
  explicit CDbRefGraphNode(KxDbObjectId definition) : data(definition) {}
  const KxDbObjectId data;
};

class CDbRefGraph : public KxDbGraph {};

// Finds blocks that show themselves, and remembers what it has found.
class NestingCheck {
 public:
  // Whether nothing below the reference leads back. Also false when one of the blocks can't be opened.
  bool hasAcyclicNesting(const KxDbBlockReference& reference);

 private:
  std::set<KxDbObjectId> acyclic_, others_;  // definitions
};
