/*
 * Keeps the numbers of list items in step with the tree that links them. linkToPreviousList puts a
 * paragraph that has no links into an earlier list, or else gathers later ones behind it, and then
 * renumberFrom walks what hangs on it. renumber takes an item's counters from its parent or
 * previous sibling, so those must be right before it runs.
 */
#include "text/model/numbering.h"
#include "text/model/text_editor.h"

void TextEditorNumbering::renumber(int item) {
  ListNumberingState& state = stateAt(item);
  const int parent = tree_.parent(item);
  const int previous = tree_.previousSibling(item);
  if (parent >= 0) {
    state.setDepth(stateAt(parent).depth + 1);
    state.takeLevels(stateAt(parent));
    state.deepestCounter() = 1;
  } else if (previous >= 0) {
    state.setDepth(stateAt(previous).depth);
    state.takeLevels(stateAt(previous));
    ++state.deepestCounter();
  } else {
    // An item with neither begins a list: at depth 3 its counters become 1, 1, 1.
    std::fill_n(state.counters.begin(), state.depth, 1);
  }
  relabel(item);
}

void TextEditorNumbering::renumberFrom(int paragraph) {
  if (!tree_.isItem(paragraph)) return;
  const Change change(*this);
  std::vector<bool> isReached(editor_.paragraphCount());
  std::vector<int> open = {paragraph};
  while (!open.empty()) {
    const int item = open.back();
    open.pop_back();
    if (item < 0 || isReached[item]) continue;
    isReached[item] = true;
    // The first item keeps its number and the rest follows from it. If it is 3 and has a child and
    // a next sibling, the child gets 1, then the sibling 4.
    if (item != paragraph) renumber(item);
    open.push_back(tree_.nextSibling(item));
    open.push_back(tree_.firstChild(item));  // first, with all that is below it
  }
}

bool TextEditorNumbering::joinsListOf(int paragraph, int earlier, LabelNumbers numbers) {
  ListNumberingState& state = stateAt(paragraph);
  const ListNumberingState& before = stateAt(earlier);
  if (numbers == LabelNumbers::Continue) return state.continuesFrom(before);
  if (!state.hasSameFormat(before) || !state.hasSameOuterLevels(before)) return false;
  if (state.type() == kBullet) return true;
  // An item that already has a next one was continued by that.
  const int next = tree_.nextSibling(earlier);
  // A 3 joins behind a 2, a 5 doesn't. A next item further down is no obstacle, since this
  // paragraph comes between the two.
  return state.counters[state.depth - 1] == before.counters[state.depth - 1] + 1 &&
         (next < 0 || next > paragraph);
}

void TextEditorNumbering::linkToPreviousList(int paragraph, LabelNumbers numbers) {
  if (!tree_.isItem(paragraph) || tree_.previousSibling(paragraph) >= 0 || tree_.parent(paragraph) >= 0)
    return;
  const Change change(*this);
  const auto linkToEarlier = [&] {
    for (int earlier = paragraph - 1; earlier >= 0; --earlier) {
      if (!tree_.isItem(earlier)) continue;
      if (stateAt(paragraph).isDirectChildOf(stateAt(earlier))) {
        tree_.linkChild(earlier, tree_.rebuild(paragraph, tree_.firstChild(earlier)));
        return true;
      }
      if (joinsListOf(paragraph, earlier, numbers)) {
        tree_.join(earlier, paragraph);
        return true;
      }
    }
    return false;
  };
  if (!linkToEarlier())
    for (int later = paragraph + 1; later < editor_.paragraphCount(); ++later)
      if (tree_.isItem(later) && tree_.previousSibling(later) < 0 && tree_.parent(later) < 0 &&
          stateAt(later).continuesFrom(stateAt(paragraph)))
        tree_.rebuild(paragraph, later);
  // renumberFrom leaves out the item it starts at, so its label is renewed here.
  relabel(paragraph);
  renumberFrom(paragraph);
}
