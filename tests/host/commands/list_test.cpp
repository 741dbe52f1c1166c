/*
 * Each test draws something, asks for it with LIST or the question mark of the layer command, and
 * looks for parts of the answer in the transcript. Because the transcript keeps the echo and
 * output of earlier steps, it is cleared where those could be taken for the answer.
 */
#include <vector>

#include "host/kxcore/documents.h"
#include "host/kxcore/variables.h"
#include "kxdb/viewport.h"
#include "platform/machine/files.h"
#include "platform/machine/machine.h"
#include "platform/machine/transcript.h"
#include "tests/support/host_test.h"

namespace {

class ListCommand : public DocumentTest {
 protected:
  bool wasShown(std::wstring_view wanted) const { return shown().find(wanted) != std::wstring::npos; }
};

TEST_F(ListCommand, TellsWhatIsDrawnInTheCoordinatesOfTheUser) {
  // Points are told in the axes that hold when listing, not in those of drawing. With the axes
  // turned about x by 90, the world's 20,10,0 is 20,0,-10. A bulge of 1 is a half circle, so from
  // 0,0 to 10,0 the radius is 5 and the arc passes 5,-5. A mirrored block shows a negative scale
  // with no rotation.
  const struct {
    std::vector<const wchar_t*> steps;
    std::vector<const wchar_t*> told;
  } cases[] = {
      {{L"point 5,6"}, {L"at point X=5.0000 Y=6.0000"}},
      {{L"ucs 10,0", L"ucs z 90", L"line 5,0 8,0", L""}, {L"from point X=5.0000 Y=0.0000", L"to point X=8"}},
      {{L"polyline 0,0 b 1 10,0", L""},
       {L"arc with radius 5.0000", L"about center X=5.0000 Y=0.0000", L"through point X=5.0000 Y=-5.0000"}},
      {{L"arc 10,0 20,10 30,0", L"mirror last", L"", L"0,0 0,10 y"},
       {L"from point X=-10.0000", L"to point X=-30.0000"}},
      {{L"arc 10,0 20,10 30,0", L"ucs x 180"}, {L"from point X=10.0000", L"to point X=30.0000"}},
      {{L"arc 10,0 20,10 30,0", L"ucs x 90"}, {L"through point X=20.0000 Y=0.0000 Z=-10.0000"}},
      {{L"line 0,0 10,0", L"", L"block", L"part", L"0,0", L"last", L"", L"mirror last", L"", L"0,0 0,1 y"},
       {L"scale X=-1.0000 Y=1.0000 Z=1.0000", L"rotation 0"}},
      {{L"line 0,0 10,0", L"", L"block", L"other", L"0,0", L"last", L"", L"mirror last", L"", L"0,0 1,0 y"},
       {L"scale X=1.0000 Y=-1.0000 Z=1.0000", L"rotation 0"}},
      {{L"attdef", L"nr", L"", L"45%%d%%%", L"", L"2,2", L"3"}, {L"text: 45\u00B0%"}},
      {{L"circle 20,20 5", L"-hatch select 25,20", L""}, {L"lower corner X=15.00", L"upper corner X=25.00"}},
  };
  for (const auto& c : cases) {
    type({L"ucs world", L"erase all", L""});
    for (const wchar_t* step : c.steps) user({step});
    // The steps have to be done before the transcript is cleared, or their own output could be
    // found below.
    type({});
    host.machine.transcript.clear();
    type({L"list last", L""});
    for (const wchar_t* told : c.told) EXPECT_TRUE(wasShown(told)) << text::toUtf8(told) << "\n" << shown();
  }
}

TEST_F(ListCommand, CountsAnglesAsTheUserDoes) {
  type({L"line 0,0 10,0", L"", L"block", L"part", L"0,0", L"all", L""});
  // The angle is counted from the base: a block that isn't turned reads 0 - 90, which is 270, and
  // with a base of 22.5 degrees it reads 337.5.
  host.variables.set(L"ANGBASE", M_PI / 2);
  type({L"list last", L""});
  EXPECT_TRUE(wasShown(L"rotation 270")) << shown();
  host.variables.set(L"ANGBASE", M_PI / 8);
  type({L"list last", L""});
  EXPECT_TRUE(wasShown(L"rotation 337.5")) << shown();
}

TEST_F(ListCommand, TellsOfLayersAndLayouts) {
  type({L"layer make", L"Walls", L"color", L"red", L"Walls", L"set", L"0", L"", L"layout"});
  EXPECT_TRUE(wasShown(L"Layout \"Layout1\"")) << shown();
  type({L"mview 10,10 110,60", L"mspace", L"layer VPFreeze", L"Walls", L"?", L""});
  EXPECT_TRUE(wasShown(L"\"Walls\"  color 1  Frozen in this viewport")) << shown();
  // The viewport is an object of the sheet, so it can be listed only from there. It is 50 high and
  // shows 311.85, which makes 1:6.237.
  type({L"pspace", L"list last", L""});
  EXPECT_TRUE(wasShown(L"View height 311.8500  Scale 1:6.237\n")) << shown();
  type({L"model"});
  EXPECT_TRUE(wasShown(L"Model space")) << shown();
}

TEST_F(ListCommand, TellsOfTheLinetypesOfLayers) {
  type({L"named ltype", L"Hidden", L"line 0,0 9,9", L"", L"layer ltype", L"Hidden", L"0", L"?", L"",
        L"list last", L""});
  EXPECT_TRUE(wasShown(L"\"0\"  color 7  linetype Hidden  Current")) << shown();
  EXPECT_TRUE(wasShown(L"Linetype: \"Hidden\", of the layer")) << shown();
}

TEST_F(ListCommand, LeavesOutWhatLiesOnFrozenLayers) {
  type({L"line 0,0 10,0", L"", L"layer make", L"Hidden", L"", L"line 0,0 20,0", L"", L"layer set", L"0",
        L"freeze", L"Hidden", L""});
  // The window holds both lines, but only the one that can be seen may be stretched or erased.
  // After thawing, the other still starts at 0,0 and is 20 long.
  type(
      {L"stretch -5,-5 30,5 0,0 0,50", L"erase last", L"", L"erase all", L"", L"layer thaw", L"Hidden", L""});
  ASSERT_EQ(entityCount(), 1);
  type({L"list last", L""});
  EXPECT_TRUE(wasShown(L"from point X=0.0000 Y=0.0000")) << shown();
  EXPECT_TRUE(wasShown(L"Length 20.0000")) << shown();
}

TEST_F(ListCommand, ShowsThatPaperIsFlat) {
  // The elevation lifts what is drawn in the model to 30, but a point on the sheet has to stay at
  // 0.
  host.variables.set(L"ELEVATION", 30.0);
  type({L"line 0,0 10,0", L"", L"list last", L"", L"layout", L"point 5,5", L"list last", L""});
  EXPECT_TRUE(wasShown(L"from point X=0.0000 Y=0.0000 Z=30.0000")) << shown();
  EXPECT_TRUE(wasShown(L"at point X=5.0000 Y=5.0000 Z=0.0000")) << shown();
}

}  // namespace
