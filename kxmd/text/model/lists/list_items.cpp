#include "text/model/lists/numbering.h"
#include "text/model/text_editor.h"

// Paragraphs that become list items, and items that become paragraphs again.

TextEditorNumbering::Change::Change(TextEditorNumbering& numbering) : numbering_(numbering) {
  if (numbering.isChanging_) return;
  selection_.emplace(numbering.editor_);
  numbering.isChanging_ = true;
  numbering.isStale_.assign(numbering.editor_.paragraphCount(), false);
  numbering.isRenumbered_ = numbering.isStale_;
  numbering.lastDemoted_ = -1;
}

TextEditorNumbering::Change::~Change() {
  if (!selection_) return;
  numbering_.renumberStale();
  numbering_.isChanging_ = false;
}

ListNumberingState& TextEditorNumbering::stateAt(int paragraph) const {
  return editor_.paragraphAt(paragraph)->listState;
}

void TextEditorNumbering::relabel(int paragraph) {
  TextEditorParagraph& item = *editor_.paragraphAt(paragraph);
  ListNumberingState& state = item.listState;
  item.removeListLabelFragments();
  state.labelLength = 1;  // the tab
  for (int i = 0; i < state.depth; ++i) state.labelLength += state.labelText(i).length();
  item.buildListLabel();
}

void TextEditorNumbering::relabel(int paragraph, ListNumberingState state) {
  state.labelLength = stateAt(paragraph).labelLength;
  stateAt(paragraph) = state;
  relabel(paragraph);
  isStale_[paragraph] = false;
}

void TextEditorNumbering::setParagraphList(int paragraph, ListNumberingState state) {
  if (!editor_.paragraphAt(paragraph)) return;
  if (!state.isInList()) return unlinkParagraph(paragraph, LabelCharacters::Remove);
  const Change change(*this);
  if (!tree_.isItem(paragraph)) {
    state.links = {};
    state.labelLength = 0;
    stateAt(paragraph) = state;
    linkNewItem(paragraph);
    state = stateAt(paragraph);
  }
  relabel(paragraph, state);
}

void TextEditorNumbering::putBehind(int item, int paragraph, ListNumberingState state) {
  const Change change(*this);
  state.links = {};
  stateAt(paragraph) = state;
  if (item >= 0) linkToEarlierItem(paragraph, item);
  relabel(paragraph, stateAt(paragraph));
}

void TextEditorNumbering::linkNewItem(int paragraph) {
  for (int earlier = paragraph - 1; earlier >= 0; --earlier)
    if (linkToEarlierItem(paragraph, earlier)) return;

  int later = paragraph + 1;
  while (later < editor_.paragraphCount() && !tree_.isItem(later)) ++later;
  if (!tree_.isItem(later) || tree_.previousSibling(later) >= 0 || tree_.parent(later) >= 0) return;
  const ListNumberingState& state = stateAt(paragraph);
  if (state.hasSameFormat(stateAt(later)) && state.hasSameOuterLevels(stateAt(later)))
    tree_.linkSiblings(paragraph, later);
}

bool TextEditorNumbering::linkToEarlierItem(int paragraph, int earlier) {
  const int child = tree_.firstChild(earlier);
  const bool isChildBehind = child > paragraph;
  if (canBeBelow(paragraph, earlier) && (child < 0 || isChildBehind)) {
    tree_.linkChild(-1, child);
    tree_.linkChild(earlier, paragraph);
    tree_.linkSiblings(paragraph, child);
    return true;
  }
  if (!stateAt(paragraph).continuesFrom(stateAt(earlier))) return false;
  tree_.linkSiblings(paragraph, tree_.nextSibling(earlier));
  tree_.linkSiblings(earlier, paragraph);
  if (isChildBehind) {
    tree_.linkChild(earlier, -1);
    tree_.linkChild(paragraph, child);
  }
  return true;
}

void TextEditorNumbering::unlinkParagraph(int paragraph, LabelCharacters label) {
  if (!tree_.isItem(paragraph)) return;
  const Change change(*this);
  tree_.takeOut(paragraph);
  renumberFrom(paragraph);
  if (label == LabelCharacters::Remove) editor_.paragraphAt(paragraph)->removeListLabelFragments();
  stateAt(paragraph).reset();
}

void TextEditorNumbering::unlinkSelectedParagraphs(bool isWholeText) {
  const TextEditorLocation start = std::min(editor_.anchor(), editor_.active());
  const int last = std::max(editor_.anchor(), editor_.active()).paragraph;
  if (editor_.isSelectionEmpty() || (!isWholeText && start.paragraph == last)) return;
  const Change change(*this);
  const bool isStartCovered = start.line == 0 && start.fragment == 0;
  const int first = isWholeText ? 0 : start.paragraph + (isStartCovered ? 0 : 1);
  // From the end, so that none is renumbered that goes as well.
  for (int paragraph = last; paragraph >= first; --paragraph)
    unlinkParagraph(paragraph, LabelCharacters::Remove);
}

void TextEditorNumbering::removeEmptyEndOfList() {
  const auto isEmpty = [&](int paragraph) {
    const TextEditorFragment* first = editor_.paragraphStartLocation(paragraph).getFragment();
    return !first || first->endsParagraph();
  };
  const int count = editor_.paragraphCount();
  int end = count;
  while (end > 1 && isEmpty(end - 1)) --end;
  if (end == count || !tree_.isItem(end - 1)) return;
  for (int i = count; i-- > end;) unlinkParagraph(i, LabelCharacters::Remove);
  editor_.setCaret(TextEditorLocation(editor_));
  editor_.removeParagraphs(end, count);
}

void TextEditorNumbering::clearAllLists() {
  for (const auto& paragraph : editor_.paragraphs()) paragraph->listState.reset();
}

void TextEditorNumbering::makeNextItem(int item, int paragraph) {
  ListNumberingState state = stateAt(item);
  state.links = stateAt(paragraph).links;
  ++state.deepestCounter();
  setParagraphList(paragraph, state);
  renumberFrom(paragraph);
}

bool TextEditorNumbering::continueListInNext(int paragraph) {
  if (!tree_.isItem(paragraph) || !editor_.paragraphAt(paragraph + 1)) return false;
  makeNextItem(paragraph, paragraph + 1);
  return true;
}

unsigned TextEditorNumbering::listTypeAt(int paragraph) const {
  return tree_.isItem(paragraph) ? stateAt(paragraph).type() : kNotNumbered;
}
