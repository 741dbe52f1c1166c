/*
 * Plays scripted keys, mouse drags and menu clicks to the orbit commands and checks the camera
 * they leave. look() sets a camera 900 units from its target with a field of 600 x 400 units,
 * type() runs the script, and the assertions read the shared view through direction(), up() and
 * elevation(). Two pixels make one unit and the middle of the window is pixel 600 400, so expected
 * angles and targets follow from pixel distances. Spin adds waits to measure a view that goes on
 * turning, and OrbitMenu searches the transcript of what was shown. Since view, variables and
 * database last for a whole test, rounds in a loop set the camera anew where the start matters.
 */
#include <random>

#include "host/kxcore/choice.h"
#include "host/kxcore/document_context.h"
#include "host/kxcore/documents.h"
#include "host/kxcore/editor.h"
#include "host/kxcore/selection.h"
#include "host/kxcore/variables.h"
#include "host/kxgs/camera.h"
#include "host/kxgs/gs_view.h"
#include "host/view/drawing_view.h"
#include "kxbase/string.h"
#include "kxcore/editor.h"
#include "kxcore/selection_sets.h"
#include "kxdb/block.h"
#include "kxdb/curves.h"
#include "kxdb/dictionary.h"
#include "kxdb/entity_name.h"
#include "kxdb/viewport.h"
#include "kxdb/visual_style.h"
#include "platform/machine/call_log.h"
#include "platform/machine/machine.h"
#include "platform/machine/transcript.h"
#include "platform/machine/windows.h"
#include "platform/user/user.h"
#include "tests/loaded/view/view_test.h"
#include "tests/support/random_numbers.h"
#include "win/cursor.h"

namespace {

constexpr const wchar_t* kCommands[] = {L"3DORBIT", L"3DFORBIT", L"3DXORBIT", L"3DYORBIT", L"3DZORBIT"};
constexpr double kPi = 3.141592653589793;

// The window shows 1200 x 800 pixels, so that a drag of 7/9 of the height turns by half a circle.
class Orbit : public ViewTest {
 protected:
  // Starts in plan, seen from +z with y up. The field then covers x from 0 to 600 and y from 0 to
  // 400, so world (0, 0, 0) lies at the lower left corner of the window.
  Orbit() { look({0, 0, 1}, {0, 1, 0}); }

  void look(const KxGeVector3d& from, const KxGeVector3d& up, const KxGePoint3d& target = {300, 200, 0},
            KxGsView::Projection projection = KxGsView::kParallel) {
    // Only the direction of from counts, as it is normalised and stretched to 900, so its length
    // is free but must not be zero. The up vector must not be parallel to it, or the roll of the
    // view would be undefined.
    view.setView(target + from.normal() * 900, target, up, 600, 400, projection);
  }
  // Points from the target to the camera, with length 1. Rounding can still push z a hair past 1,
  // where acos gives NaN, and so elevation() clamps it first.
  KxGeVector3d direction() const { return (view.position() - view.target()).normal(); }
  // From 0 above to pi below.
  double elevation() const { return std::acos(std::clamp(direction().z, -1.0, 1.0)); }
  // What the screen shows as up, in the world.
  KxGeVector3d up() const { return view.viewingMatrix().inverse() * KxGeVector3d::kYAxis; }

