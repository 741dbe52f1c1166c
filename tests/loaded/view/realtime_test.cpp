/*
 * Drives the realtime pan and zoom commands with scripted mouse and key input and checks which
 * world point ends up under the cursor and how large the field is. Many tests repeat this for the
 * list from cameras(), applying each camera before the script runs. The starting view shows 600 x
 * 400 units on 1200 x 800 pixels around (300, 200, 0), so 100 pixels are 50 units. Others cover
 * the menu, undo, saving, resizing, use by other modules and a document that lacks parts of its
 * view.
 */
#include <random>

#include "host/frame/host_window.h"
#include "host/kxcore/document_context.h"
#include "host/kxcore/documents.h"
#include "host/kxcore/editor.h"
#include "host/kxcore/variables.h"
#include "host/kxdb/drawing_state.h"
#include "host/view/drawing_view.h"
#include "kxcore/editor.h"
#include "platform/machine/machine.h"
#include "platform/machine/windows.h"
#include "platform/user/user.h"
#include "strings/format.h"
#include "tests/loaded/view/view_test.h"
#include "tests/support/random_numbers.h"
#include "win/time.h"

namespace {

// The cameras that the mouse must get along with.
std::vector<Camera> cameras(GsView& view) {
  // The view as it stands comes first, followed by 2 targets x 3 directions x 2 projections, 13 in
  // all. The loop leaves the view at the last of them, so callers must apply each camera before
  // using it.
  std::vector<Camera> all = {Camera(view)};
  const KxGePoint3d targets[] = {{0, 0, 0}, {5000, -3000, 200}};
  for (const KxGePoint3d& target : targets)
    for (const KxGeVector3d& from : {KxGeVector3d{0, 0, 900}, {300, -400, 500}, {-1, 700, -2}})
      for (const auto projection : {KxGsView::kParallel, KxGsView::kPerspective}) {
        // The up vector is slanted and parallel to none of the directions. 750 x 500 keeps the
        // window's ratio of 1.5.
        view.setView(target + from, target, {0.2, 1, 0.3}, 750, 500, projection);
        all.emplace_back(view);
      }
  return all;
}

class Realtime : public ViewTest {};

TEST_F(Realtime, PanningKeepsThePressedPointUnderTheCursorAtAnyCamera) {
  for (const Camera& camera : cameras(view)) {
    camera.applyTo(view);
    const KxGePoint3d pressed = worldAt(300, 250);
    // The wheel turns in the middle of the drag, so the pan must allow for a scale that changes
    // after the press.
    type(
        {L"rtpan", L"!press 300 250", L"!wheel 1", L"!move 700 90", L"!wheel -2", L"!release 1100 777", L""});
    expectUnder(1100, 777, pressed);
    // The pressed point is now at 1100 777. Taking it up there with the middle button must carry
    // the same point on to 20 30.
    type({L"rtpan", L"!mpress 1100 777", L"!move 700 90", L"!wheel 1", L"!mrelease 20 30", L"!key space"});
    expectUnder(20, 30, pressed);
  }
  // Each command leaves one earlier view, however many moves and wheel turns it had: two for each
  // of the 13 cameras.
  EXPECT_EQ(view.previous.size(), 2 * 13u);
}

// The tool window belongs to the frame and lies outside the view, hence the negative coordinates
// of the click. Once it is closed, the command must still hear the keyboard.
TEST_F(Realtime, KeysGoToTheDrawingAgainOnceAnotherWindowIsClosed) {
  const HWND tool = host.machine.windows.create(
      {.parent = host.frame.handle(), .style = WS_VISIBLE, .place = {0, 0, 9, 9}});
  type({L"rtpan", L"!press -18 -58", L"!release -18 -58", L"!close", L""});
  EXPECT_FALSE(IsWindow(tool));
}

TEST_F(Realtime, TheWheelKeepsThePointUnderTheCursorAtAnyCamera) {
  for (const Camera& camera : cameras(view)) {
    camera.applyTo(view);
    const KxGePoint3d under = worldAt(150, 640);
    type({L"rtzoom", L"!move 150 640", L"!wheel 1", L"!wheel 1", L"!wheel 1", L"!wheel -1", L""});
    expectUnder(150, 640, under);
    // Three turns in and one out leave two steps of 1.5, and 1.5 * 1.5 = 2.25.
    EXPECT_NEAR(view.fieldHeight(), camera.fieldHeight / 2.25, 1e-9);
    // Reverses the wheel, so the same direction now widens the field, from 1/2.25 to 1/1.5 of the
    // start. It is set back below, or the next camera would zoom the wrong way.
    host.variables.set(L"ZOOMWHEEL", short{1});
    type({L"rtzoom", L"!wheel 2", L""});
    EXPECT_NEAR(view.fieldHeight(), camera.fieldHeight / 1.5, 1e-9);
    host.variables.set(L"ZOOMWHEEL", short{0});
  }
}

TEST_F(Realtime, ADragBackToItsStartGivesTheViewAtThePress) {
  for (const Camera& camera : cameras(view)) {
    for (const wchar_t* command : {L"rtpan", L"rtzoom"}) {
      camera.applyTo(view);
      type({command, L"!press 300 250", L"!move 700 90", L"!move 10 800", L"!release 300 250", L""});
      expectSame(Camera(view), camera);
    }
  }
}

// 320 pixels down are 0.8 of half the height, which gives a factor of 1 + 1.5 * 0.8 = 2.2 and a
// height of 880. The step aside to 601 must not count. The same way up divides by 2.2 and returns
// to 400.
TEST_F(Realtime, TheZoomDependsOnlyOnThePressAndTheCursor) {
  type({L"rtzoom", L"!press 600 400", L"!move 600 720", L"!move 601 720", L"!release 600 720", L""});
  EXPECT_NEAR(view.fieldHeight(), 400 * (1 + 1.5 * 0.8), 1e-9);
  type({L"rtzoom", L"!press 600 400", L"!release 600 80", L""});
  EXPECT_NEAR(view.fieldHeight(), 400, 1e-9);
  EXPECT_EQ(view.target(), (KxGePoint3d{300, 200, 0}));
}

TEST_F(Realtime, TenThousandRandomDragsNeitherDriftNorLeaveTheNumbers) {
  RandomNumbers engine;
  std::uniform_int_distribution<int> x(-200, 1400), y(-200, 1000);
  const auto step = [&](const wchar_t* verb) {
    host.machine.user.does(text::format(L"!%s %d %d", verb, x(engine), y(engine)));
  };
  const double plane = view.target().z;
  for (const wchar_t* command : {L"rtpan", L"rtzoom"}) {
    user({command});
    for (int i = 0; i < 10'000; ++i) {
      step(L"press");
      step(L"move");
      step(L"release");
    }
    type({L""});
    const Camera camera(view);
    // Thousands of zooms could run a size to zero or infinity if nothing bounded it. The distance
    // and the ratio must stay as well, since neither command is meant to touch them.
    for (const double value : {camera.target.x, camera.target.y, camera.fieldWidth, camera.fieldHeight})
      EXPECT_TRUE(std::isfinite(value));
    EXPECT_NEAR(camera.target.z, plane, 1e-9);
    EXPECT_NEAR(camera.position.distanceTo(camera.target), 1, 1e-9);
    EXPECT_NEAR(camera.fieldWidth / camera.fieldHeight, 1.5, 1e-9);
  }
}

TEST_F(Realtime, ShiftPansAlongTheLongerWay) {
  // With 100 pixels each way, x wins the tie and y stays at 200. With 99 against 100, y is the
  // longer way and the target rises by 50.
  type({L"rtpan", L"!press 600 400", L"!release shift+700 500", L""});
  EXPECT_NEAR(view.target().x, 250, 1e-9);
  EXPECT_NEAR(view.target().y, 200, 1e-9);
  type({L"rtpan", L"!press 600 400", L"!release shift+699 500", L""});
  EXPECT_NEAR(view.target().y, 250, 1e-9);
}

TEST_F(Realtime, TheMenuSwitchesAndLeaves) {
  // The final band of 600 x 400 pixels halves a height of 400. It gives 200 only if the earlier
  // zoom was taken back and the small band of 39 pixels changed nothing.
  type({L"rtpan", L"!rpress 10 10", L"!click 5038", L"!press 600 400", L"!release 600 500", L"!rpress 10 10",
        L"!click 5041", L"!rpress 10 10", L"!click 5040", L"!press 100 100", L"!release 139 139",
        L"!press 300 200", L"!release 900 600", L"!rpress 9 9", L"!click 5036"});
  const std::wstring menus = shown();
  EXPECT_LT(menus.find(L"5037: 平移 (checked)"), menus.find(L"5038: 缩放 (checked)"));
  EXPECT_NEAR(view.fieldHeight(), 200, 1e-9);
  EXPECT_NEAR(view.fieldWidth(), 300, 1e-9);
}

TEST_F(Realtime, TheMenuLeavesWithTheButtonHeld) {
  // The command ends without the button's release, so it must give up the mouse capture itself.
  type({L"rtpan", L"!press 600 400", L"!rpress 10 10", L"!click 5036"});
  EXPECT_EQ(GetCapture(), nullptr);
}

TEST_F(Realtime, TheMenuDoesNothingOnceTheLoopHasEnded) {
  // Esc arrives while the menu is open, and the item is chosen afterwards. It must not start a pan
  // that no loop would end.
  type({L"rtzoom", L"!rpress 10 10", L"!keydown esc", L"!click 5037"});
  EXPECT_EQ(host.machine.ledger.count(L"pan mode"), 0);
}

TEST_F(Realtime, TheMenuStartsTheOrbitInItsPlace) {
  type({L"rtpan", L"!rpress 10 10", L"!click 5039", L"!press 600 400", L"!release 600 200", L""});
  // 200 pixels up turn the plan by about 1.01 radians, which brings the camera well round to -y.
  EXPECT_LT((view.position() - view.target()).y, -0.1);
}

TEST_F(Realtime, ARubberBandWhoseEndFellOutsideIsFinishedByTheNextRelease) {
  // The second press stands for a release that was never heard. The band still runs from 300 200
  // to 900 600, whose middle is the old target, and the later move must not reopen it.
  type({L"rtzoom", L"!rpress 10 10", L"!click 5040", L"!press 300 200", L"!press 900 600",
        L"!release 900 600", L"!move 200 200", L""});
  EXPECT_NEAR(view.fieldHeight(), 200, 1e-9);
  EXPECT_EQ(view.target(), (KxGePoint3d{300, 200, 0}));
}

TEST_F(Realtime, EscEndsTheMiddlePanToo) {
  const KxGePoint3d pressed = worldAt(300, 300);
  type({L"rtzoom", L"!mpress 300 300", L"!move 400 400", L"!esc"});
  expectUnder(400, 400, pressed);
  // Esc comes before the middle button is released, and the pan mode must be gone all the same.
  EXPECT_EQ(host.machine.ledger.count(L"pan mode"), 0);
}

TEST_F(Realtime, AnotherSizeOfTheWindowKeepsTheScaleAndTheDrawingUnmodified) {
  kxdbSetDbmod(drawing.database.get(), 0);
  MoveWindow(drawing.view.viewWindow(), 0, 0, 600, 400, TRUE);
  EXPECT_NEAR(view.fieldWidth(), 300, 1e-9);
  // Captures nothing, so it converts to the plain function that SetTimer takes. It resizes the
  // window while the command is waiting for input.
  const auto wider = [](HWND window, UINT, std::uintptr_t, DWORD) {
    MoveWindow(window, 0, 0, 900, 800, TRUE);
  };
  SetTimer(drawing.view.viewWindow(), 1, 10, wider);
  type({L"rtzoom", L"!wait 20", L""});
  KillTimer(drawing.view.viewWindow(), 1);
  // Still two pixels to a unit: 900 pixels show 450 units and 800 show 400.
  EXPECT_NEAR(view.fieldWidth(), 450, 1e-9);
  EXPECT_NEAR(view.fieldHeight(), 400, 1e-9);
  EXPECT_EQ(kxdbGetDbmod(drawing.database.get()), 0);
}

TEST_F(Realtime, RunsInsideAnotherCommandButNotInsideZoom) {
  type({L"line", L"0,0", L"'pan", L"!press 0 0", L"!release 100 0", L"", L"5,5", L""});
  EXPECT_NEAR(view.target().x, 250, 1e-9);
  EXPECT_EQ(entityCount(), 1);
  // ZOOM can't have another view command inside it and answers with its message for invalid input.
  type({L"zoom", L"'pan", L"!esc"});
  EXPECT_NE(shown().find(L"输入无效。请重试。"), std::wstring::npos);
}

TEST_F(Realtime, OtherModulesCanZoomToo) {
  // The input is laid ready first, because the function called next runs the whole zoom before it
  // returns.
  user({L"!press 600 400", L"!release 600 720", L""});
  reinterpret_cast<void (*)()>(module.symbol("kxmdZoomRealtime"))();
  EXPECT_NEAR(view.fieldHeight(), 880, 1e-9);
}

TEST_F(Realtime, TheDrawingKeepsItsView) {
  for (const Camera& camera : cameras(view)) {
    camera.applyTo(view);
    type({L"rtpan", L"!press 0 0", L"!release 100 0", L""});
    ASSERT_EQ(drawing.database->saveAs(L"C:\\kept.kxd"), Kstx::eOk);
    auto again = std::make_unique<KxDbDatabase>(false);
    ASSERT_EQ(again->readDwgFile(L"C:\\kept.kxd"), Kstx::eOk);
    Document& opened = host.documents.add(L"kept.kxd", std::move(again));
    Camera expected(view);
    // The up vector may come back different and is left out of the comparison. The check below
    // makes up for it: the point at the top middle must still be at x = 600, which a rolled view
    // would shift.
    expected.up = Camera(opened.view.surface.views.ofModel()).up;
    expectSame(Camera(opened.view.surface.views.ofModel()), expected);
    const KxGePoint3d above = worldAt(600, 0);
    EXPECT_NEAR((opened.view.surface.views.ofModel().worldToDeviceMatrix() * above).x, 600, 1e-6);
    host.documents.close(opened);
  }
}

TEST_F(Realtime, UndoBringsTheViewBack) {
  type({L"rtpan", L"!press 0 0", L"!release 100 0", L"", L"circle 0,0 1"});
  // Taken after the pan and the circle, so the undo must step back over the zoom alone.
  const Camera before(view);
  type({L"rtzoom", L"!press 0 0", L"!release 100 70", L""});
  EXPECT_NE(Camera(view), before);
  drawing.database->state().journal.undo();
  expectSame(Camera(view), before);
}

struct Listener : KxEditorReactor {
  void onViewChanged() override { ++changes; }
  int changes = 0;
};

TEST_F(Realtime, TellsTheEditorOfAPan) {
  Listener listener;
  host.editor.addReactor(&listener);
  type({L"rtpan", L""});
  // Even a pan without a drag is reported, and only once.
  EXPECT_EQ(listener.changes, 1);
  host.editor.removeReactor(&listener);
}

TEST_F(Realtime, EndsSilentlyWithoutAView) {
  // Takes the view away in three stages: the document's view, then its surface, then the view on
  // that surface. Each part is put back before the next goes, and the commands only have to
  // return.
  drawing.context.viewPart = nullptr;
  type({L"rtpan", L"rtzoom", L"pan"});
  drawing.context.viewPart = &drawing.view;
  drawing.view.surfacePart = nullptr;
  type({L"rtpan", L"", L"rtzoom", L"!press 5 5", L"!release 60 60", L"!rpress 1 1", L"!esc", L""});
  drawing.view.surfacePart = &drawing.view.surface;
  drawing.view.surface.hasView = false;
  type({L"rtpan", L"!press 5 5", L"!release 60 60", L"", L"rtzoom", L"!press 5 5", L"!release 60 60", L""});
}

}  // namespace
