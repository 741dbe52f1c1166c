/*
 * Drives a tool bar with a drop-down list in it and records what its parent window hears. Steps
 * given as text, or keys, go into the host's machine, and the pump then delivers the messages. The
 * window's handlers append each one to the shared string seen, which after and afterKeys clear
 * first and return.
 */
#include "afx/tool_bar.h"
#include "afx/controls.h"
#include "platform/dialogs/template.h"
#include "platform/machine/machine.h"
#include "platform/machine/pump.h"
#include "platform/user/input.h"
#include "platform/user/steps.h"
#include "tests/support/host_test.h"
#include "win/drop_list.h"
#include "win/keys.h"

namespace {

// The ids run on from 20, so the steps below name them by number: 21 and 22 are the group, 23 the
// menu, 24 the list and 25 the last button.
enum Id : int { kBar = 10, kBold = 20, kLeft, kRight, kMenu, kList, kOk };

std::wstring seen;

class Window : public CWnd {
 public:
  Window() {
    // For the separator the first number is its width, 60, which makes room for the list. The last
    // button has no state flags, so it is disabled and a click on it is refused.
    const TBBUTTON buttons[] = {
        {0, kBold, TBSTATE_ENABLED, BTNS_CHECK},         {60, kList, TBSTATE_ENABLED, BTNS_SEP},
        {1, kLeft, TBSTATE_ENABLED, BTNS_CHECKGROUP},    {2, kRight, TBSTATE_ENABLED, BTNS_CHECKGROUP},
        {3, kMenu, TBSTATE_ENABLED, BTNS_WHOLEDROPDOWN}, {4, kOk, 0, BTNS_BUTTON}};
    Create(L"Window", L"Tools", WS_POPUP | WS_VISIBLE, {100, 100, 400, 140}, nullptr, 0);
    bar.Create(this, WS_CHILD | WS_VISIBLE, kBar);
    bar.MoveWindow(CRect(0, 0, 300, 22));
    bar.AddButtons(buttons);
    bar.SetButtonText(0, L"Bold\nMakes text bold");
    CRect place;
    // The list is a child of the bar and lies exactly over the separator that has the same id.
    bar.GetItemRect(bar.CommandToIndex(kList), &place);
    list.Create(L"ComboBox", L"", WS_CHILD | WS_VISIBLE | CBS_DROPDOWNLIST, place, &bar, kList);
    for (const wchar_t* entry : {L"a", L"b", L"c"}) list.AddString(entry);
    list.SetCurSel(0);
  }

  CToolBar bar;
  CComboBox list;

 protected:
  BOOL OnCommand(WPARAM wParam, LPARAM) override {
    // The low word is the id and the high word the notification code, 0 for a button.
    seen += text::format(L"%d:%d|", LOWORD(wParam), HIWORD(wParam));
    return TRUE;
  }
  BOOL OnNotify(WPARAM, LPARAM lParam, LRESULT*) override {
    seen += text::format(L"menu %d|", reinterpret_cast<const NMTOOLBAR*>(lParam)->iItem);
    return TRUE;
  }
};

class ToolBars : public HostTest {
 protected:
  // What the bar's parent hears of the steps.
  std::wstring after(std::initializer_list<const wchar_t*> steps) {
    seen.clear();
    for (const wchar_t* step : steps) {
      const auto action = dialogAction(window.m_hWnd, Step::parse(step));
      action ? action() : void(seen += L"refused|");
      // Each step is handled completely before the next is looked up, as that may depend on the
      // new state.
      host.machine.pump.run();
    }
    return seen;
  }
  std::wstring afterKeys(std::initializer_list<int> keys) {
    seen.clear();
    // Here all the keys are queued first and then delivered in one run.
    for (const int key : keys) host.machine.input.key(key);
    host.machine.pump.run();
    return seen;
  }

  Window window;
};

TEST_F(ToolBars, TellOfTheirButtonsAndOfWhatStandsAmongThem) {
  // The buttons 21 and 22 release each other: 22 is pressed first, so 21 is the one left down.
  EXPECT_EQ(after({L"!click 20", L"!click 22", L"!click 21", L"!click 23", L"!click 25"}),
            L"20:0|22:0|21:0|menu 23|refused|");
  EXPECT_TRUE(window.bar.IsButtonChecked(kBold) && window.bar.IsButtonChecked(kLeft));
  EXPECT_FALSE(window.bar.IsButtonChecked(kRight));
  // The second click lifts Bold again. The list reports focus 3, drop 7, accepted 9, change 1 and
  // close 8.
  EXPECT_EQ(after({L"!click 20", L"!set 24 b"}), L"20:0|24:3|24:7|24:9|24:1|24:8|");
  EXPECT_FALSE(window.bar.IsButtonChecked(kBold));
  EXPECT_NE(dialogLook(window.m_hWnd).find(L"20 [ ] Bold | 21 [x]"), std::wstring::npos);
  EXPECT_NE(dialogLook(window.m_hWnd).find(L"24: \"b\" of [a, b, c]"), std::wstring::npos);
}

TEST_F(ToolBars, KeysWorkAListThatIsOpen) {
  EXPECT_EQ(after({L"!click 24 5 5"}), L"24:3|24:7|");
  EXPECT_TRUE(window.list.SendMessage(CB_GETDROPPEDSTATE));
  EXPECT_EQ(afterKeys({VK_DOWN, VK_RETURN}), L"24:1|24:9|24:8|");
  EXPECT_EQ(window.list.GetCurSel(), 1);
  after({L"!click 24 5 5"});
  // Down reports a change to the third entry, but Escape cancels with 10 and brings back the
  // second.
  EXPECT_EQ(afterKeys({VK_DOWN, VK_ESCAPE}), L"24:1|24:10|24:8|");
  EXPECT_EQ(window.list.GetCurSel(), 1);
}

}  // namespace
