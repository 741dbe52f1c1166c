/*
 * Checks the commands that take steps back and bring them again, by their effect on the drawing,
 * their messages and what editor reactors hear. The fixture registers a Listener that writes down
 * each call as text, and keeps a reference to the journal of the first drawing. One test goes back
 * and forth at random and compares whole drawings. The others follow single rules: settings,
 * grouping of zooms, marks, questions, and the cases in which nothing may happen.
 */
#include <algorithm>

#include "host/kxcore/documents.h"
#include "host/kxcore/editor.h"
#include "host/kxcore/variables.h"
#include "host/kxdb/drawing_state.h"
#include "kxcore/drawing_operations.h"
#include "kxcore/profile_values.h"
#include "kxcore/system.h"
#include "kxdb/curves.h"
#include "platform/machine/call_log.h"
#include "platform/machine/faults.h"
#include "platform/machine/machine.h"
#include "platform/machine/transcript.h"
#include "tests/support/command_test.h"
#include "tests/support/contents.h"
#include "tests/support/history_states.h"
#include "tests/support/random_numbers.h"

namespace {

// Writes down what it is told.
struct Listener : KxEditorReactor {
  void undoAutoChanged(int activity, bool on) override { add(L"auto", {activity, on}); }
  void undoControlChanged(int activity, int control) override { add(L"control", {activity, control}); }
  void undoGroupBegun(int activity) override { add(L"begin", {activity}); }
  void undoGroupEnded(int activity) override { add(L"end", {activity}); }
  void undoMarkPlaced(int activity) override { add(L"mark", {activity}); }
  void undoBackRequested(int activity) override { add(L"back", {activity}); }
  void undoStepsRequested(int activity, int count) override { add(L"undo", {activity, count}); }
  void redoStepsRequested(int activity, int count) override { add(L"redo", {activity, count}); }

  // Writes one call as its name and numbers, such as "undo 0 2;".
  void add(const wchar_t* name, std::initializer_list<int> values) {
    heard += name;
    for (const int value : values) heard += L" " + std::to_wstring(value);
    heard += L";";
    // May remove another reactor in the middle of a notification. The pointer is emptied first, so
    // this happens once.
    if (removed) Host::current().editor.removeReactor(std::exchange(removed, nullptr));
  }

  std::wstring heard;
  KxEditorReactor* removed = nullptr;  // when it hears something next
};

class UndoCommands : public CommandTest {
 protected:
  UndoCommands() { host.editor.addReactor(&listener); }
  // The listener is a member of the fixture, so the editor has to forget it before the rest is
  // taken down.
  void TearDown() override {
    host.editor.removeReactor(&listener);
    CommandTest::TearDown();
  }

  // Draws circles, a command each.
  void circles(int count) {
    for (int i = 0; i < count; ++i) type({L"circle 0,0 1"});
  }
  // Clears the transcript, so a message found here can't satisfy a later check.
  bool says(std::wstring_view text) {
    const bool found = shown().find(text) != std::wstring::npos;
    host.machine.transcript.clear();
    return found;
  }

