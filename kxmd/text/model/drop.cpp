#include "text/model/copied_range.h"
#include "text/model/lists/numbering.h"
#include "text/model/pasted_text.h"
#include "text/model/selection_offsets_guard.h"
#include "text/model/text_editor.h"
#include "text/model/text_stream.h"

namespace {

// A paragraph that is selected up to its end mark is copied as a whole. A drop takes only what is selected.
// The end above a dimension's line is no paragraph's where it is copied.
void leaveLastEnd(PastedText& text) {
  if (text.loose.isEmpty()) {
    const std::unique_ptr<TextEditorParagraph> last = text.paragraphs.takeLast();
    for (const auto& line : last->lines) text.loose.appendFrom(line->fragments);
  }
  text.loose.takeLast();
}

// Whether the last of several paragraphs stays what it was, as if it had been cut and pasted.
bool keepsLastParagraph(const PastedText& text, const TextEditorLocation& at) {
  if (!text.loose.isEmpty() || text.paragraphs.count() < 2) return false;
  const TextEditorFragment* behind = at.atFragment().getFragment();
  return text.paragraphs.last()->listState.isInList() || !behind || behind->endsParagraph();
}

// What stood behind the place goes on in the last dropped paragraph.
void joinParagraphBefore(TextEditor& editor) {
  const int paragraph = editor.anchor().paragraph;
  TextEditorNumbering(editor).unlinkParagraph(paragraph, LabelCharacters::Remove);
  editor.setCaret(TextEditorLocation(editor, paragraph));
  editor.cursor().deleteChar(false);
}

// Of a paragraph's text behind its label.
int textOffset(const TextEditor& editor, int paragraph) {
  return editor.paragraphStartLocation(paragraph).charOffset(TextSide::Start);
}

// Text from a paragraph's start on takes the paragraph along, and leaves the one behind it as it is.
bool takesParagraphs(const TextEditor& editor) {
  const auto [start, end] = std::minmax(editor.anchor(), editor.active());
  return start.paragraph < end.paragraph && start <= editor.paragraphStartLocation(start.paragraph);
}

void endLists(TextEditor& editor) {
  TextEditorNumbering lists(editor);
  if (!takesParagraphs(editor)) return lists.unlinkSelectedParagraphs(false);
  const auto [first, last] = std::minmax({editor.anchor().paragraph, editor.active().paragraph});
  lists.unlinkParagraphs(first, last - 1);
}

void takeOut(TextEditor& editor) {
  if (!takesParagraphs(editor)) return editor.deleteSelection();
  const TextEditorLocation end = std::max(editor.anchor(), editor.active());
  const int first = std::min(editor.anchor(), editor.active()).paragraph;
  editor.setSelectionRange(editor.paragraphStartLocation(end.paragraph), end);
  editor.deleteSelection();
  editor.removeParagraphs(first, end.paragraph);
  editor.setCaret(editor.paragraphStartLocation(first));
}

}  // namespace

bool TextEditor::dropSelection(const TextEditorLocation& at, bool copies, bool isDimensionText) {
  if (isSelectionEmpty()) return false;
  const TextEditorLocation start = selection_.start(), end = selection_.end();
  if (start <= at && at < end) return false;
  PastedText text;
  TextStreamReader stream(selectionRecords(), true);
  if (!readPastedText(stream, *this, PasteMode::Everything, isDimensionText, text)) return false;

  const CopiedRange copied(*this);
  text.beginsInParagraph = !copied.isStartFull;

  // What is taken out lies on the other side of the place.
  const TextSide side = at < start ? TextSide::Start : TextSide::End;
  PlaceInParagraph place(at);
  if (!copies) {
    endLists(*this);
    const int offset = place.in(*this).charOffset(side);
    takeOut(*this);
    TextEditorLocation left(*this);
    left.setCharOffset(offset, side);
    place = PlaceInParagraph(left);
  }
  setCaret(place.in(*this));
  const bool keepsLast = copied.isEndFull && keepsLastParagraph(text, anchor_);
  if (copied.isEndFull && !keepsLast) leaveLastEnd(text);
  const int first = anchor_.paragraph,
            charsBefore = anchor_.charOffset(TextSide::Start) - textOffset(*this, first);
  insertPastedText(text, PasteMode::Everything);
  if (keepsLast) joinParagraphBefore(*this);
  const PlaceInParagraph behind(anchor_);
  commit();
  TextEditorLocation begin(*this);
  begin.setCharOffset(textOffset(*this, first) + charsBefore, TextSide::Start);
  setSelectionRange(begin, behind.in(*this), SelectionNotice::RefreshAndSyncAttributes);
  return true;
}
