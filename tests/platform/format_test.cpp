/*
 * Checks which printf forms text::format takes, and that a wrong or missing argument prints
 * nothing.
 */
#include "strings/format.h"

#include <gtest/gtest.h>

#include "tests/support/print.h"

namespace {

TEST(Format, PrintsWhatTheTextsRelyOn) {
  EXPECT_EQ(text::format(L"%s: %d of %5.2f%%", L"图层", -3, 2.5), L"图层: -3 of  2.50%");
  EXPECT_EQ(text::format(L"%.*g|%-6s|%06d|%x", 15, 1.0 / 3, L"ab", 42, -1),
            L"0.333333333333333|ab    |000042|ffffffff");
  EXPECT_EQ(text::format(L"%.2s%c%S", L"abc", L'é', "utf-8"), L"abéutf-8");
}

TEST(Format, PrintsNothingForAWrongOrMissingArgument) {
  EXPECT_EQ(text::format(L"[%s][%d][%f]", 7, L"text"), L"[][][]");
  // "% [" starts no conversion and stays as it is, and the inserted "%s" isn't formatted again.
  EXPECT_EQ(text::format(L"100% [%s] %", L"%s"), L"100% [%s] %");
  // The wrong width is dropped but still used up, so %d gets the 1.
  EXPECT_EQ(text::format(L"%*d|", L"wide", 1), L"1|");
}

}  // namespace
