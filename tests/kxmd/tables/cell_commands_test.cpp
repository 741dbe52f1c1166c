/*
 * Sends command numbers to the table editor, as its menus would, and checks what becomes of the
 * table in the drawing. A test fills a table, begins an edit with a selected range, gives commands
 * and compares the joined texts, formats or styles of the cells. Where a command asks something,
 * the answers come from host.machine.user.more, which has to be set before the command runs, or
 * from steps played after it. Undo shows whether a command counts as one step.
 */
#include "access/clipboard_access.h"
#include "host/kxdb/cell_writing.h"
#include "host/view/drawing_view.h"
#include "kxdb/field.h"
#include "kxdb/layer.h"
#include "kxdb/mtext.h"
#include "platform/machine/transcript.h"
#include "platform/machine/user_settings.h"
#include "platform/strings/utf16_bytes.h"
#include "tables/copying/cell_fields.h"
#include "tables/editor/command_numbers.h"
#include "tests/kxmd/tables/table_edit_test.h"
#include "win/clipboard_formats.h"

namespace {

// What the menus of the table editor do to the selected cells.
class CellCommands : public TableEditTest {
 protected:
  using Table = KxDbObjectPointer<KxDbTable>;

  // Each cell says where it stood at first.
  KxDbObjectId addNamedTable(int rows, int columns) {
    // Row 2, column 1 gets the text 21. The two numbers stand together without a separator, which
    // is unambiguous up to ten rows and columns.
    const KxDbObjectId id = addTable(rows, columns);
    const Table table(id, KxDb::kForWrite);
    for (int r = 0; r < rows; ++r)
      for (int c = 0; c < columns; ++c) table->setValue(r, c, 0, text::format(L"%d%d", r, c));
    return id;
  }

