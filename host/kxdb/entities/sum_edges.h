#pragma once

#include <map>
#include <vector>

#include "host/kxdb/entities/moved_merges.h"

// Where the lines begin and end that a sum counts, among those that have just changed places. New lines at
// its edge belong to it unless it leaves out others there. To be made before any formula is rewritten.
class SumEdges {
 public:
  // The last line is that of the list, below which there are only empty ones.
  SumEdges(const KxDbTable& table, const MovedLines& lines, std::vector<bool> isNew, int lastLine);

  // The first or the last line that the sum counts now, with the new ones beside it.
  int first(int line, const std::vector<KxCellRange>& sum) const { return edge(line, -1, sum); }
  int last(int line, const std::vector<KxCellRange>& sum) const { return edge(line, 1, sum); }

 private:
  int edge(int line, int step, const std::vector<KxCellRange>& sum) const;
  bool isOutside(int line, const std::vector<KxCellRange>& sum) const;

  const MovedLines& lines_;
  const std::vector<bool> isNew_;
  const int lastLine_;
  std::vector<bool> hasNumbers_;                      // of each line
  std::map<int, std::vector<KxCellRange>> summedUp_;  // by the formulas of a line
};
