/*
 * Rebuilds sibling and parent links for items that have only their labels to go by. Items are
 * added in text order, and each looks up the label that would come just before its own and the
 * label one level up. What is found among the earlier items decides the link, and the item is then
 * recorded for those behind it. Lookups give the latest item with a label, and none if its list
 * has moved on.
 */
#include <map>

#include "text/model/lists/list_tree.h"
#include "text/model/text_editor.h"

// Finds each item's place by what its label says.

namespace {

class LabelLinking {
 public:
  LabelLinking(const TextEditor& editor, ListTree& tree) : editor_(editor), tree_(tree) {}

  void add(int item) {
    const ListNumberingState& state = stateAt(item);
    const std::wstring label(state.labelText().view());
    // Links that exist already are kept. Linking comes before recording, or a bullet would find
    // itself as its own predecessor.
    if (tree_.itemBefore(item) < 0) link(item, state);
    const int above = tree_.parent(item) >= 0 ? tree_.parent(item) : parentOf(tree_.previousSibling(item));
    parents_[item] = above;
    lastChildren_[above] = item;
    byLabel_[label] = item;
  }

 private:
  const ListNumberingState& stateAt(int item) const { return editor_.paragraphAt(item)->listState; }

  void link(int item, const ListNumberingState& state) {
    ListNumberingState before = state;
    // For "2.3." this looks for "2.2." and then, a level up, for "2.". Bullets have no number to
    // count down, so their predecessor has the same label.
    if (state.type() != kBullet) --before.deepestCounter();
    const int previous = openItem(before);
    before.setDepth(state.depth - 1);
    const int parent = openItem(before);
    // A predecessor in front of the parent belongs to an older list, so the item goes below the
    // parent instead.
    if (previous > parent) return tree_.linkSiblings(previous, item);
    if (parent < 0) return;
    if (tree_.firstChild(parent) < 0) return tree_.linkChild(parent, item);
    const int last = lastChildren_[parent];
    if (stateAt(last).hasSameFormat(state)) tree_.linkSiblings(last, item);
  }

  // The last item with a label, unless its list has gone on behind it.
  int openItem(const ListNumberingState& label) const {
    const auto found = byLabel_.find(std::wstring(label.labelText().view()));
    if (found == byLabel_.end()) return -1;
    // Once "2." is linked behind "1.", the item "1.2." is closed too, as the walk up reaches a
    // parent with a next sibling.
    for (int item = found->second; item >= 0; item = parentOf(item))
      if (tree_.nextSibling(item) >= 0) return -1;
    return found->second;
  }

  int parentOf(int item) const {
    const auto found = parents_.find(item);
    return found == parents_.end() ? -1 : found->second;
  }

  const TextEditor& editor_;
  ListTree& tree_;
  std::map<std::wstring, int> byLabel_;
  std::map<int, int> parents_;  // of items, -1 for none
  std::map<int, int> lastChildren_;
};

}  // namespace

void ListTree::linkByLabels(int first, int end) {
  LabelLinking linking(editor_, *this);
  for (int item = first; item < end; ++item)
    if (isItem(item)) linking.add(item);
}
