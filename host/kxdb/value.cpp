/*
 * Turns a value into the text that its format asks for. KxValue::format has the format taken
 * apart, lets the unit type fill in what was left open, and visits the stored value; numbers then
 * go on to a boolean, a scale, a directive, an angle or a length. Lengths and angles are first
 * written with a plain point, then lose zeros, and get their separators last, since the earlier
 * steps search for that point. shownNumber shares the conversion but returns a number.
 */
#include "kxdb/value.h"

#include <algorithm>
#include <cmath>
#include <limits>

#include "host/kxcore/angles.h"
#include "host/kxcore/rounding.h"
#include "host/kxdb/date_text.h"
#include "host/kxdb/settings.h"
#include "host/kxdb/value_format.h"
#include "kxcore/units.h"

namespace {

// The values are the numbers behind %lu, so their order matters; kCurrentLength is 6.
enum LengthUnits { kScientific = 1, kDecimal, kEngineering, kArchitectural, kFractional, kCurrentLength };
enum AngleUnits { kGrads = 2, kRadians = 3, kCurrentAngle = 5 };
enum Conversions { kInverse = 1, kToSquareFeet = 4, kByFactor = 8, kInverseTimes = 9 };
// Bits that add up: %zs12 leaves out leading and trailing zeros.
enum Zeros { kFeet = 1, kInches = 2, kLeading = 4, kTrailing = 8 };

// The first digits of a number, which stand before any sign or fraction; none in .5.
std::pair<std::size_t, std::size_t> wholeDigits(std::wstring_view number) {
  // Gives begin and end: 1 and 4 for -123.5, 0 and 0 for .5. In a text without digits or a point
  // both are its length, so callers may insert or cut there.
  const std::size_t begin = std::min(number.find_first_of(L"0123456789."), number.size());
  return {begin, std::min(number.find_first_not_of(L"0123456789", begin), number.size())};
}

void hideDecimalZeros(std::wstring& number, const ValueFormat& format) {
  const std::size_t point = number.find(L'.');
  if (point == std::wstring::npos) return;
  if (format.hidesZeros(kTrailing)) {
    // The digits end before an exponent or a unit sign, which must stay: 2.500E+01 becomes
    // 2.5E+01.
    const std::size_t end = std::min(number.find_first_not_of(L"0123456789", point + 1), number.size());
    const std::size_t last = number.find_last_not_of(L'0', end - 1);
    // With nothing but zeros behind it the point goes too, so 2.000 becomes 2.
    const std::size_t kept = last == point ? point : last + 1;
    number.erase(kept, end - kept);
  }
  // Searched anew because the point may be gone by now. That is why 0.000 with both kinds of zeros
  // hidden ends as 0 and not as an empty text.
  const std::size_t dot = number.find(L'.');
  if (dot == std::wstring::npos || !format.hidesZeros(kLeading)) return;
  // Only a whole part that is exactly one zero is dropped: 0.5 becomes .5 and -0.5 becomes -.5,
  // but 10.5 stays. A point at the very start is caught first, as dot - 1 would wrap round.
  const std::size_t begin = dot == 0 ? 0 : number.find_last_not_of(L"0123456789", dot - 1) + 1;
  if (std::wstring_view(number).substr(begin, dot - begin) == L"0") number.erase(begin, 1);
}

// The host's function never writes zero feet, but always inches.
void showOrHideFeet(std::wstring& number, const ValueFormat& format) {
  std::size_t feet = number.find(L'\'');
  if (feet == std::wstring::npos) {
    if (format.hidesZeros(kFeet)) return;
    // Goes in before the first digit and so behind a sign: -6" becomes -0'-6".
    number.insert(wholeDigits(number).first, L"0'-");
    feet = number.find(L'\'');
  }
  // Inches count as zero when no other digit follows the foot mark, fractions included: 5'-0"
  // becomes 5', while 5'-0 1/2" stays.
  if (format.hidesZeros(kInches) && number.find_first_of(L"123456789", feet) == std::wstring::npos)
    number.resize(feet + 1);
}

void separate(std::wstring& number, const ValueFormat& format) {
  const auto [begin, end] = wholeDigits(number);
  const std::size_t point = number.find(L'.');
  // Replaced before anything is inserted, while its index still holds.
  if (point != std::wstring::npos) number[point] = static_cast<wchar_t>(format.decimalSeparator);
  if (!format.thousandsSeparator) return;
  // Works from the right, so places further left stay valid. In 1234567 it inserts at 4 and then
  // at 1, which gives 1,234,567; 123 gets none.
  for (std::size_t at = end; at > begin + 3;) {
    at -= 3;
    number.insert(at, 1, static_cast<wchar_t>(format.thousandsSeparator));
  }
}

std::wstring lengthText(double value, const ValueFormat& format) {
  const int current = format.lengthUnits.value_or(kCurrentLength);
  KxString text;
  // Here -1 leaves units or precision to the drawing, so kCurrentLength must be turned into it.
  kxdbRToS3(value, current == kCurrentLength ? -1 : current, format.precision.value_or(-1), text);
  std::wstring number(text.view());
  // A foot or inch mark at the end tells that the text is in feet and inches, whichever setting
  // led to it.
  if (number.ends_with(L'"') || number.ends_with(L'\'')) showOrHideFeet(number, format);
  hideDecimalZeros(number, format);
  separate(number, format);
  return number;
}

bool isScale(const ValueFormat& format) {
  constexpr int kQuantity = 2816;
  const int conversion = format.conversion.value_or(0);
  return format.quantity == kQuantity || conversion == kInverse || conversion == kInverseTimes;
}

// Has more decimals than the drawing where those would tell another scale, such as 0:1 for 1:500.
std::wstring scaleText(double value, const ValueFormat& format) {
  constexpr int kMostDecimals = 8;
  constexpr double kRounding = 1e-3;
  const double steps = std::pow(10, integerSetting(L"LUPREC"));
  // With a LUPREC of 2, a scale of 0.002 rounds to 0, which is off by more than a thousandth of
  // it, so it gets up to eight decimals. 0.25 is met exactly and keeps the drawing's precision.
  const bool isOther = std::abs(std::round(value * steps) / steps - value) > kRounding * std::abs(value);
  ValueFormat exact = format;
  // A precision in the format still prevails, and units other than decimal are left alone.
  if (isOther && format.lengthUnits == kDecimal) exact.precision = format.precision.value_or(kMostDecimals);
  return lengthText(value, exact);
}

int angleUnitsOf(const ValueFormat& format) {
  const int units = format.angleUnits.value_or(kCurrentAngle);
  // No code, 5 and anything larger all mean the drawing's own units.
  return units >= kCurrentAngle ? integerSetting(L"AUNITS") : units;
}

double fullCircle(int units) { return units == kRadians ? 2 * M_PI : units == kGrads ? 400 : 360; }

// A direction that comes round is 0 again, but not how far an arc turns.
void showFullCircle(std::wstring& number, double value, int units) {
  // Only zeros in the text of half a turn or more mean that it came round; a smaller value is a
  // true zero.
  if (value < M_PI || number.find_first_of(L"123456789") != std::wstring::npos) return;
  const auto [begin, end] = wholeDigits(number);
  // In radians the decimals change too: 0.00r has two, and the whole number is replaced, which
  // gives 6.28r. In other units only the whole part is, so 0.00 becomes 360.00.
  const std::size_t last = units == kRadians ? number.find_last_of(L'0') + 1 : end;
  const int decimals = static_cast<int>(last - end) - (last > end);
  if (begin < end) number.replace(begin, last - begin, text::format(L"%.*f", decimals, fullCircle(units)));
}

std::wstring angleText(double value, int unitType, const ValueFormat& format) {
  const int units = angleUnitsOf(format);
  KxString text;
  constexpr int kOfDrawing = -1;
  const int precision = format.precision.value_or(kOfDrawing);
  if (unitType == kDirectionUnit)
    text = shown(Direction{value}, units, precision);
  else
    kxdbAngToS(value, units, precision, text);
  std::wstring number(text.view());
  // Must come before zeros are hidden and the point is replaced, as it counts the decimals in the
  // text.
  if (unitType == kTurnUnit) showFullCircle(number, value, units);
  hideDecimalZeros(number, format);
  separate(number, format);
  return number;
}

double converted(double value, const ValueFormat& format) {
  constexpr double kHundredthsInMillimetre = 100, kHundredthsInInch = 2540, kKilobyte = 1024;
  const int conversion = format.conversion.value_or(0);
  // A value of 0 gives 0 instead of a division by zero. With a factor of 1, 0.25 gives 4.
  // Lineweight and byte units aren't applied on this path.
  if (conversion == kInverse || conversion == kInverseTimes) return value == 0 ? 0 : format.factor / value;
  value *= format.factor;
  // The value counts hundredths of a millimetre: 25 gives 0.25, or about 0.0098 in inches with
  // %lw2.
  if (format.lineweight) value /= *format.lineweight == 2 ? kHundredthsInInch : kHundredthsInMillimetre;
  // %by2 divides once and %by3 twice, so 3145728 gives 3 with %by3. Larger numbers count as 3, as
  // they do for the unit's name in numberText.
  for (int i = 1; i < std::min(format.byteUnits.value_or(1), 3); ++i) value /= kKilobyte;
  return value;
}

// A scale as one to something, or something to one.
std::wstring scaleName(double scale) {
  // Eight decimals without trailing zeros: 0.02 reads 1:50, 2 reads 2:1 and 0.3 reads
  // 1:3.33333333. Zero and negative scales take the second form, which avoids dividing by them.
  const auto plain = [](double value) { return lengthText(value, ValueFormat(L"%lu2%pr8%zs8")); };
  return scale > 0 && scale < 1 ? L"1:" + plain(1 / scale) : plain(scale) + L":1";
}

bool isAngle(int unitType, const ValueFormat& format) {
  // An angle code in the format makes an angle of any number, whatever its unit.
  return format.angleUnits || unitType & KxValue::kAngle;
}

// As all other numbers are, where the directive says how many decimals there are.
double roundedFor(std::wstring_view directive, double value) {
  const std::size_t point = directive.find(L'.');
  if (point == directive.npos || !directive.ends_with(L'f')) return value;
  // The view needn't end in a null character: the number stops at the letter behind it, which the
  // test above ensures. %.2f gives 100 steps.
  const double stepsInOne = std::pow(10, std::wcstol(directive.data() + point + 1, nullptr, 10));
  const double rounded = wholeSteps(value, stepsInOne) / stepsInOne;
  // Where the steps leave the range of a double, the value goes on unrounded.
  return std::isfinite(rounded) ? rounded : value;
}

std::wstring numberText(double value, bool isInteger, int unitType, const ValueFormat& format) {
  constexpr const wchar_t* kBooleans[][2] = {
      {L"False", L"True"}, {L"False", L"True"}, {L"No", L"Yes"}, {L"Off", L"On"}, {L"Disabled", L"Enabled"}};
  // This and the scale's name come before the conversion, so a %ct has no effect on them. A style
  // above 4 takes the last pair.
  if (format.booleanStyle) return kBooleans[std::min(*format.booleanStyle, 4)][value != 0];
  if (format.scaleName) return scaleName(value);
  value = converted(value, format);
  if (!format.directive.empty()) {
    constexpr const wchar_t* kByteUnits[] = {L"", L"", L"KB", L"MB"};
    // These letters want an integer, so the value is rounded to the nearest; the other directives
    // get a double.
    const bool takesInteger = format.directive.ends_with(L'd') || format.directive.ends_with(L'u');
    const std::wstring text = takesInteger
                                  ? text::format(format.directive, std::llround(value))
                                  : text::format(format.directive, roundedFor(format.directive, value));
    // A small negative value would keep its sign: -0.001 with %.2f gives -0.00. Such a text is
    // written again from 0.0 and reads 0.00.
    const bool isZero = text.find_first_of(L"123456789") == text.npos;
    return (isZero && value < 0 && !takesInteger ? text::format(format.directive, 0.0) : text) +
           kByteUnits[std::min(format.byteUnits.value_or(0), 3)];
  }
  // Reached only without a directive, which prints an angle as the bare number it is stored as.
  if (isAngle(unitType, format)) return angleText(value, unitType, format);
  if (isScale(format)) return scaleText(value, format);
  // An integer stays free of decimals until a code for units, precision or conversion asks for
  // more. With %th44 alone 1234 reads 1,234.
  if (!isInteger || format.lengthUnits || format.precision || format.conversion)
    return lengthText(value, format);
  std::wstring text = text::format(L"%d", std::llround(value));
  separate(text, format);
  return text;
}

std::wstring pointText(const KxGePoint3d& point, const ValueFormat& format) {
  constexpr int kAllParts = 7;
  const int parts = format.pointParts.value_or(kAllParts);
  std::wstring text;
  int bit = 1;
  for (const double part : {point.x, point.y, point.z}) {
    // The bits 1, 2 and 4 stand for x, y and z, so %pt5 writes x and z. The separator comes only
    // between parts that are written.
    if (parts & bit) {
      if (!text.empty()) text += static_cast<wchar_t>(format.pointSeparator);
      // The coordinate goes in as it is; a %ct doesn't scale points.
      text += lengthText(part, format);
    }
    bit *= 2;
  }
  return text;
}

std::wstring withCase(std::wstring text, int textCase) {
  enum { kUpper = 1, kLower, kFirstCapital, kTitle };
  if (textCase == kUpper) return text::upper(text);
  // 0, which stands for no code, and unknown numbers leave the text alone.
  if (textCase < kLower || textCase > kTitle) return text;
  text = text::lower(text);
  bool isStart = textCase != kLower;
  for (wchar_t& c : text) {
    if (isStart) c = text::toUpper(c);
    // A capital stays due until a letter or digit comes, past blanks and signs such as an opening
    // bracket. In a title each blank makes it due again, so new york becomes New York; a digit
    // uses it up, so 3d stays 3d.
    if (text::isBlank(c))
      isStart = isStart || textCase == kTitle;
    else if (text::isLetterOrDigit(c))
      isStart = false;
  }
  return text;
}

std::wstring fileNameText(std::wstring_view file, int parts) {
  enum { kPath = 1, kName = 2, kEnding = 4 };
  if (parts == 0) return std::wstring(file);
  // Without a separator npos + 1 wraps to 0, and the path is empty.
  const std::size_t name = file.find_last_of(L"\\/") + 1;
  const std::size_t dot = file.rfind(L'.');
  // A dot before the last separator belongs to a folder and starts no ending. In plans\a.txt the
  // path keeps its separator and the ending its dot, so %fn6 gives a.txt.
  const std::size_t ending = dot == file.npos || dot < name ? file.size() : dot;
  std::wstring text;
  if (parts & kPath) text += file.substr(0, name);
  if (parts & kName) text += file.substr(name, ending - name);
  if (parts & kEnding) text += file.substr(ending);
  return text;
}

// An area in feet and inches would read like a length. A suffix of its own names another unit.
void showSquareFeet(ValueFormat& format) {
  constexpr int kArea = 1;
  constexpr double kSquareInchesInFoot = 144;
  if (format.quantity != kArea) return;
  const int units = format.lengthUnits.value_or(kCurrentLength);
  // The drawing's setting decides only where the format leaves the units open.
  const int shown = units == kCurrentLength ? integerSetting(L"LUNITS") : units;
  if (shown != kEngineering && shown != kArchitectural) return;
  format.lengthUnits = kDecimal;
  if (format.conversion != kToSquareFeet) {
    const bool isInverse = format.conversion == kInverse || format.conversion == kInverseTimes;
    // A value of 288 square inches must show 2, so the factor shrinks by 144. An inverse divides
    // the factor by the value, so there it has to grow instead.
    format.factor *= isInverse ? kSquareInchesInFoot : 1 / kSquareInchesInFoot;
    // Also keeps formatFor from adding what the unit type would bring.
    format.conversion = format.conversion.value_or(kByFactor);
  }
  if (format.suffix.empty() && format.after.empty()) format.suffix = L" SQ. FT.";
}

// How the unit shows itself where the format doesn't say more.
ValueFormat formatFor(std::wstring_view text, int unitType) {
  ValueFormat format(text);
  showSquareFeet(format);
  // A conversion or an affix in the format outweighs the unit, so a percentage isn't multiplied
  // twice.
  if (format.conversion || !format.prefix.empty() || !format.suffix.empty()) return format;
  if (unitType == KxValue::kPercentage) {
    format.conversion = 8;
    // 0.25 reads 25%.
    format.factor = 100;
    format.suffix = L"%";
  } else if (unitType == KxValue::kCurrency) {
    constexpr int kCents = 2;
    // Decimal units also take integers off their plain path, so 5 reads $5.00.
    format.lengthUnits = format.lengthUnits.value_or(kDecimal);
    format.precision = format.precision.value_or(kCents);
    format.prefix = L"$";
  }
  return format;
}

// Visits the data of a value. A plain overload wins over the template when both fit equally, so
// types without one give an empty text.
struct ValueText {
  // A reference, so the format must live as long as the visitor.
  const ValueFormat& format;
  int unitType;

