#include "text/model/lists/numbering.h"
#include "text/model/text_editor.h"

TextEditorNumbering::Paragraphs TextEditorNumbering::chosenParagraphs() const {
  return {std::min(editor_.anchor(), editor_.active()).paragraph,
          std::max(editor_.anchor(), editor_.active()).paragraph};
}

void TextEditorNumbering::applyListTypeToParagraph(int first, int paragraph, unsigned type) {
  const TextEditorParagraph& changed = *editor_.paragraphAt(paragraph);
  const bool isEmpty = changed.lines.count() == 1 && changed.lineAt(0)->fragmentCount() == 1 &&
                       changed.lineAt(0)->fragmentAt(0)->endsParagraph();
  if (isEmpty && !editor_.isSelectionEmpty()) return;

  ListNumberingState state = changed.listState;
  if (state.isInList()) {
    // What stands behind another one on its level has that one's type.
    int before = itemBefore(paragraph);
    while (before >= 0 && stateAt(before).depth > state.depth) before = itemBefore(before);
    const bool isFirstOfLevel = before < 0 || stateAt(before).depth < state.depth;
    if (!isFirstOfLevel && before >= first) return;
    if (!isFirstOfLevel) beginListAt(paragraph);
    state.list = stateAt(paragraph).list;
  } else {
    state.setDepth(1);
    state.list = newList();
  }
  state.deepestLevel().setNumberingType(type);
  state.deepestLevel().separator = L'.';
  state.deepestCounter() = 1;
  setState(paragraph, state);
  linkToPreviousList(paragraph);
  applyListIndents(paragraph, ListIndents::Hang);
}

void TextEditorNumbering::setListType(unsigned type) {
  const Change change(*this);
  const auto [first, last] = chosenParagraphs();
  if (type == kNotNumbered) {
    for (int paragraph = first; paragraph <= last; ++paragraph) {
      unlinkParagraph(paragraph, LabelCharacters::Remove);
      editor_.paragraphAt(paragraph)->resetFormat();
    }
    return;
  }
  for (int paragraph = first; paragraph <= last; ++paragraph)
    applyListTypeToParagraph(first, paragraph, type);
  if (!editor_.isSelectionEmpty()) return;
  // Later lists of this type go along.
  for (int later = first + 1; later < editor_.paragraphCount(); ++later)
    if (listTypeAt(later) == type) applyListTypeToParagraph(first, later, type);
}

void TextEditorNumbering::restartNumbering() {
  const Change change(*this);
  const auto [first, last] = chosenParagraphs();
  for (int paragraph = first; paragraph <= last; ++paragraph) {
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
      joinListOf(earlier, paragraph);
    }
    applyListIndents(paragraph, ListIndents::CopyOnly);
  }
}
