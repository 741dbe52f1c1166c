/*
 * Carries out the list commands on the chosen paragraphs: setting a type, restarting and
 * continuing. Each command opens one Change around its loop and goes from top to bottom, so a
 * paragraph can follow what was just done to those above it. Setting a type makes items of plain
 * paragraphs and changes those that are items already. Both look at the neighbours first, to go on
 * with a list that is there before starting another.
 */
#include "text/model/lists/numbering.h"
#include "text/model/text_editor.h"

namespace {

// How many levels the next label has when a list goes on with a type of label on its outermost level: 2 for
// "(2)", whose bracket is one. None for a list of another type.
int outerLevels(const ListNumberingState& item, unsigned type) {
  int bullets = 0;
  while (bullets < item.depth && item.levels[bullets].numberingType == kBullet) ++bullets;
  // Only an item made of marks alone can go on as a mark, and then on its outermost level.
  if (type == kBullet) return bullets == item.depth ? 1 : 0;
  return bullets < item.depth && item.levels[bullets].numberingType == type ? bullets + 1 : 0;
}

// An item of the wanted type is taken with its full depth, so the new one stands beside it;
// otherwise only its outermost level counts.
int levelsBeside(const ListNumberingState& item, unsigned type) {
  return item.type() == type ? item.depth : outerLevels(item, type);
}

bool isInBrackets(const ListNumberingState& item) {
  return item.depth == 2 && item.levels[0].isOpeningBracket() && item.type() != kBullet;
}

}  // namespace

TextEditorNumbering::Paragraphs TextEditorNumbering::chosenParagraphs() const {
  const auto [first, last] = std::minmax({editor_.anchor().paragraph, editor_.active().paragraph});
  // A selection of whole paragraphs ends in the one behind them, which isn't chosen: from 2 to 5
  // it gives 2 to 4.
  return {first, editor_.selectsWholeParagraphs() ? last - 1 : last};
}

// False for a paragraph that doesn't exist, which ends the searches for the items right above and
// below at the edges of the text.
bool TextEditorNumbering::isBlank(int paragraph) const {
  if (!editor_.paragraphAt(paragraph) || isItem(paragraph)) return false;
  for (const auto& line : editor_.paragraphAt(paragraph)->lines)
    for (const auto& fragment : line->fragments)
      if (!fragment->endsParagraph() && !isLabelSeparator(*fragment)) return false;
  return true;
}

int TextEditorNumbering::itemRightAbove(int paragraph) const {
  do --paragraph;
  while (isBlank(paragraph));
  return isItem(paragraph) ? paragraph : -1;
}

int TextEditorNumbering::itemRightBelow(int paragraph, const Paragraphs& chosen, unsigned type) const {
  // What is chosen with it comes to stand in the same list.
  do ++paragraph;
  while (isBlank(paragraph) || (paragraph <= chosen.last && listTypeAt(paragraph) != type));
  return isItem(paragraph) ? paragraph : -1;
}

void TextEditorNumbering::makeItem(int paragraph, const Paragraphs& chosen, unsigned type) {
  ListNumberingState state;
  // Takes over an item's state cut to the levels that fit. When none fit, the state stays empty
  // for the next try.
  const auto goesOnWith = [&](int item, int (*levelsOf)(const ListNumberingState&, unsigned)) {
    const int levels = item < 0 ? 0 : levelsOf(stateAt(item), type);
    if (levels > 0) state = stateAt(item);
    state.setDepth(levels);
    return levels > 0;
  };
  // The nearest neighbours come first, above before below. Only when neither fits are items
  // further up tried, and these by their outermost level alone.
  bool isInList = goesOnWith(itemRightAbove(paragraph), levelsBeside) ||
                  goesOnWith(itemRightBelow(paragraph, chosen, type), levelsBeside);
  for (int item = anyItemBefore(paragraph); !isInList && item >= 0; item = anyItemBefore(item))
    isInList = goesOnWith(item, outerLevels);
  if (!isInList) {
    state.setDepth(1);
    state.deepestLevel().setNumberingType(type);
    state.list = newList();
  }
  setState(paragraph, state);
  // Has to come after setState, which carries the old flag over.
  stateAt(paragraph).isDividedOff = false;  // an item that was asked for stays, also at the end and empty
  applyListIndents(paragraph, ListIndents::Hang);
}

