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

// What cells show.
struct Evidence {
  bool hasCommas = false, hasPoints = false;  // before decimals
  bool hasThousands = false;                  // or decimals that look so, as in 1.250
  bool areCommasInDoubt = false;              // as in 1,250

  explicit Evidence(std::wstring_view cell = {}) {
    const std::size_t first = cell.find_first_of(kNumberDigits), last = cell.find_last_of(kNumberDigits);
    if (first == cell.npos) return;
    const std::wstring_view number = cell.substr(first, last + 1 - first);
    const std::wstring_view behind = text::trim(cell.substr(last + 1));
    if (number.find_first_not_of(L"0123456789.,") != number.npos ||
        !isAmount(text::trim(cell.substr(0, first)), behind))
      return;
    const bool isWhole = behind.starts_with(L",-") || behind.starts_with(L",\u2013");  // 12,- has no cents
    hasCommas = isWhole || showsDecimals(number, L',', L'.');
    hasPoints = showsDecimals(number, L'.', L',');
    const bool isInDoubt = !hasCommas && !hasPoints && number.find_first_of(L".,") != number.npos;
    hasThousands = isInDoubt || number.find(hasCommas ? L'.' : L',') != number.npos;
    areCommasInDoubt = isInDoubt && number.find(L',') != number.npos;
  }

  void add(const Evidence& other) {
    hasCommas = hasCommas || other.hasCommas;
    hasPoints = hasPoints || other.hasPoints;
    hasThousands = hasThousands || other.hasThousands;
    areCommasInDoubt = areCommasInDoubt || other.areCommasInDoubt;
  }

  wchar_t decimal() const { return hasCommas == hasPoints ? 0 : hasCommas ? L',' : L'.'; }
};

// Where a comma is for decimals, programs separate cells otherwise, and points also number things.
wchar_t usualDecimal(const Evidence& all, bool hasCommasBetween) {
  const bool showsCommas = all.hasCommas && !all.areCommasInDoubt;
  if (hasCommasBetween) return showsCommas && !all.hasPoints ? L',' : L'.';
  return showsCommas || text::ownNumberSigns().hasDecimalCommas() ? L',' : L'.';
}

}  // namespace

ListColumn ListNumbers::column(int column) const {
  const auto found = byColumn.find(column);
  const bool showsDecimals = found != byColumn.end();
  return {text::signsWithDecimal(showsDecimals ? found->second : decimal), showsDecimals,
          withOnlyThousands.contains(column)};
}

void ListNumbers::find(const DelimitedText& list) {
  std::map<int, Evidence> columns;
  for (int row = 0; row < std::min(list.rows(), kTellingRows); ++row)
    for (int column = 0; column < list.columns(row); ++column)
      columns[column].add(Evidence(list.cell(row, column)));
  Evidence all, clear;
  byColumn.clear();
  withOnlyThousands.clear();
  for (const auto& [column, shown] : columns) {
    if (const wchar_t own = shown.decimal()) byColumn[column] = own;
    if (shown.hasThousands && !shown.hasCommas && !shown.hasPoints) withOnlyThousands.insert(column);
    all.add(shown);
    if (shown.hasThousands) clear.add(shown);  // who has 1.250 beside 2,50 has told what 1.250 is
  }
  if (clear.decimal())
    decimal = clear.decimal();
  else if (decimal == 0)
    decimal = usualDecimal(all, columns.size() > 1 && list.separator() == L',');
}
