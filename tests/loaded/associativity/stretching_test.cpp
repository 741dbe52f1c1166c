/*
 * Drives STRETCH with windows that catch an end, a text, a dimension line or a whole object, and
 * checks what moved and what each dimension then shows. Many cases run with dimassoc at 2 and at
 * 1, since the result has to be the same whether the geometry is followed or not. draw empties the
 * drawing first, so that last finds the objects of the current case.
 */
#include "host/kxgi/entity_boxes.h"
#include "kxdb/hatch.h"
#include "kxdb/viewport.h"
#include "tests/loaded/associativity/dimension_test.h"

// What STRETCH does to dimensions and leaders, and to what has no points.

namespace {

class Stretching : public DimensionTest {
 protected:
  void draw(std::initializer_list<const wchar_t*> steps) {
    type({L"erase all", L""});
    type(steps);
  }
  std::wstring value() const { return std::wstring(last<KxDbDimension>().shownText().view()); }
  KxGePoint3d middleOf(KxDbObjectId id) const {
    const Box box = EntityBoxes::of(id);
    return box.least + (box.most - box.least) * 0.5;
  }
};

TEST_F(Stretching, AnAngleStaysTheOneBetweenItsLines) {
  // Moving 60,50 down by 30 leaves a slope of 20 to 60, which is 18.43 degrees. In the last case
  // 100,0 rises to 100,90 and passes the other line: 41.99 less 39.81 gives 2.18.
  const struct {
    const wchar_t *dimension, *window, *value;
  } cases[] = {{L"dimangular 50,0 30,25 60,30", L"55,45 65,55 0,0 0,-30", L"18.43\u00B0"},
               {L"dimangular 50,0 30,25 60,30", L"55,25 65,55 0,0 0,-30", L"18.43\u00B0"},
               {L"dimangular||0,0 100,0 60,50 60,30", L"55,45 65,55 0,0 0,-30", L"18.43\u00B0"},
               {L"dimangular 50,0 30,25 30,5", L"95,-5 105,5 0,0 0,90", L"2.18\u00B0"}};
  for (const wchar_t* follows : {L"2", L"1"})
    for (const auto& c : cases) {
      SCOPED_TRACE(text::toUtf8(c.dimension) + " " + text::toUtf8(c.window) + " " + text::toUtf8(follows));
      type({L"dimassoc", follows});
      draw({L"line 0,0 100,0", L"", L"line 0,0 60,50", L""});
      typeSteps(std::wstring(c.dimension) + L"|stretch " + c.window);
      EXPECT_EQ(value(), c.value);
      type({L"u", L"redo", L"dimregen"});
      EXPECT_EQ(value(), c.value);
    }
}

TEST_F(Stretching, AnArcOfNearlyHalfACircleKeepsItsLength) {
  draw({L"arc 50,0 0,50 -49.8,4", L"dimarc 0,50 0,70"});
  // Arc length over radius is the angle swept, which must stay while the radius changes. It is
  // read from the drawing at each call.
  const auto angle = [&] {
    const auto& dimension = last<KxDbArcDimension>();
    return dimension.measurement() / dimension.xLine1Point().distanceTo(dimension.centerPoint());
  };
  const double before = angle();
  type({L"stretch 45,-5 55,5 0,0 30,-20"});
  EXPECT_NEAR(angle(), before, 1e-9);
}

// A text that the user has placed comes along with a dimension that lies in the window with all its points,
// also when it follows nothing.
TEST_F(Stretching, TextsComeAlong) {
  // The text stands at 90,60, just outside the window that ends at 89,61. That window still holds
  // the circle and the points measured on it, so the text has to move by the full 100.
  for (const wchar_t* dimension :
       {L"dimradius 70,50 90,60", L"dimdiameter 70,50 90,60", L"dimjogged 70,50 52,52 90,60 60,52",
        L"dimlinear 50,50 0,0 20,20|dimtedit last|90,60",
        L"dimangular||0,0 50,50 80,0 60,30|dimtedit last|90,60"})
    for (const wchar_t* follows : {L"2", L"1"})
      for (const wchar_t* window : {L"200,200 -5,-5", L"89,61 -5,-5"}) {
        type({L"dimassoc", follows});
        draw({L"circle 50,50 20"});
        typeSteps(dimension);
        const std::wstring before = value();
        type({(std::wstring(L"stretch ") + window + L" 0,0 0,100").c_str()});
        EXPECT_EQ(value(), before) << text::toUtf8(dimension);
        expectPoint(last<KxDbDimension>().textPosition(), {90, 160, 0}, text::toUtf8(dimension).c_str());
      }
}

TEST_F(Stretching, ADimensionLineMovesOnce) {
  // The windows catch one end with the dimension line, the dimension line without the ends, and
  // everything. Following the line and being stretched must not add up: a dimension line at height
  // 20 goes to 25, not to 30.
  for (const wchar_t* window : {L"40,-10 110,30", L"90,15 110,30", L"-10,-10 110,30"})
    for (const wchar_t* dimension : {L"dimaligned 0,0 100,0 50,20", L"dimlinear 0,0 100,0 50,20"}) {
      draw({L"line 0,0 100,0", L"", dimension});
      const KxGePoint3d before = last<KxDbDimension>().getStretchPoints()[2];
      type({(std::wstring(L"stretch ") + window + L" 0,0 10,5").c_str()});
      expectPoint(last<KxDbDimension>().getStretchPoints()[2], before + KxGeVector3d{10, 5, 0},
                  text::toUtf8(window).c_str());
      EXPECT_EQ(following(last<KxDbDimension>()), 3);
    }
}

TEST_F(Stretching, WhatHasNoPointsMovesAsAWhole) {
  draw({L"pline 0,0 40,0 40,20 0,20 close", L"-hatch", L"", L"0,10", L"", L"move last", L"", L"0,0 0,0"});
  const KxDbObjectId hatch = last<KxDbHatch>().objectId();
  // This window reaches the middle of the hatch but not its left side, so the hatch stays; the
  // next one encloses it. The viewport below is tried in the same way, first with its top left
  // out.
  type({L"stretch 50,30 10,-10 0,0 100,0"});
  expectPoint(middleOf(hatch), {20, 10, 0});
  type({L"stretch 50,30 -10,-10 0,0 100,0"});
  expectPoint(middleOf(hatch), {120, 10, 0});
  type({L"layout", L"mview 10,10 110,90", L"stretch 5,5 115,60 0,0 50,0"});
  expectPoint(last<KxDbViewport>().centerPoint(), {60, 50, 0});
  type({L"stretch 5,5 115,95 0,0 50,0"});
  expectPoint(last<KxDbViewport>().centerPoint(), {110, 50, 0});
}

TEST_F(Stretching, AHatchFollowsOutlinesThatComeBack) {
  const auto isRightEdge = [&](double x) {
    return std::abs(EntityBoxes::of(last<KxDbHatch>().objectId()).most.x - x) < 1e-6;
  };
  // A pick at 0,10 meets the rectangle, one at 7,10 the circle.
  for (const wchar_t* erased : {L"all", L"0,10", L"7,10"}) {
    draw({L"pline 0,0 40,0 40,20 0,20 close", L"circle 10,10 3", L"-hatch select all", L"", L"draworder last",
          L"", L"back", L"erase", erased, L"", L"oops", L"stretch 60,60 30,-40 0,0 10,0"});
    EXPECT_TRUE(isRightEdge(50)) << text::toUtf8(erased);
  }
  // It has stayed while one of two was gone and the other one changed.
  type({L"erase 7,10", L"", L"stretch 60,60 30,-40 0,0 10,0", L"oops", L"stretch 70,60 30,-40 0,0 10,0"});
  // The rectangle's right edge has gone on from 50 to 60 and 70, while the hatch stays where it
  // was when the circle was erased.
  EXPECT_TRUE(isRightEdge(50)) << shown();
  // Also when that one had come back for a while.
  draw({L"pline 0,0 40,0 40,20 0,20 close", L"circle 10,10 3", L"-hatch select all", L"", L"draworder last",
        L"", L"back", L"erase 7,10", L"", L"oops", L"u", L"stretch 60,60 30,-40 0,0 10,0"});
  // The undo takes the circle away again, so the rectangle goes to 50 without the hatch.
  EXPECT_TRUE(isRightEdge(40)) << shown();
}

TEST_F(Stretching, AHatchKeepsTheHoleOfAnOutlineThatIsGone) {
  draw({L"pline 0,0 40,0 40,20 0,20 close", L"circle 10,10 3", L"-hatch select all", L"", L"draworder last",
        L"", L"back", L"erase 7,10", L""});
  // Saved and opened again before the stretch, so the hole has to last in the file as well.
  type({L"saveas holed", L"", L"close", L"open holed", L"", L"stretch 60,60 30,-40 0,0 10,0"});
  EXPECT_EQ(last<KxDbHatch>().numLoops(), 2) << shown();
}

TEST_F(Stretching, TellsHowMuchItCaught) {
  draw({L"line 0,0 100,0", L""});
  // With nothing caught the command has to end at once. Otherwise the circle would be taken as an
  // answer to its next question and not be drawn.
  type({L"stretch 200,200 300,300", L"circle 0,0 7"});
  EXPECT_TRUE(isShown(L"0 found\nCommand: ")) << shown();
  EXPECT_EQ(last<KxDbCircle>().radius(), 7) << "it has ended";
  type({L"stretch 90,-5 110,5 0,0 5,5"});
  EXPECT_TRUE(isShown(L"1 found\nSpecify base point: ")) << shown();
}

TEST_F(Stretching, AnglesStayWhereLinesTurnPastEachOther) {
  // The right end of the upper line goes from 55 to 45, 50, 45, 50, 55 and 45, so the lines tilt
  // one way, lie parallel and tilt the other way. A tilt of 5 in 100 is 0.04997 radians; a limit
  // of 0.06 also rules out the large angle on the other side.
  for (const wchar_t* follows : {L"2", L"1"})
    for (const wchar_t* text : {L"dimtedit last|h", L"dimtedit last|65,25"}) {
      type({L"dimassoc", follows});
      draw({L"line 0,0 100,0", L"", L"line 0,50 100,55", L"", L"dimangular 50,0 50,52.5 70,25"});
      typeSteps(text);
      for (const wchar_t* way : {L"0,-10", L"0,5", L"0,-5", L"0,5", L"0,5", L"0,-10"}) {
        type({(std::wstring(L"stretch 110,70 90,30 0,0 ") + way).c_str()});
        const auto& angle = last<KxDb2LineAngularDimension>();
        EXPECT_LT(angle.measurement(), 0.06) << text::toUtf8(way);
        EXPECT_LT(angle.textPosition().distanceTo({70, 25, 0}), 10)
            << text::toUtf8(written(angle.textPosition()));
      }
    }
}

TEST_F(Stretching, LinesThatBecomeParallelLeaveTheTextAtItsArc) {
  draw({L"line 0,0 100,0", L"", L"line 0,10 100,50", L"", L"dimangular 50,0 50,30 90,20"});
  // The upper line now ends at 100,10 and is parallel to the lower one, so there is no corner to
  // measure the text's place from.
  type({L"stretch 95,45 105,55 0,0 0,-40"});
  const auto& angle = last<KxDb2LineAngularDimension>();
  expectPoint(angle.textPosition(), angle.arcPoint());
  EXPECT_GT(angle.arcPoint().x, 50);
  type({L"stretch 95,5 105,15 0,0 0,-4"});  // they meet on the other side now
  // From 10 down to 6 over a length of 100 is 2.29 degrees. The reference taken above shows the
  // changed dimension.
  EXPECT_EQ(value(), L"2.29\u00B0");
  EXPECT_NEAR(angle.textPosition().x, 90, 10);
  EXPECT_NEAR(angle.textPosition().y, 3, 3);
  // The undo makes the lines parallel again, so a new dimension is refused and two lines and the
  // old dimension remain.
  type({L"u", L"dimangular 50,0 50,10"});
  EXPECT_TRUE(isShown(L"The lines don't meet in the XY plane.")) << shown();
  EXPECT_EQ(entities().length(), 3);
}

// What has its place far from what it shows, or in the middle of it.
TEST_F(Stretching, LeavesWhatItsWindowDoesNotReach) {
  // The block's place is 0,0, but its circle is seen around 500,500. A window around a place or
  // centre alone must move nothing; one that also reaches what is drawn moves the whole by 30.
  const struct {
    const wchar_t *steps, *beside, *across;
  } cases[] = {{L"circle 0,0 100", L"10,10 -10,-10", L"10,10 -110,-10"},
               {L"ellipse 0,0 100,0 50", L"10,10 -10,-10", L"10,10 -110,-10"},
               {L"circle 500,500 60|block|post|0,0|last|", L"10,10 -10,-10", L"450,510 -10,-10"},
               {L"table 0,0 2 2", L"-1,9 -9,1", L"9,9 -9,-9"},
               {L"-text 0,0 6 0 Plate", L"-1,9 -9,-9", L"1,1 -9,-9"}};
  for (const auto& c : cases) {
    type({L"erase all", L""});
    typeSteps(c.steps);
    const KxDbObjectId drawn = last<KxDbEntity>().objectId();
    const KxGePoint3d before = middleOf(drawn);
    const auto stretch = [](const wchar_t* window) {
      return std::wstring(L"stretch ") + window + L" 0,0 0,30";
    };
    type({stretch(c.beside).c_str()});
    expectPoint(middleOf(drawn), before, text::toUtf8(c.steps).c_str());
    type({stretch(c.across).c_str()});
    expectPoint(middleOf(drawn), before + KxGeVector3d{0, 30, 0}, text::toUtf8(c.steps).c_str());
  }
}

TEST_F(Stretching, ARadiusStaysThatOfItsCircle) {
  // The windows hold the centre alone, the centre with the far side, and the measured point
  // without the centre. If that point went up by 50 on its own, the radius would read 111.80
  // instead of 100.00.
  for (const wchar_t* follows : {L"2", L"1"})
    for (const wchar_t* dimension : {L"dimradius 100,0 150,20", L"dimdiameter 100,0 150,20"})
      for (const wchar_t* window : {L"10,10 -10,-10", L"10,10 -110,-10", L"110,30 90,-30"}) {
        type({L"dimassoc", follows});
        draw({L"circle 0,0 100", dimension});
        const std::wstring before = value();
        type({(std::wstring(L"stretch ") + window + L" 0,0 0,50").c_str()});
        EXPECT_EQ(value(), before) << text::toUtf8(dimension) << " " << text::toUtf8(window);
      }
}

// As older exported sheets have it.
TEST_F(Stretching, APointThatFollowsNothingThatIsThereGoesAlong) {
  draw({L"line 0,0 100,0", L"", L"dimaligned 0,0 100,0 50,-20"});
  const auto& dimension = last<KxDbAlignedDimension>();
  const KxDbOsnapPointRef nowhere;
  // The association stays, but one of its points now refers to nothing. The window has to carry
  // that point from 100 to 110 itself.
  KxDbObjectPointer<KxDbDimAssoc>(associationOf(dimension)->objectId(), KxDb::kForWrite)
      ->setPointRef(1, &nowhere);
  type({L"stretch 110,10 90,-30 0,0 10,0"});
  EXPECT_EQ(value(), L"110.00");
}

}  // namespace
