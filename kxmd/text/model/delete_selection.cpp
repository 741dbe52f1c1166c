#include "text/model/pasted_text.h"
#include "text/model/text_editor.h"

// Text that goes, and what may take its place.

namespace {

// Removes fragments from lines of one paragraph. A line that loses all of them goes as well.
void removeFragments(TextEditorParagraph& paragraph, int line, int first, int end) {
  paragraph.lineAt(line)->fragments.remove(first, end);
  if (paragraph.lineAt(line)->fragments.isEmpty()) paragraph.lines.remove(line);
}

void removeText(TextEditorParagraph& paragraph, const TextEditorLocation& start,
                const TextEditorLocation& end) {
  if (end.line == start.line) return removeFragments(paragraph, start.line, start.fragment, end.fragment);
  removeFragments(paragraph, end.line, 0, end.fragment);
  paragraph.lines.remove(start.line + 1, end.line);
  removeFragments(paragraph, start.line, start.fragment, paragraph.lineAt(start.line)->fragmentCount());
}

}  // namespace

// Of a whole text, an empty line stays that is like its first one.
bool TextEditor::selectsWholeParagraphs() const {
  const auto& [start, end] = std::minmax(anchor_, active_);
  return start.paragraph < end.paragraph && start <= paragraphStartLocation(start.paragraph) &&
         end <= paragraphStartLocation(end.paragraph) && (start.paragraph > 0 || end.hasNext());
}

void TextEditor::deleteSelection() {
  if (isSelectionEmpty()) return;
  const TextEditorLocation start = selection_.start();
  TextEditorLocation end = selection_.end();
  if (selectsWholeParagraphs()) {
    removeParagraphs(start.paragraph, end.paragraph);
    return setCaret(paragraphStartLocation(start.paragraph));
  }
  TextEditorParagraph& paragraph = *paragraphAt(start.paragraph);

  if (end.paragraph > start.paragraph) {
    end.line += paragraph.lines.count();
    paragraph.lines.appendFrom(paragraphAt(end.paragraph)->lines);
    removeParagraphs(start.paragraph + 1, end.paragraph + 1);
  }

  removeText(paragraph, start, end);
  anchor_ = active_ = start;
  anchorOffset_ = activeOffset_ = start.charOffset(TextSide::Start);
  leaveLabelEnds();  // the label may stand alone on its line now
}

void TextEditor::replaceWords(const TextEditorRange& range, PastedText& words) {
  attributeTable_.addFrom(words.attributes);
  TextEditorParagraph& paragraph = *range.start.getParagraph();
  const bool isBehindLabel = range.start == paragraphStartLocation(range.start.paragraph);
  removeText(paragraph, range.start, range.end);
  range.start.getLine()->fragments.insertFrom(range.start.fragment, words.loose);
  if (!isBehindLabel) return;
  // It looks like the first character.
  paragraph.removeListLabelFragments();
  paragraph.buildListLabel();
}
