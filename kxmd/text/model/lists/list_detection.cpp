/*
 * Finds labels that stand as characters in the text and makes list items of their paragraphs. In
 * each case the label is read, its characters are removed, and the state that was read goes into
 * the paragraph, from which relabel builds a real label. detectAllLists does so for the whole
 * text, detectListAt for one paragraph and makeTypedLists for a range. The last two take a label
 * only as far as the items around it allow, while whole-text detection finds the lists once all
 * items are made.
 */
#include "access/extras.h"
#include "text/model/lists/numbering.h"
#include "text/model/text_editor.h"

// Lists that come from labels in the text.

namespace {

std::optional<TypedLabel> readTypedLabel(const TextEditor& editor, int paragraph, LabelSeparator separator) {
  const std::optional<TextEditorLocation> end = findListLabelEnd(editor, paragraph, separator);
  return end ? detectAutoList(*end) : std::nullopt;
}

}  // namespace

void TextEditorNumbering::removeTypedLabel(const TypedLabel& label) {
  TextEditorParagraph& paragraph = *label.end.getParagraph();
  // Lent to the paragraph only so that removeListLabelFragments knows how many fragments to take
  // away; the reset below leaves it a plain paragraph. The caller still has the state in the
  // label.
  paragraph.listState = label.state;
  paragraph.listState.labelLength = static_cast<int>(placesBefore(label.end).size());
  paragraph.removeListLabelFragments();
  paragraph.listState.reset();
}

void TextEditorNumbering::detectAllLists(LabelSeparator separator) {
  const Change change(*this);
  for (int paragraph = 0; paragraph < editor_.paragraphCount(); ++paragraph) {
    const std::optional<TypedLabel> label = readTypedLabel(editor_, paragraph, separator);
    const bool isStored = separator == LabelSeparator::Tab;
    // With tabs as separators, a label that doesn't read like its list stays text.
    if (!label || (isStored && !label->readsLikeItsList())) continue;
    removeTypedLabel(*label);
    stateAt(paragraph) = label->state;
    relabel(paragraph);
    if (!isStored) applyListIndents(paragraph, ListIndents::CopyOnly);
  }
  findLists(0, editor_.paragraphCount());
}

// Gives the item that the label goes on from, -1 when it begins a list, and nothing when it fits
// nowhere. A caller must therefore tell -1 from an empty result.
std::optional<int> TextEditorNumbering::itemBeforeTypedLabel(int paragraph, const TypedLabel& label) const {
  const ListNumberingState& state = label.state;
  const bool isText = label.belongsToText(), isFirst = !isText && state.isFirst();
  if (isFirst && state.depth == 1) return -1;
  int earlier = anyItemBefore(paragraph);
  while (earlier >= 0 && !state.isWrittenLike(stateAt(earlier))) earlier = anyItemBefore(earlier);
  // A label that may be plain text can be only one level deeper than the item before: behind depth
  // 1, depth 2 is near and depth 3 isn't.
  const bool isNear = earlier >= 0 && (!isText || state.depth <= stateAt(earlier).depth + 1);
  if (isNear && state.follows(stateAt(earlier))) return earlier;
  return isFirst ? std::optional(-1) : std::nullopt;
}

bool TextEditorNumbering::detectListAt(int paragraph) {
  if (!editor_.paragraphAt(paragraph)) return false;
  if (isItem(paragraph)) return true;
  const std::optional<TypedLabel> label = readTypedLabel(editor_, paragraph, LabelSeparator::AnyBlank);
  if (!label) return false;
  const Change change(*this);
  removeTypedLabel(*label);
  // Without a fitting item this passes a negative index, for which putBehind starts a new list.
  putBehind(fittingItemBefore(paragraph, label->state, &ListNumberingState::isWrittenLike), paragraph,
            label->state);
  applyListIndents(paragraph, ListIndents::CopyOnly);
  return true;
}

// What no item comes before may be a date or "e.g.", too. Within a list, numbers that go on are those of
// clauses, and would stand behind its own.
bool TextEditorNumbering::beginsItem(int paragraph, const TypedLabel& label, bool mayGoOn) const {
  if (itemBeforeTypedLabel(paragraph, label)) return true;
  const bool hasNext = mayGoOn && !label.belongsToText();
  const auto next = hasNext ? readTypedLabel(editor_, paragraph + 1, LabelSeparator::AnyBlank) : std::nullopt;
  return next && next->state.follows(label.state);
}

std::vector<int> TextEditorNumbering::makeTypedItems(int first, int last, bool isInList) {
  std::vector<int> made;
  for (int i = first; i <= last; ++i) {
    const std::optional<TypedLabel> label = readTypedLabel(editor_, i, LabelSeparator::AnyBlank);
    // The last paragraph may not look ahead, as the next one is outside the range.
    if (isItem(i) || !label || !beginsItem(i, *label, isInList && i < last)) continue;
    removeTypedLabel(*label);
    // Set at once, because the paragraphs after it look for an item before them: "2." is accepted
    // when "1." has just been made one.
    stateAt(i) = label->state;
    relabel(i);
    made.push_back(i);
  }
  return made;
}

bool TextEditorNumbering::makeTypedLists(int first, int last, const TextAround& around) {
  const Change change(*this);
  // A copy, since unlinking the first paragraph clears its state, which is needed again further
  // down.
  const ListNumberingState caretItem = stateAt(first);
  const bool isInList = caretItem.isInList();
  // The item's own label has to go first, or a typed one behind it wouldn't stand at the start of
  // the paragraph.
  if (!around.isBefore) unlinkParagraph(first, LabelCharacters::Remove);
  const std::vector<int> made = makeTypedItems(around.isBefore ? first + 1 : first, last, isInList);
  // Whole lines in front of an item's text leave it its mark.
  const bool leavesMark =
      typesWholeLines() && isInList && first < last && !around.isBefore && around.isBehind;
  const bool isFirstNew = leavesMark || (!made.empty() && made.front() == first);
  // Nothing new came of the first paragraph, so it gets its old item back, also when the function
  // then returns false.
  if (isInList && !around.isBefore && !isFirstNew) setState(first, caretItem);
  if (made.empty() && !leavesMark) return false;

  const bool isBelowItem = typesWholeLines() && first > 0 && isItem(first - 1);
  const int begin = isFirstNew ? first : first + 1;
  const int firstList = findLists(begin, last + 1, first);
  for (int i = begin; i <= last; ++i) {
    // New items written like the one at the caret go on in its list instead of standing beside it.
    if (isInList && stateAt(i).list == firstList && caretItem.isWrittenLike(stateAt(i)))
      moveList(firstList, caretItem.list);
    if (isItem(i)) {
      changedLists_.insert(stateAt(i).list);  // it may go on in one that has items behind it
      if (isBelowItem)
        indentBelow(itemBefore(i), i);
      else
        applyListIndents(i, ListIndents::CopyOnly);
    } else if (isInList && i == last && around.isBehind) {
      // The rest of the divided item's text now stands in the last paragraph and stays an item
      // there.
      setState(i, caretItem);
    } else if (isInList) {
      editor_.paragraphAt(i)->resetFormat();
    }
  }
  return true;
}
