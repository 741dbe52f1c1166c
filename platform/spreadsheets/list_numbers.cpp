#include "platform/spreadsheets/list_numbers.h"

#include <algorithm>

#include "platform/strings/regional_numbers.h"

namespace {

constexpr std::wstring_view kNumberDigits = L"0123456789";

// Without units, signs and currencies around it; nothing for other texts.
std::wstring_view numberWithin(std::wstring_view cell) {
  const std::size_t first = cell.find_first_of(kNumberDigits), last = cell.find_last_of(kNumberDigits);
  if (first == cell.npos) return {};
  const std::wstring_view number = cell.substr(first, last + 1 - first);
  return number.find_first_not_of(L"0123456789.,") == number.npos ? number : std::wstring_view();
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

}  // namespace

bool hasDecimalCommas(const DelimitedText& list) {
  bool hasCommas = false, hasPoints = false;
  for (int row = 0; row < std::min(list.rows(), kTellingRows); ++row)
    for (int column = 0; column < list.columns(row); ++column) {
      const std::wstring cell = list.cell(row, column);
      const std::wstring_view number = numberWithin(cell);
      hasCommas = hasCommas || showsDecimals(number, L',', L'.');
      hasPoints = hasPoints || showsDecimals(number, L'.', L',');
    }
  if (hasCommas != hasPoints) return hasCommas;
  // Points also number the parts of a list. Where a comma is for decimals, programs separate cells otherwise.
  return list.separator() != L',' && (hasCommas || text::ownNumberSigns().hasDecimalCommas());
}
