/*
 * Derives the look of characters without codes from a text: its style is loaded first and gives
 * font, lines, slant and spacing, while height, color and vertical alignment come from the text
 * itself.
 */
#include "text/model/default_attributes.h"

#include "kxdb/mtext.h"
#include "kxdb/text_style.h"
#include "kxgi/text_style.h"

namespace {

void takeFont(TextEditorCharAttributes& attributes, const KxGiTextStyle& style) {
  if (style.isTtfFont()) {
    KxString typeface;
    bool bold, italic;
    int charset, pitch, family;
    style.font(typeface, bold, italic, charset, pitch, family);
    attributes.setFont(typeface, false);
    attributes.setBold(bold);
    attributes.setItalic(italic);
    attributes.setCharset(charset);
    // Packs both into one number, with the family above the low four bits: family 2 and pitch 2
    // give 34.
    attributes.setPitchAndFamily(family * 16 + pitch);
    return;
  }
  const KxTtfDescriptor descriptor = style.ttfdescriptor();
  attributes.setFont(descriptor.fileName.isEmpty() ? descriptor.typeface : descriptor.fileName, true);
  attributes.setBigFont(style.bigFontFileName());
  // The character set is the second lowest byte of the flags.
  attributes.setCharset(descriptor.flags >> 8 & 0xFF);
}

// Of the whole text, when its contents begin with one.
int verticalAlignmentOf(std::wstring_view contents) {
  // A code further in isn't looked for, and anything else at the start, \A0 included, gives 0.
  return contents.starts_with(L"\\A1") ? 1 : contents.starts_with(L"\\A2") ? 2 : 0;
}

}  // namespace

TextEditorCharAttributes defaultAttributesOf(const KxDbMText& mtext) {
  constexpr double kDegrees = 57.29577951308232;
  KxGiTextStyle style;
  giFromDbTextStyle(style, mtext.textStyle());
  TextEditorCharAttributes attributes;
  takeFont(attributes, style);
  attributes.setHeight(mtext.textHeight());
  attributes.setUnderline(style.isUnderlined());
  attributes.setOverline(style.isOverlined());
  attributes.setStrikethrough(style.isStrikethrough());
  attributes.setColor(mtext.color());
  // The style has the angle in radians.
  attributes.setOblique(style.obliquingAngle() * kDegrees);
  attributes.setTracking(style.trackingPercent());
  attributes.setWidthFactor(style.xScale());
  attributes.setVerticalAlignment(verticalAlignmentOf(mtext.contents().view()));
  return attributes;
}
