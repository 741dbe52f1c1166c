#pragma once

#include <map>
#include <vector>

#include "kxbase/array.h"
#include "kxbase/string.h"
#include "kxdb/object_id.h"
#include "tables/cells/cell_ranges.h"

// The cells that this session has copied last, as long as they are on the clipboard. There their fields have
// lost the objects that they name outside of the table: pasted into their own drawing, they get them back.
class CopiedCells {
 public:
  CopiedCells() = default;
  CopiedCells(KxDbObjectId table, const TableCellRange& range, const KxString& clipDrawing);

  // To be called when they go from their table.
  void setCut() { areCut_ = true; }

  // Whether what is about to be pasted was cut: its formulas go on naming the same cells.
  bool areCutOnClipboard() const { return areCut_ && isOnClipboard(); }

  // The table from which the cells were cut that are about to be pasted, so that they only move; null when
  // they are copied, and when something stands in their old place again.
  KxDbObjectId tableOfMovedCells(const KxDbTable& target, const TableCellRange& from) const;

  // For cells that were pasted, where a single one may have gone into each of those that are selected.
  void restoreFields(const KxDbTable& target, const TableCellRange& from,
                     const TableCellRange& selected) const;

 private:
  struct Source {
    KxString code;
    KxArray<KxDbObjectId> objects;
  };

  bool isOnClipboard() const;

  KxDbObjectId table_;
  TableCellRange range_;
  KxString clipDrawing_;
  std::map<std::pair<int, int>, std::vector<Source>> fields_;  // by the row and the column
  bool areCut_ = false;
};

extern CopiedCells copiedCells;
