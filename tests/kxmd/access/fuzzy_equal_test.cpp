/*
 * Checks that a tolerance of 1e-9 is relative to the numbers, while 1e-7 is already absolute.
 */
#include "access/fuzzy_equal.h"

#include <gtest/gtest.h>

TEST(FuzzyEqual, ComparesRelativelyOnlyWithASmallTolerance) {
  EXPECT_TRUE(fuzzyEqual(1000.0, 1000.0000001, 1e-9));
  EXPECT_FALSE(fuzzyEqual(1000.0, 1000.000001, 1e-7));
  EXPECT_TRUE(fuzzyEqual(1.0, 1.5, 0.5));
  EXPECT_TRUE(fuzzyEqual(0, 0, 0));
  EXPECT_FALSE(fuzzyEqual(-1e9, 1e9, 1e-9));
}
