/*
 * Checks how script files are found, chosen, paused and continued. The fixture puts a folder on
 * the support path, and the tests write small scripts that draw circles. Counting the objects then
 * tells which script ran and how far it came, and the clock tells how long it waited.
 */
#include "host/kxcore/document_context.h"
#include "host/kxcore/documents.h"
#include "host/kxcore/variables.h"
#include "host/view/drawing_view.h"
#include "platform/machine/clock.h"
#include "platform/machine/files.h"
#include "platform/machine/machine.h"
#include "platform/machine/transcript.h"
#include "tests/support/command_test.h"

namespace {

class ScriptCommands : public CommandTest {
 protected:
  ScriptCommands() {
    host.machine.files.makeFolder(L"C:\\Work");
    host.supportPath = {L"C:\\Work"};
  }

  void write(const std::wstring& path, std::string_view lines) { host.machine.files.replace(path, lines); }
  // Clears what was shown, so each call covers the output since the last one and can't be repeated
  // for the same text.
  bool says(std::wstring_view text) {
    const bool found = shown().find(text) != std::wstring::npos;
    host.machine.transcript.clear();
    return found;
  }
};

TEST_F(ScriptCommands, FindTheFileThatWasTyped) {
  write(L"C:\\Work\\my walls.scr", "circle 0,0 1\n");
  write(L"C:\\Work\\doors.txt.scr", "circle 0,0 1\ncircle 0,0 1\n");
  write(L"C:\\Work\\house.scr", "circle 0,0 1\ncircle 0,0 1\ncircle 0,0 1\n");
  host.variables.set(L"FILEDIA", short{0});
  // The ending .scr is added unless it is there already, even after another one: "doors.txt" finds
  // doors.txt.scr. Quotes, outer spaces and capitals make no difference.
  const struct {
    const wchar_t* typed;
    int circles;
  } cases[] = {{L"my walls", 1},
               {L" \"C:\\Work\\my walls.scr\" ", 1},
               {L"MY WALLS.SCR", 1},
               {L"doors.txt", 2},
               {L"!esc", 0}};
  for (const auto& c : cases) {
    const int before = entityCount();
    type({L"script", c.typed});
    EXPECT_EQ(entityCount(), before + c.circles) << c.typed;
  }
  type({L"script", L"nothing"});
  EXPECT_TRUE(says(L"\"nothing.scr\": 未找到文件。"));

  type({L"script", L"!esc"});
  EXPECT_TRUE(says(L"<C:\\Documents\\Drawing1.scr>"));
  write(L"C:\\Work\\house.kxd", "");
  drawing.name = L"C:\\Work\\house.kxd";
  const int before = entityCount();
  type({L"script", L""});
  // The suggested script follows the drawing's name, and an empty answer runs it. It draws three
  // circles.
  EXPECT_TRUE(says(L"<C:\\Work\\house.scr>"));
  EXPECT_EQ(entityCount(), before + 3);
  host.variables.set(L"FILEDIA", short{1});
}

TEST_F(ScriptCommands, ChooseInADialogWhereOneMayBeShown) {
  write(L"C:\\a.scr", "circle 0,0 1\nscript\nb\n");
  write(L"C:\\b.scr", "circle 0,0 1\n");
  write(L"C:\\c.txt", "circle 0,0 1\n");
  // The script command inside a.scr takes "b" from the script's next line instead of showing a
  // dialog, so one choice draws two circles.
  type({L"script", L"!set 1152 c.txt", L"!click ok", L"!click ok", L"!set 1152 none", L"!click ok",
        L"!click ok", L"!set 1152 a", L"!click ok"});
  EXPECT_EQ(entityCount(), 2);
  type({L"script", L"!click cancel"});
  drawing.context.setForceCommandLine(true);
  // Forcing the command line holds for one script command: the next one shows the dialog again,
  // which is cancelled. This adds one circle.
  type({L"script", L"b", L"script", L"!click cancel"});
  drawing.view.commandLinePreferred = true;
  // With the command line preferred, a "~" still calls up the dialog. Both commands run b.scr,
  // which makes 3 + 2 = 5.
  type({L"script", L"b", L"script", L"~", L"!set 1152 b", L"!click ok"});
  EXPECT_EQ(entityCount(), 5);
}

TEST_F(ScriptCommands, WaitAndCanBeStoppedMeanwhile) {
  write(L"C:\\a.scr", "circle 0,0 1\ndelay 1000 circle 0,0 1\ncircle 0,0 1\n");
  type({L"rscript"});
  EXPECT_TRUE(says(L"*无效*\n"));
  const auto before = host.machine.clock.now();
  drawing.view.commandLinePreferred = true;
  // The script stops in its delay after one circle, and the line makes two objects. Resume draws
  // the two circles that were left, which makes 4, and rscript runs all three again, which makes
  // 7.
  type({L"script", L"a", L"!esc", L"line 0,0 1,1", L""});
  EXPECT_EQ(entityCount(), 2);
  EXPECT_EQ(host.machine.clock.now() - before, 1000);
  type({L"resume"});
  EXPECT_EQ(entityCount(), 4);
  type({L"rscript"});
  EXPECT_EQ(entityCount(), 7);
}

TEST_F(ScriptCommands, DelayWaitsAtLeastAMoment) {
  // The time is rounded down to a multiple of 10 but is at least 10: 29 waits 20 and 0 waits 10.
  for (const auto& [typed, waited] : {std::pair{L"0", 10}, {L"15", 10}, {L"29", 20}, {L"32767", 32760}}) {
    const auto before = host.machine.clock.now();
    // The delay runs inside the circle command. -1 and 32768 are refused and asked for again, and
    // the last "1" is the circle's radius.
    type({L"circle 0,0", L"'delay", L"-1", L"32768", typed, L"1"});
    EXPECT_EQ(host.machine.clock.now() - before, waited) << typed;
  }
  EXPECT_EQ(entityCount(), 4);
}

}  // namespace
