/*
 * Opens each dialog in kDialogs, uses its controls at random, leaves it with Esc and compares
 * everything the user has before and after. The fixture's constructor draws the objects that the
 * steps pick; openUseAndCancel then feeds the user's input through a callback that works while a
 * dialog or command is open. state takes the snapshots and changes puts their differences into
 * words. A second test compares the table with the registered dialog templates, so that a new
 * dialog can't be left out unnoticed.
 */
#include <algorithm>
#include <deque>

#include "host/kxcore/command_line.h"
#include "host/kxcore/documents.h"
#include "host/kxcore/system.h"
#include "host/kxcore/variables.h"
#include "host/resources/resources.h"
#include "kxdb/ole_frame.h"
#include "kxdb/table.h"
#include "kxdb/value.h"
#include "platform/dialogs/template.h"
#include "platform/machine/files.h"
#include "platform/machine/machine.h"
#include "platform/machine/modules.h"
#include "platform/machine/registry.h"
#include "platform/machine/transcript.h"
#include "platform/machine/windows.h"
#include "platform/user/user.h"
#include "tests/support/command_test.h"
#include "tests/support/contents.h"
#include "tests/support/random_numbers.h"
#include "win/controls.h"
#include "win/dialog.h"

namespace {

using Steps = std::vector<const wchar_t*>;

// What the user does until a dialog is open, and the template that says which it is.
const struct Row {
  UINT dialog;
  Steps steps;
} kDialogs[] = {
    // --- of the session
    {42650, {L"appload"}},
    {42653, {L"appload", L"!click 42661"}},
    {42720, {L"security"}},
    {62001, {L"vbaman"}},
    {62002, {L"vbarun"}},
    {62003, {L"vbarun", L"!click 62024"}},
    {40050, {L"menuload"}},
    {40400, {L"toolbar"}},
    {43000, {L"graphicsconfig"}},
    {42735, {L"!rclick KxSbNewLayerNotify", L"!click 50003"}},
    // --- of drawings
    {40430, {L"vports"}},
    {40450, {L"vports"}},
    {40480, {L"vports", L"!set 40431 #2"}},
    {45053, {L"ocmp"}},
    {45040, {L"ocmp", L"!click 45070"}},
    {42850, {L"refedit", L"!pick 205,10"}},
    {42750, {L"!pick 300,10", L"olescale"}},
    // --- of texts and tables
    {42800, {L"textedit", L"!pick 10.5,10.5"}},
    {40380, {L"textedit", L"!pick 10.5,30.5"}},
    {40250, {L"mtedit", L"!pick 10.5,49.5", L"!key ctrl+r"}},
    {40300, {L"mtedit", L"!pick 10.5,49.5", L"!rpress 5 5", L"!click 64488"}},
    {40340, {L"mtedit", L"!pick 10.5,49.5", L"!rpress 5 5", L"!click 64518"}},
    {40360,
     {L"mtedit", L"!pick 10.5,49.5", L"!key ctrl+end", L"!key shift+left", L"!rpress 5 5", L"!click 64519"}},
    {40390,
     {L"mtedit", L"!pick 10.5,49.5", L"!key ctrl+end", L"!key shift+left", L"!rpress 5 5", L"!click 64519",
      L"!click 40367"}},
    {45000, {L"!press 340 360", L"!release 340 360", L"!rpress 340 360", L"!click 65237"}},
    {40410, {L"mtedit", L"!pick 10.5,49.5", L"!rpress 5 5", L"!click 64449"}},
    // --- fields
    {40070, {L"field"}},
    {40080, {L"field", L"!set 40071 对象", L"!set 40072 对象"}},
    {40090, {L"field", L"!set 40071 文档", L"!set 40072 文件大小"}},
    {40110, {L"field", L"!set 40071 日期和时间", L"!set 40072 日期"}},
    {40130, {L"field", L"!set 40071 其他", L"!set 40072 系统变量"}},
    {40170, {L"field", L"!set 40071 其他", L"!set 40072 系统变量", L"!set 40133 ltscale", L"!click 40162"}},
    {40200, {L"field", L"!set 40071 其他", L"!set 40072 Diesel 表达式"}},
    {40210, {L"field", L"!set 40071 已链接", L"!set 40072 超链接"}},
    {40140, {L"field", L"!set 40071 对象", L"!set 40072 公式"}},
    // --- options and what their pages open
    {42030, {L"options", L"!set 42005 文件"}},
    {42060, {L"options", L"!set 42005 显示"}},
    {42140, {L"options", L"!set 42005 打开和保存"}},
    {42500, {L"options", L"!set 42005 打开和保存", L"!click 42147"}},
    {43040, {L"options", L"!set 42005 Plot and Publish"}},
    {43090, {L"options", L"!set 42005 Plot and Publish", L"!click 43062"}},
    {42200, {L"options", L"!set 42005 用户系统配置"}},
    {42420, {L"options", L"!set 42005 用户系统配置", L"!click 42204"}},
    {42461, {L"options", L"!set 42005 用户系统配置", L"!click 42212"}},
    {42457, {L"options", L"!set 42005 用户系统配置", L"!click 42231"}},
    {42250, {L"options", L"!set 42005 绘图"}},
    {42300, {L"options", L"!set 42005 选择集"}},
    {42550, {L"options", L"!set 42005 选择集", L"!click 42305"}},
    {42565, {L"options", L"!set 42005 选择集", L"!click 42305", L"!click 42554"}},
    {42350, {L"options", L"!set 42005 配置"}},
    {42400, {L"options", L"!set 42005 配置", L"!click 42355"}},
};

// Whatever the user has is the same after a dialog that he cancels, however he has used it.
class CancelledDialogs : public CommandTest {
 protected:
  using State = std::map<std::string, std::string>;

