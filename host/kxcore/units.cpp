/*
 * Turns lengths into text and text back into lengths, in scientific, decimal, engineering,
 * architectural or fractional form. For writing, lengthText takes the sign off, sizeText picks the
 * form, and the value is rounded to the wanted precision before it is split or printed. For
 * reading, LengthReader consumes the text from the front and succeeds only if nothing is left
 * over. Units or a precision of -1 are taken from the drawing variables.
 */
#include "kxcore/units.h"

#include <cmath>
#include <cstdio>
#include <cstdlib>
#include <optional>

#include "host/host.h"
#include "host/kxcore/rounding.h"
#include "host/kxcore/variables.h"
#include "kxbase/status.h"
#include "kxcore/units.h"

namespace {

enum Units { kScientific = 1, kDecimal, kEngineering, kArchitectural, kFractional };
constexpr int kMostPrecision = 8;

int unitsOr(int units) { return units == -1 ? Host::current().variables.integer(L"LUNITS") : units; }
int precisionOr(int precision) {
  const int wanted = precision == -1 ? Host::current().variables.integer(L"LUPREC") : precision;
  // Also limits what the variable gives: 12 becomes 8. The -1 is replaced before this, so it
  // doesn't end up as 0.
  return std::clamp(wanted, 0, kMostPrecision);
}

// The largest numbers are whole, and have more steps than can be counted.
double inSteps(double value, double stepsInOne) {
  const double rounded = wholeSteps(value, stepsInOne) / stepsInOne;
  return std::isfinite(rounded) ? rounded : value;
}

// How many decimals say something: digits behind the fifteenth come from working a number out, unless they
// are too large for that.
int heldDecimals(double value, int precision) {
  constexpr int kDigits = 15;
  constexpr double kWorkedOut = 4e-16;
  if (!std::isfinite(value) || value < 1) return precision;
  char read[32];
  std::snprintf(read, sizeof read, "%.*g", kDigits, value);
  const double rounded = std::strtod(read, nullptr);
  // The value counts as exact to fifteen digits if reading them back gives nearly the same number.
  // Otherwise all the wanted decimals are printed.
  if (std::abs(rounded - value) > kWorkedOut * value) return precision;
  // 123456789012.5 has twelve digits before the point, so with precision 8 it holds 14 - 11 = 3
  // decimals; decimal() fills up the other five with zeros.
  return std::clamp(kDigits - 1 - static_cast<int>(std::log10(value)), 0, precision);
}

std::wstring decimal(double value, int precision) {
  const int held = heldDecimals(value, precision);
  std::wstring text = text::format(L"%.*f", held, inSteps(value, std::pow(10, held)));
  // Printing without decimals gives no point, so it is added before the zeros.
  if (held == 0 && precision > 0) text += L'.';
  return text.append(static_cast<std::size_t>(precision - held), L'0');
}

std::wstring scientific(double value, int precision) {
  // Zero has no logarithm, so its exponent is set to 0.
  const int exponent =
      value > 0 && std::isfinite(value) ? static_cast<int>(std::floor(std::log10(value))) : 0;
  // Rounds to the digits that will be seen: 1234.5 with precision 2 has exponent 3, goes in steps
  // of ten to 1230 and is printed as 1.23E+03.
  return text::format(L"%.*E", precision, inSteps(value, std::pow(10, precision - exponent)));
}

// The value as whole and fraction of a power of two, for example 2 1/2.
std::wstring fraction(double value, int precision) {
  constexpr double kLargest = 1e15;  // no double has fractions there
  // Written as a negation so that a value that is not a number goes this way too, and neither it
  // nor a huge one reaches the conversion to long long.
  if (!(value < kLargest)) return text::format(L"%.0f", value);
  long long denominator = 1LL << precision;
  // 2.5 with precision 3 makes 20 eighths: whole 2, remainder 4, which the loop below reduces from
  // 4/8 to 1/2.
  const auto parts = static_cast<long long>(wholeSteps(value, static_cast<double>(denominator)));
  const long long whole = parts / denominator;
  long long numerator = parts % denominator;
  // Has to come before the loop, which would not end with a numerator of zero.
  if (numerator == 0) return text::format(L"%d", whole);
  for (; numerator % 2 == 0; numerator /= 2) denominator /= 2;
  return whole ? text::format(L"%d %d/%d", whole, numerator, denominator)
               : text::format(L"%d/%d", numerator, denominator);
}

std::wstring feetAndInches(double value, int units, int precision) {
  // Rounding comes before the split, so that inches carry over into feet: 11.999 in engineering
  // units with precision 2 becomes 12 and gives 1'-0.00", not 12.00".
  const double rounded = inSteps(value, std::pow(units == kEngineering ? 10 : 2, precision));
  // The small addition keeps a quotient that fell just short of a whole number from losing a foot.
  const double feet = std::floor(rounded / 12 + 1e-12);
  // That addition can make the feet slightly larger than the value, hence the absolute value.
  const double inches = std::abs(rounded - feet * 12);
  const std::wstring rest = units == kEngineering ? decimal(inches, precision) : fraction(inches, precision);
  return feet > 0 ? text::format(L"%.0f'-%s\"", feet, rest) : text::format(L"%s\"", rest);
}

std::wstring sizeText(double size, int units, int precision) {
  switch (units) {
    case kScientific:
      return scientific(size, precision);
    case kEngineering:
    case kArchitectural:
      return feetAndInches(size, units, precision);
    case kFractional:
      return fraction(size, precision);
    default:
      return decimal(size, precision);
  }
}

// What rounds to zero has no sign.
std::wstring lengthText(double value, int units, int precision) {
  const std::wstring size = sizeText(std::abs(value), units, precision);
  // Looks for a digit other than zero in the finished text: -0.001 with two decimals gives 0.00
  // without a sign.
  return value < 0 && size.find_first_of(L"123456789") != size.npos ? L"-" + size : size;
}

// Reads a length piece by piece: numbers, fractions, feet and inches.
class LengthReader {
 public:
  // Holds only a view, so the text has to outlive the reader.
  explicit LengthReader(std::wstring_view text) : text_(text::trim(text)) {}

