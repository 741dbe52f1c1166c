#include "fields/choose_field.h"
#include "kxdb/services.h"
#include "text/editor/commands.h"
#include "text/editor/inplace_editor.h"
#include "text/editor/plain_text.h"
#include "text/editor/session.h"
#include "text/editor/undo_scope.h"
#include "text/model/pasted_text.h"
#include "text/view/panel.h"

namespace {

// Null unless exactly one field is selected.
TextEditorFragment* selectedField(InplaceSession& session) {
  const TextEditor& model = *session.model;
  if (model.isSelectionEmpty() || !model.isSelectionSingleField()) return nullptr;
  const TextEditorLocation start = std::min(model.anchor(), model.active());
  return (start.getFragment() ? start : start.next(LineEnds::Skip)).getFragment();
}

void insertField(InplaceSession& session, KxDbObjectPointer<KxDbField> field) {
  TextEditor& model = *session.model;
  const PasteMode mode =
      session.isSingleLineKind() ? PasteMode::SingleLine : PasteMode::WithoutParagraphFormat;
  PastedText text;
  auto fragment = std::make_unique<TextEditorFragment>();
  fragment->setKind(TextEditorFragment::kField);
  fragment->setField(field.release());
  fragment->setAttributes(
      text.attributes.append(std::make_unique<TextEditorCharAttributes>(model.cursor().insertionAttributes)));
  text.loose.append(std::move(fragment));
  model.insertPastedText(text, mode);
  model.commitContents();
}

}  // namespace

// The selected field, or a new one in the place of the selection.
void InplaceCommands::editField(InplaceSession& session, unsigned) {
  TextEditorFragment* selected = selectedField(session);
  KxDbObjectPointer<KxDbField> chosen = [&] {
    const InplaceDialogScope input(session);
    const HiddenPanel hidden(session.panel.get());
    return chooseField(selected ? selected->field() : nullptr, {session.editor.editedCell().table});
  }();
  if (!chosen) return;
  endFormatCopy(session);
  session.undoStack->push(InplaceUndo::Field);
  const InplaceUndoScope scope(session, InplaceUndoScope::Around, true);
  if (selected) {
    selected->setField(chosen.release());
    session.model->commitContents();
  } else {
    insertField(session, std::move(chosen));
  }
  session.notifyObservers(kEverythingChanged);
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
  const TextEditorFragment* field = selectedField(session);
  if (!field) return;
  const KxString text = field->text();
  endFormatCopy(session);
  session.undoStack->push(InplaceUndo::Field);
  {
    TextEditor& model = *session.model;
    const InplaceUndoScope scope(session, InplaceUndoScope::Around, true);
    if (field->attributes()) model.cursor().insertionAttributes = *field->attributes();
    model.deleteSelection();
    insertPlainText(model, text.view());
    model.commitContents();
  }
  session.notifyObservers(kEverythingChanged);
}

// The mark of a dimension's value becomes the value as it is now.
void InplaceCommands::measurementToText(InplaceSession& session, unsigned) {
  const TextEditor& model = *session.model;
  const TextEditorFragment* mark = std::min(model.anchor(), model.active()).getFragment();
  if (model.isSelectionEmpty() || !mark || mark->kind() != TextEditorFragment::kKeptCode) return;
  endFormatCopy(session);
  session.undoStack->push(InplaceUndo::Field);
  {
    const InplaceUndoScope scope(session, InplaceUndoScope::Around, true);
    session.dimensionText.becomesText = true;
    session.model->commitContents();
  }
  session.notifyObservers(kEverythingChanged);
}
