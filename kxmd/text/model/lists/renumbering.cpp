/*
 * Keeps the items of each list linked by a list number and works out their counters from their
 * order in the text. A Change remembers how the lists began. Edits then move items between lists
 * and note the lists concerned in changedLists_, and the end of the outermost Change numbers those
 * in one pass from top to bottom. Finding lists for text that was put in is separate from this: it
 * only links items and leaves their numbers alone.
 */
#include "text/model/lists/numbering.h"
#include "text/model/text_editor.h"

// The lists of a text and the numbers of their items.

ListBeginnings::ListBeginnings(const TextEditor& editor) {
  // Goes in text order, and try_emplace leaves an existing entry as it is, so the first item of
  // each list is the one remembered.
  for (const auto& paragraph : editor.paragraphs())
    if (const ListNumberingState& state = paragraph->listState; state.isInList())
      lists_.try_emplace(state.list, Numbers{state.depth, state.counters});
}

void ListBeginnings::giveTo(ListNumberingState& first) const {
  const auto found = lists_.find(first.list);
  if (found == lists_.end()) return;
  const auto& [depth, counters] = found->second;
  const int common = std::min(depth, first.depth);
  std::copy_n(counters.begin(), common, first.counters.begin());
  std::fill_n(first.counters.begin() + common, first.depth - common, 1);
}

TextEditorNumbering::Change::Change(TextEditorNumbering& numbering) : numbering_(numbering) {
  if (!numbering.begun_) begin(ListBeginnings(numbering.editor_));
}

TextEditorNumbering::Change::Change(TextEditorNumbering& numbering, const ListBeginnings& begun)
    : numbering_(numbering) {
  if (!numbering.begun_) begin(begun);
}

void TextEditorNumbering::Change::begin(const ListBeginnings& begun) {
  selection_.emplace(numbering_.editor_);
  numbering_.begun_ = begun;
}

// An empty selection_ marks a Change within another one, which leaves the numbering to the outer
// one. The numbering needs begun_, so that is reset after it. The selection guard is a member and
// is destroyed only after this body, when the labels are already rewritten.
TextEditorNumbering::Change::~Change() {
  if (!selection_) return;
  numbering_.renumberChanged();
  numbering_.begun_.reset();
}

void TextEditorNumbering::renumberChanged() {
  std::map<int, int> last;  // item of each list
  for (int item = 0; item < editor_.paragraphCount(); ++item) {
    if (!isItem(item)) continue;
    ListNumberingState& state = stateAt(item);
    const auto [before, isFirst] = last.try_emplace(state.list, item);
    if (changedLists_.contains(state.list)) {
      // The label's text is taken before the counters change, so that only items whose label
      // really reads differently are relabelled.
      const KxString label = state.labelText();
      if (isFirst)
        begun_->giveTo(state);
      else
        state.follow(stateAt(before->second));
      if (state.labelText() != label) relabel(item);
    }
    before->second = item;
  }
  changedLists_.clear();
}

ListNumberingState& TextEditorNumbering::stateAt(int paragraph) const {
  return editor_.paragraphAt(paragraph)->listState;
}

bool TextEditorNumbering::isItem(int paragraph) const {
  return editor_.paragraphAt(paragraph) && stateAt(paragraph).isInList();
}

int TextEditorNumbering::itemBefore(int item) const {
  int before = item - 1;
  while (before >= 0 && stateAt(before).list != stateAt(item).list) --before;
  return before;
}

int TextEditorNumbering::itemBehind(int item) const {
  for (int behind = item + 1; behind < editor_.paragraphCount(); ++behind)
    if (stateAt(behind).list == stateAt(item).list) return behind;
  return -1;
}

int TextEditorNumbering::anyItemBefore(int paragraph) const {
  do --paragraph;
  while (paragraph >= 0 && !isItem(paragraph));
  return paragraph;
}

int TextEditorNumbering::newList() {
  static int last = ListNumberingState::kNoList;
  return ++last;
}

// Items of the state's own list are passed over, so the answer is in another list or -1.
int TextEditorNumbering::fittingItemBefore(int paragraph, const ListNumberingState& state, Fit fits) const {
  int item = anyItemBefore(paragraph);
  while (item >= 0 && (stateAt(item).list == state.list || !(state.*fits)(stateAt(item))))
    item = anyItemBefore(item);
  return item;
}

int TextEditorNumbering::findLists(int first, int end, int known) {
  std::vector<int> last;  // item of each list, the nearest at the end
  for (int item = 0; item < known; ++item)
    if (isItem(item)) {
      // Each list keeps only its latest item, moved to the end, so that a search from the end
      // meets the nearest list first.
      std::erase_if(last, [&](int other) { return stateAt(other).list == stateAt(item).list; });
      last.push_back(item);
    }
  int firstList = ListNumberingState::kNoList;
  for (int item = first; item < end; ++item) {
    if (!isItem(item)) continue;
    ListNumberingState& state = stateAt(item);
    const auto nearest = [&](bool (ListNumberingState::*fits)(const ListNumberingState&) const) {
      return std::find_if(last.rbegin(), last.rend(),
                          [&](int other) { return (state.*fits)(stateAt(other)); });
    };
    // All lists are tried for a direct successor before any is tried for a level below. After "2."
    // and then "a)", a "3." thus goes on from "2.", although "a)" is nearer.
    auto before = nearest(&ListNumberingState::follows);
    if (before == last.rend()) before = nearest(&ListNumberingState::isBelow);
    if (before == last.rend()) {
      state.list = newList();
    } else {
      state.list = stateAt(*before).list;
      // Turns the reverse iterator into a forward one to the same element. The list number has to
      // be read before this, as erasing makes the iterator invalid.
      last.erase(std::next(before).base());
    }
    last.push_back(item);
    if (firstList == ListNumberingState::kNoList) firstList = state.list;
  }
  return firstList;
}

void TextEditorNumbering::moveList(int from, int to) {
  changedLists_.insert({from, to});
  for (const auto& paragraph : editor_.paragraphs())
    if (paragraph->listState.isInList() && paragraph->listState.list == from) paragraph->listState.list = to;
}

// The first item takes its whole list to a new number. No beginning is remembered for that, so the
// item's own counters stand when it is numbered. Otherwise the new list ends before the first
// shallower item: in 1., 1.1, 1.2, 2. beginning at 1.2 takes that one alone, since 2. has depth 1.
void TextEditorNumbering::beginListAt(int item) {
  if (itemBefore(item) < 0) return moveList(stateAt(item).list, newList());
  const int list = stateAt(item).list, depth = stateAt(item).depth, begun = newList();
  changedLists_.insert({list, begun});
  for (int i = item; i < editor_.paragraphCount(); ++i) {
    if (stateAt(i).list != list) continue;
    if (stateAt(i).depth < depth) return;
    stateAt(i).list = begun;
  }
}
