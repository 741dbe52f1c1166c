/*
 * Follows slide records to their two targets: a device context, for previews, and a view, for
 * slides shown over a drawing. The preview tests write slide files to the simulated machine and
 * inspect what the context was told to draw; the view tests read a slide from memory and collect
 * the picture's elements. Both cover placing, colours and refused input, and a last test feeds
 * randomly damaged slides to both.
 */
#include "host/kxgi/picture.h"
#include "platform/machine/device_context.h"
#include "platform/machine/files.h"
#include "platform/machine/ledger.h"
#include "platform/machine/machine.h"
#include "slide/slide_drawable.h"
#include "slide/slide_render.h"
#include "slide/slide_service.h"
#include "tests/kxmd/slide/slide_streams.h"
#include "tests/support/host_test.h"
#include "tests/support/random_numbers.h"

namespace {

using enum SlideKind;
using Drawn = HDC__::Drawn;

// One record of each kind, and a last vector in colour 0, which comes out black in a preview and
// in the background's colour in a view.
const SlideRecordList kSlide = {{Vector, 1, {{0, 0}, {200, 100}}},
                                {Fill, 3, {{0, 0}, {200, 0}, {200, 100}}},
                                {Dot, 5, {{100, 50}}},
                                {Vector, 0, {{0, 100}, {200, 0}}}};

// Compares with a tolerance, since scaled points needn't be exact. The ASSERT leaves only this
// helper, so the calling test goes on after it.
void expectPoints(const Drawn& drawn, std::initializer_list<Drawn::Point> expected) {
  ASSERT_EQ(drawn.points.size(), expected.size());
  for (std::size_t i = 0; i < expected.size(); ++i) {
    EXPECT_NEAR(drawn.points[i].x, expected.begin()[i].x, 1e-3);
    EXPECT_NEAR(drawn.points[i].y, expected.begin()[i].y, 1e-3);
  }
}

class SlidePreview : public HostTest {
 protected:
  HDC__ context;
  CSlide service;
};

TEST_F(SlidePreview, FillsTheRectangleAndKeepsItsShape) {
  host.machine.files.replace(L"C:\\a.sld", slideBytes(200, 100, kSlide));
  ASSERT_TRUE(service.drawFile(L"c:\\A.SLD", &context, {1000, 500, 1100, 600}));
  ASSERT_EQ(context.drawn.size(), 4u);
  // Scaled by a half, the slide is 100 by 50 in a square of 100, which leaves 25 above and below.
  // Its (0, 0) is the lower left, (1000, 575), and its middle (1050, 550).
  expectPoints(context.drawn[0], {{1000, 575}, {1100, 525}});
  EXPECT_EQ(context.drawn[0].color, RGB(255, 0, 0));
  EXPECT_EQ(context.drawn[1].shape, Drawn::Area);
  EXPECT_EQ(context.drawn[1].color, RGB(0, 255, 0));
  EXPECT_EQ(context.drawn[2].shape, Drawn::Pixel);
  expectPoints(context.drawn[2], {{1050, 550}});
  EXPECT_EQ(context.drawn[3].color, RGB(0, 0, 0));
  // The context belongs to the caller, so its transform and mode must be as before, and every
  // drawing object made on the way must be gone.
  EXPECT_EQ(context.transform, XFORM());
  EXPECT_EQ(context.mode, GM_COMPATIBLE);
  EXPECT_EQ(host.machine.ledger.count(L"pen, brush, font or bitmap"), 0);
}

TEST_F(SlidePreview, DrawsNothingWithoutAWholeSlideOrRoomForIt) {
  const std::string whole = slideBytes(200, 100, kSlide);
  Files& files = host.machine.files;
  files.replace(L"C:\\whole.sld", whole);
  files.replace(L"C:\\cut.sld", whole.substr(0, whole.size() - 1));
  files.replace(L"C:\\flat.sld", slideBytes(200, 0, kSlide));
  files.replace(L"C:\\mirrored.sld", slideBytes(-200, 100, kSlide));
  // A slide cut by one byte, one without height, one with a negative width, no file at all, and a
  // folder.
  for (const wchar_t* name : {L"C:\\cut.sld", L"C:\\flat.sld", L"C:\\mirrored.sld", L"C:\\none.sld", L"C:\\"})
    EXPECT_FALSE(service.drawFile(name, &context, {0, 0, 100, 100})) << name;
  // A rectangle without width, and one whose corners are the wrong way round.
  for (const RECT& none : {RECT{5, 5, 5, 90}, RECT{90, 90, 5, 5}})
    EXPECT_FALSE(service.drawFile(L"C:\\whole.sld", &context, none));
  EXPECT_FALSE(service.drawFromLibrary(L"C:\\whole.sld", L"a", &context, {0, 0, 100, 100}));
  // The context was shared by all the tries above, so this also rules out a partial drawing before
  // a refusal.
  EXPECT_TRUE(context.drawn.empty());
}

class ShownSlide : public HostTest {
 protected:
  // Shows 30 to 70 both ways.
  ShownSlide() { view.setView({50, 50, 1}, {50, 50, 0}, KxGeVector3d::kYAxis, 40, 40); }

