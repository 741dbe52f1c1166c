#pragma once

#include <optional>
#include <vector>

#include "kxdb/table.h"

// Rows that change places within a part of a table.
struct MovedRows {
  KxCellRange within;
  const std::vector<int>& to;  // each has a place of its own, counted from the first of them
  int lastFilled;              // before they move, counted in the same way
};

struct MovedMerge {
  KxCellRange before, now;
};

// The merged cells that the rows run through. They go along with theirs and take in what is new among these;
// one beside all that moves stays. None when one would be torn, or lie over what others hold.
std::optional<std::vector<MovedMerge>> movedMerges(const KxDbTable& table, const MovedRows& rows);
