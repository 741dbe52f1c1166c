#include "afx/wnd.h"
#include "host/kxcore/command_line.h"
#include "host/kxcore/documents.h"
#include "host/kxcore/system.h"
#include "host/kxcore/variables.h"
#include "platform/dialogs/template.h"
#include "platform/machine/call_log.h"
#include "platform/machine/files.h"
#include "platform/machine/machine.h"
#include "platform/machine/modules.h"
#include "platform/machine/registry.h"
#include "platform/machine/windows.h"
#include "platform/user/user.h"
#include "tests/support/command_test.h"
#include "tests/support/contents.h"
#include "win/controls.h"
#include "win/dialog.h"

namespace {

// Each dialog of the module's by the command that opens it, with the templates of its pages.
const struct Row {
  const wchar_t* command;
  std::vector<UINT> templates;
  std::vector<const wchar_t*> steps = {};  // up to the dialog
} kDialogs[] = {
    {L"appload", {42650, 42651, 42652}},
    {L"about", {42700}},
    {L"security", {42720, 42722, 42727}},
    {L"vports", {40430, 40450, 40480}},
    {L"vbaman", {62001}},
    {L"vbarun", {62002}},
    {L"purge", {40020}},
    {L"textedit", {42800}, {L"!pick 10.5,10.5"}},
    {L"mtedit", {40250}, {L"!pick 10.5,49.5", L"!key ctrl+r"}},
};

class Dialogs : public CommandTest {
 protected:
  Dialogs() {
    type({L"-text", L"10,10", L"2", L"0", L"a line"});
    type({L"-mtext", L"10,50", L"90,40", L"a text", L""});
    type({L"mtedit", L"!pick 10.5,49.5", L"!key ctrl+enter"});  // keeps its options
    host.variables.set(L"TEXTED", short{1});
  }

  // Runs a command, does something when its first dialog is open, and leaves everything with Esc. Answers how
  // often that took.
  int runAndCancel(const Row& dialog, const std::function<std::wstring(CWnd& dialog)>& first) {
    bool isFirst = true;
    int cancels = 0;
    host.machine.user.more = [&]() -> std::optional<std::wstring> {
      if (!host.commandLine.isCommandActive()) return std::nullopt;
      if (std::exchange(isFirst, false))
        if (const std::wstring step = first(*CWnd::FromHandle(GetActiveWindow())); !step.empty()) return step;
      EXPECT_LT(++cancels, 20) << dialog.command << L" can't be left";
      return cancels < 20 ? std::optional<std::wstring>(L"!esc") : std::nullopt;
    };
    user({dialog.command});
    for (const wchar_t* step : dialog.steps) user({step});
    host.commandLine.run();
    host.machine.user.more = nullptr;
    return cancels;
  }

  // Also in its pages.
  bool holds(HWND window, int id) const {
    const auto& children = host.machine.windows.find(window)->children;
    return std::any_of(children.begin(), children.end(),
                       [&](HWND child) { return GetDlgCtrlID(child) == id || holds(child, id); });
  }

  std::string settings() {
    host.machine.registry.save(host.machine.files, L"C:\\now.txt");
    std::string text;
    host.machine.files.read(L"C:\\now.txt", text);
    return text;
  }

  std::string variables() const {
    std::string all;
    for (const std::wstring& name : host.variables.names()) {
      const auto value = host.variables.get(name);
      if (const auto* number = std::get_if<short>(&*value))
        all += text::toUtf8(name) + std::to_string(*number) + "\n";
      if (const auto* words = std::get_if<std::wstring>(&*value)) all += text::toUtf8(name + *words) + "\n";
    }
    return all;
  }

  static std::vector<std::wstring> changesOf(const ControlLine& control) {
    const std::wstring id = std::to_wstring(control.id);
    switch (control.kind) {
      case ControlKind::Check:
      case ControlKind::Radio:
        return {L"!click " + id};
      case ControlKind::Edit:
      case ControlKind::Slider:
        return {L"!set " + id + L" 7"};
      case ControlKind::Choice:
      case ControlKind::TypeIn:
        return {L"!focus " + id, L"!key down", L"!key up", L"!key down"};
      default:
        return {};
    }
  }

  // What the user and the system noticed of a run.
  std::wstring traceOf(const Row& dialog, const std::wstring& step) {
    host.machine.transcript.clear();
    host.machine.calls.clear();
    const int cancels = runAndCancel(dialog, [&](CWnd&) { return step; });
    std::wstring trace = std::to_wstring(cancels) + shown();
    for (const std::wstring& call : host.machine.calls.calls()) trace += call + L"\n";
    return trace;
  }

