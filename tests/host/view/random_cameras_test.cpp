/*
 * Compares the program's views with a plain camera model under random positions, directions and
 * projections. The model works out by itself where a point is seen, how deep it lies and which ray
 * belongs to a pixel, and the tests hold picking, snapping, zooming, selection windows, files and
 * sheets against it. A round usually shows a camera in the current view, places random geometry,
 * skips what is too close to a limit to be decided, and then compares. Several tests count the
 * rounds that were really checked, so that skipping cannot empty them unnoticed.
 */
#include <cmath>
#include <limits>
#include <optional>

#include "host/kxcore/documents.h"
#include "host/kxcore/prompts.h"
#include "host/kxcore/variables.h"
#include "host/kxdb/drawing_state.h"
#include "host/view/drawing_view.h"
#include "host/view/kept_view.h"
#include "host/view/pick_window.h"
#include "host/view/picking.h"
#include "host/view/point_snap.h"
#include "host/view/seen_space.h"
#include "kxbase/status.h"
#include "kxcore/coordinates.h"
#include "kxcore/prompts.h"
#include "kxcore/zoom.h"
#include "kxdb/block.h"
#include "kxdb/curves.h"
#include "kxdb/view_records.h"
#include "kxdb/viewport.h"
#include "tests/support/host_test.h"
#include "tests/support/plain_camera.h"

