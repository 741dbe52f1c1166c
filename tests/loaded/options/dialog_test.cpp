/*
 * Drives the options dialog as a user would and compares the variables and the profile before and
 * after. A step either sets or clicks a control by its number or types a line; 42005 takes the
 * title of a page, and the steps behind it work on that page. The tests cover what ok, apply and
 * cancel keep, numbers that are refused, the page the dialog opens with and work without a
 * drawing. Values are compared as text, through the helpers of the base class.
 */
#include "host/kxcore/documents.h"
#include "kxcore/options_service.h"
#include "platform/machine/call_log.h"
#include "platform/machine/transcript.h"
#include "platform/user/user.h"
#include "tests/loaded/options/options_test.h"

namespace {

using Options = OptionsTest;

TEST_F(Options, KeepWhatWasChangedOnEachPage) {
  const Settings before = settings();
  // One change on each of several pages before a single ok, so a page that was left again must
  // still hand over its value.
  type({L"options", L"!set 42005 显示", L"!set 42104 12", L"!set 42005 打开和保存", L"!set 42151 25",
        L"!set 42005 Plot and Publish", L"!click 43053", L"!set 42005 用户系统配置", L"!click 42219",
        L"!set 42005 绘图", L"!set 42260 9", L"!set 42005 选择集", L"!set 42302 7", L"!click ok"});
  EXPECT_EQ(value(L"CURSORSIZE"), L"12");
  EXPECT_EQ(value(L"SAVETIME"), L"25");
  EXPECT_EQ(value(L"PAPERUPDATE"), L"1");
  EXPECT_EQ(value(L"DIMASSOC"), L"1");
  EXPECT_EQ(value(L"OSNAPMARKERSIZE"), L"9");
  EXPECT_EQ(value(L"PICKBOX"), L"7");
}

// The values are such that a page can't show them as they are.
TEST_F(Options, ChangeNothingThatNobodyTouched) {
  set(L"DIMASSOC", 0);
  set(L"PICKADD", 1);
  set(L"PICKBOX", 30);
  set(L"GRIPSIZE", 40);
  set(L"APERTURE", 35);
  set(L"INSUNITSDEFSOURCE", 24);
  // The dialog can't read these, so it has no state to show for them and must not write a made-up
  // one back.
  host.variables.unreadable = {L"AUTOSNAP", L"POLARMODE", L"XEDIT"};
  set(L"XEDIT", 0);
  const Settings before = settings();
  type({L"options", L"!click ok"});
  // Confirming without a touch writes this one value of the profile and nothing else.
  EXPECT_EQ(changes(before, settings()), L"General\\KstxHelpOnline=1 ");
  // A click on one page, then the profile is taken again on another. That drops the click, so the
  // result is the same as without it.
  type(
      {L"options", L"!set 42005 选择集", L"!click 42306", L"!set 42005 配置", L"!click 42354", L"!click ok"});
  EXPECT_EQ(changes(before, settings()), L"General\\KstxHelpOnline=1 ") << "the profile was taken again";
  type({L"options", L"!set 42005 选择集", L"!click 42306", L"!set 42005 绘图", L"!click 42255",
        L"!set 42005 用户系统配置", L"!click 42202", L"!click ok"});
  EXPECT_EQ(value(L"PICKFIRST"), L"0");
  // These pages have now been edited, yet 30, 40, 35 and 24 stay, as nobody touched their fields.
  // PICKADD and DIMASSOC do change here, from 1 to 2 and from 0 to 1.
  EXPECT_EQ(value(L"PICKBOX"), L"30");
  EXPECT_EQ(value(L"GRIPSIZE"), L"40");
  EXPECT_EQ(value(L"APERTURE"), L"35");
  EXPECT_EQ(value(L"INSUNITSDEFSOURCE"), L"24");
  EXPECT_EQ(value(L"AUTOSNAP"), L"63");
  EXPECT_EQ(value(L"PICKADD"), L"2");
  EXPECT_EQ(value(L"DIMASSOC"), L"1");
}

TEST_F(Options, StayOpenOnAPageWithARefusedNumber) {
  set(L"VPMAXIMIZEDSTATE", 1);
  // 0 is refused: two times ok and the change to another page leave the dialog where it is, and
  // cancel ends it. No other value may have been written by then.
  type({L"options", L"!set 42005 显示", L"!set 42086 0", L"!click ok", L"!click ok", L"!set 42005 文件",
        L"!click ok", L"!click cancel"});
  EXPECT_EQ(value(L"VPMAXIMIZEDSTATE"), L"1") << "nothing happened yet";
  EXPECT_EQ(value(L"SPLINESEGS"), L"8");
  // The smallest number a short can hold is accepted, so this ok goes through and the other
  // variable changes too.
  type({L"options", L"!set 42005 显示", L"!set 42086 -32768", L"!click ok"});
  EXPECT_EQ(value(L"VPMAXIMIZEDSTATE"), L"0");
  EXPECT_EQ(value(L"SPLINESEGS"), L"-32768");
}

// Not for a field or a button of the same name on another one.
TEST_F(Options, TakeTypedLinesForThePageThatIsSeen) {
  host.machine.user.typist = Typist::Pipe;
  host.system.profileValues.writeString(L"General", L"KSTX", L"C:\\A;C:\\B");
  // With typed lines a page or a button is named by its text. The 50 comes after the change to the
  // files page and must not reach the cursor size, which stays 12. The keys then open the node and
  // go to its first folder, so C:\A is removed and C:\B stays.
  type({L"options", L"显示", L"!set 42104 12", L"文件", L"50", L"支持文件搜索路径", L"!key right",
        L"!key down", L"删除", L"ok"});
  EXPECT_EQ(value(L"CURSORSIZE"), L"12");
  EXPECT_EQ(profileText(L"General", L"KSTX"), L"C:\\B");
}

TEST_F(Options, KeepWhatWasAppliedBeforeCancel) {
  // 42006 applies the click before it. The click after it hasn't been applied when cancel comes
  // and is lost.
  type({L"options", L"!set 42005 显示", L"!click 42099", L"!click 42006", L"!click 42102", L"!click cancel"});
  EXPECT_EQ(value(L"FILLMODE"), L"0");
  EXPECT_EQ(value(L"DISPSILH"), L"0");
}

// The tab is known by one of its controls.
TEST_F(Options, OpenWithTheTabThatWasAskedFor) {
  // Answers the number of the tab whose control is in the transcript, or -1 if none of them is.
  // The transcript is emptied first, or the dialog of an earlier call would be found.
  const auto opened = [&](const wchar_t* reply) {
    host.machine.transcript.clear();
    type({L"+options", reply, L"!click cancel"});
    for (const auto& [control, tab] : std::map<const wchar_t*, int>{
             {L"42034: ", 0}, {L"42072: ", 1}, {L"42142: ", 2}, {L"43048: ", 3}, {L"42354: ", 7}})
      if (shown().find(control) != std::wstring::npos) return tab;
    return -1;
  };
  // Leaves the dialog by ok on tab 7. The cancelled ones below don't change that, so an empty
  // reply still leads there at the end.
  type({L"options", L"!set 42005 配置", L"!click ok"});
  EXPECT_EQ(opened(L"3"), 3);
  // A fraction is cut off, so 2.9 is tab 2. Too large a number, a text or escape leads to tab 0, a
  // negative number to the tab of the last ok.
  EXPECT_EQ(opened(L"2.9"), 2);
  EXPECT_EQ(opened(L"12"), 0);
  EXPECT_EQ(opened(L"1e300"), 0);
  EXPECT_EQ(opened(L"-1e300"), 7);
  EXPECT_EQ(opened(L"-1"), 7);
  EXPECT_EQ(opened(L"x"), 0);
  EXPECT_EQ(opened(L"!esc"), 0);
  EXPECT_EQ(opened(L""), 7);
}

TEST_F(Options, WorkWithoutADrawing) {
  host.documents.close(drawing);
  type({L"options", L"!set 42005 显示", L"!click 42064", L"!set 42005 打开和保存", L"!click 42143",
        L"!set 42005 Plot and Publish", L"!click 43046", L"!set 42005 用户系统配置", L"!click 42202",
        L"!set 42005 绘图", L"!click 42252", L"!set 42005 选择集", L"!click 42306", L"!set 42005 配置",
        L"!click ok"});
  for (const wchar_t* variable : {L"STATUSBAR", L"SAVEFIDELITY", L"DBLCLKEDIT", L"PICKFIRST"})
    EXPECT_EQ(value(variable), L"0") << variable;
  // One click takes one bit away: 63 becomes 62. The other variables are plain switches.
  EXPECT_EQ(value(L"AUTOSNAP"), L"62");
}

TEST_F(Options, OpenForTheHostAtAPlaceOfFiles) {
  auto* options = dynamic_cast<CVrOptions*>(host.system.namedObjects.get(CVrOptions::kName));
  ASSERT_TRUE(options);
  // Queued beforehand, since showFilesNode returns when the dialog is closed, and somebody has to
  // close it.
  user({L"!click cancel"});
  options->showFilesNode(L"企业自定义文件");
  EXPECT_NE(shown().find(L"> (+) 企业自定义文件"), std::wstring::npos) << shown();
}

}  // namespace
