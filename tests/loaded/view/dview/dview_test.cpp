/*
 * Plays DVIEW with its options and checks what it shows while it runs and what it leaves behind. A
 * test sets onLook, and the transparent 'look step then lets it record the camera or the
 * visibility in the middle of the command. visibility() gives one digit for each object, so 110
 * stands for the usual drawing of two visible objects and a hidden one. Cameras taken before and
 * after are compared to tell whether a cancelled or undone view has come back.
 */
#include "tests/loaded/view/dview/dview_test.h"

#include "host/kxcore/choice.h"
#include "host/kxcore/document_context.h"
#include "host/kxcore/documents.h"
#include "host/kxcore/selection.h"
#include "host/kxcore/variables.h"
#include "host/kxgs/camera.h"
#include "host/kxgs/gs_view.h"
#include "host/view/drawing_view.h"
#include "host/view/surface_views.h"
#include "kxbase/string.h"
#include "kxdb/block_reference.h"
#include "kxdb/dictionary.h"
#include "kxdb/layer.h"
#include "kxdb/viewport.h"
#include "kxdb/visual_style.h"
#include "tests/support/contents.h"

namespace {

using Dview = DviewTest;

TEST_F(Dview, HoweverItEndsAllElseIsAsItWas) {
  const std::initializer_list<const wchar_t*> ways[] = {
      {L""},
      {L"x"},
      {L"exit"},
      {L"!esc"},
      {L"!press 5 5", L"!esc", L"!esc"},
      {L"ca", L"!esc", L"x"},
      {L"ta", L"t", L"!esc", L"!esc"},
      {L"d", L"!esc", L""},
      {L"z", L"!move 9 9", L"!esc", L""},
      {L"pa", L"!esc", L"pa 5,5", L"!esc", L""},
      {L"po", L"!esc", L"po 5,5", L"!esc", L"!esc"},
      {L"tw", L"!esc", L""},
      {L"30,40", L"h", L"z 2", L"u", L""},
      {L"'zoom e", L"tw 30", L""},
      {L"'zoom d", L"!pick 9,9", L"", L"!esc"},
      {L"d", L"'zoom 2x", L"!esc", L""},
      {L"'3dorbit", L"!press 500 350", L"!release 700 90", L"", L""},
      {L"ca", L"'3dorbit", L"!press 500 350", L"!release 700 90", L"", L"", L"", L"!esc"},
  };
  // A UCS that is moved and turned by 90 degrees about Z, so that DVIEW has to switch to the WCS
  // and back.
  drawing.database->setUcsorg({100, 0.1, 0});
  drawing.database->setUcsxdir(KxGeVector3d::kYAxis);
  drawing.database->setUcsydir(-KxGeVector3d::kXAxis);
  for (const short snaps : {0, 4133}) {
    host.variables.set(L"OSMODE", snaps);
    for (const auto& way : ways)
      for (const auto& chosen : {std::initializer_list<const wchar_t*>{L"!pick 0,100", L""}, {L""}}) {
        user({L"dview"});
        user(chosen);
        type(way);
        EXPECT_EQ(visibility(), L"110") << text::toUtf8(shown());
        // Compared without a tolerance: the old UCS must be put back as it was, not calculated
        // back with rounding.
        EXPECT_EQ(drawing.database->ucsorg(), (KxGePoint3d{100, 0.1, 0}));
        EXPECT_EQ(drawing.database->ucsxdir(), KxGeVector3d::kYAxis);
        EXPECT_EQ(drawing.view.switches, std::set<int>{6});
      }
  }
  EXPECT_NE(shown().find(L"*** Switching to the WCS ***"), std::wstring::npos);
  EXPECT_NE(shown().find(L"*** Returning to the UCS ***"), std::wstring::npos);
}

// Neither the drawing nor its history tells that there was a DVIEW.
TEST_F(Dview, LeavesNothingBehindWhenItIsCancelled) {
  // Uneven numbers such as -40.1 and 1/3 make a view that is only nearly restored stand out.
  look({30, -40.1, 50.7}, {0.3, 0.2, 1}, {1 / 3.0, 7, 0.1});
  // The zoom gives 'zoom p below an earlier view to return to, and a DVIEW without changes has run
  // before the contents are recorded.
  type({L"zoom 2x", L"dview", L"", L""});
  const std::string before = contentsOf(*drawing.database);
  const Camera shownBefore(view);
  const std::size_t steps = drawing.database->state().journal.steps().size();
  // Cleared after the starting state is recorded, so that a DVIEW which marks the drawing as
  // modified is noticed.
  kxdbSetDbmod(drawing.database.get(), 0);
  for (const auto& changes : {std::initializer_list<const wchar_t*>{L"30,40", L"z 2", L"tw 7"},
                              {L"po 1,2,3 40,50,60"},
                              {L"po 1,2,3 40,50,60", L"u"},
                              {L"'zoom e", L"ca 10 20", L"'zoom p"},
                              {L"o", L"h", L"pa 1,1 5,5"}}) {
    user({L"dview", L""});
    user(changes);
    type({L"!esc"});
    expectSame(Camera(view), shownBefore);
    // EXPECT_TRUE instead of EXPECT_EQ keeps a failure from printing the contents of two whole
    // drawings.
    EXPECT_TRUE(contentsOf(*drawing.database) == before);
    EXPECT_EQ(kxdbGetDbmod(drawing.database.get()), 0);
    EXPECT_EQ(drawing.database->state().journal.steps().size(), steps);
  }
}

TEST_F(Dview, UndoGoesBackThroughTheSameViews) {
  std::vector<Camera> seen;
  onLook = [&] { seen.emplace_back(view); };
  look({30, -40, 50}, {0, 0, 1}, {10, 20, 0}, KxGsView::kPerspective);
  const wchar_t* options[] = {L"30,40",       L"ca 10 20",          L"d 70",   L"z 3", L"ta 5 5",
                              L"pa 1,1 7,20", L"po 1,2,3 40,50,60", L"tw 100", L"h",   L"d !esc"};
  user({L"dview all", L"", L"'look"});
  for (const wchar_t* option : options)
    if (option != std::wstring(L"d !esc"))
      user({option, L"'look"});
    else
      user({L"d", L"!esc", L"'look"});
  // Nine options changed the view and the cancelled d did not, so of these twelve undos the last
  // three find nothing left to take back.
  for (std::size_t i = 0; i < std::size(options) + 2; ++i) user({L"u", L"'look"});
  type({L""});
  // One look at the start, ten after the options and twelve after the undos make 23. seen[10]
  // follows the cancelled d and equals seen[9]. The undos then run backwards, from seen[11] as
  // seen[8] to seen[19] as seen[0], and the surplus ones stay there up to seen[22].
  ASSERT_EQ(seen.size(), 23u);
  expectSame(seen[10], seen[9]);
  for (std::size_t i = 0; i < 9; ++i) expectSame(seen[11 + i], seen[8 - i]);
  expectSame(seen[22], seen[0]);
  EXPECT_EQ(view.mode(), 0);
}

TEST_F(Dview, TheDrawingKeepsTheView) {
  type({L"dview all", L"", L"ca 30 40", L"po 1,2,3 40,50,60", L"u", L""});
  const Camera before(view);
  // The views are built again, so the camera has to come from what the drawing stores.
  drawing.view.surface.views.rebuild();
  expectSame(Camera(view), before);
  // One step of the journal takes back the whole command, however many options were used in it.
  drawing.database->state().journal.undo();
  EXPECT_NEAR(view.position().z, 1, 1e-9);
}

TEST_F(Dview, ShowsOnlyWhatWasChosen) {
  std::wstring seen;
  onLook = [&] { seen = visibility(); };
  type({L"dview", L"!pick 0,0", L"", L"'look", L""});
  EXPECT_EQ(seen, L"100");
  // With an object chosen beforehand DVIEW doesn't ask, so 'look follows directly. The choice is
  // used up by the command, as the empty one below shows.
  host.selection.choice().set({objects()[1]});
  type({L"dview", L"'look", L""});
  EXPECT_EQ(seen, L"010");
  EXPECT_TRUE(host.selection.choice().forCommand().empty());
  const Camera before(view);
  type({L"dview", L"!esc", L"dview", L"!pick 0,0", L"!esc"});
  expectSame(Camera(view), before);
  EXPECT_EQ(visibility(), L"110");
}

class DviewBlock : public DviewTest {
 protected:
  // What is shown in the place of nothing: its corner and its size.
  std::wstring cube() {
    std::wstring seen;
    onLook = [&] {
      // The block reference is the last object only while DVIEW runs, so it has to be read within
      // the callback.
      const KxDbObjectPointer<KxDbBlockReference> reference(objects().last());
      const KxGePoint3d at = reference->position();
      seen = text::format(L"%g,%g,%g %g %s", at.x, at.y, at.z, reference->scaleFactors().x, visibility());
    };
    type({L"dview", L"", L"'look", L""});
    return seen;
  }
};

TEST_F(DviewBlock, StandsForAnEmptyChoice) {
  // Corner, size 60, then 0001: the three objects of the drawing are hidden and the fourth, the
  // block, is shown. The -0 is how %g prints a negative zero.
  EXPECT_EQ(cube(), L"0,0,-0 60 0001");
  EXPECT_EQ(visibility(), L"110");
}

TEST_F(DviewBlock, HasASizeInEveryDrawing) {
  // The user can't choose what is invisible.
  for (const KxDbObjectId& id : objects()) KxDbObjectPointer<KxDbEntity>(id, KxDb::kForWrite)->erase();
  EXPECT_EQ(cube(), L"0,0,-0.5 1 1");
  // A line without length has no extent, so the size must fall back to 1 instead of 0.
  type({L"line 5,6 5,6", L""});
  EXPECT_EQ(cube(), L"5,6,-0 1 01");
  type({L"line 5,6 25,16", L""});
  for (const KxDbObjectId& id : objects())
    KxDbObjectPointer<KxDbEntity>(id, KxDb::kForWrite)->setVisibility(KxDb::kInvisible);
  // Invisible objects still count for the size: from 5,6 to 25,16 the width is 20 and the height
  // 10, and the greater one is taken.
  EXPECT_EQ(cube(), L"5,6,-0 20 001");
}

TEST_F(DviewBlock, GoesAlsoWithALockedLayer) {
  onLook = [&] {
    // The layer is locked while the block exists. Ending DVIEW must still remove it and leave the
    // layer locked; the second run begins with the lock in place.
    KxDbObjectPointer<KxDbLayerTableRecord>(drawing.database->clayer(), KxDb::kForWrite)->setIsLocked(true);
  };
  type({L"dview", L"", L"'look", L""});
  EXPECT_EQ(visibility(), L"110");
  EXPECT_TRUE(KxDbObjectPointer<KxDbLayerTableRecord>(drawing.database->clayer())->isLocked());
  type({L"dview", L"", L""});
  EXPECT_EQ(visibility(), L"110");
}

class DviewHide : public DviewTest {
 protected:
  DviewHide() { drawing.view.surface.displayMode = true; }
  KxDbObjectId style(const wchar_t* name) const { return kxgiVisualStyleId(drawing.database.get(), name); }
};

TEST_F(DviewHide, BecomesTheStyleOfASolidView) {
  // Typing h twice and u once still leads back to Flat, so the second h adds nothing to undo. A
  // view in 2dWireframe keeps its style after h.
  const struct {
    const wchar_t* before;
    std::initializer_list<const wchar_t*> steps;
    const wchar_t* after;
  } cases[] = {{L"Flat", {L"h", L""}, L"Hidden"},
               {L"Flat", {L"h", L"!esc"}, L"Flat"},
               {L"Flat", {L"h", L"h", L"u", L""}, L"Flat"},
               {L"2dWireframe", {L"h", L""}, L"2dWireframe"},
               {L"Hidden", {L"h", L""}, L"Hidden"}};
  for (const bool displayMode : {true, false})
    for (const auto& c : cases) {
      drawing.view.surface.displayMode = displayMode;
      kxdbSetViewportVisualStyle(style(c.before));
      // Read after the style is set, since the mode is expected to stay the same where the style
      // does and to become 2 where it changes to Hidden.
      const int mode = view.mode();
      user({L"dview all", L""});
      type(c.steps);
      EXPECT_EQ(kxdbGetViewportVisualStyle(), style(c.after));
      EXPECT_EQ(view.visualStyle(), style(c.after));
      EXPECT_EQ(view.mode(), c.before == std::wstring(c.after) ? mode : 2);
      EXPECT_FALSE(view.forceChangeMode());
    }
}

TEST_F(Dview, StaysInItsViewport) {
  type({L"-vports 2 v"});
  const auto& views = drawing.view.surface.views;
  const int current = views.currentNumber();
  // The presses at 100 lie in the other viewport. During DVIEW they must not make it current; the
  // same press after the command does, which shows that the place was well chosen.
  type({L"dview all", L"", L"!press 100 400", L"!press 200 400", L"ca", L"!press 100 300", L"u", L"!esc"});
  EXPECT_EQ(views.currentNumber(), current);
  type({L"!press 100 400", L"!release 100 400"});
  EXPECT_NE(views.currentNumber(), current);
}

TEST_F(Dview, AsksForAViewportThatIsntLocked) {
  type({L"layout"});
  EXPECT_NE(shownBy({L"dview"}).find(L"doesn't work on the paper"), std::wstring::npos);
  type({L"mview 10,10 110,60", L"mspace"});
  GsView& inLayout = drawing.view.surface.views.current();
  type({L"dview all", L"", L"po 1,2,3 40,50,60", L""});
  // po takes the target first and the camera second, so the second point is where the view must
  // stand.
  EXPECT_NEAR(inLayout.position().distanceTo({40, 50, 60}), 0, 1e-9);
  const KxDbObjectId id = drawing.view.surface.views.currentId();
  KxDbObjectPointer<KxDbViewport>(id, KxDb::kForWrite)->setIsLocked(true);
  EXPECT_NE(shownBy({L"dview"}).find(L"unavailable in view-locked viewport."), std::wstring::npos);
}

TEST_F(Dview, DoesNothingWithoutAView) {
  drawing.view.surface.hasView = false;
  type({L"dview", L"", L"30,40", L"ca", L"ta", L"d", L"po", L"pa", L"z", L"tw", L"h", L"u", L""});
  // Goes one step further than a surface without a view: the view part itself is missing. The 110
  // afterwards shows that the objects hidden by DVIEW came back in both cases.
  drawing.context.viewPart = nullptr;
  type({L"dview", L"", L"ca", L"!esc"});
  EXPECT_EQ(visibility(), L"110");
}

TEST_F(Dview, TheWheelDoesNothing) {
  // Compared exactly at the end, as wheel and middle button must not touch the camera at all.
  const Camera before(view);
  type({L"dview all", L"", L"!wheel 1", L"!mpress 300 200", L"!move 500 500", L"!mrelease 500 500", L""});
  EXPECT_EQ(Camera(view), before);
}

}  // namespace
