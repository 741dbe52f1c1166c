#pragma once

#include "text/model/lists/list_numbering_state.h"

class TextEditor;

// The links between the list paragraphs of a text. A link to a paragraph that doesn't exist or is in no list,
// or in the wrong direction, counts as none (-1), so every walk along links ends.
class ListTree {
 public:
  explicit ListTree(const TextEditor& editor) : editor_(editor) {}

  bool isItem(int paragraph) const;
  int parent(int item) const { return follow(item, &ListLinks::parent); }
  int firstChild(int item) const { return follow(item, &ListLinks::firstChild); }
  int previousSibling(int item) const { return follow(item, &ListLinks::previousSibling); }
  int nextSibling(int item) const { return follow(item, &ListLinks::nextSibling); }
  int lastChild(int item) const { return lastSibling(firstChild(item)); }
  int lastSibling(int item) const;
  // The item that its number follows from: its parent or its previous sibling.
  int itemBefore(int item) const;

  // Both sides get the link. With none on one side, the other side's link is cleared.
  void linkSiblings(int previous, int next);
  void linkChild(int parent, int child);

  void cutFromPrevious(int item);
  void cutFromParent(int item);

  // Links items that have no place in the tree yet, as their labels follow from each other.
  void linkByLabels(int first, int end);
  // Closes the gap that an item leaves. Its children go to its previous sibling. It keeps its own links.
  void takeOut(int item);
  // Links two items and all that is below and behind them anew, by their depths. Answers the first of them.
  int rebuild(int a, int b);
  // The same for a second item that joins the first one's list, which stays where it is in its own.
  void join(int item, int joining);

 private:
  int follow(int item, int ListLinks::*link) const;
  ListLinks& links(int item) const;

  const TextEditor& editor_;
};
