/*
 * Puts text from elsewhere in the place of the selection. The order matters: the undo step is
 * pushed before the selection is deleted, the text goes in next, lists are made of the new
 * paragraphs, and the contents are committed last. replaceRange() does the same with plain text,
 * but makes no lists and pushes no undo step, which is left to its caller.
 */
#include "text/editor/foreign_paragraphs.h"

#include "access/extras.h"
#include "text/editor/inplace_editor.h"
#include "text/editor/input/typed_codes.h"
#include "text/editor/plain_text.h"
#include "text/editor/session.h"
#include "text/editor/undo_scope.h"

namespace {

// For the new paragraphs and the one behind them, which holds what stood behind the caret.
void makeLists(InplaceSession& session, int first, int last, const TextEditorNumbering::TextAround& around,
               ForeignLists lists) {
  TextEditorNumbering& numbering = *session.numbering;
  const bool isInList = session.model->paragraphAt(first)->listState.isInList();
  const bool isWritten = lists == ForeignLists::AsWritten || typesWholeLines();
  // Labels in the text come first. Only where they made no list, and the first paragraph is in
  // one, do the paragraphs behind it join that list or lose their format.
  if (numbering.makeTypedLists(first, last, around) || !isInList) return;
  for (int i = first + 1; i <= last; ++i)
    if (!isWritten || (i == last && around.isBehind))
      numbering.joinListOf(first, i);
    else
      session.model->paragraphAt(i)->resetFormat();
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
  // Both are counted after the deletion, which can join paragraphs. With first 2, and 5 paragraphs
  // that become 8, makeLists() gets 2 to 5.
  const int first = model.anchor().paragraph, count = model.paragraphCount();
  const TextEditorFragment* behind = model.anchor().atFragment().getFragment();
  // What stands around the caret must be asked before the insertion, while the anchor still parts
  // the old text.
  const TextEditorNumbering::TextAround around{
      .isBefore = model.anchor() != model.paragraphStartLocation(first),
      .isBehind = behind && !behind->endsParagraph()};
  model.insertPastedText(text, PasteMode::WithoutParagraphFormat);
  refoldNumericCode(session, scope);
  if (session.numbering && !session.editor.options.numberingDisabled) {
    const SelectionOffsetsGuard guard(model);
    makeLists(session, first, first + model.paragraphCount() - count, around, lists);
  }
  model.commitContents();
}

void replaceRange(InplaceSession& session, const TextEditorLocation& start, const TextEditorLocation& end,
                  std::wstring_view text) {
  TextEditor& model = *session.model;
  model.setSelectionRange(start, end);
  // The look is taken before the deletion, while the first character of the range is still there.
  model.cursor().insertionAttributes = lookAtSelection(session);
  model.deleteSelection();
  const InplaceUndoScope scope(session, InplaceUndoScope::FromEnd, true);
  insertPlainText(model, text);
  model.commitContents();
}
