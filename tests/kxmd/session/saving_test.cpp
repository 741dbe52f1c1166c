/*
 * Checks that a failed, refused or cancelled save loses neither the open drawing nor the file on
 * the disk. The fixture saves a drawing, changes it afterwards and remembers both the file's
 * contents and the drawing's. Most tests then run a list of commands that save, under some
 * trouble, and compare against those two copies through expectAllKept(). The last tests turn to
 * reading: files that are empty, foreign, damaged or written with other line ends.
 */
#include <filesystem>

#include "host/kxcore/command_line.h"
#include "host/kxcore/documents.h"
#include "host/kxdb/file/drawing_file.h"
#include "kxdb/block.h"
#include "platform/machine/files.h"
#include "platform/machine/machine.h"
#include "platform/machine/transcript.h"
#include "tests/support/command_test.h"

namespace {

constexpr const wchar_t* kPlan = L"C:\\Work\\plan.dwg";

// A drawing that was saved and has changes since.
class Saving : public CommandTest {
 protected:
  // The order matters: the file is read between the two circles, so saved holds one circle while
  // drawn holds two. Each can thus show whether the other was lost.
  Saving() {
    host.machine.files.makeFolder(L"C:\\Work");
    type({L"circle 1,1 1", L"saveas", kPlan, L""});
    saved = file(kPlan);
    type({L"circle 2,2 2"});
    drawn = toText(storedDrawing(*drawing.database));
  }

  // The result of reading isn't checked. A file that is not there is expected to give an empty
  // string, which the test without a folder relies on.
  std::string file(const wchar_t* path) {
    std::string contents;
    host.machine.files.read(path, contents);
    return contents;
  }

  // Nothing is lost, neither of the drawing that is open nor of the one on the disk.
  void expectAllKept(const std::wstring& when) {
    // A failure here leaves just this helper, and the loop that called it goes on with the next
    // attempt.
    ASSERT_EQ(host.documents.all().size(), 1u) << when;
    EXPECT_EQ(host.documents.current(), &drawing) << when;
    EXPECT_EQ(toText(storedDrawing(*drawing.database)), drawn) << when;
    EXPECT_TRUE(drawing.isModified()) << when;
    EXPECT_EQ(drawing.name, kPlan) << when;
    EXPECT_EQ(file(kPlan), saved) << when;
    // Also catches a half-written or temporary file left beside the plan. An empty saved stands
    // for the case where folder and file are gone.
    EXPECT_EQ(host.machine.files.list(L"C:\\Work").size(), saved.empty() ? 0u : 1u) << when;
  }

