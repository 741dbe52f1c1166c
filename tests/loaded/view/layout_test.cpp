/*
 * Checks how the paper of a layout, the viewports on it and the model seen through them work
 * together. The tests enter a viewport with MSPACE and go back with PSPACE, then compare cameras,
 * fields and scales after zooming, panning, undoing, saving or resizing. CVPORT tells where the
 * user is: 1 on the paper, 2 and up in a viewport. Much of the arithmetic relies on a viewport's
 * field having the proportions of its frame.
 */
#include "kxdb/layout.h"
#include "afx/wnd.h"
#include "host/kxcore/documents.h"
#include "host/kxcore/variables.h"
#include "host/kxdb/drawings.h"
#include "host/kxgi/picture.h"
#include "host/view/drawing_view.h"
#include "host/view/seen_space.h"
#include "kxdb/block.h"
#include "kxdb/curves.h"
#include "kxdb/viewport.h"
#include "platform/machine/machine.h"
#include "platform/machine/transcript.h"
#include "tests/loaded/view/view_test.h"

namespace {

class Layouts : public ViewTest {
 protected:
  SurfaceViews& views = drawing.view.surface.views;

  int countIn(KxDbObjectId space) const {
    return KxDbObjectPointer<KxDbBlockTableRecord>(space)->entityIds().length();
  }
  // Gives coordinates in which the edges of the field lie at -1 and 1, whatever its size.
  static KxGePoint3d inField(const GsView& shown, const KxGePoint3d& point) {
    return shown.projectionMatrix() * (shown.viewingMatrix() * point);
  }
  // The variable has to hold a short; std::get throws for another type.
  short cvport() const { return std::get<short>(*host.variables.get(L"CVPORT")); }
};

TEST_F(Layouts, FirstShowThePaper) {
  type({L"layout"});
  EXPECT_EQ(cvport(), 1);
  EXPECT_NEAR(views.current().target().x, 210, 1e-9);
  EXPECT_NEAR(views.current().fieldHeight(), 297, 1e-9);
  // The height of the paper fills the view, and the width follows from the window's proportions of
  // 3 to 2, which makes 445.5.
  EXPECT_NEAR(views.current().fieldWidth(), 297 * 1.5, 1e-9);
}

// Through a viewport the user works on the model.
TEST_F(Layouts, AViewportLeadsToTheModel) {
  type({L"line 1000,1000 1100,1020", L"", L"layout", L"line 5,5 9,9", L"", L"mview 10,10 110,60", L"mspace"});
  EXPECT_EQ(cvport(), 2);
  const GsView& seen = views.current();
  // The new viewport shows the model with a margin: the line is 100 wide and the field 105, so its
  // right end lies at 100 / 105 of the way from the middle to the edge.
  EXPECT_NEAR(inField(seen, {1100, 1020, 0}).x, 1 / 1.05, 1e-9);
  type({L"zoom e", L"line 1010,1010 1020,1015", L""});
  EXPECT_EQ(countIn(drawing.database->modelSpaceId()), 2);
  // The line at 5,5 and the viewport itself. The line drawn after MSPACE went into the model.
  EXPECT_EQ(countIn(drawing.database->paperSpaceId()), 2);
  // ZOOM E leaves no margin, so the end of the line touches the edge.
  EXPECT_NEAR(inField(seen, {1100, 1020, 0}).x, 1, 1e-9);
  // The middle of the first line. If the orbit turned about another point, this one would shift in
  // the coordinates of the view.
  const KxGePoint3d centre{1050, 1010, 0}, before = seen.viewingMatrix() * centre;
  type({L"3dorbit", L"!press 200 600", L"!release 220 500", L""});
  EXPECT_NEAR(before.distanceTo(seen.viewingMatrix() * centre), 0, 1e-9) << "the orbit turns about the model";
  // On the paper ERASE takes the viewport too, which is why MSPACE is refused further down.
  type({L"pspace", L"erase all", L""});
  EXPECT_EQ(countIn(drawing.database->modelSpaceId()), 2);
  EXPECT_EQ(countIn(drawing.database->paperSpaceId()), 0);
  EXPECT_EQ(cvport(), 1);
  type({L"mspace"});
  EXPECT_NE(shown().find(L"has no viewport"), std::wstring::npos);
}

TEST_F(Layouts, ViewportsKeepWhatTheyShow) {
  // The paper is zoomed and the second viewport is both zoomed and turned, so that a camera which
  // came back as a default would be noticed.
  type({L"line 0,0 60,20", L"", L"layout", L"zoom 2x", L"mview 10,10 110,60", L"mview 120,10 200,60",
        L"mspace", L"zoom c 30,10 7", L"3dorbit", L"!press 200 600", L"!release 260 500", L""});
  EXPECT_EQ(cvport(), 3);
  const Camera second(views.current());
  type({L"pspace"});
  const Camera paper(views.current());
  ASSERT_EQ(drawing.database->saveAs(L"C:\\kept.kxd"), Kstx::eOk);
  auto again = std::make_unique<KxDbDatabase>(false);
  ASSERT_EQ(again->readDwgFile(L"C:\\kept.kxd"), Kstx::eOk);
  // The commands typed from here on go to the opened drawing.
  Document& opened = host.documents.add(L"kept.kxd", std::move(again));
  expectSame(Camera(opened.view.surface.views.current()), paper);
  type({L"mspace"});
  expectSame(Camera(opened.view.surface.views.current()), second);
  type({L"zoom 3x"});
  // Undoing the first zoom must lead back to the camera read from the file and not to a default
  // one.
  opened.database->state().journal.undo();
  expectSame(Camera(opened.view.surface.views.current()), second);
}

TEST_F(Layouts, ALockedLayerKeepsAViewportInItsPlaceButNotWhatItShows) {
  // Layer 0 is current when MVIEW runs, so the viewport lies on the layer that is then locked.
  type({L"-layer make Tower", L"", L"-layer set 0", L"", L"layout", L"mview 10,10 110,60", L"-layer lock 0",
        L"", L"mspace", L"zoom 0,0 8,4", L"-layer vpfreeze Tower", L"", L"pspace", L"move 10,20", L"",
        L"0,0 50,0"});
  const auto* viewport = liveObject<KxDbViewport>(newest());
  // The window 8 by 4 has the proportions of the 100 by 50 viewport, so its height is taken as it
  // is.
  EXPECT_EQ(viewport->viewHeight(), 4) << shown();
  EXPECT_EQ(viewport->getFrozenLayerList().length(), 1) << shown();
  // The middle of 10 and 110. Had MOVE been able to take the viewport, this would be 110.
  EXPECT_EQ(viewport->centerPoint().x, 60) << shown();
}

// The window on the paper is no whole number of pixels high and wide.
TEST_F(Layouts, KeepTheScaleOfAViewportThatIsPanned) {
  type({L"line 0,0 60,20", L"", L"layout"});
  // Takes the last viewport on the paper; other objects don't open as a KxDbViewport and are
  // passed over.
  const auto height = [&] {
    KxDbObjectId last;
    for (const KxDbObjectId& id :
         KxDbObjectPointer<KxDbBlockTableRecord>(drawing.database->paperSpaceId())->entityIds())
      if (KxDbObjectPointer<KxDbViewport>(id)) last = id;
    return KxDbObjectPointer<KxDbViewport>(last)->viewHeight();
  };
  Journal& journal = drawing.database->state().journal;
  for (const wchar_t* corner : {L"113.3,61.7", L"61.7,113.3", L"80.3,60.9", L"43.3,30.1", L"60.5,43.7"}) {
    type({L"pspace", L"erase all", L"", L"mview 10,10", corner, L"mspace", L"zoom c 30,10 5100"});
    const double set = height();
    // Three rounds, so that an error from rounding to pixels would add up. Undo and redo have to
    // bring back the same height as well.
    for (int i = 0; i < 3; ++i) {
      type({L"rtpan", L"!press 200 600", L"!release 210 590", L""});
      journal.undo();
      journal.redo();
      EXPECT_NEAR(height() / set, 1, 1e-9) << text::toUtf8(corner) << " " << i;
    }
  }
}

// While a filter sees to the view in which it works.
TEST_F(Layouts, KeepTheirScaleWhenTheWindowGetsAnotherSize) {
  type({L"layout", L"mview 10,10 110,60", L"mspace"});
  // Pixels for one unit along the view's own right and up directions. Pixel rows count downwards,
  // hence the reversed difference for y.
  const auto scale = [](const GsView& shown) {
    KxGsPixelRect place;
    shown.getViewport(place);
    const KxGeMatrix3d matrix = shown.worldToDeviceMatrix();
    const KxGePoint3d at = matrix * shown.target();
    const KxGeMatrix3d toWorld = shown.viewingMatrix().inverse();
    return KxGePoint2d{(matrix * (shown.target() + toWorld * KxGeVector3d::kXAxis)).x - at.x,
                       at.y - (matrix * (shown.target() + toWorld * KxGeVector3d::kYAxis)).y};
  };
  for (const wchar_t* where : {L"mspace", L"pspace", L"model"}) {
    // Taken before the view is entered and the window resized, so both changes of size are covered
    // by the comparison.
    const KxGePoint2d paper = scale(views.ofPaper()), model = scale(views.ofModel());
    type({where});
    MoveWindow(drawing.view.viewWindow(), 0, 0, 1100, 450, TRUE);
    // The lambda captures nothing because SetTimer wants a plain function pointer.
    const auto resize = [](HWND window, UINT, std::uintptr_t, DWORD) {
      MoveWindow(window, 0, 0, 900, 700, TRUE);
    };
    SetTimer(drawing.view.viewWindow(), 1, 10, resize);
    // The timer of 10 ms fires during the wait of 20, so the window changes its size while RTZOOM
    // is still running.
    type({L"rtzoom", L"!wait 20", L""});
    KillTimer(drawing.view.viewWindow(), 1);
    for (const auto& [now, before] :
         {std::pair(scale(views.ofPaper()), paper), {scale(views.ofModel()), model}}) {
      EXPECT_NEAR(now.x, before.x, 1e-9) << text::toUtf8(where);
      EXPECT_NEAR(now.y, before.y, 1e-9) << text::toUtf8(where);
    }
  }
}

// A viewport then lies far outside of the window, or takes no pixel of it, and keeps what it shows.
TEST_F(Layouts, TakeAnyZoomOfThePaper) {
  type({L"line 0,0 60,20", L"", L"layout", L"mview 10,10 110,60", L"mspace", L"zoom e"});
  const Camera seen(views.current());
  for (int exponent = -30; exponent <= 30; exponent += 3) {
    const std::wstring zoom = text::format(L"zoom 4e%dx", exponent);
    // The window 0,0 297,210 gives each factor, from 4e-30 to 4e30, the same start. The zoom
    // inside the viewport is undone at once, and that too must restore the field at such a scale.
    type({L"pspace", L"zoom 0,0 297,210", zoom.c_str(), L"mspace", L"zoom 2x", L"u"});
    type({L"pspace", L"zoom 0,0 297,210", L"mspace"});
    EXPECT_NEAR(views.current().fieldHeight() / seen.fieldHeight, 1, 1e-9) << exponent;
    // The viewport is 100 by 50, so its field stays twice as wide as high.
    EXPECT_NEAR(views.current().fieldWidth() / views.current().fieldHeight(), 2, 1e-9) << exponent;
  }
}

// However many pixels these take.
TEST_F(Layouts, KeepTheScaleOfNamedViewsInViewportsOfOneSize) {
  // At .01xp a unit of the model takes a hundredth of one on the paper, so the height of 80 shows
  // 8000. The view is saved with that height.
  type({L"layout", L"mview 10,10 110,90", L"mview 110,10 210,90", L"mspace", L"zoom .01xp",
        L"-view save Plan"});
  for (const wchar_t* paper : {L"zoom e", L"zoom .77x", L"zoom 3x"})
    for (const short viewport : {2, 3}) {
      type({L"pspace", paper, L"mspace"});
      host.variables.set(L"CVPORT", viewport);
      // ZOOM first moves away from the saved height, so that a restore without effect would be
      // noticed.
      type({L"zoom 2x", L"-view restore Plan"});
      EXPECT_NEAR(views.current().fieldHeight(), 8000, 1e-6) << text::toUtf8(paper) << " " << viewport;
    }
}

// On the paper, and for who works inside.
TEST_F(Layouts, ShowWhatLiesOnTheEdgesOfTheirViewports) {
  // Adds up the lines that are drawn for the current view. An edge of the rectangle lost or cut
  // off at the frame would make the sum too short.
  const auto shownLength = [&] {
    Picture picture(views.current());
    drawSeen(picture, views, *drawing.database);
    double length = 0;
    for (const Picture::Element& element : picture.elements())
      if (element.shape == Picture::Element::Line)
        length += element.points.front().distanceTo(element.points.back());
    return length;
  };
  type({L"line 0,0 60,0 60,45 0,45 close", L"layout"});
  for (const wchar_t* corner : {L"90,70", L"113.3,61.7", L"61.7,113.3", L"80.3,60.9", L"43.3,30.1"}) {
    type({L"pspace", L"erase all", L"", L"mview 10,10", corner});
    const KxDbObjectId viewport = newest();
    type({L"mspace", L"zoom e"});
    // The outline is 60 + 45 + 60 + 45 = 210 long, and ZOOM E puts edges of it right onto the
    // frame.
    EXPECT_NEAR(shownLength(), 210, 1e-3) << text::toUtf8(corner);
    host.machine.transcript.clear();
    type({L"select crossing -10,-10 100,100", L""});
    EXPECT_NE(shown().find(L"4 found"), std::wstring::npos) << text::toUtf8(corner);
    type({L"pspace"});
    const double scale = KxDbObjectPointer<KxDbViewport>(viewport)->customScale();
    // On the paper the same lines are measured in paper units, so the length is multiplied by the
    // viewport's scale.
    EXPECT_NEAR(shownLength(), 210 * scale, 1e-3) << text::toUtf8(corner);
  }
}

TEST_F(Layouts, APressGoesIntoTheViewportUnderIt) {
  type({L"line 0,0 60,20", L"", L"layout", L"mview 10,10 110,60", L"mview 120,10 200,60"});
  // Stays valid for the whole test, since nothing below zooms or pans the paper.
  const KxGeMatrix3d toPixel = views.ofPaper().worldToDeviceMatrix();
  const auto press = [&](double x, double y) {
    const KxGePoint3d at = toPixel * KxGePoint3d{x, y, 0};
    user({text::format(L"!press %d %d", int(at.x), int(at.y)).c_str(), L"!release 1 1"});
  };
  press(50, 50);
  type({});
  EXPECT_EQ(cvport(), 1) << "on the paper viewports are objects";
  type({L"mspace"});
  press(150, 50);
  type({});
  EXPECT_EQ(cvport(), 3);
  // This point lies outside both viewports, so the user stays in the one entered before.
  press(300, 200);
  type({});
  EXPECT_EQ(cvport(), 3);
}

}  // namespace
