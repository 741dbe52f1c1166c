/*
 * Pastes into the selected cells of a table, by the kind of entity that arrives. Texts and OLE
 * objects go through pasteText, which writes the same text into each selected block; a block
 * reference has to hold exactly one table and goes through pasteRecordedCells. That one tries to
 * fill the selection from a single cell, then to paste the range at the selection's first cell,
 * and afterwards repairs fields and evaluates them. Targets are checked for size and locks before
 * a cell is written.
 */
#include "tables/copying/cell_paste.h"

#include <algorithm>

#include "access/clipboard_access.h"
#include "access/clipboard_text.h"
#include "access/extras.h"
#include "clipboard/clip_manager.h"
#include "kxdb/block.h"
#include "kxdb/mtext.h"
#include "kxdb/ole_frame.h"
#include "tables/cells/cell_queries.h"
#include "tables/copying/cell_copy.h"
#include "tables/copying/cell_fields.h"
#include "tables/copying/cell_locks.h"
#include "tables/copying/copied_cells.h"
#include "tables/copying/copy_record.h"
#include "tables/copying/paste_messages.h"
#include "tables/copying/pasted_formulas.h"
#include "win/clipboard_formats.h"

// --- the clipboard

bool canPasteIntoCells() {
  // The clipboard is open only within this statement, so it is closed again before the clip
  // manager is asked. Windows also offers CF_TEXT when a program has put only Unicode text there.
  if (const ClipboardAccess clipboard(nullptr); clipboard && clipboard.read(CF_TEXT)) return true;
  const ClipManager* manager = getClipManager();
  const std::optional<ClipDrawing> drawing = manager ? manager->drawing() : std::nullopt;
  return drawing && drawing->contentKind != ClipDrawing::kLayouts && !drawing->path.isEmpty();
}

// --- cells

namespace {

// More than one cell, whether the range is a merged block or a selection.
bool isBlock(const TableCellRange& range) {
  return range.topRow != range.bottomRow || range.leftColumn != range.rightColumn;
}

struct Place {
  int row, column;
};

// Where a copied cell goes.
Place targetOf(const TableCellRange& from, const TableCellRange& selected, int row, int column) {
  // The offset from the first copied cell is kept: with a source from row 2, column 1 and a
  // selection from row 5, column 4, the cell at 3, 2 goes to 6, 5.
  return {selected.topRow + row - from.topRow, selected.leftColumn + column - from.leftColumn};
}

// Whether a merged block of the target would be cut.
bool cutsTargetBlock(const KxDbTable& source, const KxDbTable& target, int row, int column, Place to) {
  // A merged target block is whole only if it lies within the source's block, moved to the target.
  // A source block of rows 2 to 3 that goes three rows down covers 5 to 6: in the same columns, a
  // target block of rows 5 to 6 fits, and one of 5 to 7 is cut.
  const TableCellRange there = blockAt(target, to.row, to.column);
  if (!isBlock(there)) return false;
  const TableCellRange here = blockAt(source, row, column);
  const int rows = to.row - row, columns = to.column - column;
  return there.topRow < here.topRow + rows || there.leftColumn < here.leftColumn + columns ||
         there.bottomRow > here.bottomRow + rows || there.rightColumn > here.rightColumn + columns;
}

void unmergeBlockAt(KxDbTable& table, Place at) {
  // Any cell of the block will do, since the whole block is looked up and taken apart. A single
  // cell is left as it is.
  const TableCellRange block = blockAt(table, at.row, at.column);
  if (isBlock(block)) table.unmergeCells(block.topRow, block.bottomRow, block.leftColumn, block.rightColumn);
}

}  // namespace

bool checkPasteTarget(const KxDbTable& source, const KxDbTable& target, const TableCellRange& from,
                      const TableCellRange& selected) {
  const int rows = from.bottomRow - from.topRow, columns = from.rightColumn - from.leftColumn;
  const TableCellRange covered{selected.topRow, selected.leftColumn, selected.topRow + rows,
                               selected.leftColumn + columns};
  // The bounds come first, because the lookup of blocks needs cells that exist in the target.
  const bool conflicts =
      !isRangeInsideTable(covered, target) || forEachCellInRange(from, [&](const TableCellRange& cell) {
        return cutsTargetBlock(source, target, cell.topRow, cell.leftColumn,
                               targetOf(from, selected, cell.topRow, cell.leftColumn));
      });
  if (conflicts) showRangeOverlapMessage();
  // Locks count in the selection as well as in the covered cells: two rows by two columns pasted
  // on a selection of one row by three columns check two rows by three. After a conflict they
  // aren't looked up, so the user gets one message.
  return !conflicts && !rangeHasLockedCells(target, unionCellRanges(covered, selected), true);
}

bool pasteCellRange(const KxDbTable& source, KxDbTable& target, const TableCellRange& from,
                    const TableCellRange& selected) {
  if (!checkPasteTarget(source, target, from, selected)) return false;
  forEachCellInRange(from, [&](const TableCellRange& cell) {
    const int row = cell.topRow, column = cell.leftColumn;
    const Place to = targetOf(from, selected, row, column);
    // Looked up anew for each cell, because copying the first cell of a merged block also merges
    // the target. The block's other cells then find themselves covered and are skipped, which
    // keeps them from being written over it.
    const TableCellRange there = blockAt(target, to.row, to.column);
    const bool isCovered = there.topRow != to.row || there.leftColumn != to.column;
    const bool isMerged = isBlock(blockAt(source, row, column));
    if (target.cellState(to.row, to.column) & kContentLockBits || (isMerged && isCovered)) return true;
    // A single cell needs a target of its own, so a block that is in its way is taken apart before
    // the copy.
    if (!isMerged) unmergeBlockAt(target, to);
    copyTableCell(source, target, row, column, to.row, to.column);
    return true;
  });
  target.recompute(true);
  return true;
}

