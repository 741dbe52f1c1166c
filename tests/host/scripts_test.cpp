/*
 * Runs script files through the host's command line and checks what they draw, print and leave
 * undone. A test writes its script into the machine's files and starts it, then calls type, if
 * only with nothing, before it looks at the result. Entity counts and the transcript show how far
 * the script came. Several tests then call resumeScript to see where it goes on after a pause or a
 * failure. The fixture adds small commands with which a script can pause, restart or run itself.
 */
#include "host/kxcore/commands.h"
#include "host/kxcore/documents.h"
#include "host/kxcore/variables.h"
#include "kxbase/status.h"
#include "kxcore/print.h"
#include "kxcore/prompts.h"
#include "kxcore/script_runner.h"
#include "platform/machine/faults.h"
#include "platform/machine/files.h"
#include "platform/machine/machine.h"
#include "platform/machine/transcript.h"
#include "platform/strings/code_page.h"
#include "platform/strings/text_encoding.h"
#include "platform/user/user.h"
#include "tests/support/host_test.h"

namespace {

// WHO is registered with 1 where the others have 0, and SomeCommandsRunInsideOthers starts it
// inside CIRCLE as 'who. RUN starts the same path that script() writes, so a script with RUN in it
// runs itself.
class ScriptsTest : public DocumentTest {
 protected:
  ScriptsTest() {
    // Shows in which commands it was started, and by whom.
    host.commands.addCommand(
        L"TEST", L"WHO", L"WHO", 1,
        [] {
          const Variables& variables = Host::current().variables;
          kxutPrintf(L"<%s %d>", std::get<std::wstring>(*variables.get(L"CMDNAMES")),
                     variables.integer(L"CMDACTIVE"));
        },
        nullptr);
    host.commands.addCommand(
        L"TEST", L"PAUSE", L"PAUSE", 0, [] { scripts().pauseScript(); }, nullptr);
    host.commands.addCommand(
        L"TEST", L"AGAIN", L"AGAIN", 0, [] { scripts().restartScript(); }, nullptr);
    host.commands.addCommand(
        L"TEST", L"RUN", L"RUN", 0, [] { scripts().runScript(L"C:\\a.scr"); }, nullptr);
  }

  // Static, so that the command handlers, which capture nothing, can call it too.
  static CVrScriptRunner& scripts() {
    return *Host::current().documents.applicationContext()->scriptRunner();
  }

