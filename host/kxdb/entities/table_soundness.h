#pragma once

#include "kxdb/table_cells.h"

// Whether what a file says of a table fits together.
class TableSoundness {
 public:
  TableSoundness(int rows, int columns) : rows_(rows), columns_(columns) {}

  bool lines(const KxArray<KxDbTableLine>& lines) const;
  bool cells(const KxArray<KxDbTableCell>& cells) const;
  bool merges(const KxArray<KxCellRange>& merges) const;
  bool links(const KxArray<KxDbTableLink>& links) const;
  // Every fragment has rows; the labels lie in the first and in the last one.
  bool breaks(const KxArray<int>& breakRows, int topLabels, int bottomLabels) const;

  bool isInside(const KxCellRange& range) const;

 private:
  int rows_, columns_;
};

// What a link does to the cells that it feeds.
constexpr KxDb::CellState kOfLinks = KxDb::kCellContentLocked | KxDb::kCellLinked;

inline KxCellRange cellAt(int row, int column) { return {row, column, row, column}; }
bool doRangesMeet(const KxCellRange& a, const KxCellRange& b);
bool isRangeWithin(const KxCellRange& inner, const KxCellRange& outer);
KxCellRange rangeAround(const KxCellRange& one, const KxCellRange& other);
