#pragma once

#include <optional>
#include <vector>

#include "kxdb/table.h"

// Rows that change places within a part of a table, or columns.
struct MovedLines {
  int KxCellRange::*first;
  int KxCellRange::*last;
  KxCellRange within;
  const std::vector<int>& to;  // counted from the first of them; below 0 for one that goes
  int lastFilled;              // before they move, counted in the same way
};

struct MovedMerge {
  KxCellRange before;
  std::optional<KxCellRange> now;  // none when all of its lines go
};

// The merged cells that the lines run through. They go along with theirs and take in what is new among these;
// one beside all that moves stays. None when one would be torn, or lie over what others hold.
std::optional<std::vector<MovedMerge>> movedMerges(const KxDbTable& table, const MovedLines& lines);