  const DialogTemplate& templateOf(UINT id) { return *host.machine.modules.findDialog(id); }
};

TEST_F(Dialogs, HaveTheirControlsAndKeepNothingWhenTheyAreCancelled) {
  for (const auto& dialog : kDialogs) {
    const std::string before = settings();
    runAndCancel(dialog, [&](CWnd& window) {
      for (const UINT id : dialog.templates)
        for (const ControlLine& control : templateOf(id).controls)
          EXPECT_TRUE(control.id == kNoId || holds(window.m_hWnd, control.id))
              << dialog.command << control.id;
      return std::wstring();
    });
    EXPECT_EQ(settings(), before) << dialog.command;
  }
}

// Whatever was ticked, chosen and typed in them; buttons do their work at once.
TEST_F(Dialogs, LeaveAllAsItWasWhenChangesAreCancelled) {
  std::vector<Row> all(std::begin(kDialogs), std::end(kDialogs));
  const std::pair<const wchar_t*, UINT> pages[] = {
      {L"!set 42005 文件", 42030},         {L"!set 42005 显示", 42060},
      {L"!set 42005 打开和保存", 42140},   {L"!set 42005 Plot and Publish", 43040},
      {L"!set 42005 用户系统配置", 42200}, {L"!set 42005 绘图", 42250},
      {L"!set 42005 选择集", 42300},       {L"!set 42005 配置", 42350}};
  for (const auto& [step, page] : pages) all.push_back({L"options", {page}, {step}});
  for (const auto& [button, id] :
       {std::pair{L"!click 42231", 42457u}, {L"!click 42204", 42420u}, {L"!click 42212", 42461u}})
    all.push_back({L"options", {id}, {L"!set 42005 用户系统配置", button}});
  for (const auto& [command, id] :
       {std::pair{L"toolbar", 40400u}, {L"menuload", 40050u}, {L"ocmp", 45053u}, {L"graphicsconfig", 43000u}})
    all.push_back({command, {id}});
  all.push_back({L"ocmp", {45040}, {L"!click 45070"}});
  all.push_back({L"vbarun", {62003}, {L"!click 62024"}});
  std::erase_if(all,
                [](const Row& row) { return row.command == std::wstring_view(L"purge"); });  // only has Close
  host.system.profileValues.writeInt(L"General", L"HideSystemPrinters", 0);
  host.machine.user.mayTryAgain = true;
  for (const Row& dialog : all) {
    const auto state = [&] { return settings() + variables() + contentsOf(*drawing.database); };
    runAndCancel(dialog, [](CWnd&) { return std::wstring(); });  // what the first look at it keeps
    const std::string before = state();
    user({dialog.command});
    for (const wchar_t* step : dialog.steps) user({step});
    for (const UINT id : dialog.templates)
      for (const ControlLine& control : templateOf(id).controls)
        for (const std::wstring& step : changesOf(control)) host.machine.user.does(step);
    host.machine.user.more = [&] {
      return host.commandLine.isCommandActive() ? std::optional<std::wstring>(L"!esc") : std::nullopt;
    };
    host.commandLine.run();
    host.machine.user.more = nullptr;
    EXPECT_EQ(state(), before) << dialog.command << (dialog.steps.empty() ? L"" : dialog.steps.back());
  }
}

constexpr int kUnload = 42658;  // has nothing to do while no file is selected

TEST_F(Dialogs, EveryButtonDoesSomething) {
  for (const auto& dialog : kDialogs) {
    const std::wstring untouched = traceOf(dialog, L"");
    std::vector<int> buttons;
    runAndCancel(dialog, [&](CWnd& window) {
      for (const ControlLine& control : templateOf(dialog.templates[0]).controls) {
        const CWnd* button = control.id == kNoId ? nullptr : window.GetDlgItem(control.id);
        const bool isButton = control.kind == ControlKind::Push || control.kind == ControlKind::DefaultPush ||
                              control.kind == ControlKind::Check;
        if (isButton && button && button->IsWindowVisible() && button->IsWindowEnabled())
          buttons.push_back(control.id);
      }
      return std::wstring();
    });
    EXPECT_FALSE(buttons.empty()) << dialog.command;
    for (const int id : buttons)
      EXPECT_TRUE(id == IDCANCEL || id == kUnload ||
                  traceOf(dialog, L"!click " + std::to_wstring(id)) != untouched)
          << dialog.command << id;
  }
}

}  // namespace
