#pragma once

#include "kxdb/table.h"

// Cells that have been linked, and have yet to show their list.
struct NewlyLinked {
  KxDbObjectId link;  // null for none
  KxDbObjectId table;
  KxCellRange cells;
};

// Cells that show the list already know what they did, so that what stands beside them finds its rows. Where
// only the first of them are wanted, the others stay linked until these have been read.
NewlyLinked linkCells(KxDbTable& open, const KxCellRange& cells, KxDbObjectId link);
// Reads the list, when the table is closed.
void showList(const NewlyLinked& linked);
