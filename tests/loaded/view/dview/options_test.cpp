/*
 * Drives the options of DVIEW with typed values and with the mouse, and compares the resulting
 * camera with one worked out here by vector arithmetic. A typical test aims the view at random,
 * derives the wanted camera from it, runs the option through expectAfter and repeats. The expected
 * numbers rest on a view of 1200 by 800 pixels with its centre at 600,400 and pixel rows counted
 * downwards. Further tests read prompts, messages and the status bar.
 */
#include "host/frame/status_bar.h"
#include "host/kxgs/camera.h"
#include "kxbase/string.h"
#include "kxcore/paths.h"
#include "kxdb/block.h"
#include "platform/machine/machine.h"
#include "platform/machine/transcript.h"
#include "tests/loaded/view/dview/dview_test.h"
#include "tests/support/random_numbers.h"

namespace {

// From many sides, near and far.
class DviewOptions : public DviewTest {
 protected:
  double any(double least, double most) { return std::uniform_real_distribution(least, most)(engine_); }
  KxGeVector3d anyVector() { return {any(-100, 100), any(-100, 100), any(-100, 100)}; }
  void lookFromAnywhere() {
    const KxGePoint3d target = KxGePoint3d() + anyVector();
    look(anyVector() * 5, anyVector(), target,
         any(0, 1) < 0.5 ? KxGsView::kParallel : KxGsView::kPerspective);
  }

  // Does an option, and expects the camera that comes of it.
  void expectAfter(std::initializer_list<std::wstring> option, const Camera& wanted) {
    // The wanted camera has to be complete before this call, because the option changes the view
    // from which it is derived. The last Enter ends DVIEW.
    user({L"dview all", L""});
    for (const std::wstring& step : option) user({step.c_str()});
    type({L""});
    expectSame(Camera(view), wanted);
    EXPECT_EQ(view.isPerspective(), wanted.isPerspective);
  }

