#pragma once

#include <memory>

#include "maintenance/references/nesting_tree.h"
#include "maintenance/references/reference_path.h"

// What the user wants to edit, and how.
struct RefEditRequest {
  std::unique_ptr<RefNestNode> root;
  ReferencePath path;
  bool selectNestedAutomatically = true;
  bool createUniqueNames = true;
  bool showAttributeDefinitions = false;
  bool lockOthers = true;
};
