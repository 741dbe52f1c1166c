/*
 * Notes each end of the selection as a paragraph number and a count of characters up to the
 * paragraph's end, and sets both again when the guard goes out of scope. The constructor counts
 * before the caller's changes, and the destructor counts back through the paragraphs as they are
 * then.
 */
#include "text/model/selection_offsets_guard.h"

#include "text/model/text_editor.h"

namespace {

// A field counts as one, since its continuations are left out. With c, d and the end mark behind
// the place the answer is 3 - 1 = 2.
int charactersBehind(const TextEditorLocation& location) {
  const TextEditorParagraph* paragraph = location.getParagraph();
  int count = 0;
  for (int l = location.line; paragraph && l < paragraph->lines.count(); ++l) {
    const TextEditorLine& line = *paragraph->lineAt(l);
    for (int i = l == location.line ? location.fragment : 0; i < line.fragmentCount(); ++i)
      count += line.fragmentAt(i)->kind() != TextEditorFragment::kFieldContinuation;
  }
  return std::max(count - 1, 0);  // without the paragraph's end mark
}

}  // namespace

PlaceInParagraph::PlaceInParagraph(const TextEditorLocation& location)
    : paragraph(location.paragraph), offset(charactersBehind(location)) {}

TextEditorLocation PlaceInParagraph::in(const TextEditor& editor) const {
  const int index = std::min(paragraph, editor.paragraphCount() - 1);
  const TextEditorParagraph& found = *editor.paragraphAt(index);
  const TextEditorLocation start = editor.paragraphStartLocation(index);
  TextEditorLocation location(editor, index, found.lines.count() - 1, found.lastLine()->fragmentCount() - 1);
  // Goes back from the end mark by one character or one whole field per count, so 2 leads from the
  // mark to c again. It stops at the label when the text has become shorter.
  for (int left = offset; left > 0 && location > start; --left)
    location = location.previous(LineEnds::Skip).fieldStart();
  return std::max(location, start);
}

SelectionOffsetsGuard::SelectionOffsetsGuard(TextEditor& editor)
    : editor_(editor), anchor_(editor.anchor()), active_(editor.active()) {}

SelectionOffsetsGuard::~SelectionOffsetsGuard() {
  // The check has to be here too, since in() reads a paragraph before setSelectionRange() can make
  // its own.
  if (editor_.isLoaded()) editor_.setSelectionRange(anchor_.in(editor_), active_.in(editor_));
}
