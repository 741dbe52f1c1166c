#pragma once

#include <algorithm>
#include <random>
#include <vector>

#include "tables/cells/cell_ranges.h"

// A table as plainly as it can be: every cell says to which block and to which link it belongs.
struct PlainGrid {
  struct Cell {
    int block = 0;  // 0 for none
    int link = 0;
    bool isLocked = false;
    std::wstring text;
  };
  struct Row {
    std::vector<Cell> cells;
    int part = 0;
    bool isTopLabel = false;
    bool isBottomLabel = false;
  };

  int rowCount() const { return static_cast<int>(rows.size()); }
  int columnCount() const { return static_cast<int>(rows[0].cells.size()); }
  const Row& row(int r) const { return rows[static_cast<std::size_t>(r)]; }
  Cell& at(int r, int c) { return rows[static_cast<std::size_t>(r)].cells[static_cast<std::size_t>(c)]; }
  const Cell& at(int r, int c) const { return row(r).cells[static_cast<std::size_t>(c)]; }

  template <typename Visit>
  void forEach(const KxCellRange& range, Visit visit) {
    for (int r = range.topRow; r <= range.bottomRow; ++r)
      for (int c = range.leftColumn; c <= range.rightColumn; ++c) visit(at(r, c));
  }
  template <typename Test>
  bool any(const KxCellRange& range, Test test) const {
    for (int r = range.topRow; r <= range.bottomRow; ++r)
      for (int c = range.leftColumn; c <= range.rightColumn; ++c)
        if (test(r, c)) return true;
    return false;
  }

  KxCellRange all() const { return {0, 0, rowCount() - 1, columnCount() - 1}; }
  // Around all cells that have the same number there.
  KxCellRange around(int r, int c, int Cell::*number) const {
    KxCellRange range{r, c, r, c};
    if (at(r, c).*number == 0) return range;
    any(all(), [&](int y, int x) {
      if (at(y, x).*number == at(r, c).*number) range = unionCellRanges(range, {y, x, y, x});
      return false;
    });
    return range;
  }
  KxCellRange block(int r, int c) const { return around(r, c, &Cell::block); }
  bool isFirstOfBlock(int r, int c) const {
    const KxCellRange own = block(r, c);
    return own.topRow == r && own.leftColumn == c;
  }

  // Until no block reaches over its border.
  KxCellRange whole(KxCellRange range) const {
    for (KxCellRange before; before != range;) {
      before = range;
      any(before, [&](int r, int c) {
        range = unionCellRanges(range, block(r, c));
        return false;
      });
    }
    return range;
  }

  int partCount() const {
    return 1 + std::max_element(rows.begin(), rows.end(), [](const Row& a, const Row& b) {
                 return a.part < b.part;
               })->part;
  }
  bool isShownIn(int part, int r) const {
    const Row& shown = row(r);
    return shown.part == part || (shown.isTopLabel && part > 0) ||
           (shown.isBottomLabel && part < partCount() - 1);
  }

  std::vector<Row> rows{{{{}}}};
};

inline int randomBelow(std::mt19937& engine, int count) {
  return static_cast<int>(engine() % static_cast<unsigned>(count));
}

inline KxCellRange randomRange(std::mt19937& engine, const PlainGrid& grid) {
  const int top = randomBelow(engine, grid.rowCount()), left = randomBelow(engine, grid.columnCount());
  return {top, left, top + randomBelow(engine, std::min(grid.rowCount() - top, 4)),
          left + randomBelow(engine, std::min(grid.columnCount() - left, 4))};
}