  // In 1'-6 1/2" the feet give 12, mixed() reads 6.5, and the result is 18.5. The sign counts for
  // the whole length, so -1'-6" is -18. Where feet aren't allowed, the foot mark is left over and
  // the text is refused.
  std::optional<double> read(bool feetAllowed) {
    const double sign = takeSign();
    std::optional<double> first = number();
    if (!first) return std::nullopt;
    double value = *first;
    if (feetAllowed && take(L'\'')) {
      value *= 12;
      take(L'-');
      if (!done()) {
        const auto inches = mixed();
        if (!inches) return std::nullopt;
        value += *inches;
      }
    } else if (const auto more = fractionBehind(value)) {
      value = *more;
    } else {
      return std::nullopt;
    }
    if (feetAllowed) take(L'"');
    // The check for a finite value refuses numbers too large for a double, such as 1e999.
    return done() && std::isfinite(value) ? std::optional(sign * value) : std::nullopt;
  }

 private:
  bool done() const { return text_.empty(); }

  bool take(wchar_t c) {
    if (done() || text_.front() != c) return false;
    text_.remove_prefix(1);
    return true;
  }

  double takeSign() {
    if (take(L'-')) return -1;
    take(L'+');
    return 1;
  }

  // Digits, a decimal point and an exponent; no sign, no other notation.
  std::optional<double> number() {
    // Collects only the accepted characters, since strtod needs a terminated string and would
    // otherwise also read notations such as hexadecimal.
    std::string digits;
    bool any = false;
    const auto run = [&] {
      for (; !done() && text::isDigit(text_.front()); text_.remove_prefix(1)) {
        digits += static_cast<char>(text_.front());
        any = true;
      }
    };
    run();
    if (take(L'.')) {
      digits += '.';
      run();
    }
    // A point needs a digit on at least one side: .5 and 5. are numbers, a point alone isn't.
    if (!any) return std::nullopt;
    if (text_.size() > 1 && (text_[0] == L'e' || text_[0] == L'E')) {
      const std::size_t at = text_[1] == L'-' || text_[1] == L'+' ? 2 : 1;
      // The e is taken only with a digit behind it or behind its sign. In 1e it stays in the text,
      // and read() then fails on the rest.
      if (at < text_.size() && text::isDigit(text_[at])) {
        digits += 'e';
        if (at == 2) digits += static_cast<char>(text_[1]);
        text_.remove_prefix(at);
        run();
      }
    }
    return std::strtod(digits.c_str(), nullptr);
  }

  std::optional<double> mixed() {
    const auto whole = number();
    return whole ? fractionBehind(*whole) : std::nullopt;
  }

  // "/4" makes the number a numerator; " 1/4" and "-1/4" add to it.
  std::optional<double> fractionBehind(double value) {
    if (take(L'/')) return divided(value);
    if (done() || (text_.front() != L' ' && text_.front() != L'-')) return value;
    // From here on a fraction must follow, so 2 3 is refused while 2 3/4 gives 2.75.
    text_.remove_prefix(1);
    const auto numerator = number();
    if (!numerator || !take(L'/')) return std::nullopt;
    const auto part = divided(*numerator);
    return part ? std::optional(value + *part) : std::nullopt;
  }

  std::optional<double> divided(double numerator) {
    const auto denominator = number();
    // A denominator of zero is refused instead of giving infinity.
    return denominator && *denominator != 0 ? std::optional(numerator / *denominator) : std::nullopt;
  }

  std::wstring_view text_;
};

}  // namespace

int kxdbDisToF(const wchar_t* text, int units, double* value) {
  // The caller's value is changed only on success.
  if (!text || !value) return RTERROR;
  const int mode = unitsOr(units);
  const auto read = LengthReader(text).read(mode == kEngineering || mode == kArchitectural);
  if (!read) return RTERROR;
  *value = *read;
  return RTNORM;
}

int kxdbRToS3(double value, int units, int precision, KxString& result) {
  result = lengthText(value, unitsOr(units), precisionOr(precision));
  return RTNORM;
}
