/*
 * Moves paragraphs into lists and out of them while keeping the label in the text in step with the
 * state. setState and relabel are the way in: they store a state and rebuild the label from it.
 * unlinkParagraph is the way out. The state's labelLength must match the label fragments that are
 * really there, so its order against their removal matters throughout. The methods that change
 * list membership note the lists in changedLists_ or leave that to those they call.
 */
#include "text/model/lists/numbering.h"
#include "text/model/text_editor.h"

// Paragraphs that become list items, and items that become paragraphs again.

void TextEditorNumbering::relabel(int paragraph) {
  TextEditorParagraph& item = *editor_.paragraphAt(paragraph);
  ListNumberingState& state = item.listState;
  // Must run before labelLength changes, which tells how many fragments belong to the old label.
  item.removeListLabelFragments();
  state.labelLength = 1;  // the tab
  // "(2)" on two levels has 1 for the bracket, 2 for "2)" and 1 for the tab: 4.
  for (int i = 0; i < state.depth; ++i) state.labelLength += state.labelText(i).length();
  item.buildListLabel();
}

void TextEditorNumbering::setState(int paragraph, const ListNumberingState& state) {
  // Describes the label that is still in the paragraph, not the one of the new state; relabel
  // needs it to remove the old one.
  const int labelLength = stateAt(paragraph).labelLength;
  const bool isDividedOff = stateAt(paragraph).isDividedOff;
  // Both lists are noted, the one that loses the item and the one that gains it.
  changedLists_.insert({stateAt(paragraph).list, state.list});
  stateAt(paragraph) = state;
  stateAt(paragraph).labelLength = labelLength;
  stateAt(paragraph).isDividedOff = isDividedOff;
  relabel(paragraph);
}

void TextEditorNumbering::putBehind(int item, int paragraph, ListNumberingState state) {
  const Change change(*this);
  state.list = item < 0 ? newList() : stateAt(item).list;
  setState(paragraph, state);
}

void TextEditorNumbering::unlinkParagraph(int paragraph, LabelCharacters label) {
  if (!isItem(paragraph)) return;
  const Change change(*this);
  changedLists_.insert(stateAt(paragraph).list);
  // Before the reset, which sets labelLength to 0 and would leave the characters in the text.
  if (label == LabelCharacters::Remove) editor_.paragraphAt(paragraph)->removeListLabelFragments();
  stateAt(paragraph).reset();
}

// Skips to the first item, so that a range without one opens no Change.
void TextEditorNumbering::unlinkParagraphs(int first, int last) {
  while (first <= last && !isItem(first)) ++first;
  if (first > last) return;
  const Change change(*this);
  for (int i = first; i <= last; ++i) unlinkParagraph(i, LabelCharacters::Remove);
}

void TextEditorNumbering::unlinkSelectedParagraphs(bool isWholeText) {
  const TextEditorLocation start = std::min(editor_.anchor(), editor_.active());
  const int end = std::max(editor_.anchor(), editor_.active()).paragraph;
  if (editor_.isSelectionEmpty() || (!isWholeText && start.paragraph == end)) return;
  const Change change(*this);
  const bool areWhole = editor_.selectsWholeParagraphs();
  const int last = areWhole ? end - 1 : end;
  // A paragraph that the selection enters behind its start keeps its label: from within 2 to 4,
  // only 3 and 4 are unlinked.
  const bool isStartCovered = areWhole || (start.line == 0 && start.fragment == 0);
  const int first = isWholeText ? 0 : start.paragraph + (isStartCovered ? 0 : 1);
  // Asked before unlinking, after which paragraph 0 is no item any more.
  const bool losesIndents = isWholeText && isItem(0);
  unlinkParagraphs(first, last);
  if (losesIndents) editor_.paragraphAt(0)->resetFormat();  // which were the list's
}

// Counts empty items that were divided off back from the end, but never the first paragraph. They
// go only if an item stands in front of them.
void TextEditorNumbering::removeEmptyEndOfList() {
  const auto isLeftEmpty = [&](int paragraph) {
    return stateAt(paragraph).isDividedOff && editor_.isParagraphEmpty(paragraph);
  };
  const int count = editor_.paragraphCount();
  int end = count;
  while (end > 1 && isLeftEmpty(end - 1)) --end;
  if (end == count || !isItem(end - 1)) return;
  unlinkParagraphs(end, count - 1);
  // The caret may be in one of the paragraphs, so it leaves before they are removed.
  editor_.setCaret(TextEditorLocation(editor_));
  editor_.removeParagraphs(end, count);
}

void TextEditorNumbering::clearAllLists() {
  for (const auto& paragraph : editor_.paragraphs()) paragraph->listState.reset();
}

void TextEditorNumbering::linkToPreviousList(int paragraph) {
  // Only the first item of a list can link it to an earlier one, and then the whole list moves
  // along.
  if (!isItem(paragraph) || itemBefore(paragraph) >= 0) return;
  const int before = fittingItemBefore(paragraph, stateAt(paragraph), &ListNumberingState::fitsInListOf);
  if (before < 0) return;
  const Change change(*this);
  moveList(stateAt(paragraph).list, stateAt(before).list);
}

void TextEditorNumbering::joinListOf(int paragraph, int joining) {
  if (paragraph == joining) return;
  // Joining a plain paragraph means becoming one: the other loses its label and state.
  if (!isItem(paragraph)) return unlinkParagraph(joining, LabelCharacters::Remove);
  const Change change(*this);
  setState(joining, stateAt(paragraph));
}

bool TextEditorNumbering::continueListInNext(int paragraph) {
  if (!isItem(paragraph) || !editor_.paragraphAt(paragraph + 1)) return false;
  joinListOf(paragraph, paragraph + 1);
  return true;
}

unsigned TextEditorNumbering::listTypeAt(int paragraph) const {
  return isItem(paragraph) ? stateAt(paragraph).type() : kNotNumbered;
}
