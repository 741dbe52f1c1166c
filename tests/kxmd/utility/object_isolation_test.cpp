/*
 * Hides, isolates and shows objects again by typed commands, and counts what is still shown after
 * each. Points in the commands lie on the edge of the object meant: 1,0 picks the circle of radius
 * 1 around 0,0.
 */
#include "host/kxcore/documents.h"
#include "host/kxcore/variables.h"
#include "host/kxdb/drawings.h"
#include "host/kxgi/replay.h"
#include "kxdb/entity.h"
#include "tests/support/command_test.h"

namespace {

class ObjectIsolation : public CommandTest {
 protected:
  // Asks for the current document each time, because some tests close the drawing and open it
  // again.
  std::size_t seen() const { return shownEntities(*host.documents.current()->database).size(); }
  bool wasShown(const wchar_t* text) const { return shown().find(text) != std::wstring::npos; }
};

TEST_F(ObjectIsolation, HidesAndShowsInBothModes) {
  for (const short mode : {0, 1}) {
    host.variables.set(L"OBJECTISOLATIONMODE", mode);
    type({L"erase all", L"", L"circle 0,0 1", L"circle 10,0 1", L"circle 20,0 1", L"circle 30,0 1"});
    type({L"hideobjects 1,0", L""});
    EXPECT_EQ(seen(), 3u) << shown();
    type({L"isolateobjects 11,0", L""});
    EXPECT_EQ(seen(), 1u);
    type({L"u"});
    EXPECT_EQ(seen(), 3u);
    // Redo hides two circles again, and erasing takes just the visible one. The three hidden
    // circles survive and are the three in the message.
    type({L"redo", L"erase all", L""});
    EXPECT_EQ(seen(), 0u);
    type({L"unisolateobjects"});
    EXPECT_EQ(seen(), 3u);
    EXPECT_TRUE(wasShown(L"取消 3 个对象的隔离。"));
  }
  type({L"unisolateobjects"});
  EXPECT_TRUE(wasShown(L"没有要取消隔离的对象。"));
}

TEST_F(ObjectIsolation, LeavesThePaperWhenOnlyViewportsAreChosen) {
  type({L"layout", L"mview 10,10 30,20", L"circle 50,50 1", L"circle 60,50 1"});
  const std::size_t all = seen();
  // The point is on the left edge of the viewport; isolating nothing else must not empty the
  // sheet.
  type({L"isolateobjects 10,15", L""});
  EXPECT_EQ(seen(), all) << shown();
  // With a circle chosen as well, the other circle disappears.
  type({L"isolateobjects 10,15 51,50", L""});
  EXPECT_EQ(seen(), all - 1) << shown();
  // The viewport is clipped by a circle of radius 4 around 20,15, so 24,15 picks its new edge.
  type({L"unisolateobjects", L"circle 20,15 4", L"mview clip", L"", L"10,15", L"", L"24,15"});
  const std::size_t withCut = seen();
  for (const wchar_t* command : {L"isolateobjects 24,15", L"hideobjects 24,15"}) {
    type({command, L""});
    EXPECT_EQ(seen(), withCut) << command << shown();
  }
}

TEST_F(ObjectIsolation, HidesReferencesThatAreSeenByTheirPartsOnly) {
  type({L"-layer make", L"Lamps", L"", L"circle 0,0 1", L"block", L"post", L"0,0", L"all", L"", L"erase all",
        L""});
  type({L"-layer make", L"Posts", L"", L"-insert", L"post", L"0,0"});
  // The reference lies on Posts, which is off, but its circle lies on Lamps and keeps it visible:
  // two entities with the new circle.
  type({L"-layer set", L"0", L"off", L"Posts", L"", L"circle 20,0 1"});
  EXPECT_EQ(seen(), 2u) << shown();
  type({L"isolateobjects 21,0", L""});
  EXPECT_EQ(seen(), 1u) << shown();
}

TEST_F(ObjectIsolation, FindsWhatADrawingHidesAfterItWasOpenedAgain) {
  host.variables.set(L"OBJECTISOLATIONMODE", short{1});
  // Two separate commands hide a circle each, and the layer is locked before saving; neither may
  // keep any circle from coming back.
  type({L"circle 0,0 1", L"circle 10,0 1", L"circle 20,0 1", L"hideobjects 1,0", L"", L"hideobjects 11,0",
        L"", L"-layer lock 0", L"", L"saveas", L"plan", L"", L"close", L"open", L"plan", L""});
  EXPECT_EQ(seen(), 1u) << shown();
  type({L"unisolateobjects"});
  EXPECT_EQ(seen(), 3u) << shown();
}

TEST_F(ObjectIsolation, HidesForThisSessionOnlyWithoutAChangeOfTheDrawing) {
  type({L"circle 0,0 1", L"circle 10,0 1", L"saveas", L"plan", L"", L"hideobjects 1,0", L""});
  EXPECT_EQ(seen(), 1u);
  // Saving cleared the modified state, so this shows that hiding didn't set it again.
  EXPECT_FALSE(drawing.isModified());
  type({L"close", L"open", L"plan", L""});
  EXPECT_EQ(seen(), 2u) << shown();
}

}  // namespace
