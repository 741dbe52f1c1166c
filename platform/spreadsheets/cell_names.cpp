#include "platform/spreadsheets/cell_names.h"

#include "strings/characters.h"

std::optional<std::pair<int, int>> cellNamed(std::wstring_view name) {
  int column = 0, row = 0;
  std::size_t i = 0;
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
  if (!first || !last || last->first < first->first || last->second < first->second) return std::nullopt;
  return WorkbookRange{first->first, first->second, last->first, last->second};
}