 private:
  RandomNumbers engine_;
};

// Callers round x and y beforehand, so the format drops nothing and the expected camera is derived
// from the very pixel that is sent.
std::wstring pixel(const wchar_t* verb, double x, double y) {
  return text::format(L"!%s %.0f %.0f", verb, x, y);
}

TEST_F(DviewOptions, ADirectionAndAMagnitudeTurnTheCameraAboutTheTarget) {
  // The up vector, turned about the sight by the direction, is the axis of the rotation. The
  // magnitude is negative because the model follows the drag: with direction 0 it turns to the
  // right, so the camera goes to the left.
  const auto rotated = [&](double direction, double magnitude) {
    Camera camera(view);
    const KxGeVector3d before = camera.position - camera.target;
    const KxGeVector3d axis = turned(camera.up, direction, before);
    const KxGeVector3d after = turned(before, -magnitude, axis);
    camera.position = camera.target + after;
    // The axis isn't changed by a rotation about itself, so turning it back by the direction about
    // the new sight gives the new up vector.
    camera.up = turned(axis, -direction, after);
    // The option is expected to leave a parallel view, even if it started from a perspective one.
    camera.isPerspective = false;
    return camera;
  };
  for (int i = 0; i < 100; ++i) {
    lookFromAnywhere();
    // The first twelve rounds take the directions 0, 90, 180 and 270 with a magnitude just past a
    // right angle; the rest are random.
    const double direction = i < 12 ? i % 4 * 90 : any(0, 360), magnitude = i < 12 ? 95 : any(0.1, 359);
    const std::wstring typed = text::format(L"%.17g,%.17g", direction, magnitude);
    const Camera wanted = rotated(direction * kDegree, magnitude * kDegree);
    // Even rounds start a drag and then type the numbers. The wanted camera was taken before the
    // drag, so the drag must leave no trace in it.
    if (i % 2)
      expectAfter({typed}, wanted);
    else
      expectAfter({L"!press 100 100", L"!move 5 5", typed}, wanted);

    lookFromAnywhere();
    const double x = std::round(any(-300, 300)), y = std::round(any(-300, 300));
    // A drag over the full height of 800 pixels is one turn, so 200 pixels straight up mean
    // direction 90 and magnitude 90.
    const double dragged = std::fmod(std::hypot(x, y) / 800, 1) * 360 * kDegree;
    expectAfter({L"!press 600 400", pixel(L"press", 600 + x, 400 - y)}, rotated(std::atan2(y, x), dragged));
  }
}

// From the XY plane and in it.
KxGeVector3d towards(double fromPlane, double inPlane) {
  // An angle of 0 from the plane and 0 in it gives the X axis, and 90 from the plane gives Z
  // whatever the other angle is.
  return {std::cos(fromPlane) * std::cos(inPlane), std::cos(fromPlane) * std::sin(inPlane),
          std::sin(fromPlane)};
}

TEST_F(DviewOptions, TwoAnglesMoveTheCameraOrTheTarget) {
  for (int i = 0; i < 100; ++i) {
    lookFromAnywhere();
    const double distance = sight().length();
    const bool isDragged = i % 2, movesTarget = i % 4 > 1;
    // The ranges keep the cursor inside the view: 600 + 599 is the last column, and the rows run
    // from 10 to 790.
    const double x = std::round(any(-600, 599)), y = std::round(any(-390, 390));
    // The full height spans 180 degrees, so 200 pixels above the centre are 45. Typed rounds that
    // are multiples of 8 look straight along Z, from above for i = 8 and from below for i = 0 and
    // 16.
    const double fromPlane = isDragged ? y / 800 * 180 : i % 8 ? any(-89, 89) : i % 16 ? 90 : -90;
    const double inPlane = isDragged ? x / 1200 * 360 : any(-180, 180);
    Camera wanted(view);
    const KxGeVector3d line = towards(fromPlane * kDegree, inPlane * kDegree) * distance;
    // The same line leads from the target to the camera or from the camera to the target; the
    // other end stays where it is.
    if (movesTarget)
      wanted.target = wanted.position + line;
    else
      wanted.position = wanted.target + line;
    const KxGeVector3d back = line * (1 / distance);
    // Z without its part along the sight. The sign of back cancels out, so this serves both
    // options. Straight above or below nothing of Z would be left to normalise, hence the Y axis.
    wanted.up =
        std::abs(fromPlane) == 90 ? KxGeVector3d::kYAxis : (KxGeVector3d::kZAxis - back * back.z).normal();
    const wchar_t* option = movesTarget ? L"ta" : L"ca";
    if (isDragged)
      expectAfter({option, pixel(L"press", 600 + x, 400 - y)}, wanted);
    else if (i % 3)
      expectAfter({option, text::format(L"%.17g", fromPlane), text::format(L"%.17g", inPlane)}, wanted);
    else
      expectAfter({option, L"t", text::format(L"%.17g", inPlane), text::format(L"%.17g", fromPlane)}, wanted);
  }
}

TEST_F(DviewOptions, EnterTakesTheAnglesAsTheyAre) {
  for (const KxGeVector3d& from :
       {KxGeVector3d{-10, -10, 10}, {30, -40, -5}, {0, 0, 50}, {0, 0, -50}, {7, 0, 0}})
    for (const wchar_t* option : {L"ca", L"ta"}) {
      // The two sights along Z are those with x = 0, and there Z can't serve as the up vector.
      look(from, from.x == 0 ? KxGeVector3d::kYAxis : KxGeVector3d::kZAxis);
      expectAfter({option, L"", L""}, Camera(view));
    }
}

// The default too can be typed.
TEST_F(DviewOptions, AnglesAreShownAsTheyAreTaken) {
  // The camera lies at -10,-10 from the target, which is -135 degrees in the plane and 0 from it.
  look({-10, -10, 0}, KxGeVector3d::kZAxis);
  const std::wstring camera = shownBy({L"dview all", L"", L"ca 0 -135", L""});
  EXPECT_NE(camera.find(L"[Toggle (angle in)] <0>"), std::wstring::npos);
  EXPECT_NE(camera.find(L"[Toggle (angle from)] <-135>"), std::wstring::npos);
  EXPECT_EQ(camera.find(L"must be in range"), std::wstring::npos);
  // Seen from the camera the target lies the opposite way, so its default is 45 and not -135.
  const std::wstring target = shownBy({L"dview all", L"", L"ta", L"", L"", L""});
  EXPECT_NE(target.find(L"<0>"), std::wstring::npos);
  EXPECT_NE(target.find(L"<45>"), std::wstring::npos);
}

TEST_F(DviewOptions, TwistCountsFromTheViewThatStandsUpright) {
  for (int i = 0; i < 50; ++i) {
    look({0, 0, 50}, KxGeVector3d::kYAxis);
    const double first = any(-360, 360);
    Camera wanted(view);
    // A positive twist turns the up vector clockwise: 90 degrees would bring it from Y to X.
    wanted.up = turned(KxGeVector3d::kYAxis, -first * kDegree, KxGeVector3d::kZAxis);
    expectAfter({text::format(L"tw %.17g", first)}, wanted);

    lookFromAnywhere();
    type({L"dview all", L"", text::format(L"tw %.17g", first).c_str(), L""});
    wanted = Camera(view);
    const double x = std::round(any(-500, 500)), y = std::round(any(1, 390));
    // Turning back by the typed twist stands the view upright, then the cursor's angle about the
    // centre is applied. After a twist of 30, a cursor straight above the centre, at 90, turns the
    // up vector by 30 - 90 = -60.
    wanted.up = turned(wanted.up, first * kDegree - std::atan2(y, x), sight());
    expectAfter({L"tw", pixel(L"press", 600 + x, 400 - y)}, wanted);
  }
  look({0, 0, 50}, KxGeVector3d::kYAxis);
  EXPECT_NE(shownBy({L"dview all", L"", L"tw 30 tw x 30", L""}).find(L"<30.00>"), std::wstring::npos);
}

// The ruler spans four fifths of the view, with its marks at 0, 1, 4, 9 and 16.
TEST_F(DviewOptions, DistanceAndZoomTakeAFactor) {
  // On 1200 pixels the ruler runs from 120 to 1080 with a mark every 240, and values between two
  // marks are interpolated linearly: 240 lies halfway from 0 to 1 and gives 0.5, 480 halfway from
  // 1 to 4 and gives 2.5. Past the end the value stays 16.
  const struct {
    int pixel;
    double factor;
  } marks[] = {{240, 0.5}, {360, 1}, {480, 2.5}, {600, 4}, {840, 9}, {1080, 16}, {1199, 16}};
  for (int i = 0; i < 50; ++i) {
    const auto& mark = marks[i % std::size(marks)];
    const double typed = any(0.1, 20);
    // Reads the view when it is called, so it has to be called after lookFromAnywhere and before
    // the option runs, as it is in the arguments below.
    const auto scaled = [&](double distance, double field) {
      Camera camera(view);
      camera.position = camera.target + sight() * distance;
      camera.fieldWidth *= field;
      camera.fieldHeight *= field;
      return camera;
    };
    const std::wstring click = pixel(L"press", mark.pixel, 100);
    lookFromAnywhere();
    expectAfter({L"d", click}, scaled(mark.factor, mark.factor));
    lookFromAnywhere();
    expectAfter({L"d", L"!move 360 5", click}, scaled(mark.factor, mark.factor));
    lookFromAnywhere();
    // A typed distance is absolute while the ruler gives a factor, so it is divided by the present
    // distance. The field grows with the distance.
    const double ratio = typed / sight().length();
    expectAfter({L"d", text::format(L"%.17g", typed)}, scaled(ratio, ratio));
    lookFromAnywhere();
    // Zoom leaves the camera in its place and divides the field by the factor.
    expectAfter({L"z", L"!move 900 5", click}, scaled(1, 1 / mark.factor));
    lookFromAnywhere();
    expectAfter({L"z", text::format(L"%.17g", typed)}, scaled(1, 1 / typed));
  }
  const Camera before(view);
  // Pixel 120 is the ruler's zero mark, a factor that can't be used, so the camera must not move.
  expectAfter({L"d", L"!press 120 400"}, before);
  expectAfter({L"d 0 -3 x"}, before);
}

TEST_F(DviewOptions, PanKeepsAPointUnderTheCursor) {
  // On the floor, where that is seen.
  const auto pointedAt = [&](double x, double y) {
    const KxGePoint3d inView = worldAt(x, y);
    const KxGeVector3d way = view.isPerspective() ? inView - view.position() : -sight();
    // Solves inView.z + part * way.z = 0 for the point where the line of sight meets the floor.
    // With z = 50 and way.z = -25, part is 2.
    const double part = -inView.z / way.z;
    return inView + way * part;
  };
  const auto seesFloor = [&](double x, double y) {
    // In perspective a ray reaches the floor only if its point is nearer to it than the eye. At
    // height 100 a point at z = 80 gives 0.8 and passes, one at 120 gives 1.2 and looks away from
    // it. The quotient works below the floor too.
    const double height = view.position().z;
    return !view.isPerspective() || worldAt(x, y).z / height < 1;
  };
  for (int i = 0; i < 50; ++i) {
    lookFromAnywhere();
    const double x = std::round(any(0, 1199)), y = std::round(any(0, 799));
    // The pixels 5,5 and 900,700 are passed on the way in odd rounds, so they have to meet the
    // floor as well.
    if (!seesFloor(500, 300) || !seesFloor(x, y) || !seesFloor(5, 5) || !seesFloor(900, 700)) continue;
    Camera wanted(view);
    // Moving the camera by this brings the grabbed point under the cursor's last place.
    const KxGeVector3d by = pointedAt(500, 300) - pointedAt(x, y);
    wanted.position = wanted.position + by;
    wanted.target = wanted.target + by;
    if (i % 2)
      expectAfter({L"pa", L"!press 500 300", L"!move 5 5", L"!move 900 700", pixel(L"press", x, y)}, wanted);
    else
      expectAfter({L"pa", L"!press 500 300", pixel(L"press", x, y)}, wanted);
    // From 10,20 to 50,80 the drawing moves by 40,60, so the camera goes the other way. The next
    // pair moves the drawing by -10,-20 and the camera by 10,20.
    wanted.position = wanted.position - KxGeVector3d{40, 60, 0};
    wanted.target = wanted.target - KxGeVector3d{40, 60, 0};
    expectAfter({L"pa 10,20 50,80"}, wanted);
    wanted.position = wanted.position + KxGeVector3d{10, 20, 0};
    wanted.target = wanted.target + KxGeVector3d{10, 20, 0};
    expectAfter({L"pa 10,20 0,0"}, wanted);
  }
}

TEST_F(DviewOptions, PointsGiveTheCameraAndTheTarget) {
  for (int i = 0; i < 50; ++i) {
    lookFromAnywhere();
    const KxGePoint3d target = KxGePoint3d() + anyVector(), camera = KxGePoint3d() + anyVector();
    Camera wanted(view);
    wanted.target = target;
    wanted.position = camera;
    const KxGeVector3d back = (camera - target).normal();
    // When the sight is this close to the Z axis, Y takes over as the axis from which the up
    // vector is made.
    const bool isAlmostUpright = std::abs(back.x) < 1.0 / 64 && std::abs(back.y) < 1.0 / 64;
    const KxGeVector3d axis = isAlmostUpright ? KxGeVector3d::kYAxis : KxGeVector3d::kZAxis;
    wanted.up = (axis - back * back.dotProduct(axis)).normal();
    const auto typed = [](const KxGePoint3d& p) { return text::format(L"%.17g,%.17g,%.17g", p.x, p.y, p.z); };
    // The target is typed a second time as the camera. That is refused with the message looked for
    // below, and the third point is then taken.
    expectAfter({L"po", typed(target), typed(target), typed(camera)}, wanted);
  }
  EXPECT_NE(shown().find(L"may not be coincident"), std::wstring::npos);
  // The last round has already set the up vector by the rule of this option, so accepting both
  // defaults must change nothing.
  const Camera before(view);
  expectAfter({L"po", L"", L""}, before);
}

TEST_F(DviewOptions, TellWhatIsWrongWithAnAnswerAndAskAgain) {
  // The steps are separated by bars and sent one by one. The t before 181 switches to the angle in
  // the plane, whose range is wider than that of the angle from it.
  const struct {
    const wchar_t* steps;
    const wchar_t* message;
  } cases[] = {
      {L"361,10", L"Direction angle must be in the range 0.0 to 360.0."},
      {L"10,361", L"Magnitude angle must be in the range 0.0 to 360.0."},
      {L"30", L"Requires direction and magnitude angles separated by a comma."},
      {L"!press 9 9|what|-1,5|5,-1|!esc", L"Requires direction and magnitude angles separated by a comma."},
      {L"!press 9 9|5,-1|!esc", L"Magnitude angle must be in the range 0.0 to 360.0."},
      {L"ca|91|!esc", L"Angle must be in range -90 to 90."},
      {L"ca|t|181|!esc", L"Angle must be in range -180 to 180."},
      {L"ta|toggles|!esc", L"Requires numeric angle or point."},
      {L"tw|what|!esc", L"Requires numeric angle or point pick."},
      {L"d|0|!esc", L"Value must be positive and nonzero."},
      {L"z|-1|!esc", L"Value must be positive and nonzero."},
  };
  const Camera before(view);
  for (const auto& c : cases) {
    // Otherwise a message left by the case before could satisfy this one.
    host.machine.transcript.clear();
    user({L"dview all", L""});
    for (const KxString& step : kxutSplitString(c.steps, L'|')) user({step});
    type({L""});
    EXPECT_NE(shown().find(c.message), std::wstring::npos) << text::toUtf8(c.steps);
    expectSame(Camera(view), before);
  }
  // Three coordinates aren't a pair of angles, so no message about angles may come.
  EXPECT_EQ(shownBy({L"dview all", L"", L"10,20,30", L""}).find(L"angle"), std::wstring::npos);
}

TEST_F(DviewOptions, TheStatusBarShowsWhatIsDragged) {
  std::wstring seen;
  // Runs inside the waiting option, since 'look is called transparently, and so catches the first
  // pane while the drag still goes on.
  onLook = [&] { seen += std::wstring(host.applicationStatusBar.panes()[0]->text.view()) + L";"; };
  look({0, 0, 50}, KxGeVector3d::kYAxis);
  type({L"dview all",
        L"",
        L"!press 600 400",
        L"!move 600 200",
        L"'look",
        L"!esc",
        L"ca",
        L"!move 900 200",
        L"'look",
        L"t",
        L"!move 900 100",
        L"'look",
        L"!esc",
        L"d",
        L"!move 600 9",
        L"'look",
        L"!esc",
        L"z",
        L"!move 840 9",
        L"'look",
        L"!esc",
        L"tw",
        L"!move 500 400",
        L"'look",
        L"!esc",
        L""});
  // Each text follows from the cursor: 200 of 800 pixels upwards are 90 of 360 degrees, or 45 of
  // 180; 300 of 1200 sideways are 90; the ruler's 4 times the distance 50 is 200; 840 is the mark
  // 9; and left of the centre is 180.
  EXPECT_EQ(seen,
            L"  Dir: 90.00, Mag: 90.00;  Angle: 45.00;  Angle: 90.00;  Distance: 200.0000;"
            L"  Scale factor: 9.000;  Angle: 180.00;");
  EXPECT_EQ(host.applicationStatusBar.panes().size(), 4u);
  for (const KxPane* pane : host.applicationStatusBar.panes()) EXPECT_TRUE(pane->isVisible);
}

}  // namespace
