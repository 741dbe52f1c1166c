/*
 * Finds the code of a number format by its number. The two regional dates are decided first, then
 * the Japanese table is tried in a Japanese session, then the common one, and an unknown number
 * gives an empty string. The overload with a file's own formats prefers those, except for the
 * regional dates.
 */
#include "platform/spreadsheets/built_in_formats.h"

#include "platform/spreadsheets/regional_formats.h"

namespace {

// Neither number stands in the tables below, since their codes depend on the region.
constexpr int kShortDate = 14, kShortDateAndTime = 22;

// In these codes g stands for the era's name, which ggg writes in full, and e for the year within
// the era.
constexpr const wchar_t *kEraDate = L"[$-411]ge.m.d", *kLongEraDate = L"[$-411]ggge\"年\"m\"月\"d\"日\"",
                        *kYearAndMonth = L"yyyy\"年\"m\"月\"", *kMonthAndDay = L"m\"月\"d\"日\"";
// Holds only the numbers that differ in a Japanese session. Number 31 isn't here, so it falls
// through to the common table, whose code for it is used in both cases.
constexpr struct {
  int number;
  const wchar_t* code;
} kJapanese[] = {{27, kEraDate},      {28, kLongEraDate},       {29, kLongEraDate},
                 {30, L"m/d/yy"},     {32, L"h\"時\"mm\"分\""}, {33, L"h\"時\"mm\"分\"ss\"秒\""},
                 {34, kYearAndMonth}, {35, kMonthAndDay},       {36, kEraDate},
                 {50, kEraDate},      {51, kLongEraDate},       {52, kYearAndMonth},
                 {53, kMonthAndDay},  {54, kLongEraDate},       {55, kYearAndMonth},
                 {56, kMonthAndDay},  {57, kEraDate},           {58, kLongEraDate}};

}  // namespace

std::wstring builtInFormat(int number) {
  if (number == kShortDate) return regionalFormat(text::DateForm::Short);
  if (number == kShortDateAndTime) return regionalFormat(text::DateForm::Short) + L" h:mm";
  // Asked at each call, and not kept, so the answer follows the language of the moment.
  if (text::ownLanguage().starts_with("ja"))
    for (const auto& format : kJapanese)
      if (format.number == number) return format.code;
  // Numbers 0 and 23 to 26 are absent and give an empty string. A \? is a plain question mark,
  // written so that two of them before a slash can't be read as a trigraph.
  static const std::map<int, const wchar_t*> formats = {
      {1, L"0"},
      {2, L"0.00"},
      {3, L"#,##0"},
      {4, L"#,##0.00"},
      {5, L"\"$\"#,##0_);\\(\"$\"#,##0\\)"},
      {6, L"\"$\"#,##0_);[Red]\\(\"$\"#,##0\\)"},
      {7, L"\"$\"#,##0.00_);\\(\"$\"#,##0.00\\)"},
      {8, L"\"$\"#,##0.00_);[Red]\\(\"$\"#,##0.00\\)"},
      {9, L"0%"},
      {10, L"0.00%"},
      {11, L"0.00E+00"},
      {12, L"# ?/?"},
      {13, L"# ?\?/?\?"},
      {15, L"d-mmm-yy"},
      {16, L"d-mmm"},
      {17, L"mmm-yy"},
      {18, L"h:mm AM/PM"},
      {19, L"h:mm:ss AM/PM"},
      {20, L"h:mm"},
      {21, L"h:mm:ss"},
      {27, L"yyyy\"年\"m\"月\""},
      {28, L"m\"月\"d\"日\""},
      {29, L"m\"月\"d\"日\""},
      {30, L"m-d-yy"},
      {31, L"yyyy\"年\"m\"月\"d\"日\""},
      {32, L"h\"时\"mm\"分\""},
      {33, L"h\"时\"mm\"分\"ss\"秒\""},
      {34, L"上午/下午h\"时\"mm\"分\""},
      {35, L"上午/下午h\"时\"mm\"分\"ss\"秒\""},
      {36, L"yyyy\"年\"m\"月\""},
      {37, L"#,##0_);\\(#,##0\\)"},
      {38, L"#,##0_);[Red]\\(#,##0\\)"},
      {39, L"#,##0.00_);\\(#,##0.00\\)"},
      {40, L"#,##0.00_);[Red]\\(#,##0.00\\)"},
      {41, L"_(* #,##0_);_(* \\(#,##0\\);_(* \"-\"_);_(@_)"},
      {42, L"_(\"$\"* #,##0_);_(\"$\"* \\(#,##0\\);_(\"$\"* \"-\"_);_(@_)"},
      {43, L"_(* #,##0.00_);_(* \\(#,##0.00\\);_(* \"-\"?\?_);_(@_)"},
      {44, L"_(\"$\"* #,##0.00_);_(\"$\"* \\(#,##0.00\\);_(\"$\"* \"-\"?\?_);_(@_)"},
      {45, L"mm:ss"},
      {46, L"[h]:mm:ss"},
      {47, L"mm:ss.0"},
      {48, L"##0.0E+0"},
      {49, L"@"},
      {50, L"yyyy\"年\"m\"月\""},
      {51, L"m\"月\"d\"日\""},
      {52, L"yyyy\"年\"m\"月\""},
      {53, L"m\"月\"d\"日\""},
      {54, L"m\"月\"d\"日\""},
      {55, L"上午/下午h\"时\"mm\"分\""},
      {56, L"上午/下午h\"时\"mm\"分\"ss\"秒\""},
      {57, L"yyyy\"年\"m\"月\""},
      {58, L"m\"月\"d\"日\""}};
  const auto found = formats.find(number);
  return found == formats.end() ? L"" : found->second;
}

std::wstring builtInFormat(int number, const std::map<int, std::wstring>& own) {
  // An own format for 14 or 22 is passed over. For another number it wins even when it is empty,
  // as only a missing entry leads to the built-in one.
  const bool isRegional = number == kShortDate || number == kShortDateAndTime;
  const auto found = own.find(number);
  return found == own.end() || isRegional ? builtInFormat(number) : found->second;
}
