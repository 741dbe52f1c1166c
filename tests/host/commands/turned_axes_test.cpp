/*
 * Checks that input and output follow the user's axes when these are turned or moved, while the
 * database keeps world coordinates. The fixture turns the axes by 90 degrees, so each test starts
 * with them turned. The tests type points in those axes and compare the stored objects with places
 * worked out in the world. Later ucs commands build on the axes in force, so their order matters.
 */
#include "host/kxcore/documents.h"
#include "host/kxcore/variables.h"
#include "kxdb/attribute.h"
#include "kxdb/block_reference.h"
#include "kxdb/curves.h"
#include "kxdb/hatch.h"
#include "kxdb/leader.h"
#include "kxdb/linear_dimensions.h"
#include "kxdb/mtext.h"
#include "tests/support/host_test.h"

namespace {

class TurnedAxes : public DocumentTest {
 protected:
  // From here on a typed x,y lies at -y,x in the world: 10,0 becomes 0,10.
  TurnedAxes() { type({L"ucs z 90"}); }
};

TEST_F(TurnedAxes, HoldForTextsAndOrdinates) {
  type({L"leader 0,0 10,10", L"", L"note"});
  const KxDbObjectPointer<KxDbMText> note(newest<KxDbLeader>()->annotationObjId());
  EXPECT_LT((note->direction() - KxGeVector3d::kYAxis).length(), 1e-9);
  type({L"attdef", L"name", L"Whose?", L"me", L"", L"5,5", L"2"});
  EXPECT_NEAR(newest<KxDbAttributeDefinition>()->rotation(), M_PI / 2, 1e-9);
  type({L"dimordinate 10,5 10,20"});
  // The leader runs along the turned y axis, so the dimension measures x, which is 10.
  EXPECT_NEAR(newest<KxDbOrdinateDimension>()->measurement(), 10, 1e-9);
  // The dimension takes its own axes along when it is rotated, so what it measures must not
  // change.
  type({L"rotate last", L"", L"3,3 30"});
  EXPECT_NEAR(newest<KxDbOrdinateDimension>()->measurement(), 10, 1e-9);
}

TEST_F(TurnedAxes, HoldForWhatFillsAHatch) {
  type({L"pline 0,0 50,0 50,9 0,9 close", L"-hatch properties ansi31 1 0 select 20,0", L""});
  EXPECT_NEAR(newest<KxDbHatch>()->patternAngle(), M_PI / 2, 1e-9);
}

TEST_F(TurnedAxes, ABlockComesOutAsItWasDrawn) {
  type({L"line 5,5 15,5", L"", L"block", L"part", L"5,5", L"last", L""});
  // Takes the end of the block's line through the transform of the newest reference, which gives
  // the place where it is seen in the world.
  const auto shown = [&] {
    const auto reference = newest<KxDbBlockReference>();
    const KxDbObjectPointer<KxDbBlockTableRecord> block(reference->blockTableRecord());
    return reference->blockTransform() * KxDbObjectPointer<KxDbLine>(block->entityIds().first())->endPoint();
  };
  // The end was typed as 15,5 and lies at -5,15. The insertion at 25,5 moves the base to -5,25,
  // and the 10 units of the line lead on to -5,35.
  EXPECT_LT(shown().distanceTo({-5, 15, 0}), 1e-9);
  type({L"insert", L"part", L"25,5"});
  EXPECT_LT(shown().distanceTo({-5, 35, 0}), 1e-9);
}

TEST_F(TurnedAxes, TheLastPointStaysWhereItIs) {
  const auto start = [] { return newest<KxDbLine>()->startPoint(); };
  // The last point is 100,0 in the world. Read in the moved and turned axes, the same numbers
  // would start the line elsewhere.
  type({L"ucs world", L"line 0,0 100,0", L"", L"ucs 100,0", L"ucs z 30", L"line @ @0,50", L""});
  EXPECT_LT(start().distanceTo({100, 0, 0}), 1e-9);
  // The circle sets the last point to 50,50 in the world. The two undo steps remove the circle and
  // the moved axes but have to leave that point.
  type({L"ucs world", L"line 7,8 9,9", L"", L"ucs 50,50", L"circle 0,0 5", L"u", L"u", L"line @ @0,50", L""});
  EXPECT_LT(start().distanceTo({50, 50, 0}), 1e-9) << "also when U takes the axes back";
  type({L"layout Layout1", L"line 1,1 2,2", L"", L"model", L"line @ @5,0", L""});
  EXPECT_LT(start().distanceTo({50, 100, 0}), 1e-9) << "paper has a last point of its own";
}

TEST_F(TurnedAxes, HoldForPlacesInVariables) {
  // The new origin lies at -50,100 in the world. So 5,0 is stored as -50,105 and 20,10 as -60,120.
  type({L"ucs 100,50"});
  host.variables.set(L"INSBASE", KxGePoint3d{5, 0, 0});
  host.variables.set(L"LIMMAX", KxGePoint3d{20, 10, 0});
  EXPECT_LT(drawing.database->insbase().distanceTo({-50, 105, 0}), 1e-9);
  EXPECT_LT(drawing.database->limmax().distanceTo({-60, 120, 0}), 1e-9);
  // Reading converts back to the axes in force, so the same stored place gives 5,0 now and -50,105
  // after the return to the world.
  const auto base = [&] { return std::get<KxGePoint3d>(*host.variables.get(L"INSBASE")); };
  EXPECT_LT(base().distanceTo({5, 0, 0}), 1e-9);
  type({L"ucs world"});
  EXPECT_LT(base().distanceTo({-50, 105, 0}), 1e-9);
}

TEST_F(TurnedAxes, StretchTakesWhatLiesOnTheBorder) {
  // A far origin and odd angles bring rounding into the world coordinates. The end of the line
  // lies exactly on a corner of the window and must still be taken.
  type({L"ucs 1000,300"});
  for (const wchar_t* turn : {L"ucs z 37", L"ucs z 23", L"ucs z 71"}) {
    type({turn, L"line 0.1,0.7 10.3,0.7", L"", L"stretch 5,0.7 10.3,9 0,0 5,0"});
    const auto line = newest<KxDbLine>();
    // The line is 10.2 long and its end moves by 5 along it.
    EXPECT_NEAR(line->endPoint().distanceTo(line->startPoint()), 15.2, 1e-6) << text::toUtf8(turn);
  }
}

TEST_F(TurnedAxes, ComeBackWithTheViewThatTheyWereSavedWith) {
  drawing.database->setCannoscale(L"1:50");
  type({L"-view save", L"wing", L"ucs 5,5", L"ucs z 30", L"-view front"});
  drawing.database->setCannoscale(L"1:1");
  // The view was saved with the axes at 90 degrees, so after restoring 10,0 has to lie at 0,10
  // again, whatever axes were set in between.
  type({L"-view restore", L"?", L"wing", L"circle 10,0 1"});
  EXPECT_NE(shown().find(L"  \"wing\"\n"), std::wstring::npos) << shown();
  EXPECT_LT(newest<KxDbCircle>()->center().distanceTo({0, 10, 0}), 1e-9);
  EXPECT_EQ(drawing.database->cannoscale(), L"1:50");
  type({L"u", L"-view front", L"ucs world", L"circle 10,0 1"});
  // In the world axes the same input lies at 10,0, about 14 away. This shows that the match above
  // came from the restored axes.
  EXPECT_GT(newest<KxDbCircle>()->center().distanceTo({0, 10, 0}), 1);
}

}  // namespace
