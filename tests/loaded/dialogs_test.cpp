/*
 * Opens each dialog of a table by its command and checks its controls, its buttons and that
 * cancelling leaves the settings alone. runAndCancel() drives it all: it supplies the user's next
 * step whenever one is wanted, first what the test asks for and then Esc until no command is
 * active. One test compares the open windows with their templates and the registry before and
 * after. The other clicks each usable button in a run of its own and compares the trace with that
 * of a run that only cancels.
 */
#include "afx/wnd.h"
#include "host/kxcore/command_line.h"
#include "host/kxcore/documents.h"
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
#include "win/controls.h"
#include "win/dialog.h"

namespace {

// Each dialog of the module's by the command that opens it, with the templates of its pages.
const struct Row {
  const wchar_t* command;
  // The dialog's own template comes first, and only that one is searched for buttons.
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
    // This text and the next one lie where the picks of the table expect them.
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
      // Done once only. An empty answer goes straight on to Esc.
      if (std::exchange(isFirst, false))
        if (const std::wstring step = first(*CWnd::FromHandle(GetActiveWindow())); !step.empty()) return step;
      // A dialog that ignores Esc would keep this going for ever, so the twentieth request fails
      // the test and gives no more input.
      EXPECT_LT(++cancels, 20) << dialog.command << L" can't be left";
      return cancels < 20 ? std::optional<std::wstring>(L"!esc") : std::nullopt;
    };
    user({dialog.command});
    for (const wchar_t* step : dialog.steps) user({step});
    host.commandLine.run();
    // The function refers to locals of this call and must not outlive it.
    host.machine.user.more = nullptr;
    return cancels;
  }

  // Also in its pages.
  bool holds(HWND window, int id) const {
    const auto& children = host.machine.windows.find(window)->children;
    // Goes down through all children, because GetDlgItem finds only direct ones and the controls
    // of a page lie deeper.
    return std::any_of(children.begin(), children.end(),
                       [&](HWND child) { return GetDlgCtrlID(child) == id || holds(child, id); });
  }

  std::string settings() {
    // Written out as text, so that any changed value shows in a plain comparison.
    host.machine.registry.save(host.machine.files, L"C:\\now.txt");
    std::string text;
    host.machine.files.read(L"C:\\now.txt", text);
    return text;
  }

  // What the user and the system noticed of a run.
  std::wstring traceOf(const Row& dialog, const std::wstring& step) {
    // Cleared so that the trace holds this run alone.
    host.machine.transcript.clear();
    host.machine.calls.clear();
    const int cancels = runAndCancel(dialog, [&](CWnd&) { return step; });
    // The number of Escs belongs to the trace: a button that only opens another dialog, or closes
    // this one, may show in nothing else.
    std::wstring trace = std::to_wstring(cancels) + shown();
    for (const std::wstring& call : host.machine.calls.calls()) trace += call + L"\n";
    return trace;
  }

  // The id must be one of the module's, as the result is used unchecked.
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

constexpr int kUnload = 42658;  // has nothing to do while no file is selected

TEST_F(Dialogs, EveryButtonDoesSomething) {
  for (const auto& dialog : kDialogs) {
    // The measure for each button: the same run with nothing but Esc.
    const std::wstring untouched = traceOf(dialog, L"");
    std::vector<int> buttons;
    // This run only collects. Each click later gets a fresh dialog, so no button works on what
    // another has changed.
    runAndCancel(dialog, [&](CWnd& window) {
      for (const ControlLine& control : templateOf(dialog.templates[0]).controls) {
        const CWnd* button = control.id == kNoId ? nullptr : window.GetDlgItem(control.id);
        const bool isButton = control.kind == ControlKind::Push || control.kind == ControlKind::DefaultPush ||
                              control.kind == ControlKind::Check;
        // The user can't click what is hidden or disabled when the dialog opens.
        if (isButton && button && button->IsWindowVisible() && button->IsWindowEnabled())
          buttons.push_back(control.id);
      }
      return std::wstring();
    });
    EXPECT_FALSE(buttons.empty()) << dialog.command;
    // Cancel is excused because it does the same as Esc, so its trace needn't differ.
    for (const int id : buttons)
      EXPECT_TRUE(id == IDCANCEL || id == kUnload ||
                  traceOf(dialog, L"!click " + std::to_wstring(id)) != untouched)
          << dialog.command << id;
  }
}

}  // namespace
