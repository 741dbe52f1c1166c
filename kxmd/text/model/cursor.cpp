/*
 * Reads and sets how typed text will look, mostly in insertionAttributes, a copy that no fragment
 * shares. Alignment and line spacing go straight to the caret's paragraph instead.
 * syncInsertionAttributes() refreshes the copy from the fragment that attributeSource() picks, and
 * leaves it alone when there is none.
 */
#include "text/model/cursor.h"

#include "text/model/codes.h"
#include "text/model/fonts.h"
#include "text/model/text_editor.h"

TextEditorLocation TextEditorCursor::location() const { return owner_.anchor(); }

std::optional<KxString> TextEditorCursor::getFont() const { return fontDisplayName(insertionAttributes); }

void TextEditorCursor::setCharset(int charset, const KxString& ofFont) {
  // Has no effect when it is meant for another font than the current one; an empty name fits any
  // font.
  if (ofFont.isEmpty() || ofFont == insertionAttributes.font()) insertionAttributes.setCharset(charset);
}

void TextEditorCursor::setPitchAndFamily(int pitchAndFamily, const KxString& ofFont) {
  if (ofFont.isEmpty() || ofFont == insertionAttributes.font())
    insertionAttributes.setPitchAndFamily(pitchAndFamily);
}

void TextEditorCursor::setBold(bool on) {
  // With an SHX font the setting stays as it was, and getBold() gives no value.
  if (!isShxFont()) insertionAttributes.setBold(on);
}

TextEditorStyleState TextEditorCursor::getBold() const {
  return {.value = isShxFont() ? std::nullopt : std::optional(insertionAttributes.isBold())};
}

void TextEditorCursor::setItalic(bool on) {
  if (!isShxFont()) insertionAttributes.setItalic(on);
}

TextEditorStyleState TextEditorCursor::getItalic() const {
  return {.value = isShxFont() ? std::nullopt : std::optional(insertionAttributes.isItalic())};
}

void TextEditorCursor::setAlignment(int alignment) {
  // Without a paragraph at the caret nothing is set, and getAlignment() gives no value.
  if (TextEditorParagraph* paragraph = owner_.anchor().getParagraph())
    paragraph->format.alignment = alignment;
}

std::optional<int> TextEditorCursor::getAlignment() const {
  const TextEditorParagraph* paragraph = owner_.anchor().getParagraph();
  return paragraph ? std::optional(paragraph->format.alignment) : std::nullopt;
}

void TextEditorCursor::setLineSpacing(const TextEditorLineSpacing& spacing) {
  if (TextEditorParagraph* paragraph = owner_.anchor().getParagraph())
    paragraph->format.lineSpacing = spacing;
}

std::optional<TextEditorLineSpacing> TextEditorCursor::getLineSpacing() const {
  const TextEditorParagraph* paragraph = owner_.anchor().getParagraph();
  return paragraph ? std::optional(paragraph->format.lineSpacing) : std::nullopt;
}

// The fragment before the caret, or at the start of a line or a paragraph's text the one behind it.
const TextEditorFragment* TextEditorCursor::attributeSource() const {
  if (const TextEditorSelection* selection = owner_.selection()) return selection->start().getFragment();
  const TextEditorLocation& caret = owner_.anchor();
  const TextEditorLocation textStart = owner_.paragraphStartLocation(caret.paragraph);
  // On the line where the text starts, only fragments from that start on count. If it starts at
  // fragment 2, a caret at 3 takes fragment 2, but a caret at 2 takes the one behind it. On later
  // lines a caret past 0 takes the one before it.
  const bool isBehindText = caret.fragment > (caret.line > textStart.line ? 0 : textStart.fragment);
  if (isBehindText) return caret.getLine()->fragmentAt(caret.fragment - 1);
  // An empty last paragraph goes on with what was typed before it.
  const TextEditorFragment* behind = caret.getFragment();
  const bool isAtEnd = owner_.paragraphCount() > 1 && caret == owner_.lastParagraphEnd();
  return isAtEnd && behind && behind->isCharacter(kParagraphBreak) ? nullptr : behind;
}

void TextEditorCursor::syncInsertionAttributes() {
  if (!owner_.anchor().isInsideText()) return;
  // A call with the caret outside the text has returned by now and uses up no skip.
  if (syncSkipCount > 0) {
    --syncSkipCount;
    return;
  }
  const TextEditorFragment* source = attributeSource();
  if (source && source->attributes()) insertionAttributes = *source->attributes();
}
