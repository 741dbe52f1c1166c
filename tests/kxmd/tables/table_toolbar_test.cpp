/*
 * Tests the toolbar that comes with the table editor, and the message box of the table tools. Most
 * tests click a cell to open the editor, reach a control through the toolbar's inner bar and look
 * at its size, entries or effect on the table. Pressing Esc ends the edit, and the next click
 * brings a toolbar set up afresh, which is how settings of the display and remembered colors are
 * seen to take effect.
 */
#include "afx/display.h"
#include "kxdb/table_style.h"
#include "platform/machine/call_log.h"
#include "platform/machine/menus.h"
#include "tables/toolbar/background_box.h"
#include "tables/toolbar/message_box.h"
#include "tables/toolbar/toolbar_layout.h"
#include "tests/kxmd/tables/table_edit_test.h"
#include "win/drop_list.h"

namespace {

class TableToolbar : public TableEditTest {
 protected:
  // The controls are children of the inner bar, not of the toolbar's window, hence the two
  // lookups. Both need an open editor.
  CWnd& control(int id) { return *editor().toolbarWindow()->GetDlgItem(TableTool::Bar)->GetDlgItem(id); }
  struct Place {
    LONG top;  // among the buttons
    LRESULT entryHeight;
  };
  Place placeOf(int id) {
    RECT own, bar;
    control(id).GetWindowRect(&own);
    editor().toolbarWindow()->GetDlgItem(TableTool::Bar)->GetWindowRect(&bar);
    return {own.top - bar.top, control(id).SendMessage(CB_GETITEMHEIGHT)};
  }
};

TEST_F(TableToolbar, GrowsWithTheDisplay) {
  const KxDbObjectId table = addTable(3, 3);
  // The display is set before each click, and Esc ends each edit, so that both measurements come
  // from a toolbar opened under the display in question.
  for (const int id : {TableTool::Background, TableTool::Style}) {
    host.machine.display = {};
    clickCell(table, 1, 1);
    const Place usual = placeOf(id);
    does({L"!key esc"});
    host.machine.display = {.imageScaling = true, .scaleFactor = 1.5};
    clickCell(table, 1, 1);
    EXPECT_EQ(placeOf(id).top, usual.top + 5);
    EXPECT_EQ(placeOf(id).entryHeight, 22);
    EXPECT_LT(usual.entryHeight, 22);
    does({L"!key esc"});
  }
}

TEST_F(TableToolbar, ShowsNamesOfStylesWholeThatAreCutOff) {
  const KxDbObjectId id = addTable(3, 3);
  {
    const KxDbObjectId style = drawing.database->tablestyle();
    KxDbObjectPointer<KxDbTable>(id, KxDb::kForWrite)->setTableStyle(style);
    KxDbTableCellStyle cells;
    // Sixty wide letters make a name that can't fit into the box, while the other entries remain
    // short.
    cells.name = std::wstring(60, L'W');
    KxDbObjectPointer<KxDbTableStyle>(style, KxDb::kForWrite)->setCellStyles({cells});
  }
  clickCell(id, 1, 1);
  CWnd& box = control(TableTool::Style);
  box.SendMessage(CB_SHOWDROPDOWN, TRUE);
  COMBOBOXINFO info;
  box.SendMessage(CB_GETCOMBOBOXINFO, 0, reinterpret_cast<LPARAM>(&info));
  // Cleared after the list has dropped down, so that the count below covers the mouse moves alone.
  host.machine.calls.clear();
  const LRESULT entries = box.SendMessage(CB_GETCOUNT), height = box.SendMessage(CB_GETITEMHEIGHT);
  ASSERT_GT(entries, 3);
  // One pixel below the top of each entry: with entries 16 high, entry 2 is touched at 33. All of
  // them are passed, yet just one window may be shaped, the one for the long name.
  for (int entry = 0; entry < entries; ++entry)
    SendMessageW(info.hwndList, WM_MOUSEMOVE, 0, MAKELPARAM(5, entry * height + 1));
  EXPECT_EQ(host.machine.calls.count(L"SetWindowRgn"), 1U);
}

// It has no button for that, but the system's keys close windows too.
TEST_F(TableToolbar, StaysWhileCellsAreSelected) {
  const KxDbObjectId id = addTable(3, 3);
  clickCell(id, 0, 0);
  editor().toolbarWindow()->SendMessage(WM_CLOSE);
  EXPECT_NE(editor().toolbarWindow()->m_hWnd, nullptr);
  // The edit has to go on after the refused close: the selection moves from row 0 to row 1, and
  // the text arrives there.
  does({L"!key down", L"!type Bolt", L"!key tab", L"!key esc"});
  EXPECT_EQ(textOf(id, 1, 0), L"Bolt");
}

// Those that the user has chosen himself stand behind none, by layer, by block and the basic ones.
TEST_F(TableToolbar, TheNextOneOffersTheUsersOwnColors) {
  std::vector<KxCmColor> own;
  for (int i = 0; i < 3; ++i)
    own.emplace_back(KxCmEntityColor::kByColor, static_cast<std::uint32_t>(0x102030 + i));
  // Looked up at each use, because the second click comes with another toolbar, and a pointer kept
  // from the first would be stale.
  const auto colors = [&] {
    return static_cast<CKxUiTableTrueColorComboBox*>(&control(TableTool::Background));
  };
  const KxDbObjectId id = addTable(3, 3);
  clickCell(id, 0, 0);
  EXPECT_GE(colors()->FindItemByColor(KxCmColor(KxCmEntityColor::kByLayer)), 0);
  EXPECT_GE(colors()->FindItemByColor(KxCmColor(KxCmEntityColor::kByBlock)), 0);
  for (const KxCmColor& color : own) colors()->AddColorToMRU(color);
  // Has to come before Esc, while the box that holds the added colors still exists.
  colors()->rememberColors();
  does({L"!key esc"});
  clickCell(id, 0, 0);
  for (const KxCmColor& color : own) EXPECT_GE(colors()->FindItemByColor(color), 0);
}

TEST_F(TableToolbar, AnArrowOnlyOpensItsMenu) {
  const KxDbObjectId id = addTable(3, 3);
  clickCell(id, 1, 1);
  does({L"!open 65007", L"!click 65219"});
  int dataType = 0, unitType = 0;
  KxDbObjectPointer<KxDbTable>(id)->getDataType(1, 1, dataType, unitType);
  EXPECT_EQ(unitType, 16) << "a currency";
  EXPECT_EQ(shown().find(L"not available"), std::wstring::npos) << shown();
  does({L"!open 65005", L"!click 65213"});
  EXPECT_EQ(KxDbObjectPointer<KxDbTable>(id)->alignment(1, 1), 9);
  // A single undo must take the alignment back, so the menu's choice may not be spread over
  // several steps of the journal.
  undo();
  EXPECT_NE(KxDbObjectPointer<KxDbTable>(id)->alignment(1, 1), 9) << "in one step";
}

TEST_F(TableToolbar, AQuestionThatNeedsAnAnswerCantBeClosed) {
  TableUITools::CMessageBoxEx box;
  box.allowsEscape = false;
  box.lines.push_back({L"Cells are locked.", 0, false});
  bool canClose = true, isAnswered = false;
  // The first call presses Esc, later ones click OK. If Esc did close the box, DoModal would not
  // return IDOK.
  host.machine.user.more = [&]() -> std::optional<std::wstring> {
    canClose = host.machine.menus.canClose(host.machine.windows.topLevel().front());
    return std::exchange(isAnswered, true) ? L"!click ok" : L"!key esc";
  };
  EXPECT_EQ(box.DoModal(), IDOK);
  host.machine.user.more = nullptr;
  EXPECT_FALSE(canClose);
}

}  // namespace
