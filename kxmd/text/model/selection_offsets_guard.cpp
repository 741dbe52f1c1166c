#include "text/model/selection_offsets_guard.h"

#include "text/model/text_editor.h"

SelectionOffsetsGuard::SelectionOffsetsGuard(TextEditor& editor)
    : editor_(editor), anchor_(placeOf(editor.anchor())), active_(placeOf(editor.active())) {}

SelectionOffsetsGuard::~SelectionOffsetsGuard() {
  if (editor_.isLoaded()) editor_.setSelectionRange(locationOf(anchor_), locationOf(active_));
}

SelectionOffsetsGuard::Place SelectionOffsetsGuard::placeOf(const TextEditorLocation& location) {
  const TextEditorParagraph* paragraph = location.getParagraph();
  int count = 0;
  for (int l = location.line; paragraph && l < paragraph->lines.count(); ++l) {
    const TextEditorLine& line = *paragraph->lineAt(l);
    for (int i = l == location.line ? location.fragment : 0; i < line.fragmentCount(); ++i)
      count += line.fragmentAt(i)->kind() != TextEditorFragment::kFieldContinuation;
  }
  return {location.paragraph, std::max(count - 1, 0)};  // without the paragraph's end mark
}

TextEditorLocation SelectionOffsetsGuard::locationOf(const Place& place) const {
  const int index = std::min(place.paragraph, editor_.paragraphCount() - 1);
  const TextEditorParagraph& paragraph = *editor_.paragraphAt(index);
  const TextEditorLocation start = editor_.paragraphStartLocation(index);
  TextEditorLocation location(editor_, index, paragraph.lines.count() - 1,
                              paragraph.lastLine()->fragmentCount() - 1);
  for (int left = place.offset; left > 0 && location > start; --left)
    location = location.previous(LineEnds::Skip).fieldStart();
  return std::max(location, start);
}
