/*
 * Owns the nodes of a directed graph, whose edges are plain pointers, and searches it in depth for
 * a cycle. Only what can be reached from the start is searched.
 */
#include "kxdb/graph.h"

#include <map>

KxDbGraphNode* KxDbGraph::addNode(std::unique_ptr<KxDbGraphNode> node) {
  return nodes_.emplace_back(std::move(node)).get();
}

Kstx::ErrorStatus KxDbGraph::addEdge(KxDbGraphNode* from, KxDbGraphNode* to) {
  if (!from || !to) return Kstx::eNullPtr;
  from->successors_.push_back(to);
  return Kstx::eOk;
}

bool KxDbGraph::findCycles(const KxDbGraphNode* start) const {
  if (!start && nodes_.empty()) return false;
  enum class State { New, OnWay, Done };
  std::map<const KxDbGraphNode*, State> states;
  struct Place {
    const KxDbGraphNode* node;
    std::size_t next = 0;
  };
  // A stack of its own instead of recursion; each place remembers which successor comes next.
  std::vector<Place> way{{start ? start : nodes_.front().get()}};
  states[way.front().node] = State::OnWay;
  while (!way.empty()) {
    Place& last = way.back();
    if (last.next == last.node->successors().size()) {
      states[last.node] = State::Done;
      way.pop_back();
      continue;
    }
    const KxDbGraphNode* next = last.node->successors()[last.next++];
    // A node that was not met before enters the map as New.
    State& state = states[next];
    // Meeting a node on the way closes a circle, as in A, B, A. A Done node was merely reached by
    // a second route.
    if (state == State::OnWay) return true;
    if (state == State::Done) continue;
    state = State::OnWay;
    way.push_back({next});
  }
  return false;
}
