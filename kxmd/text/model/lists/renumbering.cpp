#include "text/model/lists/numbering.h"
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
    std::fill_n(state.counters.begin(), state.depth, 1);
  }
  relabel(item);
  isStale_[item] = false;
  isRenumbered_[item] = true;
}

bool TextEditorNumbering::isStale(int item) const {
  const int before = tree_.itemBefore(item);
  return isStale_[item] || (before >= 0 && isRenumbered_[before]);
}

void TextEditorNumbering::renumberIfStale(int item) {
  if (tree_.isItem(item) && isStale(item)) renumber(item);
}

// From the start, for each number follows from one before it.
void TextEditorNumbering::renumberStale() {
  for (int item = 0; item < editor_.paragraphCount(); ++item) renumberIfStale(item);
  isRenumbered_.assign(isRenumbered_.size(), false);
}

void TextEditorNumbering::renumberFrom(int paragraph) {
  if (!tree_.isItem(paragraph)) return;
  const Change change(*this);
  for (const int item : {tree_.nextSibling(paragraph), tree_.firstChild(paragraph)})
    if (item >= 0) isStale_[item] = true;
}

void TextEditorNumbering::renumberFollowing() {
  const Change change(*this);
  for (int item = 0; item < editor_.paragraphCount(); ++item)
    isStale_[item] = isStale_[item] || (tree_.isItem(item) && tree_.itemBefore(item) >= 0);
}

// Not when the list has gone on with its next item before, or has other items there.
bool TextEditorNumbering::canBeBelow(int paragraph, int earlier) const {
  const int next = tree_.nextSibling(earlier), child = tree_.firstChild(earlier);
  return (next < 0 || next > paragraph) && stateAt(paragraph).isDirectChildOf(stateAt(earlier)) &&
         (child < 0 || stateAt(child).hasSameFormat(stateAt(paragraph)));
}

void TextEditorNumbering::linkPastedLists(int first, int last) {
  const Change change(*this);
  tree_.linkByLabels(first, last + 1);
  for (int i = first; i <= last; ++i)
    if (tree_.isItem(i)) return linkToPreviousList(i, last + 1);
}

void TextEditorNumbering::linkToPreviousList(int paragraph) { linkToPreviousList(paragraph, paragraph + 1); }

void TextEditorNumbering::linkToPreviousList(int paragraph, int behind) {
  if (!tree_.isItem(paragraph) || tree_.previousSibling(paragraph) >= 0 || tree_.parent(paragraph) >= 0)
    return;
  const Change change(*this);
  const auto linkToEarlier = [&] {
    for (int earlier = paragraph - 1; earlier >= 0; --earlier) {
      if (!tree_.isItem(earlier)) continue;
      if (canBeBelow(paragraph, earlier)) {
        tree_.linkChild(earlier, tree_.rebuild(paragraph, tree_.firstChild(earlier)));
        return true;
      }
      if (stateAt(paragraph).continuesFrom(stateAt(earlier))) {
        tree_.join(earlier, paragraph);
        return true;
      }
    }
    return false;
  };
  if (!linkToEarlier()) {
    renumberStale();
    for (int later = behind; later < editor_.paragraphCount(); ++later)
      if (tree_.isItem(later) && tree_.previousSibling(later) < 0 && tree_.parent(later) < 0 &&
          stateAt(later).continuesFrom(stateAt(paragraph)))
        tree_.rebuild(paragraph, later);
  }
  relabel(paragraph);
  renumberFrom(paragraph);
}
