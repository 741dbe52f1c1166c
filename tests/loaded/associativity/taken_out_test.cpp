/*
 * Dimensions and a leader are put on a bolt nested in a flange, the bolt is taken out of the
 * flange's block, and their points must stay at 90,0 while the numbers from following drop. The
 * constructor draws the flange, takeOut edits it in place, and undo must bring the old numbers
 * back.
 */
#include "tests/loaded/associativity/dimension_test.h"

// A block inside another one is measured, and leaves that.

namespace {

class TakenOut : public DimensionTest {
 protected:
  // A flange with bolts at 0,0 and 90,0.
  TakenOut() {
    type({L"circle 0,0 4", L"block", L"Bolt", L"0,0", L"all", L"", L"insert", L"Bolt", L"90,0", L"block",
          L"Flange", L"0,0", L"all", L""});
  }
  void takeOut(const wchar_t* command) {
    type({L"refedit 4,0", L"!set 42854 Flange", L"!click ok", command, L"!pick 94,0", L"", L"refclose save",
          L"!click ok"});
  }
};

TEST_F(TakenOut, LeavesDimensionsWhereTheyAre) {
  for (const wchar_t* command : {L"erase", L"refset r"}) {
    type({L"dimlinear 0,0 90,0 40,-20", L"dimradius 94,0 120,10", L"mleader 90,0", L"", L"100,30", L"bolt"});
    const auto expectPlaces = [&](int linear, int round, int leader) {
      const auto& dimension = last<KxDbRotatedDimension>();
      expectPoint(dimension.xLine2Point(), {90, 0, 0});
      EXPECT_EQ(following(dimension), linear);
      expectPoint(last<KxDbRadialDimension>().center(), {90, 0, 0});
      EXPECT_EQ(following(last<KxDbRadialDimension>()), round);
      KxGePoint3d arrow;
      last<KxDbMLeader>().getFirstVertex(last<KxDbMLeader>().getLeaderLineIndexes(0)[0], arrow);
      expectPoint(arrow, {90, 0, 0});
      EXPECT_EQ(following(last<KxDbMLeader>()), leader);
    };
    expectPlaces(3, 2, 1);
    takeOut(command);
    expectPlaces(1, 0, 0);
    type({L"dimregen"});
    expectPlaces(1, 0, 0);
    // The two undos take back dimregen and the saved refclose, which opens the edit again, so it
    // has to be discarded before going on.
    type({L"u", L"u", L"refclose discard", L"!click ok"});
    expectPlaces(3, 2, 1);
    type({L"u", L"u", L"u", L"u", L"u"});
  }
}

TEST_F(TakenOut, LeavesDimensionsOnASheetWhereTheyAre) {
  // The view is 100 high and shows 200, so the scale is 1:2 around 45,0 at sheet point 100,50. The
  // bolts at 0,0 and 90,0 thus appear at 77.5,50 and 122.5,50, and 45 on the sheet must read
  // 90.00.
  type({L"layout", L"mview 0,0 200,100", L"mspace", L"zoom c 45,0 200", L"pspace",
        L"dimlinear 77.5,50 122.5,50 100,20", L"model"});
  takeOut(L"erase");
  type({L"layout Layout1"});
  EXPECT_EQ(last<KxDbDimension>().measurementText(), L"90.00");
  EXPECT_EQ(following(last<KxDbDimension>()), 1);
}

}  // namespace
