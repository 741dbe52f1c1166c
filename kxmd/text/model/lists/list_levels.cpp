/*
 * Moves paragraphs a level deeper or up, for the Tab key or for a single paragraph. A paragraph
 * outside lists that goes deeper starts or joins a decimal list. Items shift only where no level
 * would be skipped, and their indents follow the new depth. A Tab on a selection gathers its
 * shifts under one Change, which ends before the contents are committed.
 */
#include "text/model/lists/numbering.h"
#include "text/model/text_editor.h"

// List items that go a level deeper or up.

bool TextEditorNumbering::canShiftLevelOnTab() const {
  const TextEditorLocation& caret = editor_.anchor();
  return !editor_.isSelectionEmpty() ||
         (isItem(caret.paragraph) && caret == editor_.paragraphStartLocation(caret.paragraph));
}

bool TextEditorNumbering::shiftLevelOnTab(bool deeper) {
  if (!canShiftLevelOnTab()) return false;
  const TextEditorLocation start = std::min(editor_.anchor(), editor_.active());
  auto [first, last] = chosenParagraphs();
  // A first paragraph that is selected only from its middle on is left out. If it is also the last
  // one, the loop runs for none, yet the key still counts as handled.
  if (start > editor_.paragraphStartLocation(start.paragraph)) ++first;
  {
    const Change change(*this);
    for (int paragraph = first; paragraph <= last; ++paragraph)
      deeper ? demoteParagraph(paragraph) : promoteParagraph(paragraph);
  }
  const SelectionOffsetsGuard selection(editor_);  // the lines may wrap elsewhere
  editor_.commitContents();
  return true;
}

void TextEditorNumbering::startList(int paragraph) {
  int later = paragraph + 1;
  while (later < editor_.paragraphCount() && !isItem(later)) ++later;
  ListNumberingState state;
  // The next item below lends its outermost format, such as its separator, so that the new label
  // can match it. Depth, type and number are then set to one decimal level at 1.
  if (isItem(later)) state = stateAt(later);
  state.setDepth(1);
  state.deepestLevel().setNumberingType(kDecimal);
  state.deepestCounter() = 1;
  state.list = ListNumberingState::kNoList;
  const int earlier = fittingItemBefore(paragraph, state, &ListNumberingState::fitsInListOf);
  // The paragraph joins the list below only in front of its very first item, and only if no
  // fitting item stands above.
  const bool isBeforeList =
      isItem(later) && itemBefore(later) < 0 && stateAt(later).hasSameFormat(state) && earlier < 0;
  putBehind(isBeforeList ? later : earlier, paragraph, state);
}

void TextEditorNumbering::demoteParagraph(int paragraph) {
  const Change change(*this);
  if (!isItem(paragraph)) {
    startList(paragraph);
  } else {
    ListNumberingState state = stateAt(paragraph);
    const int before = itemBefore(paragraph);
    // An item right below its parent can't go deeper: "1.1." under "1." would become "1.1.1." with
    // no "1.1." above it.
    const bool isFirstBelow = before >= 0 && stateAt(before).depth < state.depth;
    if (state.depth == ListNumberingState::kMaxDepth || isFirstBelow) return;
    state.setDepth(state.depth + 1);
    setState(paragraph, state);
    const int earlier = anyItemBefore(paragraph);
    // The first item of a list may look, once deeper, just like an item above it. Its whole list
    // then moves into that one's list.
    if (before < 0 && earlier >= 0 && state.hasSameFormat(stateAt(earlier)))
      moveList(state.list, stateAt(earlier).list);
  }
  applyListIndents(paragraph, ListIndents::OneLevelDeeper);
}

void TextEditorNumbering::promoteParagraph(int paragraph) {
  if (!isItem(paragraph) || stateAt(paragraph).depth < 2) return;
  const int behind = itemBehind(paragraph);
  // With "1.1.1." behind it, "1.1." stays, or the two would be two levels apart.
  if (behind >= 0 && stateAt(behind).depth > stateAt(paragraph).depth) return;
  const Change change(*this);
  ListNumberingState state = stateAt(paragraph);
  state.setDepth(state.depth - 1);
  setState(paragraph, state);
  applyListIndents(paragraph, ListIndents::OneLevelUp);
}
