#pragma once

#include <map>
#include <vector>

#include "host/kxdb/fields/moved_cells.h"
#include "kxdb/table.h"

// New rows right behind the last one that a sum counts belong to it, and so do those right before the first,
// unless another sum takes them already; columns likewise. Sums along a single line stay as they are, and so
// do running totals, which stand in the last line that they count. To be made before the table changes.
class GrowingSums {
 public:
  // The lines come before the one with this index. The members say whether these are rows.
  GrowingSums(const KxDbTable& table, int KxCellRange::*first, int KxCellRange::*last, int index);

  bool isRightBehind(const KxDbField& formula, const NamedByFormula& named) const;
  bool isRightBefore(const KxDbField& formula, const NamedByFormula& named) const;

 private:
  bool mayGrow(const KxDbField& formula, const NamedByFormula& named) const;
  bool countsSingleCells(const KxDbField& formula) const;
  // Where it stands; elsewhere than in the table, that is no cell.
  KxCellRange cellOf(const KxDbField& formula) const;
  int lastShown(const KxCellRange& cells) const;
  bool areSideBySide(KxCellRange one, KxCellRange other) const;

  int KxCellRange::*const first_;
  int KxCellRange::*const last_;
  const int index_;
  const KxDbObjectId table_;
  const KxArray<KxCellRange> merges_;
  std::map<KxDbObjectId, KxCellRange> places_;  // of the fields in the table's cells
  std::vector<KxCellRange> growing_;            // at their ends
};
