/*
 * Commands that choose a field, evaluate it, or turn it into plain text, and one for the mark of a
 * dimension's value. updateField() and fieldToText() need exactly one selected field and else do
 * nothing, while editField() then inserts a new one. The checks and the dialog come first; the
 * change itself is passed as a function to changeFields(), which runs it through changeText() and
 * then notifies the observers.
 */
#include "fields/choose_field.h"
#include "kxdb/services.h"
#include "text/editor/commands.h"
#include "text/editor/inplace_editor.h"
#include "text/editor/plain_text.h"
#include "text/editor/text_change.h"
#include "text/model/pasted_text.h"
#include "text/view/panel.h"

namespace {

// Null unless exactly one field is selected.
TextEditorFragment* selectedField(InplaceSession& session) {
  const TextEditor& model = *session.model;
  if (model.isSelectionEmpty() || !model.isSelectionSingleField()) return nullptr;
  const TextEditorLocation start = std::min(model.anchor(), model.active());
  // The anchor may lie behind the active end, so the lesser of the two is the start. Where no
  // fragment stands at it, the one at the next location is taken.
  return (start.getFragment() ? start : start.next(LineEnds::Skip)).getFragment();
}

void insertField(InplaceSession& session, KxDbObjectPointer<KxDbField> field) {
  TextEditor& model = *session.model;
  const PasteMode mode =
      session.isSingleLineKind() ? PasteMode::SingleLine : PasteMode::WithoutParagraphFormat;
  PastedText text;
  auto fragment = std::make_unique<TextEditorFragment>();
  fragment->setKind(TextEditorFragment::kField);
  // The pointer gives the field up here, and the fragment has it from now on.
  fragment->setField(field.release());
  // The new field looks like text typed at the caret. The attributes belong to the list in the
  // pasted text, which must therefore last until the insertion below.
  fragment->setAttributes(
      text.attributes.append(std::make_unique<TextEditorCharAttributes>(model.cursor().insertionAttributes)));
  text.loose.append(std::move(fragment));
  model.insertPastedText(text, mode);
}

template <typename Change>
void changeFields(InplaceSession& session, Change apply) {
  changeText(session, InplaceUndo::Field, InplaceUndoScope::Around, apply);
  session.notifyObservers(kEverythingChanged);
}

}  // namespace

// The selected field, or a new one in the place of the selection.
void InplaceCommands::editField(InplaceSession& session, unsigned) {
  TextEditorFragment* selected = selectedField(session);
  // The lambda bounds the life of both guards: the dialog scope and the hidden panel end before
  // the text is changed, also when the user chooses nothing.
  KxDbObjectPointer<KxDbField> chosen = [&] {
    const InplaceDialogScope input(session);
    const HiddenPanel hidden(session.panel.get());
    return chooseField(selected ? selected->field() : nullptr, {session.editor.editedCell().table});
  }();
  if (!chosen) return;
  changeFields(session, [&] {
    if (selected)
      selected->setField(chosen.release());
    else
      insertField(session, std::move(chosen));
  });
}

void InplaceCommands::updateField(InplaceSession& session, unsigned) {
  TextEditorFragment* fragment = selectedField(session);
  if (!fragment || !fragment->field()) return;
  changeFields(session,
               [&] { fragment->field()->evaluate(32, kxdbHostApplicationServices()->workingDatabase()); });
}

void InplaceCommands::fieldToText(InplaceSession& session, unsigned) {
  const TextEditorFragment* field = selectedField(session);
  if (!field) return;
  // The words are copied, and the look is taken below, before deleteSelection() removes the
  // fragment that field points to.
  const KxString text = field->text();
  changeFields(session, [&] {
    TextEditor& model = *session.model;
    if (field->attributes()) model.cursor().insertionAttributes = *field->attributes();
    model.deleteSelection();
    insertPlainText(model, text.view());
  });
}

// The mark of a dimension's value becomes the value as it is now.
void InplaceCommands::measurementToText(InplaceSession& session, unsigned) {
  const TextEditor& model = *session.model;
  const TextEditorFragment* mark = std::min(model.anchor(), model.active()).getFragment();
  // Only the start of the selection is looked at: it must stand at a fragment of kept code. The
  // change then sets a flag and touches no fragment here.
  if (model.isSelectionEmpty() || !mark || mark->kind() != TextEditorFragment::kKeptCode) return;
  changeFields(session, [&] { session.dimensionText.becomesText = true; });
}
