/*
 * Tells whether a paragraph's format is the default and puts it back to that, where the default
 * line spacing is the owner's and not a fixed value.
 */
#include "text/model/paragraph.h"

#include "text/model/text_editor.h"
#include "text/model/tolerance.h"

TextEditorParagraph::TextEditorParagraph(TextEditor& owner) : owner_(owner) { resetFormat(); }

TextEditorParagraph::~TextEditorParagraph() = default;

bool TextEditorParagraph::hasDefaultFormat() const {
  // The text counts its line spacing styles from 1 for at least, its paragraphs from 1 for exactly.
  const int otherStyle = owner_.look().lineSpacingStyle() == 1 ? 1 : 2;
  // If the text has style 1, otherStyle is 1, so a paragraph with 0 or 2 passes and one with 1
  // doesn't.
  return format.alignment == 0 && isZero(format.firstIndent) && isZero(format.leftIndent) &&
         isZero(format.rightIndent) && isZero(format.spaceBefore) && isZero(format.spaceAfter) &&
         format.tabStops.count() == 0 && format.lineSpacing.style != otherStyle &&
         isSame(format.lineSpacing.factor, owner_.look().lineSpacingFactor());
}

void TextEditorParagraph::resetFormat() {
  format = {};
  // The empty format has factor 1, so the owner's must be set after it.
  format.lineSpacing.factor = owner_.look().lineSpacingFactor();
  listState.reset();
}
