/*
 * Carries the format of characters between three forms: codes within a text, the attributes of the
 * text editor, and the style and settings of a KxDbMText. ownFormatOf gives the format of a text
 * as a whole, applyCode changes a format by one code, and formatOf and newAttributes go from and
 * to the editor's attributes. CharacterFormat stands in the middle, so a property added to it has
 * to be carried through each of these.
 */
#include <cmath>
#include <numbers>
#include <optional>

#include "host/text/format.h"
#include "host/text/number.h"
#include "kxdb/mtext.h"
#include "kxdb/text_editor_attributes.h"
#include "kxdb/text_style.h"
#include "kxgi/text_style.h"

namespace {

// Turns radians into degrees: pi / 12 becomes 15.
constexpr double kDegrees = 180 / std::numbers::pi;

// The part before the separator, which goes with it.
std::wstring_view takePart(std::wstring_view& rest, wchar_t separator) {
  // Without a separator the whole rest is the part, and the minimum keeps the cut within the text:
  // "b1" has length 2, so 2 characters go instead of 3. Both views point into the caller's text.
  const std::wstring_view part = rest.substr(0, rest.find(separator));
  rest.remove_prefix(std::min(part.size() + 1, rest.size()));
  return part;
}

// Name|b0|i0|c0|p0, or for font files name,big font|c0
void applyFont(CharacterFormat& format, std::wstring_view argument, bool isShapeFont) {
  // "Arial|b1|i0" splits into the name "Arial" and the properties "b1|i0". For a font file,
  // "a,b|c0" gives the font "a" and the big font "b"; without a comma the big font stays empty.
  std::wstring_view names = takePart(argument, L'|');
  format.bigFont = {};
  if (isShapeFont) {
    const std::wstring_view font = takePart(names, L',');
    format.bigFont = names;
    names = font;
  }
  format.font = names;
  format.isShapeFont = isShapeFont;
  // A new font starts from plain: what the argument doesn't mention is switched off, not kept from
  // the font before.
  format.bold = format.italic = false;
  format.charset = format.pitchAndFamily = 0;
  while (!argument.empty()) {
    const std::wstring_view property = takePart(argument, L'|');
    // Two bars in a row leave an empty part, on which substr(1) would throw.
    if (property.empty()) continue;
    const int value = static_cast<int>(numberIn(property.substr(1)).value_or(0));
    switch (property[0]) {
      case L'b':
        format.bold = value != 0;
        break;
      case L'i':
        format.italic = value != 0;
        break;
      case L'c':
        format.charset = value;
        break;
      case L'p':
        format.pitchAndFamily = value;
        break;
    }
  }
}

void applyHeight(CharacterFormat& format, std::wstring_view argument) {
  const bool isFactor = argument.ends_with(L'x');
  if (isFactor) argument.remove_suffix(1);
  const std::optional<double> value = numberIn(argument);
  // With a height of 2, "1.5x" gives 3 and "1.5" gives 1.5. An argument that is no number becomes
  // 0, which the next test turns away, so the old height stays.
  const double height = value.value_or(0) * (isFactor ? format.height : 1);
  if (height > 0 && height <= kLargestNumber) format.height = height;
}

// Zero, negative and unreadable values leave the factor as it is.
void applyFactor(double& factor, std::wstring_view argument) {
  const std::optional<double> value = numberIn(argument);
  if (value && *value > 0) factor = *value;
}

// The first and the third byte change places and the middle one stays: 0x112233 becomes 0x332211.
// Doing it twice gives the old value.
unsigned withSwappedEnds(unsigned color) {
  return (color & 0xFF) << 16 | (color & 0xFF00) | (color >> 16 & 0xFF);
}

void applyColor(CharacterFormat& format, std::wstring_view argument, bool isTrueColor) {
  const std::optional<double> value = numberIn(argument);
  // The range is tested on the double, as converting a negative or too large one to unsigned would
  // be undefined.
  if (!value || *value < 0 || *value > 0xFFFFFF) return;
  const auto number = static_cast<unsigned>(*value);
  KxCmEntityColor color(KxCmEntityColor::kByColor, withSwappedEnds(number));
  // For an index the color built above is only a vessel, and the index takes the place of its
  // value.
  if (!isTrueColor) color.setColorIndex(static_cast<std::uint16_t>(number));
  format.color = color.getRGBM();
}

}  // namespace

