/*
 * Checks ZOOM, -PAN and NAVVCUBE by typing answers and comparing the centre and size of the view
 * that results. Most tests start from the view of the fixture, 400 units high around (300, 200),
 * and a line whose extents are known, so the expected numbers can be worked out by hand. Others
 * check what surrounds the view: earlier views, undo, the mark for unsaved changes, and viewports
 * in a layout.
 */
#include <random>

#include "host/kxcore/command_line.h"
#include "host/kxcore/documents.h"
#include "host/kxcore/variables.h"
#include "host/kxgs/camera.h"
#include "host/kxgs/camera_plane.h"
#include "host/kxgs/gs_view.h"
#include "host/view/drawing_view.h"
#include "kxbase/string.h"
#include "kxdb/block.h"
#include "kxdb/curves.h"
#include "kxdb/database.h"
#include "kxdb/layer.h"
#include "kxdb/viewport.h"
#include "tests/loaded/view/view_test.h"
#include "tests/support/random_numbers.h"

namespace {

class Zoom : public ViewTest {
 protected:
  // The line fills 60 x 20. At the proportions 1.5 its width decides, so its extents are shown 60
  // / 1.5 = 40 high around (30, 10).
  Zoom() { type({L"line 0,0 60,20", L""}); }

  void expectView(double x, double y, double height) const {
    EXPECT_NEAR(view.target().x, x, 1e-9);
    EXPECT_NEAR(view.target().y, y, 1e-9);
    EXPECT_NEAR(view.fieldHeight(), height, 1e-9);
    EXPECT_NEAR(view.fieldWidth(), height * 1.5, 1e-9);
  }
};

TEST_F(Zoom, ShowsWhatTheAnswersSayAndGoesBack) {
  // A factor with x counts from the present height, 400 / 2 = 200, and a plain one from the
  // limits, 297 / 2 = 148.5. With "l" the point is the lower left corner: 0,0 with height 40 and
  // width 60 has its centre at (30, 20). Words and factors that make no sense, such as "oops", "0"
  // or "-1x", are asked for again.
  const struct {
    std::initializer_list<const wchar_t*> steps;
    double x, y, height;
  } cases[] = {
      {{L"zoom 100,100 400,300"}, 250, 200, 200},
      {{L"zoom", L"w", L"oops", L"", L"100,100", L"no", L"@300,200"}, 250, 200, 200},
      {{L"zoom 2x"}, 300, 200, 200},
      {{L"zoom 2"}, 300, 200, 148.5},
      {{L"zoom 0.5XP"}, 300, 200, 800},
      {{L"zoom", L"x2", L"2xq", L"2xpp", L"0", L"-1x", L"4x"}, 300, 200, 100},
      {{L"zoom s 4x"}, 300, 200, 100},
      {{L"zoom", L"s", L"0", L"four", L"2.97"}, 300, 200, 100},
      {{L"zoom c 50,60 80"}, 50, 60, 80},
      {{L"zoom c 50,60 2x"}, 50, 60, 200},
      {{L"zoom c 50,60 2xp"}, 50, 60, 200},
      {{L"zoom l 0,0 40"}, 30, 20, 40},
      {{L"zoom l 0,0 2xp"}, 150, 100, 200},
      {{L"zoom e"}, 30, 10, 40},
      {{L"zoom", L"o", L"!pick 30,10", L""}, 30, 10, 40},
      {{L"zoom a"}, 210, 148.5, 297},
      {{L"zoom v"}, 210, 148.5, 297},
  };
  for (const auto& c : cases) {
    SCOPED_TRACE(text::toUtf8(*c.steps.begin()));
    type(c.steps);
    expectView(c.x, c.y, c.height);
    // Each case must leave exactly one earlier view, which brings back the start for the next.
    type({L"zoom p"});
    expectView(300, 200, 400);
  }
}

TEST_F(Zoom, LeavesTheViewWhenNothingIsAsked) {
  type({L"zoom c", L"", L""});
  type({L"zoom", L"!esc"});
  // A window without a size can't be shown and changes nothing.
  type({L"zoom 5,5 5,5"});
  type({L"zoom o", L""});
  type({L"zoom w 1,1", L"!status -5001"});
  expectView(300, 200, 400);
  EXPECT_EQ(drawing.view.switches, std::set<int>{6});
}

// However often the user asks for it.
TEST_F(Zoom, ThePictureThatIsShownAlreadyIsNoNewView) {
  // A crooked view makes the fitting work with rounded numbers, so that a repeated zoom might find
  // a view that differs in the last digits.
  view.setView({1 / 3.0, -40, 50.1}, {1 / 7.0, 20, 0.3}, {0.1, 0.2, 1}, 600, 400);
  vrPropagateActiveViewChanges(&drawing.view.surface, drawing.database.get(), false, 0, false, false,
                               nullptr);
  const Camera before(view);
  // The first zoom really changes the view. The five that follow must add no step to the journal
  // and leave the mark for changes at 0.
  type({L"zoom e"});
  kxdbSetDbmod(drawing.database.get(), 0);
  const std::size_t steps = drawing.database->state().journal.steps().size();
  for (int i = 0; i < 5; ++i) type({L"zoom e"});
  EXPECT_EQ(drawing.database->state().journal.steps().size(), steps);
  EXPECT_EQ(kxdbGetDbmod(drawing.database.get()), 0);
  // One step back passes over the repeated zooms and reaches the view before the first.
  type({L"zoom p"});
  expectSame(Camera(view), before);
  view.setView({300, 200, 3}, {300, 200, 0}, KxGeVector3d::kYAxis, 600, 400, KxGsView::kPerspective);
  const Camera near(view);
  type({L"zoom d", L"!pick 100,100", L"!esc"});
  expectSame(Camera(view), near);
  before.applyTo(view);
}

TEST_F(Zoom, GoesBackFromWhereUndoHasLed) {
  // The three zooms after the circle give heights of 15, 7.5 and 3.75, and a single undo takes
  // them back together to 30.
  type({L"zoom c 0,0 30", L"circle 0,0 1", L"zoom 2x", L"zoom 2x", L"zoom 2x", L"u"});
  expectView(0, 0, 30);
  // Redo brings back 3.75, and the view before that was 7.5.
  type({L"redo", L"zoom p"});
  expectView(0, 0, 7.5);
  // The earlier view is now counted from where the undo has led, not from the last zoom: the view
  // before "zoom c" is the fixture's. Behind it there is none.
  type({L"u", L"u", L"zoom p"});
  expectView(300, 200, 400);
  type({L"zoom p"});
  EXPECT_NE(shown().find(L"没有保存的上一个视图。"), std::wstring::npos);
}

TEST_F(Zoom, GoesBackFromANamedView) {
  // Restoring the named view counts as one more view, so the way back leads to height 5 and then
  // to 15.
  type({L"zoom c 0,0 30", L"-view save", L"Door", L"zoom 2x", L"zoom c 50,50 5", L"-view restore", L"Door"});
  expectView(0, 0, 30);
  type({L"zoom p"});
  expectView(50, 50, 5);
  type({L"zoom p"});
  expectView(0, 0, 15);
}

TEST_F(Zoom, SaysWhenThereIsNoEarlierView) {
  type({L"zoom p"});
  EXPECT_NE(shown().find(L"没有保存的上一个视图。"), std::wstring::npos);
}

TEST_F(Zoom, EnterZoomsWithTheMouse) {
  // A drag of 320 pixels downwards keeps the centre and makes the view 2.2 times as high.
  type({L"zoom", L"", L"!press 600 400", L"!release 600 720", L""});
  expectView(300, 200, 880);
}

TEST_F(Zoom, FollowsTheUsersCoordinatesAndATiltedView) {
  // The user's X runs along world Y, and his Y along world -X, from (100, 100). So (u, v) is the
  // world point (100 - v, 100 + u), and the window reaches from (100, 100) to (-200, 300): 300
  // wide, and so 200 high.
  drawing.database->setUcsorg({100, 100, 0});
  drawing.database->setUcsxdir(KxGeVector3d::kYAxis);
  drawing.database->setUcsydir(-KxGeVector3d::kXAxis);
  type({L"zoom 0,0 200,300"});
  expectView(-50, 200, 200);
  view.setView({100, -400, 500}, {100, 100, 0}, KxGeVector3d::kZAxis, 600, 400, KxGsView::kPerspective);
  type({L"zoom 10,-30 90,-70"});
  double most = 0;
  for (const KxGePoint3d& corner : {KxGePoint3d{130, 110, 0}, {170, 190, 0}}) {
    const KxGePoint3d at = view.projectionMatrix() * (view.viewingMatrix() * corner);
    most = std::max({most, std::abs(at.x), std::abs(at.y)});
  }
  // The corners are those of the window in world coordinates. In perspective they lie at different
  // depths, so the farther one comes only near the edge of the field.
  EXPECT_NEAR(most, 1, 0.2);
}

TEST_F(Zoom, HitsWhatItAimsAtFromEverySide) {
  RandomNumbers engine;
  std::uniform_real_distribution<double> any(-100, 100);
  const auto vector = [&] { return KxGeVector3d{any(engine), any(engine), any(engine)}; };
  // The ends of the fixture's line and of the one drawn next, which are the extremes of what is
  // shown.
  const std::vector<KxGePoint3d> ends{{0, 0, 0}, {60, 20, 0}, {40, 50, -70}, {-30, 10, 90}};
  type({L"line", L"40,50,-70", L"-30,10,90", L""});
  const auto inField = [&](const KxGePoint3d& point) {
    return view.projectionMatrix() * (view.viewingMatrix() * point);
  };
  // A parallel view shows also what lies behind the eye.
  const auto isShown = [&](const KxGePoint3d& point) {
    return !view.isPerspective() ||
           (view.viewingMatrix() * point).z < view.position().distanceTo(view.target());
  };
  for (int i = 0; i < 200; ++i) {
    const KxGePoint3d target = KxGePoint3d() + vector();
    const auto projection = i % 4 ? KxGsView::kPerspective : KxGsView::kParallel;
    // Keeps the eye and the up direction, so that each zoom of this round can start from the same
    // view.
    const auto look = [&, from = target + vector() * 4, up = vector()] {
      view.setView(from, target, up, 300, 200, projection);
    };
    for (const auto steps : {std::initializer_list<const wchar_t*>{L"zoom e"}, {L"zoom o all", L""}}) {
      look();
      type(steps);
      double most = 0;
      for (const KxGePoint3d& end : ends) {
        ASSERT_TRUE(isShown(end)) << i;
        most = std::max({most, std::abs(inField(end).x), std::abs(inField(end).y)});
      }
      // The field reaches from -1 to 1. A most of exactly 1 means that an end touches the edge and
      // none lies outside.
      ASSERT_NEAR(most, 1, 1e-9) << i;
    }
    const KxGePoint3d aim{40, 50, -70};
    look();
    // A point behind the eye in perspective has no place in the field to aim at.
    if (!isShown(aim)) continue;
    const KxGeVector3d up = view.viewingMatrix().inverse() * KxGeVector3d::kYAxis;
    type({L"zoom c 40,50,-70 30"});
    // With the point in the centre and a height of 30, the upper edge is 15 units above it. With
    // "l" below, the point is on the left edge, and the upper edge is 30 units above.
    ASSERT_NEAR(inField(aim).x, 0, 1e-9) << i;
    ASSERT_NEAR(inField(aim + up * 15).y, 1, 1e-9) << i;
    look();
    type({L"zoom l 40,50,-70 30"});
    ASSERT_NEAR(inField(aim).x, -1, 1e-9) << i;
    ASSERT_NEAR(inField(aim + up * 30).y, 1, 1e-9) << i;
  }
}

TEST_F(Zoom, LeavesNoStepBehindWhenItIsCancelled) {
  // The cancelled zoom stands between undo and redo. If it left a step, the second circle couldn't
  // be redone and the count would be 2.
  type({L"circle 5,5 3", L"circle 50,5 3", L"u", L"zoom", L"!esc", L"redo"});
  EXPECT_EQ(entityCount(), 3);
  // There is no earlier view, so neither zoom leaves a step, and the undo takes back the circle.
  type({L"zoom", L"!esc", L"zoom p", L"u"});
  EXPECT_EQ(entityCount(), 2);
  kxdbSetDbmod(drawing.database.get(), 0);
  type({L"zoom e", L"u", L"zoom", L"!esc"});
  EXPECT_EQ(kxdbGetDbmod(drawing.database.get()), 0) << "it is as it was";
  kxdbSetDbmod(drawing.database.get(), 0);
  type({L"zoom", L"!esc"});
  EXPECT_EQ(kxdbGetDbmod(drawing.database.get()), 0);
}

TEST_F(Zoom, SeesEachChangeOfTheDrawing) {
  const auto expectHeight = [&](double height) {
    type({L"zoom e"});
    EXPECT_NEAR(view.fieldHeight(), height, 1e-9);
  };
  expectHeight(40);
  type({L"line 0,0 120,20", L""});
  expectHeight(80);
  // The first undo takes back the zoom, the second the line of 120 units.
  type({L"u", L"u"});
  expectHeight(40);
  type({L"redo"});
  expectHeight(80);
  // The layer is changed past the commands. Nothing visible is left then, and the extents fall
  // back to the limits, 297 high.
  KxDbObjectPointer<KxDbLayerTableRecord>(drawing.database->clayer(), KxDb::kForWrite)->setIsOff(true);
  expectHeight(297);
}

TEST_F(Zoom, DynamicShowsTheWholeBoxInATwistedView) {
  for (const KxGeVector3d& up : {KxGeVector3d{0.3, 1, 0}, {-0.3, 1, 0}, {1, 0.1, 0}, {1, 1, 0}}) {
    view.setView({300, 200, 1}, {300, 200, 0}, up, 600, 400);
    type({L"zoom d", L"!pick 100,100", L""});
    // The corners of the first box that is drawn must stay in the field, whichever way the view is
    // twisted.
    for (const KxGePoint3d& corner : drawing.view.dragged.at(0).points) {
      const KxGePoint3d at = view.projectionMatrix() * (view.viewingMatrix() * corner);
      EXPECT_LE(std::max(std::abs(at.x), std::abs(at.y)), 1 + 1e-9);
    }
  }
}

TEST_F(Zoom, DynamicMovesAndSizesABox) {
  type({L"zoom d", L""});
  // The limits fill 0.95 of the height that is shown, about 312.6, and the box takes 0.48 of that,
  // about 150.1.
  const double height = 297 / 0.95 * 0.48;
  expectView(210, 148.5, height);
  type({L"zoom p", L"zoom d", L"!move 600 400", L"!pick 100,100", L"!pick 160,50", L""});
  // The first pick puts the centre of the box at 100, which fixes the left edge at half the width
  // before it, about -12.5. The right edge then follows the cursor to 160.
  const double left = 100 - height * 0.75;
  // The height follows the width one step late.
  const double width = 160 - left;
  // The lower edge is still at 50 less half the old height. Half the new height is width / 3,
  // which puts the centre at about (73.7, 32.5) and the height at about 115.
  expectView(left + width / 2, 50 - height / 2 + width / 3, width / 1.5);
  EXPECT_EQ(drawing.view.dragged.size(), 3u);
}

TEST_F(Zoom, DynamicGivesTheViewBackOnEscAndKeepsAWidth) {
  const Camera before(view);
  type({L"zoom d", L"!pick 100,100", L"!press 900 100", L"!move 3 3", L"!esc"});
  expectSame(Camera(view), before);
  type({L"zoom d", L"!move 600 400", L"!press 600 400", L"!esc"});
  const double width = 297 * 1.5 / 0.95 * 0.48;
  // The second pick lies on the fixed left edge and would make the box 0 wide, so it keeps the
  // width it had. All digits are written, as a rounded number would miss the edge.
  type({L"zoom d", L"!pick 100,100", text::format(L"!pick %.17g,100", 100 - width / 2).c_str(), L""});
  EXPECT_NEAR(view.fieldWidth(), width, 1e-6);
}

class LayoutZoom : public ViewTest {
 protected:
  LayoutZoom() {
    const KxDbObjectPointer<KxDbBlockTableRecord> paper(drawing.database->paperSpaceId(), KxDb::kForWrite);
    // The viewport is in place, 60 paper units high and locked, before the layout is turned on.
    const KxDbObjectPointer<KxDbViewport> viewport(new KxDbViewport);
    paper->appendKxDbEntity(viewport.get());
    viewport->setNumber(2);
    viewport->setWidth(90);
    viewport->setHeight(60);
    viewport->setIsLocked(true);
    drawing.database->setTilemode(false);
  }
};

TEST_F(LayoutZoom, CountsFromThePaperInAViewport) {
  host.variables.set(L"CVPORT", short{2});
  GsView& shown = drawing.view.surface.views.current();
  // With xp the height counts from the paper: 60 / 2 = 30, and 60 / 4 = 15 below.
  type({L"zoom l 0,0 2xp"});
  EXPECT_NEAR(shown.fieldHeight(), 30, 1e-9);
  type({L"zoom 4xp"});
  EXPECT_NEAR(shown.fieldHeight(), 15, 1e-9);
  // The command could zoom in spite of the lock, but zooming at a pixel is refused afterwards, and
  // the view of the model hasn't moved.
  EXPECT_FALSE(drawing.view.surface.zoomAtPixel({0, 0}, 2, 0)) << "the viewport is locked again";
  EXPECT_EQ(view.fieldHeight(), 400);
}

TEST_F(Zoom, PansByADisplacement) {
  // The drawing moves by (10, 20), so the centre of the view goes the other way, to (290, 180).
  type({L"-pan 10,20", L""});
  expectView(290, 180, 400);
  // Here two points are given, and the displacement between them is (-5, 5). Answers that aren't
  // points are asked for again.
  type({L"-pan", L"", L"what", L"10,20", L"no", L"@-5,5"});
  expectView(295, 175, 400);
  type({L"-pan 1,1", L"!esc"});
  type({L"-pan", L"!status -5001"});
  expectView(295, 175, 400);
  // For a script PAN asks for points as -PAN does.
  host.commandLine.startedBy = StartedBy::Script;
  type({L"pan 5,0", L""});
  expectView(290, 175, 400);
}

class ViewCube : public ViewTest {
 protected:
  void expect(short isOn, short display) const {
    EXPECT_EQ(host.variables.integer(L"NCMODE"), isOn);
    EXPECT_EQ(host.variables.integer(L"NAVVCUBEDISPLAY"), display);
  }
};

// The two kinds of view are kept apart in one value: switching off leaves 1 in the first kind and
// 2 in mode 3, and 3 means both are on.
TEST_F(ViewCube, IsSwitchedForTheKindOfViewThatIsShown) {
  type({L"navvcube", L""});
  type({L"navvcube on"});
  expect(1, 3);
  type({L"navvcube off"});
  expect(0, 1);
  type({L"navvcube 1"});
  expect(1, 3);
  view.setMode(3);
  type({L"navvcube of"});
  expect(0, 2);
  drawing.database->setTilemode(false);
  type({L"navvcube"});
  EXPECT_NE(shown().find(L"Navicube在图纸空间中不可用。"), std::wstring::npos);
}

TEST_F(Zoom, LeavesTheLastPointToTheCommandThatItRunsInside) {
  // The centre 500,500 belongs to the zoom. @10,0 must still count from 7,7 and end at 17,7.
  type({L"line", L"7,7", L"'zoom", L"c", L"500,500", L"100", L"@10,0", L""});
  const auto line = newest<KxDbLine>();
  EXPECT_EQ(line->endPoint(), (KxGePoint3d{17, 7, 0}));
}

// Nobody sees how far away a parallel view's target is, until he looks from elsewhere.
TEST_F(Zoom, WhatWasShownStaysInSight) {
  type({L"line 24,16,0 0,0,4", L""});
  const std::initializer_list<const wchar_t*> cases[] = {{L"-view TOP"},
                                                         {L"-view NEISO"},
                                                         {L"perspective 1"},
                                                         {L"dview all", L"", L"camera", L"30", L"-45", L"x"}};
  for (const auto& next : cases) {
    SCOPED_TRACE(text::toUtf8(*next.begin()));
    // Each case starts from the same fitted parallel view, so that what is lost from sight is lost
    // by the next command.
    type({L"perspective 0", L"-view SWISO", L"zoom e"});
    type(next);
    for (const KxGePoint3d& end : {KxGePoint3d{0, 0, 4}, KxGePoint3d{60, 20, 0}}) {
      const KxGeMatrix3d toDevice = view.worldToDeviceMatrix();
      EXPECT_TRUE(isBeforeCamera(toDevice, end));
      const KxGePoint3d pixel = toDevice * end;
      // The ends may leave the picture, but by no more than half of the distance from its centre
      // to its edge: 900 for 600 pixels, and 600 for 400.
      EXPECT_LT(std::abs(pixel.x - 600), 900);
      EXPECT_LT(std::abs(pixel.y - 400), 600);
    }
  }
  // The sight runs along the plane on which one draws.
  type({L"perspective 0", L"-view FRONT", L"zoom e", L"circle", L"!press 600 400", L"1"});
  // The press alone can't tell the depth. It must be among what is drawn, whose y goes from 0 to
  // 20.
  EXPECT_NEAR(newest<KxDbCircle>()->center().y, 10, 10);
}

}  // namespace
