/*
 * Turns the numbering state of one paragraph into label text and label attributes. Each level has
 * a format and a counter, and labelText joins them into one piece of the label, with
 * formatListNumber writing the number. An item's whole label is made of the pieces of the levels
 * below depth.
 */
#include "text/model/list_numbering_state.h"

#include <algorithm>

void ListLevelFormat::setNumberingType(unsigned type) {
  // A mark may have had a font of its own, so the number that replaces it takes the text's font
  // again.
  if (numberingType == kBullet && type != kBullet)
    attributes.follows[TextEditorNumberingAttributes::kFont] = true;
  numberingType = type;
}

TextEditorCharAttributes ListLevelFormat::labelAttributes(const TextEditorCharAttributes& text) const {
  TextEditorCharAttributes result = attributes.applyTo(text);
  // Set last, so that it wins over the font that applyTo gave.
  if (numberingType == kBullet && bullet == kMiddleDot) result.setSymbolFont();
  return result;
}

void ListNumberingState::reset() {
  depth = 0;
  counters.fill(0);
  // Goes over levels past depth too, so that none brings back an old type when depth grows.
  for (ListLevelFormat& level : levels) {
    level.setNumberingType(kNotNumbered);
    level.bullet = kMiddleDot;
    level.separator = L'.';
  }
  labelLength = 0;
  links = {};
}

KxString ListNumberingState::labelText(int level) const {
  const ListLevelFormat& format = levels[level];
  if (format.numberingType == kNotNumbered) return {};
  if (format.numberingType == kBullet) return std::wstring(1, format.bullet);
  return formatListNumber(counters[level], format.numberingType) + std::wstring(1, format.separator);
}

void ListNumberingState::refreshFollowFlags(const TextEditorCharAttributes& text) {
  for (int i = 0; i < depth; ++i) {
    const bool isFilled = levels[i].attributes.height() > 0;
    if (isFilled) levels[i].attributes.stopFollowing(text);
  }
}

namespace {

struct NumberDigits {
  unsigned base;
  wchar_t first;
};

NumberDigits digitsOf(unsigned type) {
  switch (type) {
    case kDecimal:
      return {10, L'0'};
    case kLowerLetters:
      return {26, L'a'};
    case kUpperLetters:
      return {26, L'A'};
    case kWideDecimal:
      return {10, 0xFF10};
    case kWideLowerLetters:
      return {26, 0xFF41};
    case kWideUpperLetters:
      return {26, 0xFF21};
    default:
      return {0, 0};
  }
}

}  // namespace

// Letters have no zero: 28 gives b, then a, and reversed "ab". A value of 0 is "0" in digits but
// empty in letters, as is any value of an unknown type.
KxString formatListNumber(unsigned value, unsigned type) {
  const auto [base, first] = digitsOf(type);
  std::wstring digits;  // from the last to the first
  if (base == 10) {
    do digits += static_cast<wchar_t>(first + value % 10);
    while (value /= 10);
  } else if (base == 26) {
    // Letters count from 1: after z comes aa.
    for (; value > 0; value = (value - 1) / 26) digits += static_cast<wchar_t>(first + (value - 1) % 26);
  }
  std::reverse(digits.begin(), digits.end());
  return digits;
}
