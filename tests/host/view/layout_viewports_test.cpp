/*
 * Draws one line in the model, shows it through two viewports on a layout, and checks what each
 * viewport shows, lets the user pick, and keeps when it is edited. Commands are typed as a user
 * would, and the results are read in two ways: by picking at a point on the paper and by adding up
 * the length of the lines drawn. Most tests depend on the current space, which mspace and pspace
 * switch.
 */
#include "host/kxcore/documents.h"
#include "host/kxcore/variables.h"
#include "host/kxdb/drawing_state.h"
#include "host/kxdb/references/external_drawings.h"
#include "host/view/drawing_view.h"
#include "host/view/kept_view.h"
#include "host/view/picking.h"
#include "host/view/seen_space.h"
#include "kxcore/selection_sets.h"
#include "kxcore/zoom.h"
#include "kxdb/curves.h"
#include "kxdb/layout.h"
#include "kxdb/viewport.h"
#include "tests/support/host_test.h"

namespace {

// A line across two viewports side by side, each 100 wide and 50 high.
class LayoutViewports : public DocumentTest {
 protected:
  // Layer 0 is current again before the viewports are made. They do not lie on Walls, so freezing
  // that layer touches the model's line alone.
  LayoutViewports() {
    type({L"layer make", L"Walls", L"", L"line 0,0 60,0", L"", L"layer set", L"0", L"", L"layout",
          L"mview 10,10 110,60", L"mview 120,10 220,60"});
  }
  bool isModelPicked(const KxGePoint3d& onPaper) const {
    return !modelPathAt(*drawing.database, onPaper).empty();
  }
  // How far the model's line reaches on the paper.
  double shownLength() {
    Picture picture(drawing.view.surface.views.ofPaper());
    drawSeen(picture, drawing.view.surface.views, *drawing.database);
    double length = 0;
    // Counts lines of the paper as well as those of the model, each from its first point to its
    // last.
    for (const Picture::Element& element : picture.elements())
      if (element.shape == Picture::Element::Line)
        length += element.points.front().distanceTo(element.points.back());
    return length;
  }
  // The centres of the two viewports, where the middle of the model's line appears.
  static constexpr KxGePoint3d kFirst{60, 35, 0}, kSecond{170, 35, 0};
  // The model's line fills the width of 100 but for a margin: its 60 units are shown in a view 63
  // wide, which makes about 95.24 on the paper.
  static constexpr double kLine = 100 / 1.05;
};

TEST_F(LayoutViewports, HaveFrozenLayersOfTheirOwn) {
  EXPECT_NEAR(shownLength(), 2 * kLine, 1e-3);
  EXPECT_TRUE(isModelPicked(kFirst));
  type({L"mspace", L"layer VPFreeze", L"Walls", L""});
  KxGdsName set;
  // The window holds the whole line from 0 to 60, so finding nothing means that the frozen layer
  // keeps it out.
  const KxGePoint3d corner{-100, -100, 0}, opposite{100, 100, 0};
  EXPECT_NE(kxedSSGet(L"W", &corner, &opposite, nullptr, set), RTNORM);
  type({L"pspace"});
  EXPECT_TRUE(isModelPicked(kFirst));
  EXPECT_FALSE(isModelPicked(kSecond)) << "the new one is entered";
  EXPECT_NEAR(shownLength(), kLine, 1e-3);

  ASSERT_EQ(drawing.database->saveAs(L"C:\\kept.dwg"), Kstx::eOk);
  KxDbDatabase again(false);
  ASSERT_EQ(again.readDwgFile(L"C:\\kept.dwg"), Kstx::eOk);
  int frozen = 0;
  // Opens each shown entity as a viewport, so the paper must hold nothing else here. The sum of 1
  // says that one viewport kept its frozen layer and the other has none.
  for (const KxDbObjectId& id : shownEntities(*KxDbObjectPointer<KxDbBlockTableRecord>(again.paperSpaceId())))
    frozen += KxDbObjectPointer<KxDbViewport>(id)->getFrozenLayerList().length();
  EXPECT_EQ(frozen, 1);

  type({L"mspace", L"layer VPThaw", L"*", L"", L"pspace"});
  EXPECT_TRUE(isModelPicked(kSecond));
}

TEST_F(LayoutViewports, FreezeReferencesAndNotWhatLiesOnLayerZeroInThem) {
  // The line that becomes the block lies on layer 0, and the reference to it is put on Fences.
  // Freezing 0 must change nothing, while freezing Fences hides the reference in the entered
  // viewport only. The line is again 60 long, so kLine still fits.
  type({L"model", L"erase all", L"", L"line 0,0 60,0", L"", L"block", L"fence", L"0,0", L"all", L"",
        L"erase all", L""});
  type({L"layer make", L"Fences", L"", L"-insert", L"fence", L"0,0"});
  type({L"layout", L"mspace", L"layer VPFreeze", L"0", L"", L"pspace"});
  EXPECT_NEAR(shownLength(), 2 * kLine, 1e-3);
  EXPECT_TRUE(isModelPicked(kSecond));
  type({L"mspace", L"layer VPFreeze", L"Fences", L"", L"pspace"});
  EXPECT_NEAR(shownLength(), kLine, 1e-3);
}

TEST_F(LayoutViewports, ZoomToWhatTheyShow) {
  type({L"mspace", L"circle 10,0 1", L"layer VPFreeze", L"Walls", L""});
  KxGsView& view = drawing.view.surface.views.current();
  // With Walls frozen only the circle round 10,0 counts. Once thawed, the line from 0 to 60 moves
  // the middle to 30.
  kxedZoomExtents(&view);
  EXPECT_NEAR(view.target().x, 10, 1e-6);
  type({L"layer VPThaw", L"*", L""});
  kxedZoomExtents(&view);
  EXPECT_NEAR(view.target().x, 30, 1e-6);
}

TEST_F(LayoutViewports, AndThePaperHaveAxesOfTheirOwn) {
  // The second origin is given in the axes of the first, so the paper's origin goes to 5,5 and
  // then to 6,6. Going back a step later must lead to the paper's 5,5, although the model's axes
  // were set in between. The model tab shares the axes set inside the viewport.
  type({L"ucs 5,5", L"ucs 1,1", L"mspace", L"ucs 100,0", L"line 0,0 1,0", L""});
  EXPECT_EQ(newest<KxDbLine>()->startPoint(), (KxGePoint3d{100, 0, 0}));
  type({L"pspace", L"line 0,0 1,0", L"", L"ucs previous", L"line 0,0 2,0", L""});
  EXPECT_EQ(newest<KxDbLine>()->startPoint(), (KxGePoint3d{5, 5, 0}));
  type({L"model", L"line 0,0 1,0", L""});
  EXPECT_EQ(newest<KxDbLine>()->startPoint(), (KxGePoint3d{100, 0, 0}));
}

TEST_F(LayoutViewports, AreMadeFromInsideAnother) {
  // Once with corners typed and once broken off. Either way the user must be back in the model
  // afterwards.
  for (const wchar_t* corners : {L"mview 230,10 250,60", L"mview"}) {
    type({L"mspace", corners, L"!esc"});
    EXPECT_EQ(drawing.database->currentSpaceId(), drawing.database->modelSpaceId());
  }
}

TEST_F(LayoutViewports, TurnWithWhatTheyShow) {
  EXPECT_FALSE(isModelPicked({60, 75, 0}));
  // The turn about its centre makes the viewport 50 wide and 100 high, from 35 to 85 across. So
  // 60,75 now lies on the upright line, and 100,35 lies outside the frame.
  type({L"rotate 10,30", L"", L"60,35 90"});
  EXPECT_TRUE(isModelPicked({60, 75, 0}));
  EXPECT_FALSE(isModelPicked({100, 35, 0}));
  EXPECT_NEAR(shownLength(), 2 * kLine, 1e-3);
}

TEST_F(LayoutViewports, GoOnFromWhatTheyShowOnceTurned) {
  type({L"mspace"});
  const double height = drawing.view.surface.views.current().fieldHeight();
  type({L"pspace", L"rotate last", L"", L"170,35 90", L"mspace"});
  GsView& view = drawing.view.surface.views.current();
  EXPECT_NEAR(twistOf(view), M_PI / 2, 1e-9);
  // The scale stays and the viewport is now 100 high instead of 50, so the view takes in twice the
  // height.
  EXPECT_NEAR(view.fieldHeight(), 2 * height, 1e-6);
  view.dolly(1, 0, 0);
  // Carries the moved view over to the viewport. Twist and height must survive this and the return
  // to the paper.
  vrPropagateActiveViewChanges(&drawing.view.surface, drawing.database.get(), false, 0, true, false, nullptr);
  type({L"pspace"});
  EXPECT_NEAR(newest<KxDbViewport>()->twistAngle(), M_PI / 2, 1e-9);
  EXPECT_NEAR(newest<KxDbViewport>()->viewHeight(), 2 * height, 1e-6);
}

TEST_F(LayoutViewports, ShowTheModelWhereTheirFramesAreHidden) {
  type({L"layer make", L"Frames", L"", L"mview 10,70 110,120", L"layer set", L"0", L""});
  for (const wchar_t* hide : {L"layer off", L"layer freeze", L"layer vpfreeze"}) {
    type({hide, L"Frames", L""});
    // Hiding the frame's layer takes away the edge that could be picked at 10,95, but not the
    // model inside, and the frame still counts for the extents up to 120.
    EXPECT_NEAR(shownLength(), 3 * kLine, 1e-3) << text::toUtf8(hide);
    EXPECT_TRUE(isModelPicked({60, 95, 0})) << text::toUtf8(hide);
    EXPECT_TRUE(entityPathAt(*drawing.database, {10, 95, 0}).empty()) << text::toUtf8(hide);
    const Box all = drawing.database->state().extents.of(drawing.database->paperSpaceId(), {});
    EXPECT_NEAR(all.most.y, 120, 1e-9) << text::toUtf8(hide);
    // Undoes all three ways of hiding, whichever was used, so that the next pass starts with a
    // visible frame.
    type({L"layer on", L"Frames", L"", L"layer thaw", L"Frames", L"", L"layer vpthaw", L"Frames", L""});
  }
}

TEST_F(LayoutViewports, StayOnThePaperWhenItsOtherObjectsBecomeABlock) {
  type({L"line 0,0 5,0", L"", L"block", L"sheet", L"0,0", L"all", L""});
  EXPECT_NE(shown().find(L"2 viewports were left out."), std::wstring::npos);
  EXPECT_NEAR(shownLength(), 2 * kLine + 5, 1e-3);
  type({L"block", L"views", L"0,0", L"10,30", L""});
  // Picking only a viewport leaves nothing to make a block of: two viewports and the reference to
  // sheet remain.
  EXPECT_EQ(entityCount(), 3);
}

TEST_F(LayoutViewports, AreOnOrOff) {
  type({L"mview off", L"10,30", L""});
  EXPECT_FALSE(isModelPicked(kFirst));
  EXPECT_NEAR(shownLength(), kLine, 1e-3);
  // With all viewports off there is none to enter, so mspace leaves the user on the paper.
  type({L"mspace", L"pspace", L"mview off", L"all", L"", L"mspace"});
  EXPECT_EQ(drawing.database->currentSpaceId(), drawing.database->paperSpaceId());
  type({L"mview on", L"all", L"", L"mspace"});
  EXPECT_EQ(drawing.database->currentSpaceId(), drawing.database->modelSpaceId());
}

TEST_F(LayoutViewports, AreCutAlongAnObject) {
  // The viewport is picked at its left edge and the circle at its leftmost point, 40,35. Of the
  // line, the circle lets through its diameter of 40.
  type({L"circle 60,35 20", L"mview clip", L"", L"10,30", L"", L"40,35"});
  EXPECT_TRUE(isModelPicked(kFirst));
  EXPECT_FALSE(isModelPicked({20, 35, 0}));
  EXPECT_NEAR(shownLength(), kLine + 40, 0.1);
  // Also for who works inside.
  type({L"mspace"});
  host.variables.set(L"CVPORT", short{2});
  // These points are in the model, where one unit takes 100 / 63 on the paper. The point at 5
  // appears at 60 - 25 * 1.587, about 20.3, which is left of the circle's edge at 40.
  EXPECT_FALSE(entityPathAt(*drawing.database, {30, 0, 0}).empty());
  EXPECT_TRUE(entityPathAt(*drawing.database, {5, 0, 0}).empty());
  type({L"pspace", L"mview clip off", L"40,35", L""});
  EXPECT_TRUE(isModelPicked({20, 35, 0}));
}

// Whichever of them is picked.
TEST_F(LayoutViewports, GoTogetherWithTheirOutlines) {
  // Erases the second viewport first, because its place is needed for the pair that is moved and
  // copied by 100.
  type({L"erase 120,30", L"", L"circle 60,35 20", L"mview clip", L"", L"10,30", L"", L"40,35"});
  type({L"move 40,35", L"", L"0,0 100,0"});
  EXPECT_TRUE(isModelPicked({160, 35, 0}));
  type({L"stretch 190,60 130,10 0,0 -100,0"});
  EXPECT_TRUE(isModelPicked(kFirst));
  type({L"copy 40,35", L"", L"0,0 100,0"});
  EXPECT_TRUE(isModelPicked({160, 35, 0}));
  // Inside the copied frame but left of the copied circle, which begins at 140: the copy is cut by
  // an outline of its own.
  EXPECT_FALSE(isModelPicked({130, 35, 0}));
  type({L"mview off", L"40,35", L""});
  EXPECT_FALSE(isModelPicked(kFirst));
  type({L"block", L"frame", L"0,0", L"40,35", L""});
  // Two viewports and their two circles. Erasing one circle below takes its viewport along and
  // leaves two.
  EXPECT_EQ(entityCount(), 4) << shown();
  type({L"erase 40,35", L""});
  EXPECT_EQ(entityCount(), 2) << shown();
  type({L"line 0,0 5,0", L"", L"mview off", L"last", L""});
  EXPECT_NE(shown().find(L"No viewport was chosen."), std::wstring::npos);
}

TEST_F(LayoutViewports, StayWhereTheirOutlinesAreLockedAndTheOtherWayRound) {
  // Locks the outline's layer first and the viewport's second. Neither partner may be moved,
  // stretched or erased alone, so the pair must stay whole and the viewport cut.
  for (const wchar_t* locked : {L"Frames", L"Views"}) {
    type({L"erase all", L"", L"layer make", L"Views", L"", L"mview 10,10 110,60", L"layer make", L"Frames",
          L"", L"circle 60,35 20", L"mview clip", L"", L"10,30", L"", L"40,35", L"layer lock", locked, L""});
    type({L"move 40,35", L"", L"0,0 100,0", L"stretch 90,60 30,10 0,0 100,0", L"erase 40,35", L""});
    EXPECT_TRUE(isModelPicked(kFirst)) << text::toUtf8(shown());
    EXPECT_FALSE(isModelPicked({20, 35, 0})) << "it is cut no longer";
    EXPECT_EQ(entityCount(), 2);
    // Without this, the next pass could not clear the paper with its erase all.
    type({L"layer unlock", locked, L""});
  }
}

TEST_F(LayoutViewports, KeepTheirShapeWhenTheyAreTurnedByLessThanAQuarter) {
  type({L"rotate 10,30", L"", L"60,35 30"});
  EXPECT_TRUE(isModelPicked(kFirst));
  const double along = std::cos(M_PI / 6), up = std::sin(M_PI / 6);
  for (const double away : {-48, 48}) {
    // Follows the turned line to 43.2 from the centre, within its half length of about 47.6.
    EXPECT_TRUE(isModelPicked({60 + away * along * 0.9, 35 + away * up * 0.9, 0})) << away;
    // In the turned frame this point lies 24 from the long axis, still inside the half height of
    // 25, but the line no longer runs there.
    EXPECT_FALSE(isModelPicked({60 + away, 35, 0})) << away;
  }
  EXPECT_NEAR(shownLength(), 2 * kLine, 1e-3);
}

TEST_F(LayoutViewports, ShowTheModelFromEachSideAndThePaperFromAbove) {
  SurfaceViews& views = drawing.view.surface.views;
  // Taken before the commands run, as the state that the paper has to keep.
  const Camera paper(views.current());
  type({L"-view swiso"});
  host.variables.set(L"PERSPECTIVE", short{1});
  EXPECT_TRUE(Camera(views.current()).looksLike(paper));

  type({L"mspace"});
  const double height = views.current().fieldHeight();
  type({L"-view swiso"});
  host.variables.set(L"PERSPECTIVE", short{1});
  EXPECT_GT(views.current().position().z, height / 2);
  EXPECT_TRUE(views.current().isPerspective());
}

}  // namespace
