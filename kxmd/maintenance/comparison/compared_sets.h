#pragma once

#include <array>
#include <map>
#include <string>

#include "kxbase/array.h"
#include "maintenance/comparison/overlap.h"
#include "maintenance/comparison/settings.h"

// The objects of one side, and the point that lies at the same place in both sides.
struct ComparedObjects {
  KxArray<KxDbObjectId> ids;
  KxGePoint3d reference;
  std::map<std::wstring, int> leftOut;  // objects of the drawing that can't be compared, by their kinds
};

// New entities by their sets.
using ComparedParts = std::array<OverlapParts, kComparedSets>;

ComparedParts compareEntitySets(const ComparedObjects& base, const ComparedObjects& compared);
