/*
 * Runs a modal dialog on scripted user steps and checks what reaches its members, the transcript
 * and the list of faults. The fixture puts the template into the "resources" module and makes a
 * main window; run() queues the steps, calls DoModal and then checks that the main window has the
 * focus again and is enabled. The dialog's handlers add words to one string, so a test can compare
 * the order in which they were called. Two tests do without this dialog: one opens a message box
 * above a tool window, the other types into an edit of its own.
 */
#include "afx/dialog.h"
#include "afx/controls.h"
#include "afx/data_exchange.h"
#include "platform/machine/faults.h"
#include "platform/machine/ledger.h"
#include "platform/machine/machine.h"
#include "platform/machine/modules.h"
#include "platform/machine/pump.h"
#include "platform/machine/transcript.h"
#include "platform/machine/windows.h"
#include "platform/user/user.h"
#include "tests/support/host_test.h"
#include "tests/support/plain_wait.h"
#include "win/dialog.h"

namespace {

// The steps name controls by number, so the order counts here: kName is 10, kCount 11, kMask 12,
// kLeft 13, kRight 14, kLayers 15, kApply 16 and kHidden 17.
enum Id { kDialog = 500, kName = 10, kCount, kMask, kLeft, kRight, kLayers, kApply, kHidden };

// WS_GROUP at kLeft starts the radio group and at kLayers ends it, so the group is Left and Right.
// The WS_VISIBLE given for kHidden turns it off: the printed dialog leaves it out and a click on
// 17 is refused.
const DialogTemplate kTemplate{L"Layer",
                               {{kNoId, ControlKind::Label, L"Name"},
                                {kName, ControlKind::Edit},
                                {kCount, ControlKind::Edit},
                                {kMask, ControlKind::Check, L"Mask"},
                                {kLeft, ControlKind::Radio, L"Left", WS_GROUP},
                                {kRight, ControlKind::Radio, L"Right"},
                                {kLayers, ControlKind::List, L"", WS_GROUP},
                                {kApply, ControlKind::Push, L"Apply", WS_DISABLED},
                                {kHidden, ControlKind::Push, L"Hidden", WS_VISIBLE},
                                {IDOK, ControlKind::DefaultPush, L"OK"},
                                {IDCANCEL, ControlKind::Push, L"Cancel"}}};

class LayerDialog : public CDialog {
 public:
  LayerDialog() : CDialog(kDialog) {}

  CString name = L"0";
  int count = 3;
  int mask = 0;
  int side = 1;
  int layer = 0;
  std::wstring seen;

 protected:
  BOOL OnInitDialog() override {
    // The list needs its entries before the base class runs, because that fills the controls
    // through DoDataExchange and selects entry 0 from the member layer.
    layers_.SubclassDlgItem(kLayers, this);
    for (const wchar_t* entry : {L"Walls", L"Doors"}) layers_.AddString(entry);
    return CDialog::OnInitDialog();
  }

  void DoDataExchange(CDataExchange* exchange) override {
    DDX_Text(exchange, kName, name);
    DDX_Text(exchange, kCount, count);
    DDX_Check(exchange, kMask, mask);
    // Only the first button of the group is named; side is the place within the group, so 1 means
    // Right and 0 means Left.
    DDX_Radio(exchange, kLeft, side);
    DDX_LBIndex(exchange, kLayers, layer);
  }

  void onName() {
    seen += L"name ";
    // Apply starts disabled, so a test has to change the name before it can click 16.
    GetDlgItem(kApply)->EnableWindow();
  }
  void onNameLeft() { seen += L"left "; }
  void onMask() { seen += L"mask "; }
  void onLayer() { seen += L"layer "; }
  void onOpen() { EndDialog(kLayers); }
  // The second button, No, is the default, so an empty step answers IDNO. The answer becomes the
  // result of the dialog itself.
  void onApply() { EndDialog(MessageBoxW(m_hWnd, L"Apply?", L"Sure", MB_YESNO | MB_DEFBUTTON2)); }
  void OnDestroy() {
    seen += L"gone";
    CDialog::OnDestroy();
  }

  DECLARE_MESSAGE_MAP()

