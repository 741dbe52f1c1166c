#include "access/clipboard_access.h"
#include "text/model/clipboard_format.h"
#include "text/model/lists/numbering.h"
#include "text/model/pasted_text.h"
#include "text/model/text_editor.h"
#include "text/model/text_stream.h"

std::optional<PastedText> readCopiedText(TextEditor& target, HWND owner, PasteMode mode,
                                         bool isDimensionText) {
  if (!target.isLoaded() || !target.anchor().getLine()) return {};
  std::optional<std::vector<BYTE>> bytes;
  bool isFromThisProcess = false;
  if (const ClipboardAccess clipboard(owner); clipboard) {
    bytes = clipboard.read(textClipboardFormat());
    isFromThisProcess = clipboard.isOwnedHere();
  }
  if (!bytes) return {};
  TextStreamReader stream(std::move(*bytes), isFromThisProcess);
  PastedText text;
  if (!readPastedText(stream, target, mode, isDimensionText, text)) return {};
  return text;
}

bool TextEditor::pasteFromClipboard(HWND owner, PasteMode mode, bool isDimensionText) {
  std::optional<PastedText> text = readCopiedText(*this, owner, mode, isDimensionText);
  if (text) insertPastedText(*text, mode);
  return text.has_value();
}

namespace {

// Moves what stands before a place in a paragraph to the start of another one.
void moveTextBefore(const TextEditorLocation& place, TextEditorParagraph& target) {
  TextEditorParagraph& source = *place.getParagraph();
  OwnedList<TextEditorLine> rest;
  rest.appendFrom(source.lines, place.line);
  if (place.fragment > 0) {
    OwnedList<TextEditorFragment>& split = rest.at(0)->fragments;
    OwnedList<TextEditorFragment> behind;
    behind.appendFrom(split, place.fragment);
    source.appendLine()->fragments.appendFrom(split);
    split.appendFrom(behind);
  }
  source.lines.appendFrom(target.lines);
  target.lines = std::move(source.lines);
  source.lines = std::move(rest);
}

// Whether the first list of what is pasted came with a heading and from its first item on, as a whole section
// does.
bool beginsBelowHeading(const OwnedList<TextEditorParagraph>& paragraphs) {
  bool hasHeading = false;
  for (const auto& paragraph : paragraphs) {
    const ListNumberingState& state = paragraph->listState;
    if (state.isInList()) return hasHeading && state.isFirst();
    hasHeading = hasHeading || paragraph->lineAt(0)->fragmentCount() > 1;
  }
  return false;
}

}  // namespace

// The text before the caret goes to the first pasted paragraph, and what was pasted behind the last one comes
// before the text after the caret. List labels are written anew, for they stand at the start of a paragraph.
void TextEditor::insertPastedText(PastedText& text, PasteMode mode) {
  attributeTable_.addFrom(text.attributes);
  TextEditorLocation caret = anchor_;
  if (isInListLabel(caret)) caret = paragraphStartLocation(caret.paragraph);
  TextEditorParagraph& edited = *caret.getParagraph();
  const bool isItem = edited.listState.isInList();
  if (isItem) {
    const int offset = caret.charOffset(TextSide::Start) - edited.listState.labelLength;
    edited.removeListLabelFragments();
    edited.listState.labelLength = 0;
    caret.setCharOffset(offset, TextSide::Start);
  }

  TextEditorNumbering lists(*this);
  const int first = caret.paragraph;
  ListBeginnings begun(*this);
  TextEditorNumbering::CopiedLists copied{first, first, ListNumberingState::kNoList, false, text.origins};
  if (!text.paragraphs.isEmpty()) {
    caret.paragraph = copied.end = first + text.paragraphs.count();
    copied.haveHeading = !isItem && beginsBelowHeading(text.paragraphs);
    for (const auto& paragraph : text.paragraphs) paragraph->listState.labelLength = 0;
    const bool hasTextBefore = caret.line > 0 || caret.fragment > 0;
    const bool isPutBack = !hasTextBefore && text.origins.haveLeft(*this, first);
    insertParagraphs(first, text.paragraphs);
    copied.firstList = lists.findLists(first, copied.end);
    if (isPutBack) lists.putBackIntoLists(copied);
    begun = ListBeginnings(*this);
    TextEditorParagraph& start = *paragraphAt(first);
    const bool hasOwnFormat = mode != PasteMode::WithoutParagraphFormat && mode != PasteMode::WithoutFormat;
    // An item that is divided stays one, and what stood behind the caret becomes the next. Text without a
    // format of its own continues the paragraph with the caret.
    if (isItem && (hasTextBefore || text.beginsInParagraph || !hasOwnFormat)) {
      if (hasOwnFormat && !start.listState.isInList()) start.copyFormat(edited);
      start.listState = edited.listState;
      if (!hasOwnFormat) edited.listState.reset();
    }
    if (hasTextBefore) edited.listState.isDividedOff = true;
    moveTextBefore(caret, start);
    const TextEditorCharAttributes* attributes = start.lineAt(0)->fragmentAt(0)->attributes();
    if (hasTextBefore && attributes) start.listState.refreshFollowFlags(*attributes);
    caret = TextEditorLocation(*this, caret.paragraph);
  }
  const int looseCount = text.loose.count();
  caret.getLine()->fragments.insertFrom(caret.fragment, text.loose);
  caret.fragment += looseCount;
  setCaret(caret);
  lists.joinCopiedLists(copied, begun);
}
