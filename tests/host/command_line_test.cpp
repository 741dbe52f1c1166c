/*
 * Types whole command sessions into a test host and checks the entities, the journal, the shown
 * text and the recorded faults that they leave. A line may hold a command with several answers
 * parted by blanks, and an empty line stands for Enter. Some tests call the prompt functions
 * directly after lining up the answers, and others register small commands that throw or leave
 * something behind.
 */
#include "host/kxcore/commands.h"
#include "host/kxcore/documents.h"
#include "host/kxcore/variables.h"
#include "host/kxdb/drawing_state.h"
#include "kxbase/status.h"
#include "kxcore/prompts.h"
#include "kxcore/variables.h"
#include "kxdb/block.h"
#include "kxdb/curves.h"
#include "kxdb/layer.h"
#include "platform/machine/faults.h"
#include "platform/machine/machine.h"
#include "platform/user/user.h"
#include "tests/support/host_test.h"

namespace {

class CommandLineTest : public DocumentTest {};

TEST_F(CommandLineTest, DrawsErasesAndUndoes) {
  // Two points, a polar step and "c" make a closed triangle of three lines, and the circle is the
  // fourth entity.
  type({L"line 0,0 @10,0 @5<90 c", L"circle 5,5 2"});
  EXPECT_EQ(entityCount(), 4);
  // The picks hit the lower line and the top of the circle, while 100,100 hits nothing and must
  // not end the selection.
  type({L"erase", L"!pick 5,0.1", L"!pick 5,7", L"!pick 100,100", L""});
  EXPECT_EQ(entityCount(), 2);
  Journal& journal = drawing.database->state().journal;
  EXPECT_EQ(journal.steps().back().label, L"ERASE");
  // Each command is one step: undoing ERASE gives 4 again, undoing CIRCLE 3, and undoing LINE
  // takes all three lines at once.
  for (const int left : {4, 3, 0}) {
    journal.undo();
    EXPECT_EQ(entityCount(), left);
  }
  EXPECT_FALSE(journal.canUndo());
}

TEST_F(CommandLineTest, AnswersStandApartFromTheirPrompts) {
  KxString name;
  // A prompt without a blank at its end gets one before the answer, and one that has it gets no
  // second.
  for (const wchar_t* prompt : {L"Name:", L"Name: "}) {
    const std::size_t before = shown().size();
    host.machine.user.does(L"Bolt");
    kxedGetString(0, prompt, name);
    EXPECT_EQ(shown().substr(before), L"Name: Bolt\n");
  }
}

TEST_F(CommandLineTest, TellsWhatAPointStandsForWhereANumberWasMeant) {
  // A point given for a radius is measured from the centre: 12,5 lies 2 and 5 from 10,0, so the
  // distance is the root of 29, 5.3852. "1,200,000" is read as x 1, y 200, z 0 and gives 200.2024,
  // which shows whoever meant a large number what happened.
  const struct {
    std::initializer_list<const wchar_t*> lines;
    const wchar_t* told;
  } cases[] = {{{L"circle 10,0 12,5"}, L"Distance to the point 12,5: 5.3852\n"},
               {{L"circle 10,0 1,200,000"}, L"Distance to the point 1,200,000: 200.2024\n"},
               {{L"circle 10,0 @3,4"}, L""},
               {{L"circle 10,0 12.5"}, L""},
               {{L"rotate last", L"", L"0,0 1,1"}, L"Angle to the point 1,1: 45\n"}};
  for (const auto& c : cases) {
    const std::size_t before = shown().size();
    type(c.lines);
    const std::wstring all = shown().substr(before);
    // This check carries the cases with an empty text, since the search for an empty string below
    // succeeds in any output.
    EXPECT_EQ(all.find(L" to the point ") != all.npos, *c.told != 0) << text::toUtf8(all);
    EXPECT_NE(all.find(c.told), all.npos) << text::toUtf8(all);
  }
}

TEST_F(CommandLineTest, ReadsPolarPointsAsTheDrawingCountsAngles) {
  // Every case names the same direction, straight up from 5,0 to 5,10, by another unit, zero
  // direction or sense of turning. With zero at 180 degrees and clockwise counting, for instance,
  // 90 leads to 180 - 90 = 90 degrees.
  const struct {
    short units;
    double zero;
    const wchar_t* point;
    short isClockwise = 0;
  } cases[] = {{0, 0, L"@10<90"},          {1, 0, L"@10<90d0'"},    {2, 0, L"@10<100"},
               {3, 0, L"@10<1.570796327"}, {4, 0, L"@10<N"},        {0, M_PI / 2, L"@10<0"},
               {0, 0, L"@10<-90", 1},      {0, M_PI, L"@10<90", 1}, {4, 0, L"@10<N", 1}};
  for (const auto& c : cases) {
    host.variables.set(L"AUNITS", c.units);
    host.variables.set(L"ANGBASE", c.zero);
    host.variables.set(L"ANGDIR", c.isClockwise);
    type({L"line", L"5,0", c.point, L""});
    EXPECT_LT(newest<KxDbLine>()->endPoint().distanceTo({5, 10, 0}), 1e-6) << text::toUtf8(c.point);
  }
  // The settings of the last case still hold, so 90d turns clockwise and the end goes from 10,0 to
  // 0,-10.
  type({L"line 0,0 10,0", L"", L"rotate last", L"", L"0,0 90d"});
  EXPECT_LT(newest<KxDbLine>()->endPoint().distanceTo({0, -10, 0}), 1e-6);
}

TEST_F(CommandLineTest, ABlankBehindTheSignForTheLastPointIsNoPointWhereOneIs) {
  // If "@ 5,0" were read like "@5,0", there would be two lines and the end would lie at 110,0. As
  // the first answer of a new LINE, below, "@" does stand for the last point, 105,0.
  type({L"line 100,0", L"@ 5,0", L"@5,0", L""});
  EXPECT_EQ(entityCount(), 1);
  EXPECT_EQ(newest<KxDbLine>()->endPoint(), KxGePoint3d(105, 0, 0));
  type({L"line @ 5,0", L""});
  EXPECT_EQ(newest<KxDbLine>()->startPoint(), KxGePoint3d(105, 0, 0));
}

TEST_F(CommandLineTest, LeavesObjectsOnLockedLayersAlone) {
  type({L"circle 0,0 1"});
  {
    // The block ends the life of the pointer that has the layer open for writing before ERASE
    // needs the layer.
    const KxDbObjectPointer<KxDbLayerTableRecord> layer(drawing.database->layerZero(), KxDb::kForWrite);
    layer->setIsLocked(true);
  }
  type({L"erase all", L""});
  EXPECT_EQ(entityCount(), 1);
  EXPECT_NE(shown().find(L"locked layer"), std::wstring::npos);
}

TEST_F(CommandLineTest, NamesAWaitThatNobodyAnswers) {
  // The first session runs out of input at the radius, and the fault carries the prompt. In the
  // second a click comes where no button waits, and the fault carries that step.
  type({L"circle", L"1,1"});
  EXPECT_TRUE(host.machine.faults.take(L"Specify radius of circle: "));
  type({L"circle", L"!click 7"});
  EXPECT_TRUE(host.machine.faults.take(L"!click 7"));
  EXPECT_EQ(entityCount(), 0);
}

TEST_F(CommandLineTest, OutlivesACommandThatFindsNoMemory) {
  host.commands.addCommand(
      L"TEST", L"HUNGRY", L"HUNGRY", 0, [] { throw std::bad_alloc(); }, nullptr);
  // The words behind HUNGRY go with the failed command: had "erase all" still run, the first
  // circle would be missing from the two.
  type({L"circle 0,0 1", L"hungry erase all", L"circle 0,0 1"});
  EXPECT_NE(shown().find(L"There is not enough memory for HUNGRY."), std::wstring::npos);
  EXPECT_EQ(shown().find(L"U takes back"), std::wstring::npos);
  EXPECT_EQ(entityCount(), 2);
}

TEST_F(CommandLineTest, TellsOfTheWayBackFromWhatACommandHasBegun) {
  host.commands.addCommand(
      L"TEST", L"HUNGRY", L"HUNGRY", 0,
      [] {
        const KxDbDatabase& current = *kxdbHostApplicationServices()->workingDatabase();
        // The temporary pointers end with this statement, so the line is already in the drawing
        // when the exception leaves the command. It counts as a step of its own that one undo
        // takes back.
        KxDbObjectPointer<KxDbBlockTableRecord>(current.modelSpaceId(), KxDb::kForWrite)
            ->appendKxDbEntity(KxDbObjectPointer<KxDbLine>(new KxDbLine).get());
        throw std::bad_alloc();
      },
      nullptr);
  type({L"circle 0,0 1", L"hungry"});
  EXPECT_NE(shown().find(L"There is not enough memory for HUNGRY. U takes back"), std::wstring::npos);
  EXPECT_EQ(entityCount(), 2);
  drawing.database->state().journal.undo();
  EXPECT_EQ(entityCount(), 1);
}

KxResBuf* forgotten = nullptr;

TEST_F(CommandLineTest, TellsWhatACommandLeftBehind) {
  host.commands.addCommand(
      L"TEST", L"LEAK", L"LEAK", 0,
      [] {
        forgotten = kxutNewRb(RTSHORT);
        const KxResBuf off{.type = RTSHORT, .integer = 0};
        kxedSetVar(L"osmode", &off);
      },
      nullptr);
  type({L"leak"});
  // The buffer is released only after the command has ended, so that it is still outstanding when
  // the command's leftovers are counted.
  kxutRelRb(forgotten);
  EXPECT_TRUE(host.machine.faults.take(L"LEAK left behind: 1 result buffer"));
  EXPECT_TRUE(host.machine.faults.take(L"LEAK left OSMODE changed"));
}

TEST_F(CommandLineTest, KeepsTheRulesOfAPromptForThatPromptOnly) {
  int number = 0;
  kxedInitGet(RSG_NONULL | RSG_NOZERO | RSG_NONEG, nullptr);
  // Everything before 7 is turned down: nothing, zero, a negative, a fraction, a number too large
  // for an int, and one above 100. The last empty line is for the second prompt, which takes it
  // because the rules held for one prompt only.
  user({L"", L"0", L"-1", L"4.5", L"99999999999999999999", L"101", L"7", L""});
  EXPECT_EQ(kxedGetIntInRange(L"Number: ", -100, 100, number), RTNORM);
  EXPECT_EQ(number, 7);
  EXPECT_EQ(kxedGetIntInRange(L"Number: ", -100, 100, number), RTNONE);
}

TEST_F(CommandLineTest, ReadsAndSetsTheVariablesOfTheDrawing) {
  KxResBuf value;
  EXPECT_EQ(kxedGetVar(L"clayer", &value), RTNORM);
  EXPECT_STREQ(value.text, L"0");
  EXPECT_EQ(kxedSetVar(L"CLAYER", &value), RTNORM);
  // The text that came with the value belongs to the caller, and is freed only after it has been
  // used to set the variable.
  kxutDelBuffer(value.text);
  const KxResBuf base{.type = RT3DPOINT, .point = {1, 2, 3}};
  EXPECT_EQ(kxedSetVar(L"INSBASE", &base), RTNORM);
  EXPECT_EQ(drawing.database->insbase(), (KxGePoint3d{1, 2, 3}));
  EXPECT_EQ(kxedSetVar(L"CLAYER", &base), RTERROR);
  EXPECT_EQ(kxedGetVar(L"NOSUCHNAME", &value), RTERROR);
}

}  // namespace