 private:
  CListBox layers_;
};

BEGIN_MESSAGE_MAP(LayerDialog, CDialog)
ON_EN_CHANGE(kName, &LayerDialog::onName)
ON_EN_KILLFOCUS(kName, &LayerDialog::onNameLeft)
ON_BN_CLICKED(kMask, &LayerDialog::onMask)
ON_LBN_SELCHANGE(kLayers, &LayerDialog::onLayer)
ON_LBN_DBLCLK(kLayers, &LayerDialog::onOpen)
ON_BN_CLICKED(kApply, &LayerDialog::onApply)
ON_WM_DESTROY()
END_MESSAGE_MAP()

class DialogTest : public HostTest {
 protected:
  void SetUp() override {
    machine.modules[L"resources"].dialogs[kDialog] = kTemplate;
    machine.windows.main = machine.windows.create({.style = WS_VISIBLE});
    SetFocus(machine.windows.main);
  }

  // Besides the result this checks that no step was left over and that the main window is the one
  // thing still held, so the dialog's own windows are gone. The dialog object is used again by a
  // second call, with its members and seen as they were.
  std::intptr_t run(std::initializer_list<const wchar_t*> steps) {
    user(steps);
    const std::intptr_t result = dialog.DoModal();
    EXPECT_FALSE(machine.user.next());
    EXPECT_EQ(machine.ledger.heldSince({}), L"1 window");
    EXPECT_EQ(GetFocus(), machine.windows.main);
    EXPECT_TRUE(IsWindowEnabled(machine.windows.main));
    return result;
  }

