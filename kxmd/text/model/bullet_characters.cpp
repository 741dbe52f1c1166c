/*
 * Tests single characters by fixed tables and Unicode categories: one function rules out what
 * can't be a bullet, the other looks for listed signs, opening marks and currency signs.
 */
#include <unicode/uchar.h>

#include <algorithm>
#include <string_view>

#include "text/model/lists/typed_label.h"

namespace {

struct Range {
  wchar_t first;
  wchar_t last;
};

// Numerals and vowel signs that read as part of a word, though they are no letters.
constexpr Range kWordCharacters[] = {
    {0xB2, 0xB3},     {0xB9, 0xB9},     {0xE31, 0xE31},   {0xE34, 0xE3A},
    {0xE47, 0xE4E},   {0x16EE, 0x16F0}, {0x1885, 0x1886}, {0x3007, 0x3007},
    {0x3021, 0x3029}, {0x3038, 0x303A}, {0xF8F4, 0xF8F5}, {0xF8FA, 0xF8FB},
};

}  // namespace

bool isBulletCharacter(wchar_t c) {
  constexpr wchar_t kHighest = 0xFFFF;  // that lists keep
  // u_isalnum covers letters and decimal digits, so other numerals, such as superscript two at
  // 0xB2, are left to the table.
  if (c <= L' ' || c > kHighest || u_isalnum(c) || u_charType(c) == U_SPACE_SEPARATOR) return false;
  return std::none_of(std::begin(kWordCharacters), std::end(kWordCharacters),
                      [&](const Range& range) { return c >= range.first && c <= range.last; });
}

bool isTextSign(wchar_t c) {
  constexpr std::wstring_view kSigns =
      L"\u2205\u2300\u00B0\u00B1=\u2260~\u2248<\u2264\u2265@#\u00A7&\"\u2026\u00BC\u00BD\u00BE";
  constexpr wchar_t kFirstWide = 0xFF01, kLastWide = 0xFF5E;
  // Wide forms are matched by their narrow ones: 0xFF1D less 0xFF01 plus 0x21 is 0x3D, the equals
  // sign.
  const wchar_t narrow = c >= kFirstWide && c <= kLastWide ? static_cast<wchar_t>(c - kFirstWide + L'!') : c;
  constexpr std::uint32_t kOpening = U_GC_PS_MASK | U_GC_PI_MASK;
  return kSigns.find(narrow) != std::wstring_view::npos || (U_GET_GC_MASK(c) & (kOpening | U_GC_SC_MASK));
}
