/*
 * Tests the common controls by working them as a user would and comparing what the dialog is told
 * with what the user then sees. Panel attaches its members to the controls of a template, and its
 * handlers append one entry per notification to a shared string. The fixture creates the panel
 * with three rows; its helpers run steps and return the entries they caused, or cut one control
 * out of the printed dialog. Expected texts therefore fix the order of notifications as well as
 * their content.
 */
#include "afx/controls.h"
#include "afx/common_controls.h"
#include "afx/dialog.h"
#include "afx/list_ctrl.h"
#include "platform/dialogs/template.h"
#include "platform/machine/machine.h"
#include "platform/machine/modules.h"
#include "platform/machine/pump.h"
#include "platform/user/input.h"
#include "platform/user/steps.h"
#include "tests/support/host_test.h"
#include "win/keys.h"

namespace {

// The numbers run on from kRows = 50 to kCount = 56. The steps below write them as digits, so a
// new control belongs at the end.
enum Id { kDialog = 530, kRows = 50, kChoice, kHeight, kTabs, kSize, kSpin, kCount };

// Shared by all tests here, so it is cleared when the fixture is built and again at each call of
// after().
std::wstring seen;

template <typename... Values>
void see(const wchar_t* form, const Values&... values) {
  seen += text::format(form, values...) + L"|";
}

class Panel : public CDialog {
 public:
  using CDialog::CDialog;

  CListCtrl rows;
  CComboBox choice, height;
  CTabCtrl tabs;
  CSliderCtrl size;
  CSpinButtonCtrl spin;
  CToolTipCtrl tips;
  bool allowsEdit = true;

 protected:
  // The members are attached while Create is still running, because the fixture fills the rows as
  // soon as it returns.
  BOOL OnInitDialog() override {
    rows.SubclassDlgItem(kRows, this);
    choice.SubclassDlgItem(kChoice, this);
    height.SubclassDlgItem(kHeight, this);
    tabs.SubclassDlgItem(kTabs, this);
    size.SubclassDlgItem(kSize, this);
    spin.SubclassDlgItem(kSpin, this);
    return CDialog::OnInitDialog();
  }

  void onRow(NMLISTVIEW* notice, LRESULT*) {
    // Changes of a row's text are left out. In the states 1 stands for the focus and 2 for the
    // selection, so 3 is both.
    if (notice->uChanged & LVIF_STATE)
      see(L"row %d: %d->%d", notice->iItem, notice->uOldState, notice->uNewState);
  }
  // Tells the first selected row from the top, not the one clicked, and -1 if none is selected.
  void onRowClick(NMHDR*, LRESULT*) { see(L"click on %d", rows.GetNextItem(-1, LVNI_SELECTED)); }
  void onRowKey(NMLVKEYDOWN* notice, LRESULT*) { see(L"key %d", notice->wVKey); }
  // A result other than zero forbids the edit.
  void onBeginEdit(NMHDR*, LRESULT* result) { *result = !allowsEdit; }
  void onEndEdit(NMLVDISPINFOW* notice, LRESULT* result) {
    // The text is null when the edit was cancelled. TRUE lets the row take a new text.
    see(L"label %s", notice->item.pszText ? notice->item.pszText : L"(none)");
    *result = TRUE;
  }
  void onChoice() { see(L"choice %d", choice.GetCurSel()); }
  void onHeight() {
    CString text;
    height.GetWindowText(text);
    see(L"height %s", text);
  }
  // A result other than zero keeps the current tab, so the tabs turn only while the slider is off
  // 0.
  void onTabChanging(NMHDR*, LRESULT* result) { *result = size.GetPos() == 0; }
  void onTab(NMHDR*, LRESULT*) { see(L"tab %d", tabs.GetCurSel()); }
  void OnHScroll(UINT code, UINT position, CScrollBar* bar) {
    // The closing message of a scroll is skipped, so that each move leaves one entry.
    if (code != SB_ENDSCROLL) see(L"%d at %d", bar->GetDlgCtrlID(), position);
  }
  void OnVScroll(UINT code, UINT position, CScrollBar* bar) { OnHScroll(code, position, bar); }
  void OnDropFiles(HDROP drop) {
    wchar_t name[6];
    // The index 0xFFFFFFFF asks for the number of files instead of a name. The names can be read
    // only until DragFinish releases the drop.
    const UINT count = DragQueryFileW(drop, 0xFFFFFFFF, nullptr, 0);
    DragQueryFileW(drop, count - 1, name, 6);
    see(L"%d files, last %s", count, name);
    DragFinish(drop);
  }

