/*
 * Draws splines, polylines and hatches by typed commands and checks their geometry, what undo
 * brings back and what the user is told. Most hatch tests reduce a hatch to its right edge, read
 * from the output of LIST, because a single number shows whether it has moved with its outline,
 * alone, or not at all. Coordinates are chosen so that a pick or a window touches just the
 * intended objects, and later steps build on the positions that earlier ones left.
 */
#include <set>

#include "host/kxcore/documents.h"
#include "host/kxcore/variables.h"
#include "host/kxdb/drawing_state.h"
#include "kxdb/database.h"
#include "kxdb/hatch.h"
#include "kxdb/other_curves.h"
#include "kxdb/polyline.h"
#include "platform/machine/machine.h"
#include "platform/machine/transcript.h"
#include "tests/support/host_test.h"

namespace {

class CurveCommands : public DocumentTest {
 protected:
  // Where hatches end to the right, as LIST shows it.
  std::set<int> rightEdges() {
    constexpr std::wstring_view kEdge = L"upper corner X=";
    // Only the listing that follows may count, so earlier text is lost: a test that needs a
    // command's message has to read it before this call.
    host.machine.transcript.clear();
    type({L"list all", L""});
    const std::wstring told = shown();
    std::set<int> edges;
    // std::stoi stops at the decimal point, so 4353.4 becomes 4353. Hatches with the same edge
    // fall together in the set, which therefore doesn't count them.
    for (std::size_t at = told.find(kEdge); at != told.npos; at = told.find(kEdge, at + 1))
      edges.insert(std::stoi(told.substr(at + kEdge.size())));
    return edges;
  }
};

TEST_F(CurveCommands, ASplineGoesThroughItsPoints) {
  const KxGePoint3d points[] = {{0, 0, 0}, {10, 10, 0}, {25, -5, 2}, {40, 0, 0}};
  // The point 10,10 comes twice in a row and 90,90 is taken back by "u", so the four points above
  // remain.
  type({L"spline 0,0 10,10 10,10 25,-5,2 90,90 u 40,0", L""});
  const auto spline = newest<KxDbSpline>();
  for (const KxGePoint3d& point : points) {
    double param = 0;
    EXPECT_EQ(spline->getParamAtPoint(point, param), Kstx::eOk) << point.x;
  }
  // It bends evenly: no two of its short lines meet in a corner.
  const KxArray<KxDbCurvePiece> lines = spline->pieces();
  for (int i = 1; i < lines.length(); ++i) EXPECT_LT(lines[i - 1].u.angleTo(lines[i].u), 0.4) << i;
}

TEST_F(CurveCommands, WhatWasDrawnStaysAfterEscAndGoesWithOneUndo) {
  // Esc keeps what has at least one segment. A lone first point leaves nothing, nor does a
  // polyline whose points were all taken back, even with one "u" more than there are points.
  const struct {
    const wchar_t* steps;
    int drawn;
  } cases[] = {{L"pline 0,0 50,0 50,20", 1},  {L"pline 3d 0,0 50,0 50,20", 1}, {L"pline 2d 0,0 5,0 b", 1},
               {L"spline 0,0 50,0 50,20", 1}, {L"leader 0,0 50,0 50,20", 1},   {L"pline 0,0", 0},
               {L"pline 0,0 50,0 u u u", 0}};
  for (const auto& c : cases) {
    type({c.steps, L"!esc"});
    EXPECT_EQ(entityCount(), c.drawn) << text::toUtf8(c.steps);
    // Without a drawn object there is no step to take back, so undo is called only where one is
    // expected.
    if (c.drawn) drawing.database->state().journal.undo();
    EXPECT_EQ(entityCount(), 0) << text::toUtf8(c.steps);
  }
}

TEST_F(CurveCommands, PolylinesTakeBackTheirLastPointWithItsArc) {
  // "b 1" sets a bulge of 1, a half circle, for the way to 50,20. Taking that point back has to
  // clear the bulge too, or the segment to 50,30 would be curved.
  type({L"pline 0,0 50,0 b 1 50,20 u 50,30 close"});
  const auto polyline = newest<KxDbPolyline>();
  ASSERT_EQ(polyline->numVerts(), 3u);
  EXPECT_EQ(polyline->vertices()[2].point, (KxGePoint2d{50, 30}));
  EXPECT_EQ(polyline->vertices()[1].bulge, 0);
}

TEST_F(CurveCommands, AHatchFollowsItsOutlineWhicheverMovesFirst) {
  using Edges = std::set<int>;
  Journal& journal = drawing.database->state().journal;
  // The window catches just the two corners at x 100, and the hatch has to go along to 120
  // although it wasn't stretched itself.
  type({L"pline 0,0 100,0 100,40 0,40 close", L"-hatch select last", L"", L"stretch 110,50 90,-10 0,0 20,0"});
  EXPECT_EQ(rightEdges(), Edges{120});
  journal.undo();
  EXPECT_EQ(rightEdges(), Edges{100});
  journal.redo();
  // DRAWORDER puts the hatch behind its outline between the two moves, so each of them comes first
  // once. From 120 the edge must reach 140; a hatch that moved by itself and again with its
  // outline would go further.
  type({L"move all", L"", L"0,0 10,0", L"draworder last", L"", L"back", L"move all", L"", L"0,0 10,0"});
  EXPECT_EQ(rightEdges(), Edges{140});
  // The copied hatch must follow the copied outline: stretching that one takes 1140 to 1160 and
  // leaves the first at 140.
  type({L"copy all", L"", L"0,0 1000,0", L"stretch 1150,50 1130,-10 0,0 20,0"});
  EXPECT_EQ(rightEdges(), (Edges{140, 1160}));

  ASSERT_EQ(drawing.database->saveAs(L"C:\\plate.dwg"), Kstx::eOk);
  ASSERT_EQ(host.documents.openDocumentFile(L"C:\\plate.dwg"), Kstx::eOk);
  // The tie has to survive saving and opening: one more unit on the outline takes 140 to 141.
  type({L"stretch 150,50 130,-10 0,0 1,0"});
  EXPECT_EQ(rightEdges(), (Edges{141, 1160}));
}

TEST_F(CurveCommands, AHatchThatGoesAloneStaysThere) {
  using Edges = std::set<int>;
  type({L"circle 0,0 10", L"-hatch select last", L"", L"copy last", L"", L"0,0 100,0"});
  EXPECT_EQ(rightEdges(), (Edges{10, 110}));
  // With the copy erased, "last" is the first hatch, which goes to 60 without its circle. The pick
  // at 10,0 then finds only the circle, and scaling that must no longer reach the hatch.
  type({L"erase last", L"", L"move last", L"", L"0,0 50,0", L"scale 10,0", L"", L"0,0 2"});
  EXPECT_EQ(rightEdges(), Edges{60});
}

TEST_F(CurveCommands, AHatchOutlivesItsOutline) {
  // "r last" takes the hatch out of the selection again, so only the circle is erased.
  type({L"circle 0,0 10", L"-hatch select last", L"", L"erase all", L"r last", L""});
  ASSERT_EQ(entityCount(), 1);
  type({L"move last", L"", L"0,0 50,0"});
  EXPECT_EQ(rightEdges(), std::set<int>{60});
  // The two undos take back the move and then the erasing. The hatch is tied to the circle again,
  // so moving the circle alone by 5 takes the edge from 10 to 15.
  drawing.database->state().journal.undo();
  drawing.database->state().journal.undo();
  type({L"move all", L"r last", L"", L"0,0 5,0"});
  EXPECT_EQ(rightEdges(), std::set<int>{15});
}

TEST_F(CurveCommands, AHatchThatLosesAnOutlineIsTold) {
  // The pick 7,10 hits the circle and 0,10 the polyline. The message comes only if the hatch stays
  // and still has another outline to follow: not when both are erased, nor when the hatch goes
  // with them.
  const struct {
    const wchar_t* erased;
    bool isTold;
  } cases[] = {{L"7,10", true}, {L"7,10 0,10", false}, {L"all", false}, {L"0,10 7,10 r 0,10", true}};
  for (const auto& c : cases) {
    type({L"erase all", L"", L"pline 0,0 40,0 40,20 0,20 close", L"circle 10,10 3", L"-hatch select all",
          L""});
    host.machine.transcript.clear();
    type({L"erase", c.erased, L""});
    EXPECT_EQ(shown().find(L"follows the others no longer") != std::wstring::npos, c.isTold) << shown();
  }
  host.machine.transcript.clear();
  // The last case left the polyline and the hatch. Erasing the polyline, restoring it and erasing
  // it again must not bring up the message.
  type({L"erase 0,10", L"", L"oops", L"erase 30,0", L""});
  EXPECT_EQ(shown().find(L"follows the others no longer"), std::wstring::npos)
      << "once is enough: " << shown();
}

TEST_F(CurveCommands, AHatchTellsWhatItLeavesOut) {
  // The open polyline and the line are the two left out. The text is neither counted among them
  // nor made a loop.
  type({L"circle 0,0 10", L"pline 20,0 40,0 40,20", L"", L"line 50,0 60,0", L"", L"-text 0,0 1 0 Hello",
        L"-hatch select all", L""});
  EXPECT_NE(shown().find(L"2 left out for not being closed."), std::wstring::npos) << shown();
  EXPECT_EQ(newest<KxDbHatch>()->numLoops(), 1);
  type({L"-hatch select 30,0", L""});
  EXPECT_NE(shown().find(L"Nothing closed was chosen. Closed polylines"), std::wstring::npos) << shown();
}

TEST_F(CurveCommands, TheEdgeOfAHatchIsItsOutline) {
  using Edges = std::set<int>;
  // Each outline reaches its rightmost point at 84,20, so one pick there must find both the
  // outline and the hatch.
  for (const wchar_t* outline :
       {L"circle 80,20 4", L"pline 76,20 b 1 84,20 b 1 close", L"ellipse 80,20 84,20 2"}) {
    type({L"erase all", L"", outline, L"-hatch", L"", L"all", L"", L"move 84,20", L"", L"0,0 10,0"});
    EXPECT_EQ(rightEdges(), Edges{94}) << text::toUtf8(outline);
    // The edges were just read, so this searches the listing and not the output of MOVE.
    EXPECT_NE(shown().find(L"follows its outline"), std::wstring::npos) << "both of them: " << shown();
    // The shape now lies around 90,20, where only the hatch can be hit, so it goes from 94 to 104
    // alone.
    type({L"zoom e", L"move 90,20", L"", L"0,0 10,0"});
    EXPECT_EQ(rightEdges(), Edges{104}) << "the hatch alone: " << text::toUtf8(outline);
  }
}

TEST_F(CurveCommands, ASlipOfTheFingerIsNoUsualPattern) {
  // The first name has a small L in place of the capital I. It is used for this hatch, but HPNAME
  // keeps offering ANSI31. A brick that comes only after 50,0 isn't kept either, while one that is
  // typed at once is.
  const struct {
    const wchar_t* typed;
    const wchar_t* pattern;
    const wchar_t* offered;
  } cases[] = {{L"ANSl31", L"ANSl31", L"ANSI31"},
               {L"50,0", L"brick", L"ANSI31"},
               {L"brick", L"brick", L"brick"},
               {L"solid", L"SOLID", L"SOLID"}};
  type({L"circle 0,0 50"});
  for (const auto& c : cases) {
    user({L"-hatch properties", c.typed});
    if (c.typed == std::wstring_view(L"50,0")) user({L"brick"});
    // A solid fill asks for neither scale nor angle, so these answers would go to the wrong
    // prompts there.
    if (c.pattern != std::wstring_view(L"SOLID")) user({L"1", L"0"});
    type({L"select all", L""});
    EXPECT_EQ(newest<KxDbHatch>()->patternName(), c.pattern);
    EXPECT_EQ(std::get<std::wstring>(*host.variables.get(L"HPNAME")), c.offered);
  }
}

TEST_F(CurveCommands, AHatchIsAsRoundAsItsOutline) {
  const struct {
    const wchar_t* outline;
    int right;  // from any direction
  } cases[] = {{L"circle 0,0 5000", 5000}, {L"pline 0,-5000 b 1 0,5000 b 1 close", 5000}};
  for (const auto& c : cases) {
    type({L"ucs world", L"erase all", L"", c.outline, L"-hatch select last", L"", L"erase all", L"r last",
          L""});
    // LIST measures in the current axes, so each turn looks at the round edge from another side. A
    // flattened edge at 4999.9 would already be read as 4999.
    for (const wchar_t* turn : {L"ucs z 5.625", L"ucs z 30", L"ucs x 180"}) {
      type({turn, L"mirror last", L"", L"0,0 3,1 y"});
      EXPECT_EQ(rightEdges(), std::set<int>{c.right}) << text::toUtf8(c.outline) << " " << text::toUtf8(turn);
    }
    type({L"scale last", L"", L"0,0 2"});
    EXPECT_EQ(rightEdges(), std::set<int>{2 * c.right});
  }
  type({L"ucs world", L"erase all", L"", L"ellipse 0,0 5000,0 900", L"-hatch select last", L"", L"ucs z 30"});
  // Seen from axes turned by 30 degrees, the ellipse reaches the root of (5000 cos 30)² + (900 sin
  // 30)², about 4353.4.
  EXPECT_EQ(rightEdges(), std::set<int>{4353});
}

}  // namespace
