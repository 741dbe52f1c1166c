/*
 * Keeps the list items of a text linked as a tree, with the links stored in the paragraphs' own
 * states. Reading goes through one check that turns stale links into -1, and changes are built
 * from the two-sided linking of siblings and of parent and child. Only the first child holds a
 * link to its parent, so its later siblings are reached through it. Larger repairs gather the
 * items and link them again by depth.
 */
#include "text/model/lists/list_tree.h"

#include <set>
#include <vector>

#include "text/model/text_editor.h"

bool ListTree::isItem(int paragraph) const {
  const TextEditorParagraph* found = editor_.paragraphAt(paragraph);
  return found && found->listState.isInList();
}

ListLinks& ListTree::links(int item) const { return editor_.paragraphAt(item)->listState.links; }

int ListTree::follow(int item, int ListLinks::*link) const {
  const int target = isItem(item) ? links(item).*link : -1;
  const bool isForward = link == &ListLinks::firstChild || link == &ListLinks::nextSibling;
  // Forward links must lead to a higher paragraph number and the others to a lower one, which
  // rules out loops.
  return isItem(target) && (isForward ? target > item : target < item) ? target : -1;
}

int ListTree::lastSibling(int item) const {
  while (nextSibling(item) >= 0) item = nextSibling(item);
  return item;
}

int ListTree::itemBefore(int item) const {
  const int above = parent(item);
  return above >= 0 ? above : previousSibling(item);
}

void ListTree::linkSiblings(int previous, int next) {
  if (isItem(previous)) links(previous).nextSibling = next;
  if (isItem(next)) links(next).previousSibling = previous;
}

void ListTree::linkChild(int parent, int child) {
  if (isItem(parent)) links(parent).firstChild = child;
  if (isItem(child)) links(child).parent = parent;
}

void ListTree::cutFromPrevious(int item) {
  linkSiblings(previousSibling(item), -1);
  linkSiblings(-1, item);
}

void ListTree::cutFromParent(int item) {
  linkChild(parent(item), -1);
  linkChild(-1, item);
}

void ListTree::takeOut(int item) {
  const int previous = previousSibling(item);
  const int next = nextSibling(item);
  const int child = firstChild(item);
  // If the item was a first child, the next sibling takes over that role. Otherwise parent is -1
  // here and the next one just has no parent.
  linkChild(parent(item), next);
  linkSiblings(previous, next);
  if (child < 0) return;
  linkChild(-1, child);
  // The children go behind those the previous sibling has, or become its first. Without a previous
  // sibling they are left with no parent.
  if (const int last = lastChild(previous); last >= 0)
    linkSiblings(last, child);
  else
    linkChild(previous, child);
}

int ListTree::rebuild(int a, int b) {
  // The set removes duplicates and sorts the items into text order, which the loop below relies
  // on.
  std::set<int> items;
  std::vector<int> open = {a, b};
  while (!open.empty()) {
    const int item = open.back();
    open.pop_back();
    if (!isItem(item) || !items.insert(item).second) continue;
    open.push_back(nextSibling(item));
    open.push_back(firstChild(item));
  }
  std::array<int, ListNumberingState::kMaxDepth + 1> lastOfDepth;
  lastOfDepth.fill(-1);
  for (const int item : items) {
    links(item) = {};
    const int depth = editor_.paragraphAt(item)->listState.depth;
    const int sibling = lastOfDepth[depth];
    const int parent = lastOfDepth[depth - 1];
    // The nearer of the two wins. Items 0 to 3 with depths 1, 2, 1, 2: item 3 has sibling 1 and
    // parent 2, so it becomes a child of 2. Depth 0 stays at -1, so outermost items get no parent.
    if (sibling > parent)
      linkSiblings(sibling, item);
    else
      linkChild(parent, item);
    lastOfDepth[depth] = item;
  }
  return items.empty() ? -1 : *items.begin();
}

void ListTree::join(int item, int joining) {
  // Read first, because rebuild empties the item's links, including those that lead out of the
  // part it collects.
  const int above = parent(item);
  const int previous = previousSibling(item);
  rebuild(item, joining);
  if (previous >= 0) links(item).previousSibling = previous;
  if (above >= 0 && parent(item) < 0) links(item).parent = above;
}
