/*
 * Carries out what is asked for in a table: operations on a range of cells, and the editing of one
 * cell in place. Operations run at once, chosen by their code, and changes to the table go through
 * change(), which wraps them in an undo step. Cell edits are queued instead and run one after
 * another by runEdits(). While the editor is open, edited_ names the cell, and other code can use
 * it to store what was typed so far or to go on in another cell.
 */
#include "host/kxcore/table_service.h"

#include <functional>

#include "host/commands/cell_operations.h"
#include "host/host.h"
#include "host/kxcore/system.h"
#include "host/kxcore/undo_step.h"
#include "host/kxdb/cell_writing.h"
#include "host/kxdb/entities/cell_texts.h"
#include "host/kxdb/named_objects.h"
#include "host/kxdb/style_of_table.h"
#include "host/links/link_updates.h"
#include "kxcore/main_frame.h"
#include "kxcore/main_thread.h"
#include "kxcore/print.h"
#include "kxcore/table_editor.h"
#include "kxdb/field.h"
#include "platform/machine/call_log.h"
#include "platform/machine/machine.h"

CVrTableEditor::~CVrTableEditor() = default;

namespace {

using enum CVrTableService::Operation;

// One form for all calls of the service: the table's handle in hexadecimal, the four borders of
// the range, the fragment, then the option, value or code.
void log(const wchar_t* call, const KxDbObjectId& table, const KxCellRange& range, int fragment, int value) {
  Machine::current().calls.add(call, L"%x, %d %d %d %d, %d, %d", table.handle(), range.topRow,
                               range.leftColumn, range.bottomRow, range.rightColumn, fragment, value);
}

// Copies that the text can keep, since what the user makes of them may be thrown away.
void giveFields(KxDbMText& text, KxDbObjectId fieldId) {
  const KxDbObjectPointer<KxDbField> field(fieldId);
  // A cell without a field comes here with an id that opens nothing, and its text stays as it is.
  if (!field) return;
  KxArray<KxDbField*> copies;
  for (const KxDbObjectId& id : field->childIds())
    copies.append(kxdbConvertField(KxDbObjectPointer<KxDbField>(id).get()));
  text.setContents(kxdbGetTextFieldRawCode(field.get()), copies);
}

// What users ask for that isn't there, by its code.
constexpr struct {
  int code;
  const wchar_t* name;
} kMissing[] = {{kEditBorders, L"Setting the borders of cells"},
                {kEditDataFormat, L"Choosing a data format"},
                {kShowProperties, L"Showing the properties of cells"},
                {kMatchCell, L"Matching cells"},
                {kManageCellStyles, L"Managing cell styles"},
                {kCreateCellStyle, L"Creating a cell style"},
                {kOpenLinkFile, L"Opening a linked file"},
                {kSaveCellStyle, L"Saving a cell style"},
                {kUpdateExtraction, L"Updating a data extraction"},
                {kEditExtraction, L"Editing a data extraction"},
                {kShowQuickProperties, L"Showing the quick properties of cells"}};

// What the user is asked for on the command line.
constexpr struct {
  int code;
  void (*change)(KxDbTable& table, const KxCellRange& cells);
} kChanges[] = {
    {kDetachLink, detachLinks},
    {kInsertSum, [](KxDbTable& table, const KxCellRange& cells) { askFormula(table, cells, L"Sum"); }},
    {kInsertAverage,
     [](KxDbTable& table, const KxCellRange& cells) { askFormula(table, cells, L"Average"); }},
    {kInsertCount, [](KxDbTable& table, const KxCellRange& cells) { askFormula(table, cells, L"Count"); }},
    {kInsertCellValue, [](KxDbTable& table, const KxCellRange& cells) { askFormula(table, cells, nullptr); }},
    {kInsertEquation, [](KxDbTable& table, const KxCellRange& cells) { askFormula(table, cells, nullptr); }},
};

// Opens the table for writing, lets make work on it and recomputes it only if something was
// modified. A make that leaves the table as it was, for example because the user gave no answer,
// costs no recomputation.
void change(KxDbObjectId id, const KxCellRange& cells,
            const std::function<void(KxDbTable&, const KxCellRange&)>& make) {
  // Declared before the table pointer, so it is destroyed after it: the table is closed by the
  // time the step ends and brings fields up to date.
  const UndoStep step(id.database(), L"TABLEDIT");
  KxDbObjectPointer<KxDbTable> table(id, KxDb::kForWrite);
  // Looks at the top left cell only; make gets the range as it came.
  if (!table || !table->has(cells.topRow, cells.leftColumn)) return;
  make(*table, cells);
  if (!table->isModified()) return;
  table->recompute(true);
}

}  // namespace

void TableService::insertBlock(const KxDbObjectId& table, const KxCellRange& range, int fragment,
                               int option) {
  log(L"CVrTableService::insertBlock", table, range, fragment, option);
  change(table, range, askCellBlock);
}

void TableService::takeValue(const KxDbObjectId& table, int value) {
  log(L"CVrTableService::takeValue", table, {}, -1, value);
}