  // The places matter, since the steps in kDialogs pick them: the line of text at 10.5,10.5, the
  // attribute definition at 10.5,30.5, the paragraph at 10.5,49.5, the edge of the block's circle
  // at 205,10 and the embedded object at 300,10. Whoever moves one of these must change the steps
  // too.
  CancelledDialogs() {
    type({L"-text", L"10,10", L"2", L"0", L"a line", L"attdef", L"name", L"Whose?", L"me", L"", L"10,30",
          L"2"});
    type({L"-mtext", L"10,50", L"90,40", L"a text", L"\\S1/2;", L""});
    type({L"circle 200,10 5", L"block", L"part", L"200,10", L"last", L"", L"insert", L"part", L"200,10"});
    host.machine.files.replace(L"C:\\notes.txt", "Room 7");
    type({L"insertobj", L"!click 102", L"!set 104 C:\\notes.txt", L"!click ok"});
    newest<KxDbOle2Frame>(KxDb::kForWrite)->setLocation({300, 10, 0});
    host.variables.set(L"LAYERNOTIFY", short{-63});
    // The layer and its line are saved to walls.dwg and then undone, so the drawing lacks Walls
    // until inserting that file brings it in. This is done after LAYERNOTIFY is set.
    type({L"-layer make Walls", L"", L"line 0,0 1,0", L"", L"saveas", L"C:\\walls.dwg", L"", L"u", L"u",
          L"insert", L"C:\\walls.dwg", L"0,900", L"me", L"-layer", L""});
    type({L"table", L"100,170", L"4", L"3"});
    {
      // The scope ends this pointer, opened for writing, before the next command is typed. Each
      // pass of the loop adds a content of its own to cell 0,0, so the cell holds two.
      const auto table = newest<KxDbTable>(KxDb::kForWrite);
      for (const wchar_t* text : {L"Bolt", L"M8"})
        table->setValue(0, 0, table->createContent(0, 0, -1), text);
    }
    type({L"mtedit", L"!pick 10.5,49.5", L"!key ctrl+enter"});  // keeps its options
    host.variables.set(L"TEXTED", short{1});
    host.system.profileValues.writeInt(L"General", L"HideSystemPrinters", 0);
    host.machine.user.typist = Typist::Person;
  }

