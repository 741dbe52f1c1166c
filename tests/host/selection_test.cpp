/*
 * Checks which entities a selection ends up with, by typed options, clicks, windows, groups and
 * filters. Most tests queue the user's steps with user() and then call choose(), which runs
 * kxedSSGet and returns the count or the error code. Others click with no command running and look
 * at host.selection.choice(). Both work on the fixture's drawing of one line and one circle on a
 * locked layer, to which some tests add more. The choice is shared state, so tests clear it where
 * an earlier one would count.
 */
#include "host/kxcore/selection.h"
#include "host/kxcore/choice.h"
#include "host/kxcore/documents.h"
#include "host/kxcore/variables.h"
#include "host/view/picking.h"
#include "kxbase/resbuf_list.h"
#include "kxbase/status.h"
#include "kxcore/selection_sets.h"
#include "kxdb/entity.h"
#include "kxdb/layer.h"
#include "platform/machine/machine.h"
#include "platform/machine/transcript.h"
#include "platform/user/user.h"
#include "tests/support/host_test.h"

namespace {

// The line runs from 0,0 to 10,0 and is already chosen when a test begins. The circle around 5,5
// with radius 1 is the newest entity, and its layer is locked.
class SelectionTest : public DocumentTest {
 protected:
  SelectionTest() {
    type({L"line 0,0 10,0", L"", L"circle 5,5 1"});
    host.selection.choice().set({entityAt(*drawing.database, {5, 0, 0})});
    kxdbGetLayer();
  }
  // Adds a locked layer and moves the circle onto it, found by the point 5,6 on its edge. The
  // layer goes into the table first, because the circle is then given its id.
  void kxdbGetLayer() {
    const KxDbObjectPointer<KxDbLayerTable> layers(drawing.database->symbolTableId(KxDbLayerTable::desc()),
                                                   KxDb::kForWrite);
    const KxDbObjectPointer<KxDbLayerTableRecord> layer(new KxDbLayerTableRecord);
    layer->setName(L"Locked");
    layer->setIsLocked(true);
    layers->add(layer.get());
    KxDbObjectPointer<KxDbEntity>(entityAt(*drawing.database, {5, 6, 0}), KxDb::kForWrite)
        ->setLayer(layer->objectId());
  }