  DECLARE_MESSAGE_MAP()
};

BEGIN_MESSAGE_MAP(Panel, CDialog)
ON_NOTIFY(LVN_ITEMCHANGED, kRows, &Panel::onRow)
ON_NOTIFY(NM_CLICK, kRows, &Panel::onRowClick)
ON_NOTIFY(LVN_KEYDOWN, kRows, &Panel::onRowKey)
ON_NOTIFY(LVN_BEGINLABELEDIT, kRows, &Panel::onBeginEdit)
ON_NOTIFY(LVN_ENDLABELEDIT, kRows, &Panel::onEndEdit)
ON_CBN_SELCHANGE(kChoice, &Panel::onChoice)
ON_CBN_EDITCHANGE(kHeight, &Panel::onHeight)
ON_NOTIFY(TCN_SELCHANGING, kTabs, &Panel::onTabChanging)
ON_NOTIFY(TCN_SELCHANGE, kTabs, &Panel::onTab)
ON_WM_HSCROLL()
ON_WM_VSCROLL()
ON_WM_DROPFILES()
END_MESSAGE_MAP()

class Controls : public HostTest {
 protected:
  Controls() {
    // The template has to be in place before Create looks it up. UDS_SETBUDDYINT makes the spin
    // button write its position into the control set as its buddy.
    host.machine.modules[L"resources"].dialogs[kDialog] = {
        L"Panel",
        {{kRows, ControlKind::Rows, L"", LVS_EDITLABELS},
         {kChoice, ControlKind::Choice},
         {kHeight, ControlKind::TypeIn},
         {kTabs, ControlKind::Tabs},
         {kSize, ControlKind::Slider},
         {kCount, ControlKind::Edit},
         {kSpin, ControlKind::Spin, L"", UDS_SETBUDDYINT}}};
    panel.Create(kDialog);
    panel.rows.InsertColumn(0, L"File", LVCFMT_LEFT, 80);
    panel.rows.InsertColumn(1, L"Path", LVCFMT_LEFT, 240);
    // An index past the end appends the row, and InsertItem returns the real index, which the
    // second column needs.
    for (const wchar_t* name : {L"a", L"b", L"c"})
      panel.rows.SetItemText(panel.rows.InsertItem(99, name), 1, (std::wstring(L"C:\\") + name).c_str());
    // Drops what filling the rows has caused, so that a test starts with its own entries.
    seen.clear();
  }

  // What the dialog heard of the steps; "refused" for one that can't be done.
  std::wstring after(std::initializer_list<const wchar_t*> steps) {
    seen.clear();
    for (const wchar_t* step : steps) {
      // Each step is looked up only after the pump has delivered the effects of the one before,
      // since those decide whether it can be done. An empty action means it can't.
      const auto action = dialogAction(panel.m_hWnd, Step::parse(step));
      if (action) action();
      host.machine.pump.run();
      if (!action) seen += L"refused|";
    }
    return seen;
  }

  // The part of what the user sees that shows one control.
  std::wstring look(int id) {
    const std::wstring all = dialogLook(panel.m_hWnd), start = std::to_wstring(id) + L": ";
    const std::size_t from = all.find(start) + start.size();
    // The first line ends the control unless the next is indented by four spaces; the line of
    // another control has only two.
    std::size_t to = all.find(L'\n', from);
    while (all.substr(to, 5) == L"\n    ") to = all.find(L'\n', to + 1);  // the rows of a list
    return all.substr(from, to - from);
  }

