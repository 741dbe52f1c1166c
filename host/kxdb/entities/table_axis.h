#pragma once

#include "kxdb/table.h"

// What the rows of a table are to its cells and ranges, or its columns.
struct KxDbTable::Axis {
  KxArray<KxDbTableLine> KxDbTable::*lines;
  KxArray<KxDbTableLine> KxDbTable::*others;
  int KxDbTableCell::*place;
  int KxCellRange::*first;
  int KxCellRange::*last;
};