  // Joins the texts row by row, with a slash after each row and a dash for a cell without
  // contents. A named table of 2 by 2 whose second row was emptied gives 0001/--/.
  static std::wstring textsOf(KxDbObjectId id) {
    const Table table(id);
    std::wstring all;
    for (int r = 0; r < table->numRows(); ++r, all += L"/")
      for (int c = 0; c < table->numColumns(); ++c)
        all += table->numContents(r, c) > 0 ? std::wstring(table->textString(r, c).view()) : L"-";
    return all;
  }
};

TEST_F(CellCommands, ChangeRowsAndColumnsInOneStep) {
  const struct {
    unsigned command;
    TableCellRange range;
    const wchar_t* texts;
    // What the editor has selected after the command. Two rows inserted above rows 1 and 2 push
    // the selection to 3 and 4; when rows 2 and 3 of four are deleted, it falls back to row 1, the
    // last one left.
    TableCellRange selected;
    // Rows are then drawn from the bottom up, so the row above has the higher number: inserting
    // above row 1 makes a new row 2 and the selection stays at 1.
    bool runsUp = false;
  } cases[] = {
      {TableCommand::InsertRowsAbove, {1, 0, 2, 0}, L"0001/--/--/1011/2021/3031/", {3, 0, 4, 0}},
      {TableCommand::InsertRowsBelow, {1, 0, 2, 0}, L"0001/1011/2021/--/--/3031/", {1, 0, 2, 0}},
      {TableCommand::DeleteRows, {2, 0, 3, 0}, L"0001/1011/", {1, 0, 1, 0}},
      {TableCommand::DeleteRows, {1, 1, 1, 1}, L"0001/2021/3031/", {1, 1, 1, 1}},
      {TableCommand::InsertColumnsLeft, {0, 1, 0, 1}, L"00-01/10-11/20-21/30-31/", {0, 2, 0, 2}},
      {TableCommand::InsertColumnsRight, {0, 0, 0, 0}, L"00-01/10-11/20-21/30-31/", {0, 0, 0, 0}},
      {TableCommand::DeleteColumns, {0, 1, 3, 1}, L"00/10/20/30/", {0, 0, 3, 0}},
      {TableCommand::DeleteAllContents, {1, 0, 1, 1}, L"0001/--/2021/3031/", {1, 0, 1, 1}},
      // On the side that the user sees.
      {TableCommand::InsertRowsAbove, {1, 0, 1, 0}, L"0001/1011/--/2021/3031/", {1, 0, 1, 0}, true},
      {TableCommand::InsertRowsBelow, {1, 0, 1, 0}, L"0001/--/1011/2021/3031/", {2, 0, 2, 0}, true},
  };
  for (const auto& one : cases) {
    const KxDbObjectId table = addNamedTable(4, 2);
    const std::wstring before = textsOf(table);
    if (one.runsUp) Table(table, KxDb::kForWrite)->setFlowDirection(KxDbTable::kRowsRunUp);
    ASSERT_EQ(editor().beginEdit(table, true, one.range), 0);
    editor().onCommand(one.command);
    EXPECT_EQ(textsOf(table), one.texts) << one.command;
    EXPECT_TRUE(editor().getRange() == one.selected) << one.command;
    // A single undo has to bring back the whole table, even after a command that added or removed
    // two rows.
    undo();
    EXPECT_EQ(textsOf(table), before) << one.command;
    editor().cancelEdit();
    Table(table, KxDb::kForWrite)->erase();
  }
}

TEST_F(CellCommands, HeedLocks) {
  const KxDbObjectId id = addNamedTable(3, 3);
  {
    const Table table(id, KxDb::kForWrite);
    table->mergeCells(0, 0, 0, 1);
    // The merged pair in row 0 is locked against formatting and the middle cell against new
    // contents, so that each command below meets both kinds of lock.
    table->setCellState(0, 0, KxDb::kCellFormatLocked);
    table->setCellState(1, 1, KxDb::kCellContentLocked);
  }
  const TableCellRange all{0, 0, 2, 2};
  editor().beginEdit(id, true, all);
  editor().onCommand(TableCommand::AlignBottomRight);
  // The alignment reaches the cell in spite of its format lock, and the lock is still there
  // afterwards.
  EXPECT_EQ(Table(id)->alignment(0, 0), 9);
  EXPECT_EQ(Table(id)->cellState(0, 0), KxDb::kCellFormatLocked);
  editor().onCommand(TableCommand::DeleteAllContents);
  // Only the content lock holds back the deletion: 11 stays, while the merged cell with the format
  // lock is emptied and counts as two dashes.
  EXPECT_EQ(textsOf(id), L"---/-11-/---/");
  // The field would go into the first of the cells.
  editor().setRangeAndRedraw({1, 1, 2, 2}, true);
  host.machine.user.more = [] { return std::optional<std::wstring>(L"!click 40075"); };
  editor().onCommand(TableCommand::EditField);
  host.machine.user.more = nullptr;
  EXPECT_EQ(textsOf(id), L"---/-11-/---/");

  editor().setRangeAndRedraw({1, 1, 1, 1}, true);
  editor().onCommand(TableCommand::EditText);
  EXPECT_NE(shown().find(L"Cannot edit a data locked cell."), std::wstring::npos);
  // The refusal must leave the edit running, since Unlock and the deletion after it work on the
  // same selection.
  EXPECT_TRUE(editor().isEditing());
  editor().onCommand(TableCommand::Unlock);
  editor().onCommand(TableCommand::DeleteAllContents);
  EXPECT_EQ(textsOf(id), L"---/---/---/");
}

// A total counts a cell again that held texts meanwhile, and its user is told as long as it doesn't.
TEST_F(CellCommands, ANumberStaysTheSameInEveryFormat) {
  using namespace TableCommand;
  // typed goes into A1 next to a 5 in A2, and total is what their sum in A3 reads after all the
  // formats were applied in order. 10 made into text leaves 5; made general again it gives 15.
  const struct {
    const char* language;
    const wchar_t* typed;
    std::vector<unsigned> formats;
    const wchar_t* total;
  } cases[] = {{"en-US", L"10", {FormatText}, L"5"},
               {"en-US", L"10", {FormatText, FormatGeneral}, L"15"},
               {"en-US", L"10", {FormatText, FormatAngle}, L"15"},
               {"en-US", L"10", {FormatAngle}, L"15"},
               {"en-US", L"10", {FormatAngle, FormatDecimal}, L"15"},
               {"en-US", L"10", {FormatAngle, FormatText, FormatGeneral}, L"15"},
               {"en-US", L"1.23456789", {FormatText, FormatGeneral}, L"6.23456789"},
               {"en-US", L"12.5 \u20AC", {FormatText, FormatCurrency, FormatText, FormatGeneral}, L"17.5"},
               {"en-US", L"50%", {FormatPercentage, FormatText, FormatDecimal}, L"5.5"},
               {"en-US", L"1.250", {FormatText, ClearOverrides}, L"6.25"},
               {"de-DE", L"1.250", {FormatText, FormatDecimal}, L"1255"},
               {"de-DE", L"1.250,5", {FormatText, FormatGeneral}, L"1255,5"}};
  for (const auto& [language, typed, formats, total] : cases) {
    // The language decides how the typed text is read: 1.250 is one and a quarter in en-US but
    // 1250 in de-DE, hence the totals 6.25 and 1255.
    host.machine.settings.language = language;
    const KxDbObjectId id = addTable(3, 1);
    {
      const Table table(id, KxDb::kForWrite);
      writeTyped(*table, 0, 0, 0, typed);
      writeTyped(*table, 1, 0, 0, L"5");
      writeTyped(*table, 2, 0, 0, L"=Sum(A1:A2)");
    }
    editor().beginEdit(id, true, {0, 0, 0, 0});
    // Nothing that an earlier case left in the transcript may pass for the notice looked for
    // below.
    host.machine.transcript.clear();
    // Kept as a reference, since done() is asked again after the commands.
    const Journal& journal = drawing.database->state().journal;
    const auto before = journal.done();
    // Some texts are asked about, since a number in another notation may be none.
    host.machine.user.more = [] { return std::optional<std::wstring>(L"!click ok"); };
    for (const unsigned format : formats) editor().onCommand(format);
    host.machine.user.more = nullptr;
    // The notice is due when a format on the way was text. Lists that pass through text start with
    // it or have three entries, like angle, text, general, so this condition fits the cases above;
    // a list of angle and text alone would need another one.
    EXPECT_EQ(shown().find(L"Sums leave out A1") != std::wstring::npos,
              formats.front() == FormatText || formats.size() > 2)
        << text::toUtf8(typed);
    bringFieldsUpToDate(*drawing.database);
    EXPECT_EQ(textOf(id, 2, 0), total) << text::toUtf8(typed);
    host.machine.settings.language = "en-US";
    // One command is one step: four formats raise the count by four, and the loop below undoes
    // just those until A1 reads as it was typed.
    EXPECT_EQ(journal.done(), before + formats.size());
    while (journal.done() > before) undo();
    EXPECT_EQ(textOf(id, 0, 0), typed);
    editor().cancelEdit();
    Table(id, KxDb::kForWrite)->erase();
  }
}

// The entry of a menu with this text; 0 when it is missing or greyed.
unsigned commandOf(HMENU menu, std::wstring_view wanted) {
  for (int i = 0; i < GetMenuItemCount(menu); ++i) {
    wchar_t text[100];
    // Captions of more than 99 characters are cut to fit and so can't match a longer wanted text.
    GetMenuStringW(menu, static_cast<UINT>(i), text, 100, MF_BYPOSITION);
    const bool isGreyed = GetMenuState(menu, static_cast<UINT>(i), MF_BYPOSITION) & MF_GRAYED;
    // Submenus are searched in place, and their own captions are not compared. A greyed one is
    // passed over with all it holds. A 0 from a submenu lets the search go on, whereas a greyed
    // entry with the wanted text ends the search of its own menu.
    if (const HMENU inner = GetSubMenu(menu, i)) {
      if (const unsigned found = isGreyed ? 0 : commandOf(inner, wanted)) return found;
    } else if (wanted == text) {
      return isGreyed ? 0 : GetMenuItemID(menu, i);
    }
  }
  return 0;
}

TEST_F(CellCommands, AStyleIsTheOneWhoseNameWasChosen) {
  const KxDbObjectId id = addNamedTable(3, 3);
  editor().beginEdit(id, true, {1, 1, 1, 1});
  const struct {
    StyleTarget target;
    void (KxEdTableInplaceEditor::*build)(CMenu&);
    // An index of -1 addresses a whole line of cells: (1, -1) is row 1 and (-1, 1) is column 1.
    int row, column;
  } menus[] = {{StyleTarget::Cells, &KxEdTableInplaceEditor::buildCellMenu, 1, 1},
               {StyleTarget::Rows, &KxEdTableInplaceEditor::buildRowHeaderMenu, 1, -1},
               {StyleTarget::Columns, &KxEdTableInplaceEditor::buildColumnHeaderMenu, -1, 1}};
  for (const auto& one : menus)
    for (const auto& [shownName, name] : {std::pair(L"Header", L"_HEADER"), std::pair(L"Data", L"_DATA")}) {
      CMenu menu;
      (editor().*one.build)(menu);
      // The menu is built but not opened here, so the test itself has to say which cells the
      // chosen style is for.
      editor().openMenu = one.target;
      editor().onCommand(commandOf(menu.m_hMenu, shownName));
      EXPECT_EQ(Table(id)->cellStyle(one.row, one.column), name);
    }
  CMenu menu;
  editor().buildColumnHeaderMenu(menu);
  editor().openMenu = StyleTarget::Columns;
  editor().onCommand(commandOf(menu.m_hMenu, L"(none)"));
  EXPECT_EQ(Table(id)->cellStyle(-1, 1), L"");
}

TEST_F(CellCommands, ContentsAreOrderedAndDeletedInTheirDialog) {
  const KxDbObjectId id = addNamedTable(2, 2);
  {
    const Table table(id, KxDb::kForWrite);
    // An index of -1 puts new content at the end, so the cell holds 00, b and c in this order.
    for (const wchar_t* text : {L"b", L"c"}) table->setValue(0, 0, table->createContent(0, 0, -1), text);
  }
  const auto contents = [&] {
    const Table table(id);
    std::wstring all;
    for (int i = 0; i < table->numContents(0, 0); ++i) all += table->textString(0, 0, i).view();
    return all;
  };
  editor().beginEdit(id, true, {0, 0, 0, 0});
  ASSERT_TRUE(editor().canManageContent());
  const auto manages = [&](std::vector<std::wstring> steps) {
    editor().onCommand(TableCommand::ManageContent);
    does(std::move(steps));
  };
  // Leaving by cancel drops the deletion that was confirmed a step before, so all three contents
  // are still there.
  manages({L"!click 45003", L"!click 45004", L"!click yes", L"!click cancel"});
  EXPECT_EQ(contents(), L"00bc");
  manages({L"!click 45003", L"!click 45007", L"!set 45008 2", L"!click ok"});
  EXPECT_EQ(contents(), L"b00c");
  EXPECT_EQ(Table(id)->contentLayout(0, 0), KxDb::kCellLayoutStackedVertical);
  // What goes is the first content, which is b since the reordering above.
  manages({L"!click 45004", L"!click yes", L"!click ok"});
  EXPECT_EQ(contents(), L"00c");
  EXPECT_TRUE(editor().isEditing());
  // With the toolbar hidden the answers must be ready while onCommand runs, not played after it as
  // manages does. After three steps the callback has nothing more to give.
  editor().showToolbar(false);
  int step = 0;
  host.machine.user.more = [&] {
    constexpr const wchar_t* kSteps[] = {L"!click 45004", L"!click yes", L"!click ok"};
    return step < 3 ? std::optional<std::wstring>(kSteps[step++]) : std::nullopt;
  };
  editor().onCommand(TableCommand::ManageContent);
  host.machine.user.more = nullptr;
  EXPECT_EQ(contents(), L"c") << "without a toolbar";
}

TEST_F(CellCommands, ValuesAreConvertedWhenTheUserAgrees) {
  const KxDbObjectId id = addNamedTable(1, 2);
  Table(id, KxDb::kForWrite)->setValue(0, 1, 0, L"ab");
  editor().beginEdit(id, true, {0, 0, 0, 1});
  // Gives one answer to whatever the command asks and returns the data type of the second cell.
  // Its text ab is no number, which makes it the cell where a conversion could lose something.
  const auto choose = [&](unsigned command, const wchar_t* answer) {
    host.machine.user.more = [=] { return std::optional<std::wstring>(answer); };
    editor().onCommand(command);
    host.machine.user.more = nullptr;
    int dataType = 0, unitType = 0;
    Table(id)->getDataType(0, 1, dataType, unitType);
    return dataType;
  };
  constexpr unsigned kDecimal = TableCommand::FormatDecimal, kGeneral = TableCommand::FormatGeneral;
  EXPECT_EQ(choose(kDecimal, L"!click cancel"), KxValue::kGeneral);
  EXPECT_EQ(textsOf(id), L"00ab/");
  // Once the user agrees, 00 becomes the number 0. The second cell takes the type as well but
  // keeps its text ab.
  EXPECT_EQ(choose(kDecimal, L"!click ok"), KxValue::kReal);
  EXPECT_EQ(textsOf(id), L"0ab/");
  // The prepared answer would cancel a question, so the type can change only if none is asked.
  EXPECT_EQ(choose(kGeneral, L"!click cancel"), KxValue::kGeneral) << "nothing is lost";
}

TEST_F(CellCommands, AnotherFieldLeavesTheTextAroundIt) {
  const KxDbObjectId id = addNamedTable(1, 1);
  {
    const Table table(id, KxDb::kForWrite);
    KxDbMText text;
    auto* field = new KxDbField;
    field->setFieldCode(L"\\AcVar Ctab");
    // The 0 in the marker is the index of the field in the list that is passed along.
    text.setContents(L"on %<\\_FldIdx 0>%", {field});
    setCellText(*table, 0, 0, text);
    // Content inserted at index 0 moves the text with its field to index 1, so the command has to
    // find the field behind a block. The check below reads index 1 for the same reason.
    table->createContent(0, 0, 0);
    table->setBlockTableRecordId(0, 0, 0, drawing.database->modelSpaceId());
  }
  editor().beginEdit(id, true, {0, 0, 0, 0});
  host.machine.user.more = [] { return std::optional<std::wstring>(L"!click 40075"); };
  editor().onCommand(TableCommand::EditField);
  host.machine.user.more = nullptr;
  EXPECT_EQ(Table(id)->textString(0, 0, 1).view().substr(0, 3), L"on ");
}

// Whatever the field showed when it came.
TEST_F(CellCommands, WhatIsTypedOverAFieldIsWhatItReads) {
  const KxDbObjectId id = addNamedTable(1, 2);
  host.machine.user.more = [] { return std::optional<std::wstring>(L"!click 40075"); };
  for (const wchar_t* code :
       {L"\\AcExpr (2+3) \\f \"%lu6\"", L"\\AcExpr (Nobody) \\f \"%lu6\"", L"\\AcVar Ctab"}) {
    const Table table(id, KxDb::kForWrite);
    KxDbObjectPointer<KxDbField> field(new KxDbField);
    field->postInDatabase(drawing.database.get());
    field->setFieldCode(code);
    setCellField(makeCellFieldParent(field.get()), *table, {0, 0, 0, 0});
    EXPECT_NE(table->textString(0, 0), L"") << code;
    writeTyped(*table, 0, 0, 0, L"11.75");
    // A sum over A1 alone reads the value of the cell, so 11.75 here shows that the number took
    // the field's place and not just its text.
    writeTyped(*table, 0, 1, 0, L"=Sum(A1:A1)");
    EXPECT_EQ(table->textString(0, 0), L"11.75") << code;
    EXPECT_EQ(table->textString(0, 1), L"11.75") << code;
  }
}

TEST_F(CellCommands, PastedTextGoesIntoAllSelectedCells) {
  const KxDbObjectId id = addNamedTable(3, 3);
  {
    // Its scope ends before the paste, because the clipboard can be open for one user at a time.
    const ClipboardAccess clipboard(drawing.view.viewWindow());
    EmptyClipboard();
    // In formatted text a backslash with a P would start a new paragraph; the path must arrive
    // letter by letter.
    const std::string text = text::toUtf16Bytes(L"C:\\Plan");
    clipboard.write(CF_UNICODETEXT, {text.begin(), text.end()});
  }
  editor().beginEdit(id, true, {0, 0, 1, 1});
  editor().onCommand(TableCommand::Paste);
  EXPECT_EQ(textsOf(id), L"C:\\PlanC:\\Plan02/C:\\PlanC:\\Plan12/202122/");
  // Four cells were filled, yet one undo empties the paste out of all of them.
  undo();
  EXPECT_EQ(textsOf(id), L"000102/101112/202122/");
}

}  // namespace
