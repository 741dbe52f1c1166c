/*
 * Pins down how a KxValue becomes text under a format string and how text becomes a value again.
 * Two of the tests are tables in which a row holds a value, what is asked of it and the expected
 * result, run by one loop. Others go both ways, so that formatting and reading have to agree with
 * one another. The last one sets the clock of the test machine, and has to do so before it makes
 * the dates that ask for the current time.
 */
#include <cmath>

#include "host/kxdb/value_format.h"
#include "kxdb/value.h"
#include "kxdb/xrecord.h"
#include "platform/machine/clock.h"
#include "platform/machine/machine.h"
#include "platform/machine/user_settings.h"
#include "tests/support/host_test.h"

namespace {

class Values : public HostTest {
 protected:
  // The leap day makes the calendar matter, and 21 hours show whether a picture uses the 12 or the
  // 24 hour clock: 9:05:09 PM or 21:05.
  static KxDbImpDate evening() {
    KxDbImpDate date;
    date.setDate(2024, 2, 29);
    date.setTime(21, 5, 9);
    return date;
  }

  // Without a time.
  static KxDbImpDate day() {
    KxDbImpDate date;
    date.setDate(2024, 2, 29);
    // -1 in all three parts stands for no time. The empty format then shows the date alone, while
    // a picture that asks for HH:mm gets 00:00.
    date.setTime(-1, -1, -1);
    return date;
  }