  // Goes down into folders and records the bytes of each file under its full path. Folders get no
  // entry of their own.
  void addFiles(const std::wstring& folder, State& state) {
    for (const Files::Entry& entry : host.machine.files.list(folder)) {
      const std::wstring path = folder + L"\\" + entry.name;
      if (entry.isFolder) {
        addFiles(path, state);
      } else {
        std::string contents;
        host.machine.files.read(path, contents);
        state["file " + text::toUtf8(path)] = contents;
      }
    }
  }
  // The path is either empty or ends in a backslash, which both the joined names and the test for
  // Config rely on. A value V in key A\B is recorded as "setting A\B\V". Leaving out the values of
  // a Config key doesn't stop the descent into the keys below it.
  static void addKeys(const RegistryKey& key, const std::wstring& path, State& state) {
    for (const auto& [name, value] : key.values)
      if (!path.ends_with(L"\\Config\\"))  // of variables, which are there themselves
        state["setting " + text::toUtf8(path + name)] = value.bytes;
    for (const auto& [name, below] : key.keys) addKeys(below, path + name + L"\\", state);
  }
  // The prefixes file, setting, variable and drawing keep the four sources apart in one map. DATE
  // is left out because it moves with the clock between two snapshots. Real numbers are written
  // with eight decimals, so a smaller difference doesn't count.
  State state() {
    State all;
    addFiles(L"C:", all);
    addKeys(*host.machine.registry.find(L"HKEY_CURRENT_USER"), L"", all);
    for (const std::wstring& name : host.variables.names())
      if (name != L"DATE")
        all["variable " + text::toUtf8(name)] = std::visit(
            [](const auto& value) { return text::toUtf8(KxValue(value).format(L"%lu2%pr8").view()); },
            *host.variables.get(name));
    all["drawing"] = contentsOf(*drawing.database);
    return all;
  }
  // Empty means that both snapshots agree, which is what the test expects. The first loop finds
  // what is new or different, the second what is gone. Values are cut to 60 bytes, since a whole
  // file or drawing could stand there; two that differ further on therefore look alike in the
  // message.
  static std::string changes(const State& before, const State& after) {
    std::string all;
    for (const auto& [name, value] : after)
      if (const auto found = before.find(name); found == before.end())
        all += name + " is new\n";
      else if (found->second != value)
        all += name + " was " + found->second.substr(0, 60) + ", is " + value.substr(0, 60) + "\n";
    for (const auto& [name, value] : before)
      if (!after.contains(name)) all += name + " is gone\n";
    return all;
  }

  // Gives 0 to count - 1; count must not be 0, as the remainder would be undefined.
  int below(std::size_t count) { return static_cast<int>(random() % count); }

  // What a user may do to a control without ending the dialog; nothing for a label or a button, since buttons
  // do their work at once.
  std::vector<std::wstring> useOf(HWND handle) {
    // The handles were listed before earlier steps ran, so by now a control may be gone, hidden or
    // disabled. It then yields no steps.
    const auto control = host.machine.windows.find(handle);
    if (!control) return {};
    const std::wstring id = std::to_wstring(GetDlgCtrlID(handle)), name = control->className;
    if (!IsWindowVisible(handle) || !IsWindowEnabled(handle)) return {};
    // The kind of a button is a number in the low bits of its style, not a flag for each kind, so
    // it is masked out and compared as a whole.
    const auto type = control->style & BS_TYPEMASK;
    if (name == L"Button") {
      const bool isSwitch = type == BS_AUTOCHECKBOX || type == BS_AUTORADIOBUTTON;
      return isSwitch ? std::vector{L"!click " + id} : std::vector<std::wstring>();
    }
    constexpr const wchar_t* kTexts[] = {L"7", L"0", L"-3", L"1.5", L"some words", L"C:\\plan.dwg"};
    if (name == L"Edit" || name == L"RichEdit20W")
      return {L"!set " + id + L" " + kTexts[below(std::size(kTexts))]};
    if (name == L"msctls_trackbar32") return {L"!set " + id + L" " + std::to_wstring(below(100))};
    if (name == L"SysTabControl32" || name == L"SysListView32")
      return {L"!set " + id + L" #" + std::to_wstring(1 + below(6))};
    if (name != L"ListBox" && name != L"ComboBox" && name != L"SysTreeView32") return {};
    // Keys go to whatever has the focus, so the control gets it first. One to four keys follow: if
    // below(4) gives 2, there are three keys and four steps in all.
    std::vector<std::wstring> steps{L"!focus " + id};
    constexpr const wchar_t* kKeys[] = {L"!key down", L"!key up", L"!key end", L"!key right"};
    for (int count = 1 + below(4); count > 0; --count) steps.push_back(kKeys[below(std::size(kKeys))]);
    return steps;
  }

