#include "tables/cells/cell_ranges.h"

#include <algorithm>

#include "tables/cells/table_breaks.h"

namespace {

// Widens a range until it cuts no merged block, and asks for each cell only once.
class RangeGrowth {
 public:
  RangeGrowth(const KxDbTable& table, TableCellRange& range) : table_(table), range_(range) {}

  void run() {
    TableCellRange done = range_;
    scan(done);
    while (done != range_) {
      const TableCellRange wanted = range_;
      scan({wanted.topRow, wanted.leftColumn, done.topRow - 1, wanted.rightColumn});
      scan({done.bottomRow + 1, wanted.leftColumn, wanted.bottomRow, wanted.rightColumn});
      scan({done.topRow, wanted.leftColumn, done.bottomRow, done.leftColumn - 1});
      scan({done.topRow, done.rightColumn + 1, done.bottomRow, wanted.rightColumn});
      done = wanted;
    }
  }

 private:
  void scan(const TableCellRange& part) {
    for (int row = part.topRow; row <= part.bottomRow; ++row)
      for (int column = part.leftColumn; column <= part.rightColumn; ++column) {
        TableCellRange block;
        if (!table_.isMergedCell(row, column, &block.topRow, &block.bottomRow, &block.leftColumn,
                                 &block.rightColumn))
          continue;
        range_ = unionCellRanges(range_, block);
        column = block.rightColumn;
      }
  }

  const KxDbTable& table_;
  TableCellRange& range_;
};

TableCellRange withAllSides(TableCellRange range) {
  if (range.bottomRow != -1 && range.rightColumn != -1) return range;
  return {range.topRow, range.leftColumn, range.topRow, range.leftColumn};
}

}  // namespace

bool hasUnsetSide(const TableCellRange& range) {
  return range.topRow < 0 || range.leftColumn < 0 || range.bottomRow < 0 || range.rightColumn < 0;
}

bool normalizeCellRange(const KxDbTable& table, TableCellRange& range) {
  const int rows = table.numRows(), columns = table.numColumns();
  TableCellRange result = range;
  if (result.leftColumn < 0 || result.leftColumn >= columns) result.leftColumn = 0;
  if (result.topRow < 0 || result.topRow >= rows) result.topRow = 0;
  result.rightColumn = std::min(std::max(result.rightColumn, result.leftColumn), columns - 1);
  result.bottomRow = std::min(std::max(result.bottomRow, result.topRow), rows - 1);
  RangeGrowth(table, result).run();
  const bool isChanged = result != range;
  range = result;
  return isChanged;
}

TableCellRange normalizedCellRange(const KxDbTable& table, TableCellRange range) {
  normalizeCellRange(table, range);
  return range;
}

TableCellRange unionCellRanges(const TableCellRange& a, const TableCellRange& b) {
  if (a == b) return a;
  const TableCellRange first = withAllSides(a), second = withAllSides(b);
  return {std::min(first.topRow, second.topRow), std::min(first.leftColumn, second.leftColumn),
          std::max(first.bottomRow, second.bottomRow), std::max(first.rightColumn, second.rightColumn)};
}

TableCellRange extendCellRange(const KxDbTable& table, const TableCellRange& anchor,
                               const TableCellRange& other, int& fragment) {
  if (anchor == other) return anchor;
  TableCellRange result = unionCellRanges(anchor, other);
  if (fragment < 0) return result;
  const TableBreaks breaks(table);
  if (fragment >= breaks.count()) fragment = 0;
  const KxArray<int>& own = breaks.fragments[fragment];
  const KxArray<int> top = breaks.topLabelsOf(fragment), bottom = breaks.bottomLabelsOf(fragment);

  const TableCellRange from = withAllSides(anchor), to = withAllSides(other);
  const auto isWithin = [](const KxArray<int>& rows, const TableCellRange& range) {
    return !rows.isEmpty() && range.topRow >= *rows.begin() && range.bottomRow <= rows.last();
  };
  const int lower = std::max(from.bottomRow, to.bottomRow);
  const bool startsInTop = !top.isEmpty() && to.topRow >= *top.begin() && to.topRow <= top.last();
  if (isWithin(own, from)) {
    if (isWithin(own, to))
      result.bottomRow = lower;
    else if (startsInTop)
      result.bottomRow = top.last();
    else if (isWithin(bottom, to))
      result.bottomRow = own.last();
    else
      result.bottomRow = from.bottomRow > to.bottomRow ? from.bottomRow : own.last();
  } else if (isWithin(top, from)) {
    result.bottomRow = isWithin(top, to) ? lower : top.last();
  } else if (isWithin(bottom, from)) {
    result.bottomRow = startsInTop ? top.last() : isWithin(bottom, to) ? lower : own.last();
  }
  return result;
}

TableCellRange blockAt(const KxDbTable& table, int row, int column) {
  TableCellRange block{row, column, row, column};
  table.isMergedCell(row, column, &block.topRow, &block.bottomRow, &block.leftColumn, &block.rightColumn);
  return block;
}

void forEachRangeBlock(const KxDbTable& table, const TableCellRange& range,
                       const TableRangeVisitor& visitor) {
  const TableCellRange whole = normalizedCellRange(table, range);
  for (int row = whole.topRow; row <= whole.bottomRow; ++row)
    for (int column = whole.leftColumn; column <= whole.rightColumn; ++column) {
      const TableCellRange block = blockAt(table, row, column);
      const bool isFirst = block.topRow == row && block.leftColumn == column;
      if (isFirst && !visitor(block)) return;
      column = block.rightColumn;
    }
}

void collectRangeBlocks(const KxDbTable& table, TableCellRanges& blocks, const TableCellRange& range) {
  const TableCellRange all{0, 0, table.numRows() - 1, table.numColumns() - 1};
  forEachRangeBlock(table, range == TableCellRange() ? all : range, [&](const TableCellRange& block) {
    blocks.append(block);
    return true;
  });
}

bool collectMergedBlock(const KxDbTable& table, const TableCellRange& cell, TableCellRanges* blocks) {
  if (!table.isMergedCell(cell.topRow, cell.leftColumn)) return false;
  if (blocks) appendUniqueRange(*blocks, blockAt(table, cell.topRow, cell.leftColumn));
  return true;
}

void appendUniqueRange(TableCellRanges& ranges, const TableCellRange& range) {
  const bool isKnown = std::any_of(ranges.begin(), ranges.end(), [&](const TableCellRange& known) {
    return isKxCellRangeSame(known, range);
  });
  if (!isKnown) ranges.append(range);
}