  // Takes the value by copy and hands it back, so that a table row can give a unit within one
  // expression.
  static KxValue withUnit(KxValue value, int unitType) {
    value.setUnitType(unitType);
    return value;
  }
};

// Some rows are sums. 18.5 inches are 1 foot, 6 inches and a half. 288 square inches divided by
// 144 are 2.0 square feet, and with the factor 3 they are 6.0. A scale of 0.02 is shown as 1:50
// because 1 / 0.02 is 50, and 1/48 times 12 gives the 1/4" that stands for a foot.
TEST_F(Values, AreShownAsTheirFormatSays) {
  const struct {
    KxValue value;
    const wchar_t *format, *text;
  } cases[] = {
      {1234.5, L"", L"1234.5000"},
      {1234.5, L"%lu6", L"1234.5000"},
      {7, L"", L"7"},
      {L"some Text", L"", L"some Text"},
      {L"some Text", L"%tc1", L"SOME TEXT"},
      {L"some Text", L"%tc3", L"Some text"},
      {L"some tExt", L"%tc4", L"Some Text"},
      {1234.5, L"%lu2%pr2", L"1234.50"},
      {0.5, L"%lu2%pr3%zs12", L".5"},
      {1500.0, L"%lu2%pr2%zs8", L"1500"},
      {-1234567.891, L"%lu2%pr2%ds44%th46", L"-1.234.567,89"},
      {0.1234, L"%lu2%pr4%zs4%th44", L".1234"},
      {1234567, L"%th44", L"1,234,567"},
      {18.5, L"%lu4%pr1", L"1'-6 1/2\""},
      {6.0, L"%lu4%pr1", L"0'-6\""},
      {6.0, L"%lu4%pr1%zs1", L"6\""},
      {12.0, L"%lu4%pr1%zs2", L"1'"},
      {0.0, L"%lu4%pr1%zs2", L"0'"},
      {12.5, L"%lu3%pr1%zs4", L"1'-.5\""},
      {288.0, L"%lu2%pr2%ct4%qf1 SQ. FT.", L"2.00 SQ. FT."},
      {288.0, L"%lu4%pr1%qf1", L"2.0 SQ. FT."},
      {288.0, L"%lu6%pr1%qf1", L"288.0"},
      {288.0, L"%lu4%pr1%qf1%ps[A=,]", L"A=2.0 SQ. FT."},
      {288.0, L"%lu3%pr1%qf1%ct8[3]%ps[, sf]", L"6.0 sf"},
      {288.0, L"%lu4%pr1%ct4%qf1 SQ. FT.", L"2.0 SQ. FT."},
      {3.0, L"%lu2%pr0%ps[about \\[\\,,%\\]]%ct8[0.5]", L"about [,2%]"},
      {0.02, L"1:%lu2%ct1%qf2816", L"1:50"},
      {0.02, L"%lu2%qf2816:1", L"0.02:1"},
      {1 / 48.0, L"%lu4%pr8%ct2%qf2816 = 1'-0\\\"", L"1/4\" = 1'-0\""},
      {1 / 48.0, L"1\\\" = %lu2%zs12%ct9[0.0833333333333333]'", L"1\" = 4'"},
      {0.02, L"%sn", L"1:50"},
      {25, L"%.2f mm%lw1", L"0.25 mm"},
      {254, L"%.3f\\\"%lw2", L"0.100\""},
      {3 * 1024 * 1024, L"%.2f%by3", L"3.00MB"},
      {2048, L"%ld%by1", L"2048"},
      {1, L"%bl3", L"On"},
      {0, L"%tc1%bl2", L"NO"},
      {M_PI / 4, L"%au0%pr2", L"45.00"},
      {M_PI / 4, L"%au1%pr3", L"45d00'00\""},
      {M_PI / 4, L"%au4%pr1", L"N 45d00' E"},
      {KxGePoint3d{1, 2.5, 3}, L"%lu2%pr1", L"1.0,2.5,3.0"},
      {KxGePoint3d{1, 2.5, 3}, L"%lu2%pt3%ls59%pr1", L"1.0;2.5"},
      {L"C:\\Plans\\house.dwg", L"%fn6", L"house.dwg"},
      {L"C:\\Plans\\house.dwg", L"%tc1%fn2", L"HOUSE"},
      {L"C:\\Plans\\house.dwg", L"%fn1", L"C:\\Plans\\"},
      {evening(), L"d-MMM-yy", L"29-Feb-24"},
      {evening(), L"dddd, MMMM dd, yyyy", L"Thursday, February 29, 2024"},
      {evening(), L"M/d/yyyy h:mm:ss tt", L"2/29/2024 9:05:09 PM"},
      {evening(), L"HH:mm \\\"yy\\\"", L"21:05 \"24\""},
      {evening(), L"%#x", L"Thursday, February 29, 2024"},
      {evening(), L"MMM 'yy", L"Feb '24"},
      {withUnit(0.125, KxValue::kPercentage), L"%lu2%pr1", L"12.5%"},
      {withUnit(1234.5, KxValue::kCurrency), L"", L"$1234.50"},
      {withUnit(-5, KxValue::kCurrency), L"", L"-$5.00"},
      {day(), L"", L"2/29/2024"},
      {day(), L"M/d/yyyy HH:mm", L"2/29/2024 00:00"},
      {withUnit(M_PI, KxValue::kAngle), L"", L"180"},
      {withUnit(6.28, KxValue::kAngle), L"", L"359.8175"},
      {withUnit(6.2831853, KxValue::kAngle), L"", L"0"},
      {withUnit(6.2831853, kTurnUnit), L"", L"360"},
      {withUnit(6.283185, kTurnUnit), L"%au3%pr4", L"6.2832r"},
      {withUnit(6.283185, kTurnUnit), L"%au1%pr1", L"360d00'"},
      {withUnit(0.0, kTurnUnit), L"%au0%pr1", L"0.0"},
      {KxValue(), L"%lu2", L""},
  };
  // The pointer difference is the index of the row, which is what tells the rows apart when one
  // fails.
  for (const auto& one : cases)
    EXPECT_EQ(one.value.format(one.format), one.text) << text::toUtf8(one.format) << &one - cases;
}

// Enlarging a format must have the same effect as enlarging the number: 40 in the enlarged format
// reads like 40 * 6.25 = 250 in the plain one. This has to hold too where the format already has a
// factor, turns the number over or has text that merely looks like a factor.
TEST_F(Values, ShowTheSameEnlargedAsWhatIsLarger) {
  constexpr double kTimes = 6.25;
  for (const wchar_t* format :
       {L"", L"%lu2%pr2", L"%lu2%pr4%ct8[0.0001]%ps[about ,ha]", L"%lu4%pr1%ct4%qf1 SQ. FT.", L"%lu4%pr1%qf1",
        L"%lu2%ct1%qf2816", L"1\\\" = %lu2%zs12%ct9[0.0833333333333333]'",
        L"%ps[\\%ct8\\[2\\],]%lu2%ct3%pr3"}) {
    const KxString larger = enlarged(format, kTimes);
    EXPECT_EQ(KxValue(40.0).format(larger), KxValue(40.0 * kTimes).format(format)) << text::toUtf8(format);
    // Enlarging by 1 / 6.25 = 0.16 takes the first factor back, so 40 reads as it did at the
    // start.
    EXPECT_EQ(KxValue(40.0).format(enlarged(larger.view(), 1 / kTimes)), KxValue(40.0).format(format))
        << text::toUtf8(larger.view());
  }
  // Here the text itself is compared: once the factors cancel out, no factor of 1 may stay behind
  // in the format.
  EXPECT_EQ(enlarged(enlarged(L"%lu2", kTimes), 1 / kTimes), L"%lu2");
}

// What shows 0 counts as 0, however it was rounded.
TEST_F(Values, AnAngleJustBelowZeroIsNoFullCircle) {
  // The numbers lie on both sides of 0 and just up to the full circle. Without the rounding,
  // -1e-15 would wrap round to almost 360 degrees.
  for (const double angle : {-1e-15, 0.0, 1e-15, 2 * M_PI - 1e-15, 2 * M_PI})
    EXPECT_NEAR(*shownNumber(withUnit(angle, KxValue::kAngle)), 0, 1e-9) << angle;
}

// convertTo() answers whether nothing was lost, and the value may change even when the answer is
// false: 12.6 becomes 13. What can't be converted stays as it was, such as 1e12, which is too
// large for a 32-bit integer, or the 29th day of a month 13.
TEST_F(Values, ConvertAndTellWhatIsLost) {
  const struct {
    KxValue value;
    int type, unit;
    bool isExact;
    KxValue result;
  } cases[] = {
      {L" 12 ", KxValue::kInteger, 0, true, 12},
      {12.6, KxValue::kInteger, 0, false, 13},
      {1e12, KxValue::kInteger, 0, false, 1e12},
      {7, KxValue::kReal, 0, true, 7.0},
      {L"12.5%", KxValue::kReal, KxValue::kPercentage, true, 0.125},
      {L"$3", KxValue::kReal, KxValue::kCurrency, true, 3.0},
      {L"-$3", KxValue::kReal, KxValue::kCurrency, true, -3.0},
      {L"2/29/2024", KxValue::kDate, 0, true, day()},
      {L"abc", KxValue::kReal, 0, false, L"abc"},
      {L"1,2", KxValue::kPoint, 0, true, KxGePoint3d{1, 2, 0}},
      {L"1,2,3,4", KxValue::kPoint, 0, false, L"1,2,3,4"},
      {L"2024-02-29 21:05:09", KxValue::kDate, 0, true, evening()},
      {L"2/29/2024 21:05:09", KxValue::kDate, 0, true, evening()},
      {L"13/29/2024", KxValue::kDate, 0, false, L"13/29/2024"},
      {L"2023-02-29", KxValue::kDate, 0, false, L"2023-02-29"},
      {2.5, KxValue::kText, 0, true, L"2.5000"},
      {2.5, KxValue::kGeneral, 0, true, 2.5},
  };
  for (const auto& one : cases) {
    // The conversion works in place, so it gets a copy of the constant row.
    KxValue value = one.value;
    EXPECT_EQ(value.convertTo(one.type, one.unit), one.isExact) << &one - cases;
    // Compares the data alone, so the expected 0.125 needs no percentage unit of its own.
    EXPECT_EQ(value.data(), one.result.data()) << &one - cases;
  }
}

TEST_F(Values, ReadDatesAsTheyShowThem) {
  for (int hour = 0; hour < 24; ++hour)
    for (const wchar_t* picture : {L"", L"M/d/yyyy h:mm tt", L"M.d.yyyy HH:mm", L"yyyy-MM-dd HH:mm:ss"}) {
      KxDbImpDate date = evening();
      // Two of the pictures show no seconds, so these have to be 0 for the date to come back
      // equal. The loop over the hours includes 0 and 12, the ones that a 12 hour clock both
      // writes as 12.
      date.setTime(hour, 5, 0);
      KxValue read = KxValue(date).format(picture);
      EXPECT_TRUE(read.convertTo(KxValue::kDate, KxValue::kNoUnit)) << hour << picture;
      EXPECT_EQ(*read.get<KxDbImpDate>(), date) << hour << picture;
    }
  for (const auto& [language, shortYear] :
       {std::pair("en-US", L"6/5/24"), {"en-GB", L"05/06/24"}, {"de-DE", L"5.6.24"}, {"zh-CN", L"24/6/5"}}) {
    host.machine.settings.language = language;
    KxDbImpDate date = day();
    // June 5 reads as a valid date in either order, so a language that mixed up day and month
    // would give May 6 instead of an error.
    date.setDate(2024, 6, 5);
    // Reads back both what the program shows in this language and a short form with a year of two
    // digits.
    for (KxValue read : {KxValue(KxValue(date).format()), KxValue(KxString(shortYear))}) {
      read.convertTo(KxValue::kDate, KxValue::kNoUnit);
      EXPECT_EQ(read, KxValue(date)) << language;
    }
  }
}

TEST_F(Values, KnowTheTimeHereAndElsewhere) {
  // The start is given in local time. With a zone two hours east, universal time is 20:13:20,
  // hence the hour 20 below.
  host.machine.clock.startDate = 1'700'000'000;  // November 14, 2023, 22:13:20
  host.machine.clock.secondsEast = 2 * 60 * 60;
  KxDbImpDate date(KxDbImpDate::kUniversalTime);
  EXPECT_EQ(date.hour(), 20);
  date.universalToLocal();
  EXPECT_EQ(date, KxDbImpDate(KxDbImpDate::kLocalTime));
  EXPECT_EQ(KxValue(date).format(L"yyyy-MM-dd HH:mm:ss"), L"2023-11-14 22:13:20");
  EXPECT_EQ(KxDbImpDate::ofPackedValue(date.packedValue()), date);
  // The later date, from February 2024, has to be less than 2^40 packed units ahead of this one
  // from November 2023.
  EXPECT_GT(date.packedValue(), evening().packedValue() - (1LL << 40));

  // An hour more in summer, whenever somebody looks.
  host.machine.clock.zoneAt = [](std::int64_t universal) { return universal % 2 ? 3600 : 7200; };
  // The number is odd, so the zone is one hour: 22:13:21 universal time becomes 23:13:21. The even
  // second before it would get two hours and land on the next day.
  date.setTime(1'700'000'001);
  date.universalToLocal();
  EXPECT_EQ(date.hour(), 23);

  // And when it begins while he works, only the time here jumps.
  constexpr std::int64_t kSummer = 1'774'746'000;  // March 29, 2026, 1:00:00 universal time
  host.machine.clock.zoneAt = [](std::int64_t universal) { return universal < kSummer ? 3600 : 7200; };
  host.machine.clock.secondsEast = 3600;
  // One second before the change. The start is local time, hence the 3600: 1:59:59 here is 0:59:59
  // universal time.
  host.machine.clock.startDate = kSummer + 3600 - 1;
  // Makes a new date at each call, so it follows the clock when that is advanced.
  const auto now = [](KxDbImpDate::InitialValue where) {
    return std::wstring(KxValue(KxDbImpDate(where)).format(L"H:mm:ss").view());
  };
  EXPECT_EQ(now(KxDbImpDate::kLocalTime) + L" " + now(KxDbImpDate::kUniversalTime), L"1:59:59 0:59:59");
  // 1000 is one second for this clock. Universal time goes on to 1:00:00 while the time here skips
  // the hour from 2 to 3.
  host.machine.clock.advance(1000);
  EXPECT_EQ(now(KxDbImpDate::kLocalTime) + L" " + now(KxDbImpDate::kUniversalTime), L"3:00:00 1:00:00");
}

}  // namespace
