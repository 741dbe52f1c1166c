#include "text/editor/foreign_paragraphs.h"

#include "text/editor/inplace_editor.h"
#include "text/editor/input/typed_codes.h"
#include "text/editor/plain_text.h"
#include "text/editor/session.h"
#include "text/editor/undo_scope.h"

namespace {

// The new paragraphs and the one that follows them, which holds what stood behind the caret. A start that was
// there before stays as it is.
struct NewParagraphs {
  int first;
  int last;
  bool isFirstStartNew;
  bool isFirstInList;
};

void makeLists(InplaceSession& session, const NewParagraphs& made, ForeignLists lists) {
  TextEditorNumbering& numbering = *session.numbering;
  bool goesOn = lists == ForeignLists::GoOn && made.isFirstInList;
  if (made.isFirstInList && made.isFirstStartNew && numbering.repeatedLabelEnd(made.first)) {
    numbering.removeRepeatedLabel(made.first);
    goesOn = false;
  }
  for (int i = made.first; i <= made.last; ++i) {
    if (session.model->paragraphAt(i)->listState.isInList()) continue;
    if ((i > made.first || made.isFirstStartNew) && numbering.detectListAt(i, LabelNumbers::Keep))
      goesOn = false;
    else if (goesOn)
      numbering.continueListInNext(i - 1);
    else if (made.isFirstInList)
      session.model->paragraphAt(i)->resetFormat();
  }
}

}  // namespace

void putAnchorAtSelectionStart(TextEditor& model) {
  if (model.active() < model.anchor()) model.setSelectionRange(model.active(), model.anchor());
}

TextEditorCharAttributes lookAtSelection(InplaceSession& session) {
  TextEditor& model = *session.model;
  const TextEditorFragment* first =
      model.isSelectionEmpty() ? nullptr : std::min(model.anchor(), model.active()).getFragment();
  return first && first->attributes() ? *first->attributes() : model.cursor().insertionAttributes;
}

void insertForeignText(InplaceSession& session, PastedText text, InplaceUndo action, ForeignLists lists) {
  if (text.isEmpty()) return;
  TextEditor& model = *session.model;
  endFormatCopy(session);
  session.undoStack->push(action);
  if (session.numbering) session.numbering->unlinkSelectedParagraphs(session.isWholeTextSelected());
  model.deleteSelection();

  InplaceUndoScope scope(session, InplaceUndoScope::FromEnd, true);
  const int first = model.anchor().paragraph, count = model.paragraphCount();
  const bool isFirstStartNew = model.anchor() == model.paragraphStartLocation(first);
  const bool isFirstInList = model.paragraphAt(first)->listState.isInList();
  model.insertPastedText(text, PasteMode::WithoutParagraphFormat);
  refoldNumericCode(session, scope);
  if (session.numbering && !session.editor.options.numberingDisabled) {
    const SelectionOffsetsGuard guard(model);
    makeLists(session, {first, first + model.paragraphCount() - count, isFirstStartNew, isFirstInList},
              lists);
  }
  model.commitContents();
}

void replaceRange(InplaceSession& session, const TextEditorLocation& start, const TextEditorLocation& end,
                  std::wstring_view text) {
  TextEditor& model = *session.model;
  model.setSelectionRange(start, end);
  model.cursor().insertionAttributes = lookAtSelection(session);
  model.deleteSelection();
  const InplaceUndoScope scope(session, InplaceUndoScope::FromEnd, true);
  insertPlainText(model, text);
  model.commitContents();
}
