/*
 * Takes a format apart from left to right. At each place it tries a code, then a directive, and
 * otherwise takes one character as text, so every round uses something up and the reading ends.
 * The first code or directive marks the place of the value, which parts the text before it from
 * the text after. The place and length noted for %ct let enlarged swap that code for one with
 * another factor.
 */
#include "host/kxdb/value_format.h"

#include <cmath>

#include "kxcore/units.h"
#include "strings/characters.h"

namespace {

class FormatReader {
 public:
  FormatReader(std::wstring_view format, ValueFormat& result)
      : length_(format.size()), rest_(format), result_(result) {}

  // Codes must be tried before directives, or %ds46 would be read as %d with text behind it.
  void read() {
    while (!rest_.empty())
      if (!readCode() && !readDirective()) readText();
  }

 private:
  bool readCode() {
    if (rest_.size() < 3 || rest_[0] != L'%') return false;
    const std::wstring_view name = rest_.substr(1, 2);
    if (name == L"ps") return readAffixes();
    // Noted before takeNumber cuts the code off, as it must point at the percent sign.
    const std::size_t place = length_ - rest_.size();
    for (const auto& [known, value] : optionals_)
      if (name == known) {
        *value = takeNumber();
        if (name == L"ct") readConversion(place);
        return true;
      }
    for (const auto& [known, value] : numbers_)
      if (name == known) {
        *value = takeNumber();
        return true;
      }
    return false;
  }

  // Behind a code's two letters.
  int takeNumber() {
    constexpr int kLargest = 1'000'000;
    rest_.remove_prefix(3);
    result_.hasPlace = true;
    int number = 0;
    // Digits are taken while the number is below the limit, so it can't pass 9999999 and fits an
    // int. Digits beyond that become text.
    for (; !rest_.empty() && text::isDigit(rest_[0]) && number < kLargest; rest_.remove_prefix(1))
      number = number * 10 + (rest_[0] - L'0');
    return number;
  }

  void readConversion(std::size_t place) {
    constexpr double kInchesInFoot = 12;
    const int code = *result_.conversion;
    // Code 2 turns 3 into 36, code 3 turns 36 into 3, and code 4 divides by 144.
    result_.factor = code == 2   ? kInchesInFoot
                     : code == 3 ? 1 / kInchesInFoot
                     : code == 4 ? 1 / (kInchesInFoot * kInchesInFoot)
                                 : 1;
    // A factor in brackets takes the place of the code's own, as in %ct8[2.5]. Without a closing
    // bracket nothing is taken, and the opening one becomes text.
    if (const std::size_t end = rest_.find(L']'); rest_.starts_with(L'[') && end != rest_.npos) {
      kxdbDisToF(std::wstring(rest_.substr(1, end - 1)).c_str(), 2, &result_.factor);
      rest_.remove_prefix(end + 1);
    }
    result_.conversionPlace = place;
    // Spans the code with its brackets: 9 for %ct8[2.5].
    result_.conversionLength = length_ - rest_.size() - place;
  }

  // Up to a character that no backslash takes; npos when there is none.
  static std::size_t findPlain(std::wstring_view text, wchar_t wanted) {
    // A backslash takes the next character with it: in a\]b] the closing bracket is found at 4,
    // not at 2.
    for (std::size_t i = 0; i < text.size(); i += text[i] == L'\\' ? 2 : 1)
      if (text[i] == wanted) return i;
    return std::wstring_view::npos;
  }

  static std::wstring withoutEscapes(std::wstring_view text) {
    std::wstring plain;
    for (std::size_t i = 0; i < text.size(); ++i) {
      // A backslash at the very end has nothing to take and stands for itself.
      if (text[i] == L'\\' && i + 1 < text.size()) ++i;
      plain += text[i];
    }
    return plain;
  }

