/*
 * Selects with typed corners and with the mouse in turned, upright and very large or small views,
 * and compares how many entities each way finds. found() runs SELECT with a window, SELECT with a
 * crossing window and STRETCH over the same corners, and returns their three counts as one text. A
 * count of 1 3 3 thus means one entity wholly inside and three touched.
 */
#include "host/kxcore/documents.h"
#include "host/view/drawing_view.h"
#include "kxdb/block.h"
#include "kxdb/solid.h"
#include "platform/machine/machine.h"
#include "platform/machine/transcript.h"
#include "tests/support/host_test.h"

namespace {

class PickWindowTest : public DocumentTest {
 protected:
  // Looks at the origin from the given side, with a field half as wide again as it is high.
  void look(const KxGeVector3d& from, const KxGeVector3d& up, double height = 800) {
    drawing.view.surface.views.current().setView(KxGePoint3d() + from, {}, up, height * 1.5, height);
  }
  // How many a window, a crossing window and STRETCH find.
  std::wstring found(const wchar_t* corner, const wchar_t* opposite) {
    host.machine.transcript.clear();
    // STRETCH gets a displacement of zero, so that counting changes nothing.
    type({L"select window", corner, opposite, L"", L"select crossing", corner, opposite, L"", L"stretch",
          corner, opposite, L"0,0 0,0"});
    std::wstring numbers;
    const std::wstring all = shown();
    // Cuts the number and the blank after it out of each line that ends in found. This also holds
    // for the very first line, where no line break comes before.
    for (std::size_t at = 0; (at = all.find(L" found\n", at)) != std::wstring::npos; ++at)
      numbers += all.substr(all.rfind(L'\n', at) + 1, at - all.rfind(L'\n', at));
    return numbers;
  }
};

TEST_F(PickWindowTest, TypedCornersMeanTheUsersAxesHoweverTheViewIsTurned) {
  // In the turned axes, 95,2 and 5,18 lie inside the window from 0,0 to 100,20, while 50,30 is too
  // high and 101,10 just too far right.
  type({L"ucs z 30", L"point 50,30", L"point 95,2", L"point 5,18", L"point 101,10"});
  // At height 1 these points lie off the screen, and at 1e7 the whole window is a speck. Neither
  // may change the count.
  for (const KxGeVector3d& up : {KxGeVector3d{0, 1, 0}, KxGeVector3d{-0.5, 0.8, 0}, KxGeVector3d{0, -1, 0}})
    for (const double height : {1.0, 800.0, 1e7}) {
      look({0, 0, 1}, up, height);
      EXPECT_EQ(found(L"0,0", L"100,20"), L"2 2 2 ") << height;
      EXPECT_EQ(found(L"100,20", L"0,0"), L"2 2 2 ") << height;
    }
}

TEST_F(PickWindowTest, TheMouseSpansItOnTheScreen) {
  type({L"ucs z 30", L"point 50,30", L"point 52,30", L"point 95,2"});
  look({0, 0, 1}, {0, 1, 0});
  // On the screen the release point lies at about 76.6,67.3. That takes in the first two points
  // and leaves out 95,2, which appears at about 81.3,49.2. Typed corners find just that one.
  EXPECT_EQ(found(L"!press 0,0", L"!release 100,20"), L"2 2 2 ");
  EXPECT_EQ(found(L"0,0", L"100,20"), L"1 1 1 ");
}

TEST_F(PickWindowTest, AnElevationShowsWhatStandsInIt) {
  type({L"line 50,250,0 350,250,0 350,250,240 50,250,240 close"});
  for (const KxGeVector3d& from : {KxGeVector3d{0, -1, 0}, KxGeVector3d{0, 1, 0}, KxGeVector3d{1, -1, 1}}) {
    look(from, {0, 0, 1});
    EXPECT_EQ(found(L"400,250,300", L"0,250,200"), L"1 3 3 ");
  }
  // Lifts the top edge from 240 to 290. The window round its right end then crosses the top and
  // the right side and holds neither whole.
  type({L"stretch 400,250,300 0,250,200 0,0,0 0,0,50", L"line 0,0,290 0,0,290.5", L""});
  EXPECT_EQ(found(L"360,250,289", L"340,250,291"), L"0 2 2 ");
}

// Nor does it reach to the wall behind, where the edge runs across the screen.
TEST_F(PickWindowTest, AnElevationSeenFromAboveShowsOnlyWhatLiesBetweenTheCorners) {
  for (const wchar_t* turn : {L"0", L"30"}) {
    type({L"erase all", L"", L"ucs w", L"ucs z", turn, L"ucs x 90", L"pline 0,0 100,0 100,100 0,100 close",
          L"pline 0,120 100,120 100,220 0,220 close", L"line 95,150,-30 105,150,-30", L"",
          L"line 50,150,-50 50,150,50", L""});
    // The short line fits these corners across and up, but stands 30 off the plane they lie in, so
    // only the upper square counts. In the wider window below, the line through the plane is
    // crossed as well.
    EXPECT_EQ(found(L"110,230", L"90,110"), L"0 1 1 ");
    EXPECT_EQ(found(L"90,110", L"110,230"), L"0 1 1 ");
    EXPECT_EQ(found(L"-10,110", L"110,230"), L"1 2 1 ");
    // Moves the right side of the upper square from 100 to 120, where the next window finds it,
    // and the stretch after that brings it back.
    type({L"stretch 110,230 90,110", L"0,0 20,0"});
    EXPECT_EQ(found(L"110,-10", L"130,230"), L"0 1 1 ");
    type({L"stretch 130,230 110,110", L"0,0 -20,0"});
    EXPECT_EQ(found(L"110,-10", L"130,230"), L"0 0 0 ");
    EXPECT_EQ(found(L"90,-10", L"130,230"), L"0 2 2 ");
  }
}

// Posts in plan, and what lies on the border.
TEST_F(PickWindowTest, ACrossingFindsAllThatAWindowFinds) {
  type({L"line 10,10,0 10,10,50", L"", L"line 20,10 20,40", L""});
  {
    const KxDbObjectPointer<KxDbBlockTableRecord> space(drawing.database->modelSpaceId(), KxDb::kForWrite);
    const KxDbObjectPointer<KxDbSolid> upright(new KxDbSolid);
    space->appendKxDbEntity(upright.get());
    // Stands upright on y = 5, so from above it is a mere line without area.
    upright->setPoints({{5, 5, 0}, {5, 5, 9}, {8, 5, 9}, {8, 5, 0}});
  }
  EXPECT_EQ(found(L"0,0", L"30,50"), L"3 3 3 ");
  // A window without width, lying exactly on the line, still holds it. The next one only touches
  // the line's end, so it does not.
  EXPECT_EQ(found(L"20,10", L"20,40"), L"1 1 1 ");
  EXPECT_EQ(found(L"20,40", L"60,60"), L"0 1 1 ");
  type({L"layout Layout1", L"mview 0,0 100,100", L"mspace"});
  EXPECT_EQ(found(L"0,0", L"30,50"), L"3 3 3 ");
}

TEST_F(PickWindowTest, WhatAViewportDoesNotShowIsNotTaken) {
  type({L"line 0,0 10,0", L"", L"line 500,0 510,0", L"", L"layer make", L"Hidden", L"", L"line 0,5 10,5", L"",
        L"layer set", L"0", L"", L"layout Layout1", L"mview 0,0 100,100", L"mspace", L"layer vpfreeze",
        L"Hidden", L""});
  EXPECT_EQ(found(L"-10,-10", L"600,10"), L"2 2 2 ");
  // Shows only 25 to each side of the origin, so the line at 500 drops out although the window
  // spans it.
  drawing.view.surface.views.current().setView({0, 0, 1}, {}, {0, 1, 0}, 50, 50);
  EXPECT_EQ(found(L"-10,-10", L"600,10"), L"1 1 1 ");
}

}  // namespace
