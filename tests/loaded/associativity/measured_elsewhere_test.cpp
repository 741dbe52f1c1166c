/*
 * Checks that dimensions keep following geometry held by an attached drawing or seen through a
 * viewport. The tests write a file, attach it to a new drawing and measure it there, then alter
 * the file by editing in place, by opening it separately or by undoing. The viewport test changes
 * only the view. The scripts depend on their order, for each step starts from the file, drawing or
 * space that the step before left open.
 */
#include "tests/loaded/associativity/dimension_test.h"

// Dimensions of what another drawing's file holds, or of what a viewport shows.

namespace {

class MeasuredElsewhereTest : public DimensionTest {
 protected:
  // The mask 3 makes sure that the length is right because both ends still follow, not because it
  // was left over.
  void expectMeasured(double length, double radius) const {
    EXPECT_NEAR(last<KxDbRotatedDimension>().measurement(), length, 1e-7);
    EXPECT_NEAR(last<KxDbRadialDimension>().measurement(), radius, 1e-7);
    EXPECT_EQ(following(last<KxDbRotatedDimension>()), 3);
  }
};

TEST_F(MeasuredElsewhereTest, FollowAnAttachedDrawingHoweverItIsChanged) {
  type({L"pline 0,0 40,0 40,20 0,20 close", L"circle 20,10 3", L"saveas", L"part", L"", L"close", L"new",
        L"xattach", L"part", L"", L"0,0", L"dimlinear 0,0 40,0 20,-10", L"dimradius 23,10 30,15", L"saveas",
        L"host", L""});
  expectMeasured(40, 3);

  // The window from x = 30 to 50 catches the right side at 40 but not the circle at 20, so the
  // length becomes 50. The circle is doubled separately, to 6.
  type({L"-refedit 0,10", L"ok", L"all", L"n", L"stretch 50,30 30,-5 0,0 10,0", L"scale 23,10", L"",
        L"20,10 2", L"refclose", L"", L"!click ok"});
  expectMeasured(50, 6);
  type({L"dimregen"});
  expectMeasured(50, 6);
  type({L"u", L"u", L"redo", L"refclose", L"", L"!click ok"});  // the edit is open again, and saved once more
  expectMeasured(50, 6);

  type({L"qsave", L"close", L"open", L"part", L"", L"stretch 60,30 45,-5 0,0 10,0", L"qsave", L"close",
        L"open", L"host", L""});
  expectMeasured(60, 6);
  // The file grew while this drawing was closed. Taking over the new length on opening must not
  // mark the drawing as changed.
  EXPECT_EQ(kxdbGetDbmod(&open()), 0);

  type({L"xopen 0,10", L"stretch 70,30 55,-5 0,0 10,0", L"qsave", L"close", L"externalreferences", L"*"});
  expectMeasured(70, 6);
  type({L"u"});  // the file stays as it is
  expectMeasured(70, 6);
}

// The file lacks the circle until the edit, which undo has opened again, is saved once more.
TEST_F(MeasuredElsewhereTest, FollowWhatUndoBringsBackIntoAFile) {
  type({L"line 0,0 50,0", L"", L"circle 25,15 5", L"saveas", L"part", L"", L"close", L"new", L"xattach",
        L"part", L"", L"0,0", L"dimradius 30,15 40,30"});
  const KxDbObjectId id = last<KxDbRadialDimension>().objectId();
  const auto& dimension = *liveObject<KxDbRadialDimension>(id);
  const int all = following(dimension);
  ASSERT_NE(all, 0);
  const auto save = [&] { type({L"refclose", L"", L"!click ok"}); };
  type({L"-refedit 30,15", L"ok", L"all", L"n", L"move 30,15", L"", L"0,0 1,0"});
  save();
  // Undo opens the edit again, and this time the circle is erased before saving, so the dimension
  // has nothing left to follow.
  type({L"u", L"erase 31,15", L""});
  save();
  EXPECT_EQ(following(dimension), 0);
  type({L"undo 2", L"dimregen"});
  EXPECT_EQ(following(dimension), all);
  save();
  EXPECT_EQ(following(dimension), all);
  // A further edit proves that the attachment works and isn't just reported: the circle moved to
  // 26,15 and doubled from 5 to 10.
  type({L"-refedit 31,15", L"ok", L"all", L"n", L"scale 31,15", L"", L"26,15 2"});
  save();
  EXPECT_NEAR(dimension.measurement(), 10, 1e-7);
  EXPECT_EQ(following(dimension), all);
}

TEST_F(MeasuredElsewhereTest, FollowOnWhenTheyComeBack) {
  type({L"circle 0,0 10", L"saveas", L"part", L"", L"close", L"new", L"xattach", L"part", L"", L"100,100"});
  for (const wchar_t* drawn : {L"dimlinear 100,110 30,50 10,0", L"dimradius 110,100 130,120",
                               L"mleader 110,100 130,150||130,150 hole", L"leader 110,100 130,120|||none"}) {
    typeSteps(drawn);
    const auto& entity = last<KxDbEntity>();
    const int all = following(entity);
    // Without an attachment at the start the comparisons below would pass for nothing.
    ASSERT_NE(all, 0) << shown();
    // Between erasing and coming back something else is drawn, undone or redone, and once the
    // attached drawing is erased as well.
    for (const wchar_t* steps :
         {L"erase last||circle 5,5 5|u|u", L"erase last||circle 5,5 5|u|oops", L"erase last||u|redo|u",
          L"erase last||circle 5,5 5|u|redo|undo 2", L"erase all||circle 5,5 5|u|u"}) {
      typeSteps(steps);
      EXPECT_EQ(following(entity), all) << text::toUtf8(drawn) << " " << text::toUtf8(steps);
    }
  }
  type({L"move 90,100", L"", L"0,0 5,0"});
  expectPoint(last<KxDbRotatedDimension>().xLine1Point(), {105, 110, 0});
}

TEST_F(MeasuredElsewhereTest, FollowTheViewOfTheirViewport) {
  // The viewport is 100 high and centred at 100,50. A view height of 100 shows the line at full
  // size from 50 to 150, one of 200 at half size from 75 to 125. Panning by 10 in the model then
  // shifts it by 5 on paper.
  type({L"line 0,0 100,0", L"", L"layout", L"mview 0,0 200,100", L"mspace", L"zoom c 50,0 100", L"pspace",
        L"dimlinear 50,50 150,50 100,30", L"mspace", L"zoom c 50,0 200"});
  const auto expectEnds = [&](double first, double second) {
    type({L"pspace"});
    expectPoint(last<KxDbRotatedDimension>().xLine1Point(), {first, 50, 0});
    expectPoint(last<KxDbRotatedDimension>().xLine2Point(), {second, 50, 0});
    EXPECT_NEAR(last<KxDbRotatedDimension>().measurement() * -last<KxDbRotatedDimension>().dimlfac(), 100,
                1e-7);
  };
  expectEnds(75, 125);
  type({L"u"});
  expectEnds(50, 150);
  type({L"redo", L"mspace", L"-pan 0,0 10,0"});
  expectEnds(80, 130);
}

}  // namespace
