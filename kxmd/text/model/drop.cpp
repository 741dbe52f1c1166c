#include "text/model/pasted_text.h"
#include "text/model/text_editor.h"
#include "text/model/text_stream.h"

bool TextEditor::dropSelection(const TextEditorLocation& at, bool copies, bool isDimensionText) {
  if (isSelectionEmpty()) return false;
  const TextEditorLocation start = selection_.start(), end = selection_.end();
  if (start <= at && at < end) return false;
  PastedText text;
  TextStreamReader stream(selectionRecords(), true);
  if (!readPastedText(stream, *this, PasteMode::Everything, isDimensionText, text)) return false;

  // What is taken out lies on the other side of the place.
  const TextSide side = at < start ? TextSide::Start : TextSide::End;
  const int offset = at.charOffset(side);
  const int length = end.charOffset(TextSide::Start) - start.charOffset(TextSide::Start);
  if (!copies) deleteSelection();
  TextEditorLocation caret(*this);
  caret.setCharOffset(offset, side);
  setCaret(caret);
  insertPastedText(text, PasteMode::Everything);
  commit();

  TextEditorLocation first(*this), behind(*this);
  if (side == TextSide::End) {
    behind.setCharOffset(offset, side);
    first.setCharOffset(behind.charOffset(TextSide::Start) - length, TextSide::Start);
  } else {
    first.setCharOffset(offset, side);
    behind.setCharOffset(offset + length, side);
  }
  setSelectionRange(first, behind, SelectionNotice::RefreshAndSyncAttributes);
  return true;
}
