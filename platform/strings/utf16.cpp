/*
 * Converts between UTF-16 and wide texts that hold a whole code point in each character; what is
 * no valid code point becomes U+FFFD.
 */
#include "strings/utf16.h"

#include <unicode/utf16.h>

namespace text {

namespace {

constexpr UChar32 kReplacement = 0xFFFD;

UChar32 valid(UChar32 c) { return c < 0 || c > 0x10FFFF || U_IS_SURROGATE(c) ? kReplacement : c; }

}  // namespace

std::u16string toUtf16(std::wstring_view text) {
  std::u16string units;
  for (const wchar_t wide : text) {
    const UChar32 c = valid(static_cast<UChar32>(wide));
    // U+1F600 becomes the two units D83D and DE00.
    if (U16_LENGTH(c) == 2) {
      units += U16_LEAD(c);
      units += U16_TRAIL(c);
    } else {
      units += static_cast<char16_t>(c);
    }
  }
  return units;
}

std::wstring fromUtf16(std::u16string_view units) {
  std::wstring text;
  for (std::size_t i = 0; i < units.size();) {
    UChar32 c;
    // Moves i by one or two units; a lone surrogate comes out as itself and is replaced below.
    U16_NEXT(units.data(), i, units.size(), c);
    text += static_cast<wchar_t>(valid(c));
  }
  return text;
}

}  // namespace text