bool fillSelectionFromCell(const KxDbTable& source, KxDbTable& target, const TableCellRange& from,
                           const TableCellRange& selected) {
  // Only one unmerged cell on a selection of several is a fill. False hands everything else to
  // pasteCellRange.
  if (isBlock(from) || !isBlock(selected) || isBlock(blockAt(source, from.topRow, from.leftColumn)))
    return false;
  if (rangeHasLockedCells(target, selected, true)) return true;
  forEachCellInRange(selected, [&](const TableCellRange& cell) {
    unmergeBlockAt(target, {cell.topRow, cell.leftColumn});
    copyTableCell(source, target, from.topRow, from.leftColumn, cell.topRow, cell.leftColumn);
    return true;
  });
  target.recompute(true);
  return true;
}

// --- what was pasted

namespace {

// The table that the block consists of; null when there is anything else in it.
KxDbObjectId soleTableOf(const KxDbBlockReference& reference) {
  const KxDbObjectPointer<KxDbBlockTableRecord> block(reference.blockTableRecord());
  const KxArray<KxDbObjectId> entities = block ? block->entityIds() : KxArray<KxDbObjectId>();
  // The class must be exactly that of the table. It is read from the id, without opening the
  // entity.
  const bool isTable = entities.length() == 1 && entities[0].objectClass() == KxDbTable::desc();
  return isTable ? entities[0] : KxDbObjectId();
}

void pasteRecordedCells(const KxDbBlockReference& reference, KxDbTable& table, TableCellRange from) {
  const KxDbObjectPointer<KxDbTable> source(soleTableOf(reference));
  // The recorded range may not fit the table that arrived, so it is checked before it is
  // normalized and used to read cells.
  if (!source || !isRangeInsideTable(from, *source)) return;
  normalizeCellRange(*source, from);
  const TableCellRange selected = table.getSubSelection();
  // With 10 rows and a selection from row 8, two rows are left: a source of two rows passes (2 <=
  // 1 is false), one of three is refused (2 <= 2).
  if (table.numRows() - selected.topRow <= from.bottomRow - from.topRow ||
      table.numColumns() - selected.leftColumn <= from.rightColumn - from.leftColumn) {
    showRangeMismatchMessage();
    return;
  }
  // Has to be asked before anything is pasted: the new cells may overlap the old place, which
  // would then no longer be empty.
  const KxDbObjectId movedFrom = copiedCells.tableOfMovedCells(table, from);
  if (!fillSelectionFromCell(*source, table, from, selected) &&
      !pasteCellRange(*source, table, from, selected))
    return;
  // The fields exist in the target only after the paste, and they need their objects back before
  // they are evaluated below.
  copiedCells.restoreFields(table, from, selected);
  const bool areCut = copiedCells.areCutOnClipboard();
  const bool haveMoved = movedFrom.isValid() && movedFrom.database() == table.database();
  if (!haveMoved) shiftCopiedFormulas(*source, table, from, selected);
  if (movedFrom.isValid())
    followMovedCells(movedFrom, from, table, selected.topRow - from.topRow,
                     selected.leftColumn - from.leftColumn, movedFields(*source, table, from, selected));
  kxdbEvaluateTableFields(table);
  if (areCut) tellOfOtherResults(*source, table, from, selected);
  // As large as the source, from the first selected cell. The union with the selection also takes
  // in a fill, where one source cell went into many.
  const TableCellRange pasted{selected.topRow, selected.leftColumn,
                              selected.topRow + from.bottomRow - from.topRow,
                              selected.leftColumn + from.rightColumn - from.leftColumn};
  tellLeftOutCells(table, unionCellRanges(pasted, selected));
}

void pasteText(const KxDbMText& text, KxDbTable& table) {
  const TableCellRange selected = table.getSubSelection();
  if (text.contents().isEmpty() || rangeHasLockedCells(table, selected, true)) return;
  // A merged block is written once, in its first cell.
  forEachRangeBlock(table, selected, [&](const TableCellRange& block) {
    setCellText(table, block.topRow, block.leftColumn, text);
    return true;
  });
  tellLeftOutCells(table, normalizedCellRange(table, selected));
}

}  // namespace

void pasteIntoTableSelection(const KxDbEntity& pasted, KxDbTable& table, const TableCellRange& source) {
  if (hasUnsetSide(table.getSubSelection())) return;
  if (pasted.isKindOf(KxDbBlockReference::desc())) {
    // The mark is used up here, so one copy record serves one paste. A block that comes without it
    // is ignored.
    if (std::exchange(pastedFromCopyRecord, false))
      pasteRecordedCells(static_cast<const KxDbBlockReference&>(pasted), table, source);
  } else if (pasted.isKindOf(KxDbMText::desc())) {
    pasteText(static_cast<const KxDbMText&>(pasted), table);
  } else if (pasted.isKindOf(KxDbOle2Frame::desc())) {
    // The text comes from the clipboard, not from the frame. If there is none, the text stays
    // empty and pasteText leaves the table alone.
    KxDbMText read;
    KxString contents;
    if (getClipboardText(contents)) read.setContents(contents);
    pasteText(read, table);
  }
}
