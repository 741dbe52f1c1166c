/*
 * Works the options dialog as a user would and then reads variables, profile values or the
 * transcript to see what was kept. on() opens the dialog, goes to a tab, does the given steps and
 * presses OK, so expectations that follow it see stored values. What one dialog stores is what the
 * next one in the same test starts from, so the order of the calls matters. Tests that search the
 * transcript clear it first or look for the last match, because it also holds earlier dialogs.
 */
#include "host/kxcore/documents.h"
#include "host/plotting/plotting.h"
#include "platform/machine/call_log.h"
#include "platform/machine/transcript.h"
#include "tests/loaded/options/options_test.h"

namespace {

class OptionPages : public OptionsTest {
 protected:
  // Does the steps on a page and presses OK.
  void on(const wchar_t* tab, std::initializer_list<const wchar_t*> steps) {
    // Control 42005 chooses the page, so the steps that follow can name controls of that tab.
    const std::wstring choose = std::wstring(L"!set 42005 ") + tab;
    user({L"options", choose.c_str()});
    user(steps);
    type({L"!click ok"});
  }
};

constexpr const wchar_t *kDisplay = L"显示", *kSaving = L"打开和保存", *kPlotting = L"Plot and Publish",
                        *kUser = L"用户系统配置", *kDrafting = L"绘图", *kSelection = L"选择集";

// What a click or a number makes of a variable.
TEST_F(OptionPages, SetWhatEachControlStandsFor) {
  // Several rows expect no change or only one changed bit: 63 becomes 59 because only bit 4 goes,
  // 16 becomes 48 because only 32 is added, and PICKAUTO 7 becomes -7 because only its sign turns.
  // Rows such as TRACKPATH 2 to 2 check that a click on a box beside it leaves the rest of the
  // value alone.
  constexpr struct {
    const wchar_t *tab, *step, *variable;
    short before;
    const wchar_t* after;
  } kCases[] = {
      {kDisplay, L"!click 42095", L"RTDISPLAY", 1, L"0"},
      {kDisplay, L"!click 42115", L"LAYOUTREGENCTL", 2, L"1"},
      {kDisplay, L"!set 42109 -40", L"XDWGFADECTL", 50, L"-40"},
      {kSaving, L"!click 42144", L"LARGEOBJECTSUPPORT", 1, L"0"},
      {kSaving, L"!click 42150", L"SAVETIME", 10, L"0"},
      {kSaving, L"!set 42174 命令调用", L"DEMANDLOAD", 3, L"2"},
      {kUser, L"!click 42203", L"SHORTCUTMENU", 27, L"0"},
      {kUser, L"!click 42203", L"SHORTCUTMENU", 0, L"11"},
      {kUser, L"!click 42215", L"OSNAPCOORD", 2, L"1"},
      {kDrafting, L"!click 42253", L"AUTOSNAP", 63, L"59"},
      {kDrafting, L"!click 42268", L"AUTOSNAP", 16, L"48"},
      {kDrafting, L"!click 42270", L"POLARMODE", 12, L"4"},
      {kDrafting, L"!click 42266", L"TRACKPATH", 2, L"0"},
      {kDrafting, L"!click 42255", L"TRACKPATH", 2, L"2"},
      {kSelection, L"!click 42306", L"PICKAUTO", -3, L"-3"},
      {kSelection, L"!click 42309", L"PICKAUTO", 7, L"-7"},
      {kSelection, L"!click 42309", L"PICKAUTO", 0, L"1"},
      {kSelection, L"!click 42321", L"GRIPS", 0, L"2"},
      {kSelection, L"!click 42306", L"GRIPS", 1, L"1"},
      {kSelection, L"!click 42338", L"GROUPDISPLAYMODE", 2, L"0"},
      {kSelection, L"!click 42339", L"GROUPDISPLAYMODE", 2, L"1"},
      {kSelection, L"!click 42303", L"SELECTIONPREVIEW", 3, L"1"},
      {kSelection, L"!set 42316 红", L"GRIPCOLOR", 150, L"1"},
      {kSelection, L"!set 42342 默认", L"SELECTIONEFFECTCOLOR", 5, L"-1"},
  };
  // The variable is set before the dialog opens, so that the page starts from the value in the row
  // and not from what the row before has left.
  for (const auto& row : kCases) {
    set(row.variable, row.before);
    on(row.tab, {row.step});
    EXPECT_EQ(value(row.variable), row.after) << row.step << " with " << row.variable << " " << row.before;
  }
}

TEST_F(OptionPages, TakeANumberFromTheEditOrFromItsSlider) {
  // 42105 is the slider and 42104 the edit of the same variable. The box 42063 is clicked in the
  // same dialog to see that moving the slider doesn't disturb another control's pending change.
  on(kDisplay, {L"!click 42063", L"!set 42105 30", L"!click 42102"});
  EXPECT_EQ(value(L"CURSORSIZE"), L"30");
  EXPECT_EQ(profileNumber(L"General", L"Scrollbars"), 1) << "the slider left the box alone";
  // Nothing clicks OK here: Enter is pressed while the focus is in the edit, and the number typed
  // there must still be stored.
  type({L"options", L"!set 42005 显示", L"!focus 42104", L"!set 42104 44", L"!enter"});
  EXPECT_EQ(value(L"CURSORSIZE"), L"44");
  // Without this, a listing from one of the dialogs above could satisfy the search below.
  host.machine.transcript.clear();
  // Moving the focus away from the edit must carry 12 over to the slider. The dialog is cancelled,
  // as only what it shows is of interest.
  type({L"options", L"!set 42005 显示", L"!set 42104 12", L"!focus 42099", L"!click cancel"});
  EXPECT_NE(shown().find(L"42105: 12 of 1..100"), std::wstring::npos) << shown();
}

TEST_F(OptionPages, SaveByThemselvesAsUsualAfterAPause) {
  // The first click turns 10 into 0, as in the table of the first test. The second one is made in
  // a new dialog that finds only the 0, and must still come back to 10.
  on(kSaving, {L"!click 42150"});
  on(kSaving, {L"!click 42150"});
  EXPECT_EQ(value(L"SAVETIME"), L"10");
}

TEST_F(OptionPages, OfferNothingThatNobodyKeeps) {
  // The same control is clicked in two dialogs, so what the second one lists depends on what the
  // first one stored.
  on(kDisplay, {L"!click 42067"});
  on(kDisplay, {L"!click 42067"});
  for (const wchar_t* control : {L"42065: [ ]", L"42068: [ ]", L"42069: [ ]", L"42070: \"2\""}) {
    // The last listing counts, as the transcript holds both dialogs. The assertion has to stop the
    // test on npos, because substr would throw for it.
    const std::size_t at = shown().rfind(control);
    ASSERT_NE(at, std::wstring::npos) << control << shown();
    const std::wstring line = shown().substr(at, shown().find(L'\n', at) - at);
    EXPECT_TRUE(line.ends_with(L"(disabled)")) << line;
  }
}

TEST_F(OptionPages, HaveHelpInTheirDialogs) {
  // Each button opens a further dialog from its page. Help is pressed in that one, and two cancels
  // then leave it and the options.
  const std::pair<const wchar_t*, const wchar_t*> dialogs[] = {{kUser, L"!click 42231"},
                                                               {kUser, L"!click 42204"},
                                                               {kUser, L"!click 42212"},
                                                               {kSaving, L"!click 42147"}};
  for (const auto& [tab, button] : dialogs)
    EXPECT_NE(callsOf({L"options", text::format(L"!set 42005 %s", tab).c_str(), button, L"!click help",
                       L"!click cancel", L"!click cancel"})
                  .find(L"kxedFunHelp()"),
              std::wstring::npos)
        << button;
}

TEST_F(OptionPages, KeepAUsableExtensionAndFormat) {
  // The extension is emptied here. It is stored as an empty text, and the default is put in only
  // when the page is shown again, as the search for sv$ below checks.
  on(kSaving, {L"!set 42155 ", L"!click 42143", L"!click ok"});
  EXPECT_EQ(value(L"SAVEFIDELITY"), L"0");
  // No step touches the format: a page that was changed writes its other values too, with their
  // defaults.
  EXPECT_EQ(profileNumber(L"General", L"DefaultFormatForSave"), 64);
  EXPECT_EQ(profileText(L"General Configuration", L"PlotSpoolerNode"), L"");
  host.machine.transcript.clear();
  on(kSaving, {});
  EXPECT_NE(shown().find(L"42155: \"sv$\""), std::wstring::npos) << shown();
  // Only three characters are kept, so that temp becomes tem.
  on(kSaving, {L"!set 42155 temp"});
  EXPECT_EQ(profileText(L"General Configuration", L"PlotSpoolerNode"), L"tem");
}

TEST_F(OptionPages, KeepADefaultPlotterThatNobodyChanged) {
  // Both helpers go straight to the stored value. That way a name can be planted that the list of
  // the page doesn't offer, and read back without the dialog in between.
  const auto device = [&] { return profileText(L"General", L"DefaultConfig"); };
  const auto store = [&](const wchar_t* name) {
    host.system.profileValues.writeString(L"General", L"DefaultConfig", name);
  };
  host.environment[L"PrinterConfigDir"] = L"D:\\Plotters";
  host.system.profileValues.writeInt(L"General", L"UseMRUConfig", 5);
  // The page is changed by another control each time, so that it does store its values. A name
  // that it can't find in its list must then come through as it was, instead of being replaced by
  // the selected entry.
  for (const wchar_t* name : {L"\\\\server\\plotter", L"D:\\Plotters\\gone.pc3", L"None"}) {
    store(name);
    on(kPlotting, {L"!click 43075"});
    EXPECT_EQ(device(), name);
  }
  EXPECT_EQ(profileNumber(L"General", L"UseMRUConfig"), 5) << "no button stands for it";
  // With PrinterConfigDir set, a chosen configuration is stored with its folder. Once the
  // environment is cleared, the bare name is stored, and a printer such as the one below has no
  // folder either.
  on(kPlotting, {L"!set 43047 PDF.pc3"});
  EXPECT_EQ(device(), L"D:\\Plotters\\PDF.pc3");
  host.environment.clear();
  on(kPlotting, {L"!set 43047 Large plotter.pc3"});
  EXPECT_EQ(device(), L"Large plotter.pc3");
  on(kPlotting, {L"!set 43047 Office printer"});
  EXPECT_EQ(device(), L"Office printer");
  // Hiding the printers takes away the selected entry, so the page falls back to one that is still
  // listed.
  on(kPlotting, {L"!click 43044"});
  EXPECT_EQ(device(), L"Large plotter.pc3") << "the printer is hidden now";
  // 43046 asks for the device of the last plot. Until plotCfgName is written below, there is none,
  // and the device has to stay. Afterwards any change on the page brings in PDF.pc3.
  on(kPlotting, {L"!click 43046"});
  EXPECT_EQ(device(), L"Large plotter.pc3") << "there was no last plot";
  host.system.profileValues.writeString(L"Previous plot settings\\Model", L"plotCfgName", L"PDF.pc3");
  on(kPlotting, {L"!click 43075"});
  EXPECT_EQ(device(), L"PDF.pc3");
  store(L"Large plotter.pc3");
  // 42006 applies without closing, which stores PDF.pc3 as the last plot's device. Going back to
  // 43045 in the same dialog must then store what the list shows, not what was applied a moment
  // ago.
  on(kPlotting, {L"!click 43075", L"!click 42006", L"!click 43045"});
  EXPECT_EQ(device(), L"Large plotter.pc3") << "the one that the list shows";
}

TEST_F(OptionPages, ChoosePlotStylesByTableWhateverItsCase) {
  // The name is stored in capitals to see that the table is found all the same and that the
  // spelling isn't changed by a dialog in which only the style is chosen.
  host.system.profileValues.writeString(L"General", L"NewStyleSheet", L"OFFICE.STB");
  set(L"PSTYLEPOLICY", 0);
  on(kPlotting, {L"!click 43062", L"!set 43095 Thin", L"!click ok"});
  EXPECT_EQ(profileText(L"General", L"NewStyleSheet"), L"OFFICE.STB");
  EXPECT_EQ(value(L"DEFLPLSTYLE"), L"Thin");
  EXPECT_EQ(value(L"DEFPLSTYLE"), L"ByLayer");
  // Giving up the table also has to replace the style, since Thin came from the table: the default
  // for layers goes back to ByColor.
  on(kPlotting, {L"!click 43062", L"!click 43097", L"!click ok"});
  EXPECT_EQ(profileText(L"General", L"NewStyleSheet"), L"");
  EXPECT_EQ(value(L"DEFLPLSTYLE"), L"ByColor");
}

TEST_F(OptionPages, OpenDialogsThatSetWholeVariables) {
  set(L"SHORTCUTMENU", 27);
  // Confirming the dialog untouched must leave 27 as it is, yet it writes the time with its
  // default of 250.
  on(kUser, {L"!click 42204", L"!click ok"});
  EXPECT_EQ(value(L"SHORTCUTMENU"), L"27");
  EXPECT_EQ(profileNumber(L"Editor Configuration", L"RClickContextMenuTime"), 250);
  // 99 is turned down, so the second ok answers the message and the dialog is still there for 900.
  // The two clicks then take 16 and 8 out of 27 and add 4, which gives 7.
  on(kUser, {L"!click 42204", L"!set 42423 99", L"!click ok", L"!click ok", L"!set 42423 900",
             L"!click 42421", L"!click 42433", L"!click ok"});
  EXPECT_EQ(value(L"SHORTCUTMENU"), L"7");
  on(kUser, {L"!click 42212", L"!click 42465", L"!click 42466", L"!click 42467", L"!click ok"});
  EXPECT_EQ(value(L"FIELDEVAL"), L"3");
  // The value 23 is 16 + 7. The click on 42507 below takes away the 7 and has to leave the 16,
  // which this box doesn't stand for.
  on(kSaving, {L"!click 42147", L"!set 42509 2", L"!set 42512 8", L"!click ok"});
  EXPECT_EQ(value(L"UPDATETHUMBNAIL"), L"23");
  EXPECT_EQ(value(L"THUMBSIZE"), L"8");
  on(kSaving, {L"!click 42147", L"!click 42507", L"!click ok"});
  EXPECT_EQ(value(L"UPDATETHUMBNAIL"), L"16");
  // An opacity of 101 is refused like the 99 above, and its message takes the second ok. 42570
  // opens one more dialog, so that two more are pressed here before the one of on().
  on(kSelection,
     {L"!click 42305", L"!click 42551", L"!set 42560 101", L"!click ok", L"!click ok", L"!set 42560 40",
      L"!set 42558 红", L"!click 42554", L"!click 42570", L"!click ok", L"!click ok"});
  EXPECT_EQ(value(L"PREVIEWEFFECT"), L"0");
  EXPECT_EQ(value(L"SELECTIONAREAOPACITY"), L"40");
  EXPECT_EQ(value(L"WINDOWAREACOLOR"), L"1");
  EXPECT_EQ(value(L"PREVIEWFILTER"), L"15");
  // A size of 40 is refused first. 12 points are 12 * 96 / 72 = 16 pixels at 96 dots to the inch,
  // and Windows takes a negative font height as that of the characters.
  on(kDisplay, {L"!click 42073", L"!set 1138 40", L"!click ok", L"!click ok", L"!set 1138 12", L"!click ok"});
  EXPECT_EQ(profileNumber(L"Command Line Windows", L"FontHeight"), -16);
}

}  // namespace
