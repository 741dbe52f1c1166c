#include "platform/spreadsheets/number_text.h"

#include <gtest/gtest.h>

#include "strings/characters.h"

namespace {

TEST(NumberText, ShowsWhatSpreadsheetProgramsShow) {
  constexpr struct {
    double number;
    const wchar_t* format;
    const wchar_t* shown;
  } kCases[] = {{8.1, L"", L"8.1"},
                {1 / 3.0, L"General", L"0.333333333"},
                {0.00012, L"", L"0.00012"},
                {123456789012, L"", L"1.23457E+11"},
                {1.005, L"0.00", L"1.01"},
                {-0.001, L"0.00", L"0.00"},
                {-1234.5, L"#,##0.00 [$€-407]", L"-1,234.50 €"},
                {-3.5, L"[$$-409]#,##0.00;[Red]\\-[$$-409]#,##0.00", L"-$3.50"},
                {0, L"0.00;-0.00;\"none\"", L"none"},
                {5, L";;;", L""},
                {5551234567, L"(000) 000-0000", L"(555) 123-4567"},
                {12345, L"##0.0E+0", L"12.3E+3"},
                {1234567, L"#,##0.0,,", L"1.2"},
                {0.9996, L"0.0%", L"100.0%"},
                {1e-310, L"0.0E+0", L"1E-310"},
                {1e307, L"0%", L"1E+307"},
                {2.75, L"# ?/?", L"2 3/4"},
                {1e10, L"#/8", L"80000000000/8"},
                {0.75, L"#/16\"in\"", L"12/16in"},
                {50, L"[>100]\"big\";0", L"50"},
                {12.5, L"G/通用格式\"mm\"", L"12.5mm"},
                {309.5 / 86400, L"mm:ss.0", L"05:09.5"},
                {1.5, L"[h]:mm:ss", L"36:00:00"},
                {45351.75, L"上午/下午h\"时\"mm\"分\"", L"下午6时00分"},
                {45351, L"yyyy!年m!月", L"2024年2月"},
                {45651, L"[DBNum1][$-804]yyyy\"年\"m\"月\"d\"日\"", L"二〇二四年十二月二十五日"},
                {1012.5, L"[DBNum1][$-804]General", L"一千〇一十二.五"},
                {-12, L"[DBNum1]", L"-一十二"},
                {12, L"[DBNum2][$-804]G/通用格式\"元\"", L"壹拾贰元"},
                {120.5, L"[DBNum2]0.00", L"壹贰零.伍零"},
                {12, L"[DBNum3]0", L"１２"},
                {45351, L"aaaa", L"星期四"},
                {45351, L"[$-407]d. mmmm yyyy", L"29. Februar 2024"},
                {60, L"yyyy-mm-dd", L"1900-02-28"},
                {61, L"yyyy-mm-dd", L"1900-03-01"},
                {-1, L"yyyy-mm-dd", L"-1"}};
  for (const auto& [number, format, shown] : kCases)
    EXPECT_EQ(numberText(number, format), shown) << text::toUtf8(format);
  EXPECT_EQ(formattedText(L"M8", L"0;-0;0;\"Bolt \"@"), L"Bolt M8");
  EXPECT_EQ(formattedText(L"M8", L";;;"), L"");
}

}  // namespace