void TextEditorNumbering::changeItemType(int paragraph, const Paragraphs& chosen, unsigned type) {
  const int depth = stateAt(paragraph).depth;
  // Passes deeper items, so that the one found is on the same level or on one further out.
  int before = itemBefore(paragraph);
  while (before >= 0 && stateAt(before).depth > depth) before = itemBefore(before);
  const bool isBelowOther = before >= 0 && stateAt(before).depth < depth;
  // What stands behind another one on its level has that one's type.
  if (before >= chosen.first && !isBelowOther) return;

  const bool isChanged = stateAt(paragraph).type() != type;
  if (isChanged) {
    if (!isBelowOther) beginListAt(paragraph);
    // A mark needs no bracket in front: "(1)" loses the level of its bracket before it becomes
    // one.
    if (type == kBullet && isInBrackets(stateAt(paragraph))) removeOutermostLevel(paragraph);
    // Copied only now, since the calls above may have changed the item's state.
    ListNumberingState state = stateAt(paragraph);
    state.deepestLevel().setNumberingType(type);
    state.deepestCounter() = 1;
    setState(paragraph, state);
  }
  if (const int above = itemRightAbove(paragraph); above >= 0 && itemBefore(paragraph) < 0) {
    const ListNumberingState &state = stateAt(paragraph), &earlier = stateAt(above);
    const bool isChosen = above >= chosen.first;
    // Items chosen together need only fit into one list. With one outside the choice, the labels
    // must be written alike and the type must have changed, so choosing the present type again
    // joins nothing.
    if (isChosen ? state.fitsInListOf(earlier) : isChanged && state.isWrittenLike(earlier))
      moveList(state.list, earlier.list);
  }
  if (isChanged) applyListIndents(paragraph, ListIndents::Hang);
}

void TextEditorNumbering::removeOutermostLevel(int first) {
  for (int item = first; item >= 0; item = itemBehind(item)) {
    stateAt(item).removeOutermostLevel();
    relabel(item);
  }
}

void TextEditorNumbering::setListType(unsigned type) {
  const Change change(*this);
  const Paragraphs chosen = chosenParagraphs();
  for (int paragraph = chosen.first; paragraph <= chosen.last; ++paragraph) {
    if (type == kNotNumbered) {
      if (!isItem(paragraph)) continue;
      unlinkParagraph(paragraph, LabelCharacters::Remove);
      editor_.paragraphAt(paragraph)->resetFormat();
    } else if (isItem(paragraph)) {
      changeItemType(paragraph, chosen, type);
    } else if (editor_.isSelectionEmpty() || !isBlank(paragraph)) {
      // Blank paragraphs within a selection stay as they are; one that only holds the caret
      // becomes an item.
      makeItem(paragraph, chosen, type);
    }
  }
}

void TextEditorNumbering::restartNumbering() {
  const Change change(*this);
  const auto [first, last] = chosenParagraphs();
  for (int paragraph = first; paragraph <= last; ++paragraph) {
    // Only the first chosen item of a list restarts. With 4 to 7 chosen in one list, 4 gets number
    // 1, and 5 to 7 are passed because an item at or behind 4 comes before them.
    if (!isItem(paragraph) || itemBefore(paragraph) >= first) continue;
    beginListAt(paragraph);
    stateAt(paragraph).deepestCounter() = 1;
    relabel(paragraph);
  }
}

void TextEditorNumbering::continueNumbering() {
  const Change change(*this);
  const auto [first, last] = chosenParagraphs();
  for (int paragraph = first; paragraph <= last; ++paragraph) {
    if (isItem(paragraph)) {
      linkToPreviousList(paragraph);
    } else if (const int earlier = anyItemBefore(paragraph); earlier >= 0) {
      // A plain paragraph joins the list of the nearest item above, whichever list that is.
      joinListOf(earlier, paragraph);
    }
    applyListIndents(paragraph, ListIndents::CopyOnly);
  }
}
