/*
 * Carries the format of one place to others, as often as the user marks something.
 * beginFormatCopy() notes in the session the earlier end of the selection and whether the
 * paragraph format goes along. applyCopiedFormat() reads that and leaves it set, so it can be
 * called again until endFormatCopy() clears it.
 */
#include "text/editor/format_copy.h"

#include "text/editor/session.h"
#include "text/editor/undo_scope.h"
#include "text/editor/word_range.h"
#include "text/model/selection_walk.h"

namespace {

void copyParagraphFormat(InplaceSession& session, int source) {
  TextEditor& model = *session.model;
  const SelectionOffsetsGuard selection(model);
  const auto [first, last] = std::minmax(model.anchor().paragraph, model.active().paragraph);
  for (int i = first; i <= last; ++i) {
    // The source may lie in the selection itself; it is the pattern and needs no copy.
    if (i == source) continue;
    model.paragraphAt(i)->copyFormat(*model.paragraphAt(source));
    if (session.numbering) session.numbering->joinListOf(source, i);
  }
}

// Nothing for a caret before a word: a click there may be meant for the one before.
WordRange markedText(const TextEditor& model) {
  if (!model.isSelectionEmpty()) {
    const auto [start, end] = std::minmax(model.anchor(), model.active());
    return {start, end};
  }
  const auto word = findWordRange(model.anchor(), WordSpaces::Include);
  return word && word->start != model.anchor() ? *word : WordRange{model.anchor(), model.anchor()};
}

void copyCharacterFormat(TextEditor& model, const TextEditorLocation& source) {
  // Taken before the loop, since the source fragment may be among those that change.
  const TextEditorCharAttributes* attributes = source.getFragment()->attributes();
  const WordRange marked = markedText(model);
  for (const TextEditorLocation& at : placesBetween(marked.start, marked.end, ListLabels::Skip)) {
    at.getFragment()->setAttributes(attributes);
    // The walk skips list labels, so a change at the start of a paragraph has to be passed on to
    // its label here.
    if (at == model.paragraphStartLocation(at.paragraph)) model.refreshListLabelAttributes(at.paragraph);
  }
}

}  // namespace

bool isCopyingFormat(const InplaceSession& session) { return session.formatSource.has_value(); }

void endFormatCopy(InplaceSession& session) {
  if (!isCopyingFormat(session)) return;
  session.formatSource.reset();
  session.notifyObservers(kFormatCopyChanged);
}

void beginFormatCopy(InplaceSession& session) {
  if (isCopyingFormat(session)) return;
  const TextEditor& model = *session.model;
  // A caret or whole paragraphs bring the paragraph format along; a part of a paragraph brings
  // only the look of its characters.
  session.formatSource = {PlaceInParagraph(std::min(model.anchor(), model.active())),
                          model.isSelectionEmpty() || !session.isPartialParagraphSelection()};
  session.notifyObservers(kFormatCopyChanged);
}

void applyCopiedFormat(InplaceSession& session) {
  TextEditor& model = *session.model;
  // Call this only while isCopyingFormat() holds, as formatSource must have a value here.
  const InplaceFormatSource source = *session.formatSource;
  const TextEditorFragment* copied = source.place.in(model).getFragment();
  if (!copied || !copied->attributes()) return;
  // Comes behind the checks, so that a source without attributes leaves no undo step.
  session.undoStack->push(InplaceUndo::FormatCopy);
  if (source.withParagraph && (model.isSelectionEmpty() || !session.isPartialParagraphSelection()))
    copyParagraphFormat(session, source.place.paragraph);
  {
    const InplaceUndoScope scope(session, InplaceUndoScope::FromStart, true);
    copyCharacterFormat(model, source.place.in(model));
    model.commitContents();
  }
  session.notifyObservers(kEverythingChanged);
}
