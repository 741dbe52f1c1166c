/*
 * Writes a number with the digits of a chosen set, one by one or read out in words through ICU.
 * Reading out falls back to single digits for sets that aren't spoken, for exponents and when ICU
 * fails.
 */
#include "platform/spreadsheets/chinese_numbers.h"

#include <unicode/rbnf.h>

#include <algorithm>
#include <cwchar>

#include "strings/characters.h"

std::wstring digitByDigit(std::wstring text, Numerals numerals) {
  // The rows follow the order of Numerals, whose value is the index, so a new value needs its row
  // in the same place.
  constexpr const wchar_t* kDigits[] = {L"0123456789", L"〇一二三四五六七八九", L"零壹贰叁肆伍陆柒捌玖",
                                        L"０１２３４５６７８９"};
  for (wchar_t& c : text)
    if (text::isDigit(c)) c = kDigits[static_cast<int>(numerals)][c - L'0'];
  return text;
}

std::wstring readOut(const std::wstring& number, Numerals numerals) {
  const std::size_t end = std::min(number.find_first_not_of(L"0123456789"), number.size());
  const bool isSpoken = numerals == Numerals::Chinese || numerals == Numerals::Financial;
  const bool hasExponent = number.find(L'E') != number.npos;
  if (!isSpoken || end == 0 || hasExponent) return digitByDigit(number, numerals);
  const icu::Locale chinese("zh");
  UErrorCode status = U_ZERO_ERROR;
  const icu::RuleBasedNumberFormat format(icu::URBNF_SPELLOUT, chinese, status);
  icu::UnicodeString spoken;
  icu::FieldPosition none;
  const char16_t* rules =
      numerals == Numerals::Chinese ? u"%spellout-numbering" : u"%spellout-cardinal-financial";
  if (U_SUCCESS(status))
    format.format(std::int64_t{std::wcstoll(number.substr(0, end).c_str(), nullptr, 10)}, rules, spoken, none,
                  status);
  // The status covers both making the format and using it.
  if (U_FAILURE(status)) return digitByDigit(number, numerals);
  std::string bytes;
  spoken.toUTF8String(bytes);
  std::wstring text = text::fromUtf8(bytes);
  // So a spelling of 12 as 拾贰 becomes 壹拾贰.
  if (text.starts_with(L'拾')) text.insert(0, L"壹");  // nothing can be written before it then
  // Only the whole part is read out; 23.5 ends in .五 with its point unchanged.
  return text + digitByDigit(number.substr(end), numerals);
}
