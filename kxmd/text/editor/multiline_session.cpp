/*
 * Runs an edit of a multiline text or a table cell from loading to writing back. The text is
 * copied into a model, the user or the clipboard changes that model, and the text itself is
 * written only at the end, after it has been reopened. Objects of other kinds go to the registered
 * handlers, and an external editor takes the place of the session where one is set. While a
 * session is running, further edits are refused.
 */
#include "access/annotation.h"
#include "access/clipboard_text.h"
#include "access/resource_scope.h"
#include "kxcore/documents.h"
#include "kxcore/frame_services.h"
#include "kxdb/dimension.h"
#include "text/editor/drawables.h"
#include "text/editor/edited_object.h"
#include "text/editor/external_editor.h"
#include "text/editor/inplace_editor.h"
#include "text/editor/session.h"
#include "text/editor/view_scopes.h"
#include "text/editor/visible_text.h"
#include "text/model/contents_text.h"
#include "text/model/pasted_text.h"
#include "text/model/tolerance.h"
#include "text/view/input_session.h"
#include "win/window.h"

// Edits of multiline texts and of the cells of tables.

namespace {

void loadModel(InplaceSession& session, const KxDbMText& text) {
  // The scale has to be known before the annotation factor is worked out at the end.
  if (isAnnotative(&text)) session.objectScale = getObjectAnnotationScale(&text);
  session.model = std::make_unique<TextEditor>();
  session.model->editorCallback = &session;
  session.model->loadFromMText(text, PercentSigns::Escape, session.isTableCell);
  session.updateAnnotationFactor();
}

void findLists(InplaceSession& session) {
  session.numbering = std::make_unique<TextEditorNumbering>(*session.model);
  // The numbering exists even when it is switched off; only the search for lists is left out.
  if (session.isNumberingDisabled()) return;
  session.numbering->detectAllLists(LabelSeparator::Tab);
  session.model->commit();
  session.model->cursor().syncInsertionAttributes();
}

// What the user sees nothing of doesn't take the place of a text.
bool isEmptied(const TextEditor& model) {
  // Percent signs are unescaped and trailing breaks dropped first, so that contents of nothing but
  // breaks and format codes count as empty.
  KxString contents = unescapePercentSigns(rawContents(*model.mtext()), 0);
  trimTrailingBreaks(model, contents);
  return isOnlyFormatCodes(contents.view());
}

void writeBack(const TextEditor& model, KxDbMText& text) {
  copyMTextProperties(*model.mtext(), text, false, text.normal().z < -kTolerance);
  // Undoes the escaping with which the model was loaded; the two have to go together.
  copyMTextContentsWithFields(*model.mtext(), text, PercentSigns::Unescape, &model);
}

}  // namespace

int KxEdInplaceTextEditor::editObject(KxDbObjectId id, KxDbEntity* entity, bool flag) {
  if (!entity || !id.isValid() || session_) return kTextNotEdited;
  if (!isHostDocumentIdle()) return kTextEdited;
  if (auto* dimension = KxDbDimension::cast(entity))
    if (const auto program = externalEditor()) return runExternalEditor(*program, *dimension), kTextEdited;
  // The first handler that takes the object decides the result, so their order matters.
  for (TextEditHandler* handler : editHandlers_)
    if (const int result = handler->editObject(*this, id, *entity, flag);
        result != TextEditHandler::kNotTaken)
      return result;
  return kTextNotEdited;
}

int KxEdInplaceTextEditor::editTableCell(KxDbMText* text, bool commitEmpty, bool tableCellMode,
                                         const KxDbObjectId& table, int row, int column, int fragment,
                                         bool caretAtEnd) {
  // Checked here as well, before the cell is noted, so that a refused call doesn't overwrite the
  // cell of the running edit.
  if (session_) return kTextNotEdited;
  editedCell_ = {table, {row, column, fragment}};
  const int result = editMText(text, commitEmpty, tableCellMode, caretAtEnd);
  editedCell_ = {};
  return result;
}

