/*
 * Puts one paragraph into the list of another, as a sibling at the same depth. The walk along
 * siblings finds the one nearest to the newcomer on the paragraph's side, whose state is copied
 * and whose links are then split. Relabelling and renumbering come last, since they need the
 * finished links.
 */
#include "text/model/lists/numbering.h"
#include "text/model/text_editor.h"

// Items that go into another paragraph's list, between those that stand around them.

void TextEditorNumbering::joinListOf(int paragraph, int joining) {
  if (paragraph == joining) return;
  const auto step = [&](int item) {
    return joining > paragraph ? tree_.nextSibling(item) : tree_.previousSibling(item);
  };
  // With siblings 2, 5 and 9 and joining 7, nearest becomes 5.
  int nearest = paragraph;
  for (int item = step(nearest); item >= 0; item = step(item)) {
    if (item == joining) return;
    const bool isBetween = (item < joining) == (paragraph < joining);
    if (!isBetween) break;
    nearest = item;
  }

  const Change change(*this);
  unlinkParagraph(joining, LabelCharacters::Remove);
  if (!tree_.isItem(paragraph)) return;
  ListNumberingState state = stateAt(nearest);
  // The links and the label length describe nearest's own place and fragments, so the copy must
  // drop them.
  state.links = {};
  state.labelLength = 0;
  stateAt(joining) = state;
  if (joining > paragraph) {
    const int child = tree_.firstChild(nearest);
    tree_.linkSiblings(joining, tree_.nextSibling(nearest));
    tree_.linkSiblings(nearest, joining);
    // A first child behind the newcomer now belongs below it: with nearest 5 and joining 7, child
    // 8 moves and child 6 stays.
    if (child > joining) {
      tree_.linkChild(nearest, -1);
      tree_.linkChild(joining, child);
    }
    ++stateAt(joining).deepestCounter();
  } else if (const int parent = tree_.parent(nearest); parent < joining) {
    tree_.linkSiblings(tree_.previousSibling(nearest), joining);
    tree_.linkSiblings(joining, nearest);
    if (parent >= 0) {
      tree_.linkChild(-1, nearest);
      tree_.linkChild(parent, joining);
    }
  }
  relabel(joining, stateAt(joining));
  renumberFrom(joining);
}
