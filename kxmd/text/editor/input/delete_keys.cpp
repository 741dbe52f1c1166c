/*
 * Carries out Backspace and Delete on a selection, a word, a single character or a list label.
 * Paths that change the text first end a format copy and push an undo state, then edit, and at
 * last commit, mostly through finishDeletion, which may settle for a quick redraw. Where a list is
 * involved, the numbering is unlinked before the characters go. Whatever depends on the old text,
 * such as the kind of the fragment to be deleted, has to be read before the edit.
 */
#include "kxcore/input_state.h"
#include "text/editor/inplace_editor.h"
#include "text/editor/input/keyboard.h"
#include "text/editor/input/typed_codes.h"
#include "text/editor/session.h"
#include "text/editor/spelling.h"
#include "text/editor/text_lines.h"
#include "text/editor/undo_scope.h"
#include "text/editor/word_range.h"

// Backspace and Delete.

namespace {

// A character, or a code that is one: what can go without a commit.
bool isPlain(const TextEditorFragment* fragment) {
  return fragment && (fragment->kind() == TextEditorFragment::kCharacter ||
                      fragment->kind() == TextEditorFragment::kKeptCode);
}

bool isFirstOfParagraph(const TextEditorLocation& at) { return at.line == 0 && at.fragment == 0; }

bool hasPlainParagraph(const TextEditor& model) {
  return std::any_of(model.paragraphs().begin(), model.paragraphs().end(), [](const auto& paragraph) {
    return !paragraph->listState.isInList() && paragraph->hasDefaultFormat();
  });
}

}  // namespace

// Acts only when the caret stands right at the start of the paragraph's text, behind a label if
// there is one.
void InplaceKeyboard::refreshLabelAtCaret() {
  TextEditor& model = *session_.model;
  if (model.anchor() == model.paragraphStartLocation(model.anchor().paragraph))
    model.refreshListLabelAttributes(model.anchor().paragraph);
}

void InplaceKeyboard::finishDeletion(InplaceUndoScope& scope, bool isPlainText) {
  // A line left with a single fragment or none gets a full commit, even if only a plain character
  // went.
  const bool isQuick = isPlainText && session_.model->anchor().getLine()->fragmentCount() > 1;
  refreshLabelAtCaret();
  refoldNumericCode(session_, scope);
  checkSpellingAroundCaret(session_);
  session_.updateAutoNumberControl();
  if (isQuick && quickRedraw())
    scope.setQuicklyRedrawn();
  else
    session_.model->commitContents();
}

void InplaceKeyboard::deleteSelectedText(bool isWholeText) {
  // Must come before the deletion, which takes away the selection that tells which paragraphs are
  // meant.
  if (session_.numbering) session_.numbering->unlinkSelectedParagraphs(isWholeText);
  session_.model->deleteSelection();
  refreshLabelAtCaret();
}

// Gives the paragraph its text's own format, where the text has such paragraphs.
void InplaceKeyboard::leaveList(int paragraph) {
  TextEditor& model = *session_.model;
  // The sole paragraph with nothing behind the caret: no other text is left whose format it could
  // match, so it is reset too.
  const bool isOnly = model.paragraphCount() == 1 && !model.anchor().hasNext();
  // Evaluated while the item is still in its list. Afterwards hasPlainParagraph could count this
  // very paragraph.
  const bool resetsFormat =
      session_.kind == InplaceSession::Multiline && (isOnly || hasPlainParagraph(model));
  session_.numbering->unlinkParagraph(paragraph, LabelCharacters::Remove);
  model.setCaret(TextEditorLocation(model, paragraph));
  if (resetsFormat) model.paragraphAt(paragraph)->resetFormat();
  session_.updateAutoNumberControl();
  model.commitContents();
  session_.refreshAfterChange(false);
}

// The cases are tried in order: take back a list just made, delete the selection, reset the format
// of a paragraph, delete backwards, and last remove an empty single-line text. Each returns, so
// one press does one of them.
void InplaceKeyboard::pressBackspace() {
  TextEditor& model = *session_.model;
  typedItem_ = -1;
  if (model.typingState == InplaceSession::kMadeAutoList) {
    endFormatCopy(session_);
    // The present state goes on top of the one that autoListAfterSeparator pushed before it
    // removed the typed label. The last but one is therefore the text with the label as it was
    // typed.
    session_.undoStack->push(InplaceUndo::TakeBackAutoList);
    session_.undoStack->restoreLastButOne();
    session_.updateAutoNumberControl();
    return model.commitContents();
  }
  if (!model.isSelectionEmpty()) {
    endFormatCopy(session_);
    session_.undoStack->push(InplaceUndo::Backspace);
    deleteSelectedText(false);
    InplaceUndoScope scope(session_, InplaceUndoScope::FromEnd);
    return finishDeletion(scope, false);
  }
  const TextEditorLocation caret = model.anchor();
  TextEditorParagraph& paragraph = *caret.getParagraph();
  // At the very start of a paragraph with a format of its own, the key takes away that format and
  // joins nothing. Only a paragraph with the default format goes on to deleteBackwards.
  if (session_.kind == InplaceSession::Multiline && isFirstOfParagraph(caret) &&
      !paragraph.hasDefaultFormat()) {
    endFormatCopy(session_);
    session_.undoStack->push(InplaceUndo::FirstIndent);
    const InplaceUndoScope scope(session_, InplaceUndoScope::FromEnd);
    paragraph.resetFormat();
    checkSpellingAroundCaret(session_);
    return model.commitContents();
  }
  if (caret.previous(LineEnds::Skip) != caret) return deleteBackwards(caret);
  // Reached only with the caret at the start of the text; if nothing follows it either, the text
  // is empty and its line can go, except for the first.
  if (session_.lines && !session_.lines->isFirst() && !caret.hasNext()) session_.lines->removeCurrentText();
}

