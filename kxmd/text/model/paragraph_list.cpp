#include "text/model/list_tree.h"
#include "text/model/text_editor.h"

// Paragraphs know the others of their list by index, so inserting and removing one moves those links.

TextEditorParagraph* TextEditor::insertParagraph(int index, std::unique_ptr<TextEditorParagraph> paragraph) {
  TextEditorParagraph* inserted = paragraphs_.insert(
      index, paragraph ? std::move(paragraph) : std::make_unique<TextEditorParagraph>(*this));
  if (!inserted || index == -1) return inserted;
  for (const auto& other : paragraphs_)
    for (const auto link : ListLinks::kAll)
      if (other->listState.links.*link >= index) ++(other->listState.links.*link);
  return inserted;
}

void TextEditor::removeParagraph(int index) {
  ListTree(*this).takeOut(index);
  paragraphs_.remove(index);
  for (const auto& other : paragraphs_)
    for (const auto link : ListLinks::kAll)
      if (other->listState.links.*link > index) --(other->listState.links.*link);
}

void TextEditor::freeParagraphs() {
  columns_.clear();
  paragraphs_.clear();
  attributeTable_.clear();
}
