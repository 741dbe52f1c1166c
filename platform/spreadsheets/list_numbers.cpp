#include "platform/spreadsheets/list_numbers.h"

#include <algorithm>

#include "strings/characters.h"

namespace {

constexpr std::wstring_view kNumberDigits = L"0123456789";

// What a cell holds beside its number: a currency or a unit, but no sentence, and no point as dates have it.
bool isAmount(std::wstring_view before, std::wstring_view behind) {
  constexpr std::size_t kLongest = 6;
  return before.size() <= kLongest && behind.size() <= kLongest && before.find(L'.') == before.npos &&
         !behind.starts_with(L'.') && before.find(L' ') == before.npos && behind.find(L' ') == behind.npos;
}

bool isInThousands(std::wstring_view whole, wchar_t thousands) {
  std::size_t end = whole.find(thousands);
  if (end == 0 || end > 3 || whole[0] == L'0') return false;
  for (; end < whole.size(); end += 4)
    if (whole[end] != thousands || whole.substr(end + 1, 3).find_first_not_of(kNumberDigits) != whole.npos ||
        end + 3 >= whole.size())
      return false;
  return true;
}

// Whether only decimals can stand behind the sign. 1,234 may be either.
bool showsDecimals(std::wstring_view number, wchar_t sign, wchar_t thousands) {
  const std::size_t at = number.find(sign);
  if (at == number.npos)
    return std::count(number.begin(), number.end(), thousands) > 1 && isInThousands(number, thousands);
  const std::wstring_view whole = number.substr(0, at), decimals = number.substr(at + 1);
  if (whole.empty() || decimals.find_first_not_of(kNumberDigits) != decimals.npos) return false;
  if (whole.find(thousands) != whole.npos) return isInThousands(whole, thousands);
  return decimals.size() != 3 || whole.size() > 3 || whole[0] == L'0';
}

// Of a cell whose number can only be read with that sign before its decimals; else 0.
wchar_t onlyDecimal(std::wstring_view cell) {
  const std::size_t first = cell.find_first_of(kNumberDigits), last = cell.find_last_of(kNumberDigits);
  if (first == cell.npos) return 0;
  const std::wstring_view number = cell.substr(first, last + 1 - first);
  const std::wstring_view behind = text::trim(cell.substr(last + 1));
  if (number.find_first_not_of(L"0123456789.,") != number.npos ||
      !isAmount(text::trim(cell.substr(0, first)), behind))
    return 0;
  const bool isWhole = behind.starts_with(L",-") || behind.starts_with(L",\u2013");  // 12,- has no cents
  return isWhole || showsDecimals(number, L',', L'.') ? L',' : showsDecimals(number, L'.', L',') ? L'.' : 0;
}

}  // namespace

void ListNumbers::find(const DelimitedText& list) {
  wchar_t shown = 0;
  bool hasColumns = false;
  for (int row = 0; row < list.rows() && shown != L','; ++row) {
    hasColumns = hasColumns || list.columns(row) > 1;
    for (int column = 0; column < list.columns(row) && shown != L','; ++column)
      if (const wchar_t own = onlyDecimal(list.cell(row, column))) shown = own;
  }
  if (shown)
    decimal = shown;
  else if (decimal == 0)
    decimal = hasColumns && list.separator() == L',' ? L'.' : text::ownNumberSigns().decimal;
}