void InplaceKeyboard::deleteBackwards(const TextEditorLocation& caret) {
  TextEditor& model = *session_.model;
  endFormatCopy(session_);
  session_.undoStack->push(InplaceUndo::Backspace);
  const bool isInList = caret.getParagraph()->listState.isInList();
  // Right behind its label an item leaves the list and keeps its text, instead of losing the
  // label's last character.
  if (session_.numbering && isInList && caret == model.paragraphStartLocation(caret.paragraph))
    return leaveList(caret.paragraph);
  // Looked up before deleteChar, as the fragment is gone afterwards. Items are excluded, so they
  // get a full commit.
  const bool isPlainText = isPlain(caret.previous(LineEnds::Skip).getFragment()) && !isInList;
  InplaceUndoScope scope(session_, InplaceUndoScope::FromEnd, true);
  model.cursor().deleteChar(false);
  finishDeletion(scope, isPlainText);
}

// Returns false, with nothing changed, for Ctrl when there is a selection or nothing behind the
// caret. In all other cases it returns true, even if there was nothing to delete.
bool InplaceKeyboard::pressDelete() {
  TextEditor& model = *session_.model;
  bool isPushed = false;
  if (vredIsPressCtrl()) {
    if (!model.isSelectionEmpty() || !model.anchor().hasNext()) return false;
    const TextEditorLocation at = model.anchor().atFragment();
    // The selection starts at the caret and not at the word's beginning, so in the middle of a
    // word only the rest of it goes. If no word is found, the selection stays empty and a single
    // character is deleted below.
    if (const auto word = findWordRange(at, WordSpaces::Include); word && at < word->end) {
      endFormatCopy(session_);
      session_.undoStack->push(InplaceUndo::DeleteWord);
      isPushed = true;
      model.setSelectionRange(at, word->end);
    }
  }
  if (model.isSelectionEmpty()) {
    deleteForwards(model.anchor().atFragment());
    return true;
  }
  // The word branch has pushed its state already; a second one would make two undo steps of one
  // deletion.
  if (!isPushed) {
    endFormatCopy(session_);
    session_.undoStack->push(InplaceUndo::Delete);
  }
  deleteSelectedText(session_.isWholeTextSelected());
  InplaceUndoScope scope(session_, InplaceUndoScope::FromStart);
  finishDeletion(scope, false);
  return true;
}

void InplaceKeyboard::deleteForwards(const TextEditorLocation& caret) {
  TextEditor& model = *session_.model;
  const TextEditorLocation next = caret.next(LineEnds::Skip);
  const bool isInList = caret.getParagraph()->listState.isInList();
  // Nothing follows, so only an empty item in the first paragraph has something left to remove:
  // its label. For any other place no undo state is pushed.
  if (next == caret) {
    const bool isEmptyItem = session_.numbering && session_.kind == InplaceSession::Multiline && isInList &&
                             caret.paragraph == 0 && caret == model.paragraphStartLocation(0);
    if (!isEmptyItem) return;
    endFormatCopy(session_);
    session_.undoStack->push(InplaceUndo::Backspace);
    return leaveList(0);
  }
  endFormatCopy(session_);
  session_.undoStack->push(InplaceUndo::Delete);
  // The caret is at the end of its paragraph and the deletion would join it with the next, where
  // at least one of the two is an item.
  const bool changesList = session_.numbering && next.paragraph != caret.paragraph &&
                           (isInList || next.getParagraph()->listState.isInList());
  if (changesList) {
    // Removing the empty paragraph as a whole lets the next one keep its label and list. It then
    // has the index caret.paragraph, which is why the caret is set with the same number.
    if (caret == model.paragraphStartLocation(caret.paragraph)) {  // it is empty
      session_.numbering->unlinkParagraph(caret.paragraph, LabelCharacters::Remove);
      model.removeParagraph(caret.paragraph);
      model.setCaret(model.paragraphStartLocation(caret.paragraph));
    } else {
      // The next paragraph gives up its label first, or deleteChar would meet the label's
      // characters at the join.
      session_.numbering->unlinkParagraph(next.paragraph, LabelCharacters::Remove);
      model.setCaret(caret);
      model.cursor().deleteChar(true);
    }
    checkSpellingAroundCaret(session_);
    {
      const SelectionOffsetsGuard selection(model);  // the lines may wrap elsewhere
      model.commitContents();
    }
    session_.refreshAfterChange(true);
    return session_.notifyObservers(kListChanged);
  }
  const bool isPlainText = isPlain(caret.getFragment());
  InplaceUndoScope scope(session_, InplaceUndoScope::FromStart);
  model.cursor().deleteChar(true);
  finishDeletion(scope, isPlainText);
}
