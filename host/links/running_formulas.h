#pragma once

#include <string>
#include <vector>

#include "kxdb/table.h"

// Formulas of a column that each go on from the row above, such as running totals. They belong to their rows,
// whichever parts stand there.
class RunningFormulas {
 public:
  RunningFormulas(const KxDbTable& table, int column, int topRow, int bottomRow);
  bool isEmpty() const { return codes_.empty(); }

  // To be called when the rows have moved; each is given where it is now, or a negative number.
  void putBack(KxDbTable& open, const std::vector<int>& to) const;

 private:
  bool goesOn(const KxDbTable& table, int row) const;

  int column_, topRow_, first_ = 0;
  std::vector<std::wstring> codes_;  // from the first row on
};
