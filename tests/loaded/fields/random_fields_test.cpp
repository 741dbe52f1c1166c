/*
 * Makes random choices in the field dialog, places the field, saves and reopens the drawing, and
 * checks that editing the field shows the same name, code and page. The steps come from user.more,
 * a callback that is asked while a command runs: the first one fills in the dialog and keeps its
 * look in chosen, the second only records opened and escapes. Rounds that place nothing are
 * skipped.
 */
#include <random>
#include <regex>
#include <sstream>

#include "host/kxcore/command_line.h"
#include "kxcore/main_frame.h"
#include "kxdb/services.h"
#include "platform/controls/control.h"
#include "platform/dialogs/template.h"
#include "platform/machine/machine.h"
#include "platform/machine/windows.h"
#include "platform/user/steps.h"
#include "tests/support/command_test.h"
#include "tests/support/random_numbers.h"
#include "win/controls.h"

namespace {

constexpr int kNames = 40072, kExpression = 40073, kOk = 40075;

class RandomFields : public CommandTest {
 protected:
  // What the user sees of a field in the dialog.
  struct Look {
    std::wstring name;
    std::wstring code;
    std::wstring page;

    friend bool operator==(const Look&, const Look&) = default;
  };

  static bool isFieldDialog(HWND window) {
    return controlOf(window, kNames) && controlOf(window, kExpression);
  }

  // The pages are child dialogs of the dialog, and the one that is visible counts. Null if there
  // is none, which callers have to check.
  static HWND visiblePage(HWND dialog) {
    const Windows& windows = Machine::current().windows;
    for (const HWND child : windows.find(dialog)->children)
      if (windows.find(child)->className == kDialogClass && IsWindowVisible(child)) return child;
    return nullptr;
  }

  static std::wstring textOf(HWND window) { return Machine::current().windows.find(window)->text; }

  // What is chosen. Some values follow the running command, or the file.
  static std::wstring choicesOf(const std::wstring& look) {
    std::wstring part;
    std::wistringstream lines(look);
    for (std::wstring line; std::getline(lines, line);) {
      // A line that starts with one of these three control numbers is left out, and so is one that
      // ends with (disabled), as neither has to be the same after reopening.
      const bool isValue =
          line.starts_with(L"  40092: ") || line.starts_with(L"  40114: ") || line.starts_with(L"  40155: ");
      if (!isValue && !line.ends_with(L" (disabled)")) part += line + L"\n";
    }
    return part;
  }

  static Look lookOf(HWND dialog) {
    const HWND names = controlOf(dialog, kNames);
    const WPARAM selected = static_cast<WPARAM>(SendMessageW(names, LB_GETCURSEL, 0, 0));
    // LB_GETTEXTLEN leaves out the closing null, which LB_GETTEXT then writes over the string's
    // own terminator.
    std::wstring name(static_cast<std::size_t>(SendMessageW(names, LB_GETTEXTLEN, selected, 0)), L'\0');
    SendMessageW(names, LB_GETTEXT, selected, reinterpret_cast<LPARAM>(name.data()));
    const HWND page = visiblePage(dialog);
    // The numbers of objects are others in each session.
    static const std::wregex number(L"ObjId [0-9]+");
    const std::wstring code = std::regex_replace(textOf(controlOf(dialog, kExpression)), number, L"ObjId");
    return {name, code, page ? choicesOf(dialogLook(page)) : L""};
  }

  // Both bounds are included, so any(4) gives 0 to 3. The count has to be at least 1.
  int any(int count) { return std::uniform_int_distribution(0, count - 1)(random_); }

  // A selection set by message doesn't notify the parent, so WM_COMMAND is sent by hand. Without
  // it the dialog would not react to the choice. An empty list is left alone, since any() can't
  // draw from nothing.
  void choose(HWND control, UINT countMessage, UINT selectMessage, int notice) {
    const int count = static_cast<int>(SendMessageW(control, countMessage, 0, 0));
    if (count == 0) return;
    SendMessageW(control, selectMessage, static_cast<WPARAM>(any(count)), 0);
    SendMessageW(GetParent(control), WM_COMMAND, MAKEWPARAM(GetDlgCtrlID(control), notice),
                 reinterpret_cast<LPARAM>(control));
  }