// For lines under, over and through the text the capital switches on and the small letter off. C
// and c differ in the kind of color, F and f in the kind of font; the remaining codes exist only
// as capitals, and a letter without a case changes nothing.
void applyCode(CharacterFormat& format, wchar_t letter, std::wstring_view argument) {
  switch (letter) {
    case L'L':
    case L'l':
      format.underline = letter == L'L';
      break;
    case L'O':
    case L'o':
      format.overline = letter == L'O';
      break;
    case L'K':
    case L'k':
      format.strikethrough = letter == L'K';
      break;
    case L'Q':
      // Unlike tracking and width, the angle may be zero or negative, so it doesn't go through
      // applyFactor.
      format.oblique = numberIn(argument).value_or(format.oblique);
      break;
    case L'T':
      applyFactor(format.tracking, argument);
      break;
    case L'W':
      applyFactor(format.widthFactor, argument);
      break;
    case L'H':
      applyHeight(format, argument);
      break;
    case L'C':
    case L'c':
      applyColor(format, argument, letter == L'c');
      break;
    case L'f':
    case L'F':
      applyFont(format, argument, letter == L'F');
      break;
    case L'A':
      // Only these three exact texts count; for others, such as "3" or an empty one, the alignment
      // stays.
      if (argument == L"0" || argument == L"1" || argument == L"2")
        format.verticalAlignment = argument[0] - L'0';
      break;
  }
}

// The counterpart of newAttributes. The font names are copied into strings of their own, so the
// format doesn't depend on the life of the attributes.
CharacterFormat formatOf(const KxDbTextEditorCharAttributes& from) {
  return {.font = std::wstring(from.font().view()),
          .isShapeFont = from.isShxFont(),
          .bigFont = std::wstring(from.bigFont().view()),
          .charset = from.charset(),
          .pitchAndFamily = from.pitchAndFamily(),
          .height = from.height(),
          .bold = from.isBold(),
          .italic = from.isItalic(),
          .strikethrough = from.isStrikethrough(),
          .underline = from.isUnderline(),
          .overline = from.isOverline(),
          .color = from.color().getRGBM(),
          .oblique = from.oblique(),
          .tracking = from.tracking(),
          .widthFactor = from.widthFactor(),
          .verticalAlignment = from.verticalAlignment()};
}

KxDbTextEditorCharAttributes* newAttributes(const CharacterFormat& format,
                                            const KxDbTextEditorCharAttributes& like) {
  // Starting from a clone keeps whatever the attributes hold beyond what CharacterFormat covers.
  // The caller gets the new object and has to pass it on or dispose of it.
  KxDbTextEditorCharAttributes* to = like.clone();
  to->setFont(format.font, format.isShapeFont);
  to->setBigFont(format.bigFont);
  to->setCharset(format.charset);
  to->setPitchAndFamily(format.pitchAndFamily);
  to->setHeight(format.height);
  to->setBold(format.bold);
  to->setItalic(format.italic);
  to->setStrikethrough(format.strikethrough);
  to->setUnderline(format.underline);
  to->setOverline(format.overline);
  KxCmEntityColor color;
  color.setRGBM(format.color);
  to->setColor(color);
  to->setOblique(format.oblique);
  to->setTracking(format.tracking);
  to->setWidthFactor(format.widthFactor);
  to->setVerticalAlignment(format.verticalAlignment);
  return to;
}

CharacterFormat ownFormatOf(const KxDbMText& text) {
  KxGiTextStyle style;
  giFromDbTextStyle(style, text.textStyle());
  // Height and color come from the text itself, the rest from its style. Family and pitch share
  // one number, the family in the upper digits of 16: family 2 and pitch 1 give 33. Underline,
  // overline, strikethrough and vertical alignment aren't set here and keep the defaults of
  // CharacterFormat.
  return {.font = std::wstring((style.isTtfFont() ? style.typeface() : style.fileName()).view()),
          .isShapeFont = !style.isTtfFont(),
          .bigFont = std::wstring(style.bigFontFileName().view()),
          .charset = style.charset(),
          .pitchAndFamily = style.family() * 16 + style.pitch(),
          .height = text.textHeight(),
          .bold = style.isBold(),
          .italic = style.isItalic(),
          .color = text.color().getRGBM(),
          .oblique = style.obliquingAngle() * kDegrees,
          .tracking = style.trackingPercent(),
          .widthFactor = style.xScale()};
}
