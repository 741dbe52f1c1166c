#include "access/extras.h"
#include "access/local_message.h"
#include "access/modeless_operation.h"
#include "access/working_drawing.h"
#include "clipboard/copy/copy_clipboard_command.h"
#include "clipboard/paste/paste_clipboard_command.h"
#include "kxcore/main_window.h"
#include "kxcore/menu_macro.h"
#include "kxcore/system.h"
#include "kxcore/text_editor.h"
#include "kxdb/field.h"
#include "kxdb/mtext.h"
#include "tables/copying/cell_fields.h"
#include "tables/copying/cell_locks.h"
#include "tables/copying/copy_record.h"
#include "tables/editor/content_dialog.h"
#include "tables/editor/message_filter.h"
#include "tables/editor/table_editor.h"
#include "tables/overlay/overlay_drawable.h"
#include "win/dialog.h"

// What the selected cells hold.

namespace {

// Puts the clipboard's text into each block. False when it has none.
bool pasteText(KxDbTable& table, const TableCellRange& range) {
  CVrTextEditor* editor = CVrSystem::instance()->textEditor();
  bool isPasted = editor != nullptr;
  if (!isPasted) return false;
  forEachRangeBlock(table, range, [&](const TableCellRange& block) {
    KxDbMText text;
    text.setDatabaseDefaults(table.database());
    text.setTextStyle(table.textStyle(block.topRow, block.leftColumn));
    text.setTextHeight(table.textHeight(block.topRow, block.leftColumn));
    isPasted = editor->pasteIntoMText(&text) == 0 && !text.contents().isEmpty();
    if (isPasted) setCellText(table, block.topRow, block.leftColumn, text);
    return isPasted;
  });
  return isPasted;
}

}  // namespace

void KxEdTableInplaceEditor::copyTo(CellCopyMode mode) {
  KxDbDatabase* drawing = workingDrawing();
  if (drawing && tableId_.isValid()) {
    CCopyClipboardCommand copy(*drawing);
    copyTableCellsToClipboard(copy, tableId_, mode);
  }
  if (mode == CellCopyMode::Cut)
    if (const KxDbObjectPointer<KxDbTable> table = openToChange(); table) updateFields(*table);
  refreshToolbar();
  afterOperation();
  refresh();
}

void KxEdTableInplaceEditor::copyCells() { copyTo(CellCopyMode::Copy); }
void KxEdTableInplaceEditor::cutCells() { copyTo(CellCopyMode::Cut); }

// A text first, then whatever else the clipboard has.
void KxEdTableInplaceEditor::pasteCells() {
  KxDbObjectPointer<KxDbTable> table = openToChange();
  if (!table || rangeHasLockedCells(*table, range_, true)) return;
  bool isPasted = pasteText(*table, range_);
  if (isPasted) tellLeftOutCells(*table, normalizedCellRange(*table, range_));
  table.close();
  KxDbDatabase* drawing = workingDrawing();
  if (!isPasted && drawing) {
    pastedFromCopyRecord = false;
    isPasted = CPasteClipboardCommand(*drawing).pasteIntoTableCell(tableId_);
    pastedFromCopyRecord = false;
  }
  if (table = isPasted ? openToChange() : KxDbObjectPointer<KxDbTable>(); table) {
    updateFields(*table);
    redrawSelection(*table, true);
  }
  table.close();
  refreshToolbar();
  afterOperation();
}

void KxEdTableInplaceEditor::deleteAllContents(bool fromKeyboard) {
  const ModelessOperation step(fromKeyboard ? KxString(L"TABLEDIT")
                                            : messageText(45240, L"Delete Cell Contents"));
  KxDbObjectPointer<KxDbTable> table = openToChange();
  if (!table) return;
  bool isAnyFree = false;
  forEachRangeBlock(*table, range_, [&](const TableCellRange& block) {
    if (table->cellState(block.topRow, block.leftColumn) & kContentLockBits) return true;
    isAnyFree = true;
    forEachCellInRange(block, [&](const TableCellRange& cell) {
      if (table->numContents(cell.topRow, cell.leftColumn) > 0)
        table->deleteContent(cell.topRow, cell.leftColumn);
      return false;
    });
    return true;
  });
  if (isAnyFree) updateFields(*table);
  redrawSelection(*table, true);
  table.close();
  if (!isAnyFree) printLockedCell();
  afterOperation();
}

