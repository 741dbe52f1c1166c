/*
 * Checks how clicks, cursor moves and typed characters reach the prompts of commands. The tests
 * feed scripts in which ordinary lines are typed and lines with a leading exclamation mark act on
 * the view; there, two numbers parted by a space are pixels and two parted by a comma are drawing
 * coordinates. The results are read from the newest line, from the shown text or from variables.
 * The fixture sets the camera first, since the pixel numbers in the scripts depend on it.
 */
#include "afx/wnd.h"
#include "host/kxcore/documents.h"
#include "host/kxcore/variables.h"
#include "host/kxdb/drawing_state.h"
#include "host/view/drawing_view.h"
#include "kxcore/input_state.h"
#include "kxcore/message_filter.h"
#include "kxdb/curves.h"
#include "tests/support/host_test.h"
#include "win/keys.h"

namespace {

// 1200 x 800 pixels show 600 x 400 units around (300, 200).
class PointingTest : public DocumentTest {
 protected:
  PointingTest() {
    drawing.view.surface.views.ofModel().setView({300, 200, 1}, {300, 200, 0}, KxGeVector3d::kYAxis, 600,
                                                 400);
  }

  // Looks the line up afresh on each call, so it follows what was drawn or undone in between.
  static const KxDbLine& lastLine() { return *newest<KxDbLine>(); }
};

TEST_F(PointingTest, AClickAnswersAPromptForAPoint) {
  drawing.database->setUcsorg({100, 0, 0});
  // The three points give two lines. Pixel 600 400 is the centre at (300, 200), @1,0 leads on to
  // (301, 200), and pixel 700 is 100 pixels or 50 units right of the centre, at x = 350. The moved
  // origin must not shift the clicked points.
  type({L"!press 5 5", L"line", L"!press 600 400", L"@1,0", L"!press 700 400", L""});
  EXPECT_EQ(entityCount(), 2) << "a click before the command is no answer";
  EXPECT_EQ(lastLine().startPoint(), (KxGePoint3d{301, 200, 0}));
  EXPECT_EQ(lastLine().endPoint(), (KxGePoint3d{350, 200, 0}));
}

TEST_F(PointingTest, PointsWithoutAHeightLieAtTheElevation) {
  drawing.database->setElevation(7);
  type({L"line", L"10,20", L"!press 600 400", L"1,2,3", L"@1,0", L""});
  // A relative point keeps the height of the point before it, here 3, instead of falling back to
  // the elevation of 7.
  EXPECT_EQ(lastLine().endPoint(), (KxGePoint3d{2, 2, 3}));
  type({L"u", L"line", L"10,20", L"!press 600 400", L""});
  EXPECT_EQ(lastLine().startPoint(), (KxGePoint3d{10, 20, 7}));
  EXPECT_TRUE(lastLine().endPoint().isEqualTo({300, 200, 7}));
  // The offset 5,5 has no height and must leave the line at 7; taking the elevation for it would
  // lift the line to 14. Only the second move, with its own height of 2, raises it to 9.
  type({L"move last", L"", L"5,5", L"", L"move last", L"", L"0,0,2", L""});
  EXPECT_EQ(lastLine().startPoint(), (KxGePoint3d{15, 25, 9}));
}

// Surveyors draw far from the origin.
TEST_F(PointingTest, TellsPickedPointsToTheirHundredths) {
  // Six significant digits would suffice for the second point, but would turn the first coordinate
  // into 5.40012e+06.
  type({L"line", L"!pick 5400123.25,300000.5", L"!pick 12.34567,0", L""});
  EXPECT_NE(shown().find(L"5400123.25,300000.5\n"), std::wstring::npos) << shown();
  EXPECT_NE(shown().find(L"12.3457,0\n"), std::wstring::npos) << shown();
}

// Snapped ones may lie elsewhere than on the plane on which one draws.
TEST_F(PointingTest, TellsTheHeightOfPointsAboveTheElevation) {
  // The first click meets the end of the line at (300, 200, 7), so its height is told. The second
  // is 40 pixels or 20 units away, lies at the elevation and is told without one.
  type({L"line 290,190,7 @10,10,0", L"", L"line", L"!press 600 400", L"!press 640 400", L""});
  EXPECT_NE(shown().find(L": 300,200,7\n"), std::wstring::npos) << shown();
  EXPECT_NE(shown().find(L": 320,200\n"), std::wstring::npos) << shown();
}

TEST_F(PointingTest, PreviousAxesFollowUndo) {
  // Each case starts after three changes of the axes: world, 1,1 and 2,2. Undoing the last one
  // also takes it out of what "previous" remembers, so the first case goes back to the world.
  // Undoing a "previous" makes it available again, as in the second case. In the last two, new
  // axes after an undo leave nothing to redo.
  const struct {
    std::initializer_list<const wchar_t*> lines;
    KxGePoint3d origin;
  } cases[] = {{{L"u", L"ucs previous"}, {0, 0, 0}},
               {{L"ucs previous", L"u", L"ucs previous"}, {1, 1, 0}},
               {{L"ucs previous", L"u", L"redo", L"ucs previous"}, {0, 0, 0}},
               {{L"circle 0,0 1", L"u", L"u", L"ucs 5,5", L"redo", L"ucs previous"}, {1, 1, 0}},
               {{L"u", L"ucs z 30", L"redo"}, {1, 1, 0}}};
  Journal& journal = drawing.database->state().journal;
  for (const auto& c : cases) {
    type({L"ucs world", L"ucs 1,1", L"ucs 2,2"});
    // Undo and redo go straight to the journal, the other lines through the prompt. The views are
    // made from whole literals, so the data passed on still ends in a null character.
    for (const std::wstring_view line : c.lines)
      if (line == L"u")
        journal.undo();
      else if (line == L"redo")
        journal.redo();
      else
        type({line.data()});
    EXPECT_EQ(std::get<KxGePoint3d>(*host.variables.get(L"UCSORG")), c.origin) << "case " << &c - cases;
  }
}

TEST_F(PointingTest, OthersCanPostThePointToo) {
  // The callback has to be a plain function, so it captures nothing and finds the document through
  // the manager. It posts the place of the cursor as if it had been picked, and the script moves
  // the cursor there and waits for the timer before it types the second point.
  SetTimer(drawing.view.viewWindow(), 1, 10, [](HWND, UINT, std::uintptr_t, DWORD) {
    CVrInputObject* input = kxDocManagerPtr()->currentDocument()->documentViewContextOf()->inputObject();
    input->post({kInputPicked, kInputPoint, {.type = RT3DPOINT, .point = input->cursorPoint()}});
  });
  type({L"line", L"!move 600 400", L"!wait 10", L"0,0", L""});
  // A timer repeats until it is killed, and would go on posting points into whatever is prompted
  // next.
  KillTimer(drawing.view.viewWindow(), 1);
  EXPECT_EQ(lastLine().startPoint(), (KxGePoint3d{300, 200, 0}));
}

// Writes down what is typed, until Enter.
struct Reader : CVrMessageFilter {
  explicit Reader(std::wstring& into) : text(into) {}
  // Leaves other messages to the view and claims the characters by returning true. Enter asks the
  // loop to end but is still written down, which is why the expected text closes with \r.
  bool filterMessage(const MSG& message) override {
    if (message.message != WM_CHAR) return false;
    if (message.wParam == VK_RETURN) view().endModalLoop();
    text += static_cast<wchar_t>(message.wParam);
    return true;
  }
  bool onStart() override { return true; }
  bool onEnd() override { return true; }
  bool isEnabled() override { return true; }
  void propagateViewChanges() override {}

