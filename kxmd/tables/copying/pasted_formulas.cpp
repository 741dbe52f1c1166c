#include "tables/copying/pasted_formulas.h"

#include <algorithm>

#include "access/local_message.h"
#include "kxcore/print.h"
#include "kxdb/cell_names.h"
#include "kxdb/field.h"
#include "kxdb/open.h"
#include "tables/cells/cell_queries.h"
#include "tables/copying/cell_locks.h"
#include "tables/copying/copy_record.h"

CutCells cutCells;

bool areCutCells() {
  KxString clipDrawing, wholeTable;
  TableCellRange range;
  return !cutCells.table.isNull() && readTableCopyRecord(clipDrawing, wholeTable, range) &&
         clipDrawing == cutCells.clipDrawing;
}

bool areMovedCells(const KxDbTable& table, const TableCellRange& from) {
  KxString clipDrawing, wholeTable;
  TableCellRange range;
  return cutCells.table == table.objectId() && isRangeInsideTable(from, table) &&
         readTableCopyRecord(clipDrawing, wholeTable, range) && clipDrawing == cutCells.clipDrawing &&
         normalizedCellRange(table, range) == from &&
         !forEachCellInRange(from, [&](const TableCellRange& cell) {
           return table.numContents(cell.topRow, cell.leftColumn) > 0;
         });
}

namespace {

bool holdsFormula(KxDbObjectId id) {
  const KxDbObjectPointer<KxDbField> field(id);
  if (!field) return false;
  const KxArray<KxDbObjectId> children = field->childIds();
  return field->evaluatorId() == L"AcExpr" || std::any_of(children.begin(), children.end(), holdsFormula);
}

}  // namespace

bool holdsFormula(const KxDbTable& table, int row, int column) {
  return holdsFormula(table.fieldId(row, column));
}

void tellOfOtherResults(const KxDbTable& source, const KxDbTable& target, const TableCellRange& from,
                        const TableCellRange& selected) {
  const int rows = from.bottomRow - from.topRow, columns = from.rightColumn - from.leftColumn;
  const TableCellRange pasted = rows == 0 && columns == 0
                                    ? selected
                                    : TableCellRange{selected.topRow, selected.leftColumn,
                                                     selected.topRow + rows, selected.leftColumn + columns};
  KxString cells;
  for (int row = pasted.topRow; row <= pasted.bottomRow; ++row)
    for (int column = pasted.leftColumn; column <= pasted.rightColumn; ++column) {
      const int fromRow = from.topRow + std::min(row - pasted.topRow, rows),
                fromColumn = from.leftColumn + std::min(column - pasted.leftColumn, columns);
      if (target.cellState(row, column) & kContentLockBits || !holdsFormula(target, row, column) ||
          !holdsFormula(source, fromRow, fromColumn) ||
          target.textString(row, column) == source.textString(fromRow, fromColumn))
        continue;
      if (!cells.isEmpty()) cells += L", ";
      cells += cellName(row, column).c_str();
    }
  if (cells.isEmpty()) return;
  kxutPrintf(messageText(35150,
                         L"\nPasted formulas name cells that hold something else here, and have other "
                         L"results than before: %s\n"),
             cells);
}
