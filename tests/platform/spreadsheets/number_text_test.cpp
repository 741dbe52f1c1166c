/*
 * Feeds tables of numbers and spreadsheet format codes to numberText and compares the text shown.
 * The first test covers the codes themselves: rounding, sections, fractions, dates and Chinese
 * numerals. The second sets the session language for each row, because names, separators and
 * built-in formats can depend on it. Texts that are no numbers go through formattedText.
 */
#include "platform/spreadsheets/number_text.h"

#include "platform/machine/machine.h"
#include "platform/machine/user_settings.h"
#include "platform/spreadsheets/built_in_formats.h"
#include "strings/characters.h"
#include "tests/support/host_test.h"

namespace {

TEST(NumberText, ShowsWhatSpreadsheetProgramsShow) {
  // Rounding goes by the decimal digits: 1.005 gives 1.01 although the stored double lies just
  // below it, and -0.001 loses its sign once it rounds to 0.00. For 0.9996 the percent comes
  // first, 99.96, and then rounds to 100.0%.
  constexpr struct {
    // A date is a count of days with the time as fraction: 45351.75 is 18:00 on February 29, 2024,
    // and 1.5 under [h] is 36 hours. Serial 61 is March 1, 1900 and 60 the day before it, February
    // 28. A negative number has no date and is shown as a plain number.
    double number;
    // Sections are divided by semicolons, and a condition can choose among them: 50 fails [>100]
    // and takes the second. An empty format means General, whereas ";;;" has only empty sections
    // and shows nothing. Each comma at the end divides by a thousand, so two turn 1234567 into
    // 1.2.
    const wchar_t* format;
    // Three places before the point make the exponent a multiple of three: 12345 becomes 12.3E+3.
    // A fixed denominator is not reduced, so 0.75 in sixteenths stays 12/16. Under General,
    // Chinese numerals use place words, while 0.00 puts them digit by digit.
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
                {45351, L"[$-804]aaaa", L"星期四"},
                {45351, L"[$-407]d. mmmm yyyy", L"29. Februar 2024"},
                {60, L"yyyy-mm-dd", L"1900-02-28"},
                {61, L"yyyy-mm-dd", L"1900-03-01"},
                {-1, L"yyyy-mm-dd", L"-1"}};
  for (const auto& [number, format, shown] : kCases)
    EXPECT_EQ(numberText(number, format), shown) << text::toUtf8(format);
  // Text takes the fourth section, where @ stands for it; if that section is empty, nothing is
  // shown.
  EXPECT_EQ(formattedText(L"M8", L"0;-0;0;\"Bolt \"@"), L"Bolt M8");
  EXPECT_EQ(formattedText(L"M8", L";;;"), L"");
}

// Needs the host because the session language is a setting of its machine.
class NumberTexts : public HostTest {};

TEST_F(NumberTexts, SpeakTheLanguageOfTheFormatOrTheSession) {
  // The fraction falls a little short of 18:05, by less than a millisecond, so times must be
  // rounded: cutting off would show 18:04:59.
  constexpr double kPrice = 1234.6, kChristmas = 46015.75347222;  // 18:05 on December 24, 2025
  constexpr struct {
    // Decides where the format names no language. It also sets the separators of amounts: a złoty
    // or franc price in an en-US session still reads 1,234.60.
    const char* session;
    double number;
    // A language is given by tag or by hexadecimal number, so en-US and 409 mean the same, and it
    // wins over the session. With x-sysdate or x-systime the session's own pattern replaces the
    // one written. Hyphens can occur in the currency sign as well as in the tag: US-$-409 splits
    // into US-$ and 409, ¥-ja-JP into ¥ and ja-JP.
    const wchar_t* format;
    // In Japanese, e counts the years of the era, so 2025 is Reiwa 7; in Chinese it is the plain
    // year. The era changes between serials 43585, April 30, 2019, and 43586, and gannen writes
    // its first year as 元.
    const wchar_t* shown;
  } kCases[] = {{"ja-JP", kChristmas, L"[$-en-US]mmmm d, yyyy", L"December 24, 2025"},
                {"ja-JP", kChristmas, L"[$-de-DE]d. mmmm yyyy", L"24. Dezember 2025"},
                {"ja-JP", kChristmas, L"[$-409]d-mmm-yy;@", L"24-Dec-25"},
                {"en-US", kChristmas, L"[$-409]mmmmm", L"D"},
                {"de-DE", kChristmas, L"[$-409]h:mm AM/PM;@", L"6:05 PM"},
                {"de-DE", kChristmas, L"[$-fr-FR]dddd d mmmm yyyy", L"mercredi 24 décembre 2025"},
                {"de-DE", kChristmas, L"[$-ko-KR]yyyy\"년\" m\"월\" d\"일\" (aaa)", L"2025년 12월 24일 (수)"},
                {"de-DE", kChristmas, L"[$-zh-CN]aaaa", L"星期三"},
                {"de-DE", kChristmas, L"[$-zh-Hans-CN]yyyy\"年\"m\"月\"", L"2025年12月"},
                {"en-US", kChristmas, L"[$-x-sysdate]dddd, mmmm dd, yyyy", L"Wednesday, December 24, 2025"},
                {"de-DE", kChristmas, L"[$-x-sysdate]dddd, mmmm dd, yyyy", L"Mittwoch, 24. Dezember 2025"},
                {"de-DE", kChristmas, L"[$-x-systime]h:mm:ss AM/PM", L"18:05:00"},
                {"de-DE", kChristmas, L"ddd, d. mmm", L"Mi, 24. Dez"},
                {"ja-JP", kChristmas, L"m\"月\"d\"日\"(aaa)", L"12月24日(水)"},
                {"zh-CN", kChristmas, L"m\"月\"d\"日\"(周aaa)", L"12月24日(周三)"},
                {"ja-JP", kChristmas, L"ggge\"年\"m\"月\"d\"日\"", L"令和7年12月24日"},
                {"de-DE", kChristmas, L"[$-411]ggge\"年\"m\"月\"d\"日\";@", L"令和7年12月24日"},
                {"zh-CN", kChristmas, L"[$-ja-JP]ge.m.d", L"R7.12.24"},
                {"zh-CN", kChristmas, L"[$-411]gge.mm.dd", L"令7.12.24"},
                {"zh-CN", kChristmas, L"[$-411]gee.m", L"R07.12"},
                {"ja-JP", 43586, L"[$-ja-JP-x-gannen]ggge\"年\"m\"月\"d\"日\"", L"令和元年5月1日"},
                {"ja-JP", 43585, L"ge.m.d", L"H31.4.30"},
                {"zh-CN", kChristmas, L"e\"年\"m\"月\"", L"2025年12月"},
                {"de-DE", kChristmas, L"[$-411]ggge\"年度\"", L"令和7年度"},
                {"zh-CN", kChristmas, L"e\"年\"", L"2025年"},
                {"de-DE", kChristmas, L"[$-es-ES_tradnl]dddd", L"miércoles"},
                {"de-DE", kChristmas, L"[$-,107]dddd", L"Mittwoch"},
                {"de-DE", kPrice, L"[$-]0", L"1235"},
                {"de-DE", kPrice, L"#,##0.00 [$€-de-DE]", L"1.234,60 €"},
                {"en-US", kPrice, L"[$¥-ja-JP]#,##0", L"¥1,235"},
                {"en-US", kPrice, L"[$€-2] #,##0.00", L"€ 1,234.60"},
                {"en-US", kPrice, L"[$CHF-de-CH] #,##0.00", L"CHF 1,234.60"},
                {"en-US", kPrice, L"#,##0.00\\ [$zł-415]", L"1,234.60 zł"},
                {"en-US", kPrice, L"[$US-$-409]#,##0;-[$US-$-409]#,##0", L"US-$1,235"},
                {"en-US", kPrice, L"[$Fr.]0", L"Fr.1235"},
                {"en-US", 5, L"0 kg", L"5 kg"}};
  for (const auto& [session, number, format, shown] : kCases) {
    host.machine.settings.language = session;
    EXPECT_EQ(numberText(number, format), shown) << text::toUtf8(format) << " in " << session;
  }
  // The same built-in number can mean different things by session: 55 is a year and month in
  // Japanese but a time of day in Chinese.
  constexpr struct {
    int number;
    const wchar_t *japanese, *chinese;
  } kBuiltIn[] = {{27, L"R7.12.24", L"2025年12月"},           {28, L"令和7年12月24日", L"12月24日"},
                  {31, L"2025年12月24日", L"2025年12月24日"}, {32, L"18時05分", L"18时05分"},
                  {55, L"2025年12月", L"下午6时05分"},        {56, L"12月24日", L"下午6时05分00秒"}};
  for (const auto& [number, japanese, chinese] : kBuiltIn)
    for (const char* session : {"ja-JP", "zh-CN"}) {
      // Has to be set before both calls below, the one that looks up the format and the one that
      // applies it.
      host.machine.settings.language = session;
      EXPECT_EQ(numberText(kChristmas, builtInFormat(number)), session[0] == 'j' ? japanese : chinese)
          << number;
    }
}

}  // namespace