void KxEdTableInplaceEditor::deleteContentAt(int content) {
  const KxDbObjectPointer<KxDbTable> table = openToChange();
  if (!table || content < 0 || content >= table->numContents(range_.topRow, range_.leftColumn)) return;
  table->deleteContent(range_.topRow, range_.leftColumn, content);
  updateFields(*table);
}

bool KxEdTableInplaceEditor::canManageContent() const {
  const KxDbObjectPointer<KxDbTable> table(tableId_);
  const int row = range_.topRow, column = range_.leftColumn;
  return table && table->has(row, column) && table->isContentEditable(row, column) &&
         blockAt(*table, row, column) == range_ && table->numContents(row, column) > 1;
}

void KxEdTableInplaceEditor::manageContent(CWnd* dialogParent) {
  if (refusesChange()) return;
  const ModelessOperation step(messageText(45146, L"Manage cell content"));
  const SuspendedTableHook suspended;
  CKxTableContentMgrDlg dialog(dialogParent, tableId_, range_.topRow, range_.leftColumn);
  if (dialog.DoModal() != IDOK) return;
  refresh();
  updateToolbar();
}

void KxEdTableInplaceEditor::runRecentInput(int index) {
  if (index < 0 || index >= recentInputs_.length()) return;
  const KxString input = recentInputs_[index];
  if (CKxTableMsgFilter* filter = CKxTableMsgFilter::current(); filter && !filter->isSuspended)
    filter->endTableEdit(true);
  kxedSendCommand(input + L"\n");
}

namespace {

// While the user chooses a field, the drawing has no menus.
bool isRightButtonDown(MSG* message) { return message->message == WM_RBUTTONDOWN; }

class WithoutRightButton {
 public:
  WithoutRightButton() { CVrSystem::instance()->vrMessageFilters()->add(isRightButtonDown); }
  ~WithoutRightButton() { CVrSystem::instance()->vrMessageFilters()->remove(isRightButtonDown); }
  WithoutRightButton(const WithoutRightButton&) = delete;
  WithoutRightButton& operator=(const WithoutRightButton&) = delete;
};

}  // namespace

// The text around a field stays. Of several fields in a cell each is edited in the text.
void KxEdTableInplaceEditor::editField() {
  KxDbObjectPointer<KxDbTable> table(hasUnsetSide(range_) ? KxDbObjectId() : tableId_);
  CVrTextEditor* editor = CVrSystem::instance()->textEditor();
  if (!table || !editor) return;
  if (cellState() & kContentLockBits) return printLockedCell();
  const KxDbObjectId id = table->fieldId(range_.topRow, range_.leftColumn,
                                         firstTextContentIndex(tableId_, range_.topRow, range_.leftColumn));
  table.close();

  KxString code = kNothingAroundField;
  KxDbObjectPointer<KxDbField> present;
  if (id.isValid()) {
    const KxDbObjectPointer<KxDbField> parent(id);
    if (!parent) return;
    if (parent->childCount() > 1) {
      if (editCellText(false, false) == kDone) cancelEdit();
      return;
    }
    if (parent->childCount() == 1) {
      code = kxdbGetTextFieldRawCode(parent.get());
      present = KxDbObjectPointer<KxDbField>(parent->childIds()[0]);
    }
  }
  KxDbField* field = present.get();
  {
    const SuspendedTableHook suspended;
    const WithoutRightButton withoutMenus;
    if (editor->editField(field, tableId_, true) != 0) return;
  }
  present.close();
  const KxDbObjectId parent = makeCellFieldParent(field, code);
  if (table = openToChange(); table) {
    setCellField(parent, *table, range_);
    updateFields(*table);
    tellLeftOutCells(*table, normalizedCellRange(*table, range_));
  }
  table.close();
  refresh();
  updateToolbar();
}
