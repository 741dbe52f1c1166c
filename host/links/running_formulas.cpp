#include "host/links/running_formulas.h"

#include <algorithm>

#include "host/kxdb/fields/formula_fields.h"
#include "host/kxdb/fields/moved_cells.h"
#include "kxdb/field.h"

RunningFormulas::RunningFormulas(const KxDbTable& table, int column, int topRow, int bottomRow)
    : column_(column), topRow_(topRow) {
  int row = std::max(topRow, 1);
  while (row <= bottomRow && !goesOn(table, row)) ++row;
  if (row > bottomRow) return;
  first_ = row - 1;
  codes_.emplace_back(formulaOfCell(table, first_, column)->getFieldCode().view());
  for (; row <= bottomRow && goesOn(table, row); ++row)
    codes_.emplace_back(formulaOfCell(table, row, column)->getFieldCode().view());
}

// The first one only begins the row, as =B2 does before =C2+B3.
bool RunningFormulas::goesOn(const KxDbTable& table, int row) const {
  const KxDbField* formula = formulaOfCell(table, row, column_);
  return formula && formulaOfCell(table, row - 1, column_) && namesCell(*formula, row - 1, column_);
}

void RunningFormulas::putBack(KxDbTable& open, const std::vector<int>& to) const {
  const auto begin = to.begin() + std::max(0, first_ - topRow_);
  const auto end = std::min(to.end(), begin + static_cast<std::ptrdiff_t>(codes_.size()));
  if (codes_.empty() || begin >= end) return;
  const int last = topRow_ + *std::max_element(begin, end);
  for (int row = first_; row <= last; ++row) {
    const KxDbField* formula = formulaOfCell(open, row, column_);
    if (!formula) return;
    const std::size_t i = static_cast<std::size_t>(row - first_);
    const std::wstring code =
        i < codes_.size() ? codes_[i] : codeOfCopy(*formulaOfCell(open, row - 1, column_), 1, 0);
    if (const KxDbObjectPointer<KxDbField> field(formula->objectId(), KxDb::kForWrite); field)
      field->rewriteCode(code);
  }
}
