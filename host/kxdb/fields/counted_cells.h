#pragma once

#include <algorithm>
#include <vector>

#include "kxdb/table.h"

// What formulas take a cell for.
struct CountedCell {
  enum class Kind : char { Unasked, Failed, Text, Number, Length };
  // Before its decimals, or else between thousands.
  enum class Signs : char { Unasked, None, Points, Commas, PointDecimals, CommaDecimals };

  double number = 0;
  int row = 0;
  Kind kind = Kind::Unasked;
  Signs signs = Signs::Unasked;
};

// The cells of a table that have contents. Those of many sums are kept by columns, so that each is asked only
// once.
class CountedCells {
 public:
  explicit CountedCells(const KxDbTable& table) : table_(table) {}

  // By rows, and in each row by columns.
  template <typename Visit>
  void visit(const KxCellRange& range, const Visit& visit) {
    if (isWorthKeeping(range))
      visitKept(range, visit);
    else
      visitAnew(range, visit);
  }

 private:
  using Column = std::vector<CountedCell>;

  bool isWorthKeeping(const KxCellRange& range);
  void keep();

  template <typename Visit>
  void visitAnew(const KxCellRange& range, const Visit& visit) const {
    const KxArray<KxDbTableCell>& cells = table_.cells();
    for (int row = range.topRow; row <= range.bottomRow; ++row)
      for (auto cell = cells.from(row, range.leftColumn);
           cell != cells.end() && cell->row == row && cell->column <= range.rightColumn; ++cell) {
        CountedCell counted{.row = row};
        if (!cell->contents.isEmpty()) visit(counted, cell->column);
      }
  }

  template <typename Visit>
  void visitKept(const KxCellRange& range, const Visit& visit) {
    struct Part {
      int column;
      Column::iterator next, end;
    };
    std::vector<Part> parts;
    const auto isAbove = [](const CountedCell& cell, int row) { return cell.row < row; };
    for (int column = range.leftColumn; column <= range.rightColumn; ++column) {
      Column& cells = columns_[static_cast<std::size_t>(column)];
      const auto first = std::lower_bound(cells.begin(), cells.end(), range.topRow, isAbove);
      parts.push_back({column, first, std::lower_bound(first, cells.end(), range.bottomRow + 1, isAbove)});
    }
    if (parts.size() == 1)
      for (auto cell = parts[0].next; cell != parts[0].end; ++cell) visit(*cell, parts[0].column);
    else
      for (int row = range.topRow; row <= range.bottomRow; ++row)
        for (Part& part : parts)
          if (part.next != part.end && part.next->row == row) visit(*part.next++, part.column);
  }

  const KxDbTable& table_;
  std::vector<Column> columns_;  // none before it is worth that
  double visited_ = 0;
};
