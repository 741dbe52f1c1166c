/*
 * Reads cell references by taking an optional row and an optional column off the front of the
 * text, once or on both sides of a colon, and then rejects leftovers and sides that don't match.
 */
#include "tables/links/sheet_ranges.h"

namespace {

constexpr int kLastRow = 1'048'576, kLastColumn = 16'384;

// Takes "R12" off the front; 0 when the text goes on otherwise, -1 when no sheet has that line.
int takeLine(std::wstring_view& text, wchar_t letter, int last) {
  if (text.empty() || text[0] != letter) return 0;
  text.remove_prefix(1);
  int number = 0;
  // Checked after each digit, so a long number ends here before it can overflow.
  for (; !text.empty() && text[0] >= L'0' && text[0] <= L'9'; text.remove_prefix(1))
    if ((number = number * 10 + static_cast<int>(text[0] - L'0')) > last) return -1;
  return number > 0 ? number : -1;
}

struct Place {
  int row, column;
};

Place takePlace(std::wstring_view& text) {
  const int row = takeLine(text, L'R', kLastRow);
  return {row, takeLine(text, L'C', kLastColumn)};
}

}  // namespace

std::optional<SheetRange> readSheetRange(std::wstring_view text) {
  const Place first = takePlace(text);
  Place last = first;
  if (text.starts_with(L':')) {
    text.remove_prefix(1);
    last = takePlace(text);
  }
  // "R2C3:R10" fails here, as one side has a column and the other none; "C2:C4" passes with both
  // rows 0.
  const bool isSameForm = (first.row == 0) == (last.row == 0) && (first.column == 0) == (last.column == 0);
  if (!text.empty() || !isSameForm || (first.row == 0 && first.column == 0) || first.row < 0 ||
      first.column < 0 || last.row < first.row || last.column < first.column)
    return std::nullopt;
  return SheetRange{first.row, first.column, last.row, last.column};
}