  Panel panel{};
};

TEST_F(Controls, RowsAreSelectedOneSeveralOrNone) {
  EXPECT_EQ(after({L"!set 50 b"}), L"row 1: 0->3|click on 1|");
  // Names match in any case and #3 counts from one, so rows 0 and 2 are chosen. Row 1 first loses
  // its selection (3->1) and later the focus (1->0), which goes to row 2.
  EXPECT_EQ(after({L"!set 50 A; #3"}), L"row 1: 3->1|row 0: 0->2|row 1: 1->0|row 2: 0->3|click on 0|");
  EXPECT_EQ(look(kRows), L"File | Path\n    > a | C:\\a\n    - b | C:\\b\n    > c | C:\\c");
  EXPECT_EQ(panel.rows.GetSelectedCount(), 2u);
  // A step without a name clears the selection, but row 2 keeps the focus (3->1).
  EXPECT_EQ(after({L"!set 50 d", L"!set 50"}), L"refused|row 0: 2->0|row 2: 3->1|click on -1|");
  // Makes 1000 rows, far more than the lines expected of the look.
  for (int i = 0; i < 997; ++i) panel.rows.InsertItem(99'999, L"row");
  panel.rows.SetItemState(500, LVIS_SELECTED, LVIS_SELECTED);
  EXPECT_EQ(std::ranges::count(look(kRows), L'\n'), 60 + 1 + 7 + 1) << "a long list is shown in part";
  // Code is told of what it does itself, and a row that goes is let go of first.
  seen.clear();
  panel.rows.SetItemState(1, LVIS_SELECTED, LVIS_SELECTED);
  panel.rows.DeleteItem(1);
  EXPECT_EQ(seen, L"row 1: 0->2|row 1: 2->0|");
}

TEST_F(Controls, RowsAreWorkedByKeysAndRenamed) {
  EXPECT_EQ(after({L"!set 50 a", L"!focus 50"}), L"row 0: 0->3|click on 0|");
  host.machine.input.key(VK_DOWN);
  // The key is only queued: without steps after() never runs the pump, so nothing is heard until
  // the next line.
  EXPECT_EQ(after({}), L"");
  host.machine.pump.run();
  EXPECT_EQ(seen, L"key 40|row 0: 3->1|row 0: 1->0|row 1: 0->3|");
  panel.rows.EditLabel(1);
  EXPECT_EQ(after({L"plan", L"!enter"}), L"label plan|");
  EXPECT_EQ(panel.rows.GetItemText(1, 0), L"plan");
  panel.rows.EditLabel(1);
  // Escape hands over no text, so the row keeps its name although the handler answers TRUE.
  EXPECT_EQ(after({L"site", L"!esc"}), L"label (none)|");
  EXPECT_EQ(panel.rows.GetItemText(1, 0), L"plan");
  panel.allowsEdit = false;
  EXPECT_FALSE(panel.rows.EditLabel(1));
}

TEST_F(Controls, AListThatDropsDownTakesEntriesOrWhatIsTyped) {
  for (CComboBox* box : {&panel.choice, &panel.height})
    for (const wchar_t* entry : {L"2.5", L"5"}) box->SetItemData(box->AddString(entry), 7);
  panel.choice.SetCurSel(0);
  // Choosing the current entry again tells nothing. An entry of 4 exists in neither list, but only
  // the one that can be typed into accepts it.
  EXPECT_EQ(after({L"!set 51 5", L"!set 51 5", L"!set 51 4", L"!set 52 4", L"!focus 52", L"3"}),
            L"choice 1|refused|height 4|height 3|");
  EXPECT_EQ(look(kChoice), L"\"5\" of [2.5, 5]");
  EXPECT_EQ(look(kHeight), L"\"3\" of [2.5, 5]");
  // The typed 3 matches no entry, so none counts as chosen.
  EXPECT_EQ(panel.height.GetCurSel(), CB_ERR);
  EXPECT_EQ(panel.choice.GetItemData(1), 7u);
  EXPECT_EQ(panel.choice.SelectString(-1, L"2"), 0);
  // Removing the chosen entry leaves the list with no choice rather than moving it to the next.
  panel.choice.DeleteString(0);
  EXPECT_EQ(look(kChoice), L"\"\" of [5]");
}

TEST_F(Controls, TabsTurnUnlessThePageIsKept) {
  for (const wchar_t* tab : {L"Loaded", L"History"}) panel.tabs.InsertItem(99, tab);
  // The slider still stands at 0, so the panel keeps the page. The step itself could be done and
  // isn't refused.
  EXPECT_EQ(after({L"!set 53 history"}), L"");
  panel.size.SetPos(1);
  EXPECT_EQ(after({L"!set 53 history"}), L"tab 1|");
  EXPECT_EQ(look(kTabs), L"Loaded | [History]");
}

TEST_F(Controls, NumbersMoveWithinTheirRange) {
  panel.size.SetRange(0, 8);
  EXPECT_EQ(after({L"!set 54 9", L"!set 54 8"}), L"refused|54 at 8|");
  panel.spin.SetRange(0, 31);
  panel.spin.SetBuddy(panel.GetDlgItem(kCount));
  // The spin button starts from the 30 typed into its buddy. At the upper end of 31 a further
  // click still notifies but doesn't move.
  EXPECT_EQ(after({L"!set 56 30", L"!click 55 up", L"!click 55 up", L"!click 55 down"}),
            L"55 at 31|55 at 31|55 at 30|");
  EXPECT_EQ(look(kCount), L"\"30\"");
}

TEST_F(Controls, AreExplainedAndTakeFiles) {
  EXPECT_EQ(after({L"!tip 51"}), L"refused|");
  panel.tips.Create(&panel);
  panel.tips.AddTool(&panel.choice, L"The height of new texts.");
  after({L"!tip 51"});
  EXPECT_EQ(shown(), L"The height of new texts.\n");
  EXPECT_EQ(after({L"!drop 50 C:\\a"}), L"refused|");
}

}  // namespace