  bool readAffixes() {
    if (!rest_.starts_with(L"%ps[")) return false;
    const std::wstring_view argument = rest_.substr(4);
    const std::size_t end = findPlain(argument, L']');
    // Nothing has been changed up to here or at the test for the comma, so a broken code can still
    // be read as text.
    if (end == std::wstring_view::npos) return false;
    const std::size_t comma = findPlain(argument.substr(0, end), L',');
    if (comma == std::wstring_view::npos) return false;
    // The first plain comma parts the two; later ones belong to the suffix. %ps[about ,m] gives
    // "about " and "m", with the blank kept.
    result_.prefix = withoutEscapes(argument.substr(0, comma));
    result_.suffix = withoutEscapes(argument.substr(comma + 1, end - comma - 1));
    result_.hasPlace = true;
    rest_.remove_prefix(4 + end + 1);
    return true;
  }

  // One for a number or a text; the first one counts.
  bool readDirective() {
    // A second directive isn't taken and ends up in the text.
    if (rest_[0] != L'%' || !result_.directive.empty()) return false;
    // Skips flags, width, precision and length up to the letter, which must be one of those below.
    const std::size_t end = rest_.find_first_not_of(L"-+ #0123456789.lh", 1);
    if (end == std::wstring_view::npos ||
        std::wstring_view(L"dufeEgGs").find(rest_[end]) == std::wstring_view::npos)
      return false;
    result_.directive = rest_.substr(0, end + 1);
    result_.hasPlace = true;
    rest_.remove_prefix(end + 1);
    return true;
  }

  void readText() {
    // A backslash or a doubled percent sign gives the character behind it, so %% writes one
    // percent sign. The last character of a format always stands for itself.
    const bool isEscaped = rest_.size() > 1 && (rest_[0] == L'\\' || rest_.starts_with(L"%%"));
    if (isEscaped) rest_.remove_prefix(1);
    (result_.hasPlace ? result_.after : result_.before) += rest_[0];
    rest_.remove_prefix(1);
  }

  const std::size_t length_;
  std::wstring_view rest_;
  ValueFormat& result_;
  // These point into result_, which must therefore be declared before them.
  const std::pair<std::wstring_view, std::optional<int>*> optionals_[13] = {
      {L"lu", &result_.lengthUnits}, {L"pr", &result_.precision},  {L"au", &result_.angleUnits},
      {L"tc", &result_.textCase},    {L"pt", &result_.pointParts}, {L"bl", &result_.booleanStyle},
      {L"by", &result_.byteUnits},   {L"lw", &result_.lineweight}, {L"fn", &result_.fileNameParts},
      {L"ct", &result_.conversion},  {L"qf", &result_.quantity},   {L"sn", &result_.scaleName},
      {L"en", &result_.enumeration}};
  const std::pair<std::wstring_view, int*> numbers_[4] = {{L"zs", &result_.zeros},
                                                          {L"ls", &result_.pointSeparator},
                                                          {L"ds", &result_.decimalSeparator},
                                                          {L"th", &result_.thousandsSeparator}};
};

}  // namespace

// The members have their defaults by now, so a code that is absent leaves its default standing.
ValueFormat::ValueFormat(std::wstring_view format) { FormatReader(format, *this).read(); }

std::wstring enlarged(std::wstring_view format, double factor) {
  enum { kInverse = 1, kByFactor = 8, kInverseTimes = 9 };
  constexpr double kSame = 1e-12;
  const ValueFormat present(format);
  // A format without a conversion counts as one by a factor of 1.
  const int conversion = present.conversion.value_or(kByFactor);
  const bool isInverse = conversion == kInverse || conversion == kInverseTimes;
  // The factor applies to the value. An inverse has it below the line, so its own factor is
  // divided: %ct1 enlarged by 2 becomes %ct9[0.5]. The factor mustn't be 0 there.
  const double wanted = isInverse ? present.factor / factor : present.factor * factor;
  // A plain factor of 1 says nothing, so the code is dropped: %ct8[2] enlarged by 0.5 loses it.
  const bool isNone = conversion == kByFactor && std::abs(wanted - 1) <= kSame;
  std::wstring result(format);
  // Without a code the length is 0 and the new one is added at the end. Codes 2 to 4 keep their
  // number but get their factor written out, so %ct2 enlarged by 2 becomes %ct2[24].
  result.replace(
      present.conversion ? present.conversionPlace : format.size(), present.conversionLength,
      isNone ? L"" : text::format(L"%%ct%d[%.15g]", isInverse ? kInverseTimes : conversion, wanted));
  return result;
}
