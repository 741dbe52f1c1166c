/*
 * Edits the owner's paragraphs, lines and fragments directly at the caret, which is the owner's
 * anchor. Typing inserts a fragment there, a break splits the paragraph in two, and deletion
 * either removes a range inside one paragraph or joins two paragraphs at the end mark between
 * them. Without a line at the anchor, these edits do nothing. Locations are copied before the
 * model changes, so their indices can be used to set the caret afterwards.
 */
#include "text/model/codes.h"
#include "text/model/fonts.h"
#include "text/model/text_editor.h"

// Typing and deleting at the caret.

void TextEditorCursor::insertText(const KxString& text) {
  if (text.isEmpty() || !owner_.anchor().getLine()) return;
  TextEditorCharAttributes attributes = insertionAttributes;
  if (const TextEditorCharAttributes* defaults = owner_.firstInternedAttributes())
    attributes.setVerticalAlignment(defaults->verticalAlignment());  // the same for the whole text
  // The first character alone decides the font for the whole inserted text.
  substituteMissingFont(attributes, text.view().front());
  TextEditorLocation caret = owner_.anchor();
  auto fragment = std::make_unique<TextEditorFragment>(text, owner_.addAttributes(attributes));
  if (owner_.autoCaps) fragment->setText(fragment->text().makeUpper());
  caret.getLine()->insertFragment(caret.fragment, std::move(fragment));
  owner_.passInserted();
}

void TextEditorCursor::insertParagraphBreak() {
  if (!owner_.anchor().getLine()) return;
  const TextEditorLocation caret = owner_.anchor();
  TextEditorParagraph& split = *caret.getParagraph();
  TextEditorLine& line = *caret.getLine();
  line.insertFragment(caret.fragment, std::make_unique<TextEditorFragment>(
                                          kParagraphBreak, owner_.addAttributes(insertionAttributes)));

  auto rest = std::make_unique<TextEditorParagraph>(owner_);
  rest->copyFormat(split);
  // The mark took the caret's index, so what stood behind the caret begins one further on: with
  // the caret at 2 in "abcd", the mark is 2 and "cd" starts at 3. An old end mark moves along.
  // With nothing behind, no empty line is added.
  if (caret.fragment + 1 < line.fragmentCount())
    rest->appendLine()->fragments.appendFrom(line.fragments, caret.fragment + 1);
  rest->lines.appendFrom(split.lines, caret.line + 1);
  owner_.insertParagraph(caret.paragraph + 1, std::move(rest));
  owner_.setCaret(TextEditorLocation(owner_, caret.paragraph, caret.line, caret.fragment + 1));
}

void TextEditorCursor::deleteChar(bool forward) {
  if (!owner_.anchor().getLine()) return;
  if (forward)
    deleteForward();
  else
    deleteBackward();
}

void TextEditorCursor::deleteRange(const TextEditorLocation& from, const TextEditorLocation& to) {
  owner_.setSelectionRange(from, to);
  owner_.deleteSelection();
}

void TextEditorCursor::deleteForward() {
  const TextEditorLocation caret = owner_.anchor().atFragment();
  const TextEditorLocation behind = caret.next(LineEnds::Skip).fieldEnd();
  if (behind == caret) return;
  if (behind.paragraph == caret.paragraph) {
    deleteRange(caret, behind);
  } else if (caret.line == 0 && caret.fragment == 0) {
    // What follows an empty paragraph keeps its own format.
    owner_.removeParagraph(caret.paragraph);
    // The next paragraph has moved up to this index, so the same location is now its start.
    owner_.setCaret(caret);
  } else {
    joinParagraphs(caret);
  }
}

void TextEditorCursor::deleteBackward() {
  const TextEditorLocation caret = owner_.anchor();
  const TextEditorLocation before = caret.previous(LineEnds::Skip).fieldStart();
  if (before == caret) return;
  if (before.paragraph == caret.paragraph)
    deleteRange(before, caret);
  else
    joinParagraphs(before);
}

// Expects the place of an end mark with a paragraph behind it. "ab" and "cd" become "abcd" in the
// first one's format, with the caret before "c".
void TextEditorCursor::joinParagraphs(const TextEditorLocation& endMark) {
  TextEditorParagraph& paragraph = *endMark.getParagraph();
  TextEditorParagraph& next = *owner_.paragraphAt(endMark.paragraph + 1);
  TextEditorLine& line = *endMark.getLine();
  line.fragments.remove(endMark.fragment);
  line.fragments.appendFrom(next.lineAt(0)->fragments);
  // Its fragments have gone to the line above; left in, it would follow as an empty line.
  next.lines.remove(0);
  paragraph.lines.appendFrom(next.lines);
  owner_.removeParagraph(endMark.paragraph + 1);
  owner_.setCaret(endMark);
}
