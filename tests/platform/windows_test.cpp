#include <algorithm>
#include <atomic>
#include <string>

#include "afx/menu.h"
#include "kxcore/main_thread.h"
#include "platform/machine/faults.h"
#include "platform/machine/ledger.h"
#include "platform/machine/machine.h"
#include "platform/machine/menus.h"
#include "platform/machine/modules.h"
#include "platform/machine/pump.h"
#include "platform/machine/windows.h"
#include "strings/format.h"
#include "tests/support/host_test.h"
#include "tests/support/plain_wait.h"
#include "win/accelerators.h"
#include "win/keys.h"
#include "win/menus.h"
#include "win/threads.h"
#include "win/time.h"

namespace {

std::wstring seen;

const wchar_t* name(UINT message) {
  static const std::map<UINT, const wchar_t*> names = {
      {WM_DESTROY, L"destroy"},     {WM_NCDESTROY, L"gone"},      {WM_SETFOCUS, L"focus"},
      {WM_KILLFOCUS, L"blur"},      {WM_KEYDOWN, L"down"},        {WM_KEYUP, L"up"},
      {WM_CHAR, L"char"},           {WM_SYSKEYDOWN, L"alt-down"}, {WM_SYSKEYUP, L"alt-up"},
      {WM_SYSCHAR, L"alt-char"},    {WM_TIMER, L"timer"},         {WM_MOUSEMOVE, L"move"},
      {WM_LBUTTONDOWN, L"press"},   {WM_LBUTTONUP, L"release"},   {WM_LBUTTONDBLCLK, L"dblclick"},
      {WM_MBUTTONDOWN, L"mpress"},  {WM_MBUTTONUP, L"mrelease"},  {WM_MOUSEWHEEL, L"wheel"},
      {WM_CAPTURECHANGED, L"lost"}, {WM_COMMAND, L"command"},     {WM_USER, L"user"}};
  const auto found = names.find(message);
  return found == names.end() ? nullptr : found->second;
}

// Writes "window:message wParam" down.
LRESULT write(HWND window, UINT message, WPARAM wParam, LPARAM lParam) {
  const bool isMouse = message >= WM_MOUSEMOVE && message <= WM_MOUSEWHEEL;
  if (name(message)) seen += text::format(L"%d:%s", GetDlgCtrlID(window), name(message));
  if (isMouse) seen += text::format(L" %d,%d", GET_X_LPARAM(lParam), GET_Y_LPARAM(lParam));
  const bool namesWindow = message == WM_SETFOCUS || message == WM_KILLFOCUS;
  const WPARAM told =
      namesWindow ? static_cast<WPARAM>(GetDlgCtrlID(reinterpret_cast<HWND>(wParam))) : wParam;
  if (name(message)) seen += text::format(L" %x|", told & 0xFFFFFFFF);
  return DefWindowProcW(window, message, wParam, lParam);
}

class WindowsTest : public HostTest {
 protected:
  HWND create(int id, HWND parent, const RECT& place = {}) {
    const DWORD style = WS_VISIBLE | (parent ? WS_CHILD : 0);
    return machine.windows.create(
        {.parent = parent, .style = style, .id = id, .place = place, .procedure = write});
  }

  // What the windows saw of the steps.
  std::wstring after(std::initializer_list<const wchar_t*> steps) {
    seen.clear();
    user(steps);
    user({L"end"});
    awaitTypedLine();
    return seen;
  }