  Journal& journal = drawing.database->state().journal;
  Listener listener;
};

TEST_F(UndoCommands, GiveTheSameDrawingHoweverOneGoesBackAndForth) {
  const std::string beginning = contentsOf(*drawing.database);
  RandomNumbers random;
  const auto below = [&](unsigned limit) { return random() % limit; };
  for (int round = 0; round < 6; ++round) {
    // Remembers the contents under the number of done steps. Whenever the journal is back at a
    // number, the drawing must have the contents noted for it.
    HistoryStates states;
    states.noteStep(0, beginning);
    const auto edit = [&](std::initializer_list<const wchar_t*> steps) {
      const std::size_t before = journal.done();
      type(steps);
      // A command that made no step, such as erasing in an empty drawing, must not be noted.
      if (journal.done() == before) return;
      states.noteStep(journal.done(), contentsOf(*drawing.database));
    };
    for (int i = 0; i < 80; ++i) {
      const std::wstring count = std::to_wstring(1 + below(4));
      // Read before the command is typed. Going back without a mark asks first and needs an
      // answer, while with a mark the answer would be taken for another command.
      const bool asksBeforeBack = !journal.hasMark();
      switch (below(12)) {
        case 0:
        case 1:
        case 2:
          // The joined string lives until edit() has returned, so passing its pointer is enough.
          edit({(L"circle 0,0 " + count).c_str()});
          break;
        case 3:
          edit({(L"line 0,0 3," + count).c_str(), L""});
          break;
        case 4:
          edit({L"erase last", L""});
          break;
        case 5:
          edit({L"undo mark"});
          break;
        case 6:
          type({L"undo begin"});
          break;
        case 7:
          type({L"undo end"});
          break;
        case 8:
          type({L"u"});
          break;
        case 9:
          type({(L"undo " + count).c_str()});
          break;
        case 10:
          type({below(4) ? L"redo" : (L"mredo " + count).c_str()});
          break;
        default:
          if (asksBeforeBack)
            type({L"undo back", below(2) ? L"yes" : L"no"});
          else
            type({L"undo back"});
      }
      const std::string now = contentsOf(*drawing.database);
      ASSERT_TRUE(now == states.at(journal.done(), now)) << round << " " << i;
    }
    // Brings back what is undone and ends a group that the random commands may have left open, so
    // that the end state covers the whole history.
    type({L"mredo all", L"undo end"});
    const std::string end = contentsOf(*drawing.database);
    while (journal.hasMark()) type({L"undo back"});
    // No mark is left now, so this asks, and the empty answer means yes.
    type({L"undo back", L""});
    ASSERT_EQ(contentsOf(*drawing.database), beginning) << round;
    type({L"mredo all"});
    ASSERT_EQ(contentsOf(*drawing.database), end) << round;
    while (journal.canUndo()) type({L"u"});
    ASSERT_EQ(contentsOf(*drawing.database), beginning) << round;
    // The next round starts from the same drawing and must not reach back into this one.
    journal.discard();
  }
}

TEST_F(UndoCommands, SettingsAreShownKeptAndTold) {
  // The rows build on each other, so their order matters. The differences show single settings:
  // auto off leaves 49, combine "n" takes 16 from it to give 33, layers "n" takes 32 to give 17,
  // and "one" adds 2 to give 19. A begun group adds 8, as from 21 to 29, until it is ended.
  const struct {
    std::initializer_list<const wchar_t*> steps;
    int control;
    const wchar_t* heard;
  } cases[] = {
      {{L"undo auto off"}, 49, L"auto 4 0;"},
      {{L"undo a", L"!esc"}, 49, L"auto 4 0;"},
      {{L"undo c combine", L"perhaps no", L"n"}, 33, L"control 4 2;"},
      {{L"undo c combine y"}, 49, L"control 4 2;"},
      {{L"undo c l", L""}, 49, L"control 4 2;"},
      {{L"undo c l n"}, 17, L"control 4 2;"},
      {{L"undo c one"}, 19, L"control 4 1;"},
      {{L"undo c", L"!esc"}, 19, L""},
      {{L"undo c none"}, 16, L"control 4 0;"},
      {{L"undo", L"!esc"}, 16, L""},
      {{L"undo", L""}, 21, L"control 4 2;"},
      {{L"undo be"}, 29, L"begin 0;"},
      {{L"undo g"}, 29, L"begin 0;"},
      {{L"undo e"}, 21, L"end 0;"},
      {{L"undo m"}, 21, L"mark 0;"},
      {{L"undo b"}, 21, L"back 0;"},
  };
  for (const auto& c : cases) {
    listener.heard.clear();
    type(c.steps);
    EXPECT_EQ(journal.control(), c.control) << *(c.steps.end() - 1);
    EXPECT_EQ(listener.heard, c.heard) << *(c.steps.end() - 1);
  }
  // Both start with values other than those expected, so the checks can't pass unless the profile
  // has been read.
  int combines = 0, combinesLayers = 7;
  CVrProfileValues& profile = *CVrSystem::instance()->vrProfileValues();
  EXPECT_TRUE(profile.readInt(L"Editor Configuration", L"UndoZoomPanGrouping", combines));
  EXPECT_TRUE(profile.readInt(L"Editor Configuration", L"UndoLayerGrouping", combinesLayers));
  EXPECT_EQ(combines, 1);
  EXPECT_EQ(combinesLayers, 0);
  // A new drawing begins with the settings kept in the profile, the same 21 as the last rows
  // above.
  EXPECT_EQ(host.documents.create().database->state().journal.control(), 21);
  host.documents.activate(&drawing);
  host.machine.transcript.clear();
  type({L"undo", L"!esc"});
  EXPECT_TRUE(says(L"\n当前设置: 自动 = 开，控制 = 全部，合并 = 是，图层 = 否"));
}

TEST_F(UndoCommands, TakeZoomsBackTogetherThatFollowEachOther) {
  const auto viewSize = [&] { return std::get<double>(*host.variables.get(L"VIEWSIZE")); };
  const auto layer = [&] { return std::get<std::wstring>(*host.variables.get(L"CLAYER")); };
  const double first = viewSize();
  // Two zooms and the pan between them form one step, so a single u goes back to the first view
  // and leaves the circle.
  type({L"circle 0,0 1", L"zoom c 0,0 10", L"-pan 0,0 1,1", L"zoom c 0,0 5", L"u"});
  EXPECT_EQ(viewSize(), first);
  EXPECT_EQ(entityCount(), 1);
  type({L"redo"});
  EXPECT_EQ(viewSize(), 5);
  // Layer changes aren't combined by default, so each u takes back one of them and leaves the view
  // alone.
  type({L"layer make", L"A", L"", L"layer make", L"B", L"", L"u"});
  EXPECT_EQ(layer(), L"A");
  type({L"u"});
  EXPECT_EQ(layer(), L"0");
  EXPECT_EQ(viewSize(), 5);

  // Each of these ends a run of zooms, even a command that changes nothing. So u goes back to 30,
  // where the run before it ended, and not further.
  const std::initializer_list<const wchar_t*> kOthers[] = {
      {L"list all", L""}, {L"saveas", L"a", L""}, {L"undo mark"}};
  for (const auto& between : kOthers) {
    type({L"circle 0,0 1", L"zoom c 0,0 20", L"zoom c 0,0 30"});
    type(between);
    type({L"zoom c 0,0 40", L"zoom c 0,0 50", L"u"});
    EXPECT_EQ(viewSize(), 30) << *between.begin();
  }

  // Takes effect for the open drawing at once: now u takes back just the last zoom, from 50 to 40.
  CVrSystem::instance()->vrProfileValues()->writeInt(L"Editor Configuration", L"UndoZoomPanGrouping", 0);
  type({L"zoom c 0,0 40", L"zoom c 0,0 50", L"u"});
  EXPECT_EQ(viewSize(), 40);
}

TEST_F(UndoCommands, TakeAlongWhatWasErasedLast) {
  const auto erased = [&] {
    std::wstring radii;
    // The objects are erased, so they can be opened only with the last argument true.
    for (const KxDbObjectId& id : vrdbGetCommandEraseEntity(drawing.database.get()))
      radii += text::format(L"%g ", KxDbObjectPointer<KxDbCircle>(id, KxDb::kForRead, true)->radius());
    return radii;
  };
  // This erases circle 3 and then circle 2, and the list holds the latest erasure alone. Going
  // back brings the previous list again, not an empty one.
  type({L"circle 0,0 1", L"circle 0,0 2", L"circle 0,0 3", L"erase last", L"", L"erase last", L""});
  EXPECT_EQ(erased(), L"2 ");
  type({L"u"});
  EXPECT_EQ(erased(), L"3 ");
  type({L"redo"});
  EXPECT_EQ(erased(), L"2 ");
  type({L"u", L"block", L"part", L"0,0", L"all", L""});
  // Making the block erased the two circles that were left, and they replace the list together.
  EXPECT_EQ(erased(), L"1 2 ");
  type({L"undo 1"});
  EXPECT_EQ(erased(), L"3 ");
  type({L"u"});
  EXPECT_EQ(erased(), L"");
}

TEST_F(UndoCommands, GoBackByNumberToTheNextMarkOrTheBeginning) {
  circles(2);
  type({L"undo mark"});
  circles(3);
  type({L"undo 2"});
  EXPECT_EQ(entityCount(), 3);
  // Stops at the mark after one step although 5 were asked for, and so doesn't report the
  // beginning.
  type({L"undo 5"});
  EXPECT_EQ(entityCount(), 2);
  EXPECT_FALSE(says(L"已放弃所有操作"));
  // Standing at the mark already, it goes past it and takes the last two circles.
  type({L"undo 5"});
  EXPECT_EQ(entityCount(), 0);
  EXPECT_TRUE(says(L"\n已放弃所有操作"));
  // Reactors hear the number asked for, not how many steps were really taken back.
  EXPECT_EQ(listener.heard, L"mark 0;undo 0 2;undo 0 5;undo 0 5;");
  type({L"undo 1"});
  EXPECT_TRUE(says(L"\n没有操作可放弃"));
  type({L"u"});
  EXPECT_TRUE(says(L"\n没有操作可放弃"));
}

TEST_F(UndoCommands, NeverTakeEverythingBackUnasked) {
  // Escape, "no" and two failing input results must each leave the three circles.
  circles(3);
  type({L"undo back", L"!esc", L"undo back no", L"undo back", L"!status -5003", L"undo back",
        L"!status -5001"});
  EXPECT_EQ(entityCount(), 3);
  // The answer "n" has to hold even while this variable can't be read.
  host.variables.unreadable.insert(L"CMDACTIVE");
  type({L"undo back n"});
  host.variables.unreadable.clear();
  EXPECT_EQ(entityCount(), 3);
  // An answer that isn't understood is asked for again, and the empty one that follows means yes.
  type({L"undo back", L"what", L""});
  EXPECT_TRUE(says(L"\n请回答“是”或“否”。"));
  EXPECT_EQ(entityCount(), 0);
}

TEST_F(UndoCommands, RedoOneSeveralOrAll) {
  circles(6);
  type({L"undo 6", L"mredo 1"});
  EXPECT_EQ(entityCount(), 1);
  // 0 is below the least number allowed and is asked for again, so this redoes 2.
  type({L"mredo", L"0", L"2"});
  EXPECT_TRUE(says(L"\n需要 1 和 32767 之间的整数, 或选项关键字。"));
  EXPECT_EQ(entityCount(), 3);
  type({L"mredo last"});
  EXPECT_EQ(entityCount(), 4);
  type({L"mredo", L"!esc", L"mredo all"});
  EXPECT_EQ(entityCount(), 6);
  EXPECT_TRUE(says(L"\n所有操作都已重做"));
  // The word "last" is told as 1 and "all" as -1. The escaped command isn't told.
  EXPECT_EQ(listener.heard, L"undo 0 6;redo 0 1;redo 0 2;redo 0 1;redo 0 -1;");
  type({L"mredo last"});
  EXPECT_TRUE(says(L"\n上一个 UNDO 操作已经重做。"));
  type({L"mredo", L""});
  EXPECT_TRUE(says(L"\n无操作可重做"));
  type({L"redo"});
  EXPECT_TRUE(says(L"\n无操作可重做"));
}

TEST_F(UndoCommands, OneRedoBringsBackOneStepWhateverTookItBack) {
  circles(6);
  // The two commands take back 3 + 1 steps and leave two circles. Redo then brings one each time,
  // although undo 3 took three at once.
  type({L"undo 3", L"u"});
  EXPECT_TRUE(says(L"CIRCLE CIRCLE CIRCLE "));
  type({L"redo"});
  EXPECT_EQ(entityCount(), 3);
  type({L"redo"});
  EXPECT_EQ(entityCount(), 4);
  type({L"mredo 2"});
  EXPECT_EQ(entityCount(), 6);
}

TEST_F(UndoCommands, SayWhenUndoIsOff) {
  circles(1);
  // Each command has its own message, and the circle drawn before stays.
  type({L"undo control none", L"u", L"redo", L"mredo"});
  EXPECT_EQ(entityCount(), 1);
  for (const wchar_t* message :
       {L"\nU 命令已禁用。使用 UNDO 命令将其打开", L"\nREDO 命令已禁用。使用 UNDO C 将其打开。",
        L"\nREDO 和 MREDO 命令被禁用。使用 UNDO C 将其打开。"})
    EXPECT_NE(shown().find(message), std::wstring::npos) << message;
}

TEST_F(UndoCommands, WaitWhileTheHistoryIsBusyOrNoDrawingIsOpen) {
  circles(1);
  listener.heard.clear();
  // While the journal is busy the four commands neither change the drawing nor tell the reactors.
  journal.busyLevel = 1;
  type({L"u", L"undo", L"redo", L"mredo"});
  EXPECT_EQ(entityCount(), 1);
  // The drawing is closed from here on, so just the listener is checked afterwards.
  host.documents.close(drawing);
  type({L"u", L"undo", L"redo", L"mredo"});
  EXPECT_EQ(listener.heard, L"");
}

TEST_F(UndoCommands, LeaveOutReactorsThatAreRemovedMeanwhile) {
  Listener second, third;
  host.editor.addReactor(&second);
  host.editor.addReactor(&third);
  // The first listener removes the second while the same call is being passed on. The second must
  // then hear nothing, and the third must not be skipped.
  listener.removed = &second;
  type({L"u"});
  EXPECT_EQ(second.heard, L"");
  EXPECT_EQ(third.heard, L"undo 0 1;");
  // It is a local object and has to be removed before it goes. The second was removed by the
  // listener.
  host.editor.removeReactor(&third);
}

TEST_F(UndoCommands, RefreshAMaximisedViewport) {
  host.machine.calls.clear();
  type({L"u"});
  // Without a maximised viewport u asks for no refresh, so the one counted below comes from the
  // variable set next.
  EXPECT_EQ(host.machine.calls.count(L"refresh"), 0u);
  host.variables.set(L"VPMAXIMIZEDSTATE", short{1});
  type({L"u"});
  EXPECT_EQ(host.machine.calls.count(L"refresh"), 1u);
}

}  // namespace