  // The line joins the current space before its id is read, so the id names an entity of the
  // drawing. Both pointers let go of their objects on return, and callers can open the line again
  // by that id.
  KxDbObjectId addLine(const KxGePoint3d& from, const KxGePoint3d& to) {
    const KxDbObjectPointer<KxDbBlockTableRecord> space(drawing.database->currentSpaceId(), KxDb::kForWrite);
    const KxDbObjectPointer<KxDbLine> line(new KxDbLine);
    space->appendKxDbEntity(line.get());
    line->setStartPoint(from);
    line->setEndPoint(to);
    return line->objectId();
  }
};

// Covers 2 targets, 2 projections, 5 directions and 5 commands, 100 drags in all. The cursor
// leaves by two far points and returns to 500 350, so a drag that added up its steps instead of
// measuring from the press would show its rounding or its path here.
TEST_F(Orbit, ADragBackToItsStartGivesTheViewAtThePress) {
  addLine({100, 100, 0}, {500, 300, 50});
  for (const KxGePoint3d& target : {KxGePoint3d{300, 200, 0}, {5000, -3000, 200}})
    for (const auto projection : {KxGsView::kParallel, KxGsView::kPerspective})
      for (const KxGeVector3d& from :
           {KxGeVector3d{0, 0, 1}, {3, -4, 5}, {0, -1, 0}, {-1, 7, -2}, {0, 0, -1}})
        for (const wchar_t* command : kCommands) {
          const bool isPlan = from.x == 0 && from.y == 0;
          look(from, isPlan ? KxGeVector3d{0.6, 0.8, 0} : KxGeVector3d{0, 0, 1}, target, projection);
          const Camera before(view);
          type({command, L"!press 500 350", L"!move 700 90", L"!move 10 799", L"!release 500 350", L""});
          expectSame(Camera(view), before);
        }
}

// The tilts go both ways and beyond a quarter turn, so some views start upside down. The drag ends
// where it began, which leaves the straightening as the only change: the direction must stay, the
// roll must go.
TEST_F(Orbit, AConstrainedOrbitFirstStandsTheWorldUpright) {
  for (const double tilt : {-2.5, -0.1, 0.02, 1.5, 3.1}) {
    const KxGeVector3d from{3, -4, 2};
    const KxGeMatrix3d roll = KxGeMatrix3d::rotation(tilt, from);
    look(from, roll * KxGeVector3d::kZAxis);
    type({L"3dorbit", L"!press 500 350", L"!move 700 90", L"!release 500 350", L""});
    EXPECT_NEAR((direction() - from.normal()).length(), 0, 1e-9);
    // The cross product of up and the direction to the viewer is the screen's x axis. Its z is 0
    // when the horizon is level, but that also holds for a view on its head, which the next check
    // rules out.
    EXPECT_NEAR(up().crossProduct(from).dotProduct(KxGeVector3d::kZAxis), 0, 1e-9) << tilt;
    EXPECT_GT(up().z, 0);
  }
  // This roll of 0.017 radians is just under one degree, and a press without a drag must leave it
  // alone. The smallest tilt that has to be straightened above is 0.02, just over one degree.
  look({3, -4, 2}, KxGeMatrix3d::rotation(0.017, {3, -4, 2}) * KxGeVector3d::kZAxis);
  const Camera before(view);
  type({L"3dorbit", L"!press 500 350", L"!release 500 350", L""});
  expectSame(Camera(view), before);
}

// Half a circle takes 800 * 7 / 9 = 622.2 pixels. A drag of 622 whole pixels therefore turns by
// 3.1405, a little short of pi, and the expected values use that exact angle. Dragging to the
// right brings the camera round towards -x, hence the minus sign in the sine.
TEST_F(Orbit, ADragAcrossTheArcBallTurnsByHalfACircle) {
  look({0, -1, 0}, {0, 0, 1}, {0, 0, 0});
  type({L"3dyorbit", L"!press 300 400", L"!release 922 400", L""});
  const double angle = 622 * kPi / (800 * 7.0 / 9);
  EXPECT_NEAR(direction().x, std::sin(-angle), 1e-9);
  EXPECT_NEAR(direction().y, -std::cos(angle), 1e-9);
  look({0, -1, 0}, {0, 0, 1}, {0, 0, 0});
  // Dragging up lowers the camera. From the horizon at pi/2, 311 pixels add 1.5702 and end about
  // 0.0006 before the point straight below, so the constrained command's limit at the pole is not
  // reached.
  type({L"3dxorbit", L"!press 300 700", L"!release 300 389", L""});
  EXPECT_NEAR(elevation(), kPi / 2 + angle / 2, 1e-9);
}

// The ball has a radius of 311 pixels around 600 400. The presses lie on its top (400 - 311 = 89),
// bottom (711), right (911) and left (289), then inside it and outside it. A handle lets only one
// part of the slanted drag count: up and down at the top and bottom, sideways at the left and
// right.
TEST_F(Orbit, ThePlaceOnTheArcBallSaysWhatTurns) {
  const struct {
    const wchar_t* press;
    const wchar_t* release;
    // An axis that the view turns about keeps its coordinates on the screen, so comparing its
    // image before and after tells which axis was used without knowing the angle.
    KxGeVector3d fixed;  // what doesn't turn
    int cursor;
  } cases[] = {{L"!press 600 89", L"!release 700 189", {1, 0, 0}, 50004},
               {L"!press 600 711", L"!release 700 611", {1, 0, 0}, 50004},
               {L"!press 911 400", L"!release 711 300", {0, 0, 1}, 50005},
               {L"!press 289 400", L"!release 389 300", {0, 0, 1}, 50005},
               {L"!press 600 400", L"!release 600 300", {1, 0, 0}, 50000},
               {L"!press 1000 400", L"!release 1000 100", {0, 1, 0}, 50006}};
  for (const auto& c : cases) {
    look({0, -1, 0}, {0, 0, 1}, {0, 0, 0});
    const KxGeVector3d before = view.viewingMatrix() * c.fixed;
    type({L"3dforbit", c.press, c.release, L""});
    EXPECT_NEAR((view.viewingMatrix() * c.fixed - before).length(), 0, 1e-9) << text::toUtf8(c.press);
    // A view that hadn't moved would pass the check above as well. The up vector or the direction
    // must have changed noticeably from the start.
    EXPECT_GT((up() - KxGeVector3d::kZAxis).length() + (direction() + KxGeVector3d::kYAxis).length(), 0.1);
    EXPECT_EQ(host.machine.windows.cursor, reinterpret_cast<HCURSOR>(std::uintptr_t(c.cursor)));
  }
}

// Not even a view that stands a hair beyond one.
TEST_F(Orbit, NeverFlipsAtThePoles) {
  // With a negative hair the camera stands just past the pole while its up vector still belongs to
  // the near side. Taken literally, such a view is already upside down, and straightening it could
  // spin it by half a circle.
  for (const double hair : {0.0, 1e-11, -1e-11, 1e-7, 1e-4})
    for (const int pole : {1, -1}) {
      const KxGeVector3d y{0, 1.0 * pole, 0};
      look({0, -std::sin(hair), pole * std::cos(hair)}, y);
      // From above, a drag down pushes on over the pole, and from below a drag up does. The 390
      // pixels ask for about 1.97 radians, none of which may be granted.
      const wchar_t* further = pole > 0 ? L"!move 600 790" : L"!move 600 10";
      // The first drag returns to its start, the second is ended by a key with the button still
      // held at the far point, so both the way back and the limit itself are tried.
      type({L"3dorbit", L"!press 600 400", further, L"!release 600 400", L"!press 600 400", further,
            L"!key enter"});
      // Even the largest hair, 1e-4, lowers z by only 5e-9 and tips up by 1e-4, so the tolerances
      // leave room for it. A flip would change up by 2.
      EXPECT_NEAR(direction().z, pole, 1e-6) << hair;
      EXPECT_NEAR((up() - y).length(), 0, 1e-3) << hair;
    }
}

// Turning about a fixed point is rigid, so the distances must survive any number of drags. Points
// up to 200 pixels outside the window are included.
TEST_F(Orbit, TenThousandRandomDragsNeitherDriftNorFlip) {
  RandomNumbers engine;
  std::uniform_int_distribution<int> x(-200, 1400), y(-200, 1000);
  const auto step = [&](const wchar_t* verb) {
    host.machine.user.does(text::format(L"!%s %d %d", verb, x(engine), y(engine)));
  };
  const KxGePoint3d centre{310, 190, 20};
  for (const wchar_t* command : {L"3dorbit", L"3dforbit"}) {
    look({0, 0, 1}, {0, 1, 0});
    // The target (300, 200, 0) is (10, 10, 20) away from the centre, a distance of about 24.5. It
    // moves with each turn, but only on a sphere of that radius around the centre.
    const double distance = centre.distanceTo(view.target());
    user({command});
    // The line's middle is the centre that the orbit should pick. The second round adds another
    // line in the same place, which leaves that middle where it is.
    addLine(centre + KxGeVector3d{-1, 0, 0}, centre + KxGeVector3d{1, 0, 0});
    for (int i = 0; i < 10'000; ++i) {
      step(L"press");
      step(L"move");
      step(L"release");
    }
    type({L""});
    EXPECT_NEAR(view.target().distanceTo(centre), distance, 1e-7);
    EXPECT_NEAR(view.position().distanceTo(view.target()), 900, 1e-7);
    EXPECT_NEAR(view.upVector().length(), 1, 1e-9);
    EXPECT_NEAR(view.fieldHeight(), 400, 1e-9);
    // Wrapping the literal in a wstring compares the text and not two pointers. The free orbit may
    // roll, so the level horizon and the upright world are asked of the constrained one only.
    if (command != std::wstring(L"3dorbit")) continue;
    EXPECT_NEAR((view.viewingMatrix().inverse() * KxGeVector3d::kXAxis).z, 0, 1e-9);
    EXPECT_GE(up().z, -1e-9);
  }
}

// Listens during the drags, because a view that tips over and recovers would look right at the
// end. It holds a reference to the live view and must be removed from the editor before it goes
// out of scope.
struct Elevations : KxEditorReactor {
  explicit Elevations(const GsView& shown) : view(shown) {}
  void onViewChanged() override {
    ++changes;
    const KxGeMatrix3d toWorld = view.viewingMatrix().inverse();
    lowest = std::min(lowest, (toWorld * KxGeVector3d::kYAxis).z);
  }
  const GsView& view;
  int changes = 0;
  // The z of a unit vector is at most 1, so the first change heard sets the real minimum.
  double lowest = 1;
};

TEST_F(Orbit, TheWorldIsNeverUpsideDownOnTheTurntable) {
  Elevations heard(view);
  host.editor.addReactor(&heard);
  RandomNumbers engine;
  user({L"3dorbit"});
  for (int i = 0; i < 500; ++i)
    for (const wchar_t* verb : {L"press", L"move", L"release"})
      host.machine.user.does(text::format(L"!%s %d %d", verb, engine() % 1200, engine() % 800));
  type({L""});
  host.editor.removeReactor(&heard);
  // Of 1500 mouse events at least 1000 must report a change. Without this, a listener that heard
  // nothing would keep its lowest at 1 and pass.
  EXPECT_GE(heard.changes, 1000);
  EXPECT_GE(heard.lowest, -1e-9);
}

// The first line lies wholly within the 600 x 400 field, the second starts at x = 5000, far
// outside. The middle is thus (150, 100, 0), and as the pivot it must keep its place in view
// coordinates.
TEST_F(Orbit, TurnsAboutTheMiddleOfWhatTheViewShows) {
  addLine({100, 100, 0}, {200, 100, 0});
  addLine({5000, 100, 0}, {6000, 100, 0});
  const KxGePoint3d centre{150, 100, 0};
  const KxGePoint3d before = view.viewingMatrix() * centre;
  type({L"3dorbit", L"!press 500 350", L"!release 700 90", L""});
  EXPECT_NEAR(before.distanceTo(view.viewingMatrix() * centre), 0, 1e-9);
}

// What fills the view exactly is in it as a whole.
TEST_F(Orbit, KeepsTheDrawingInSightAfterZoomExtents) {
  // Thirds and sevenths have no exact binary form, and at 1e6 their rounding is coarser. After the
  // zoom the line touches the border of the view, so a strict comparison could count it as outside
  // and choose another centre.
  const KxGePoint3d centre{1e6 + 1 / 3.0, 2e6 + 1 / 7.0, 0};
  for (const KxGeVector3d& from : {KxGeVector3d{0, 0, 1}, {3, -4, 5}, {-1, 7, -2}}) {
    look(from, {0, 1, 0}, centre);
    addLine(centre - KxGeVector3d{1 / 3.0, 7, 1 / 9.0}, centre + KxGeVector3d{1 / 3.0, 7, 1 / 9.0});
    type({L"zoom e"});
    const KxGePoint3d before = view.viewingMatrix() * centre;
    type({L"3dorbit", L"!press 500 350", L"!release 700 90", L""});
    EXPECT_NEAR(before.distanceTo(view.viewingMatrix() * centre), 0, 1e-7);
  }
}

// The line crosses the view but both ends lie outside, so it gives no centre. Turning about the
// target is what leaves the target unmoved.
TEST_F(Orbit, TurnsAboutTheTargetWhenNothingIsWhollyInView) {
  addLine({-5000, 100, 0}, {6000, 100, 0});
  type({L"3dorbit", L"!press 500 350", L"!release 700 90", L""});
  EXPECT_NEAR(view.target().distanceTo({300, 200, 0}), 0, 1e-9);
}

TEST_F(Orbit, KeepsItsCentreAfterAZoomThatLeavesNothingWhole) {
  addLine({100, 100, 0}, {200, 100, 0});
  // In the plan the centre (150, 100, 0) is at pixel 300 600, since 150 * 2 = 300 and 800 - 100 *
  // 2 = 600. The first drag turns about it, the wheel zooms with the cursor on it and the second
  // drag must turn about it again, so it never leaves that pixel.
  type({L"3dorbit", L"!press 500 350", L"!release 700 90", L"!move 300 600", L"!wheel 20", L"!press 500 350",
        L"!release 700 90", L""});
  expectUnder(300, 600, {150, 100, 0});
}

// The point typed is off the plane of the target, so its depth counts too. Cancelling the question
// must leave the camera exactly as it was.
TEST_F(Orbit, AsksForItsCentre) {
  const KxGePoint3d centre{20, 30, 40};
  const KxGePoint3d before = view.viewingMatrix() * centre;
  type({L"3dorbitctr", L"20,30,40", L"!press 500 350", L"!release 700 90", L""});
  EXPECT_NEAR(before.distanceTo(view.viewingMatrix() * centre), 0, 1e-9);
  const Camera kept(view);
  type({L"3dorbitctr", L"!esc"});
  EXPECT_EQ(Camera(view), kept);
}

TEST_F(Orbit, ShowsOnlyWhatWasChosenBeforeAndTurnsAboutIt) {
  // The chosen line has its middle at (150, 100, 0). Together with the others the middle would be
  // (250, 200, 0), so the last check tells the two apart.
  const KxDbObjectId chosen = addLine({100, 100, 0}, {200, 100, 0});
  const KxDbObjectId other = addLine({300, 300, 0}, {400, 300, 0});
  const KxDbObjectId hidden = addLine({300, 300, 0}, {400, 300, 0});
  // Was invisible before the command, and must still be so when the command shows again what it
  // had hidden.
  KxDbObjectPointer<KxDbEntity>(hidden, KxDb::kForWrite)->setVisibility(KxDb::kInvisible);
  const auto visibility = [](KxDbObjectId id) { return KxDbObjectPointer<KxDbEntity>(id)->visibility(); };
  struct Watch : KxEditorReactor {
    void onViewChanged() override { look(); }
    std::function<void()> look;
  } watch;
  // Starts as visible, so the test fails if no view change was reported during the orbit.
  KxDb::Visibility during = KxDb::kVisible;
  watch.look = [&] { during = visibility(other); };
  host.editor.addReactor(&watch);
  host.selection.choice().set({chosen});
  const KxGePoint3d centre{150, 100, 0};
  const KxGePoint3d before = view.viewingMatrix() * centre;
  type({L"3dorbit", L"!press 500 350", L"!release 700 90", L""});
  host.editor.removeReactor(&watch);
  EXPECT_EQ(during, KxDb::kInvisible);
  EXPECT_EQ(visibility(other), KxDb::kVisible);
  EXPECT_EQ(visibility(hidden), KxDb::kInvisible);
  EXPECT_EQ(host.selection.choice().forCommand(), std::vector{chosen});
  EXPECT_NEAR(before.distanceTo(view.viewingMatrix() * centre), 0, 1e-9);
}

// The press is 400 pixels right of the middle, outside the ball of 311. With shift held, dragging
// there rolls the view about the line of sight: the direction stays and up leaves the vertical.
// Once shift is up again, a plain press must straighten the roll that was left.
TEST_F(Orbit, ShiftMakesItFreeWhileItIsHeld) {
  look({0, -1, 0}, {0, 0, 1}, {0, 0, 0});
  type({L"3dorbit", L"!press 1000 400", L"!keydown shift", L"!move 1000 100", L"!release 1000 100",
        L"!keyup shift", L""});
  EXPECT_NEAR(direction().y, -1, 1e-9);
  EXPECT_GT(std::abs(up().x), 0.1) << "outside of the ball the view rolls";
  type({L"3dorbit", L"!keydown shift", L"!keyup shift", L"!press 1000 400", L"!release 1000 400", L""});
  EXPECT_NEAR(up().z, 1, 1e-9);
}

TEST_F(Orbit, RunsInsideAnotherCommandWithTheMiddleButtonAndShift) {
  look({0, -1, 0}, {0, 0, 1});
  const Camera before(view);
  type({L"3dorbittransparent"});
  EXPECT_EQ(Camera(view), before);
  // The orbit may end by either of the two things that hold it, the button or the key. Each round
  // also completes a line from 0,0 to 5,5, which gives the two entities counted below.
  for (const wchar_t* end : {L"!mrelease 700 300", L"!keyup shift"}) {
    look({0, -1, 0}, {0, 0, 1});
    type({L"line", L"0,0", L"!keydown shift", L"!mpress 600 400", L"'3dorbittransparent", L"!move 610 400",
          L"!press 700 300", end, L"5,5", L""});
    // The move to 610 400 has no vertical part. The 100 pixels up to 700 300 add 100 * pi / 622.2,
    // about 0.5, to the elevation.
    EXPECT_GT(elevation(), kPi / 2 + 0.1);
    // One of the two is still down after each round, and the next round needs both up.
    user({L"!mrelease 1 1", L"!keyup shift"});
    type({});
  }
  EXPECT_EQ(entityCount(), 2);
}

TEST_F(Orbit, DuringAGripEditTheViewComesBack) {
  // Pans by 100 pixels first, so the view to come back to differs from the one the fixture set.
  type({L"rtpan", L"!press 0 0", L"!release 100 0", L""});
  const Camera before(view);
  drawing.context.gripEditing = true;
  type({L"3dorbit", L"!press 600 400", L"!release 700 300", L""});
  drawing.context.gripEditing = false;
  expectSame(Camera(view), before);
}

TEST_F(Orbit, NeedsAViewThatMayTurn) {
  KxDbObjectId id;
  {
    const KxDbObjectPointer<KxDbBlockTableRecord> paper(drawing.database->paperSpaceId(), KxDb::kForWrite);
    const KxDbObjectPointer<KxDbViewport> viewport(new KxDbViewport);
    paper->appendKxDbEntity(viewport.get());
    viewport->setNumber(2);
    // The inner scope closes the viewport before the commands run. Paper space is tried first,
    // then this locked viewport through CVPORT, and last a document without a view, where the
    // commands only have to return.
    viewport->setIsLocked(true);
  }
  drawing.database->setTilemode(false);
  type({L"3dorbit"});
  EXPECT_NE(shown().find(L"3DORBIT 仅在模型空间中有效"), std::wstring::npos);
  host.variables.set(L"CVPORT", short{2});
  type({L"3dorbit"});
  EXPECT_NE(shown().find(L"该命令在锁定视图的视口中不可用"), std::wstring::npos);
  drawing.database->setTilemode(true);
  drawing.context.viewPart = nullptr;
  type({L"3dorbit", L"3dorbittransparent"});
}

// A continuous orbit.
class Spin : public Orbit {
 protected:
  // Both heading() and roll() are 0 here. roll() reads the tilt in the xz plane, so it fits only
  // while the camera looks along y.
  Spin() { look({0, -1, 0}, {0, 0, 1}, {0, 0, 0}); }

