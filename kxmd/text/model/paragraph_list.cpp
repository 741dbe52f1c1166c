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

namespace {

// Takes a paragraph out of its list and closes the gap there.
class ListRemoval {
 public:
  ListRemoval(TextEditor& editor, int removed) : editor_(editor), removed_(removed) {}

  void run() {
    const ListLinks links = linksOf(removed_);
    if (isParagraph(links.parent)) linksOf(links.parent).firstChild = links.nextSibling;
    if (isParagraph(links.firstChild)) handOverChildren(links);
    if (isParagraph(links.previousSibling)) linksOf(links.previousSibling).nextSibling = links.nextSibling;
    if (isParagraph(links.nextSibling)) {
      linksOf(links.nextSibling).previousSibling = links.previousSibling;
      linksOf(links.nextSibling).parent = links.parent;
    }
  }

 private:
  bool isParagraph(int index) const { return editor_.paragraphAt(index) != nullptr; }
  ListLinks& linksOf(int index) { return editor_.paragraphAt(index)->listState.links; }

  void handOverChildren(const ListLinks& links) {
    linksOf(links.firstChild).parent = -1;
    if (!isParagraph(links.previousSibling)) return;
    int last = linksOf(links.previousSibling).firstChild;
    if (!isParagraph(last)) {
      linksOf(links.previousSibling).firstChild = links.firstChild;
      linksOf(links.firstChild).parent = links.previousSibling;
      return;
    }
    for (int steps = editor_.paragraphCount(); steps > 0 && isParagraph(linksOf(last).nextSibling); --steps)
      last = linksOf(last).nextSibling;
    linksOf(last).nextSibling = links.firstChild;
    linksOf(links.firstChild).previousSibling = last;
  }

  TextEditor& editor_;
  int removed_;
};

}  // namespace

void TextEditor::removeParagraph(int index) {
  ListRemoval(*this, index).run();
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
