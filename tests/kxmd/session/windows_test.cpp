/*
 * Types the commands for windows, screen, command line, log and help, and checks what they leave
 * behind. Some tests compare the calls that the host recorded, joined into one text with "; "
 * after each; others read the host's state, the files on the simulated machine or the transcript.
 * Steps within a test build on one another, since the log file, the profile values and the
 * environment keep what earlier steps set.
 */
#include "host/kxcore/command_line.h"
#include "host/kxcore/system.h"
#include "kxdb/mtext.h"
#include "platform/machine/files.h"
#include "platform/machine/machine.h"
#include "platform/machine/transcript.h"
#include "tests/support/command_test.h"
#include "tests/support/full_disk.h"

namespace {

class WindowCommands : public CommandTest {};

TEST_F(WindowCommands, ArrangeTheDrawings) {
  // An empty expected text means that no call was made, as after escape. An empty answer to
  // SYSWINDOWS makes no call either, and the v after it still tiles.
  const struct {
    std::initializer_list<const wchar_t*> steps;
    const wchar_t* call;
  } cases[] = {{{L"wcascade"}, L"cascade windows(); "},
               {{L"whtile"}, L"tile windows(one above the other); "},
               {{L"wvtile"}, L"tile windows(side by side); "},
               {{L"wiarrange"}, L"arrange icons(); "},
               {{L"syswindows", L"", L"v"}, L"tile windows(side by side); "},
               {{L"syswindows", L"a"}, L"arrange icons(); "},
               {{L"syswindows", L"!esc"}, L""},
               {{L"traysettings"}, L"showTraySettings(); "}};
  for (const auto& c : cases) EXPECT_EQ(callsOf(c.steps), c.call);
}

TEST_F(WindowCommands, GiveTheDrawingTheWholeScreenAndTakeItBack) {
  const auto state = [&] {
    return std::pair(host.system.mainWindow.isCleanScreen(), host.system.ui.barsShown);
  };
  // Turning it off while it is off must change nothing; the bars stay shown.
  type({L"cleanscreenoff"});
  EXPECT_EQ(state(), std::pair(false, true));
  type({L"cleanscreenon"});
  EXPECT_EQ(state(), std::pair(true, false));
  type({L"cleanscreenoff"});
  EXPECT_EQ(state(), std::pair(false, true));
}

TEST_F(WindowCommands, HideTheCommandLineWhenTheUserAgrees) {
  // A reference, so that each check reads the state as the last command left it.
  const bool& isShown = host.system.frameServices.commandLineShown;
  // Button 7 leaves the line shown, and button 6 below hides it.
  type({L"commandlinehide", L"!click 7"});
  EXPECT_TRUE(isShown);
  type({L"commandlinehide", L"!click 6"});
  EXPECT_FALSE(isShown);
  type({L"commandline"});
  EXPECT_TRUE(isShown);
  // Started from Lisp, the command hides the line at once: no click is supplied here.
  host.commandLine.startedBy = StartedBy::Lisp;
  type({L"commandlinehide"});
  EXPECT_FALSE(isShown);
}

TEST_F(WindowCommands, SwitchTheLogFileAndTheTextWindow) {
  // REDRAW runs while the log is on and REGEN after it is off, so the file may hold the first
  // only.
  type({L"logfileon", L"redraw", L"logfileoff", L"regen"});
  std::string log;
  host.machine.files.read(L"C:\\Documents\\Drawing1.log", log);
  EXPECT_NE(log.find("Command: redraw\n"), log.npos) << log;
  EXPECT_EQ(log.find("regen"), log.npos) << log;
  EXPECT_EQ(callsOf({L"textscr", L"graphscr"}), L"kxedTextScr(); kxedGraphScr(); ");
  // The copied history is pasted into a new text to make it readable. It holds REGEN, which the
  // log doesn't, so it can't have come from the log file.
  type({L"copyhist", L"mtext", L"0,0", L"90,-50", L"!key ctrl+v", L"!key ctrl+enter"});
  const std::wstring copied(newest<KxDbMText>()->contents().view());
  EXPECT_NE(copied.find(L"Command: regen"), copied.npos) << copied;

  // The test makes no such folder beforehand, yet the log has to arrive there under the drawing's
  // name.
  type({L"logfilepath", L"C:\\Logs\\Mine", L"logfileon", L"redraw"});
  ASSERT_EQ(host.machine.files.read(L"C:\\Logs\\Mine\\Drawing1.log", log), FileStatus::Ok) << shown();
  EXPECT_NE(log.find("Command: redraw\n"), log.npos) << log;

  // The disk stays full until the end of the test, so nothing that needs to write may follow.
  const FullDisk full;
  type({L"logfileon", L"redraw"});
  EXPECT_NE(shown().find(L"Drawing1.log can't be written."), std::wstring::npos) << shown();
}

TEST_F(WindowCommands, TellWhatACommandDoes) {
  // Clears the transcript first, so that a match can't come from an earlier question.
  const auto told = [&](std::initializer_list<const wchar_t*> steps) {
    host.machine.transcript.clear();
    type(steps);
    return shown();
  };
  EXPECT_NE(told({L"help quit"}).find(L"  QUIT "), std::wstring::npos);
  // Help is asked for in the middle of CIRCLE, with an underscore before the name. The centre and
  // radius that follow must still reach CIRCLE, which the entity count of 1 proves.
  EXPECT_NE(told({L"circle", L"'help _erase", L"0,0", L"1"}).find(L"  ERASE "), std::wstring::npos);
  EXPECT_EQ(entityCount(), 1);
  EXPECT_NE(told({L"? textsize"}).find(L"textsize is a system variable"), std::wstring::npos);
  EXPECT_NE(told({L"help nothing"}).find(L"There is no command or topic nothing"), std::wstring::npos);

  const std::wstring all = told({L"help"});
  for (const wchar_t* line : {L"  LINE ", L"  VBAMAN ", L"  DRAWINGRECOVERY "})
    EXPECT_NE(all.find(line), std::wstring::npos) << line;
  EXPECT_EQ(all.find(L"MNLOAD"), std::wstring::npos);
  EXPECT_EQ(all.find(L"Of loaded programs"), std::wstring::npos)
      << "every command of ours says what it does" << all;
}

TEST_F(WindowCommands, ShowHelpFromTheWebOrFromAFileBesideTheKnownOne) {
  EXPECT_EQ(callsOf({L"help"}), L"kxedFunHelp(); ");
  EXPECT_EQ(callsOf({L"features"}), L"kxapDisableFeature(0); kxedHelp(, MenuFeature, 0); ");
  // Starts at 0, so the 1 expected below must come from the profile.
  int online = 0;
  EXPECT_TRUE(host.system.profileValues.readInt(L"General", L"KstxHelpOnline", online));
  EXPECT_EQ(online, 1);

  host.system.profileValues.writeInt(L"General", L"KstxHelpOnline", 0);
  EXPECT_EQ(callsOf({L"features"}), L"kxapDisableFeature(0); ") << "there is no file yet";
  host.machine.files.makeFolder(L"C:\\help");
  host.machine.files.replace(L"C:\\help\\own.chm", "");
  // Only the folder of this value counts: the variable names own.chm, but the call opens
  // kstx_new.chm beside it.
  host.environment[L"KSTXHELP"] = L"C:\\help\\own.chm";
  EXPECT_EQ(callsOf({L"features"}), L"kxapDisableFeature(0); HtmlHelpW(C:\\help\\kstx_new.chm, 0); ");
  // A value of 1024 characters changes nothing; the folder from KSTXHELP is still used.
  host.environment[L"ACADHELP"] = std::wstring(1024, L'x');
  EXPECT_EQ(callsOf({L"features"}), L"kxapDisableFeature(0); HtmlHelpW(C:\\help\\kstx_new.chm, 0); ");
}

}  // namespace