void TableService::runOperation(const KxDbObjectId& table, const KxCellRange& range, int fragment, int code) {
  log(L"CVrTableService::runOperation", table, range, fragment, code);
  // An entry in operations replaces the built-in behaviour for its code completely.
  if (const auto found = operations.find(code); found != operations.end()) {
    found->second(table, range);
    return;
  }
  // Filled in by askLink while change() has the table open. The linking itself waits until that
  // step has ended and the table is closed, and then gets a step of its own.
  CellsToLink wanted;
  if (code == kEditLink)
    change(table, range, [&](KxDbTable& open, const KxCellRange& cells) { wanted = askLink(open, cells); });
  // A code found here or in kMissing doesn't return at once; it runs on to the check for links
  // below, which ends the call.
  for (const auto& known : kChanges)
    if (known.code == code) change(table, range, known.change);
  for (const auto& missing : kMissing)
    if (missing.code == code) kxutPrintf(L"%s is not available here.\n", missing.name);
  if (code == kMakeTableStyle || code == kUseTableStyle) {
    const UndoStep step(table.database(), L"TABLESTYLE");
    const KxDbObjectId style =
        code == kMakeTableStyle ? makeStyleOfTable(table) : KxDbObjectPointer<KxDbTable>(table)->tableStyle();
    if (code == kUseTableStyle) table.database()->setTablestyle(style);
    kxutPrintf(code == kUseTableStyle ? L"New tables have the style %s.\n" : L"The new table style is %s.\n",
               nameInDrawing(style));
    return;
  }
  // Lets only link work through. It also ends kEditLink when askLink came back without a link, and
  // codes that nothing above knows.
  if (wanted.link.isNull() && code != kUpdateLink && code != kWriteLink) return;
  const UndoStep step(table.database(), L"DATALINKUPDATE");
  if (!wanted.link.isNull()) return linkCells(wanted);
  exchangeData(linksOf(table, range), code == kWriteLink ? LinkDirection::ToFile : LinkDirection::FromFile);
}

// The key that asked for it comes first.
void TableService::editCell(const KxDbObjectId& table, int row, int column, int fragment, int content,
                            bool typesOver, bool fromKey, bool selectsText) {
  // The request is copied into the queue, so the caller's table id needn't outlive the call.
  // fromKey is kept as atEnd, which the editor gets as its last argument.
  edits_.push_back({table, row, column, fragment, content, typesOver, fromKey, selectsText});
  kxExecuteMainThreadAction([](void* service) { static_cast<TableService*>(service)->runEdits(); }, this,
                            false);
}

// An edit that leads to another cell comes to its own end before that one begins.
void TableService::runEdits() {
  // A request that arrives while an edit is open returns here; the loop already running further up
  // the stack finds it in the queue afterwards. Without this, one editor would open inside
  // another.
  if (isEditing_) return;
  isEditing_ = true;
  while (!edits_.empty()) {
    // Copied before the pop, which destroys the element in the queue.
    const Edit next = edits_.front();
    edits_.pop_front();
    run(next);
  }
  isEditing_ = false;
}

void TableService::run(const Edit& edit) {
  CVrTextEditor* editor = Host::current().system.textEditor();
  KxDbObjectPointer<KxDbTable> table(edit.table);
  // Checked when the edit starts, not when it was asked for, since the table or the cell may have
  // gone while the request waited.
  if (!editor || !table || !table->has(edit.row, edit.column)) return;
  const CellBox box = boxOf(*table, edit.row, edit.column, edit.fragment);
  const auto text = cellText(*table, edit.row, edit.column, edit.content, box);
  giveFields(*text, table->fieldId(edit.row, edit.column, edit.content));
  // Comes after the fields were put in, so that typing over starts from nothing at all.
  if (edit.typesOver) text->setContents({});
  editor->setHostValues(table->margin(edit.row, edit.column, KxDb::kCellMarginTop),
                        table->margin(edit.row, edit.column, KxDb::kCellMarginLeft));
  // Closed before the editor opens, because keepInCell() opens the table for writing while the
  // edit goes on.
  table.close();
  // Set just while the editor is open. editedTable(), editedCell(), keepInCell() and goOnIn()
  // depend on it.
  edited_ = edit;
  constexpr WPARAM kSelectAll = 60111;  // as the key for it does
  // Posted before the editor is called, since that call returns only at the end of the edit; the
  // message waits in the queue until messages are next handled.
  if (edit.selectsText) PostMessageW(kdsw_kstxMainWnd(), WM_COMMAND, kSelectAll, 0);
  const int answer = editor->editTableCell(text.get(), true, true, edit.table, edit.row, edit.column,
                                           edit.fragment, edit.atEnd);
  edited_.reset();
  // The table can have been erased during the edit, so it is looked at again before anything is
  // written.
  if (answer != kTextEdited || edit.table.isErased()) return;

  const UndoStep step(edit.table.database(), L"TABLEDIT");
  write(edit, *text);
}

// Needs edited_ to be set, because the table is taken from it. The new edit is only queued here
// and starts when the present one has returned to runEdits().
void TableService::goOnIn(int row, int column) {
  const KxDbObjectId id = edited_->table;
  int content = 0;
  // Passes over blocks at the start of the cell: block, block, text gives content 2. A cell with
  // nothing but blocks gives the number of its contents, which write() takes as a wish for a new
  // one.
  if (const KxDbObjectPointer<KxDbTable> table(id); table)
    while (content < table->numContents(row, column) &&
           table->contentType(row, column, content) == KxDb::kCellContentBlock)
      ++content;
  editCell(id, row, column, -1, content, false, false, true);
}

void TableService::write(const Edit& edit, const KxDbMText& text) {
  const KxDbObjectPointer<KxDbTable> table(edit.table, KxDb::kForWrite);
  if (!table) return;
  // A content number beyond the last one, such as 0 in an empty cell, makes a new content.
  const int content = edit.content < table->numContents(edit.row, edit.column)
                          ? edit.content
                          : table->createContent(edit.row, edit.column, -1);
  writeText(*table, edit.row, edit.column, content, text, text.contents());
  table->growRows(edit.row, edit.row);
}

bool TableService::keepInCell(const KxDbMText& text) const {
  // Writes without ending the edit: edited_ stays set, so this can be called again with later
  // text.
  if (edited_) write(*edited_, text);
  return edited_.has_value();
}