  Machine& machine = host.machine;
  LayerDialog dialog;
};

TEST_F(DialogTest, TakesWhatTheUserEnters) {
  // Plain text goes to the name, which has the focus at first, and the empty step presses OK.
  // "doors" finds the entry Doors at index 1 in spite of its case. Edits of 11 and clicks on 13
  // add nothing to seen, as the map has no entries for them.
  EXPECT_EQ(run({L"A 1", L"!set 11 -7", L"!click 12", L"!click 13", L"!set 15 doors", L""}), IDOK);
  EXPECT_EQ(dialog.name, L"A 1");
  EXPECT_EQ(dialog.count, -7);
  EXPECT_EQ(dialog.mask, 1);
  EXPECT_EQ(dialog.side, 0);
  EXPECT_EQ(dialog.layer, 1);
  // Filling the controls at the start told nobody of a change.
  EXPECT_EQ(dialog.seen, L"name left mask layer gone");
}

TEST_F(DialogTest, CancelLeavesTheMembersAlone) {
  EXPECT_EQ(run({L"!set 10 A", L"!esc"}), IDCANCEL);
  EXPECT_EQ(dialog.name, L"0");
}

TEST_F(DialogTest, ShowsItselfAtFirstAndWhenItHasChanged) {
  // Moving the focus prints nothing; setting the mask prints the dialog a second time.
  run({L"!focus 11", L"!set 12 1", L"!click cancel"});
  const std::wstring first =
      L"Layer\n  Name\n  10: \"0\"\n  11: \"3\"\n  12: [ ] Mask\n  13: [ ] Left\n  14: [x] Right\n"
      L"  15: 2 entries\n    > Walls\n    - Doors\n  16: Apply (disabled)\n  ok: OK\n  cancel: Cancel\n";
  std::wstring second = first;
  second.replace(second.find(L"[ ] Mask"), 3, L"[x]");
  EXPECT_EQ(machine.transcript.text(Channel::Dialog), first + second);
}

TEST_F(DialogTest, AWrongNumberKeepsItOpenWithTheFocusThere) {
  // The first empty step presses OK, which fails on "1x" and brings up the message; the second
  // closes that. The focus is then in 11 with its text selected, so the key 5 replaces "1x" and
  // the count becomes 5.
  EXPECT_EQ(run({L"!set 11 1x", L"", L"", L"!key 5", L"!click ok"}), IDOK);
  EXPECT_EQ(dialog.count, 5);
  EXPECT_EQ(machine.transcript.text(Channel::MessageBox), L"  请输入一个整数。\n  ok: 确定\n");
}

TEST_F(DialogTest, TabGoesRoundTheControlsThatCanBeUsed) {
  // From the name over the list to the default button, and back again.
  EXPECT_EQ(run({L"!tab", L"!tab", L"!key space", L"!tab", L"!tab", L"!tab", L"!tab", L"!tab", L"!tab",
                 L"!key Q", L"!key shift+tab", L""}),
            IDCANCEL);
  EXPECT_EQ(dialog.seen, L"left mask name left gone");
}

TEST_F(DialogTest, AMessageBoxWaitsAboveIt) {
  // A box with Yes and No has no Cancel, so Esc leaves it open for the click on YES.
  EXPECT_EQ(run({L"!set 10 A", L"!click 16", L"!esc", L"!click YES"}), IDYES);
  EXPECT_EQ(machine.transcript.text(Channel::MessageBox), L"Sure\n  Apply?\n  yes: 是\n  no: 否\n");
  EXPECT_EQ(run({L"!set 10 A", L"!click 16", L""}), IDNO);
  EXPECT_EQ(run({L"!dblclick 15 Doors"}), kLayers);
}

TEST_F(DialogTest, AMessageAboveAToolWindowKeepsTheUserFromTheMainWindowToo) {
  const HWND main = machine.windows.main;
  const HWND tool = machine.windows.create({.parent = main, .style = WS_VISIBLE});
  // This is asked for a step while the box is open, which is the moment at which both windows have
  // to be disabled.
  machine.user.more = [&] {
    EXPECT_FALSE(IsWindowEnabled(tool) || IsWindowEnabled(main));
    return std::optional<std::wstring>(L"!esc");
  };
  EXPECT_EQ(MessageBoxW(tool, L"Found", L"", MB_OK), IDOK);
  EXPECT_TRUE(IsWindowEnabled(tool) && IsWindowEnabled(main));
}

TEST_F(DialogTest, AnEditTakesOnlyWhatItMay) {
  CEdit edit;
  CWnd* frame = CWnd::FromHandle(machine.windows.main);
  ASSERT_TRUE(edit.Create(L"Edit", L"", WS_CHILD | WS_VISIBLE | ES_NUMBER, {}, frame, 20));
  edit.SetFocus();
  edit.SetLimitText(3);
  const auto after = [&](std::initializer_list<const wchar_t*> keys) {
    user(keys);
    awaitTypedLine();
    machine.faults.take(L"the test has no answer");
    CString text;
    edit.GetWindowText(text);
    return text;
  };
  // The x is no digit, backspace takes the 2, and the 5 would be a fourth character: 1, 12, 1, 13,
  // 134.
  EXPECT_EQ(after({L"!key 1", L"!key x", L"!key 2", L"!key backspace", L"!key 3", L"!key 4", L"!key 5"}),
            L"134");
  // The text is at its limit of 3, but the selected 3 makes room for the 6.
  edit.SetSel(1, 2);
  EXPECT_EQ(after({L"!key 6"}), L"164");
  edit.SetReadOnly();
  EXPECT_EQ(after({L"!key backspace"}), L"164");
}

TEST_F(DialogTest, RefusesStepsThatTheUserCannotDo) {
  // In turn: a disabled button, a hidden one, an unknown id, an entry that the list lacks and a
  // state that a check box lacks.
  for (const wchar_t* step : {L"!click 16", L"!click 17", L"!click 99", L"!set 15 Roofs", L"!set 12 2"}) {
    EXPECT_EQ(run({step}), IDCANCEL) << step;
    EXPECT_TRUE(machine.faults.take(std::wstring(L"the dialog \"Layer\" was given the step \"") + step))
        << step;
  }
}

TEST_F(DialogTest, ReportsWhatNoTableNames) {
  // Index 2 is the edit kCount, behind the label and the name, so the exchange looks for 11 in
  // vain.
  machine.modules[L"resources"].dialogs[kDialog].controls.erase(
      machine.modules[L"resources"].dialogs[kDialog].controls.begin() + 2);
  run({L"!esc"});
  EXPECT_TRUE(machine.faults.take(L"\"Layer\" has no control 11"));
  machine.modules[L"resources"].dialogs.clear();
  EXPECT_EQ(run({}), -1);
  EXPECT_TRUE(machine.faults.take(L"there is no dialog template 500"));
}

}  // namespace
