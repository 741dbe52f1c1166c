/*
 * Checks two helpers for numbers: scaleForDpi, which enlarges lengths by the display's scale
 * factor, and fuzzyEqual, which compares with a tolerance. The expected lengths rest on the
 * display settings made just before them.
 */
#include "access/numeric.h"
#include "afx/display.h"
#include "platform/machine/machine.h"
#include "tests/support/host_test.h"

namespace {

class Numeric : public HostTest {};

TEST_F(Numeric, ScalesLengthsOfALargerDisplayOnly) {
  host.machine.display = {.imageScaling = true, .scaleFactor = 1.5};
  EXPECT_EQ(scaleForDpi(11), 17);
  EXPECT_EQ(scaleForDpi(-1), -1);
  host.machine.display.scaleFactor = 1.25;
  EXPECT_EQ(scaleForDpi(16), 20);
  EXPECT_EQ(scaleForDpi(1), 1);
  // A factor below 1 leaves 10 as it is instead of making it 5.
  host.machine.display.scaleFactor = 0.5;
  EXPECT_EQ(scaleForDpi(10), 10);
  host.machine.display = {.imageScaling = false, .scaleFactor = 2};
  EXPECT_EQ(scaleForDpi(10), 10);
}

TEST_F(Numeric, ComparesRelativelyOnlyWithASmallTolerance) {
  EXPECT_TRUE(fuzzyEqual(1000.0, 1000.0000001, 1e-9));
  // The difference of 1e-6 exceeds the tolerance, although it is just 1e-9 of the numbers
  // themselves.
  EXPECT_FALSE(fuzzyEqual(1000.0, 1000.000001, 1e-7));
  EXPECT_TRUE(fuzzyEqual(1.0, 1.5, 0.5));
  EXPECT_TRUE(fuzzyEqual(0, 0, 0));
  EXPECT_FALSE(fuzzyEqual(-1e9, 1e9, 1e-9));
}

}  // namespace