  std::wstring operator()(int value) const { return numberText(value, true, unitType, format); }
  std::wstring operator()(std::int64_t value) const {
    return numberText(static_cast<double>(value), true, unitType, format);
  }
  std::wstring operator()(double value) const { return numberText(value, false, unitType, format); }
  std::wstring operator()(const KxGePoint3d& value) const { return pointText(value, format); }
  std::wstring operator()(const KxString& value) const {
    return fileNameText(value.view(), format.fileNameParts.value_or(0));
  }
  template <typename Other>
  std::wstring operator()(const Other&) const {
    return {};
  }
};

}  // namespace

KxString KxValue::format(const KxString& picture) const {
  if (isEmpty()) return {};
  // Dates read the picture in their own way, so it mustn't be taken apart as a ValueFormat first.
  if (const auto* date = get<KxDbImpDate>()) return dateText(*date, picture.view());
  const ValueFormat format = formatFor(picture.view(), unitType_);
  // A format for a number has nothing to say about a text such as ByLayer.
  const bool isForNumbers = !format.directive.empty() && !format.directive.ends_with(L's');
  // Returned bare, without case, affixes or the text around it.
  if (const auto* text = get<KxString>(); text && isForNumbers) return *text;
  // The case applies to the value alone; prefix and suffix stay as they were written.
  std::wstring text =
      format.prefix + withCase(std::visit(ValueText{format, unitType_}, data_), format.textCase.value_or(0));
  // Puts the sign first: $-5.00 becomes -$5.00. It must happen before the text in front is added,
  // as it looks at the first two characters.
  if (unitType_ == kCurrency && text.starts_with(L"$-")) std::swap(text[0], text[1]);
  return format.before + text + format.suffix + format.after;
}

std::optional<double> shownNumber(const KxValue& value) {
  // A copy, since the conversion changes the value it is called on.
  KxValue number = value;
  if (value.isEmpty() || !number.convertTo(KxValue::kReal, KxValue::kNoUnit)) return std::nullopt;
  // Without a unit formatFor adds nothing of its own, such as the factor 100 of a percentage.
  const ValueFormat format = formatFor(value.getFormat().view(), KxValue::kNoUnit);
  const double shown = converted(*number.get<double>(), format);
  // A directive shows an angle as the number it is, without turning it into the user's units, so
  // the same number is given here.
  if (!isAngle(value.unitType(), format) || !format.directive.empty()) return shown;
  constexpr double kRounding = 1e-12;  // an angle a hair below zero is none, not a full circle
  const double turns = (value.unitType() == kDirectionUnit ? counted({shown}) : shown) / (2 * M_PI);
  // Whole turns are taken off, except from a turn: 2.5 pi is 1.25 turns and gives 90 degrees, or
  // 450 as a turn. Rounding down brings negative angles up, so -90 gives 270.
  const double before = value.unitType() == kTurnUnit ? 0 : std::floor(turns + kRounding);
  return (turns - before) * fullCircle(angleUnitsOf(format));
}