  // Takes its own copy, because fmemopen wants a buffer it could write to. The slide is read
  // before the stream and the copy go.
  std::vector<Picture::Element> draw(std::string bytes) {
    const auto slide = std::make_unique<CGrSlide>();
    std::FILE* file = fmemopen(bytes.data(), bytes.size(), "rb");
    slide->read(file);
    std::fclose(file);
    Picture picture(view);
    picture.draw(*slide);
    return picture.elements();
  }

  KxGsView view;
};

TEST_F(ShownSlide, LiesOnTheBackgroundInTheMiddleOfTheView) {
  const auto shown = draw(slideBytes(200, 100, kSlide));
  // The background is added and the dot left out: 4 records - 1 + 1.
  ASSERT_EQ(shown.size(), 4u) << "the view shows no dots";
  KxCmEntityColor background;
  background.setRGB(33, 40, 48);
  EXPECT_EQ(shown[0].shape, Picture::Element::Area);
  EXPECT_EQ(shown[0].color, background);
  EXPECT_TRUE(shown[0].points[2].isEqualTo({70, 70, 0}));
  EXPECT_EQ(shown[1].color.colorIndex(), 1);
  // 95 percent of the 40 units is 38, so x runs from 31 to 69. The slide is half as high as wide,
  // 19, so y runs from 31 to 50.
  EXPECT_TRUE(shown[1].points[0].isEqualTo({31, 31, 0}));
  EXPECT_TRUE(shown[1].points[1].isEqualTo({69, 50, 0}));
  EXPECT_EQ(shown[2].shape, Picture::Element::Area);
  EXPECT_EQ(shown[3].color, background);
}

TEST_F(ShownSlide, OfADamagedFileDoesNoHarm) {
  // Without height there is no scale, and not even the background is drawn.
  EXPECT_TRUE(draw(slideBytes(200, 0, kSlide)).empty());
  const std::string whole = slideBytes(200, 100, kSlide);
  RandomNumbers random;
  for (int i = 0; i < 5000; ++i) {
    std::string changed = whole;
    // Changes one to three bytes, but from byte 19 on: with a damaged start the file would be
    // turned away before the rest was read.
    for (std::size_t n = 1 + random() % 3; n > 0; --n)
      changed[19 + random() % (changed.size() - 19)] = static_cast<char>(random() % 256);
    for (const Picture::Element& element : draw(changed))
      for (const KxGePoint3d& point : element.points) ASSERT_TRUE(std::isfinite(point.x + point.y));
    const ReadSlide slide = readSlide(changed);
    HDC__ context;
    // Nothing is compared here; drawing whatever was read just has to come to an end.
    renderSlideToDC(&context, {0, 0, 100, 100}, slide.records, slide.highX, slide.highY);
  }
}

}  // namespace
