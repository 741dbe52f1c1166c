#pragma once

#include "kxdb/table.h"

struct CellsToLink {
  KxDbObjectId link;  // null for none
  KxDbObjectId table;
  KxCellRange cells;
};

// Links cells of a table that is closed, and reads their list into them. Over another list that is an update
// of its rows: all stays as it was where the user doesn't want what he is asked for.
void linkCells(const CellsToLink& wanted);
