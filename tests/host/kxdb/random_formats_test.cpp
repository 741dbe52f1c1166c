/*
 * Formats random numbers through KxValue and compares the text with PlainFormat, a simple
 * rendering of the same settings. code turns the settings into a format string for the value and
 * shown renders the expected text, so the two must be changed together.
 */
#include <cmath>

#include "host/kxdb/value_format.h"
#include "kxdb/value.h"
#include "tests/support/host_test.h"
#include "tests/support/plain_rounding.h"
#include "tests/support/random_numbers.h"

namespace {

// Decimal numbers as the format says, written out plainly.
struct PlainFormat {
  std::wstring code() const {
    std::wstring all = text::format(L"%%lu2%%pr%d%%ds%d%%zs%d", precision, int{point}, zeros);
    if (thousands) all += text::format(L"%%th%d", int{thousands});
    if (factor != 1) all += text::format(L"%%ct8[%g]", factor);
    return isPadded ? all + L"%ps[<,>]" : all;
  }

  std::wstring shown(double value) const {
    std::wstring digits = text::format(L"%.*f", precision, asItReads(std::abs(value * factor)));
    const std::size_t dot = std::min(digits.find(L'.'), digits.size());
    std::wstring whole = digits.substr(0, dot), decimals = digits.substr(std::min(dot + 1, digits.size()));
    // A number that rounds to zero loses its minus sign: -0.001 at two decimals reads 0.00.
    const bool isZero = digits.find_first_of(L"123456789") == digits.npos;
    if (zeros & 8)
      while (decimals.ends_with(L'0')) decimals.pop_back();
    // With leading and trailing zeros both dropped, 0.250 becomes .25; a bare 0 keeps its digit.
    if (zeros & 4 && whole == L"0" && !decimals.empty()) whole.clear();
    // Separators go in from the right, so the positions still to come stay valid: 1234567 gets one
    // at 4, then at 1.
    for (int at = static_cast<int>(whole.size()) - 3; thousands && at > 0; at -= 3)
      whole.insert(static_cast<std::size_t>(at), 1, thousands);
    const std::wstring number =
        (value * factor < 0 && !isZero ? L"-" : L"") + whole + (decimals.empty() ? L"" : point + decimals);
    return isPadded ? L"<" + number + L">" : number;
  }

  int precision, zeros;
  wchar_t point, thousands;
  double factor;
  bool isPadded;
};

TEST_F(HostTest, RandomNumbersAreShownAsTheirFormatSays) {
  RandomNumbers engine;
  const auto random = [&](int count) { return static_cast<int>(engine() % static_cast<unsigned>(count)); };
  for (int i = 0; i < 2000; ++i) {
    // The zeros setting comes out as 0, 4, 8 or 12. The null character among the separators means
    // none.
    const PlainFormat format{random(7),           random(4) * 4,          random(2) ? L'.' : L';',
                             L"\0,' "[random(4)], random(3) ? 1.0 : 0.25, random(4) == 0};
    const double value = (random(2'000'001) - 1'000'000) / std::pow(10.0, random(8));
    KxValue shown(value);
    shown.setFormat(format.code().c_str());
    ASSERT_EQ(shown.format(), format.shown(value).c_str()) << text::toUtf8(format.code()) << " " << value;
    // NAN fails the comparison when no number is found.
    ASSERT_DOUBLE_EQ(shownNumber(shown).value_or(NAN), value * format.factor);
  }
}

}  // namespace
