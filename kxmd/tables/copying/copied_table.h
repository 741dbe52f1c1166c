#pragma once

#include "access/transaction.h"
#include "kxdb/table.h"
#include "tables/cells/cell_ranges.h"

// Within its life the selected cells of a table can be copied in their own drawing, also on locked layers. At
// its end the drawing is as it was before: the copies are gone, with all that came along.
class TemporaryTableCopies {
 public:
  explicit TemporaryTableCopies(KxDbObjectId table);

 private:
  DrawingTransaction transaction_;
};

// Copies the table without its data links into the current space, with that space's current layer and look.
// Trimmed, it only has the selected cells. False when none are selected.
bool copyTableSubSelection(KxDbObjectId table, KxDbObjectId& clone, bool trim);

// False when there is none.
bool getNormalizedSubSelection(const KxDbTable& table, TableCellRange& range);

// The cells keep what they show, and can be changed.
void detachTableDataLink(KxDbTable& table);

// The base point of a table that is copied.
bool getTableCornerPoint(KxDbObjectId table, KxGePoint3d& point);
