#include "text/model/lists/numbering.h"
#include "text/model/text_editor.h"

TextEditorNumbering::Paragraphs TextEditorNumbering::chosenParagraphs() const {
  return {std::min(editor_.anchor(), editor_.active()).paragraph,
          std::max(editor_.anchor(), editor_.active()).paragraph};
}

void TextEditorNumbering::applyListTypeToParagraph(int first, int paragraph, unsigned type) {
  renumberIfStale(paragraph);
  const TextEditorParagraph& changed = *editor_.paragraphAt(paragraph);
  const bool isEmpty = changed.lines.count() == 1 && changed.lineAt(0)->fragmentCount() == 1 &&
                       changed.lineAt(0)->fragmentAt(0)->endsParagraph();
  if (isEmpty && !editor_.isSelectionEmpty()) return;
  if (tree_.previousSibling(paragraph) >= first) return renumber(paragraph);
  tree_.cutFromPrevious(paragraph);

  ListNumberingState state = changed.listState;
  if (!state.isInList()) state.setDepth(1);
  state.deepestLevel().setNumberingType(type);
  state.deepestLevel().separator = L'.';
  state.deepestCounter() = 1;
  relabel(paragraph, state);
  renumberFrom(paragraph);
  linkToPreviousList(paragraph);
  applyListIndents(paragraph, ListIndents::Hang);
}

void TextEditorNumbering::setListType(unsigned type) {
  const Change change(*this);
  const auto [first, last] = chosenParagraphs();
  if (type == kNotNumbered) {
    for (int paragraph = last; paragraph >= first; --paragraph) {
      unlinkParagraph(paragraph, LabelCharacters::Remove);
      editor_.paragraphAt(paragraph)->resetFormat();
    }
    return;
  }
  for (int paragraph = first; paragraph <= last; ++paragraph)
    applyListTypeToParagraph(first, paragraph, type);
  if (!editor_.isSelectionEmpty()) return;

  // The rest of the list goes along.
  std::vector<int> rest;
  for (int later = first + 1; later < editor_.paragraphCount(); ++later)
    if (listTypeAt(later) == type) rest.push_back(later);
  if (rest.empty()) {
    for (int item = 0; listType_ == kNotNumbered && item < editor_.paragraphCount(); ++item)
      listType_ = listTypeAt(item);
    for (int later = first + 1; tree_.isItem(later); later = tree_.nextSibling(later))
      if (listTypeAt(later) == listType_) rest.push_back(later);
  }
  for (const int later : rest) applyListTypeToParagraph(first, later, type);
}

void TextEditorNumbering::restartNumbering() {
  const Change change(*this);
  const auto [first, last] = chosenParagraphs();
  for (int paragraph = first; paragraph <= last; ++paragraph) {
    renumberIfStale(paragraph);
    if (!tree_.isItem(paragraph) || tree_.previousSibling(paragraph) >= first) continue;
    tree_.cutFromPrevious(paragraph);
    ListNumberingState state = stateAt(paragraph);
    state.deepestCounter() = 1;
    relabel(paragraph, state);
    renumberFrom(paragraph);
  }
}

void TextEditorNumbering::continueNumbering() {
  const Change change(*this);
  const auto [first, last] = chosenParagraphs();
  for (int paragraph = first; paragraph <= last; ++paragraph) {
    renumberIfStale(paragraph);
    if (tree_.isItem(paragraph)) {
      linkToPreviousList(paragraph);
    } else {
      int earlier = paragraph - 1;
      while (earlier >= 0 && !tree_.isItem(earlier)) --earlier;
      if (earlier < 0) continue;
      makeNextItem(earlier, paragraph);
    }
    applyListIndents(paragraph, ListIndents::CopyOnly);
  }
}
