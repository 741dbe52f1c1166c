#include "text/model/lists/list_tree.h"
#include "text/model/text_editor.h"

// Paragraphs know the others of their list by index, so inserting and removing some moves those links.

namespace {

template <typename Move>
void moveLinks(const OwnedList<TextEditorParagraph>& paragraphs, Move move) {
  for (const auto& paragraph : paragraphs)
    for (const auto link : ListLinks::kAll) {
      int& linked = paragraph->listState.links.*link;
      linked = move(linked);
    }
}

}  // namespace

TextEditorParagraph* TextEditor::insertParagraph(int index, std::unique_ptr<TextEditorParagraph> paragraph) {
  OwnedList<TextEditorParagraph> one;
  one.append(paragraph ? std::move(paragraph) : std::make_unique<TextEditorParagraph>(*this));
  const bool isInside = index >= -1 && index <= paragraphCount();
  if (isInside) insertParagraphs(index, one);
  return isInside ? paragraphs_.at(index == -1 ? paragraphCount() - 1 : index) : nullptr;
}

void TextEditor::insertParagraphs(int index, OwnedList<TextEditorParagraph>& inserted) {
  if (index == -1 || index == paragraphCount()) return paragraphs_.appendFrom(inserted);
  const int count = inserted.count();
  moveLinks(paragraphs_, [&](int linked) { return linked >= index ? linked + count : linked; });
  paragraphs_.insertFrom(index, inserted);
}

void TextEditor::removeParagraphs(int first, int end) {
  // From the last to the first, since items that are below others come behind them.
  for (int i = end - 1; i >= first; --i) ListTree(*this).takeOut(i);
  paragraphs_.remove(first, end);
  moveLinks(paragraphs_, [&](int linked) { return linked >= end ? linked - (end - first) : linked; });
}

void TextEditor::freeParagraphs() {
  columns_.clear();
  paragraphs_.clear();
  attributeTable_.clear();
}
