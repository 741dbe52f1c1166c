/*
 * Checks which points a new dimension attaches to when places are typed or picked, and whether it
 * still has them after erasing, undoing, mirroring, stretching or putting into a block. The tests
 * type commands and then read the mask from following(), the text shown by the dimension, or its
 * points. Often a second edit moves one of several candidates at the same place, so that the value
 * tells which of them was taken.
 */
#include "host/kxcore/variables.h"
#include "host/kxdb/drawings.h"
#include "kxcore/coordinates.h"
#include "kxdb/viewport.h"
#include "tests/loaded/associativity/dimension_test.h"

// Which points a dimension takes from what the user types and picks, and what it keeps of them later.

namespace {

class MeasuredPoints : public DimensionTest {
 protected:
  const KxDbAlignedDimension& aligned() const { return last<KxDbAlignedDimension>(); }
  std::wstring value() const { return std::wstring(last<KxDbDimension>().shownText().view()); }
};

// More digits than the four that are typed below, so a typed point is never exactly the end of the
// line.
const KxGePoint3d kFrom{10.123456, 20.654321, 0}, kTo{133.333333, 27.100049, 0};

TEST_F(MeasuredPoints, AreThoseOfWhichListShowsTheDigits) {
  const std::wstring line = L"line " + written(kFrom) + L" " + written(kTo);
  // Rounded to four digits the ends are 10.1235,20.6543 and 133.3333,27.1000. In the second row
  // 133.333 lacks a digit, so this end isn't recognized and only bit 0 remains.
  const struct {
    const wchar_t* points;
    int follows;
    const wchar_t* told;
  } cases[] = {{L"10.1235,20.6543 133.3333,27.1000", 3, nullptr},
               {L"10.1235,20.6543 133.333,27.1", 1, L"follows nothing with points 2."},
               {L"0,0 5,5", 0, L"follows nothing with points 1 2."}};
  for (const auto& c : cases) {
    type({L"erase all", L"", line.c_str(), L""});
    type({(std::wstring(L"dimaligned ") + c.points + L" 50,60").c_str()});
    EXPECT_EQ(following(aligned()), c.follows) << text::toUtf8(c.points);
    EXPECT_TRUE(!c.told || isShown(c.told)) << shown();
    if (c.follows != 3) continue;
    type({L"move all", L"", L"0,0 7,7"});
    // The true distance is expected, to 1e-9: an attached end goes to the real point instead of
    // staying at the typed one.
    EXPECT_NEAR(aligned().measurement(), kFrom.distanceTo(kTo), 1e-9);
  }
}

// Neighbours share a line, which has no point of its own in between.
TEST_F(MeasuredPoints, AreNoneWhereOutlinesLieOnEachOther) {
  type({L"pline 0,0 100,0 100,50 0,50 close", L"pline 0,0 100,0 100,-50 0,-50 close",
        L"dimlinear 30,0 100,50 60,80"});
  EXPECT_TRUE(isShown(L"follows nothing with points 1.")) << shown();
  // Only the corner follows, from 100 to 120, while the first end stays at 30. That gives 90.
  type({L"stretch 110,60 90,-60 0,0 20,0"});
  EXPECT_EQ(value(), L"90.00");
  // The new line crosses the shared edge at 30,0, and a crossing is a point that can be followed.
  type({L"line 30,-10 30,10", L"", L"dimlinear 30,0 120,50 60,90"});
  EXPECT_EQ(following(last<KxDbDimension>()), 3);
}

TEST_F(MeasuredPoints, MayLieFarFromWhatIsDrawn) {
  // The three points are 65 away from 0,0, for example 63 * 63 + 16 * 16 = 65 * 65. The arc's
  // centre is thus far from anything drawn, and yet can be measured from.
  type({L"arc 63,16 60,25 56,33"});
  for (const bool isInBlock : {false, true}) {
    if (isInBlock) type({L"block", L"bow", L"0,0", L"all", L"", L"insert", L"bow", L"0,0"});
    type({L"dimaligned 0,0 63,16 20,40"});
    EXPECT_EQ(following(aligned()), 3) << shown();
    EXPECT_EQ(value(), L"65.00");
    type({L"erase last", L""});
  }
}

TEST_F(MeasuredPoints, LieOnPaperWhereAViewportShowsThem) {
  type({L"line 0,0 40,120", L"", L"layout", L"mview 10,10 210,210", L"mspace", L"zoom 0.5xp", L"pspace"});
  KxDbObjectPointer<KxDbViewport>(last<KxDbViewport>().objectId(), KxDb::kForWrite)->setTwistAngle(0.5);
  const auto& viewport = last<KxDbViewport>();
  const auto onPaper = [&](double x, double y) {
    // The offset from the target is in model directions and has to be scaled and turned. The
    // view's centre is already given in the turned directions, so it is only scaled and subtracted
    // afterwards.
    const KxGeVector3d away = (KxGePoint3d{x, y, 0} - viewport.viewTarget()) * viewport.customScale();
    const KxGePoint3d at =
        viewport.centerPoint() + away.rotateBy(0.5, KxGeVector3d::kZAxis) -
        KxGeVector3d{viewport.viewCenter().x, viewport.viewCenter().y, 0} * viewport.customScale();
    return text::format(L" %.4f,%.4f", at.x, at.y);
  };
  type({(L"dimaligned" + onPaper(0, 0) + onPaper(40, 120) + L" 20,20").c_str()});
  EXPECT_EQ(following(aligned()), 3) << shown();
  // The length in the model, sqrt(40 * 40 + 120 * 120), not the half of it that is seen on paper.
  EXPECT_EQ(value(), L"126.49");
}

TEST_F(MeasuredPoints, BehindTwoViewportsAreMeasuredByTheFirst) {
  // The first viewport shows the outline at half size, with its lower left corner at 40,30. The
  // second shows it at full size, with the lower right corner at 280,15. The points are 240 apart
  // on paper, which counts as 480 by the first scale and as 240 by the second.
  type({L"pline 0,0 120,0 120,80 0,80 close", L"layout", L"mview 10,10 130,90", L"mspace",
        L"zoom c 60,40 0.5xp", L"pspace", L"mview 150,10 290,100", L"mspace", L"zoom c 60,40 1xp",
        L"pspace"});
  const auto expectMeasured = [&](const wchar_t* points, double length) {
    type({points});
    // The value is compared before the next command is typed, so once right after drawing and once
    // after the regeneration.
    for (const wchar_t* next : {L"dimregen", L"zoom e"}) {
      EXPECT_NEAR(last<KxDbRotatedDimension>().measurement() * -last<KxDbRotatedDimension>().dimlfac(),
                  length, 1e-7)
          << text::toUtf8(points) << " before " << text::toUtf8(next);
      type({next});
    }
  };
  expectMeasured(L"dimlinear 40,30 280,15 70,0", 480);
  expectMeasured(L"dimlinear 280,15 40,30 70,0", 240);
}

TEST_F(MeasuredPoints, ArePickedByOsmode) {
  // The picks miss the ends by 0.01, so the dimension follows only where the modes let a pick
  // catch an end. Adding 16384 to modes that work makes them catch nothing.
  const struct {
    short modes;
    int follows;
  } cases[] = {{0, 0}, {1, 3}, {2, 0}, {4133, 3}, {4133 + 16384, 0}};
  type({L"line 10,10 90,10", L"", L"line 90,10 90,80", L"", L"zoom e"});
  for (const auto& c : cases) {
    host.variables.set(L"OSMODE", c.modes);
    type({L"dimaligned", L"!pick 10.01,10.01", L"!pick 89.99,79.99", L"!pick 50,60"});
    EXPECT_EQ(following(aligned()), c.follows) << c.modes;
  }
  host.variables.set(L"OSMODE", short{32});
  // The lines cross at 30,30. Moving the second one by 10 takes the crossing to 35,35, which shows
  // that the dimension holds on to both lines and not to a place on one.
  type({L"erase all", L"", L"line 0,0 90,90", L"", L"line 10,50 80,-20", L"", L"dimaligned",
        L"!pick 30.01,30", L"0,0", L"!pick 50,60"});
  EXPECT_EQ(following(aligned()), 3);
  type({L"move 70,-10", L"", L"0,0 10,0"});
  expectPoint(aligned().xLine1Point(), {35, 35, 0});
}

TEST_F(MeasuredPoints, ComeBackWithTheDimension) {
  for (const bool erasesAll : {false, true}) {
    type({L"erase all", L"", L"circle 0,0 20", L"dimradius 20,0 40,10"});
    type({L"erase", erasesAll ? L"all" : L"last", L""});
    // The circle grows while the dimension is erased, so on its return the dimension has to
    // measure anew instead of showing its old value.
    if (!erasesAll) type({L"scale all", L"", L"0,0 2"});
    type({L"oops"});
    EXPECT_EQ(value(), erasesAll ? L"R20.00" : L"R40.00");
    // The circle passes through 0,20 or through 0,40, depending on the case. One of the two picks
    // hits it.
    type({L"scale 0,20", L"0,40", L"", L"0,0 2"});
    EXPECT_EQ(value(), erasesAll ? L"R40.00" : L"R80.00");
    type({L"u", L"u", L"redo", L"redo"});
    EXPECT_EQ(value(), erasesAll ? L"R40.00" : L"R80.00");
    EXPECT_EQ(timesShown(kNoLongerAssociative), 0);
  }
}

// The dimension was told to follow nothing any more, and does again.
TEST_F(MeasuredPoints, FollowWhatComesBack) {
  for (const bool isOnPaper : {false, true}) {
    type({L"model", L"erase all", L"", L"line 0,0 40,0", L"", L"dimaligned 0,0 40,0 20,20", L"layout",
          L"erase all", L"", L"mview 10,10 210,110", L"mspace", L"zoom c 20,0 200", L"pspace",
          L"dimaligned 100,60 120,60 110,80", isOnPaper ? L"layout" : L"model"});
    ASSERT_EQ(value(), L"40.00");
    // In the layout this point lies on the border of the viewport, in the model on the line. So
    // either the window to the geometry goes or the geometry itself.
    type({L"erase", isOnPaper ? L"20,10" : L"10,0", L""});
    ASSERT_EQ(following(aligned()), 0);
    // Doubles the line while the viewport is away; the dimension must show 80 as soon as the
    // viewport is back.
    if (isOnPaper) type({L"model", L"scale all", L"", L"0,0 2", L"layout"});
    type({L"oops"});
    EXPECT_EQ(following(aligned()), 3);
    EXPECT_EQ(value(), isOnPaper ? L"80.00" : L"40.00");
    type({L"u", L"redo", L"model", L"scale all", L"", L"0,0 2", L"layout"});
    EXPECT_EQ(value(), isOnPaper ? L"160.00" : L"80.00");
  }
}

TEST_F(MeasuredPoints, StayWhenATextIsMirroredWithThem) {
  for (const wchar_t* erases : {L"n", L"y"}) {
    type({L"erase all", L"", L"-text 50,0 5 0 Hello", L"line 0,0 0,20", L"", L"dimaligned 0,0 50,0 20,20"});
    ASSERT_EQ(following(aligned()), 3);
    type({L"mirror all", L"", L"0,-30 10,-30", erases});
    EXPECT_EQ(value(), L"50.00");
    // The end at the line is still followed. The one at the text is let go, but keeps its mirrored
    // place, so the value stays 50.
    EXPECT_EQ(following(aligned()), 1);
  }
}

TEST_F(MeasuredPoints, StayOnABlockThatIsNotStretched) {
  type({L"line 0,0 80,0", L"", L"line 80,0 80,40", L"", L"block", L"part", L"0,0", L"all", L"",
        L"dimlinear 0,0 80,0 40,20"});
  // The window catches the corner at 80,0 but not the insertion point 0,0, so the block stays as
  // it is and its contents can't be stretched.
  type({L"stretch 70,-10 90,10 0,0 20,0"});
  EXPECT_EQ(value(), L"80.00");
  EXPECT_EQ(following(last<KxDbDimension>()), 3);
  type({L"u"});  // the stretching, though it changed nothing in the end
  EXPECT_EQ(value(), L"80.00");
}

// At a corner lie the ends of two lines.
TEST_F(MeasuredPoints, BelongToTheLineThatIsMeasured) {
  type({L"line 0,0 30,0", L"", L"line 30,0 70,0", L"", L"line 70,0 70,50", L"", L"dimlinear 0,0 30,0 15,20",
        L"dimcontinue 70,0", L""});
  // Moves the middle line alone. If one end belonged to a neighbour, the value would be 45 or 35.
  // If both did, it would stay 40 too, which is why the neighbours are erased next.
  type({L"move 50,0", L"", L"0,0 5,0"});
  EXPECT_EQ(value(), L"40.00");
  type({L"erase 10,0", L"70,40", L""});
  EXPECT_EQ(following(last<KxDbDimension>()), 3);
}

// A hole in the middle of a plate on its centre line, and a jamb at the middle of a wall.
TEST_F(MeasuredPoints, BelongToWhatStandsThereNotToAMiddle) {
  for (const wchar_t* steps :
       {L"line 0,40 120,40||circle 60,40 5|dimlinear 0,40 60,40 30,-15",
        L"pline 0,0 120,0 120,80 0,80 close|line 60,0 60,20||dimlinear 0,0 60,0 30,-15"}) {
    type({L"erase all", L""});
    typeSteps(steps);
    // Takes the right end from 120 to 140, which moves the middle of the long line to 70. The
    // circle or the jamb stays at 60, and so must the dimension.
    type({L"stretch 110,-10 130,90 0,0 20,0"});
    EXPECT_EQ(value(), L"60.00") << text::toUtf8(steps);
    EXPECT_EQ(following(last<KxDbDimension>()), 3);
  }
}

TEST_F(MeasuredPoints, AreToldWhenABlockTakesThemAway) {
  type({L"line 0,0 80,0", L"", L"dimlinear 0,0 80,0 40,20", L"block", L"part", L"0,0", L"40,0", L""});
  // One message, although both ends are lost.
  EXPECT_EQ(timesShown(kNoLongerAssociative), 1) << shown();
  EXPECT_EQ(following(last<KxDbDimension>()), 0);
}

TEST_F(MeasuredPoints, OfSeveralArrowsKeepTheirOrder) {
  for (const wchar_t* change : {L"rotate all|0,0 90", L"mirror all|0,0 0,10 y", L"scale all|0,0 2"}) {
    type({L"erase all", L"", L"circle 0,0 10", L"circle 50,0 10", L"mleader 10,0 40,0", L"", L"30,30 note"});
    const std::wstring steps = change;
    type({steps.substr(0, steps.find(L'|')).c_str(), L"", steps.substr(steps.find(L'|') + 1).c_str()});
    const auto& leader = last<KxDbMLeader>();
    KxGePoint3d first, second;
    leader.getFirstVertex(leader.getLeaderLineIndexes(0)[0], first);
    leader.getFirstVertex(leader.getLeaderLineIndexes(0)[1], second);
    const double scale = steps.starts_with(L"scale") ? 2 : 1;
    // The edits keep 0,0 in place, so the distance from there tells the arrows apart without
    // working out their new points: 10 for the first, 40 for the second.
    EXPECT_NEAR(first.asVector().length(), 10 * scale, 1e-9) << text::toUtf8(change);
    EXPECT_NEAR(second.asVector().length(), 40 * scale, 1e-9) << text::toUtf8(change);
  }
}

// The dimension lies in the plane of what it measures.
TEST_F(MeasuredPoints, LieAsHighAsWhatIsMeasured) {
  type({L"circle 0,0,25 10", L"dimradius 10,0 30,30", L"dimdiameter 10,0 30,30", L"dimtedit last", L"20,20",
        L"dimjogged 10,0 3,3 30,30 5,5"});
  // The points for text and lines were typed without a height, and must still take on the 25 of
  // the circle.
  for (const auto* dimension : {static_cast<const KxDbDimension*>(&last<KxDbRadialDimension>()),
                                static_cast<const KxDbDimension*>(&last<KxDbDiametricDimension>()),
                                static_cast<const KxDbDimension*>(&last<KxDbRadialDimensionLarge>())})
    for (const KxGePoint3d& point : dimension->getStretchPoints()) EXPECT_NEAR(point.z, 25, 1e-9);
  EXPECT_NEAR(last<KxDbDiametricDimension>().textPosition().z, 25, 1e-9);
  type({L"line 0,0,25 50,0,25", L"", L"dimaligned 0,0,25 50,0,25 20,20"});
  EXPECT_NEAR(aligned().dimLinePoint().z, 25, 1e-9);
}

TEST_F(MeasuredPoints, OfOrdinatesFollowAlongTurnedAxes) {
  type({L"ucs z 30", L"line 10,10 50,30", L"", L"dimordinate 50,30 50,60", L"dimordinate 50,30 80,30"});
  type({L"move 30,20", L"", L"0,0 5,7"});
  int count = 0;
  for (const KxDbObjectId& id : entities())
    if (const auto* ordinate = liveObject<KxDbOrdinateDimension>(id)) {
      // An ordinate along x has its leader parallel to the turned y axis, and the other way round.
      // So in the user's coordinates the leader must not have any part along the measured axis.
      const KxGeVector3d way = kxdbWcs2Ucs(ordinate->leaderEndPoint() - ordinate->definingPoint());
      EXPECT_NEAR(ordinate->isUsingXAxis() ? way.x : way.y, 0, 1e-9);
      EXPECT_NEAR(ordinate->measurement(), ordinate->isUsingXAxis() ? 55 : 37, 1e-9);
      ++count;
    }
  // Without this the loop would also pass if it found no ordinates.
  EXPECT_EQ(count, 2);
}

TEST_F(MeasuredPoints, GoOnWithTheLengthsOfADimensionFromTheModel) {
  type({L"line 0,0 50,0", L"", L"dimlinear 0,0 50,0 20,20", L"layout", L"mview 10,10 210,110", L"mspace",
        L"zoom 0.5xp", L"chspace all", L"", L"pspace"});
  ASSERT_EQ(value(), L"50.00") << shown();
  const auto& before = last<KxDbRotatedDimension>();
  // At half size 25 on paper are 50 in the model. The continued dimension must take over the
  // factor of the one before, or it would show 25.00.
  const KxGePoint3d next = before.xLine2Point() + KxGeVector3d{25, 0, 0};
  type({(L"dimcontinue " + written(next)).c_str(), L"!esc"});
  EXPECT_EQ(value(), L"50.00") << shown();
}

}  // namespace
