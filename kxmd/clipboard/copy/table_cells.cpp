#include "clipboard/copy/base_point.h"
#include "clipboard/copy/copied_drawing.h"
#include "clipboard/copy/copy_clipboard_command.h"
#include "kxcore/coordinates.h"
#include "kxcore/drawing_operations.h"
#include "kxcore/system.h"
#include "kxcore/table_editor.h"
#include "tables/cells/cell_queries.h"
#include "tables/copying/cell_locks.h"
#include "tables/copying/copied_cells.h"
#include "tables/copying/copied_table.h"
#include "tables/copying/copy_record.h"
#include "tables/editor/message_filter.h"
#include "win/files.h"

namespace {

// The cells that are selected in a table, which the table editor has when it edits that. It gets them back.
class KeptTableSelection {
 public:
  explicit KeptTableSelection(KxDbObjectId copied) {
    if (const CVrTableEditor* editor = CVrSystem::instance()->tableEditor()) {
      table_ = editor->tableId();
      range_ = editor->getRange();
    }
    if (const KxDbObjectPointer<KxDbTable> table(copied); table) selected = table->getSubSelection();
  }
  ~KeptTableSelection() {
    CVrTableEditor* editor = CVrSystem::instance()->tableEditor();
    if (!table_.isValid() || !editor || editor->tableId().isValid()) return;
    editor->setTableId(table_);
    editor->setRange(range_);
    if (const KxDbObjectPointer<KxDbTable> table(table_, KxDb::kForWrite); table)
      table->setSubSelection(selected);
  }
  KeptTableSelection(const KeptTableSelection&) = delete;
  KeptTableSelection& operator=(const KeptTableSelection&) = delete;

  TableCellRange selected;

 private:
  KxDbObjectId table_;
  TableCellRange range_;
};

KxGePoint3d basePointOf(const KxDbDatabase& drawing, KxDbObjectId table) {
  KxGePoint3d corner;
  return getTableCornerPoint(table, corner) ? kxdbWcs2Ucs(corner)
                                            : selectionBasePoint(&drawing, {table}, true);
}

// The whole table, from which other tables take the cells with all that belongs to them.
bool writeTableReplaceDrawing(const KxDbDatabase& drawing, KxDbObjectId table, const KxString& clipDrawing,
                              const TableCellRange& range) {
  KxDbObjectId whole;
  const KxString path = newReplaceDrawing();
  if (path.isEmpty() || !copyTableSubSelection(table, whole, false)) return false;
  const auto copied = makeCopiedDrawing(drawing, {whole}, basePointOf(drawing, whole));
  if (copied && kxedWriteDrawing(*copied, path) == Kstx::eOk &&
      writeTableCopyRecord(clipDrawing, path, range))
    return true;
  DeleteFileW(path);
  return false;
}

// Locked cells keep what they have.
void emptyCells(KxDbObjectId id, const TableCellRange& range) {
  const KxDbObjectPointer<KxDbTable> table(hasUnsetSide(range) ? KxDbObjectId() : id, KxDb::kForWrite);
  if (!table) return;
  forEachCellInRange(normalizedCellRange(*table, range), [&](const TableCellRange& cell) {
    if (!(table->cellState(cell.topRow, cell.leftColumn) & kContentLockBits))
      table->deleteContent(cell.topRow, cell.leftColumn);
    return true;
  });
}

// The editor still gets the messages that are for its cells, whatever the copying has done to their choice.
void keepCellEditing(const TableCellRange& selected) {
  CKxTableMsgFilter* filter = CKxTableMsgFilter::current();
  if (filter && !hasUnsetSide(selected)) filter->isEditActive = true;
}

}  // namespace

bool copyTableCellsToClipboard(CCopyClipboardCommand& copy, KxDbObjectId table, CellCopyMode mode) {
  if (!table.isValid()) return false;
  const KeptTableSelection before(table);
  bool canPasteCells = false;
  KxString path;
  {
    const TemporaryTableCopies copies(table);
    KxDbObjectId cells;
    if (!copyTableSubSelection(table, cells, true) ||
        !copy.writeToClipboard({cells}, basePointOf(copy.database, cells), path, true))
      return false;
    canPasteCells = writeTableReplaceDrawing(copy.database, table, path, before.selected);
  }
  copiedCells = {table, before.selected, path};
  keepCellEditing(before.selected);
  if (mode == CellCopyMode::Copy) return true;
  if (canPasteCells) {
    copiedCells.setCut();
    emptyCells(table, before.selected);
  }
  return canPasteCells;
}
