/*
 * Estimates how wide text gets without a real font, as parts of the font's size. The kind of
 * character decides first, then a fixed pitch, then the table for ASCII, and at last a rough value
 * for all other letters.
 */
#include "platform/machine/letter_widths.h"

#include <unicode/uchar.h>

namespace {

// Those of a common font without serifs, in thousandths, from the blank on. Most others are narrower.
constexpr short kWidths[] = {278,  278, 355, 556, 556, 889, 667, 191, 333, 333, 389, 584, 278, 333, 278, 278,
                             556,  556, 556, 556, 556, 556, 556, 556, 556, 556, 278, 278, 584, 584, 584, 556,
                             1015, 667, 667, 722, 722, 667, 611, 778, 722, 278, 500, 667, 556, 833, 722, 778,
                             667,  778, 722, 667, 611, 722, 667, 944, 667, 667, 611, 278, 278, 278, 469, 556,
                             333,  556, 556, 500, 556, 556, 278, 556, 556, 222, 222, 500, 222, 833, 556, 556,
                             556,  556, 333, 500, 278, 556, 500, 722, 500, 500, 500, 334, 260, 334, 584};

bool standsOnOthers(UChar32 letter) {
  const auto type = u_charType(letter);
  return type == U_NON_SPACING_MARK || type == U_ENCLOSING_MARK || type == U_FORMAT_CHAR;
}

}  // namespace

bool isSquare(wchar_t letter) {
  const int width = u_getIntPropertyValue(static_cast<UChar32>(letter), UCHAR_EAST_ASIAN_WIDTH);
  return width == U_EA_WIDE || width == U_EA_FULLWIDTH;
}

double letterWidth(wchar_t letter, const LOGFONTW& font) {
  constexpr BYTE kPitch = 3, kFixed = 1;
  const auto code = static_cast<UChar32>(letter);
  if (isSquare(letter)) return 1;
  // Comes before the test for a fixed pitch, so that a combining mark takes no room of its own
  // there either.
  if (standsOnOthers(code)) return 0;
  if ((font.lfPitchAndFamily & kPitch) == kFixed) return 0.6;
  const auto place = static_cast<std::size_t>(code - ' ');
  // The table reaches from the blank to the tilde. 'A' is 65, so its place is 65 - 32 = 33, which
  // holds 667 and gives 0.667.
  if (code >= ' ' && place < std::size(kWidths)) return kWidths[place] / 1000.0;
  return u_isupper(code) ? 0.75 : 0.6;
}
