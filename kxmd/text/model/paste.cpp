#include "access/clipboard_access.h"
#include "text/model/clipboard_format.h"
#include "text/model/lists/list_tree.h"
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

// The rest of the list finds both paragraphs in each other's place.
void exchangeListStates(TextEditor& editor, int one, int other) {
  std::swap(editor.paragraphAt(one)->listState, editor.paragraphAt(other)->listState);
  for (const auto& paragraph : editor.paragraphs())
    for (const auto link : ListLinks::kAll) {
      int& linked = paragraph->listState.links.*link;
      linked = linked == one ? other : linked == other ? one : linked;
    }
}

}  // namespace

// The text before the caret goes to the first pasted paragraph, and what was pasted behind the last one comes
// before the text after the caret. List labels are written anew, for they stand at the start of a paragraph.
void TextEditor::insertPastedText(PastedText& text, PasteMode mode) {
  attributeTable_.addFrom(text.attributes);
  TextEditorLocation caret = anchor_;
  if (isInListLabel(caret)) caret = paragraphStartLocation(caret.paragraph);
  TextEditorParagraph& edited = *caret.getParagraph();
  if (edited.listState.isInList()) {
    const int offset = caret.charOffset(TextSide::Start) - edited.listState.labelLength;
    edited.removeListLabelFragments();
    caret.setCharOffset(offset, TextSide::Start);
  }

  const int first = caret.paragraph;
  bool goesOn = false;
  if (!text.paragraphs.isEmpty()) {
    caret.paragraph += text.paragraphs.count();
    insertParagraphs(first, text.paragraphs);
    TextEditorParagraph& start = *paragraphAt(first);
    const bool hasTextBefore = caret.line > 0 || caret.fragment > 0;
    const bool hasOwnFormat = mode != PasteMode::WithoutParagraphFormat && mode != PasteMode::WithoutFormat;
    // An item that is divided stays one, and what stood behind the caret becomes the next.
    goesOn = hasOwnFormat && (hasTextBefore || text.beginsInParagraph) && edited.listState.isInList() &&
             !start.listState.isInList();
    if (goesOn) start.copyFormat(edited);
    // Without a format of its own the pasted text continues the paragraph with the caret.
    if (goesOn || !hasOwnFormat) exchangeListStates(*this, first, caret.paragraph);
    moveTextBefore(caret, start);
    const TextEditorCharAttributes* attributes = start.lineAt(0)->fragmentAt(0)->attributes();
    if (hasTextBefore && attributes) start.listState.refreshFollowFlags(*attributes);
    for (int i = first; i < caret.paragraph; ++i) paragraphAt(i)->buildListLabel();
    ListTree(*this).linkByLabels(first, caret.paragraph);
    caret = TextEditorLocation(*this, caret.paragraph);
  }
  const int looseCount = text.loose.count();
  caret.getLine()->fragments.insertFrom(caret.fragment, text.loose);
  caret.fragment += looseCount;
  edited.buildListLabel();
  if (edited.listState.isInList() && caret.line == 0) caret.fragment += edited.listState.labelLength;
  setCaret(caret);
  if (goesOn) TextEditorNumbering(*this).joinListOf(first, caret.paragraph);
}