  static CVrInputCenter& view() { return Host::current().documents.current()->view; }

  // Belongs to the caller and has to outlive the filter.
  std::wstring& text;
};

TEST_F(PointingTest, ALineThatIsTypedIntoAViewComesAsCharacters) {
  std::wstring text;
  drawing.view.setMessageFilter(new Reader(text));
  // The input has to be supplied before the loop starts, because run does not return until the
  // reader has seen Enter.
  user({L"Two Words; 两", L"!type !", L""});
  drawing.view.run();
  // The reader refers to a local string, so it must not stay in the view beyond this test.
  drawing.view.setMessageFilter(nullptr);
  EXPECT_EQ(text, L"Two Words; 两!\r");
}

TEST_F(PointingTest, WhatLiesOnTheEdgesOfTheViewCanBeClicked) {
  // The middle of each side of the view. One pixel covers half a unit, and the last column is
  // 1199, so a click on the far side can come out at 599.5 instead of 600; the tolerance of 0.6
  // allows for that one pixel.
  const std::pair<const wchar_t*, KxGePoint3d> edges[] = {{L"!press 0,200", {0, 200, 0}},
                                                          {L"!press 600,200", {600, 200, 0}},
                                                          {L"!press 300,0", {300, 0, 0}},
                                                          {L"!press 300,400", {300, 400, 0}}};
  for (const auto& [press, at] : edges) {
    type({L"line", press, L"@1,1", L""});
    ASSERT_GT(entityCount(), 0) << shown();
    EXPECT_TRUE(lastLine().startPoint().isEqualTo(at, {0.6, 0.6})) << shown();
  }
}

}  // namespace
