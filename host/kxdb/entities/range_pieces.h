#pragma once

#include <vector>

#include "kxdb/table.h"

// Cells that a formula names in several ranges.

inline KxCellRange firstOf(const KxCellRange& block) {
  return {block.topRow, block.leftColumn, block.topRow, block.leftColumn};
}

// Whether formulas with the cell have another result than without it. A mere text, such as a heading, stays
// among the cells of a sum, so that this goes on counting the rows that are put in beside it.
bool hasWeight(const KxDbTableCell* cell);

// As one range with those beside them, where they make one.
void addCells(std::vector<KxCellRange>& ranges, const KxCellRange& cells);
// The ranges without some cells.
std::vector<KxCellRange> without(const KxCellRange& left, const std::vector<KxCellRange>& ranges);

// A merged block shows what its first cell holds, which may be another one now. Who named its contents goes
// on to do so, and nobody else does.
void followBlock(std::vector<KxCellRange>& now, const KxCellRange& named, const KxCellRange& before,
                 const KxCellRange& block, const KxDbTable& table);

// New cells between those of a sum, which may leave out merged ones there. None where it leaves out others.
std::vector<KxCellRange> newWithin(const std::vector<KxCellRange>& sum, const KxCellRange& newCells,
                                   const KxDbTable& table);
