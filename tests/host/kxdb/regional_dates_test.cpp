/*
 * Checks that one moment, given both as a count of days and as a KxDbImpDate, is written as the
 * language in the user's settings asks, with the language set anew before each round of
 * formatting.
 */
#include "kxdb/value.h"
#include "platform/machine/machine.h"
#include "platform/machine/user_settings.h"
#include "platform/spreadsheets/built_in_formats.h"
#include "platform/spreadsheets/number_text.h"
#include "tests/support/host_test.h"

namespace {

class RegionalDates : public HostTest {};

// 3 April isn't 4 March.
TEST_F(RegionalDates, AreWrittenAsWhereTheUserLives) {
  KxDbImpDate date;
  date.setDate(2026, 4, 3);
  date.setTime(13, 5, 0);
  // Whole days plus the time as a part of a day: 13:05 is 785 of 1440 minutes.
  constexpr double kDays = 46115 + (13 * 60 + 5) / 1440.0;
  const struct {
    const char* language;
    const wchar_t *inSheets, *withSlashes, *inFields, *longInFields, *time;
  } cases[] = {
      {"en-US", L"4/3/2026 13:05", L"03/04/2026", L"4/3/2026", L"Friday, April 3, 2026", L"1:05:00 PM"},
      {"en-GB", L"03/04/2026 13:05", L"03/04/2026", L"03/04/2026", L"Friday, 3 April 2026", L"13:05:00"},
      {"de-DE", L"03.04.2026 13:05", L"03.04.2026", L"03.04.2026", L"Freitag, 3. April 2026", L"13:05:00"},
      {"nl-NL", L"03-04-2026 13:05", L"03-04-2026", L"03-04-2026", L"vrijdag 3 april 2026", L"13:05:00"},
      {"zh-CN", L"2026/4/3 13:05", L"03/04/2026", L"2026/4/3", L"2026年4月3日星期五", L"13:05:00"}};
  for (const auto& one : cases) {
    SCOPED_TRACE(one.language);
    host.machine.settings.language = one.language;
    EXPECT_EQ(numberText(kDays, builtInFormat(22)), one.inSheets);
    // Only the separator follows the language; day and month keep the order of the format, so
    // en-US gets 03/04/2026 too.
    EXPECT_EQ(numberText(kDays, L"dd/mm/yyyy"), one.withSlashes);
    EXPECT_EQ(KxValue(date).format(L"%x"), one.inFields);
    EXPECT_EQ(KxValue(date).format(L"%#x"), one.longInFields);
    EXPECT_EQ(KxValue(date).format(L"%X"), one.time);
    EXPECT_EQ(KxValue(date).format(L"%#c"), one.longInFields + std::wstring(L" ") + one.time);
    // The F800 prefix asks for the user's long date, which replaces the picture behind it.
    EXPECT_EQ(numberText(kDays, L"[$-F800]dddd, mmmm dd, yyyy"), one.longInFields);
    EXPECT_EQ(KxValue(date).format(L"d MMMM yyyy"), L"3 April 2026") << "the user's own picture";
  }
}

}  // namespace
