#pragma once

#include "host/links/sheet_moves.h"
#include "kxdb/table.h"

// What a table has of its own in the rows and columns of a linked range: beside, above and below it, up to
// the next linked ones.
class CellsAround {
 public:
  // The shown cells of the sheet are those that the range has room for.
  CellsAround(const KxDbTable& table, const KxCellRange& linked, const KxCellRange& shown);

  SheetMoves::Used used() const;
  // A sentence for each row and column where something of the table has no sure place any more: what stands
  // outside of the link, or the changes, which are given by their places in the earlier sheet.
  std::vector<std::wstring> homeless(const SheetMoves& moves, const SheetTexts& changes,
                                     const SheetTexts& before, const SheetTexts& now) const;
  // A sentence for each row that has only kept its name, beside which something of the table stands: somebody
  // may have corrected it, or put another part there.
  std::vector<std::wstring> doubtful(const SheetMoves& moves, const SheetTexts& before,
                                     const SheetTexts& now) const;
  // False where merged cells would be torn.
  bool mayMove(const SheetMoves& moves) const;
  // Lets all go where the sheet has its rows and columns now. New rows get the formulas that their neighbours
  // have.
  void follow(KxDbTable& open, const SheetMoves& moves) const;

 private:
  void endAt(const KxCellRange& range);
  bool isOwn(int row, int column) const;
  // Whether the row above or below has the same formula, for its own cells, or the one below goes on from it.
  bool isFormulaOfColumn(int row, int column) const;
  std::wstring namesIn(const KxCellRange& range, const SheetTexts& changes, const SheetMoves& moves) const;
  void fillDown(KxDbTable& open, const std::vector<int>& columns, const std::vector<int>& to,
                int lastFilled) const;

  const KxDbTable& table_;
  const KxCellRange linked_, shown_;
  KxCellRange beside_, above_;  // the linked rows, and the linked columns, as far as they go
};
