/*
 * Looks for a cell format that makes a number show exactly as the text of a spreadsheet.
 * numberShownAs() cuts the text at its first and last digit, and formatOf() builds a format from
 * the three parts for one decimal separator. The value then formats itself, and only a result
 * equal to the text is accepted, so a wrong separator just leads to the next try.
 */
#include "host/links/shown_numbers.h"

#include <cmath>
#include <string>

#include "strings/characters.h"
#include "strings/format.h"

namespace {

constexpr std::wstring_view kDigits = L"0123456789";

// As formats of cells write what stands around a number.
std::wstring escaped(std::wstring_view text) {
  std::wstring result;
  for (const wchar_t c : text) {
    // A bare comma or bracket would split or end the pair in %ps[before,after].
    if (c == L'\\' || c == L',' || c == L']') result += L'\\';
    result += c;
  }
  return result;
}

// What the text would need that has this decimal separator.
KxString formatOf(std::wstring_view before, std::wstring_view digits, std::wstring_view after,
                  wchar_t decimalSeparator) {
  // With a point, "1,234.50" has place 5 and precision 2, and its whole part "1,234" gives the
  // comma as thousands separator.
  const std::size_t place = digits.rfind(decimalSeparator);
  const std::size_t precision = place == digits.npos ? 0 : digits.size() - place - 1;
  const std::wstring_view whole = digits.substr(0, place);
  const std::size_t thousands = whole.find_first_not_of(kDigits);
  std::wstring format =
      text::format(L"%%lu2%%pr%d%%ds%d", static_cast<int>(precision), int{decimalSeparator});
  if (thousands != whole.npos) format += text::format(L"%%th%d", int{whole[thousands]});
  return format + L"%ps[" + escaped(before) + L"," + escaped(after) + L"]";
}

}  // namespace

std::optional<KxValue> numberShownAs(double number, std::wstring_view text) {
  const std::size_t first = text.find_first_of(kDigits), last = text.find_last_of(kDigits);
  if (first == text.npos) return std::nullopt;
  std::wstring_view before = text.substr(0, first), after = text.substr(last + 1);
  // The value writes its own minus sign, so one left in the prefix would show twice.
  if (number < 0 && before.starts_with(L'-')) before.remove_prefix(1);
  const bool isPercentage = after == L"%";
  // Spreadsheets round halves up, where a cell may round them down.
  for (const double each : {number, std::nextafter(number, std::copysign(HUGE_VAL, number))})
    for (const wchar_t separator : {L'.', L','}) {
      KxValue value(each);
      if (isPercentage) value.setUnitType(KxValue::kPercentage);
      // The percent sign stays out of the suffix, since the unit type has to bring it.
      value.setFormat(formatOf(before, text.substr(first, last + 1 - first),
                               isPercentage ? std::wstring_view() : after, separator));
      if (value.format() == KxString(std::wstring(text))) return value;
    }
  return std::nullopt;
}
