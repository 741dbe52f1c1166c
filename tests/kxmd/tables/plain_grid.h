/*
 * A slow but simple model of a table, which tests change beside the real one and then compare with
 * it. Cells carry numbers only; the rectangle of a merged block is not stored but found by
 * searching the grid for cells with the same number. Changes therefore set numbers, texts and
 * rows, and erasing and merging end in tidy(), which removes what has lost its meaning. The two
 * functions at the end draw random numbers and ranges from the engine of the test.
 */
#pragma once

#include <algorithm>
#include <utility>
#include <vector>

#include "tables/cells/range_operations.h"
#include "tests/support/random_numbers.h"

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
    // Counts from 0 without gaps, which partCount() relies on and tidy() restores.
    int part = 0;
    bool isTopLabel = false;
    bool isBottomLabel = false;
  };

  int rowCount() const { return static_cast<int>(rows.size()); }
  // Taken from the first row, so there must be one, and all rows must be equally long.
  int columnCount() const { return static_cast<int>(rows[0].cells.size()); }
  const Row& row(int r) const { return rows[static_cast<std::size_t>(r)]; }
  Cell& at(int r, int c) { return rows[static_cast<std::size_t>(r)].cells[static_cast<std::size_t>(c)]; }
  const Cell& at(int r, int c) const { return row(r).cells[static_cast<std::size_t>(c)]; }

  template <typename Visit>
  void forEach(const KxCellRange& range, Visit visit) {
    for (int r = range.topRow; r <= range.bottomRow; ++r)
      for (int c = range.leftColumn; c <= range.rightColumn; ++c) visit(at(r, c));
  }
  // Also serves as a plain loop: a test that returns false throughout sees every cell, row by row.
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
    // Zero means no block, so without this line all unmerged cells would count as one.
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
    // Growing for one block can cut another, so passes repeat until one adds nothing. With blocks
    // (0,0)-(1,0) and (1,1)-(1,2), the range (0,0)-(0,1) first grows to row 1 and then to column
    // 2.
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
    // With three parts, a top label of part 0 is shown in 0, 1 and 2, and so is a bottom label of
    // part 2.
    const Row& shown = row(r);
    return shown.part == part || (shown.isTopLabel && part > 0) ||
           (shown.isBottomLabel && part < partCount() - 1);
  }

  // --- changes, as those of a table

  // What stands between two cells belongs to whatever both belong to.
  static Cell between(const Cell& like, const Cell* before, const Cell* after) {
    Cell added;
    // At the edge of the table one neighbour is null, and the new cell joins nothing.
    if (before && after && before->block == after->block) added.block = before->block;
    if (before && after && before->link == after->link) added.link = before->link;
    // The lock of a linked cell passes on only if the new cell is in a link too.
    added.isLocked = like.isLocked && (like.link == 0 || added.link != 0);
    return added;
  }
  void insertRows(int at, int like, int count) {
    // The copy passes on the part and the label flags; its cells are all replaced, without text.
    Row added = row(like);
    for (int c = 0; c < columnCount(); ++c)
      added.cells[static_cast<std::size_t>(c)] =
          between(this->at(like, c), at > 0 ? &this->at(at - 1, c) : nullptr,
                  at < rowCount() ? &this->at(at, c) : nullptr);
    rows.insert(rows.begin() + at, static_cast<std::size_t>(count), added);
  }
  void insertColumns(int at, int like, int count) {
    for (Row& row : rows) {
      const auto cell = [&](int c) { return &row.cells[static_cast<std::size_t>(c)]; };
      // Made before the insertion, which may move the cells that the pointers lead to.
      const Cell added = between(*cell(like), at > 0 ? cell(at - 1) : nullptr,
                                 at < static_cast<int>(row.cells.size()) ? cell(at) : nullptr);
      row.cells.insert(row.cells.begin() + at, static_cast<std::size_t>(count), added);
    }
  }
  // What a merged block shows goes on to the first cell that is left of it.
  void eraseRows(int first, int last) {
    // Must come before the erasing, while the row numbers still hold. If a block has rows 2 to 5
    // and rows 1 to 3 go, its text moves from row 2 to row 4, which then becomes row 1.
    any(all(), [&](int r, int c) {
      if (r >= first && r <= last && isFirstOfBlock(r, c) && block(r, c).bottomRow > last)
        at(last + 1, c).text = at(r, c).text;
      return false;
    });
    // At least one row has to remain, because tidy() asks for the column count.
    rows.erase(rows.begin() + first, rows.begin() + last + 1);
    tidy();
  }
  void eraseColumns(int first, int last) {
    any(all(), [&](int r, int c) {
      if (c >= first && c <= last && isFirstOfBlock(r, c) && block(r, c).rightColumn > last)
        at(r, last + 1).text = at(r, c).text;
      return false;
    });
    for (Row& row : rows) row.cells.erase(row.cells.begin() + first, row.cells.begin() + last + 1);
    tidy();
  }
  // Parts are numbered anew, and blocks of one cell are none.
  void tidy() {
    int part = -1, last = -1;
    // Here last keeps the old number of the row before: parts 0, 2, 2, 3 become 0, 1, 1, 2.
    for (Row& row : rows) {
      if (row.part != last) ++part;
      last = std::exchange(row.part, part);
    }
    if (part == 0)
      for (Row& row : rows) row.isTopLabel = row.isBottomLabel = false;
    any(all(), [&](int r, int c) {
      if (block(r, c) == KxCellRange{r, c, r, c}) at(r, c).block = 0;
      return false;
    });
  }
  // All cells of the whole range, those of each row, or those of each column. The first texts stay.
  void merge(const KxCellRange& whole, CellMerge way) {
    // Above all numbers in use, so that new blocks cannot join with old ones.
    int next = 1;
    any(all(), [&](int r, int c) {
      next = std::max(next, at(r, c).block + 1);
      return false;
    });
    for (int r = whole.topRow; r <= whole.bottomRow; ++r)
      for (int c = whole.leftColumn; c <= whole.rightColumn; ++c) {
        // With next at 4, merging rows 2 and 3 by rows gives them the numbers 6 and 7.
        at(r, c).block = next + (way == CellMerge::All ? 0 : way == CellMerge::ByRows ? r : c);
        if (!isFirstOfMerge(whole, way, r, c)) at(r, c).text.clear();
      }
    tidy();
  }
  static bool isFirstOfMerge(const KxCellRange& whole, CellMerge way, int r, int c) {
    return (r == whole.topRow || way == CellMerge::ByRows) &&
           (c == whole.leftColumn || way == CellMerge::ByColumns);
  }
  void unmerge(const KxCellRange& range) {
    // Clears whole blocks, also where they reach out of the range.
    for (int r = range.topRow; r <= range.bottomRow; ++r)
      for (int c = range.leftColumn; c <= range.rightColumn; ++c)
        forEach(block(r, c), [](Cell& cell) { cell.block = 0; });
  }

  std::vector<Row> rows{{{{}}}};
  bool isOnLockedLayer = false;
};

// From 0 to count - 1; count must be above zero.
inline int randomBelow(RandomNumbers& engine, int count) {
  return static_cast<int>(engine() % static_cast<unsigned>(count));
}

inline KxCellRange randomRange(RandomNumbers& engine, const PlainGrid& grid) {
  // At most four rows and four columns, cut off at the border. The range may cut blocks, so
  // callers widen it with whole().
  const int top = randomBelow(engine, grid.rowCount()), left = randomBelow(engine, grid.columnCount());
  return {top, left, top + randomBelow(engine, std::min(grid.rowCount() - top, 4)),
          left + randomBelow(engine, std::min(grid.columnCount() - left, 4))};
}