  std::string saved;
  std::string drawn;
};

// The ways to save, each with the answers that let it go as far as writing. END is run as if by a
// script, the others as if by the user.
const struct Attempt {
  const wchar_t* name;
  std::vector<const wchar_t*> steps;
  StartedBy by = StartedBy::User;
} kAttempts[] = {{L"QSAVE", {L"qsave"}},
                 {L"SAVE", {L"save", L""}},
                 {L"SAVEAS", {L"saveas", L"", L"yes"}},
                 {L"SAVEALL", {L"saveall"}},
                 {L"CLOSE", {L"close", L"yes"}},
                 {L"CLOSEALL", {L"closeall", L"yes"}},
                 {L"QUIT", {L"quit", L"yes"}},
                 {L"FILEOPEN", {L"fileopen", L"yes"}},
                 {L"END", {L"end"}, StartedBy::Script}};

TEST_F(Saving, LosesNothingWhenTheDiskFails) {
  // The first pass fails while writing, the second while renaming. The old file must be whole
  // after both.
  for (const auto operation : {Files::Operation::Write, Files::Operation::Rename})
    for (const Attempt& attempt : kAttempts) {
      // Cleared for each attempt, so that the message found below can't be from an earlier one.
      host.machine.transcript.clear();
      host.machine.files.failNth(operation, 1);
      host.commandLine.startedBy = attempt.by;
      for (const wchar_t* step : attempt.steps) user({step});
      type({});
      expectAllKept(attempt.name);
      EXPECT_NE(shown().find(L"C:\\Work\\plan.dwg was not saved. The disk is full or failed."),
                std::wstring::npos)
          << attempt.name << shown();
    }
}

TEST_F(Saving, LosesNothingWhenTheFileIsWriteProtected) {
  // Changes the file on the real disk behind the test's path. Without further options this
  // replaces the permissions, so nothing but reading by the owner is left.
  std::filesystem::permissions(host.machine.files.real(kPlan), std::filesystem::perms::owner_read);
  for (const Attempt& attempt : kAttempts) {
    host.machine.transcript.clear();
    host.commandLine.startedBy = attempt.by;
    for (const wchar_t* step : attempt.steps) user({step});
    type({});
    expectAllKept(attempt.name);
    EXPECT_NE(shown().find(L"is write-protected."), std::wstring::npos) << attempt.name << shown();
  }
}

TEST_F(Saving, LosesNothingWhenTheFolderIsGone) {
  host.machine.files.remove(kPlan);
  host.machine.files.remove(L"C:\\Work");
  // From here on expectAllKept() looks for no file and an empty folder.
  saved.clear();
  for (const Attempt& attempt : kAttempts) {
    host.machine.transcript.clear();
    host.commandLine.startedBy = attempt.by;
    // SAVEAS is the one attempt with three steps. Its last answer confirms replacing a file, a
    // question that doesn't come here, so the bool is subtracted as 1 and two steps are typed.
    const bool asksForName = attempt.steps.size() == 3;  // and finds nothing to replace
    for (std::size_t i = 0; i < attempt.steps.size() - asksForName; ++i) user({attempt.steps[i]});
    type({});
    expectAllKept(attempt.name);
    EXPECT_NE(shown().find(L"Its folder is not there."), std::wstring::npos) << attempt.name << shown();
  }
}

TEST_F(Saving, LosesNothingWhenAQuestionIsCancelled) {
  const std::vector<const wchar_t*> cancelled[] = {
      {L"save", L"!esc"},           {L"saveas", L"!click cancel"}, {L"saveas", L"", L"no", L"!esc"},
      {L"dxfout", L"!esc"},         {L"close", L"cancel"},         {L"closeall", L"!esc"},
      {L"quit", L"cancel"},         {L"fileopen", L"!esc"},        {L"fileopen", L"no", L"!esc"},
      {L"fileopen", L"no", L"none"}};
  for (const auto& steps : cancelled) {
    for (const wchar_t* step : steps) user({step});
    type({});
    expectAllKept(steps[0]);
  }
}

TEST_F(Saving, StopsAScriptThatMissesItsDrawing) {
  // Each script goes on with "erase all" and "qsave" after the command that fails. Had it not
  // stopped, the plan would be overwritten with an empty drawing, and expectAllKept() would
  // notice.
  host.machine.files.replace(L"C:\\bad.dwg", "no drawing");
  for (const std::string commands : {"open none", "open C:\\bad", "recover none", "dxfin none",
                                     "fileopen\nno", "fileopen\nyes\nnone", "fileopen\nyes\nC:\\bad", "qsave",
                                     "save\n\ny", "saveas C:\\none\\a", "saveas\n\nn", "close yes", "end"}) {
    // Commands that name "none" or "bad" fail by themselves. The others need a write that fails.
    const bool saves = commands.find("none") == commands.npos && commands.find("bad") == commands.npos;
    host.machine.files.replace(L"C:\\do.scr", commands + "\nerase all\n\nqsave\n");
    // Set after the script file was written, so it can't be that write that fails.
    if (saves) host.machine.files.failNth(Files::Operation::Write, 1);
    type({L"script", L"C:\\do", L"", L"!esc"});
    expectAllKept(text::fromUtf8(commands));
    // A script may stop before it writes, as after the answer "n", so a failure still waiting is
    // taken back before the next round.
    host.machine.files.failNth(Files::Operation::Write, 0);
  }
}

TEST_F(Saving, LeavesADrawingOpenThatCannotBeReplaced) {
  host.machine.files.replace(L"C:\\bad.dwg", "no drawing");
  // The unreadable file and then the drawing that is open already are both refused, after "no" has
  // given up its changes.
  type({L"fileopen", L"no", L"C:\\bad", kPlan});
  expectAllKept(L"the open drawing chosen again");
}

// It has no other copy of what that file holds.
TEST_F(Saving, NeverReplacesAFileThatTheDrawingShows) {
  // The plan is saved and closed along with the new drawing, so that afterwards it is merely
  // attached and not open. The fixture's drawing is gone from then on, which is why
  // expectAllKept() isn't used here.
  type({L"qsave", L"new", L"close", L"close", L"new", L"xattach", kPlan, L"", L"0,0"});
  // Read again because qsave has added the second circle, so the file no longer equals saved.
  const std::string shownThere = file(kPlan);
  type({L"saveas", kPlan, L"", L"yes"});
  EXPECT_NE(shown().find(L"It is attached to this drawing."), std::wstring::npos) << shown();
  // Exporting a layout is another way to write to that path and has to be refused too.
  type({L"layout", L"mview 0,0 9,9", L"exportlayout", kPlan, L"", L"yes", L"!esc", L"!esc"});
  EXPECT_EQ(file(kPlan), shownThere) << shown();
}

TEST_F(Saving, AsksBeforeItReplacesWhatSomebodyElseHasSaved) {
  for (const Attempt& attempt : kAttempts) {
    // One line end more is enough to count as somebody else's change.
    const std::string other = saved + "\n";
    host.machine.files.replace(kPlan, other);
    host.commandLine.startedBy = attempt.by;
    for (const wchar_t* step : attempt.steps) user({step});
    // The empty answer must not replace the file.
    type({L""});
    EXPECT_NE(shown().find(L"plan.dwg was changed by somebody else"), std::wstring::npos) << attempt.name;
    host.machine.transcript.clear();
    EXPECT_EQ(file(kPlan), other) << attempt.name;
    EXPECT_TRUE(drawing.isModified()) << attempt.name;
  }
  // The last attempt in the list left this set to Script.
  host.commandLine.startedBy = StartedBy::User;
  type({L"qsave", L"yes"});
  EXPECT_FALSE(drawing.isModified());
  // The program's own write has to become the new state to compare with. If it didn't, this qsave
  // would ask again and the drawing would stay modified.
  type({L"circle 3,3 3", L"qsave"});
  EXPECT_FALSE(drawing.isModified()) << "what was saved here is no surprise";
}

TEST_F(Saving, SaysWhatCannotBeRead) {
  const struct {
    const char* contents;
    const wchar_t* told;
  } cases[] = {{"", L"It is empty."},
               {"  0\r\nSECTION\r\n  2\r\nENTITIES\r\n", L"Those of other programs aren't read."}};
  for (const auto& [contents, told] : cases)
    for (const wchar_t* command : {L"recover", L"dxfin"}) {
      host.machine.files.replace(L"C:\\none.dxf", contents);
      host.machine.transcript.clear();
      type({command, L"!set 1152 C:\\none.dxf", L"!click ok"});
      EXPECT_NE(shown().find(told), std::wstring::npos) << command << shown();
    }
}

TEST_F(Saving, ReadsDrawingsWithOtherLineEnds) {
  for (const std::string end : {"\r\n", "\r"})
    for (const wchar_t* command : {L"recover", L"dxfin"}) {
      std::string sent;
      // Only the line ends differ from the saved file, so what is read must be the same single
      // circle.
      for (const char c : saved) sent += c == '\n' ? end : std::string(1, c);
      host.machine.files.replace(L"C:\\sent.dxf", sent);
      const std::size_t open = host.documents.all().size();
      type({command, L"!set 1152 C:\\sent.dxf", L"!click ok"});
      ASSERT_EQ(host.documents.all().size(), open + 1) << command << shown();
      const KxDbDatabase& read = *host.documents.current()->database;
      EXPECT_EQ(KxDbObjectPointer<KxDbBlockTableRecord>(read.modelSpaceId())->entityIds().length(), 1);
      // The drawing that was read has no file of its own yet, so saving it can't silently go over
      // the one it came from.
      EXPECT_TRUE(read.getFilename().isEmpty());
    }
}

TEST_F(Saving, KnowsItsOwnFileInOtherLetters) {
  // The first name has the letter as one character, the second as an "a" followed by a combining
  // mark. The texts differ but mean the same file.
  type({L"saveas", L"C:\\Work\\W\u00E4nde", L"", L"circle 3,3 3"});
  type({L"saveas", L"C:\\Work\\Wa\u0308nde", L"", L"yes"});
  EXPECT_FALSE(drawing.isModified()) << shown();
}

TEST_F(Saving, RecoversADamagedDrawingBesideItsFile) {
  // Without its last 20 characters the file no longer opens normally, yet the circle can still be
  // read.
  const std::string damaged = saved.substr(0, saved.size() - 20);
  host.machine.files.replace(L"C:\\Work\\bad.dwg", damaged);
  type({L"open", L"C:\\Work\\bad", L"", L"recover", L"C:\\Work\\bad", L""});
  EXPECT_NE(shown().find(L"What could be read of it is in Drawing2.dwg."), std::wstring::npos) << shown();
  const KxDbObjectPointer<KxDbBlockTableRecord> space(host.documents.current()->database->modelSpaceId());
  EXPECT_EQ(space->entityIds().length(), 1);
  // What was recovered is in no file yet, so it has to count as modified.
  EXPECT_TRUE(host.documents.current()->isModified());
  EXPECT_EQ(file(L"C:\\Work\\bad.dwg"), damaged);
}

// Objects that can be read may still have other measures than were saved.
TEST_F(Saving, RecoveringTellsOfNumbersThatMayBeWrong) {
  type({L"line 0,0 9000,0", L"", L"circle 50,50 4321", L"saveas", L"C:\\Work\\wall", L""});
  std::string damaged = file(L"C:\\Work\\wall.dwg");
  // Each replacement is as long as the text it replaces, 6 characters with the line ends. The file
  // keeps its size and form, and just the measures are wrong.
  for (const auto& [digits, others] : {std::pair{"\n9000\n", "\n1000\n"}, {"\n4321\n", "\n8765\n"}}) {
    ASSERT_NE(damaged.find(digits), damaged.npos);
    damaged.replace(damaged.find(digits), 6, others);
  }
  host.machine.files.replace(L"C:\\Work\\bad.dwg", damaged);
  type({L"recover", L"C:\\Work\\bad", L""});
  EXPECT_NE(shown().find(L"numbers and texts may be wrong"), std::wstring::npos) << shown();
}

}  // namespace
