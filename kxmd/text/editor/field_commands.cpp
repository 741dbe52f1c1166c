#include "kxcore/print.h"
#include "kxdb/services.h"
#include "text/editor/commands.h"
#include "text/editor/inplace_editor.h"
#include "text/editor/plain_text.h"
#include "text/editor/session.h"
#include "text/editor/undo_scope.h"

namespace {

// Null unless exactly one field is selected.
TextEditorFragment* selectedField(InplaceSession& session) {
  const TextEditor& model = *session.model;
  if (model.isSelectionEmpty() || !model.isSelectionSingleField()) return nullptr;
  const TextEditorLocation start = std::min(model.anchor(), model.active());
  return (start.getFragment() ? start : start.next(LineEnds::Skip)).getFragment();
}

void replaceSelection(InplaceSession& session, const TextEditorFragment& by, const KxString& text) {
  TextEditor& model = *session.model;
  endFormatCopy(session);
  session.undoStack->push(InplaceUndo::Field);
  const InplaceUndoScope scope(session, InplaceUndoScope::Around, true);
  if (by.attributes()) model.cursor().insertionAttributes = *by.attributes();
  model.deleteSelection();
  insertPlainText(model, text.view());
  model.commitContents();
}

}  // namespace

// Where the dialog for fields joins in, for the selected one or a new one.
void InplaceCommands::editField(InplaceSession&, unsigned) {
  kxutPrintf(L"The dialog for fields is not available yet.\n");
}

void InplaceCommands::updateField(InplaceSession& session, unsigned) {
  TextEditorFragment* fragment = selectedField(session);
  if (!fragment || !fragment->field()) return;
  endFormatCopy(session);
  session.undoStack->push(InplaceUndo::Field);
  {
    const InplaceUndoScope scope(session, InplaceUndoScope::Around, true);
    fragment->field()->evaluate(32, kxdbHostApplicationServices()->workingDatabase());
    session.model->commitContents();
  }
  session.notifyObservers(kEverythingChanged);
}

void InplaceCommands::fieldToText(InplaceSession& session, unsigned) {
  const TextEditorFragment* fragment = selectedField(session);
  if (!fragment) return;
  replaceSelection(session, *fragment, fragment->text());
  session.notifyObservers(kEverythingChanged);
}

// The mark of a dimension's value becomes the value as it is now.
void InplaceCommands::measurementToText(InplaceSession& session, unsigned) {
  const TextEditor& model = *session.model;
  const TextEditorFragment* mark = std::min(model.anchor(), model.active()).getFragment();
  if (model.isSelectionEmpty() || !mark || mark->kind() != TextEditorFragment::kKeptCode) return;
  replaceSelection(session, *mark, model.measurementText);
  session.notifyObservers(kEverythingChanged);
}
