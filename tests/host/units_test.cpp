/*
 * Turns lengths and angles into text in several units and turns text back into numbers. The tables
 * pair a value, its units and its precision with the exact text expected. Where the text is read
 * back, the result only has to be as near as the shown digits allow, while refused input must come
 * back as an error.
 */
#include "kxcore/units.h"

#include "kxbase/status.h"
#include "tests/support/host_test.h"

namespace {

class Units : public HostTest {};

TEST_F(Units, AreShownAndReadBack) {
  // Rounding can carry: 11.999 becomes 12 inches, which must be shown as 1'-0" and not as 12
  // inches. A negative value that rounds to zero loses its sign.
  const struct {
    double value;
    int units, precision;
    const wchar_t* text;
  } cases[] = {{1234.5, 1, 2, L"1.23E+03"},
               {-0.126, 2, 2, L"-0.13"},
               {30.5, 3, 1, L"2'-6.5\""},
               {11.999, 4, 2, L"1'-0\""},
               {-14.25, 4, 3, L"-1'-2 1/4\""},
               {2.5, 5, 4, L"2 1/2"},
               {0.0625, 5, 4, L"1/16"},
               {0.5, 4, 4, L"1/2\""},
               {-0.001, 2, 2, L"0.00"},
               {-0.001, 4, 2, L"0\""},
               {-0.001, 5, 2, L"0"}};
  for (const auto& c : cases) {
    KxString shown;
    kxdbRToS3(c.value, c.units, c.precision, shown);
    EXPECT_STREQ(shown, c.text);
    double read = 0;
    EXPECT_EQ(kxdbDisToF(shown, c.units, &read), RTNORM) << c.text;
    // Allows for the digits lost in the text: 1234.5 is shown as 1.23E+03 and read as 1230, which
    // is 4.5 off where about 12.35 is allowed.
    EXPECT_NEAR(read, c.value, std::abs(c.value) / 100 + 0.005) << c.text;
  }
}

// The last digits of a length come from working it out.
TEST_F(Units, RoundWhatPeopleReadAsAHalfAwayFromZero) {
  // A value just under a half counts as the half: 2.4999995 is 0.0000005 short and gives 3, but
  // 2.499998 is 0.000002 short and gives 2. With eight decimals, the noise of a product such as
  // 25000000.35 * 3 must not show.
  const struct {
    double value;
    int units, precision;
    const wchar_t* text;
  } cases[] = {{12.25, 2, 1, L"12.3"},
               {-2.675, 2, 2, L"-2.68"},
               {2.4999999999999996, 2, 0, L"3"},
               {2.4999999999999996, 3, 0, L"3\""},
               {2.4999999999999996, 4, 0, L"3\""},
               {2.4999999999999996, 5, 0, L"3"},
               {1.25, 1, 1, L"1.3E+00"},
               {9.95, 1, 1, L"1.0E+01"},
               {9.251 - 8.666, 2, 2, L"0.59"},
               {8.666 - 9.251, 2, 2, L"-0.59"},
               {2.4999995, 2, 0, L"3"},
               {2.499998, 2, 0, L"2"},
               {12345678.12345678, 2, 8, L"12345678.12345678"},
               {123456789.1, 2, 8, L"123456789.10000000"},
               {25000000.35 * 3, 2, 8, L"75000001.05000000"},
               {1e15, 2, 8, L"1000000000000000.00000000"}};
  for (const auto& c : cases) {
    KxString shown;
    kxdbRToS3(c.value, c.units, c.precision, shown);
    EXPECT_STREQ(shown, c.text);
  }
}

TEST_F(Units, ShowTheLargestNumbers) {
  for (const int units : {1, 2, 3, 4, 5}) {
    KxString shown;
    kxdbRToS3(-1.7e308, units, 4, shown);
    double read = 0;
    EXPECT_EQ(kxdbDisToF(shown, units, &read), RTNORM) << text::toUtf8(shown.view());
    EXPECT_DOUBLE_EQ(read, -1.7e308) << units;
  }
}

TEST_F(Units, RefuseWhatIsNoLength) {
  // Starts at 7 to show that a refused text leaves the caller's number as it was.
  double value = 7;
  for (const wchar_t* text : {L"", L"-", L"1.2.3", L"abc", L"1 2", L"1/0", L"1e999", L"0x10", L"nan", L"3'"})
    EXPECT_EQ(kxdbDisToF(text, 2, &value), RTERROR) << text;
  EXPECT_EQ(value, 7);
}

TEST_F(Units, WritesAndReadsAngles) {
  // Angles are brought into one turn, also after rounding: -90 gives 270, and 359.99 without
  // decimals gives 0, not 360. Bearings count from north or south, so 15.25 is 90 - 15.25 = 74.75
  // degrees, or N 74d45' E.
  const struct {
    double degrees;
    int units, precision;
    const wchar_t* text;
  } cases[] = {{45.5, 0, 1, L"45.5"},
               {-90, 0, 0, L"270"},
               {359.99, 0, 0, L"0"},
               {45.5, 1, 4, L"45d30'00\""},
               {45, 2, 0, L"50g"},
               {180, 3, 2, L"3.14r"},
               {59.99999, 1, 5, L"60d00'00.0\""},
               {15.25, 4, 1, L"N 74d45' E"},
               {12.25, 0, 1, L"12.3"},
               {0.125, 0, 2, L"0.13"},
               {200, 4, 0, L"S 70d W"},
               {270, 4, 0, L"S"}};
  for (const auto& one : cases) {
    KxString text;
    kxdbAngToS(one.degrees * M_PI / 180, one.units, one.precision, text);
    EXPECT_EQ(text, one.text);
    double read = 0;
    EXPECT_EQ(kxdbAngToF(text, one.units, &read), RTNORM) << text;
    // The cosine of the difference is 1 for whole turns too, so 270 read for -90 passes. The
    // tolerance allows about 0.8 degrees.
    EXPECT_NEAR(std::cos(read - one.degrees * M_PI / 180), 1, 1e-4) << text;
  }
  double angle = 0;
  // The marks in the text outweigh the units asked for: these are units 0, yet 100g is read as a
  // quarter turn.
  EXPECT_EQ(kxdbAngToF(L"45d30'0\"", 0, &angle), RTNORM);
  EXPECT_NEAR(angle, 45.5 * M_PI / 180, 1e-12);
  EXPECT_EQ(kxdbAngToF(L"100g", 0, &angle), RTNORM);
  EXPECT_NEAR(angle, M_PI / 2, 1e-12);
  EXPECT_NE(kxdbAngToF(L"45d30x", 0, &angle), RTNORM);
}

}  // namespace
