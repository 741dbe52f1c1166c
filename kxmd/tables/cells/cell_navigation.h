#pragma once

#include "tables/cells/cell_ranges.h"

struct CellCursor {
  const KxDbTable* table = nullptr;
  int row = -1;
  int column = -1;
};

// What a step to the next cell, or the one before, did.
enum class CellStep {
  Invalid = -1,  // there is no such cell to start from
  Moved = 0,
  AtEnd = 1  // of the table, in the direction of the step
};

// Moves the cursor in reading order, over merged blocks as over single cells. The fragment becomes one that
// shows the cell; a step never leaves the labels that a fragment repeats.
CellStep findAdjacentCell(CellCursor& cursor, bool forward, TableCellRange& range, int& fragment);
