#include "host/links/running_formulas.h"

#include <algorithm>

#include "host/kxdb/fields/formula_fields.h"
#include "host/kxdb/fields/moved_cells.h"
#include "kxdb/field.h"

RunningFormulas::RunningFormulas(const KxDbTable& table, int column, int topRow, int bottomRow)
    : column_(column), topRow_(topRow) {
  int row = topRow;
  while (row <= bottomRow && !goesOn(table, row)) ++row;
  if (row > bottomRow) return;
  first_ = std::max(row - 1, topRow);  // what stands above the rows doesn't move with them
  for (row = first_; row == first_ || (row <= bottomRow && goesOn(table, row)); ++row)
    codes_.emplace_back(soleFieldOf(table, row, column)->getFieldCode().view());
}

// The first one only begins the row, as =B2 does before =C2+B3.
bool RunningFormulas::goesOn(const KxDbTable& table, int row) const {
  const KxDbField* formula = soleFieldOf(table, row, column_);
  return formula && soleFieldOf(table, row - 1, column_) && namesCell(*formula, row - 1, column_);
}

void RunningFormulas::putBack(KxDbTable& open, const std::vector<int>& to) const {
  if (codes_.empty()) return;
  const auto begin = to.begin() + (first_ - topRow_);
  const int last = topRow_ + *std::max_element(begin, begin + static_cast<std::ptrdiff_t>(codes_.size()));
  for (int row = first_; row <= last; ++row) {
    const KxDbField* formula = soleFieldOf(open, row, column_);
    if (!formula) return;
    const std::size_t i = static_cast<std::size_t>(row - first_);
    const std::wstring code =
        i < codes_.size() ? codes_[i] : codeOfCopy(*soleFieldOf(open, row - 1, column_), 1, 0);
    if (const KxDbObjectPointer<KxDbField> field(formula->objectId(), KxDb::kForWrite); field)
      field->rewriteCode(code);
  }
}
