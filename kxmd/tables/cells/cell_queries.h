#pragma once

#include <map>

#include "tables/cells/cell_ranges.h"

// By data links, each range once.
using TableLinkRanges = std::map<KxDbObjectId, TableCellRanges>;

bool isRangeInsideTable(const TableCellRange& range, const KxDbTable& table);

// Visits every single cell, whatever the visitor answers; true when it ever answered true.
bool forEachCellInRange(const TableCellRange& range, const TableRangeVisitor& visitor);

// Whether the cell is linked; the range that its link feeds goes into the list.
bool collectCellLinkRange(const KxDbTable& table, const TableCellRange& cell, TableCellRanges* links);

// Whether a row or a column that is inserted beside the range would lie within a link that feeds cells of it.
bool linkSpansRowBeside(const KxDbTable& table, const TableCellRange& range, bool before);
bool linkSpansColumnBeside(const KxDbTable& table, const TableCellRange& range, bool before);

bool tableRangeHasLinkedCell(KxDbObjectId tableId, const TableCellRange& range);
// False when no cell is linked.
bool collectRangeLinkRanges(const KxDbTable& table, const TableCellRange& range, TableLinkRanges& links);

// How many of the user's earlier inputs menus may offer.
int recentInputCount();

// The tables that are shown at the point or just beside it; the last one lies on top.
KxArray<KxDbObjectId> tablesNear(const KxGePoint3d& point);
// Whether the table is the one that the user sees at the point, of several that lie there.
bool isTableFirstAtPoint(const KxGePoint3d& point, KxDbObjectId tableId);
// Whether it lies below all others there.
bool isTableFirstAmongAtPoint(const KxGePoint3d& point, KxDbObjectId tableId);

// What a colour looks like on the drawing's background, with red in the low byte.
std::uint32_t displayRgbOfColor(const KxCmColor& color);
