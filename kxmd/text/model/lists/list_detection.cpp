#include "text/model/codes.h"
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
    if (!label || (isStored && !label->readsLikeItsList())) continue;
    removeTypedLabel(*label);
    stateAt(paragraph) = label->state;
    relabel(paragraph);
    if (!isStored) applyListIndents(paragraph, ListIndents::CopyOnly);
  }
  findLists(0, editor_.paragraphCount());
}

std::optional<int> TextEditorNumbering::itemBeforeTypedLabel(int paragraph,
                                                             const ListNumberingState& label) const {
  const unsigned number = label.counters[0];
  if (label.depth != 1 || label.type() == kBullet || number == 1) return -1;
  for (int earlier = paragraph - 1; number > 0 && earlier >= 0; --earlier)
    if (isItem(earlier) && stateAt(earlier).levels[0].hasSameCharacters(label.levels[0])) {
      if (stateAt(earlier).counters[0] != number - 1) break;
      return earlier;
    }
  return {};
}

bool TextEditorNumbering::detectListAt(int paragraph) {
  if (!editor_.paragraphAt(paragraph)) return false;
  if (isItem(paragraph)) return true;
  const std::optional<TypedLabel> label = readTypedLabel(editor_, paragraph, LabelSeparator::AnyBlank);
  if (!label) return false;
  const Change change(*this);
  removeTypedLabel(*label);
  putBehind(fittingItemBefore(paragraph, label->state), paragraph, label->state);
  applyListIndents(paragraph, ListIndents::CopyOnly);
  return true;
}

bool TextEditorNumbering::makeTypedLists(int first, int last, bool isFirstStartNew) {
  const Change change(*this);
  const ListNumberingState caretItem = stateAt(first);
  if (isFirstStartNew) unlinkParagraph(first, LabelCharacters::Remove);
  bool isFirstMade = false, isAnyMade = false;
  for (int i = isFirstStartNew ? first : first + 1; i <= last; ++i) {
    const std::optional<TypedLabel> label = readTypedLabel(editor_, i, LabelSeparator::AnyBlank);
    if (isItem(i) || !label || !itemBeforeTypedLabel(i, label->state)) continue;
    removeTypedLabel(*label);
    stateAt(i) = label->state;
    relabel(i);
    isAnyMade = true;
    isFirstMade = isFirstMade || i == first;
  }
  if (isFirstStartNew && !isFirstMade && caretItem.isInList()) setState(first, caretItem);
  if (!isAnyMade) return false;

  const int begin = isFirstMade ? first : first + 1;
  const int firstList = findLists(begin, last + 1, first);
  for (int i = begin; i <= last; ++i) {
    if (caretItem.isInList() && stateAt(i).list == firstList && caretItem.fitsInListOf(stateAt(i)))
      moveList(firstList, caretItem.list);
    if (isItem(i)) {
      changedLists_.insert(stateAt(i).list);  // it may go on in one that has items behind it
      applyListIndents(i, ListIndents::CopyOnly);
    } else if (caretItem.isInList()) {
      editor_.paragraphAt(i)->resetFormat();
    }
  }
  return true;
}

std::optional<TextEditorLocation> TextEditorNumbering::repeatedLabelEnd(int paragraph) const {
  if (!isItem(paragraph)) return {};
  const KxString label = stateAt(paragraph).labelText();
  TextEditorLocation at = editor_.paragraphStartLocation(paragraph);
  for (const wchar_t c : label.view()) {
    const TextEditorFragment* fragment = at.getFragment();
    if (!fragment || fragment->endsParagraph() || drawnCharacter(fragment->text()) != c) return {};
    at = at.next(LineEnds::Skip);
  }
  const TextEditorFragment* separator = at.getFragment();
  if (!separator || !isLabelSeparator(*separator)) return {};
  return at.next(LineEnds::Skip);
}

void TextEditorNumbering::removeRepeatedLabel(int paragraph) {
  const std::optional<TextEditorLocation> end = repeatedLabelEnd(paragraph);
  if (!end) return;
  editor_.setSelectionRange(editor_.paragraphStartLocation(paragraph), *end);
  editor_.deleteSelection();
}
