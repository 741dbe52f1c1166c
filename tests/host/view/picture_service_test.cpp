/*
 * Checks the service that draws entities of a drawing into a device context. The context used here
 * keeps a list of what was drawn, so the tests compare colours, points, fonts and pen widths
 * instead of pixels. Entities come from typed commands or are appended directly, then one call
 * draws them and the list is read.
 */
#include "kxgi/picture_service.h"

#include <numbers>

#include "host/kxcore/documents.h"
#include "kxbase/registry.h"
#include "kxdb/block.h"
#include "kxdb/database.h"
#include "kxdb/entity.h"
#include "kxdb/text.h"
#include "platform/machine/device_context.h"
#include "tests/support/host_test.h"

namespace {

class DrawnPictures : public DocumentTest {
 protected:
  // Draws the whole current space into a place of 100 by 50 pixels and returns what the service
  // reports, which is false when the interrupt ended it early.
  bool draw(const KxGiPictureLook& look, KxInterrupt* interrupt = nullptr) {
    auto* service = KxGiPictureService::cast(kxrxGetService(KxGiPictureService::kNumber));
    const KxDbObjectPointer<KxDbBlockTableRecord> space(drawing.database->currentSpaceId());
    // Keeps the entities open while they are drawn, because the array handed to the service holds
    // bare pointers. Growth of the vector moves the smart pointers but not the entities they point
    // to.
    std::vector<KxDbObjectPointer<KxDbEntity>> opened;
    KxArray<KxDbEntity*> entities;
    for (const KxDbObjectId id : space->entityIds()) entities.append(opened.emplace_back(id).get());
    context.drawn.clear();
    service->setInterrupt(interrupt);
    const bool isDone = service->drawEntities(*drawing.database, &context, {0, 0, 100, 50}, entities, look);
    // The service outlives this call, while the interrupt may be a local of the test, so it must
    // not stay set.
    service->setInterrupt(nullptr);
    return isDone;
  }
  // One line for each element: its text, its colour and its points. The colour is printed as
  // Windows stores it, with blue first and red last, so 302821 is red 0x21, green 0x28, blue 0x30.
  std::wstring seen() const {
    std::wstring all;
    for (const Drawn& element : context.drawn) {
      all += element.text + text::format(L"%06x", element.color);
      for (const Drawn::Point& point : element.points) all += text::format(L" %g,%g", point.x, point.y);
      all += L"\n";
    }
    return all;
  }

  HDC__ context;
};

TEST_F(DrawnPictures, FillTheirPlaceInColoursThatCanBeSeen) {
  type({L"line 10,10 30,20", L""});
  EXPECT_TRUE(draw({}));
  // The line spans 20 by 10 units, which fills 100 by 50 pixels at a factor of 5. Rows count
  // downward, so its lower left end comes out at 0,50 and its upper right end at 100,0.
  EXPECT_EQ(seen(), L"000000 0,50 100,0\n");
  EXPECT_TRUE(draw({.background = KxGiPictureLook::kDisplayBackground, .fillsBackground = true}));
  EXPECT_EQ(seen(), L"302821 0,0 100,0 100,50 0,50\nffffff 0,50 100,0\n");
  EXPECT_TRUE(draw({.foreground = KxGiPictureLook::kBright, .lineWidth = 3}));
  EXPECT_EQ(context.drawn.at(0).penWidth, 3);
  EXPECT_EQ(context.drawn.at(0).color, RGB(255, 255, 255));
}

TEST_F(DrawnPictures, KeepTextsAsTexts) {
  type({L"line 0,0 40,20", L""});
  {
    // The inner block closes the space and the text before draw opens them again.
    const KxDbObjectPointer<KxDbBlockTableRecord> space(drawing.database->modelSpaceId(), KxDb::kForWrite);
    const KxDbObjectPointer<KxDbText> text(new KxDbText);
    text->setTextString(L"Door");
    text->setPosition({10, 5, 0});
    text->setHeight(2);
    text->setRotation(std::numbers::pi / 2);
    EXPECT_EQ(space->appendKxDbEntity(text.get()), Kstx::eOk);
  }
  ASSERT_TRUE(draw({}));
  ASSERT_EQ(context.drawn.size(), 2u);
  const Drawn& text = context.drawn[1];
  EXPECT_EQ(text.text, L"Door");
  // Windows counts the escapement in tenths of a degree, so a quarter turn is 900.
  EXPECT_EQ(text.font.lfEscapement, 900);
  // The 40 by 20 drawing fits at a factor of 2.5, which makes the text 5 pixels high and the
  // expected font height -6.67. The font holds whole numbers, and the tolerance admits -7 but not
  // -6. A negative height tells Windows to measure the characters without the leading above them.
  EXPECT_NEAR(text.font.lfHeight, -5 * 4 / 3.0, 0.6);
}

TEST_F(DrawnPictures, EndWhenNobodyWaitsForThem) {
  struct Patience : KxInterrupt {
    // Answers 0 twice and -1 from the third call on. Two of the five lines are therefore drawn
    // before the service gives up.
    int check() override { return left-- > 0 ? 0 : -1; }
    int left = 2;
  } patience;
  type({L"line 0,0 1,0 2,0 3,0 4,0 5,0", L""});
  EXPECT_FALSE(draw({}, &patience));
  EXPECT_EQ(context.drawn.size(), 2u);
  // The same drawing without the interrupt comes out whole, so nothing of the ended call lingers.
  EXPECT_TRUE(draw({}));
  EXPECT_EQ(context.drawn.size(), 5u);
}

TEST_F(DrawnPictures, OfALayoutShowItsViewportsWithinTheirBorders) {
  // The line is far longer than the viewport is wide, so it has to be cut at the border to stay
  // within the picture.
  type({L"line -100000,0 100000,0", L"", L"layout", L"mview 2,2 6,6"});
  auto* service = KxGiPictureService::cast(kxrxGetService(KxGiPictureService::kNumber));
  ASSERT_TRUE(service->drawCurrentLayout(&context, 300, 200));
  // Guards against an empty picture, with which the loop below would pass without checking a
  // point.
  bool isModelShown = false;
  for (const Drawn& element : context.drawn)
    for (const Drawn::Point& point : element.points) {
      isModelShown = true;
      EXPECT_TRUE(point.x >= 0 && point.x <= 300 && point.y >= 0 && point.y <= 200);
    }
  EXPECT_TRUE(isModelShown);
}

}  // namespace
