#include "tables/cells/cell_queries.h"

#include <algorithm>

#include "access/host_access.h"
#include "access/variables.h"
#include "kxcore/documents.h"
#include "kxcore/input_history.h"

bool isRangeInsideTable(const TableCellRange& range, const KxDbTable& table) {
  return range.topRow <= range.bottomRow && range.leftColumn <= range.rightColumn &&
         table.has(range.topRow, range.leftColumn) && table.has(range.bottomRow, range.rightColumn);
}

bool forEachCellInRange(const TableCellRange& range, const TableRangeVisitor& visitor) {
  if (range.topRow < 0 || range.leftColumn < 0) return false;
  bool isAny = false;
  for (int row = range.topRow; row <= range.bottomRow; ++row)
    for (int column = range.leftColumn; column <= range.rightColumn; ++column)
      isAny = visitor({row, column, row, column}) || isAny;
  return isAny;
}

bool collectCellLinkRange(const KxDbTable& table, const TableCellRange& cell, TableCellRanges* links) {
  if (!table.getDataLink(cell.topRow, cell.leftColumn).isValid()) return false;
  const TableCellRange range = table.getDataLinkRange(cell.topRow, cell.leftColumn);
  if (links && isRangeInsideTable(range, table)) appendUniqueRange(*links, range);
  return true;
}

namespace {

// Whether a link of cells in the lines also reaches the one beside them.
bool reachesBeside(const KxDbTable& table, const TableCellRange& lines, const TableCellRange& beside) {
  if (!isRangeInsideTable(beside, table)) return false;
  TableCellRanges links;
  forEachCellInRange(lines,
                     [&](const TableCellRange& cell) { return collectCellLinkRange(table, cell, &links); });
  for (const TableCellRange& link : links)
    if (link.topRow <= beside.bottomRow && beside.topRow <= link.bottomRow &&
        link.leftColumn <= beside.rightColumn && beside.leftColumn <= link.rightColumn)
      return true;
  return false;
}

}  // namespace

bool linkSpansRowBeside(const KxDbTable& table, const TableCellRange& range, bool before) {
  if (hasUnsetSide(range)) return false;
  const int row = before ? range.topRow - 1 : range.bottomRow + 1, last = table.numColumns() - 1;
  return reachesBeside(table, {range.topRow, 0, range.bottomRow, last}, {row, 0, row, last});
}

bool linkSpansColumnBeside(const KxDbTable& table, const TableCellRange& range, bool before) {
  if (hasUnsetSide(range)) return false;
  const int column = before ? range.leftColumn - 1 : range.rightColumn + 1, last = table.numRows() - 1;
  return reachesBeside(table, {0, range.leftColumn, last, range.rightColumn}, {0, column, last, column});
}

bool tableRangeHasLinkedCell(KxDbObjectId tableId, const TableCellRange& range) {
  const KxDbObjectPointer<KxDbTable> table(hasUnsetSide(range) ? KxDbObjectId() : tableId);
  if (!table) return false;
  for (int row = range.topRow; row <= range.bottomRow; ++row)
    for (int column = range.leftColumn; column <= range.rightColumn; ++column) {
      const TableCellRange block = blockAt(*table, row, column);
      const bool isFirst = block.topRow == row && block.leftColumn == column;
      if (isFirst && collectCellLinkRange(*table, block, nullptr)) return true;
      if (!isFirst) column = block.rightColumn;
    }
  return false;
}

bool collectRangeLinkRanges(const KxDbTable& table, const TableCellRange& range, TableLinkRanges& links) {
  links.clear();
  if (!isRangeInsideTable(range, table)) return false;
  forEachCellInRange(range, [&](const TableCellRange& cell) {
    const KxDbObjectId link = table.getDataLink(cell.topRow, cell.leftColumn);
    if (!link.isValid()) return false;
    TableCellRange fed = table.getDataLinkRange(cell.topRow, cell.leftColumn);
    if (!isRangeInsideTable(fed, table)) {
      // The file has more than the table: what the table shows of it counts, once.
      fed.bottomRow = std::min(fed.bottomRow, table.numRows() - 1);
      fed.rightColumn = std::min(fed.rightColumn, table.numColumns() - 1);
      if (links.contains(link) || !isRangeInsideTable(fed, table)) return false;
    }
    appendUniqueRange(links[link], fed);
    return true;
  });
  return !links.empty();
}

int recentInputCount() {
  constexpr int kNotInMenus = 4;
  if (integerVariable(L"INPUTHISTORYMODE").value_or(0) & kNotInMenus) return 0;
  CVrDocContext* context = documentViewContext();
  const CVrInputHistory* history = context ? context->inputHistory() : nullptr;
  return history ? history->count() : 0;
}
