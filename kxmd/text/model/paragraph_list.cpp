/*
 * Inserts, removes and frees the editor's paragraphs; single ones go through the same path as
 * whole lists.
 */
#include "text/model/text_editor.h"

TextEditorParagraph* TextEditor::insertParagraph(int index, std::unique_ptr<TextEditorParagraph> paragraph) {
  OwnedList<TextEditorParagraph> one;
  one.append(paragraph ? std::move(paragraph) : std::make_unique<TextEditorParagraph>(*this));
  const bool isInside = index >= -1 && index <= paragraphCount();
  if (isInside) insertParagraphs(index, one);
  // The count has grown by now, so an appended paragraph is at count - 1. A paragraph refused for
  // its index is destroyed with the local list.
  return isInside ? paragraphs_.at(index == -1 ? paragraphCount() - 1 : index) : nullptr;
}

void TextEditor::insertParagraphs(int index, OwnedList<TextEditorParagraph>& inserted) {
  if (index == -1) index = paragraphCount();
  paragraphs_.insertFrom(index, inserted);
}

void TextEditor::removeParagraphs(int first, int end) { paragraphs_.remove(first, end); }

void TextEditor::freeParagraphs() {
  columns_.clear();
  paragraphs_.clear();
  // Fragments point to their attributes, so these go after the paragraphs.
  attributeTable_.clear();
}
