/*
 * Checks how mirroring treats texts and the filling of hatches. Texts change their place and
 * attachment but keep their reading direction, while the angles of patterns and gradients are
 * reflected with the outline. Each test draws by typed commands, mirrors, and reads the newest
 * object of a type from the drawing.
 */
#include <cmath>

#include "kxdb/hatch.h"
#include "kxdb/mtext.h"
#include "kxdb/text.h"
#include "tests/support/host_test.h"

namespace {

// They cover what the mirror shows, and can still be read.
TEST_F(DocumentTest, MirrorsWhereTextsStandAndNotTheirLetters) {
  // The last answer erases the original, so the newest text afterwards is the mirrored one.
  const auto mirrored = [&](const wchar_t* line) { type({L"mirror", L"last", L"", L"0,0", line, L"yes"}); };
  type({L"leader 0,0 10,50", L"", L"note", L"erase last", L""});
  mirrored(L"0,10");
  EXPECT_EQ(newest<KxDbMText>()->location(), KxGePoint3d(-10, 50, 0));
  EXPECT_EQ(newest<KxDbMText>()->direction(), KxGeVector3d::kXAxis);
  EXPECT_EQ(newest<KxDbMText>()->attachment(), 3);
  mirrored(L"10,0");
  EXPECT_EQ(newest<KxDbMText>()->attachment(), 9);

  type({L"attdef", L"name", L"Whose?", L"wide", L"", L"10,0", L"2"});
  const KxGePoint3d start = newest<KxDbText>()->position();
  mirrored(L"0,10");
  // The text begins near x = 10 and runs to the right. Its image ends near -10, so its start lies
  // a text width further left.
  EXPECT_LT(newest<KxDbText>()->position().x, -12);
  EXPECT_EQ(newest<KxDbText>()->rotation(), 0);
  mirrored(L"0,10");
  EXPECT_LT(newest<KxDbText>()->position().distanceTo(start), 1e-9);
}

// As it is seen, in degrees.
double directionOf(const KxDbHatch& hatch, double angle) {
  // A mirrored hatch can have its normal reversed, so its angle has to be taken from its own plane
  // to the world before it is compared.
  const KxGeVector3d along =
      KxGeMatrix3d::planeToWorld(hatch.normal()) * KxGeVector3d{std::cos(angle), std::sin(angle), 0};
  return std::atan2(along.y, along.x) * 180 / M_PI;
}

TEST_F(DocumentTest, MirrorsAndTurnsWhatFillsAHatch) {
  for (const wchar_t* filling :
       {L"-hatch properties ansi31 1 10 select 50,0",
        L"-hatch properties gradient GR_LINEAR 0.17453292519943295 yes select 50,0"}) {
    type({L"erase all", L"", L"pline 0,0 100,0 100,30 0,30 close", filling, L""});
    const auto direction = [&] {
      const auto hatch = newest<KxDbHatch>();
      return directionOf(*hatch, hatch->isGradient() ? hatch->gradientAngle() : hatch->patternAngle());
    };
    EXPECT_NEAR(direction(), 10, 1e-6);
    type({L"mirror all", L"", L"0,0 10,10 yes"});
    // The mirror line lies at 45 degrees, so an angle a becomes 90 - a: 10 gives 80, the rotation
    // makes it 110, and the second mirror gives -20.
    EXPECT_NEAR(direction(), 80, 1e-6) << text::toUtf8(filling);
    type({L"rotate all", L"", L"0,0 30"});
    EXPECT_NEAR(direction(), 110, 1e-6) << text::toUtf8(filling);
    type({L"mirror all", L"", L"0,0 10,10 yes"});
    EXPECT_NEAR(direction(), -20, 1e-6) << text::toUtf8(filling);
  }
}

}  // namespace