  // By a drag of 111 pixels.
  static constexpr double kDragged = 111 * kPi / (800 * 7.0 / 9);

  // Of the direction around the vertical axis, or of the world on the screen.
  double heading() const { return std::atan2(direction().x, -direction().y); }
  double roll() const { return std::atan2(up().x, up().z); }
};

// The drag from 911 to 800 covers 111 pixels in 330 ms on the right handle, which turns about the
// vertical. Another 330 ms at the same speed doubles the angle.
TEST_F(Spin, GoesOnAsFastAsTheDragWas) {
  type({L"3dcorbit", L"!press 911 400", L"!wait 330", L"!release 800 400", L"!wait 330", L""});
  EXPECT_NEAR(heading(), 2 * kDragged, 1e-6);
}

// The presses lie 400 pixels to the sides of the middle or 350 above and below it, all outside the
// ball. The first run measures what the drag alone does, and the second must add the same amount
// with the same sign.
TEST_F(Spin, RollsTheWayItWasDraggedOnEverySide) {
  const struct {
    const wchar_t* press;
    const wchar_t* to;
    const wchar_t* release;
  } drags[] = {{L"!press 1000 400", L"!move 1000 300", L"!release 1000 300"},
               {L"!press 200 400", L"!move 200 300", L"!release 200 300"},
               {L"!press 600 750", L"!move 700 750", L"!release 700 750"},
               {L"!press 600 50", L"!move 700 50", L"!release 700 50"}};
  for (const auto& drag : drags) {
    look({0, -1, 0}, {0, 0, 1}, {0, 0, 0});
    type({L"3dcorbit", drag.press, L"!wait 33", drag.to, L""});
    const double dragged = roll();
    look({0, -1, 0}, {0, 0, 1}, {0, 0, 0});
    type({L"3dcorbit", drag.press, L"!wait 33", drag.release, L"!wait 34", L""});
    EXPECT_GT(std::abs(dragged), 0.1);
    EXPECT_NEAR(roll(), 2 * dragged, 1e-6) << text::toUtf8(drag.press);
  }
}

TEST_F(Spin, GoesOnAfterAMenuMacroButNotAfterAKeyOrAClick) {
  // The spin has to survive the menu. In 100 ms it adds 0.3 of the drag and not 100 / 330 = 0.303,
  // which fits steps of 33 ms: three of them make 99, and 99 / 330 = 0.3.
  type({L"3dcorbit", L"!press 911 400", L"!wait 330", L"!release 800 400", L"!rpress 9 9", L"!click 5047",
        L"!wait 100", L"!key space"});
  const double turned = heading();
  EXPECT_NEAR(turned, 1.3 * kDragged, 1e-6) << shown();
  // A key ended the spin, so a new command without a drag must stand still, to the last bit.
  type({L"3dcorbit", L"!wait 100", L""});
  EXPECT_EQ(heading(), turned);
  // A click after the drag stops the spin, and the menu must not revive it: only the drag itself
  // is added to the heading. The middle button does the same below.
  type({L"3dcorbit", L"!press 911 400", L"!wait 330", L"!release 800 400", L"!press 9 9", L"!release 9 9",
        L"!rpress 9 9", L"!click 5047", L"!wait 100", L""});
  EXPECT_NEAR(heading(), turned + kDragged, 1e-6);
  type({L"3dcorbit", L"!press 911 400", L"!wait 330", L"!release 800 400", L"!mpress 9 9", L"!mrelease 9 9",
        L"!rpress 9 9", L"!click 5047", L"!wait 100", L""});
  EXPECT_NEAR(heading(), turned + 2 * kDragged, 1e-6);
}

class OrbitMenu : public Orbit {
 protected:
  // How often it was shown that the orbit began.
  int begun() const {
    int count = 0;
    const std::wstring all = shown(), text = L"按 ESC 或 ENTER 键退出";
    // Goes on one character after each hit, so the same text isn't found twice.
    for (std::size_t at = all.find(text); at != std::wstring::npos; at = all.find(text, at + 1)) ++count;
    return count;
  }
};

TEST_F(OrbitMenu, SwitchesTheModeAndLeaves) {
  type({L"3dorbit", L"!rpress 9 9", L"!click 5044", L"!rpress 9 9", L"!click 5045", L"!rpress 9 9",
        L"!click 5036"});
  // The menu is opened three times, and its checked entry must move on from one to the next in the
  // order of the clicks.
  const std::size_t first = shown().find(L"5043: 受约束的动态观察 (checked)");
  const std::size_t second = shown().find(L"5044: 自由动态观察 (checked)");
  EXPECT_LT(first, second);
  EXPECT_LT(second, shown().find(L"5045: 连续动态观察 (checked)"));
}

TEST_F(OrbitMenu, ComesBackInTheSameMode) {
  for (const wchar_t* command : {L"3dorbit", L"rtrotx"}) {
    // Forgets what the previous command showed, so begun() counts this round alone: once for the
    // command and once for its return after the menu macro.
    host.machine.transcript.clear();
    type({command, L"!rpress 9 9", L"!click 5044", L"!rpress 9 9", L"!click 5047", L"!rpress 9 9", L"!esc",
          L""});
    EXPECT_EQ(begun(), 2) << shown();
    // Takes the last menu shown. The entry has 12 characters before a space, so its mark starts at
    // 13 and ends at 13 + 9 = 22; a mark further on would belong to another entry.
    const std::size_t last = shown().rfind(L"5044: 自由动态观察");
    EXPECT_EQ(shown().substr(last, 22).find(L"(checked)"), 13u) << shown();
  }
  EXPECT_EQ(host.variables.integer(L"GRIDMODE"), 0) << "on, and off again";
  // Inside LINE the macro must run without ending the command around it or being read as unknown
  // input.
  type({L"line", L"0,0", L"'3dorbit", L"!rpress 9 9", L"!click 5048", L""});
  EXPECT_EQ(host.variables.integer(L"UCSICON") & 1, 0);
  EXPECT_EQ(shown().find(L"Unknown command"), std::wstring::npos) << shown();
}

TEST_F(OrbitMenu, HandsOverToPanAndShowsViews) {
  type({L"3dorbit", L"!rpress 9 9", L"!click 5037", L"!press 600 400", L"!release 700 400", L""});
  // The orbit has handed the drag to pan: 100 pixels to the right are 50 units, and the target
  // goes from 300 to 250.
  EXPECT_NEAR(view.target().x, 250, 1e-9);
  type({L"3dorbit", L"!rpress 9 9", L"!click 5051", L""});
  EXPECT_NEAR(direction().y, -1, 1e-9);
  type({L"3dorbit", L"!rpress 9 9", L"!click 5055", L""});
  EXPECT_NEAR((direction() - KxGeVector3d{-1, -1, 1}.normal()).length(), 0, 1e-9);
  EXPECT_GT(up().z, 0);
}

TEST_F(OrbitMenu, AVisualStyleOutlastsTheOrbit) {
  KxDbObjectId hidden;
  {
    const KxDbObjectPointer<KxDbDictionary> styles(drawing.database->visualStyleDictionaryId(),
                                                   KxDb::kForWrite);
    // Two styles that the menu must leave out, one for its name with a star and one for being
    // marked internal.
    const KxDbObjectPointer<KxDbVisualStyle> own(new KxDbVisualStyle), internal(new KxDbVisualStyle);
    styles->setAt(L"*own", own.get());
    styles->setAt(L"inner", internal.get());
    internal->setIsInternal(true);
    styles->getAt(L"Hidden", hidden);
  }
  for (const bool display : {true, false}) {
    drawing.view.surface.displayMode = display;
    // Puts the style back, so that the second round starts from the same place as the first.
    kxdbSetViewportVisualStyle(kxgiVisualStyleId(drawing.database.get(), L"2dWireframe"));
    type({L"3dorbit", L"!rpress 9 9", L"!esc", L""});
    // Opening the menu and leaving it must not change the mode, while choosing a style must last
    // after the command.
    EXPECT_EQ(view.mode(), 0);
    type({L"3dorbit", L"!rpress 9 9", L"!click 6002", L""});
    EXPECT_EQ(view.mode(), 2);
    EXPECT_EQ(view.visualStyle(), hidden);
    EXPECT_FALSE(view.forceChangeMode());
  }
  EXPECT_NE(shown().find(L"6000: 2D Wireframe (checked)"), std::wstring::npos);
  EXPECT_EQ(shown().find(L"*own"), std::wstring::npos);
  EXPECT_EQ(shown().find(L"inner"), std::wstring::npos);

  // Without the lock on the document the choice has no effect, and the earlier style stays.
  host.machine.calls.setAnswer(L"lockDocument", Kstx::eUserCancelled);
  type({L"3dorbit", L"!rpress 9 9", L"!click 6000", L""});
  EXPECT_EQ(view.visualStyle(), hidden);
  host.variables.set(L"BLOCKEDITOR", short{1});
  type({L"3dorbit", L"!rpress 9 9", L"!esc", L""});
  EXPECT_NE(shown().find(L"视觉样式 (disabled)"), std::wstring::npos);
}

}  // namespace
