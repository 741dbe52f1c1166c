/*
 * Checks text that a program sends to the command line, by kxedMenuMacro or kxedSendCommand. It
 * waits until the running command is done, is then read in the order of sending, and mixes with
 * what the user types only at prompts. Some tests add a command that sends text while it runs, and
 * store what its own prompt received in the drawing's named data, where it can be read afterwards.
 */
#include "host/kxcore/commands.h"
#include "host/kxcore/document_context.h"
#include "host/kxcore/documents.h"
#include "kstx/message_box.h"
#include "kxcore/menu_macro.h"
#include "kxcore/prompts.h"
#include "kxdb/curves.h"
#include "strings/characters.h"
#include "tests/support/host_test.h"
#include "win/dialog.h"

namespace {

class SentText : public DocumentTest {
 protected:
  void add(const wchar_t* name, KxCommandHandler handler) {
    host.commands.addCommand(L"TEST", name, name, 0, handler, nullptr);
  }
};

TEST_F(SentText, EndsWithoutAFurtherEnter) {
  // Blanks, semicolons and line breaks all work as Enter, and the first macro has none at its end.
  // ^C drops the unfinished first circle, so that case gives 1.
  const struct {
    const wchar_t* macro;
    int circles;
  } cases[] = {{L"^C^C_CIRCLE 0,0 1", 1},
               {L"circle 0,0 1 ", 1},
               {L"circle;0,0;1;", 1},
               {L"^P_circle\n0,0\n1\n^P", 1},
               {L"circle 0,0 1  0,0 1", 2},  // Enter repeats the command
               {L"circle 0,0 ^Ccircle 0,0 1", 1},
               {L"", 0}};
  for (const auto& c : cases) {
    // The cases share one drawing, so the difference is what counts.
    const int before = entityCount();
    kxedMenuMacro(c.macro, false, true);
    type({});
    EXPECT_EQ(entityCount() - before, c.circles) << text::toUtf8(c.macro);
  }
}

TEST_F(SentText, WaitsForItsTurn) {
  // The prompt must get the user's "mine", not the text sent before it, and ^C^C must not cancel
  // SENDS itself. The line is drawn first and the circle last, as they were sent.
  add(L"SENDS", [] {
    kxedSendCommand(L"line 0,0 5,5\n\n");
    kxedMenuMacro(L"^C^Ccircle 7,7 2", false, true);
    KxString typed;
    kxedGetString(0, L"Name: ", typed);
    Host::current().documents.current()->context.namedData()->setText(L"typed", typed);
  });
  type({L"sends", L"mine"});
  const auto& texts = static_cast<NamedData*>(drawing.context.namedData())->texts;
  EXPECT_EQ(texts.at(L"typed"), L"mine");
  EXPECT_EQ(entityCount(), 2);
  EXPECT_TRUE(newest<KxDbCircle>());
}

TEST_F(SentText, GoesToPromptsOnlyAndIsNoStepOfTheUser) {
  // The message box takes the user's "!click no". The sent line that looks like such a step is
  // plain text for the prompt, where the 1 allows blanks, and the circle follows as a command.
  add(L"ASKS", [] {
    kxedMenuMacro(L"!click ok and more\ncircle 0,0 1", false, true);
    KxUiMessageBox(L"Go on?", L"Question", MB_YESNO);
    KxString typed;
    kxedGetString(1, L"Name: ", typed);
    Host::current().documents.current()->context.namedData()->setText(L"typed", typed);
  });
  type({L"asks", L"!click no"});
  const auto& texts = static_cast<NamedData*>(drawing.context.namedData())->texts;
  EXPECT_EQ(texts.at(L"typed"), L"!click ok and more");
  EXPECT_EQ(entityCount(), 1);
}

// The first macro leaves LINE waiting for a point. The ^C^C acts when the second macro is read,
// not when it is sent, so the finished segment stays beside the circle.
TEST_F(SentText, CancelsInItsTurnWhatRuns) {
  kxedMenuMacro(L"line 0,0 5,5", false, true);
  kxedMenuMacro(L"^C^C_circle 7,7 2", false, true);
  type({});
  EXPECT_EQ(entityCount(), 2);
  EXPECT_TRUE(newest<KxDbCircle>());
}

}  // namespace
