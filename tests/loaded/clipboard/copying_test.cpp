#include "host/kxdb/dimensions/following.h"
#include "kxdb/attribute.h"
#include "kxdb/block_reference.h"
#include "kxdb/dimension_association.h"
#include "kxdb/round_dimensions.h"
#include "kxdb/table.h"
#include "platform/machine/clipboard.h"
#include "platform/machine/files.h"
#include "platform/machine/machine.h"
#include "tests/loaded/clipboard/clipboard_test.h"

namespace {

class CopyingTest : public ClipboardTest {};

TEST_F(CopyingTest, PutsObjectsWhereTheUserPointsInHisCoordinates) {
  const struct {
    std::vector<const wchar_t*> steps;
    const wchar_t* lines;
  } cases[] = {
      {{L"pasteclip", L"50,50"}, L"50,50-60,50 50,55-60,55 "},
      {{L"ucs z 90", L"pasteclip", L"50,50"}, L"-50,50--50,60 -55,50--55,60 "},
      {{L"pasteclip", L"scale", L"2", L"50,50"}, L"50,50-70,50 50,60-70,60 "},
      {{L"pasteclip", L"rotate", L"90", L"50,50"}, L"50,50-50,60 45,50-45,60 "},
      // What was picked on the objects stays under the cursor.
      {{L"pasteclip", L"basepoint", L"10,0", L"scale", L"2", L"rotate", L"90", L"50,50"},
       L"50,30-50,50 40,30-40,50 "},
      {{L"pasteclip", L"!esc"}, L""},
  };
  type({L"line 10,10 20,10", L"", L"line 10,15 20,15", L"", L"copyclip", L"all", L"", L"erase", L"all", L""});
  for (const auto& c : cases) {
    for (const wchar_t* step : c.steps) host.machine.user.does(step);
    type({});
    EXPECT_EQ(lines(), c.lines) << text::toUtf8(c.steps.back());
    type({L"erase", L"all", L"", L"ucs world"});
  }
}

TEST_F(CopyingTest, KeepsTheirFormInAnyCoordinateSystem) {
  type({L"ucs 5,5", L"ucs z 90", L"line 0,0 10,0", L"", L"copyclip", L"all", L"", L"pasteclip", L"20,0"});
  EXPECT_EQ(lines(), L"5,5-5,15 5,25-5,35 ");
  type({L"u"});
  EXPECT_EQ(lines(), L"5,5-5,15 ");
  type({L"redo"});
  EXPECT_EQ(lines(), L"5,5-5,15 5,25-5,35 ");
}

TEST_F(CopyingTest, CutsOnlyWhatIsOnTheClipboard) {
  type({L"line 10,10 20,10", L""});
  host.machine.clipboard.isTaken = true;
  type({L"cutclip", L"all", L""});
  EXPECT_EQ(lines(), L"10,10-20,10 ") << "another program has the clipboard";
  host.machine.clipboard.isTaken = false;
  host.machine.files.failNth(Files::Operation::Write, 1);
  type({L"cutclip", L"all", L""});
  EXPECT_EQ(lines(), L"10,10-20,10 ") << "the disk is full";
  type({L"cutclip", L"all", L""});
  EXPECT_EQ(lines(), L"");
  type({L"pasteclip", L"0,0"});
  EXPECT_EQ(lines(), L"0,0-10,0 ");
  type({L"erase", L"all", L"", L"oops"});
  EXPECT_EQ(lines(), L"0,0-10,0 ") << "only what the last command erased";
}

// A drawing of all that holds together.
class RelatedObjectsTest : public ClipboardTest {
 protected:
  RelatedObjectsTest() {
    type({L"line 20,20 60,20", L"", L"dimaligned 20,20 60,20 40,30"});
    type({L"copyclip", L"all", L""});
  }

  void expectFollowing() {
    ASSERT_EQ(all<KxDbLine>().size(), 1U);
    ASSERT_EQ(all<KxDbAlignedDimension>().size(), 1U);
    type({L"scale", L"all", L"", L"0,0", L"2"});
    const KxDbAlignedDimension& dimension = *all<KxDbAlignedDimension>()[0];
    ASSERT_TRUE(associationOf(dimension));
    EXPECT_EQ(place(dimension.xLine2Point()), place(all<KxDbLine>()[0]->endPoint()));
  }
};

TEST_F(RelatedObjectsTest, StayTogetherInAnotherDrawingAndLeaveNothingElse) {
  type({L"new", L"", L"pasteclip", L"100,100"});
  EXPECT_EQ(lines(), L"100,100-140,100 ");
  expectFollowing();
  KxArray<KxDbObjectId> unused =
      KxDbObjectPointer<KxDbBlockTable>(open().symbolTableId(KxDbBlockTable::desc()))->recordIds();
  open().purge(unused);
  EXPECT_TRUE(unused.isEmpty());
}

}  // namespace
