/*
 * Applies alignment, attachment and line spacing to a text and merges selected paragraphs into
 * one. The setters share an order: end a running format copy, push an undo step, change, commit,
 * notify. Alignment and attachment return early if the value is already set, which avoids an empty
 * undo step.
 */
#include "text/editor/commands/commands.h"
#include "text/editor/session.h"
#include "text/editor/undo_scope.h"
#include "text/model/codes.h"
#include "text/model/selection_walk.h"

namespace {

void setSpacing(InplaceSession& session, const TextEditorLineSpacing& spacing) {
  TextEditor& model = *session.model;
  endFormatCopy(session);
  session.undoStack->push(InplaceUndo::LineSpacing);
  const auto [first, last] = std::minmax(model.anchor().paragraph, model.active().paragraph);
  // Runs over both end paragraphs inclusively, before the selection itself gets the spacing.
  // Without numbering, the selection's own call does all the work.
  if (session.numbering)
    for (int p = first; p <= last; ++p) session.numbering->setLineSpacingAcrossLevel(p, spacing);
  model.activeSelectionBase()->setLineSpacing(spacing);
  model.commitContents();
  session.notifyObservers(kAlignmentChanged | kUndoChanged | kRedoChanged);
}

}  // namespace

void InplaceCommands::setAlignment(InplaceSession& session, unsigned id) {
  TextEditor& model = *session.model;
  // Alignments count from 1 in command order: AlignLeft gives 1 and the next command 2. The check
  // marks in paragraph_menus.h use the same sum.
  const int alignment = static_cast<int>(id - TextCommand::AlignLeft) + 1;
  if (session.isTableCell || model.activeSelectionBase()->getAlignment() == alignment) return;
  endFormatCopy(session);
  session.undoStack->push(InplaceUndo::Alignment);
  model.activeSelectionBase()->setAlignment(alignment);
  model.commitContents();
  session.notifyObservers(kAlignmentChanged | kUndoChanged | kRedoChanged);
}

void InplaceCommands::setAttachment(InplaceSession& session, unsigned id) {
  const int attachment = static_cast<int>(id - TextCommand::AttachTopLeft) + 1;
  KxDbMText& text = *session.model->mtext();
  if (attachment == text.attachment()) return;
  endFormatCopy(session);
  session.undoStack->push(InplaceUndo::Alignment);
  text.setAttachmentMovingLocation(attachment);
  session.model->commitContents();
  session.notifyObservers(kAlignmentChanged | kUndoChanged | kRedoChanged);
}

void InplaceCommands::setLineSpacing(InplaceSession& session, unsigned id) {
  constexpr int kMultiple = 3;
  setSpacing(session, {kMultiple, spacingOfCommand(id)});
}
void InplaceCommands::clearLineSpacing(InplaceSession& session, unsigned) {
  setSpacing(session, {0, session.model->mtext()->textHeight()});
}

namespace {

// Where the selected text really ends: a caret behind a label marks nothing of that paragraph.
TextEditorLocation endOfMarkedText(const TextEditor& model) {
  const auto [start, end] = std::minmax(model.anchor(), model.active());
  constexpr int kEverythingSelected = 1;
  const bool isBehindLabel = end.paragraph > start.paragraph && end.getParagraph()->listState.isInList() &&
                             end == model.paragraphStartLocation(end.paragraph);
  if (!isBehindLabel || model.typingState == kEverythingSelected) return end;
  return TextEditorLocation(model, end.paragraph).previous(LineEnds::Skip);
}

// The numbers behind go on from the first paragraph's list.
void takeOutOfLists(TextEditorNumbering& lists, int first, int last, bool isWholeText) {
  for (int i = first; i <= last && !isWholeText; ++i) {
    lists.linkToPreviousList(i);
    lists.applyListIndents(i, ListIndents::CopyOnly);
  }
  lists.unlinkParagraphs(first, last);
}

}  // namespace

void InplaceCommands::combineParagraphs(InplaceSession& session, unsigned) {
  TextEditor& model = *session.model;
  const TextEditorLocation start = std::min(model.anchor(), model.active()), end = endOfMarkedText(model);
  if (start == end) return;
  // Asked before setSelectionRange, which may shorten the selection and so change the answer.
  const bool isWholeText = session.isWholeTextSelected();
  endFormatCopy(session);
  session.undoStack->push(InplaceUndo::Combine);
  model.setSelectionRange(start, end);
  // The first paragraph keeps its list. If start and end share a paragraph, the range is empty.
  if (session.numbering) takeOutOfLists(*session.numbering, start.paragraph + 1, end.paragraph, isWholeText);

  const InplaceUndoScope scope(session, InplaceUndoScope::Around, true);
  for (const TextEditorLocation& at : selectedPlaces(model, ListLabels::Include)) {
    TextEditorFragment& fragment = *at.getFragment();
    // Breaks turn into spaces instead of vanishing, so words on both sides stay apart and no
    // paragraph end is left inside the joined lines.
    if (fragment.endsParagraph() || fragment.isCharacter(kMaskBreak) || fragment.isCharacter(L"\n"))
      fragment.setText(L" ");
  }
  TextEditorParagraph& joined = *model.paragraphAt(start.paragraph);
  for (int i = start.paragraph + 1; i <= end.paragraph; ++i)
    joined.lines.appendFrom(model.paragraphAt(i)->lines);
  // The end is exclusive: joining 2 to 4 appends the lines of 3 and 4 to 2, then removes from 3 up
  // to but not including 5. Removing earlier would lose the lines still to be appended.
  model.removeParagraphs(start.paragraph + 1, end.paragraph + 1);
  model.commitContents();
}
