/*
 * Checks which object handles a message and what its handler is given. The handlers of Switch and
 * Panel add their name and values to the shared string seen, each ended by "|", so a test compares
 * the whole sequence at once. A button's click or notice is offered to the Switch first and goes
 * on to the Panel only if the Switch leaves it.
 */
#include "afx/controls.h"
#include "afx/dialog.h"
#include "platform/dialogs/template.h"
#include "platform/machine/machine.h"
#include "platform/machine/modules.h"
#include "platform/user/steps.h"
#include "tests/support/host_test.h"

namespace {

// kOwn is 34, just outside the button range 30 to 33; the range for notices reaches up to kOwn.
enum Id { kDialog = 520, kFirst = 30, kLast = 33, kOwn, kMenuFirst = 40, kMenuLast = 49 };
constexpr UINT kMoved = 0x8001;

std::wstring seen;

template <typename... Values>
void see(const wchar_t* form, const Values&... values) {
  seen += text::format(form, values...) + L"|";
}

// Takes its clicks itself while it is on.
class Switch : public CButton {
 public:
  bool isOn = true;

 protected:
  BOOL onClick() {
    see(L"switch");
    // TRUE ends the search for a handler; FALSE lets the parent have the click as well.
    return isOn;
  }
  void onMoved(NMHDR* notice, LRESULT* result) {
    see(L"moved %d", notice->code & 0xF);
    *result = 5;
  }
  void OnLButtonDown(UINT flags, CPoint at) {
    see(L"press %d at %d,%d", flags, at.x, at.y);
    CButton::OnLButtonDown(flags, at);
  }
  DECLARE_MESSAGE_MAP()
};

BEGIN_MESSAGE_MAP(Switch, CButton)
ON_CONTROL_REFLECT(BN_CLICKED, &Switch::onClick)
ON_NOTIFY_REFLECT(kMoved, &Switch::onMoved)
ON_WM_LBUTTONDOWN()
END_MESSAGE_MAP()

class Panel : public CDialog {
 public:
  using CDialog::CDialog;
  Switch own;

 protected:
  BOOL OnInitDialog() override {
    own.SubclassDlgItem(kOwn, this);
    return CDialog::OnInitDialog();
  }
  void onButton(UINT id) { see(L"button %d", id); }
  void onOwn() { see(L"own"); }
  BOOL onMenu(UINT id) {
    see(L"menu %d", id);
    // For 49 the handler runs but returns FALSE, so the sender gets 0 as if nobody had handled it.
    return id != kMenuLast;
  }
  void onNotice(UINT id, NMHDR* notice, LRESULT* result) {
    see(L"notice %d of %d", notice->code & 0xF, id);
    *result = 7;
  }
  DECLARE_MESSAGE_MAP()
};

BEGIN_MESSAGE_MAP(Panel, CDialog)
ON_CONTROL_RANGE(BN_CLICKED, kFirst, kLast, &Panel::onButton)
ON_BN_CLICKED(kOwn, &Panel::onOwn)
ON_COMMAND_RANGE(kMenuFirst, kMenuLast, &Panel::onMenu)
ON_NOTIFY_RANGE(kMoved, kFirst, kOwn, &Panel::onNotice)
END_MESSAGE_MAP()

class MessageMap : public HostTest {
 protected:
  MessageMap() {
    host.machine.modules[L"resources"].dialogs[kDialog] = {
        L"Panel", {{kFirst, ControlKind::Push}, {kLast, ControlKind::Push}, {kOwn, ControlKind::Push}}};
    panel.Create(kDialog);
    // Creating the panel may already call handlers, so the string is emptied afterwards.
    seen.clear();
  }

  void click(int id) { dialogAction(panel.m_hWnd, {L"click", std::to_wstring(id)})(); }
  LRESULT notify(int id, UINT code) {
    // The notice lives on the stack, which is enough because SendMessage returns only after it has
    // been handled.
    NMHDR notice{GetDlgItem(panel.m_hWnd, id), static_cast<std::uintptr_t>(id), code};
    return panel.SendMessage(WM_NOTIFY, notice.idFrom, reinterpret_cast<LPARAM>(&notice));
  }

  Panel panel;
};

TEST_F(MessageMap, HandlesRangesOfControlsAndOfCommands) {
  click(kFirst);
  click(kLast);
  EXPECT_EQ(panel.SendMessage(WM_COMMAND, kMenuFirst), 1);
  EXPECT_EQ(panel.SendMessage(WM_COMMAND, kMenuLast), 0) << "the handler left it to others";
  EXPECT_EQ(panel.SendMessage(WM_COMMAND, kMenuLast + 1), 0);
  EXPECT_EQ(seen, L"button 30|button 33|menu 40|menu 49|");
}

TEST_F(MessageMap, OffersWhatAControlTellsToItselfFirst) {
  click(kOwn);
  panel.own.isOn = false;
  click(kOwn);
  // The Panel's range covers this id too, but the Switch has answered with 5. The plain button
  // kLast has no handler of its own, so the Panel answers 7; the code kMoved + 1 fits no entry and
  // gives 0.
  EXPECT_EQ(notify(kOwn, kMoved), 5);
  EXPECT_EQ(notify(kLast, kMoved), 7);
  EXPECT_EQ(notify(kLast, kMoved + 1), 0);
  EXPECT_EQ(seen, L"switch|switch|own|moved 1|notice 1 of 33|");
}

TEST_F(MessageMap, GivesAHandlerWhatItsParametersAskFor) {
  // The coordinates are packed as 16-bit halves, so -3 must be unpacked with its sign.
  panel.own.SendMessage(WM_LBUTTONDOWN, 1, MAKELPARAM(-3, 4));
  EXPECT_EQ(seen, L"press 1 at -3,4|");
}

}  // namespace
