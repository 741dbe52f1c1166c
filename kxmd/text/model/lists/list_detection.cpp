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
  tree_.linkByLabels(0, editor_.paragraphCount());
}

std::optional<int> TextEditorNumbering::itemBeforeTypedLabel(int paragraph,
                                                             const ListNumberingState& label) const {
  const unsigned number = label.counters[0];
  if (label.depth != 1 || label.type() == kBullet || number == 1) return -1;
  for (int earlier = paragraph - 1; number > 0 && earlier >= 0; --earlier)
    if (tree_.isItem(earlier) && stateAt(earlier).levels[0].hasSameCharacters(label.levels[0])) {
      if (stateAt(earlier).counters[0] != number - 1) break;
      return earlier;
    }
  return {};
}

bool TextEditorNumbering::detectListAt(int paragraph, LabelNumbers numbers) {
  if (!editor_.paragraphAt(paragraph)) return false;
  if (tree_.isItem(paragraph)) return true;
  const std::optional<TypedLabel> label = readTypedLabel(editor_, paragraph, LabelSeparator::AnyBlank);
  if (!label) return false;
  const std::optional<int> before = itemBeforeTypedLabel(paragraph, label->state);
  if (!before && numbers == LabelNumbers::Keep) return false;
  const Change change(*this);
  removeTypedLabel(*label);
  if (numbers == LabelNumbers::Keep || before.value_or(-1) >= 0)
    putBehind(*before, paragraph, label->state);
  else
    setParagraphList(paragraph, label->state);
  renumberFrom(paragraph);
  applyListIndents(paragraph, ListIndents::CopyOnly);
  return true;
}

std::optional<TextEditorLocation> TextEditorNumbering::repeatedLabelEnd(int paragraph) const {
  if (!tree_.isItem(paragraph)) return {};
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
