/*
 * Reads names of cells and ranges into places counted from 0, and parts a sheet's name from the
 * cells after it. The parting doesn't check the cells; reading them does.
 */
#include "platform/spreadsheets/cell_names.h"

#include <algorithm>

#include "strings/characters.h"

std::optional<std::pair<int, int>> cellNamed(std::wstring_view name) {
  int column = 0, row = 0;
  std::size_t i = 0;
  // Letters count from 1 in base 26, so AB is 1 * 26 + 2 = 28. The bounds in both loops stop long
  // names before an int overflows.
  for (; i < name.size() && name[i] >= L'A' && name[i] <= L'Z' && column < 20'000; ++i)
    column = column * 26 + static_cast<int>(name[i] - L'A') + 1;
  for (; i < name.size() && text::isDigit(name[i]) && row < 2'000'000; ++i)
    row = row * 10 + static_cast<int>(name[i] - L'0');
  const bool isCell = i == name.size() && row > 0 && column > 0 && row <= WorkbookSheet::kMostRows &&
                      column <= WorkbookSheet::kMostColumns;
  return isCell ? std::optional(std::pair(row - 1, column - 1)) : std::nullopt;
}

std::optional<WorkbookRange> rangeNamed(const std::wstring& name) {
  const std::wstring upper = text::upper(name);
  const std::size_t colon = upper.find(L':');
  const auto first = cellNamed(std::wstring_view(upper).substr(0, colon));
  const auto last = colon == upper.npos ? first : cellNamed(std::wstring_view(upper).substr(colon + 1));
  // A range must run down and to the right, so F20:B2 is refused.
  if (!first || !last || last->first < first->first || last->second < first->second) return std::nullopt;
  return WorkbookRange{first->first, first->second, last->first, last->second};
}

CellsOfSheet cellsOfSheet(std::wstring_view text) {
  CellsOfSheet named;
  // Takes a quoted name: 'It''s'!B2 gives It's and B2. If the closing quote is missing or
  // something other than ! follows it, the plain split below decides.
  for (std::size_t i = 1; text.starts_with(L'\'') && i < text.size(); ++i) {
    if (text[i] == L'\'' && !text.substr(i + 1).starts_with(L'\'')) {
      const std::wstring_view rest = text.substr(i + 1);
      if (!rest.empty() && rest[0] != L'!') break;
      named.cells = rest.substr(rest.empty() ? 0 : 1);
      return named;
    }
    if (text[i] == L'\'') ++i;  // two are one
    named.sheet += text[i];
  }
  // Splits at the last !, as the name may have others. Without one, all the text is the sheet.
  const std::size_t mark = std::min(text.rfind(L'!'), text.size());
  return {std::wstring(text.substr(0, mark)), std::wstring(text.substr(std::min(mark + 1, text.size())))};
}
