#include "text/model/lists/numbering.h"
#include "text/model/text_editor.h"

// List items that go a level deeper or up.

bool TextEditorNumbering::canShiftLevelOnTab() const {
  const TextEditorLocation& caret = editor_.anchor();
  return !editor_.isSelectionEmpty() ||
         (tree_.isItem(caret.paragraph) && caret == editor_.paragraphStartLocation(caret.paragraph));
}

bool TextEditorNumbering::shiftLevelOnTab(bool deeper) {
  if (!canShiftLevelOnTab()) return false;
  const TextEditorLocation start = std::min(editor_.anchor(), editor_.active());
  auto [first, last] = chosenParagraphs();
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
  lastDemoted_ = -1;
  int later = paragraph + 1;
  while (later < editor_.paragraphCount() && !tree_.isItem(later)) ++later;
  ListNumberingState state;
  if (tree_.isItem(later)) state = stateAt(later);
  state.setDepth(1);
  state.deepestLevel().setNumberingType(kDecimal);
  state.deepestCounter() = 1;
  setParagraphList(paragraph, state);
  renumberFrom(paragraph);
}

void TextEditorNumbering::demoteBelow(int previous, int item) {
  const int last = lastDemoted_ >= 0 && lastDemotedBelow_ == previous ? tree_.lastSibling(lastDemoted_)
                                                                      : tree_.lastChild(previous);
  tree_.linkSiblings(previous, tree_.nextSibling(item));
  tree_.linkSiblings(last, item);
  if (last < 0) tree_.linkChild(previous, item);
  putChildrenBehind(item);
  renumber(item);
  renumberFrom(previous);
  lastDemoted_ = item;
  lastDemotedBelow_ = previous;
}

void TextEditorNumbering::putChildrenBehind(int item) {
  const int child = tree_.firstChild(item);
  tree_.cutFromParent(child);
  tree_.linkSiblings(item, child);
}

void TextEditorNumbering::putFollowingBelow(int item) {
  const int next = tree_.nextSibling(item);
  tree_.cutFromPrevious(next);
  tree_.linkChild(item, next);
}

// The first item of a list becomes the start, or the next item, of a deeper list.
void TextEditorNumbering::demoteFirst(int item) {
  lastDemoted_ = -1;
  const int next = tree_.nextSibling(item);
  tree_.cutFromPrevious(next);
  putChildrenBehind(item);

  ListNumberingState state = stateAt(item);
  state.setDepth(state.depth + 1);
  int earlier = item - 1;
  while (earlier >= 0 && !tree_.isItem(earlier)) --earlier;
  const bool continues = earlier >= 0 && state.hasSameFormat(stateAt(earlier));
  if (continues) {
    state.counters = stateAt(earlier).counters;
    if (state.type() != kBullet) ++state.deepestCounter();
  }
  relabel(item, state);
  if (continues) tree_.join(earlier, item);
  renumberFrom(item);

  if (next < 0) return;
  ListNumberingState following = stateAt(next);
  std::copy_n(state.counters.begin(), following.depth, following.counters.begin());
  if (following.type() != kBullet) ++following.deepestCounter();
  relabel(next, following);
  renumberFrom(next);
}

void TextEditorNumbering::demoteParagraph(int paragraph) {
  const Change change(*this);
  renumberIfStale(paragraph);
  const int previous = tree_.previousSibling(paragraph);
  if (!tree_.isItem(paragraph))
    startList(paragraph);
  else if (stateAt(paragraph).depth == ListNumberingState::kMaxDepth || tree_.parent(paragraph) >= 0)
    return;
  else if (previous >= 0)
    demoteBelow(previous, paragraph);
  else
    demoteFirst(paragraph);
  applyListIndents(paragraph, ListIndents::OneLevelDeeper);
}

// The next item of the list that it was below.
void TextEditorNumbering::promoteBehind(int parent, int item) {
  putFollowingBelow(item);
  tree_.cutFromPrevious(item);
  tree_.cutFromParent(item);
  tree_.linkSiblings(item, tree_.nextSibling(parent));
  tree_.linkSiblings(parent, item);
  renumber(item);
}

// An item that is deep without being below another one.
void TextEditorNumbering::promoteAlone(int item) {
  const int previous = tree_.previousSibling(item);
  putFollowingBelow(item);
  tree_.cutFromPrevious(item);
  ListNumberingState state = stateAt(item);
  state.setDepth(state.depth - 1);
  if (previous >= 0) state.deepestCounter() = stateAt(previous).counters[state.depth - 1] + 1;
  relabel(item, state);
  for (int later = item + 1; later < editor_.paragraphCount(); ++later)
    if (tree_.isItem(later) && tree_.parent(later) < 0 && tree_.previousSibling(later) < 0 &&
        stateAt(later).continuesFrom(state))
      return tree_.linkSiblings(item, later);
}

void TextEditorNumbering::promoteParagraph(int paragraph) {
  if (!tree_.isItem(paragraph) || stateAt(paragraph).depth < 2 || tree_.firstChild(paragraph) >= 0) return;
  const Change change(*this);
  renumberIfStale(paragraph);
  int first = paragraph;
  while (tree_.previousSibling(first) >= 0) first = tree_.previousSibling(first);
  if (const int parent = tree_.parent(first); parent >= 0)
    promoteBehind(parent, paragraph);
  else
    promoteAlone(paragraph);
  renumberFrom(paragraph);
  applyListIndents(paragraph, ListIndents::OneLevelUp);
}