  // Something that can be chosen on the page.
  void chooseAnything(HWND page) {
    const std::vector<HWND> controls = controlsOf(page);
    const HWND control = controls[any(static_cast<int>(controls.size()))];
    // A hidden or disabled control is passed over without another draw, so some of the tries
    // change nothing.
    if (!IsWindowVisible(control) || !IsWindowEnabled(control)) return;
    SetFocus(control);
    const auto window = Machine::current().windows.find(control);
    // These low style bits mean a button type for buttons alone, so they are compared only after
    // the class name has matched.
    const DWORD type = window->style & BS_TYPEMASK;
    if (window->className == L"ListBox")
      choose(control, LB_GETCOUNT, LB_SETCURSEL, LBN_SELCHANGE);
    else if (window->className == L"ComboBox")
      choose(control, CB_GETCOUNT, CB_SETCURSEL, CBN_SELCHANGE);
    else if (window->className == L"Button" && (type == BS_AUTOCHECKBOX || type == BS_AUTORADIOBUTTON))
      window->control->action(L"click", L"")();
    else if (window->className == L"Edit" && !(window->style & ES_READONLY))
      window->control->action(L"set", std::vector{L"$(+,1,2)", L"2\" pipe", L"a#b", L"100%"}[any(4)])();
  }

  // Leaves whatever is open, and places what was chosen.
  std::wstring goOn(HWND window) {
    return IsWindow(window) && window != kdsw_kstxMainWnd() ? L"!esc" : L"10,10";
  }

  RandomNumbers random_;
};

TEST_F(RandomFields, OpenFromTheirFilesAsTheyWereChosen) {
  int compared = 0;
  for (int round = 0; round < 60; ++round) {
    type({L"new"});
    std::optional<Look> chosen, opened;
    // Gives the next step while the field command runs. The dialog is filled in just once: as soon
    // as chosen is set, any further question goes to goOn(), which escapes from a window or gives
    // a point.
    host.machine.user.more = [&]() -> std::optional<std::wstring> {
      if (!host.commandLine.isCommandActive()) return std::nullopt;
      const HWND dialog = GetActiveWindow();
      if (!isFieldDialog(dialog) || chosen) return goOn(dialog);
      choose(controlOf(dialog, 40071), CB_GETCOUNT, CB_SETCURSEL, CBN_SELCHANGE);
      choose(controlOf(dialog, kNames), LB_GETCOUNT, LB_SETCURSEL, LBN_SELCHANGE);
      // The visible page is looked up before each try, so that a choice that brings up another
      // page is followed.
      for (int i = 0; i < 8; ++i)
        if (const HWND page = visiblePage(dialog)) chooseAnything(page);
      // Taken before OK is clicked, since the dialog can't be read once it has closed.
      chosen = lookOf(dialog);
      return L"!click " + std::to_wstring(kOk);
    };
    type({L"field"});
    // The callback holds references to this round's chosen, and it must not answer the commands
    // that save and open the file.
    host.machine.user.more = nullptr;
    if (newest().isNull()) continue;  // nothing that could be placed
    const std::wstring file = L"field" + std::to_wstring(round);
    // Round 7 saves as field7 and opens field7.dwg, so no round meets the file of another.
    type({L"qsave", file.c_str(), L"!click ok", L"close", L"open", (file + L".dwg").c_str(), L"!click ok"});

    host.machine.user.more = [&]() -> std::optional<std::wstring> {
      if (!host.commandLine.isCommandActive()) return std::nullopt;
      const HWND dialog = GetActiveWindow();
      if (isFieldDialog(dialog)) opened = lookOf(dialog);
      return L"!esc";
    };
    // Home and shift+right select the first thing in the text, which is the field, and ctrl+f
    // opens the dialog on it.
    type({L"ddedit", L"last", L"!key home", L"!key shift+right", L"!key ctrl+f"});
    host.machine.user.more = nullptr;
    // Has to stop the test, as opened is read in the lines below.
    ASSERT_TRUE(opened) << text::toUtf8(chosen->code) << text::toUtf8(shown());
    EXPECT_EQ(opened->name, chosen->name) << text::toUtf8(chosen->code);
    EXPECT_EQ(opened->page, chosen->page) << text::toUtf8(chosen->code);
    EXPECT_EQ(opened->code, chosen->code);
    ++compared;
  }
  // Fails if every round was skipped, which would otherwise pass without having compared anything.
  EXPECT_GT(compared, 0);
}

}  // namespace