  // Returns how many entities were chosen, or the code of kxedSSGet if it did not return RTNORM.
  // The filter is released here, so a caller must pass a list it no longer needs and can use it
  // for one call only.
  int choose(const wchar_t* mode, KxResBuf* filter = nullptr, const KxGePoint3d* point = nullptr) {
    KxGdsName set;
    int length = kxedSSGet(mode, point, nullptr, filter, set);
    kxutRelRb(filter);
    if (length == RTNORM) kxedSSLength(set, length);
    kxedSSFree(set);
    return length;
  }
};

TEST_F(SelectionTest, KnowsItsMethodsAndOptions) {
  const KxGePoint3d onLine{5, 0, 0}, nowhere{50, 0, 0};
  EXPECT_EQ(choose(L"_I"), 1);
  EXPECT_EQ(choose(L"X:C"), 2);
  // Without :L there would be 2, as X:C shows; the option leaves out the circle on the locked
  // layer.
  EXPECT_EQ(choose(L"ALL:L:P"), 1);
  EXPECT_EQ(choose(L"L"), 1);
  // The last entity is the locked circle, so nothing remains.
  EXPECT_EQ(choose(L"L:L"), RTERROR);
  EXPECT_EQ(choose(L"", nullptr, &onLine), 1);
  EXPECT_EQ(choose(L"", nullptr, &nowhere), RTERROR);
  // Shared by the four calls below: :C uses "all" and Enter, the single pick one 5,0 without an
  // Enter, the third call the other 5,0 and the Escape, and the last a bare Enter.
  user({L"all", L"", L"5,0", L"5,0", L"!esc", L""});
  EXPECT_EQ(choose(L":C"), 2);
  EXPECT_EQ(choose(L"_-C-W-M:S:L"), 1);
  EXPECT_EQ(choose(nullptr), RTCAN);
  EXPECT_EQ(choose(nullptr), RTERROR);
}

// With PICKADD at 1 the picks on the line and the circle add up to 2; at 0 the second replaces the
// first and 1 is left. The click at 50,50 meets nothing and must not undo what was chosen.
TEST_F(SelectionTest, TakesEachPickInThePlaceOfTheOneBeforeIfTheUserWantsThat) {
  for (const short adds : {1, 0}) {
    host.variables.set(L"PICKADD", adds);
    type({L"!pick 5,0", L"!pick 5,6", L"!pick 50,50"});
    EXPECT_EQ(host.selection.choice().forCommand().size(), adds ? 2u : 1u);
    host.machine.transcript.clear();
    user({L"5,0", L"5,6", L""});
    EXPECT_EQ(choose(nullptr), adds ? 2 : 1);
    EXPECT_EQ(shown().find(L"0 found"), std::wstring::npos) << shown();
    host.selection.choice().clear();
  }
}

TEST_F(SelectionTest, TakesWindowsAndGivesBackWhatIsRemoved) {
  // The circle spans 4 to 6 both ways, so the window 3,3 to 7,7 holds it but not the line, while
  // the crossing one from 4,-1 to 4.5,20 touches both. The order of the cases matters: "p" adds
  // the previous selection, which is the single entity left by the case before. An Enter instead
  // of the second corner drops the window, and "all" then works as usual.
  const struct {
    std::vector<const wchar_t*> steps;
    int count;
  } cases[] = {
      {{L"w", L"3,3", L"7,7", L""}, 1},
      {{L"w", L"-1,-1", L"20,20", L""}, 2},
      {{L"c", L"4,-1", L"4.5,20", L""}, 2},
      {{L"all", L"r", L"5,0", L"a", L""}, 1},
      {{L"all", L"r", L"all", L"a", L"p", L""}, 1},
      {{L"w", L"!esc"}, RTCAN},
      {{L"w", L"3,3", L"", L"all", L""}, 2},
      // A click beside everything begins a window, to the right or to the left; typing there doesn't.
      {{L"!pick 3,3", L"!pick 7,7", L""}, 1},
      {{L"!pick 7,7", L"!pick 3,-1", L""}, 2},
      {{L"!pick 50,50", L"all", L""}, 2},
      {{L"!pick 50,50", L""}, RTERROR},
      {{L"50,50", L"5,0", L""}, 1},
      {{L"what", L"5,0", L""}, 1},
  };
  for (const auto& c : cases) {
    host.machine.transcript.clear();
    for (const wchar_t* step : c.steps) user({step});
    EXPECT_EQ(choose(nullptr), c.count) << text::toUtf8(c.steps[0]) << shown();
  }
  // At -1 a click beside everything starts no window, so 5,0 is a pick of its own and finds the
  // line. As the second corner it would have enclosed nothing.
  host.variables.set(L"PICKAUTO", short{-1});
  user({L"!pick 3,3", L"5,0", L""});
  EXPECT_EQ(choose(nullptr), 1);
}

// Two lines lie on top of each other beside the circle. The second pick at 5,0 reaches the lower
// one, and a third adds nothing. Removing works the same way: of 3 entities, two picks leave 1,
// and taking back the single pick leaves nothing, hence RTERROR.
TEST_F(SelectionTest, FurtherClicksReachWhatLiesBelow) {
  host.selection.choice().clear();
  type({L"line 0,0 10,0", L""});
  const struct {
    std::vector<const wchar_t*> steps;
    int count;
  } cases[] = {{{L"5,0", L""}, 1},
               {{L"5,0", L"5,0", L""}, 2},
               {{L"5,0", L"5,0", L"5,0", L""}, 2},
               {{L"all", L"r", L"5,0", L"5,0", L""}, 1},
               {{L"5,0", L"r", L"5,0", L""}, RTERROR}};
  for (const auto& c : cases) {
    for (const wchar_t* step : c.steps) user({step});
    EXPECT_EQ(choose(nullptr), c.count) << shown();
  }
}

TEST_F(SelectionTest, AWindowCanBeDraggedOrClicked) {
  const KxDbObjectPointer<KxDbLayerTableRecord> locked(
      KxDbObjectPointer<KxDbEntity>(entityAt(*drawing.database, {5, 6, 0}))->layerId(), KxDb::kForWrite);
  // MOVE would leave the circle behind on a locked layer.
  locked->setIsLocked(false);
  host.selection.choice().clear();
  type({L"move all", L"", L"0,0 50,50"});
  // After the move the circle lies around 55,55 and the line at a height of 50. Dragging from
  // 53,53 to 57,57 encloses the circle. Press and release at 70,70 is a mere click that opens a
  // window; the one at 45,45 closes it leftwards, so it also takes the line it touches.
  user({L"!press 53,53", L"!release 57,57", L"!press 70,70", L"!release 70,70", L"!press 45,45",
        L"!release 45,45", L""});
  EXPECT_EQ(choose(nullptr), 2) << shown();
}

// With a script, a pipe or a file as input, a click beside everything counts as a miss and marks
// the run as failed, even if "all" then succeeds. A window that is dragged in one go still works,
// as both corners come with it.
TEST_F(SelectionTest, ClicksBeginNoWindowWhereNobodyReadsTheNextQuestion) {
  const struct {
    std::vector<const wchar_t*> steps;
    int count;
    bool fails = true;
  } cases[] = {{{L"!pick 3,3", L"!pick 7,7"}, RTERROR},
               {{L"!press 3,3", L"!release 3,3", L"!pick 7,7"}, RTERROR},
               {{L"!press 3,3", L"!release 3,3", L"!press 7,7", L"!release 7,7"}, RTERROR},
               {{L"!press 3,3", L"!release 3,3", L"all"}, 2},
               {{L"!press 3,3", L"!release 7,7"}, 1, false},
               {{L"!drag 7,7 3,3"}, 1, false}};
  for (const bool isScript : {true, false})
    for (const auto& c : cases) {
      User& user = host.machine.user;
      // The first case comes through a pipe and the others from a file, so both kinds of typist
      // are covered.
      if (!isScript) user.typist = &c == &cases[0] ? Typist::Pipe : Typist::File;
      user.hasFailed = false;
      if (isScript) user.script.emplace().all.assign(c.steps.begin(), c.steps.end());
      for (const wchar_t* step : isScript ? std::vector<const wchar_t*>() : c.steps) user.does(step);
      // The closing Enter comes from the user in both rounds, after the steps of the script if
      // there is one.
      user.does(L"");
      EXPECT_EQ(choose(nullptr), c.count) << text::toUtf8(c.steps.back()) << shown();
      EXPECT_EQ(user.hasFailed, c.fails) << text::toUtf8(c.steps.back());
    }
}

// A typed point inside a cell takes the table, but at 22,160 the line lying there goes first. Two
// clicks in cells open a window instead, and 15,165 to 21,159 encloses neither line nor table, so
// all 3 entities stay. TABLE WRITE finds the table at 22,160 in spite of the line.
TEST_F(SelectionTest, APointInACellIsOnTheTable) {
  const struct {
    std::vector<const wchar_t*> steps;
    int left;  // with the fixture's circle, which is locked
    const wchar_t* told = L"";
  } cases[] = {{{L"erase 15,165", L""}, 2},
               {{L"erase 22,160", L"", L"list last", L""}, 2, L"4 rows, 3 columns"},
               {{L"erase", L"!pick 15,165", L"!pick 21,159", L""}, 3},
               {{L"table write 22,160 A1", L"Brick", L"list all", L""}, 3, L"A1: Brick"}};
  for (const auto& c : cases) {
    type({L"erase all", L"", L"table 10,170 4 3", L"line 20,160 24,160", L""});
    host.machine.transcript.clear();
    for (const wchar_t* step : c.steps) user({step});
    type({});
    EXPECT_EQ(entityCount(), c.left) << shown();
    EXPECT_NE(shown().find(c.told), std::wstring::npos) << shown();
  }
}

// The drawing holds 4 entities, two of them lines in the group. The window to be removed encloses
// just the line at 20, yet with PICKSTYLE at 1 its partner goes too, leaving 2; at 0 it leaves 3.
TEST_F(SelectionTest, TakesGroupsAsAWholeUnlessThatIsOff) {
  type({L"line 20,0 20,10", L"", L"line 30,0 30,10", L"", L"named group", L"Oaks", L"20,5", L"30,5", L""});
  host.selection.choice().clear();
  for (const short isWhole : {1, 0}) {
    host.variables.set(L"PICKSTYLE", isWhole);
    user({L"20,5", L""});
    EXPECT_EQ(choose(nullptr), isWhole ? 2 : 1);
    user({L"all", L"r", L"w", L"19,-1", L"21,11", L""});
    EXPECT_EQ(choose(nullptr), isWhole ? 2 : 3);
    type({L"!pick 30,5"});
    EXPECT_EQ(host.selection.choice().forCommand().size(), isWhole ? 2u : 1u);
    host.selection.choice().clear();
  }
}

TEST_F(SelectionTest, CopiesOfAWholeGroupAreOneToo) {
  type({L"line 20,0 20,10", L"", L"line 30,0 30,10", L"", L"named group", L"Oaks", L"20,5", L"30,5", L""});
  // Clears the choice first, so the number is that of one click alone.
  const auto chosenAt = [&](const wchar_t* point) {
    host.selection.choice().clear();
    type({(std::wstring(L"!pick ") + point).c_str()});
    return host.selection.choice().forCommand().size();
  };
  // The copy lies 100 higher, and mirroring it about x = 50 puts its lines at 80 and 70. Original,
  // copy and mirror image must each be a group of their own.
  type({L"copy", L"30,5", L"", L"0,0 0,100", L"mirror", L"20,105", L"", L"50,0 50,1", L""});
  EXPECT_EQ(chosenAt(L"20,105"), 2u);
  EXPECT_EQ(chosenAt(L"80,105"), 2u);
  EXPECT_EQ(chosenAt(L"20,5"), 2u);
  // Takes back the mirroring and the copying, then restores the copy, which must still be a group.
  type({L"u", L"u", L"redo"});
  EXPECT_EQ(chosenAt(L"30,105"), 2u);
  host.selection.choice().clear();
  host.variables.set(L"PICKSTYLE", short{0});
  type({L"copy", L"20,5", L"", L"0,0 0,200"});
  host.variables.set(L"PICKSTYLE", short{1});
  EXPECT_EQ(chosenAt(L"20,205"), 1u) << "only a part was copied";
}

// The line at 20 lies on a layer frozen in this viewport. Picking its partner at 30 would
// otherwise choose something the user can't see.
TEST_F(SelectionTest, LeavesMembersOfAGroupThatTheViewportHides) {
  type({L"layer make", L"Hidden", L"", L"line 20,0 20,10", L"", L"layer set", L"0", L""});
  type({L"line 30,0 30,10", L"", L"named group", L"Oaks", L"20,5", L"30,5", L"", L"layout Layout1"});
  type({L"mview 0,0 100,100", L"mspace", L"layer vpfreeze", L"Hidden", L"", L"!pick 30,5"});
  EXPECT_EQ(host.selection.choice().forCommand().size(), 1u);
}

TEST_F(SelectionTest, TakesWhatFitsTheFilter) {
  // Conditions side by side must all hold: no line is on the locked layer, so that case finds
  // nothing, while "<or" accepts either and finds 2. The last filter wants something other than a
  // line or an arc on layer 0, but the circle is on the other layer. Names and operators count in
  // either case.
  const struct {
    KxResBuf* filter;
    int count;
  } cases[] = {
      {kxutBuildList(0, L"CIRCLE"), 1},
      {kxutBuildList(5020, L"line,circle"), 2},
      {kxutBuildList(0, L"LINE", 8, L"Locked"), RTERROR},
      {kxutBuildList(-4, L"<or", 0, L"LINE", 8, L"Locked", -4, L"or>"), 2},
      {kxutBuildList(-4, L"<NOT", 0, L"LINE", -4, L"NOT>"), 1},
      {kxutBuildList(-4, L"<not", -4, L"<or", 0, L"LINE", 0, L"ARC", -4, L"or>", -4, L"not>", 8, L"0"),
       RTERROR}};
  for (const auto& c : cases) EXPECT_EQ(choose(L"X", c.filter), c.count);
}

// Drawing order must not decide what "last" means: the new circle stays the newest when it is sent
// to the back and when the line is brought to the front. Once it is erased, the fixture's circle
// is the newest again.
TEST_F(SelectionTest, TakesTheNewestAsTheLastOneWhereverItLies) {
  type({L"circle 20,0 5", L"draworder last", L"", L"back"});
  EXPECT_EQ(newestEntity(*drawing.database), entityAt(*drawing.database, {25, 0, 0}));
  type({L"draworder 5,0", L"", L"front"});
  EXPECT_EQ(newestEntity(*drawing.database), entityAt(*drawing.database, {25, 0, 0}));
  type({L"erase last", L""});
  EXPECT_EQ(newestEntity(*drawing.database), entityAt(*drawing.database, {5, 6, 0}));
}

}  // namespace
