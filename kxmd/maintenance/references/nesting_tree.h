#pragma once

#include <memory>
#include <vector>

#include "kxbase/string.h"
#include "kxdb/object_id.h"

// A reference with those that its block shows.
struct RefNestNode {
  KxString name;  // the file of a drawing that the block stands for; empty for other blocks
  KxDbObjectId reference;
  RefNestNode* parent = nullptr;
  std::vector<std::unique_ptr<RefNestNode>> children;
};

// Null when the reference can't be opened. Those that would show themselves are left out.
std::unique_ptr<RefNestNode> buildNestingTreeRoot(KxDbObjectId reference);
