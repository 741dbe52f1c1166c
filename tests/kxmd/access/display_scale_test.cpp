/*
 * Checks that lengths grow with the display's scale factor, but neither shrink nor change while
 * image scaling is off.
 */
#include "access/display_scale.h"
#include "afx/display.h"
#include "platform/machine/machine.h"
#include "tests/support/host_test.h"

namespace {

class DisplayScale : public HostTest {};

TEST_F(DisplayScale, ScalesLengthsOfALargerDisplayOnly) {
  host.machine.display = {.imageScaling = true, .scaleFactor = 1.5};
  // 11 * 1.5 = 16.5 becomes 17 and -1.5 becomes -1, so halves go up.
  EXPECT_EQ(scaleForDpi(11), 17);
  EXPECT_EQ(scaleForDpi(-1), -1);
  host.machine.display.scaleFactor = 1.25;
  EXPECT_EQ(scaleForDpi(16), 20);
  EXPECT_EQ(scaleForDpi(1), 1);
  host.machine.display.scaleFactor = 0.5;
  EXPECT_EQ(scaleForDpi(10), 10);
  host.machine.display = {.imageScaling = false, .scaleFactor = 2};
  EXPECT_EQ(scaleForDpi(10), 10);
}

}  // namespace
