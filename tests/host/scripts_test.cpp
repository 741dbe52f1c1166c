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

  static CVrScriptRunner& scripts() {
    return *Host::current().documents.applicationContext()->scriptRunner();
  }

  void script(std::string_view text) {
    host.machine.files.replace(L"C:\\a.scr", text);
    scripts().runScript(L"C:\\a.scr");
  }
};

TEST_F(ScriptsTest, TypeLikeTheUserUntilTheyEnd) {
  script("who\r\nline 0,0 5,0\n\ncircle 1,1\n");
  type({L"2", L"who"});
  EXPECT_EQ(entityCount(), 2);
  EXPECT_NE(shown().find(L"<WHO 5>"), std::wstring::npos) << shown();
  EXPECT_NE(shown().find(L"<WHO 1>"), std::wstring::npos) << shown();
  EXPECT_FALSE(scripts().activeScript());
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
  for (const std::string& bytes :
       {std::string("say\n\xB1\xDA\n"), text::toUtf8(lines), encodeText(lines, TextEncoding::MarkedUtf8),
        encodeText(lines, TextEncoding::Utf16), encodeText(lines, TextEncoding::SwappedUtf16)}) {
    host.machine.transcript.clear();
    script(bytes);
    type({});
    EXPECT_NE(shown().find(L"<\u58C1>"), std::wstring::npos) << testing::PrintToString(bytes);
  }
}

TEST_F(ScriptsTest, GoOnWhereTheyWerePaused) {
  script("pause circle 1,1 2\ncircle 1,1 3\n");
  type({L"line 0,0 5,0", L""});
  EXPECT_EQ(entityCount(), 1);
  scripts().resumeScript();
  EXPECT_STREQ(scripts().activeScript(), L"C:\\a.scr");
  type({});
  EXPECT_EQ(entityCount(), 3);
}

TEST_F(ScriptsTest, EndWhenTheyWouldGoOnForEver) {
  for (const char* lines : {"again\n", "run\n", "run run run\nrun\n"}) {
    script(lines);
    type({});
    EXPECT_TRUE(host.machine.faults.take(L"never ends")) << lines;
  }
}

TEST_F(ScriptsTest, EndWhenTheUserLeaves) {
  static int steps;
  steps = 0;
  host.machine.user.hasLeft = [] { return ++steps > 10; };
  script("circle 1,1 2\ncircle 1,1 2\ncircle 1,1 2\ncircle 1,1 2\ncircle 1,1 2\n");
  type({L"circle 1,1 2"});
  EXPECT_EQ(entityCount(), 3);
  EXPECT_TRUE(host.machine.faults.take(L"has no answer"));
}

TEST_F(ScriptsTest, SomeCommandsRunInsideOthers) {
  type({L"circle 1,1", L"'who", L"'circle", L"'nonsense", L"'_who 2", L"'who"});
  EXPECT_EQ(entityCount(), 1);
  EXPECT_NE(shown().find(L"<CIRCLE'WHO 3>\nResuming CIRCLE command.\nSpecify radius"), std::wstring::npos)
      << shown();
  EXPECT_NE(shown().find(L"CIRCLE can't run inside another command."), std::wstring::npos);
  EXPECT_NE(shown().find(L"Unknown command \"nonsense\""), std::wstring::npos);
  EXPECT_NE(shown().find(L"<WHO 1>"), std::wstring::npos);
}

TEST_F(ScriptsTest, TypeAheadCanBeDropped) {
  KxString word;
  user({L"one two three", L"four"});
  kxedGetString(0, L"", word);
  kxedEatCommandThroat();
  kxedGetString(0, L"", word);
  EXPECT_EQ(word, L"four");
}

}  // namespace
