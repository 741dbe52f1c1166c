/*
 * Registers one filter object as a reactor with the document manager, the layout manager and the
 * drawings, and answers what they report. A change of document or layout ends the table selection
 * at once. Changes to objects set isDirty, and onIdle later brings the tips, the indicators and
 * the edited table up to date in a single pass. The isSelecting_ flag keeps that pass from being
 * triggered again by the selection changes it makes itself.
 */
#include "tables/editor/message_filter.h"

#include "access/current_document.h"
#include "access/host_access.h"
#include "access/scoped_value.h"
#include "kxcore/main_frame.h"
#include "kxcore/system.h"
#include "kxdb/data_link.h"
#include "kxdb/database.h"
#include "tables/editor/selected_tables.h"
#include "tables/editor/table_editor.h"
#include "tables/overlay/indicators.h"

namespace {

KxDbDatabase* drawingOf(KxApDocument* document) { return document ? document->documentDatabase() : nullptr; }

}  // namespace

void CKxTableMsgFilter::install() {
  if (!current_) current_ = new CKxTableMsgFilter;
}

// current_ is null before the destructor runs. A getDragCorner that is still waiting compares
// current() with its own pointer, and so learns that its object is gone.
void CKxTableMsgFilter::withdraw() { delete std::exchange(current_, nullptr); }

CKxTableMsgFilter::CKxTableMsgFilter() {
  if (KxApDocManager* documents = vrDocumentServices()) documents->addReactor(this);
  if (KxDbLayoutManager* layouts = CVrSystem::instance()->vrLayoutManager()) layouts->addReactor(this);
  // One drawing is attached here. Others get the reactor in documentActivated when the user comes
  // to them.
  if (const KxDbDatabase* drawing = drawingOf(currentDocument())) drawing->addReactor(this);
}

CKxTableMsgFilter::~CKxTableMsgFilter() {
  // If a press is still waiting for its other corner, this posts an answer so that the prompt can
  // return. The point itself doesn't matter, as getDragCorner gives up once current() has changed.
  endDrag({});
  if (KxDbLayoutManager* layouts = CVrSystem::instance()->vrLayoutManager()) layouts->removeReactor(this);
  KxApDocManager* documents = vrDocumentServices();
  if (!documents) return;
  documents->removeReactor(this);
  // Drawings keep the reactor after the user leaves them, so the open documents are gone through,
  // not just the current one.
  for (auto each = documents->documentIterator(); !each->done(); each->next())
    if (const KxDbDatabase* drawing = drawingOf(each->document())) drawing->removeReactor(this);
}

void CKxTableMsgFilter::endTableSelection() {
  if (CVrTableEditor* editor = CVrSystem::instance()->tableEditor()) {
    if (editor->isEditing()) editor->endEdit();
    editor->setTableId(KxDbObjectId());
  }
  isEditActive = false;
}

void CKxTableMsgFilter::endTableEdit(bool deselects) {
  if (KxEdTableInplaceEditor* editor = KxEdTableInplaceEditor::current()) {
    if (editor->tableId().isValid()) editor->deselectsOnEnd = deselects;
    editor->endEdit();
  }
  isEditActive = false;
}

void CKxTableMsgFilter::watchSelectedTables() {
  if (isSelecting_) return;
  isDirty = true;
  const KxArray<KxDbObjectId> tables = wholeSelectedTables();
  for (const KxDbObjectId& table : tables) watchedTables.watch(table);
  const CVrTableEditor* editor = CVrSystem::instance()->tableEditor();
  // With no table selected as a whole, the one in the editor is watched instead, for instance when
  // some of its cells are selected.
  if (tables.isEmpty() && editor) watchedTables.watch(editor->tableId());
}

void CKxTableMsgFilter::documentToBeDestroyed(KxApDocument* document) {
  if (const KxDbDatabase* drawing = drawingOf(document)) drawing->removeReactor(this);
  endTableSelection();
  indicators.hide();
  watchedTables.releaseAll();
}

void CKxTableMsgFilter::documentActivated(KxApDocument*) {
  if (const KxDbDatabase* drawing = drawingOf(currentDocument())) {
    // Taking the reactor off first keeps a drawing that is activated again from holding it twice.
    drawing->removeReactor(this);
    drawing->addReactor(this);
    watchSelectedTables();
  }
  if (CVrTableEditor* editor = CVrSystem::instance()->tableEditor()) editor->setLastTableId(KxDbObjectId());
}

void CKxTableMsgFilter::objectModified(const KxDbDatabase*, const KxDbObject* object) {
  isDirty = true;
  KxEdTableInplaceEditor* editor = KxEdTableInplaceEditor::current();
  if (editor && object->isKindOf(KxDbDataLink::desc())) editor->refreshDataLinkCache();
}

void CKxTableMsgFilter::objectErased(const KxDbDatabase*, const KxDbObject* object, bool isErased) {
  isDirty = true;
  // The notification also comes when an erasure is undone, with isErased false. The table then
  // stays watched.
  if (isErased) watchedTables.release(*object);
}

void CKxTableMsgFilter::objectUnAppended(const KxDbDatabase*, const KxDbObject* object) {
  isDirty = true;
  watchedTables.release(*object);
}

void CKxTableMsgFilter::onIdle() {
  KxEdTableInplaceEditor* editor = KxEdTableInplaceEditor::current();
  // isDirty is left set on this return, so the work is put off to a later idle time and not lost.
  if (!isDirty || isSuspended || (editor && editor->isServiceBusy)) return;
  // Cleared before the work: a change reported while it runs sets the flag again and gets its own
  // pass.
  isDirty = false;
  const ScopedValue selecting(isSelecting_, true);
  watchedTables.deleteReleased();
  tips.setTables(wholeSelectedTables());
  const KxDbObjectId labelled = indicators.drawable.tableId;
  // The indicators stay with their table while it is selected. Otherwise a null id is passed on.
  showIndicatorsOf(selectedTables().contains(labelled) ? labelled : KxDbObjectId(), indicators);
  if (!editor) return;
  if (editor->isEditing()) showEditedTable(*editor);
  // isEditing is asked again because showEditedTable may just have ended the edit.
  if ((editor->isEditing() || !editor->tableId().isNull()) && selectedTables().isEmpty()) endTableSelection();
}

void CKxTableMsgFilter::showEditedTable(KxEdTableInplaceEditor& editor) {
  const KxDbObjectId table = editor.tableId();
  if (table.isErased()) {
    editor.deselectsOnEnd = true;
    editor.endEdit();
    isEditActive = false;
    return;
  }
  editor.keepSelectionInside();
  editor.afterOperation();
}

void focusDrawingView() {
  CWnd* view = kxedGetKstxDwgView();
  if (!view) return;
  view->SetFocus();
  view->Invalidate(FALSE);
}