int KxEdInplaceTextEditor::editMText(KxDbMText* text, bool commitEmpty, bool tableCellMode, bool caretAtEnd) {
  if (!text || session_) return kTextNotEdited;
  exitKey_ = -1;
  endsCellEditing_ = true;
  if (!isHostDocumentIdle()) return kTextEdited;
  if (const auto program = externalEditor()) {
    // A text without an object id is new, so it may come back empty.
    runExternalEditor(*program, *text, commitEmpty || text->objectId().isNull());
    return kTextEdited;
  }

  const ResourceModuleScope resources;
  InplaceSession session(*this, InplaceSession::Multiline);
  session.isTableCell = tableCellMode;
  loadModel(session, *text);
  if (!session.model->isLoaded()) return kTextNotEdited;

  const VisibleChanges changes;
  // The guards around here end in reverse order when the function returns, so moving one changes
  // what is still in force when the others end.
  EditedObject edited(*text);
  const ViewEditingMode mode;
  session.display.placeInitialCaret(false);
  addDrawables(session);
  if (!tableCellMode) findLists(session);
  session.updateStackControl();
  session.undoStack = std::make_unique<InplaceUndoStack>(session);
  session.tip.create(CWnd::FromHandle(session.drawingView));
  // Refers to the text and the session, so it can be called only while this function runs.
  session.writeTyped = [&](KxArray<KxDbEntity*>& newTexts) {
    writeForCopy(*text, newTexts, [&](KxDbMText& target) { writeBack(*session.model, target); });
  };
  session.show();
  if (caretAtEnd)
    session.model->setSelectionRange(session.model->lastParagraphEnd(), session.model->lastParagraphEnd(),
                                     SelectionNotice::RefreshAndSyncAttributes);
  // Comes after the caret is placed, so selecting the whole cell wins. The wish holds for one
  // cell: it is cleared as it is read, but only by an edit in a table.
  if (session.isInTable() && std::exchange(selectsNextCell_, false))
    session.model->setSelectionRange(session.model->startLocation(), session.model->lastParagraphEnd(),
                                     SelectionNotice::RefreshAndSyncAttributes);
  session.runInput();

  // Emptying a text in the drawing doesn't count as an edit unless the caller allows it; the user
  // is told and the old words stay.
  const bool losesWords =
      session.modified && !commitEmpty && edited.isInDrawing() && isEmptied(*session.model);
  // Reopening stands first, so it happens even when nothing was modified.
  if (!edited.reopen() || !session.modified) return kTextNotEdited;
  if (losesWords) {
    tellOfKeptWords();
    return kTextNotEdited;
  }
  session.model->foldUnicodeEscapes();
  writeBack(*session.model, *text);
  return kTextEdited;
}

// Pastes without showing an editor or waiting for input. What the model can't take is tried as
// plain text, and the exit code tells whether either worked.
int KxEdInplaceTextEditor::pasteIntoMText(KxDbMText* text) {
  if (!text || session_) return kTextNotEdited;
  exitKey_ = -1;
  endsCellEditing_ = true;
  InplaceSession session(*this, InplaceSession::Multiline);
  loadModel(session, *text);
  if (!session.model->isLoaded()) return kTextNotEdited;

  EditedObject edited(*text);
  session.display.placeInitialCaret(false);
  SetFocus(session.drawingView);
  const bool isPasted = session.model->pasteFromClipboard(session.drawingView, PasteMode::Everything, false);
  if (isPasted) session.model->commitContents();
  KxString plain;
  const bool isPlain = !isPasted && getClipboardText(plain);
  exitCode_ = isPasted || isPlain ? InplaceSession::kDone : InplaceSession::kNotPasted;
  if (!edited.reopen() || exitCode_ != InplaceSession::kDone) return kTextNotEdited;
  if (isPlain) {
    // Plain text goes straight behind the contents, past the model, which is therefore not written
    // back here.
    text->setContents(text->contents() + plain.view());
    return kTextEdited;
  }
  // A text not yet in the drawing and without columns gets no fixed height.
  if (!edited.isInDrawing() && session.model->mtext()->getColumnType() == KxDbMText::kNoColumns)
    session.model->mtext()->setHeight(0);
  session.model->foldUnicodeEscapes();
  writeBack(*session.model, *text);
  return kTextEdited;
}
