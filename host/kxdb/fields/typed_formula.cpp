#include "host/kxdb/fields/typed_formula.h"

#include <algorithm>

#include "host/kxdb/fields/formula.h"
#include "host/kxdb/fields/named_cells.h"
#include "host/kxdb/typed_numbers.h"
#include "strings/characters.h"
#include "strings/format.h"
#include "strings/width.h"

namespace {

constexpr std::wstring_view kDigits = L"0123456789";
constexpr wchar_t kInDoubt = L'?';  // behind a number

// Digits with signs between them, as in 1.234,50. With commas before decimals, blanks may stand between
// thousands.
std::size_t lengthOfTyped(std::wstring_view text, const text::NumberSigns& signs) {
  const auto digitsFrom = [&](std::size_t at) {
    return std::min(text.find_first_not_of(kDigits, at), text.size()) - std::min(at, text.size());
  };
  std::size_t length = digitsFrom(0);
  while (length < text.size()) {
    const std::size_t behind = digitsFrom(length + 1);
    const bool isSign = text[length] == L'.' || text[length] == L',';
    const bool isBetweenThousands =
        signs.hasDecimalCommas() && length > 0 && text[length] == L' ' && behind == 3;
    if (behind == 0 || (!isSign && !isBetweenThousands)) break;
    length += 1 + behind;
  }
  return length;
}

std::wstring withPoint(std::wstring_view number, const text::NumberSigns& signs) {
  std::wstring stored;
  for (const wchar_t c : number)
    if (text::isDigit(c))
      stored += c;
    else if (c == signs.decimal)
      stored += L'.';
  return stored;
}

}  // namespace

TypedFormula::TypedFormula(std::wstring_view typed) {
  const text::NumberSigns &own = text::ownNumberSigns(), points;
  const std::wstring formula = text::inPlainWidth(typed);
  for (std::wstring_view rest = formula; !rest.empty();) {
    const std::size_t word = text::isDigit(rest[0]) ? 0 : lengthOfWord(rest);
    const std::size_t length = word > 0 ? word : lengthOfTyped(rest, own);
    const std::wstring part(rest.substr(0, std::max<std::size_t>(length, 1)));
    rest.remove_prefix(part.size());
    if (word > 0 || length == 0) {
      stored += own.hasDecimalCommas() && part == L";" ? L"," : part;
      continue;
    }
    const auto number = numberWith(own, part), withPoints = numberWith(points, part);
    const bool isStored = withPoints && lengthOfNumber(part) == part.size();
    if (isStored && number && *number != *withPoints) {
      // Cells take 1.000 for a thousand there, and formulas have always taken it for one.
      stored += part + kInDoubt;
      problem = text::format(L"%s in the formula may be %s or %s. Type one of these.", part,
                             withPoint(part, own), shownFormula(part));
    } else {
      stored += isStored || (!number && !withPoints) ? part : withPoint(part, number ? own : points);
    }
  }
  if (problem.empty() && !isFormula(stored))
    problem = text::format(
        L"\"%s\" can't be read. Cells have names such as B2 or B2:C4, not points, and numbers are such as "
        L"%s.",
        formula, shownFormula(L"1.5"));
}

std::wstring shownFormula(std::wstring_view stored) {
  if (!text::ownNumberSigns().hasDecimalCommas()) return std::wstring(stored);
  std::wstring shown(stored);
  for (std::size_t i = 0; i + 1 < shown.size(); ++i)
    if (shown[i] == L'.' && text::isDigit(shown[i + 1]) &&
        !shown.substr(std::min(shown.find_first_not_of(kDigits, i + 1), shown.size())).starts_with(kInDoubt))
      shown[i] = L',';
  return shown;
}
