/*
 * Finds a colour by its palette number or from the hex digits of a text, and answers with the
 * caller's own colour where that fails.
 */
#include "platform/spreadsheets/indexed_colors.h"

#include <charconv>
#include <iterator>

COLORREF indexedColor(int index, COLORREF otherwise) {
  // As they are written: red, green and blue.
  constexpr unsigned kColors[] = {
      0x000000, 0xFFFFFF, 0xFF0000, 0x00FF00, 0x0000FF, 0xFFFF00, 0xFF00FF, 0x00FFFF,  //
      0x800000, 0x008000, 0x000080, 0x808000, 0x800080, 0x008080, 0xC0C0C0, 0x808080,  //
      0x9999FF, 0x993366, 0xFFFFCC, 0xCCFFFF, 0x660066, 0xFF8080, 0x0066CC, 0xCCCCFF,  //
      0x000080, 0xFF00FF, 0xFFFF00, 0x00FFFF, 0x800080, 0x800000, 0x008080, 0x0000FF,  //
      0x00CCFF, 0xCCFFFF, 0xCCFFCC, 0xFFFF99, 0x99CCFF, 0xFF99CC, 0xCC99FF, 0xFFCC99,  //
      0x3366FF, 0x33CCCC, 0x99CC00, 0xFFCC00, 0xFF9900, 0xFF6600, 0x666699, 0x969696,  //
      0x003366, 0x339966, 0x003300, 0x333300, 0x993300, 0x993366, 0x333399, 0x333333};
  constexpr int kBasic = 8;  // the first ones have two numbers
  // 2 and 10 both lead to place 2, which is red. 63 is the last number, at place 55; 64 and
  // negative ones give otherwise.
  const int place = index < kBasic ? index : index - kBasic;
  if (place < 0 || place >= static_cast<int>(std::size(kColors))) return otherwise;
  const unsigned color = kColors[place];
  // RGB keeps the low byte of each argument: of 0xFF8000, the shift by 8 leaves 0xFF80, and green
  // is 0x80.
  return RGB(color >> 16, color >> 8, color);
}

COLORREF writtenColor(std::string_view code, COLORREF otherwise) {
  constexpr std::size_t kDigits = 6;
  if (code.size() < kDigits) return otherwise;
  const char* const end = code.data() + code.size();
  unsigned color = 0;
  // from_chars stops at the first letter that is no hex digit, so end is reached only when all six
  // are.
  return std::from_chars(end - kDigits, end, color, 16).ptr == end ? RGB(color >> 16, color >> 8, color)
                                                                   : otherwise;
}