  // Whether the user sees a control of that dialog, perhaps on a page.
  bool isOpen(UINT dialog) const {
    constexpr int kFirstOwn = 100;  // such as OK all dialogs have
    const auto& controls = host.machine.modules.findDialog(dialog)->controls;
    return std::any_of(controls.begin(), controls.end(), [&](const ControlLine& control) {
      return control.id > kFirstOwn && IsWindowVisible(controlOf(GetActiveWindow(), control.id));
    });
  }

  // Uses all controls in any order, so many times. Esc ends the dialog then, and whatever it stands in.
  void openUseAndCancel(const Row& row, int times) {
    // Handles of the current round that are still to be used, taken from the back.
    std::vector<HWND> waiting;
    std::deque<std::wstring> steps;
    bool wasOpen = false;
    int cancels = 0;
    host.machine.user.more = [&]() -> std::optional<std::wstring> {
      // With the frame active and no command running, everything is closed and there is no more
      // input. This has to come before the rest, or Esc would be sent on until the limit.
      if (GetActiveWindow() == frame && !host.commandLine.isCommandActive()) return std::nullopt;
      wasOpen = wasOpen || isOpen(row.dialog);
      // Goes on until there is a step or the rounds are used up. A round is taken from times only
      // when no control is waiting, and it lists the controls anew, so those on a page that was
      // switched to are found as well. Controls that yield nothing are passed over.
      while (steps.empty() && (!waiting.empty() || times-- > 0)) {
        if (waiting.empty()) {
          waiting = controlsOf(GetActiveWindow());
          std::shuffle(waiting.begin(), waiting.end(), random);
          continue;
        }
        for (const std::wstring& step : useOf(waiting.back())) steps.push_back(step);
        waiting.pop_back();
      }
      // Several Esc may be needed, for nested dialogs and for the command itself. The first 29
      // requests get one; the 30th ends the input, so a dialog that won't close makes the test
      // fail instead of running forever.
      if (steps.empty()) return ++cancels < 30 ? std::optional<std::wstring>(L"!esc") : std::nullopt;
      const std::wstring step = steps.front();
      steps.pop_front();
      // Only the random steps are noted, for the message of a failure; those that open the dialog
      // are known from its row.
      done += text::toUtf8(step) + "\n";
      return step;
    };
    for (const wchar_t* step : row.steps) host.machine.user.does(step);
    host.commandLine.run();
    // The callback refers to local variables of this method, so it must not outlive it.
    host.machine.user.more = nullptr;
    EXPECT_TRUE(wasOpen) << row.dialog;
    EXPECT_LT(cancels, 30) << row.dialog << " can't be left";
  }

  // Initialized before the constructor's body types anything, so it is the window that is active
  // with no dialog of these tests open.
  const HWND frame = GetActiveWindow();
  RandomNumbers random;
  std::string done;
};

// One that is new belongs into the table.
TEST_F(CancelledDialogs, AreAllOfThem) {
  std::set<UINT> known{
      kColorDialog, 40020, 42700, 43401,  // can't be cancelled, or have nothing to change
      40370,        43337, 62041,         // ask for one thing on the way
      42000                               // is known by its pages
  };
  for (const Row& row : kDialogs) known.insert(row.dialog);
  // Templates with WS_CHILD need no row, since they are shown within another dialog.
  for (const DialogTable* table : {&comparisonDialogs, &fieldDialogs, &hostDialogs, &oleDialogs,
                                   &onlineDialogs, &optionsDialogs, &referenceDialogs, &sessionDialogs,
                                   &sheetDialogs, &tableDialogs, &textDialogs, &utilityDialogs, &viewDialogs})
    for (const auto& [id, dialog] : *table) EXPECT_TRUE(dialog.style & WS_CHILD || known.contains(id)) << id;
}

TEST_F(CancelledDialogs, LeaveEverythingAsItWas) {
  for (const Row& row : kDialogs) {
    openUseAndCancel(row, 0);  // what the first look at it keeps
    // Taken anew for each row, so what one dialog changes isn't blamed on the next.
    const State before = state();
    done.clear();
    openUseAndCancel(row, 3);  // odd, so that what was ticked isn't in the end as before
    EXPECT_EQ(changes(before, state()), "") << row.dialog << " after\n" << done;
  }
}

}  // namespace