  void script(std::string_view text) {
    host.machine.files.replace(L"C:\\a.scr", text);
    scripts().runScript(L"C:\\a.scr");
  }
};

// A line may end in \r\n, \r or \n: the two \r after the line are the end of its points and the
// Enter that closes LINE. The script ends inside CIRCLE, so the user's 2 becomes the radius. WHO
// prints 5 from the script and 1 when typed.
TEST_F(ScriptsTest, TypeLikeTheUserUntilTheyEnd) {
  script("who\r\nline 0,0 5,0\r\rcircle 1,1\n");
  type({L"2", L"who"});
  EXPECT_EQ(entityCount(), 2);
  EXPECT_NE(shown().find(L"<WHO 5>"), std::wstring::npos) << shown();
  EXPECT_NE(shown().find(L"<WHO 1>"), std::wstring::npos) << shown();
  EXPECT_FALSE(scripts().activeScript());
}

// The count stays at 1 because the circle at 9,9 must not be drawn once INSERT has failed. When
// the user has made the block, resuming repeats the INSERT and goes on, which adds two entities.
TEST_F(ScriptsTest, StopWhereABlockIsMissing) {
  type({L"circle 0,0 1"});
  script("insert part\n5,7\ncircle 9,9 1\n");
  type({});
  EXPECT_EQ(entityCount(), 1);
  type({L"block", L"part", L"0,0", L"last", L""});
  scripts().resumeScript();
  type({});
  EXPECT_EQ(entityCount(), 3) << shown();
}

TEST_F(ScriptsTest, AreReadInTheirOwnEncoding) {
  host.machine.ansiCodePage = text::codePageOfLanguage(L"zh-CN");
  host.commands.addCommand(
      L"TEST", L"SAY", L"SAY", 0,
      [] {
        KxString typed;
        kxedGetString(1, L"Text: ", typed);
        kxutPrintf(L"<%s>", typed);
      },
      nullptr);
  const std::wstring lines = L"say\n\u58C1\n";
  // The same two lines in the Chinese code page, as UTF-8 without and with a mark, and as UTF-16
  // in both byte orders.
  for (const std::string& bytes :
       {std::string("say\n\xB1\xDA\n"), text::toUtf8(lines), encodeText(lines, TextEncoding::MarkedUtf8),
        encodeText(lines, TextEncoding::Utf16), encodeText(lines, TextEncoding::SwappedUtf16)}) {
    // Otherwise the character shown for an earlier encoding would let a later one pass.
    host.machine.transcript.clear();
    script(bytes);
    type({});
    EXPECT_NE(shown().find(L"<\u58C1>"), std::wstring::npos) << testing::PrintToString(bytes);
  }
}

// Layers and files would get wrong names.
TEST_F(ScriptsTest, OfAnotherCountryAreNotDoneInItsPlace) {
  // The byte FC stands in the second line, yet the circle of the first isn't drawn either: the
  // script is refused as a whole, before any command runs.
  host.machine.ansiCodePage = text::codePageOfLanguage(L"ja-JP");
  script("circle 1,1 1\n-layer make T\xFCren\n\n");
  type({});
  EXPECT_EQ(entityCount(), 0);
  EXPECT_TRUE(host.machine.user.hasFailed);
  EXPECT_NE(shown().find(L"another country's encoding"), std::wstring::npos) << shown();
}

// PAUSE stands in the middle of a line, and the rest of that line must wait as well. The user's
// line makes 1 entity; after resuming, the two circles make 3.
TEST_F(ScriptsTest, GoOnWhereTheyWerePaused) {
  script("pause circle 1,1 2\ncircle 1,1 3\n");
  type({L"line 0,0 5,0", L""});
  EXPECT_EQ(entityCount(), 1);
  scripts().resumeScript();
  EXPECT_STREQ(scripts().activeScript(), L"C:\\a.scr");
  type({});
  EXPECT_EQ(entityCount(), 3);
}

// RESUME begins again with what has failed: the lines behind it were written for that drawing.
TEST_F(ScriptsTest, BeginAgainWithTheCommandThatFailed) {
  host.commands.addCommand(
      L"TEST", L"LOAD", L"LOAD", 0, [] { Host::current().documents.openDocument(); }, nullptr);
  host.commands.addCommand(
      L"TEST", L"KEEP", L"KEEP", 0,
      [] {
        Documents& documents = Host::current().documents;
        documents.saveDocument(documents.current(), KxAp::kQuickSave);
      },
      nullptr);
  ASSERT_EQ(drawing.database->saveAs(L"C:\\plan.dwg"), Kstx::eOk);
  // Gives -1 as soon as another drawing is the current one, so a count from the wrong drawing
  // can't pass for the right one.
  const auto drawn = [&] { return host.documents.current() == &drawing ? entityCount() : -1; };
  script("circle 1,1 1 load\nC:\\missing.dwg\ncircle 1,1 2\nkeep\n");
  type({});
  // Twice, because a resumed script that fails again must stop at LOAD again and not move on to
  // the second circle.
  for (int i = 0; i < 2; ++i) {
    EXPECT_EQ(drawn(), 1) << "what follows was for the missing one";
    scripts().resumeScript();
    type({});
  }
  EXPECT_EQ(drawn(), 1);
  host.machine.files.replace(L"C:\\missing.dwg", "");
  std::string plan;
  host.machine.files.read(L"C:\\plan.dwg", plan);
  // With a readable drawing under the missing name, LOAD succeeds at last.
  host.machine.files.replace(L"C:\\missing.dwg", plan);
  scripts().resumeScript();
  type({});
  EXPECT_EQ(host.documents.current()->name, L"C:\\missing.dwg");
  // The second circle went into the loaded drawing and KEEP saved it, so nothing is left unsaved.
  EXPECT_FALSE(host.documents.current()->isModified());
  EXPECT_EQ(drawn(), -1);
}

TEST_F(ScriptsTest, DoNotAnswerWhatNobodyForesaw) {
  host.commands.addCommand(
      L"TEST", L"KEEP", L"KEEP", 0,
      [] {
        Documents& documents = Host::current().documents;
        documents.saveDocument(documents.current(), KxAp::kQuickSave);
      },
      nullptr);
  host.commands.addCommand(
      L"TEST", L"SHUT", L"SHUT", 0,
      [] {
        Documents& documents = Host::current().documents;
        documents.closeDocument(documents.current());
      },
      nullptr);
  ASSERT_EQ(drawing.database->saveAs(L"C:\\plan.dwg"), Kstx::eOk);
  // The file is changed behind the drawing's back after saveAs, so KEEP has to ask before it
  // overwrites. The script's "yes" must not be taken as the answer, and the script ends there.
  host.machine.files.replace(L"C:\\plan.dwg", "a colleague's");
  script("circle 1,1 1\nkeep yes\n");
  type({});
  std::string now;
  host.machine.files.read(L"C:\\plan.dwg", now);
  EXPECT_EQ(now, "a colleague's");
  EXPECT_FALSE(scripts().activeScript());

  // A word that is no answer is the next command's.
  script("shut circle 2,2 3\n");
  // SHUT has to ask about the unsaved circle and gets no answer from "circle", so the drawing
  // stays open. On resuming, that word starts the command, which makes 2 entities.
  type({});
  EXPECT_EQ(entityCount(), 1);
  scripts().resumeScript();
  type({});
  EXPECT_EQ(entityCount(), 2);
  // Typed by the user, "no" does answer the question, and the drawing closes.
  type({L"shut", L"no"});
  EXPECT_FALSE(host.documents.current());
}

// The three scripts restart themselves, run themselves once, or run themselves several times over.
// Each must end in a reported fault instead of hanging the test.
TEST_F(ScriptsTest, EndWhenTheyWouldGoOnForEver) {
  for (const char* lines : {"again\n", "run\n", "run run run\nrun\n"}) {
    script(lines);
    type({});
    EXPECT_TRUE(host.machine.faults.take(L"never ends")) << lines;
  }
}

TEST_F(ScriptsTest, EndWhenTheUserLeaves) {
  static int steps;
  // The counter is static so that the lambda can use it without a capture. It outlives the test
  // and has to be set back in case the test is repeated.
  steps = 0;
  host.machine.user.hasLeft = [] { return ++steps > 10; };
  script("circle 1,1 2\ncircle 1,1 2\ncircle 1,1 2\ncircle 1,1 2\ncircle 1,1 2\n");
  type({L"circle 1,1 2"});
  // The user is gone from the eleventh time hasLeft is asked, which cuts the script short: three
  // of the five circles are drawn, and the typed command stays unanswered.
  EXPECT_EQ(entityCount(), 3);
  EXPECT_TRUE(host.machine.faults.take(L"has no answer"));
}

// CIRCLE waits for its radius while 'who runs, 'circle is refused and 'nonsense is unknown. In
// "'_who 2" the 2 goes to CIRCLE as the radius. The last 'who finds no command running and prints
// as a plain WHO.
TEST_F(ScriptsTest, SomeCommandsRunInsideOthers) {
  type({L"circle 1,1", L"'who", L"'circle", L"'nonsense", L"'_who 2", L"'who"});
  EXPECT_EQ(entityCount(), 1);
  EXPECT_NE(shown().find(L"<CIRCLE'WHO 3>\nResuming CIRCLE command.\nSpecify radius"), std::wstring::npos)
      << shown();
  EXPECT_NE(shown().find(L"CIRCLE can't run inside another command."), std::wstring::npos);
  EXPECT_NE(shown().find(L"Unknown command \"nonsense\""), std::wstring::npos);
  EXPECT_NE(shown().find(L"<WHO 1>"), std::wstring::npos);
}

// The first call takes "one" and stops at the blank. Dropping the type-ahead discards "two three"
// but not the next line, which the user has yet to type.
TEST_F(ScriptsTest, TypeAheadCanBeDropped) {
  KxString word;
  user({L"one two three", L"four"});
  kxedGetString(0, L"", word);
  kxedEatCommandThroat();
  kxedGetString(0, L"", word);
  EXPECT_EQ(word, L"four");
}

}  // namespace
