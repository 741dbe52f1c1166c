#pragma once

#include <memory>
#include <vector>

#include "kxbase/status.h"

class KxDbGraph;

class KxDbGraphNode {
 public:
  virtual ~KxDbGraphNode() = default;
  const std::vector<KxDbGraphNode*>& successors() const { return successors_; }

 private:
  friend class KxDbGraph;
  std::vector<KxDbGraphNode*> successors_;
};

// Things that lead to others.
class KxDbGraph {
 public:
  virtual ~KxDbGraph() = default;

  // The graph owns its nodes.
  KxDbGraphNode* addNode(std::unique_ptr<KxDbGraphNode> node);
  int numNodes() const { return static_cast<int>(nodes_.size()); }
  KxDbGraphNode* node(int index) const { return nodes_[static_cast<std::size_t>(index)].get(); }
  Kstx::ErrorStatus addEdge(KxDbGraphNode* from, KxDbGraphNode* to);
  // Whether a way from the start, which is the first node by default, comes back to where it was.
  bool findCycles(const KxDbGraphNode* start = nullptr) const;

 private:
  std::vector<std::unique_ptr<KxDbGraphNode>> nodes_;
};
