/*
 * Converts pieces of contents between plain text and the form with codes: percent signs, field
 * placeholders and the texts of stacks. Both percent conversions go through convertAroundFields(),
 * which copies placeholders unchanged and gives the rest to a lambda piece by piece. The functions
 * work on their arguments alone and keep nothing between calls.
 */
#include "text/model/contents_text.h"

#include <algorithm>

#include "text/model/codes.h"

namespace {

constexpr std::wstring_view kPlaceholderStart = L"%<\\_FldIdx ";
constexpr std::wstring_view kPlaceholderEnd = L">%";

bool isDigit(wchar_t c) { return c >= L'0' && c <= L'9'; }

// The number in the first digits of a text, at most three of them.
int leadingNumber(std::wstring_view text) {
  int number = 0;
  for (const wchar_t c : text.substr(0, 3)) {
    if (!isDigit(c)) break;
    number = number * 10 + (c - L'0');
  }
  return number;
}

}  // namespace

KxString fieldPlaceholder(int number) {
  return std::wstring(kPlaceholderStart) + std::to_wstring(number) + std::wstring(kPlaceholderEnd);
}

// %<\_FldIdx 12>% gives number 12 and length 15: 11 characters of start, 2 digits and 2 of end.
// Nothing is returned without a digit, or when the end doesn't follow right behind the digits.
std::optional<FieldPlaceholder> readFieldPlaceholder(std::wstring_view text) {
  if (!text.starts_with(kPlaceholderStart)) return {};
  // Nine digits fit an int. A tenth stands where the end is expected, so such a text is no
  // placeholder.
  constexpr std::size_t kMostDigits = 9;
  const std::size_t first = kPlaceholderStart.size();
  std::size_t end = first;
  int number = 0;
  for (; end < text.size() && end < first + kMostDigits && isDigit(text[end]); ++end)
    number = number * 10 + (text[end] - L'0');
  if (end == first || !text.substr(end).starts_with(kPlaceholderEnd)) return {};
  return FieldPlaceholder{number, static_cast<int>(end + kPlaceholderEnd.size())};
}

namespace {

// Passes everything but the placeholders of fields to a conversion, which answers how much it has dealt with.
template <typename Convert>
KxString convertAroundFields(std::wstring_view contents, int fieldCount, Convert convert) {
  std::wstring result;
  while (!contents.empty()) {
    std::size_t length;
    // Text that only looks like a placeholder, with a number beyond the list of fields, is
    // converted like any other.
    if (const auto field = readFieldPlaceholder(contents); field && field->number < fieldCount) {
      length = field->length;
      result += contents.substr(0, length);
    } else {
      // The conversion must take at least one character and no more than are left, or the loop
      // wouldn't end or remove_prefix() would run over.
      length = convert(contents, result);
    }
    contents.remove_prefix(length);
  }
  return result;
}

}  // namespace

KxString escapePercentSigns(const KxString& contents, int fieldCount) {
  return convertAroundFields(contents.view(), fieldCount, [](std::wstring_view text, std::wstring& result) {
    // %%c, %%d and %%p, in either case, are codes of their own and stay whole. In 50% the sign is
    // a single one, which gives 50%%%.
    const bool isSign = text.size() > 2 && text.starts_with(L"%%") &&
                        std::wstring_view(L"CDPcdp").find(text[2]) != std::wstring_view::npos;
    const std::size_t length = isSign ? 3 : 1;
    result += text[0] == L'%' && !isSign ? L"%%%" : text.substr(0, length);
    return length;
  });
}

KxString unescapePercentSigns(const KxString& contents, int fieldCount) {
  // A code there would be read as one more percent sign and a letter; the sign that it stands for isn't.
  bool isBehindPercentSign = false;
  return convertAroundFields(contents.view(), fieldCount, [&](std::wstring_view text, std::wstring& result) {
    const bool isPercentSign = text.starts_with(kPercentSign);
    const auto sign = isBehindPercentSign && !isPercentSign && text.starts_with(L"%%")
                          ? drawnCharacter(text.substr(0, 3))
                          : std::nullopt;
    isBehindPercentSign = isPercentSign;
    result += sign.value_or(text[0]);
    // Three characters are used up for the one that was written, so 50%%% becomes 50% again.
    return std::size_t{isPercentSign || sign ? 3U : 1U};
  });
}

void restoreNumericPercentCodes(KxString& contents) {
  // Two percent signs in a row, each escaped to three.
  constexpr std::wstring_view kTwoSigns = L"%%%%%%";
  std::wstring result(contents.view());
  for (std::size_t at = result.find(kTwoSigns); at != std::wstring::npos; at = result.find(kTwoSigns, at)) {
    const std::wstring_view after = std::wstring_view(result).substr(at + kTwoSigns.size());
    // The text goes on behind a code, at least with a paragraph's end.
    const bool isCode = (after.size() > 3 && leadingNumber(after) >= 100) ||
                        (after.size() > 2 && leadingNumber(after.substr(0, 2)) >= 32);
    if (isCode) result.replace(at, kTwoSigns.size(), L"%%");
    at += isCode ? 2 : kTwoSigns.size();
  }
  contents = result;
}

void replaceFirst(KxString& text, const KxString& find, const KxString& replacement) {
  std::wstring result(text.view());
  // An empty text to find matches at 0, so the replacement goes in front.
  const std::size_t at = result.find(find.view());
  if (at == std::wstring::npos) return;
  text = result.replace(at, find.length(), replacement.view());
}

std::wstring escapedStackText(std::wstring_view text) {
  std::wstring escaped;
  for (const wchar_t c : text) {
    // a;b becomes a\;b, since a bare semicolon would end the stack.
    if (c == L'\\' || c == L';') escaped += L'\\';
    escaped += c;
  }
  return escaped;
}

std::wstring unescapedStackText(std::wstring_view text) {
  std::wstring plain;
  for (; !text.empty(); text.remove_prefix(1)) {
    // The character behind a backslash is taken as it is, so two backslashes give one. A lone one
    // at the very end stays.
    if (text[0] == L'\\' && text.size() > 1) text.remove_prefix(1);
    plain += text[0];
  }
  return plain;
}
