/*
 * Works out whether a number is written with a point or a comma before its decimals, and carries
 * that choice along in the value's format. withSigns and textWithSigns put the mark there,
 * signsOfText and formatOr take it out again. Where only a text is at hand, it is read with either
 * set of signs and compared with the number it should show.
 */
#include "host/kxdb/number_signs.h"

#include <algorithm>
#include <cmath>

#include "host/kxdb/typed_numbers.h"
#include "host/kxdb/value_format.h"
#include "kxdb/table.h"

namespace {

constexpr text::NumberSigns kPoints{L'.', L','}, kCommas{L',', L'.'};
constexpr const wchar_t* kDecimalPoints = L"%ds46";

// The usual format has eight decimals.
bool areSame(double one, double other) {
  // Half of the eighth decimal is 5e-9, with a little to spare; the second part grows with the
  // number, as the spacing of doubles does.
  constexpr double kHalfDecimal = 5.1e-9, kRounding = 1e-14;
  return std::abs(one - other) <= kHalfDecimal + kRounding * std::abs(one);
}

bool reads(const KxString& text, const text::NumberSigns& signs, double number) {
  const auto read = numberWith(signs, text);
  return read && areSame(*read, number);
}

}  // namespace

KxString formatOr(const KxString& usual, const KxValue& value) {
  const KxString& own = value.getFormat();
  // A format that holds nothing but the signs says nothing of decimals or units, so it is added to
  // the usual one instead of replacing it.
  return own.isEmpty() || own == kDecimalCommas || own == kDecimalPoints ? usual + own.view() : own;
}

KxValue withSigns(KxValue number, const text::NumberSigns& signs) {
  const bool isNumber = number.get<int>() || number.get<double>();
  // Points need no mark here, and a format that is already set wins over the list's signs.
  if (isNumber && number.getFormat().isEmpty() && signs.hasDecimalCommas()) number.setFormat(kDecimalCommas);
  return number;
}

KxValue textWithSigns(const KxString& text, const std::optional<text::NumberSigns>& signs) {
  KxValue value(text);
  if (signs) value.setFormat(signs->hasDecimalCommas() ? kDecimalCommas : kDecimalPoints);
  return value;
}

text::NumberSigns signsOfText(const KxValue& text) {
  const KxString& format = text.getFormat();
  return format == kDecimalCommas ? kCommas : format == kDecimalPoints ? kPoints : text::ownNumberSigns();
}

std::optional<text::NumberSigns> signsShowing(const KxString& text, double number) {
  if (findNumberSign(text.view()) == std::wstring_view::npos) return std::nullopt;
  // The number decides: for 1.5 the text "1,5" fits only when read with commas. Where both
  // readings fit, points win.
  for (const text::NumberSigns& signs : {kPoints, kCommas})
    if (reads(text, signs, number)) return signs;
  return std::nullopt;
}

bool showsNumber(std::wstring_view text, double number) {
  constexpr std::wstring_view kDigits = L"0123456789";
  const std::size_t first = text.find_first_of(kDigits);
  if (first == text.npos) return false;
  // Keeps what stands from the first digit to the last, so that units and brackets fall away.
  // "(12.35 mm)" gives "12.35", and the bracket before it makes the sign -1.
  const KxString digits(text.substr(first, text.find_last_of(kDigits) + 1 - first));
  const double sign = text.substr(0, first).find_first_of(L"-(") == text.npos ? 1 : -1,
               wanted = text.find(L'%') == text.npos ? number : number * 100;
  for (const text::NumberSigns& signs : {kPoints, kCommas}) {
    const auto shown = numberWith(signs, digits);
    const std::size_t last = digits.view().size() - 1, decimal = digits.view().rfind(signs.decimal);
    // The unit is the value of the last digit shown. "12.35" has its point at 2 and its last digit
    // at 4, so the unit is 0.01, and -12.345 is met since 0.005 is below 0.0051. Without a decimal
    // sign the unit is 1.
    const double unit = std::pow(10., -static_cast<double>(last - std::min(decimal, last)));
    if (shown && std::abs(sign * *shown - wanted) < 0.51 * unit) return true;
  }
  return false;
}

std::wstring numberForList(double number, const text::NumberSigns& list) {
  const KxValue plain = withSigns(number, list);
  return std::wstring(plain.format(formatOr(kPlainNumber, plain)).view());
}

std::wstring textForList(const KxDbTable& table, int row, int column, const text::NumberSigns& list) {
  const KxString shown = table.textString(row, column);
  const std::wstring same(shown.view()), other = withOtherSigns(same);
  const KxValue held = table.value(row, column);
  const auto number = held.get<int>() || held.get<double>() ? shownNumber(held) : std::nullopt;
  const bool isPosition = same.ends_with(L'.');
  // The cell's own text is kept wherever the list's signs read the number from it, then the one
  // with its signs exchanged. A rounded text such as "1.23" for 1.2345 passes neither test, and
  // the number is written out anew.
  if (!number || isPosition || reads(shown, list, *number)) return same;
  if (reads(other, list, *number)) return other;
  const bool isReadable = numberWith(kPoints, shown) || numberWith(kCommas, shown);
  return isReadable ? numberForList(*number, list) : same;  // a length in feet, say
}
