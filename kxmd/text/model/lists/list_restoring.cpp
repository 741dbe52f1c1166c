#include "text/model/lists/numbering.h"
#include "text/model/text_editor.h"

// Lists that go back to what they were.

void TextEditorNumbering::exchangeRememberedFormat(int paragraph) {
  TextEditorParagraph* exchanged = editor_.paragraphAt(paragraph);
  if (!exchanged) return;
  RememberedParagraphFormat& remembered = editor_.rememberedFormat;
  std::swap(exchanged->format.firstIndent, remembered.firstIndent);
  std::swap(exchanged->format.leftIndent, remembered.leftIndent);
  std::swap(exchanged->format.tabStops, remembered.tabStops);
}

void TextEditorNumbering::undoAutoList(int paragraph) {
  exchangeRememberedFormat(paragraph);
  const KxString& separator = editor_.rememberedFormat.typedSeparator;
  for (TextEditorLocation at(editor_, paragraph); TextEditorFragment* fragment = at.getFragment();
       at = at.next(LineEnds::Skip)) {
    if (fragment->endsParagraph()) return;
    if (!fragment->isCharacter(L"\t")) continue;
    if (!separator.isEmpty()) fragment->setText(separator);
    return;
  }
}

void TextEditorNumbering::restoreStates() {
  const int count = editor_.paragraphCount();
  const int head = static_cast<int>(headStates.size());
  const int tail = static_cast<int>(tailStates.size());
  const int inserted = count - tail - head;
  const auto shift = [&](int& link) {
    if (link >= head) link += inserted;
  };
  for (int i = 0; i < std::min(head, count); ++i) {
    ListNumberingState& state = stateAt(i) = headStates[i];
    shift(state.links.firstChild);
    shift(state.links.nextSibling);
  }
  for (int i = 0; i < tail; ++i) {
    const int paragraph = count - tail + i;
    if (!editor_.paragraphAt(paragraph) || tree_.isItem(paragraph)) continue;
    ListNumberingState& state = stateAt(paragraph) = tailStates[i];
    for (const auto link : ListLinks::kAll) shift(state.links.*link);
  }
}
