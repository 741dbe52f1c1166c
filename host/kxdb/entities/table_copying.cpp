/*
 * Copies a range of cells into a range of equal size, and reorders the contents of a cell.
 * copyFrom checks option, ranges and databases before it changes anything, then gives the whole
 * target the source's style and flow direction and calls copyCell for each cell, which also
 * carries over fields and merges.
 */
#include "host/kxdb/drawings.h"
#include "host/kxdb/entities/cell_texts.h"
#include "host/kxdb/entities/table_soundness.h"
#include "host/kxdb/fields/text_field.h"

// Cells that are copied from one table to another.

Kstx::ErrorStatus KxDbTable::copyFrom(const KxDbTable& source, int option, const KxCellRange& from,
                                      const KxCellRange& to) {
  if (option != kCopyCells) return Kstx::eInvalidInput;
  if (!TableSoundness(source.numRows(), source.numColumns()).isInside(from) ||
      !TableSoundness(numRows(), numColumns()).isInside(to) ||
      from.bottomRow - from.topRow != to.bottomRow - to.topRow ||
      from.rightColumn - from.leftColumn != to.rightColumn - to.leftColumn)
    return Kstx::eOutOfRange;
  if (!database() || source.database() != database()) return Kstx::eWrongDatabase;
  const Kstx::ErrorStatus status = beginChange();
  if (status != Kstx::eOk) return status;
  setTableStyle(source.tableStyle());
  setFlowDirection(source.flowDirection());
  for (int i = 0; i <= from.bottomRow - from.topRow; ++i)
    for (int k = 0; k <= from.rightColumn - from.leftColumn; ++k)
      copyCell(source, from.topRow + i, from.leftColumn + k, to.topRow + i, to.leftColumn + k);
  return status;
}

void KxDbTable::copyCell(const KxDbTable& source, int row, int column, int toRow, int toColumn) {
  rows_[toRow].style = source.rows_[row].style;
  columns_[toColumn].style = source.columns_[column].style;
  const KxDbTableCell* found = source.findCell(row, column);
  // Held by value, since found would point into the very cells that changeCell alters if both
  // tables are the same. A cell that isn't stored is copied as a default one.
  const KxDbTableCell copied = found ? *found : KxDbTableCell();
  changeCell(toRow, toColumn, [&](KxDbTableCell& cell) {
    cell.state = copied.state & ~KxDb::kCellLinked;
    cell.style = copied.style;
    cell.dataType = copied.dataType;
    cell.unitType = copied.unitType;
    for (KxDbCellContent content : copied.contents) {
      // A live field is copied for this table, so the two cells don't share one.
      if (const auto* field = liveObject<KxDbField>(content.field))
        content.field = copyField(*field, database(), objectId())->objectId();
      cell.contents.append(content);
    }
  });

  const KxCellRange block = blockAt(source, row, column);
  const KxCellRange here{toRow, toColumn, toRow + block.bottomRow - block.topRow,
                         toColumn + block.rightColumn - block.leftColumn};
  // A merge comes along only with its top left cell, so it is added once. One over rows 2 to 3 and
  // columns 1 to 2, copied to row 7 and column 4, covers rows 7 to 8 and columns 4 to 5.
  if (!source.isMergedCell(row, column) || block.topRow != row || block.leftColumn != column ||
      !TableSoundness(numRows(), numColumns()).isInside(here))
    return;
  // A merge that is already here wins over one that would overlap it.
  for (const KxCellRange& other : merges_)
    if (doRangesMeet(other, here)) return;
  beginShapeChange();
  merges_.append(here);
}

Kstx::ErrorStatus KxDbTable::moveContent(int row, int column, int from, int to) {
  const int count = numContents(row, column);
  if (from < 0 || from >= count || to < 0 || to >= count) return Kstx::eOutOfRange;
  return changeCell(row, column, [&](KxDbTableCell& cell) {
    const KxDbCellContent moved = cell.contents[from];
    // The target index counts after the removal: moving 0 to 2 turns A B C into B C A.
    cell.contents.removeAt(from);
    cell.contents.insertAt(to, moved);
  });
}
