/*
 * Compares slides with a plain camera that works out independently where a point is seen. In each
 * round a random line is put before a random camera, the view is set to that camera, and MSLIDE
 * writes a slide that is read back as strokes. The comparison goes both ways: strokes must lie on
 * the line, and visible points of the line must lie on a stroke. One test sets the model view
 * itself, the other a viewport on a sheet.
 */
#include <vector>

#include "host/kxcore/documents.h"
#include "host/kxcore/variables.h"
#include "host/kxgs/gs_view.h"
#include "host/view/drawing_view.h"
#include "host/view/kept_view.h"
#include "kxdb/curves.h"
#include "kxdb/viewport.h"
#include "platform/machine/files.h"
#include "platform/machine/machine.h"
#include "tests/kxmd/slide/slide_streams.h"
#include "tests/support/command_test.h"
#include "tests/support/plain_camera.h"

namespace {

class SlideCameras : public CommandTest, protected RandomSpace {
 protected:
  // With FILEDIA at 0 MSLIDE takes the file name from the typed text. The one line made here is
  // moved in each round, so the drawing never holds a second.
  SlideCameras() {
    host.variables.set(L"FILEDIA", short{0});
    type({L"line 0,0 1,1", L""});
    line = newest();
  }

  struct Stroke {
    Place from, to;
  };
  std::vector<Stroke> slide() {
    std::string bytes;
    type({L"mslide C:\\seen"});
    EXPECT_EQ(host.machine.files.read(L"C:\\seen.sld", bytes), FileStatus::Ok);
    const ReadSlide read = readSlide(bytes);
    EXPECT_TRUE(read.whole);
    EXPECT_EQ(read.highX, 1200);
    EXPECT_EQ(read.highY, 800);
    std::vector<Stroke> strokes;
    for (const SlideRecord& record : read.records)
      strokes.push_back({placeOf(record.points[0]), placeOf(record.points.last())});
    return strokes;
  }
  // A slide counts y up from the bottom and a Place counts it down from the top: 100 becomes 700
  // in the window of 800.
  static Place placeOf(const POINT& inSlide) { return {double(inSlide.x), 800.0 - inSlide.y}; }
  // More than 3 pixels from every edge: x between 3 and 1197, y between 3 and 797.
  static bool isInside(const Place& at) { return std::abs(at.x - 600) < 597 && std::abs(at.y - 400) < 397; }
  // Each pixel of the line, and none beside it. What lies at the window's edge may be cut or a frame.
  template <typename Look>
  void expectSeen(Look look) {
    constexpr double kRounding = 2;
    int found = 0;
    for (int i = 0; i < 200; ++i) {
      const PlainCamera camera = anyCamera();
      const KxGePoint3d ends[] = {anyPoint(20), anyPoint(20)};
      {
        // The inner braces close the line, open for writing here, before the slide is taken.
        const KxDbObjectPointer<KxDbLine> changed(line, KxDb::kForWrite);
        changed->setStartPoint(ends[0]);
        changed->setEndPoint(ends[1]);
      }
      look(camera);
      const std::vector<Stroke> strokes = slide();
      for (const Stroke& stroke : strokes)
        for (const Place& end : {stroke.from, stroke.to})
          EXPECT_TRUE(!isInside(end) || camera.distanceToLine(end, ends) < kRounding) << i;
      // Samples 51 points from one end to the other, leaving out those behind or almost at the
      // camera and those near the edge.
      for (int part = 0; part <= 50; ++part) {
        const KxGePoint3d on = ends[0] + (ends[1] - ends[0]) * (part / 50.0);
        const Place seen = camera.seen(on);
        if (camera.depth(on) < 0.01 || !isInside(seen)) continue;
        ++found;
        // Starts at the limit, so a slide without strokes fails the check below instead of passing
        // it.
        double away = kRounding;
        for (const Stroke& stroke : strokes) away = std::min(away, seen.distanceTo(stroke.from, stroke.to));
        EXPECT_LT(away, kRounding) << i;
      }
    }
    // Of 10200 samples over 1000 must have been compared, or the cameras would have looked past
    // the lines and proved little.
    EXPECT_GT(found, 1000);
  }

  KxDbObjectId line;
};

TEST_F(SlideCameras, ASlideShowsWhatTheCameraSees) {
  expectSeen([&](const PlainCamera& camera) { camera.showIn(drawing.view.surface.views.current()); });
}

// The viewport fills the window.
TEST_F(SlideCameras, ASlideOfASheetShowsWhatItsViewportSees) {
  type({L"layout Layout1", L"erase all", L"", L"mview 10,10 160,110"});
  const KxDbObjectId viewport = newest();
  // The paper view, 150 by 100 around (85, 60), covers just the viewport from (10, 10) to (160,
  // 110). Its shape is that of the 1200 by 800 window.
  drawing.view.surface.views.ofPaper().setView({85, 60, 1}, {85, 60, 0}, KxGeVector3d::kYAxis, 150, 100);
  expectSeen([&](const PlainCamera& camera) {
    GsView view;
    camera.showIn(view);
    keepView(view, *KxDbObjectPointer<KxDbViewport>(viewport, KxDb::kForWrite));
  });
}

}  // namespace
