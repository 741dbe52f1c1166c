#pragma once

#include <set>

#include "host/kxdb/fields/moved_cells.h"
#include "host/kxdb/fields/named_cells.h"
#include "host/links/rows_beside.h"

// What depends on the rows of a linked list, in its table or anywhere else, while others change the list.
class RowQuestions {
 public:
  // The rows move so. Some have changes that aren't in the file yet.
  RowQuestions(const KxDbTable& table, const RowsBeside& beside, const ListRows& before, const ListRows& now,
               const RowMoves& moves, const std::set<int>& changed);

  // Whether anything in the drawing does.
  bool isListNeeded() const;
  // A sentence for each thing that would come to stand beside another row, or to count others.
  std::vector<std::wstring> sentences() const;
  // The first cells of new rows with nothing beside them where others have something.
  CellPlaces bareRows() const;

 private:
  struct Formula {
    int row, column;  // where it stands; the row is below 0 when that is in none of the list's, nor beside
    std::vector<NamedByFormula> named;  // of these
  };

  void readFormulas();
  bool wasFilled(int row) const { return before_[static_cast<std::size_t>(row)].isFilled(); }
  const ListRow& rowNow(int row) const { return now_[static_cast<std::size_t>(moves_.to(row))]; }
  int count() const { return static_cast<int>(before_.size()); }

  bool isOfRow(int row, int column) const;
  bool hasOwn(int row, bool areFormulasMeant) const;
  bool isNamedElsewhere(int row) const;
  bool isLost(int row) const;
  bool comesBesideOthers(int row) const;
  bool goesOnFromAnother(const Formula& formula, const NamedByFormula& named) const;
  bool countsAll(const Formula& formula, const KxCellRange& cells) const;
  bool hasNumber(const ListRow& listed, int row, const Formula& formula, const KxCellRange& cells) const;

  const KxDbTable& table_;
  const RowsBeside& beside_;
  const ListRows &before_, &now_;
  const RowMoves& moves_;
  const std::set<int>& changed_;
  const int top_;
  std::vector<Formula> formulas_;
};
