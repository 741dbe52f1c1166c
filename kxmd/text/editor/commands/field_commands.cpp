#include "access/working_drawing.h"
#include "fields/choose_field.h"
#include "text/editor/commands/commands.h"
#include "text/editor/foreign_paragraphs.h"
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
  return std::min(model.anchor(), model.active()).atFragment().getFragment();
}

// In the place of the selection. The caret comes behind it, or the next letter would take its place.
void insertField(InplaceSession& session, KxDbObjectPointer<KxDbField> field) {
  TextEditor& model = *session.model;
  endFormatCopy(session);
  session.undoStack->push(InplaceUndo::Field);
  model.cursor().insertionAttributes = lookAtSelection(session);
  if (session.numbering) session.numbering->unlinkSelectedParagraphs(session.isWholeTextSelected());
  model.deleteSelection();
  const InplaceUndoScope scope(session, InplaceUndoScope::FromEnd, true);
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

// Those within it first, since it shows them.
void evaluate(KxDbField& field) {
  for (int i = 0; i < field.childCount(); ++i) {
    KxDbField* child = nullptr;
    field.getChild(i, child, KxDb::kForWrite);
    if (const KxDbObjectPointer<KxDbField> opened(child); opened) evaluate(*opened);
  }
  field.evaluate(32, workingDrawing());
}

template <typename Change>
void changeFields(InplaceSession& session, Change apply) {
  changeText(session, InplaceUndo::Field, InplaceUndoScope::Around, apply);
  session.notifyObservers(kEverythingChanged);
}

}  // namespace

int KxEdInplaceTextEditor::editField(KxDbField*& field, const KxDbObjectId& owner, bool isInBlock) {
  std::optional<InplaceDialogScope> input;
  if (session_) input.emplace(*session_);
  const HiddenPanel hidden(session_ ? session_->panel.get() : nullptr);
  KxDbObjectPointer<KxDbField> chosen = chooseField(field, {owner, isInBlock});
  if (!chosen) return kTextNotEdited;
  field = chosen.release();
  return kTextEdited;
}

// The selected field, or a new one in the place of the selection.
void InplaceCommands::editField(InplaceSession& session, unsigned) {
  const TextEditorFragment* selected = selectedField(session);
  KxDbField* field = selected ? selected->field() : nullptr;
  if (session.editor.editField(field, session.editor.editedCell().table, false) != kTextEdited) return;
  insertField(session, KxDbObjectPointer<KxDbField>(field));
  session.notifyObservers(kEverythingChanged);
}

void InplaceCommands::updateField(InplaceSession& session, unsigned) {
  TextEditorFragment* fragment = selectedField(session);
  if (!fragment || !fragment->field()) return;
  changeFields(session, [&] {
    session.keptContents.forget(fragment->field()->objectId());
    evaluate(*fragment->field());
  });
}

void InplaceCommands::fieldToText(InplaceSession& session, unsigned) {
  const TextEditorFragment* field = selectedField(session);
  if (!field) return;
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
  if (model.isSelectionEmpty() || !mark || mark->kind() != TextEditorFragment::kKeptCode) return;
  changeFields(session, [&] { session.dimensionText.becomesText = true; });
}
