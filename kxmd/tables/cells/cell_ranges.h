#pragma once

#include <functional>

#include "kxdb/table.h"

// A bottom or right side of -1 makes a range the single cell in its upper left corner. A normalised range
// lies inside the table and cuts no merged block.
using TableCellRange = KxCellRange;
using TableCellRanges = KxArray<TableCellRange>;

// Answers false to end the walk.
using TableRangeVisitor = std::function<bool(const TableCellRange& range)>;

bool hasUnsetSide(const TableCellRange& range);

// Answers whether the range had to be changed.
bool normalizeCellRange(const KxDbTable& table, TableCellRange& range);
TableCellRange normalizedCellRange(const KxDbTable& table, TableCellRange range);

TableCellRange unionCellRanges(const TableCellRange& a, const TableCellRange& b);
// From an anchor to another range, inside the rows of a fragment to which the anchor belongs. A negative
// index stands for a table that isn't broken; one that doesn't exist becomes 0.
TableCellRange extendCellRange(const KxDbTable& table, const TableCellRange& anchor,
                               const TableCellRange& other, int& fragment);

// The merged block that holds the cell, or the cell alone.
TableCellRange blockAt(const KxDbTable& table, int row, int column);
// Each merged block once, and each other cell, of the normalised range.
void forEachRangeBlock(const KxDbTable& table, const TableCellRange& range, const TableRangeVisitor& visitor);
// The same as a list; of the whole table when no side of the range is set.
void collectRangeBlocks(const KxDbTable& table, TableCellRanges& blocks, const TableCellRange& range);
// Answers whether the cell is merged.
bool collectMergedBlock(const KxDbTable& table, const TableCellRange& cell, TableCellRanges* blocks);
void appendUniqueRange(TableCellRanges& ranges, const TableCellRange& range);
