#include "text/model/pasted_text.h"
#include "text/model/selection_offsets_guard.h"
#include "text/model/text_editor.h"
#include "text/model/text_stream.h"

namespace {

// A paragraph that is selected up to its end mark is copied as a whole. A drop takes only what is selected.
void leaveLastEnd(PastedText& text) {
  const std::unique_ptr<TextEditorParagraph> last = text.paragraphs.takeLast();
  for (const auto& line : last->lines) text.loose.appendFrom(line->fragments);
  text.loose.takeLast();
}

}  // namespace

bool TextEditor::dropSelection(const TextEditorLocation& at, bool copies, bool isDimensionText) {
  if (isSelectionEmpty()) return false;
  const TextEditorLocation start = selection_.start(), end = selection_.end();
  if (start <= at && at < end) return false;
  PastedText text;
  TextStreamReader stream(selectionRecords(), true);
  if (!readPastedText(stream, *this, PasteMode::Everything, isDimensionText, text)) return false;

  const bool isLastWhole = isParagraphFullySelected(end.paragraph) &&
                           end.line == end.getParagraph()->lines.count() - 1 &&
                           end.fragment == end.getLine()->fragmentCount() - 1;
  if (isLastWhole) leaveLastEnd(text);

  // What is taken out lies on the other side of the place.
  const TextSide side = at < start ? TextSide::Start : TextSide::End;
  const int offset = at.charOffset(side);
  if (!copies) deleteSelection();
  TextEditorLocation caret(*this);
  caret.setCharOffset(offset, side);
  setCaret(caret);
  const int firstOffset = caret.charOffset(TextSide::Start);
  insertPastedText(text, PasteMode::Everything);
  const PlaceInParagraph behind(anchor_);
  commit();
  TextEditorLocation first(*this);
  first.setCharOffset(firstOffset, TextSide::Start);
  setSelectionRange(first, behind.in(*this), SelectionNotice::RefreshAndSyncAttributes);
  return true;
}
