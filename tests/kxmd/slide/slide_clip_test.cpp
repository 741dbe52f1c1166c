/*
 * Checks the two steps that bring drawn lines and areas into a slide's bounds. The first cuts a
 * single segment to a rectangle, in place, and tells whether it was changed or lost; the second
 * moves whole records from window pixels to the slide's own, turns y over, cuts them and drops
 * those outside.
 */
#include "slide/slide_clip.h"

#include <gtest/gtest.h>

#include "tests/kxmd/slide/slide_streams.h"

namespace {

using enum SlideKind;

TEST(SlideClip, KeepsThePartOfALineThatCanBeSeen) {
  // The fourth line rises 9 for every 11 across, so at x = 0 it has reached -40000 + 40909 = 909.
  // The ends of the fifth lie 4294967294 apart, which 32 bits can't hold as a signed number. The
  // sixth passes the corner: at x = 0 it is already at 1005.
  const struct {
    POINT from, to;
    ClipResult result;
    POINT seenFrom, seenTo;
  } lines[] = {
      {{0, 0}, {1600, 1000}, kUnchanged, {0, 0}, {1600, 1000}},
      {{-10, 500}, {1700, 500}, kClipped, {0, 500}, {1600, 500}},
      {{800, 2000}, {800, 20}, kClipped, {800, 1000}, {800, 20}},
      {{-50000, -40000}, {60000, 50000}, kClipped, {0, 909}, {112, 1000}},
      {{-2147483647, -2147483647}, {2147483647, 2147483647}, kClipped, {0, 0}, {1000, 1000}},
      {{-10, 995}, {20, 1025}, kNothingVisible, {}, {}},
      {{-5, 3}, {-1, 900}, kNothingVisible, {}, {}},
  };
  for (const auto& line : lines) {
    SCOPED_TRACE(testing::Message() << line.from.x << ',' << line.from.y);
    POINT from = line.from, to = line.to;
    ASSERT_EQ(clipSegmentToRect({0, 0, 1600, 1000}, from.x, from.y, to.x, to.y), line.result);
    // With nothing visible the ends have no promised value, so they aren't compared.
    if (line.result == kNothingVisible) continue;
    EXPECT_EQ(from, line.seenFrom);
    EXPECT_EQ(to, line.seenTo);
  }
}

TEST(SlideClip, TurnsWindowPixelsIntoTheSlidesOwn) {
  constexpr LONG kFar = 2147483647;
  SlideRecordList records = {{Vector, 1, {{10, 20}, {110, 70}}},
                             {Vector, 2, {{0, 0}, {9, 9}}},
                             {Fill, 3, {{60, 45}, {160, 45}, {160, 145}, {60, 145}}},
                             {Fill, 4, {{200, 20}, {300, 20}, {300, 70}}},
                             {Vector, 5, {{-kFar, 45}, {kFar, 45}}}};
  // The window part starts at (10, 20) and is 100 by 50. Its top left corner becomes (0, 50), and
  // (60, 45) becomes (50, 25). The square reaches past the right and the top and is cut there;
  // records 2 and 4 lie wholly outside and vanish.
  fitSlideRecordsToView(records, 10, 20, 100, 50);
  EXPECT_EQ(records, (SlideRecordList{{Vector, 1, {{0, 50}, {100, 0}}},
                                      {Fill, 3, {{50, 25}, {100, 25}, {100, 0}, {50, 0}}},
                                      {Vector, 5, {{0, 25}, {100, 25}}}}));
}

}  // namespace