namespace {

// Brings the random numbers, points and cameras of RandomSpace together with an open document,
// whose current view takes over the camera.
class RandomCameras : public DocumentTest, protected RandomSpace {
 protected:
  void look(const PlainCamera& camera) { camera.showIn(drawing.view.surface.views.current()); }
  // A line, in place of all that was there.
  void drawOnly(const KxGePoint3d (&ends)[2]) {
    // The empty line ends the selection of what is to be erased. The new line is then appended
    // directly, so neither the camera nor the axes of the test affect where it lies.
    type({L"erase all", L""});
    const KxDbObjectPointer<KxDbBlockTableRecord> space(drawing.database->modelSpaceId(), KxDb::kForWrite);
    const KxDbObjectPointer<KxDbLine> line(new KxDbLine);
    line->setStartPoint(ends[0]);
    line->setEndPoint(ends[1]);
    space->appendKxDbEntity(line.get());
  }
};

TEST_F(RandomCameras, AClickMeetsThePlaneOnWhichOneDraws) {
  // Circles of earlier rounds stay in the drawing, and with snapping on a click could jump to one
  // of them.
  host.variables.set(L"OSMODE", short{0});
  for (int i = 0; i < 100; ++i) {
    const PlainCamera camera = anyCamera();
    look(camera);
    const KxGePoint3d origin = anyPoint(10);
    // The cross product with a second direction gives a random normal at right angles to x. The y
    // axis set below is normal times x, which makes the three axes right-handed.
    const KxGeVector3d x = anyDirection(), normal = x.crossProduct(anyDirection()).normal();
    drawing.database->setUcsorg(origin);
    drawing.database->setUcsxdir(x);
    drawing.database->setUcsydir(normal.crossProduct(x));
    const double elevation = i % 2 ? any(-3, 3) : 0;
    drawing.database->setElevation(elevation);

    // Whole numbers, because pixels are passed on as integers further down.
    const Place pixel{std::round(any(0, 1199)), std::round(any(0, 799))};
    const KxGePoint3d inView = camera.inTargetPlane(pixel);
    const KxGeVector3d sight = camera.sight(pixel);
    // How far to go along the ray from the target plane until the height above the origin equals
    // the elevation. A start 2 above a plane at elevation 0, with the ray going straight against
    // the normal, gives (0 - 2) / -1 = 2.
    const double way = (elevation - (inView - origin).dotProduct(normal)) / sight.dotProduct(normal);
    const KxGePoint3d met = inView + sight * way;
    const double depth = camera.depth(met);
    // A ray almost parallel to the plane meets it very far away, and a meeting point at almost no
    // depth may fall on either side of the camera by rounding alone.
    if (std::abs(way) > 1e5 || std::abs(depth) < 0.001) continue;
    type({L"circle", text::format(L"!press %g %g", pixel.x, pixel.y).c_str(), L"1"});
    // Where the plane is met behind the camera, the point in the target plane is the answer
    // instead.
    const KxGePoint3d centre = newest<KxDbCircle>()->center(), wanted = depth > 0 ? met : inView;
    // An error in the direction of the ray grows with the distance travelled, so the tolerance
    // grows with it.
    EXPECT_LT(centre.distanceTo(wanted), 1e-6 * (1 + std::abs(way))) << i;
    EXPECT_LT(camera.seen(centre).distanceTo(pixel), 1e-3) << i;
    const KxGePoint3d dropped =
        vrtfPixel2Ucs(static_cast<int>(pixel.x), static_cast<int>(pixel.y), nullptr, nullptr);
    // The pixel function answers in the axes of the user, so its point is taken to the world
    // before it is compared.
    EXPECT_LT(kxdbUcs2Wcs(dropped).distanceTo(wanted), 1e-6 * (1 + std::abs(way))) << i;
  }
}

// Those that reach behind the camera too, and nowhere else.
TEST_F(RandomCameras, LinesAndTheirEndsAreFoundWhereTheyAreSeen) {
  constexpr double kReach = 3;
  int found = 0;
  for (int i = 0; i < 300; ++i) {
    const PlainCamera camera = anyCamera();
    look(camera);
    const KxGePoint3d ends[] = {anyPoint(40), anyPoint(40)};
    drawOnly(ends);
    // Most pixels lie where the whole line would be, some of it behind the camera.
    const KxGePoint3d on = ends[0] + (ends[1] - ends[0]) * any(0, 1);
    // Three of four rounds take the whole pixel nearest to a point of the line. Each fourth takes
    // the exact place of an end, alternately the first and the second: i = 0 gives end 0 and i = 4
    // gives end 1.
    const Place pixel = i % 4 ? Place{std::round(camera.seen(on).x), std::round(camera.seen(on).y)}
                              : camera.seen(ends[i / 4 % 2]);
    // Written as a negation so that a place that is not a number is skipped too, since comparisons
    // with it are false.
    if (!(std::abs(pixel.x) < 1e4 && std::abs(pixel.y) < 1e4)) continue;

    const double away = camera.distanceToLine(pixel, ends);
    const KxGePoint3d at = camera.inTargetPlane(pixel);
    // Within a tenth of a pixel of the reach, rounding decides whether the line is hit, so those
    // rounds say nothing.
    if (std::abs(away - kReach) > 0.1) {
      EXPECT_EQ(!entityAt(*drawing.database, kxdbWcs2Ucs(at)).isNull(), away < kReach) << i << ": " << away;
      found += away < kReach;
    }
    // Snaps to end points only.
    host.variables.set(L"OSMODE", short{1});
    // Without an end in reach the point has to come back unchanged.
    KxGePoint3d wanted = at;
    double least = kReach;
    for (const int end : {0, 1}) {
      const Place shown = camera.seen(ends[end]);
      // The larger of the two offsets counts, so the reach is a square around the pixel and not a
      // circle. Offsets of 2 and 2.5 are in reach although the distance is 3.2.
      const double off = std::max(std::abs(shown.x - pixel.x), std::abs(shown.y - pixel.y));
      // Ends behind or too close to the camera are not seen and must not attract the point. The
      // reach shrinks to the nearest end so far, so the second replaces the first only if it is
      // closer.
      if (camera.depth(ends[end]) <= PlainCamera::kNear || off >= least) continue;
      least = off;
      wanted = ends[end];
    }
    EXPECT_LT(snapped(at).distanceTo(wanted), 1e-9) << i;
  }
  EXPECT_GT(found, 50);
}

// However far away that is, and as large as the window allows where all of it is equally far away.
TEST_F(RandomCameras, AWindowShowsWhatLayInIt) {
  GsView& view = drawing.view.surface.views.current();
  int zoomed = 0;
  for (int i = 0; i < 300; ++i) {
    const PlainCamera camera = anyCamera();
    look(camera);
    const KxGePoint3d start = anyPoint(15);
    // Odd rounds take two unrelated points. Even rounds put the second end half a unit to the
    // right as the camera sees it, so both are equally deep and the result can be computed
    // exactly.
    const KxGePoint3d ends[] = {start, i % 2 ? anyPoint(15) : start + camera.right * 0.5};
    if (camera.depth(ends[0]) < 0.1 || camera.depth(ends[1]) < 0.1) continue;
    const Place a = camera.seen(ends[0]), b = camera.seen(ends[1]);
    // The window leaves 2 to 50 pixels around the line on each side and is rounded outward, so
    // rounding to whole pixels cannot cut off an end.
    const double left = std::floor(std::min(a.x, b.x) - any(2, 50));
    const double right = std::ceil(std::max(a.x, b.x) + any(2, 50));
    const double top = std::floor(std::min(a.y, b.y) - any(2, 50));
    const double bottom = std::ceil(std::max(a.y, b.y) + any(2, 50));
    // The window must lie within the view, as one drawn by hand would.
    if (left < 0 || top < 0 || right > 1199 || bottom > 799) continue;
    drawOnly(ends);
    const auto pointed = [](double x, double y) {
      return vrtfPixel2Ucs(static_cast<int>(x), static_cast<int>(y), nullptr, nullptr);
    };
    kxedZoomWindow(pointed(left, bottom), pointed(right, top), &view);
    ++zoomed;
    // Read after the zoom, since it describes the new camera.
    const KxGeMatrix3d toDevice = view.worldToDeviceMatrix();
    for (const KxGePoint3d& end : ends) {
      const KxGePoint3d seen = toDevice * end;
      EXPECT_TRUE(seen.x > 0 && seen.x < 1200 && seen.y > 0 && seen.y < 800)
          << i << ": " << seen.x << ", " << seen.y;
    }
    if (i % 2) continue;
    // The tighter side limits the enlargement. A window of 300 by 100 pixels could grow 4 times in
    // width and 8 times in height, so it grows 4 times, and a point 30 pixels right of its middle
    // lands at 600 + 30 * 4 = 720.
    const double larger = std::min(1200 / (right - left), 800 / (bottom - top));
    const KxGePoint3d seen = toDevice * start;
    EXPECT_NEAR(seen.x, 600 + (a.x - (left + right) / 2) * larger, 0.1) << i;
    EXPECT_NEAR(seen.y, 400 + (a.y - (top + bottom) / 2) * larger, 0.1) << i;
  }
  EXPECT_GT(zoomed, 50);
}

TEST_F(RandomCameras, ATypedWindowIsShownWithAllItsCorners) {
  GsView& view = drawing.view.surface.views.current();
  for (const double turn : {-0.8, 0.0, 0.3, 2.0}) {
    // Each zoom changes the view, so every turn starts again from the same one.
    view.setView({0, 0, 1}, {}, {0, 1, 0}, 1200, 800);
    drawing.database->setUcsxdir({std::cos(turn), std::sin(turn), 0});
    drawing.database->setUcsydir({-std::sin(turn), std::cos(turn), 0});
    KxGePoint3d opposite;
    // Has to be given before the corner is asked for. From the first corner at (100, 0) it leads
    // to (400, 100) in the turned axes.
    user({L"@300,100"});
    kxedGetCorner({100, 0, 0}, L"", opposite);
    kxedZoomWindow({100, 0, 0}, opposite, &view);
    // With these turns the corners fit into the view even before the zoom, so only the smaller
    // field shows that there was one.
    EXPECT_LT(view.fieldHeight(), 800);
    for (const KxGePoint3d& corner : {KxGePoint3d{100, 0, 0}, KxGePoint3d{400, 0, 0},
                                      KxGePoint3d{400, 100, 0}, KxGePoint3d{100, 100, 0}}) {
      // In the coordinates of the eye the middle of the view is the origin, so half of the field
      // is the limit to each side. The small allowance lets a corner lie right on the border.
      const KxGePoint3d eye = view.viewingMatrix() * kxdbUcs2Wcs(corner);
      EXPECT_LE(std::abs(eye.x), view.fieldWidth() / 2 + 1e-6) << turn;
      EXPECT_LE(std::abs(eye.y), view.fieldHeight() / 2 + 1e-6) << turn;
    }
  }
}

TEST_F(RandomCameras, AWindowOnTheScreenTakesWhatIsSeenInIt) {
  int whole = 0, some = 0;
  for (int i = 0; i < 300; ++i) {
    const PlainCamera camera = anyCamera();
    look(camera);
    const KxGePoint3d ends[] = {anyPoint(8), anyPoint(8)};
    drawOnly(ends);
    const double from = i % 2 ? 0.5 : 0;  // every other window takes in the middle
    // With from = 0.5 the first corner falls into the upper left quarter and the second into the
    // lower right one. With 0 both may lie anywhere and in either order, which is why the limits
    // below are sorted.
    const Place a{any(0, 1200 * (1 - from)), any(0, 800 * (1 - from))},
        b{any(1200 * from, 1200), any(800 * from, 800)};
    // The border widens the window by that many pixels on each side. A point at almost no depth or
    // behind the camera counts as unseen, even if its computed place falls inside.
    const auto isSeenInside = [&](const KxGePoint3d& point, double border) {
      const Place at = camera.seen(point);
      return camera.depth(point) > 0.01 && at.x > std::min(a.x, b.x) - border &&
             at.x < std::max(a.x, b.x) + border && at.y > std::min(a.y, b.y) - border &&
             at.y < std::max(a.y, b.y) + border;
    };
    const PickWindow window(camera.inTargetPlane(a), camera.inTargetPlane(b));
    // Both ends suffice for a straight line, because the window and the space in front of the
    // camera have no hollows that the line could leave and enter again.
    const bool isWhole = isSeenInside(ends[0], 0) && isSeenInside(ends[1], 0);
    EXPECT_EQ(window.contains(ends[0]), isSeenInside(ends[0], 0)) << i;
    EXPECT_EQ(window.containsAllOf(newest()), isWhole) << i;
    constexpr int kParts = 1000;
    // Samples 1001 points of the line. A sample inside proves that the line must be taken.
    const auto isAnySeenInside = [&](double border) {
      for (int part = 0; part <= kParts; ++part)
        if (isSeenInside(ends[0] + (ends[1] - ends[0]) * (double(part) / kParts), border)) return true;
      return false;
    };
    if (isAnySeenInside(0)) {
      EXPECT_TRUE(window.containsSomeOf(newest())) << i;
    }
    // The opposite needs more care, as a line can cross a corner of the window between two
    // samples. It must stay 20 pixels away from the window, and both ends must be clearly in front
    // of the camera, near which neighbouring samples lie far apart on the screen.
    if (!isAnySeenInside(20) && camera.depth(ends[0]) > 0.1 && camera.depth(ends[1]) > 0.1) {
      EXPECT_FALSE(window.containsSomeOf(newest())) << i;
    }
    whole += isWhole;
    some += isAnySeenInside(0);
  }
  EXPECT_GT(whole, 10);
  EXPECT_GT(some, 50);
}

// From any side, and however small it is there.
TEST_F(RandomCameras, ATypedWindowLiesAlongTheAxesInWhichItIsTyped) {
  int inside = 0;
  for (int i = 0; i < 300; ++i) {
    PlainCamera camera = anyCamera();
    // A field 100000 times larger shrinks the window to far less than a pixel in views without
    // perspective.
    if (!camera.isPerspective) camera.width *= 1e5, camera.height *= 1e5;
    look(camera);
    const KxGeVector3d x = anyDirection(), normal = x.crossProduct(anyDirection()).normal();
    drawing.database->setUcsorg(anyPoint(10));
    drawing.database->setUcsxdir(x);
    drawing.database->setUcsydir(normal.crossProduct(x));
    KxGePoint3d corner = anyPoint(10), opposite = anyPoint(10), point = anyPoint(10);
    // Pointers to the three coordinates let the code below choose an axis by number.
    constexpr double KxGePoint3d::*kAxes[] = {&KxGePoint3d::x, &KxGePoint3d::y, &KxGePoint3d::z};
    const auto level = kAxes[i % 3];
    // All three points share one coordinate, so the window is flat and the tested point lies in
    // its plane. The shared axis changes from round to round.
    opposite.*level = point.*level = corner.*level;
    // The corners are passed as arguments and do not come from this text, which only makes the
    // last input a typed one.
    host.prompts.lastInput = L"1,1";
    const PickWindow window = PickWindow::justGiven(corner, opposite);
    // Compares coordinate by coordinate with the limits included. On the shared axis the three
    // values are equal, so it excludes nothing.
    const bool isInside = std::all_of(std::begin(kAxes), std::end(kAxes), [&](auto axis) {
      return point.*axis >= std::min(corner.*axis, opposite.*axis) &&
             point.*axis <= std::max(corner.*axis, opposite.*axis);
    });
    if (camera.depth(kxdbUcs2Wcs(corner)) < 0.1 || camera.depth(kxdbUcs2Wcs(point)) < 0.1) continue;
    EXPECT_EQ(window.contains(kxdbUcs2Wcs(point)), isInside) << i;
    inside += isInside;
  }
  EXPECT_GT(inside, 10);
}

TEST_F(RandomCameras, ThePerspectiveBelongsToTheCameraThatTheDrawingKeeps) {
  GsView& view = drawing.view.surface.views.current();
  Journal& journal = drawing.database->state().journal;
  // Reads the flag from the record in the database and not from the view, to show that the drawing
  // keeps the change.
  const auto isKept = [&] {
    return KxDbObjectPointer<KxDbViewportTableRecord>(kxdbGetCurVportTableRecordId(drawing.database.get()))
        ->perspectiveEnabled();
  };
  for (int i = 0; i < 50; ++i) {
    const PlainCamera camera = anyCamera();
    look(camera);
    {
      // The braces end this guard before the step begins whose undo is tested.
      const UnnoticedChange unnoticed(*drawing.database);
      vrPropagateActiveViewChanges(&drawing.view.surface, drawing.database.get(), false, 0, false, false,
                                   nullptr);
    }
    const Camera before(view);
    // One step encloses the change, so a single undo takes it back. The value is the opposite of
    // what the camera has, so every round really switches.
    journal.beginStep(L"SETVAR");
    host.variables.set(L"PERSPECTIVE", static_cast<short>(!camera.isPerspective));
    journal.endStep();
    const Camera after(view);
    EXPECT_EQ(after.isPerspective, !camera.isPerspective);
    EXPECT_EQ(isKept(), !camera.isPerspective);
    journal.undo();
    EXPECT_TRUE(Camera(view).looksLike(before)) << i;
    journal.redo();
    EXPECT_TRUE(Camera(view).looksLike(after)) << i;
    // The redo has left the switched camera in the view, so going back to the previous view must
    // give the first one again. The check of the twist below relies on that.
    ASSERT_EQ(kxedZoomPrevious(&view, nullptr), RTNORM);
    EXPECT_TRUE(Camera(view).looksLike(before)) << i;

    // The direction to the right of a camera that stands upright: with back pointing to -y, the z
    // axis times back gives +x. It is shorter than 1 unless back is level, hence the normal below.
    const KxGeVector3d across = KxGeVector3d::kZAxis.crossProduct(camera.back);
    const double twist = std::get<double>(*host.variables.get(L"VIEWTWIST"));
    // Turns the camera's own right side back by the twist, after which it has to agree with the
    // upright one.
    const KxGeVector3d plainRight = camera.right * std::cos(twist) + camera.up * std::sin(twist);
    EXPECT_LT((plainRight - across.normal()).length(), 1e-6) << i;
  }
}

// Of the model and of the viewports on sheets.
TEST_F(RandomCameras, FilesKeepTheCameras) {
  type({L"layout Layout1", L"mview 10,10 160,110"});
  // Noted while the viewport is the newest object, before the change back to the model whose view
  // takes the first camera.
  const KxDbObjectId viewport = newest();
  type({L"model"});
  for (int i = 0; i < 20; ++i) {
    look(anyCamera());
    // Brings the camera of the view into the drawing, from which the file is written.
    vrPropagateActiveViewChanges(&drawing.view.surface, drawing.database.get(), false, 0, false, false,
                                 nullptr);
    // Serves only to carry a second camera into the viewport's record; it is compared again once
    // the file has been read.
    GsView onSheet;
    onSheet.setViewport({{0, 800}, {1200, 0}});
    anyCamera().showIn(onSheet);
    keepView(onSheet, *KxDbObjectPointer<KxDbViewport>(viewport, KxDb::kForWrite));

    ASSERT_EQ(drawing.database->saveAs(L"C:\\kept.kxd"), Kstx::eOk);
    auto again = std::make_unique<KxDbDatabase>(false);
    ASSERT_EQ(again->readDwgFile(L"C:\\kept.kxd"), Kstx::eOk);
    Document& opened = host.documents.add(L"kept.kxd", std::move(again));
    EXPECT_TRUE(
        Camera(opened.view.surface.views.current()).looksLike(Camera(drawing.view.surface.views.current())))
        << i;
    type({L"layout Layout1"});
    EXPECT_TRUE(showsKept(onSheet, *newest<KxDbViewport>())) << i;
    // Each round reads the file into a document of its own, which is not needed after the
    // comparison.
    host.documents.close(opened);
  }
}

// A sheet shows what its viewport's own camera sees.
TEST_F(RandomCameras, ViewportsShowTheirViewOnPaper) {
  const KxDbObjectId line = [&] {
    type({L"line 0,0 1,1", L""});
    return newest();
  }();
  type({L"layout Layout1", L"mview 10,10 160,110"});
  const KxDbObjectId id = newest();
  int shownWhole = 0;
  for (int i = 0; i < 200; ++i) {
    const PlainCamera camera = anyCamera();
    const KxGePoint3d ends[] = {anyPoint(15), anyPoint(15)};
    {
      // The same line and viewport are changed in each round. The block closes them before the
      // sheet is drawn.
      const KxDbObjectPointer<KxDbLine> changed(line, KxDb::kForWrite);
      changed->setStartPoint(ends[0]);
      changed->setEndPoint(ends[1]);
      GsView view;
      camera.showIn(view);
      keepView(view, *KxDbObjectPointer<KxDbViewport>(id, KxDb::kForWrite));
    }
    // The viewport is 150 by 100 units with its lower left corner at (10, 10), so 8 pixels make
    // one unit. Pixel (600, 400) comes out at (10 + 75, 110 - 50) = (85, 60).
    const auto onPaper = [&](const KxGePoint3d& point) {
      const Place seen = camera.seen(point);
      return KxGePoint3d{10 + seen.x / 1200 * 150, 110 - seen.y / 800 * 100, 0};
    };
    // Stays a pixel away from the border, where rounding could decide whether an end is cut off.
    const auto isInside = [&](const KxGePoint3d& point) {
      const Place seen = camera.seen(point);
      return camera.depth(point) > 0.01 && seen.x > 1 && seen.x < 1199 && seen.y > 1 && seen.y < 799;
    };
    Picture picture(drawing.view.surface.views.ofPaper());
    drawSeen(picture, drawing.view.surface.views, *drawing.database);
    // Each visible end is checked by itself, so lines of which the border cuts off the other end
    // count too. If no line is drawn at all, least stays huge and the check fails.
    for (const int end : {0, 1}) {
      if (!isInside(ends[end])) continue;
      double least = 1e9;
      for (const Picture::Element& element : picture.elements())
        if (element.shape == Picture::Element::Line)
          for (const KxGePoint3d& point : element.points)
            least = std::min(least, point.distanceTo(onPaper(ends[end])));
      EXPECT_LT(least, 0.01) << i;
    }
    if (!isInside(ends[0]) || !isInside(ends[1])) continue;
    ++shownWhole;
    // A straight line stays straight in perspective, so the middle between the two seen ends lies
    // on the drawn line, even if it is not the middle of the line in space.
    const KxGePoint3d middle = onPaper(ends[0]) + (onPaper(ends[1]) - onPaper(ends[0])) * 0.5;
    // Picking through the viewport is expected to find the line only where its camera has no
    // perspective.
    EXPECT_EQ(!modelPathAt(*drawing.database, middle).empty(), !camera.isPerspective) << i;
  }
  EXPECT_GT(shownWhole, 20);
}

}  // namespace
