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
  for (int i = last - 1; i >= first; --i) lists.unlinkParagraph(i, LabelCharacters::Remove);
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

// An item that comes before the first one of its list is the first one then.
void takeNumber(TextEditorParagraph& dropped, const TextEditorParagraph& target) {
  if (dropped.listState.isInList() && dropped.listState.hasSameFormat(target.listState))
    dropped.listState.counters = target.listState.counters;
}

// Of the selected paragraphs, those that begin a list behind another one. They keep their numbers anywhere.
std::vector<bool> otherListsBegun(const TextEditor& editor) {
  const auto [start, end] = std::minmax(editor.anchor(), editor.active());
  const ListTree lists(editor);
  std::vector<bool> begun;
  bool hasList = false;
  for (int i = start.paragraph; i <= end.paragraph; ++i) {
    begun.push_back(hasList && lists.isItem(i) && lists.itemBefore(i) < 0);
    hasList = hasList || lists.isItem(i);
  }
  return begun;
}

// An item of an inner level comes below the item above it.
void takeOuterNumbers(TextEditor& editor, int paragraph) {
  ListNumberingState& state = editor.paragraphAt(paragraph)->listState;
  int above = paragraph - 1;
  while (above >= 0 && !editor.paragraphAt(above)->listState.isInList()) --above;
  if (above < 0) return;
  const ListNumberingState& outer = editor.paragraphAt(above)->listState;
  const int count = std::clamp(state.depth - 1, 0, outer.depth);
  std::copy_n(outer.counters.begin(), count, state.counters.begin());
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
  if (copied.isEndFull) leaveLastEnd(text);
  text.beginsInParagraph = !copied.isStartFull;
  const std::vector<bool> beginsOtherList = otherListsBegun(*this);

  // What is taken out lies on the other side of the place.
  const TextSide side = at < start ? TextSide::Start : TextSide::End;
  TextEditorNumbering lists(*this);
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
  if (!text.paragraphs.isEmpty()) takeNumber(*text.paragraphs.at(0), *anchor_.getParagraph());
  const int first = anchor_.paragraph,
            charsBefore = anchor_.charOffset(TextSide::Start) - textOffset(*this, first);
  insertPastedText(text, PasteMode::Everything);
  const int last = anchor_.paragraph;
  for (int i = first; i <= last; ++i) {
    if (i < last && beginsOtherList[static_cast<std::size_t>(i - first)]) continue;
    takeOuterNumbers(*this, i);
    lists.linkToPreviousList(i, last + 1);
  }
  lists.renumberFollowing();
  const PlaceInParagraph behind(anchor_);
  commit();
  TextEditorLocation begin(*this);
  begin.setCharOffset(textOffset(*this, first) + charsBefore, TextSide::Start);
  setSelectionRange(begin, behind.in(*this), SelectionNotice::RefreshAndSyncAttributes);
  return true;
}
