#pragma once

#include "host/links/row_moves.h"
#include "kxdb/table.h"

// The rows of a table that show those of a list, with what stands beside them: up to the next list on the
// right, or behind the one on the left.
class RowsBeside {
 public:
  RowsBeside(const KxDbTable& table, const KxCellRange& linked, int count);

  const KxCellRange& cells() const { return cells_; }
  int firstLinkedColumn() const { return linked_.leftColumn; }
  bool isBeside(int column) const { return column < linked_.leftColumn || column > linked_.rightColumn; }
  // Whether something stands beside a row, which counts from the first one of the list.
  bool isAnythingBeside(int row) const;

  // False where merged cells would be torn.
  bool mayMove(const RowMoves& moves, const ListRows& before) const;
  void move(KxDbTable& open, const RowMoves& moves, const ListRows& before) const;

 private:
  const KxDbTable& table_;
  const KxCellRange linked_;
  KxCellRange cells_;
};
