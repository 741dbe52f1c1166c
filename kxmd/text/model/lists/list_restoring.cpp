/*
 * Puts back paragraph formats and list states that were remembered earlier. Indents and tab stops
 * are swapped with the remembered ones, so a second exchange reverses the first. List states
 * return from two runs, counted from the start and from the end of the text.
 */
#include "text/model/lists/numbering.h"
#include "text/model/text_editor.h"

// Lists that go back to what they were.

void TextEditorNumbering::exchangeRememberedFormat(int paragraph) {
  TextEditorParagraph* exchanged = editor_.paragraphAt(paragraph);
  if (!exchanged) return;
  RememberedParagraphFormat& remembered = editor_.rememberedFormat;
  std::swap(exchanged->format.firstIndent, remembered.firstIndent);
  std::swap(exchanged->format.leftIndent, remembered.leftIndent);
  std::swap(exchanged->format.tabStops, remembered.tabStops);
}

void TextEditorNumbering::undoAutoList(int paragraph) {
  exchangeRememberedFormat(paragraph);
  const KxString& separator = editor_.rememberedFormat.typedSeparator;
  // Only the first tab of the paragraph gives way to the typed separator, and without a separator
  // it stays.
  for (TextEditorLocation at(editor_, paragraph); TextEditorFragment* fragment = at.getFragment();
       at = at.next(LineEnds::Skip)) {
    if (fragment->endsParagraph()) return;
    if (!fragment->isCharacter(L"\t")) continue;
    if (!separator.isEmpty()) fragment->setText(separator);
    return;
  }
}

void TextEditorNumbering::restoreStates() {
  const int count = editor_.paragraphCount(), tail = static_cast<int>(tailStates.size());
  for (int i = 0; i < std::min(static_cast<int>(headStates.size()), count); ++i) stateAt(i) = headStates[i];
  // Tail states line up with the end: with five paragraphs and two states they go to 3 and 4.
  // Paragraphs already in a list keep their state, so the head states win where both overlap.
  for (int i = 0; i < tail; ++i)
    if (const int paragraph = count - tail + i; editor_.paragraphAt(paragraph) && !isItem(paragraph))
      stateAt(paragraph) = tailStates[i];
}