  Machine& machine = host.machine;
  HWND frame = machine.windows.main = create(1, nullptr, {100, 100, 300, 300});
  HWND view = create(2, frame, {10, 20, 110, 120});
};

TEST_F(WindowsTest, KeysGoToTheFocusAndGiveCharacters) {
  EXPECT_EQ(after({L"!key a"}), L"1:down 41|1:char 61|1:up 41|");
  SetFocus(view);
  EXPECT_EQ(after({L"!key shift+2"}), L"2:down 10|2:down 32|2:char 40|2:up 32|2:up 10|");
  EXPECT_EQ(after({L"!key ctrl+home"}), L"2:down 11|2:down 24|2:up 24|2:up 11|");
  EXPECT_EQ(after({L"!key alt+ENTER"}), L"2:alt-down 12|2:alt-down d|2:alt-char d|2:alt-up d|2:alt-up 12|");
  EXPECT_EQ(after({L"!key 46"}), L"2:down 2e|2:up 2e|");
  after({L"!key nosuch"});
  EXPECT_TRUE(machine.faults.take(L"the test was given the step \"!key nosuch\""));
}

TEST_F(WindowsTest, TheMouseGoesToWhoCapturedIt) {
  EXPECT_EQ(after({L"!press 5 6"}), L"1:move 5,6 0|1:press 5,6 1|");
  SetCapture(view);
  machine.windows.stage = view;
  EXPECT_EQ(after({L"!move -1 7", L"!release -1 7"}), L"2:move -1,7 1|2:release -1,7 0|");
  POINT cursor;
  GetCursorPos(&cursor);
  EXPECT_EQ(cursor.x, 109);
  EXPECT_EQ(cursor.y, 127);
  EXPECT_EQ(after({L"!mpress -1 7", L"!mrelease -1 7"}), L"2:mpress -1,7 10|2:mrelease -1,7 0|");
  EXPECT_EQ(after({L"!wheel -1"}), L"2:wheel 109,127 ff880000|");
  EXPECT_EQ(after({L"!dblclick shift+-1 7"}),
            L"1:down 10|2:press -1,7 5|2:release -1,7 4|2:dblclick -1,7 5|2:release -1,7 4|1:up 10|");
  DestroyWindow(view);
  EXPECT_EQ(machine.ledger.count(L"mouse capture"), 0);
}

TEST_F(WindowsTest, TheMouseGoesToTheFrontWindowUnderIt) {
  SetFocus(frame);
  const HWND other = create(3, frame, {50, 20, 150, 120});
  EXPECT_EQ(after({L"!move 60 30"}), L"2:move 50,10 0|");
  BringWindowToTop(other);
  EXPECT_EQ(after({L"!drag 60 30 20 30"}),
            L"3:move 10,10 0|3:press 10,10 1|2:move 10,10 1|2:release 10,10 0|");
  ShowWindow(view, SW_HIDE);
  EXPECT_EQ(after({L"!wheel 1"}), L"1:wheel 120,130 780000|");
  EXPECT_EQ(after({L"!press 900 900"}), L"") << "nothing lies there";
}

TEST_F(WindowsTest, TypedTextComesAsKeysAndCharacters) {
  EXPECT_EQ(after({L"!type a%线"}),
            L"1:down 41|1:char 61|1:up 41|1:down 10|1:down 35|1:char 25|1:up 35|1:up 10|1:down e7|1:char "
            L"7ebf|1:up e7|");
}

TEST_F(WindowsTest, ALongLineComesWhole) {
  const std::wstring letters(40'000, L'a');
  const std::wstring all = after({(L"!type " + letters).c_str()});
  EXPECT_EQ(std::count(all.begin(), all.end(), L'|'), 3 * 40'000);
}

TEST_F(WindowsTest, BelongToTheProgramThatTakesThemOver) {
  CWnd own;
  const void* functions = *reinterpret_cast<const void* const*>(&own);
  Ledger::Program* program =
      machine.ledger.add({functions, static_cast<const char*>(functions) + sizeof functions});
  EXPECT_TRUE(own.SubclassWindow(view));
  EXPECT_EQ(program->look(), L"1 window taken over");
  DestroyWindow(view);
  EXPECT_EQ(program->look(), L"");
  EXPECT_EQ(machine.ledger.count(L"window"), 1);
  machine.ledger.remove(program);
}

TEST_F(WindowsTest, TimersFallDueInOrderAfterPostedMessages) {
  SetTimer(view, 3, 30, nullptr);
  SetTimer(frame, 2, 20, nullptr);
  PostMessageW(frame, WM_USER, 0, 0);
  EXPECT_EQ(after({L"!wait 60"}), L"1:user 0|1:timer 2|2:timer 3|1:timer 2|2:timer 3|1:timer 2|");
  EXPECT_EQ(GetTickCount(), 60u);
  Sleep(100);
  EXPECT_EQ(after({}), L"1:timer 2|2:timer 3|");
  EXPECT_TRUE(KillTimer(frame, 2));
  DestroyWindow(view);
  EXPECT_EQ(after({L"!wait 60"}), L"");
  EXPECT_EQ(machine.ledger.heldSince({}), L"1 window");
}

TEST_F(WindowsTest, ATimerWithoutMessagesTicksUntilItIsKilled) {
  const auto send = [](UINT, UINT, std::uintptr_t user, std::uintptr_t, std::uintptr_t) {
    SendMessageW(reinterpret_cast<HWND>(user), WM_USER, 7, 0);
  };
  const UINT id = timeSetEvent(33, 1, send, reinterpret_cast<std::uintptr_t>(view), TIME_PERIODIC);
  EXPECT_EQ(after({L"!wait 100"}), L"2:user 7|2:user 7|2:user 7|");
  timeKillEvent(id);
  EXPECT_EQ(after({L"!wait 100"}), L"");
}

TEST_F(WindowsTest, AMenuIsChosenFromOrLeft) {
  const HMENU menu = CreatePopupMenu(), more = CreatePopupMenu();
  AppendMenuW(menu, MF_STRING | MF_CHECKED, 5, L"Pan");
  AppendMenuW(menu, MF_STRING | MF_GRAYED, 6, L"Orbit");
  AppendMenuW(menu, MF_POPUP, reinterpret_cast<std::uintptr_t>(more), L"More");
  AppendMenuW(more, MF_STRING, 8, L"Exit");
  user({L"!click 8", L"!esc", L"!click 6"});
  EXPECT_EQ(TrackPopupMenu(menu, 0, 0), 8);
  EXPECT_EQ(TrackPopupMenu(menu, 0, 0), 0);
  EXPECT_EQ(shown().substr(0, shown().size() / 2),
            L"  5: Pan (checked)\n  6: Orbit (disabled)\n  More:\n    8: Exit\n");
  EXPECT_EQ(TrackPopupMenu(menu, 0, 0), 0);
  EXPECT_TRUE(machine.faults.take(L"!click 6"));
  DestroyMenu(menu);
  EXPECT_EQ(machine.ledger.count(L"menu"), 0);
}

TEST_F(WindowsTest, AMenuCanBeChanged) {
  CMenu menu;
  menu.CreatePopupMenu();
  const HMENU more = CreatePopupMenu(), gone = CreatePopupMenu();
  for (const UINT id : {11, 12, 13}) AppendMenuW(more, MF_STRING, id, std::to_wstring(id).c_str());
  menu.AppendMenu(MF_POPUP, reinterpret_cast<std::uintptr_t>(more), L"More");
  menu.AppendMenu(MF_POPUP, reinterpret_cast<std::uintptr_t>(gone), L"Gone");
  EXPECT_TRUE(menu.InsertMenu(0, MF_BYPOSITION, 5, L"Pan"));
  EXPECT_TRUE(menu.InsertMenu(12, MF_BYCOMMAND | MF_SEPARATOR));
  EXPECT_FALSE(menu.InsertMenu(99, MF_BYCOMMAND, 6, L"Nowhere"));
  EXPECT_TRUE(menu.DeleteMenu(2, MF_BYPOSITION));
  EXPECT_TRUE(menu.ModifyMenu(5, MF_BYCOMMAND, 7, L"Zoom"));
  EXPECT_EQ(menu.EnableMenuItem(7, MF_GRAYED), 0u);
  EXPECT_EQ(menu.EnableMenuItem(7, MF_ENABLED), MF_GRAYED);
  EXPECT_EQ(menu.EnableMenuItem(5, MF_GRAYED), ~0u);
  EXPECT_EQ(menu.CheckMenuItem(7, MF_CHECKED), MF_UNCHECKED);
  for (const UINT id : {11, 13}) EXPECT_TRUE(menu.CheckMenuRadioItem(11, 13, id, MF_BYCOMMAND));
  EXPECT_EQ(machine.menus.look(menu.m_hMenu),
            L"  7: Zoom (checked)\n  More:\n    11: 11\n    --\n    12: 12\n    13: 13 (marked)\n");
  EXPECT_EQ(GetSubMenu(menu.m_hMenu, 1), more);
  EXPECT_EQ(GetSubMenu(menu.m_hMenu, 0), nullptr);
  EXPECT_EQ(menu.GetMenuItemCount(), 2);
  EXPECT_EQ(menu.GetMenuItemID(0), 7u);
  EXPECT_EQ(menu.GetMenuItemID(1), ~0u);
  wchar_t text[3];
  EXPECT_EQ(GetMenuStringW(menu.m_hMenu, 0, text, 3, MF_BYPOSITION), 2);
  EXPECT_STREQ(text, L"Zo");
  menu.DestroyMenu();
  EXPECT_EQ(machine.ledger.count(L"menu"), 0);
}

TEST_F(WindowsTest, ADestroyedWindowTakesItsChildrenAndGivesTheFocusBack) {
  const HWND inner = create(3, view);
  SetFocus(frame);
  SetFocus(inner);
  seen.clear();
  DestroyWindow(view);
  EXPECT_EQ(seen, L"3:blur 1|1:focus 3|2:destroy 0|3:destroy 0|3:gone 0|2:gone 0|");
  EXPECT_EQ(GetFocus(), frame);
  EXPECT_FALSE(IsWindow(inner));
  EXPECT_EQ(GetDlgItem(frame, 2), nullptr);
  EXPECT_FALSE(PostMessageW(inner, WM_USER, 0, 0));
}

TEST_F(WindowsTest, AnAcceleratorSendsItsCommandForExactlyItsKeys) {
  const HMODULE module = moduleHandle(L"keys");
  machine.modules[L"keys"].accelerators[7] = {{{FVIRTKEY | FCONTROL, 'B', 500}}};
  static HACCEL table;
  table = LoadAcceleratorsW(module, 7);
  EXPECT_EQ(LoadAcceleratorsW(module, 8), nullptr);
  machine.pump.hooks.add(
      [](MSG* message) { return TranslateAcceleratorW(message->hwnd, table, message) != 0; });
  EXPECT_EQ(after({L"!key ctrl+b"}), L"1:down 11|1:command 101f4|1:up 42|1:up 11|");
  EXPECT_EQ(after({L"!key b"}), L"1:down 42|1:char 62|1:up 42|");
  EXPECT_TRUE(DestroyAcceleratorTable(table));
  EXPECT_EQ(machine.ledger.count(L"accelerator table"), 0);
}

TEST_F(WindowsTest, PeekingFindsAndRemovesOneWindowsMessages) {
  MSG message;
  PostMessageW(frame, WM_USER, 1, 0);
  PostMessageW(view, WM_USER + 1, 2, 0);
  EXPECT_FALSE(PeekMessageW(&message, view, WM_USER, WM_USER, PM_REMOVE));
  EXPECT_TRUE(PeekMessageW(&message, view, 0, 0, PM_NOREMOVE));
  EXPECT_TRUE(PeekMessageW(&message, view, WM_USER + 1, WM_USER + 1, PM_REMOVE | PM_NOYIELD));
  EXPECT_EQ(message.wParam, 2u);
  PostQuitMessage(4);
  EXPECT_TRUE(PeekMessageW(&message, view, WM_USER, WM_USER, PM_REMOVE));
  EXPECT_EQ(message.message, WM_QUIT);
  EXPECT_FALSE(PeekMessageW(&message, view, WM_USER, WM_USER, PM_REMOVE));
  EXPECT_EQ(after({}), L"1:user 1|");
}

TEST_F(WindowsTest, WhoIsAboutToLoseTheFocusOrHasTheMouseTellsTheHooksToo) {
  static std::wstring hooked;
  hooked.clear();
  machine.pump.hooks.add([](MSG* message) {
    if (message->message == WM_KILLFOCUS || message->message == WM_SETCURSOR)
      hooked += text::format(L"%d:%x|", GetDlgCtrlID(message->hwnd), message->message);
    return message->message == WM_KILLFOCUS;
  });
  SetFocus(view);
  EXPECT_EQ(after({L"!move 20 30"}), L"2:move 10,10 0|");
  SetFocus(frame);
  EXPECT_EQ(hooked, L"2:20|2:8|");
}

TEST_F(WindowsTest, AClickActivatesTheWindowUnderItUnlessThatRefuses) {
  const auto tool = [&](WNDPROC procedure, int left) {
    return machine.windows.create(
        {.style = WS_VISIBLE, .place = {left, 0, left + 9, 9}, .procedure = procedure});
  };
  const HWND shy = tool([](HWND, UINT message, WPARAM,
                           LPARAM) { return message == WM_MOUSEACTIVATE ? MA_NOACTIVATE : LRESULT{}; },
                        10);
  const HWND plain = tool(DefWindowProcW, 30);
  SetFocus(view);
  after({L"!press -88 -98"});
  EXPECT_EQ(GetFocus(), view);
  after({L"!press -68 -98"});
  EXPECT_EQ(GetFocus(), plain);
  DestroyWindow(shy);
}

TEST_F(WindowsTest, OtherThreadsPostAndSendWhileTheUserIsAwaited) {
  constexpr int kThreads = 4, kEach = 2000;
  static HWND target;
  static std::atomic<int> answered;
  static int handled;
  answered = handled = 0;
  target = machine.windows.create({.procedure = [](HWND, UINT message, WPARAM, LPARAM) -> LRESULT {
    if (message == WM_USER) ++handled;
    return 7;
  }});
  std::vector<HANDLE> threads;
  for (int i = 0; i < kThreads; ++i)
    threads.push_back(CreateThread(
        [](void*) -> DWORD {
          for (int j = 0; j < kEach; ++j) PostMessageW(target, WM_USER, 0, 0);
          answered += static_cast<int>(SendMessageW(target, WM_USER, 0, 0));
          kxExecuteMainThreadAction([](void*) { ++handled; }, nullptr, false);
          return 0;
        },
        nullptr));
  PlainWait threadsEnd([] { return handled == kThreads * (kEach + 2); });
  machine.pump.await(threadsEnd);
  EXPECT_EQ(answered, 7 * kThreads);
  for (const HANDLE thread : threads) {
    EXPECT_EQ(WaitForSingleObject(thread, INFINITE), WAIT_OBJECT_0);
    EXPECT_TRUE(CloseHandle(thread));
  }
}

}  // namespace
