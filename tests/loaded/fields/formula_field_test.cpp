/*
 * Drives the field dialog with formulas that add up the cells of a small table, and checks the
 * value, the stored field and the messages. The fixture builds the table and a point within three
 * of its cells; the tests hand steps to the simulated user and then read the newest text or a
 * cell. The four cells hold 2, 3, 5 and 7, together 17, from which the expected sums follow. The
 * table's id is shared as well, because its number appears in the formulas that are typed and read
 * back.
 */
#include "afx/wnd.h"
#include "host/kxcore/variables.h"
#include "host/kxdb/value_format.h"
#include "kxdb/block.h"
#include "kxdb/field.h"
#include "kxdb/table.h"
#include "platform/machine/machine.h"
#include "platform/machine/transcript.h"
#include "platform/machine/user_settings.h"
#include "platform/machine/windows.h"
#include "platform/user/user.h"
#include "tests/loaded/fields/field_dialog_test.h"

namespace {

class FormulaFields : public FieldDialogTest {
 protected:
  // With 2 and 3 in the first row, 5 and 7 in the second.
  void SetUp() override {
    // Any value would do that the steps don't set themselves: a test looks afterwards whether
    // picking cells has left it alone.
    host.variables.set(L"OSMODE", short{37});
    type({L"table 0,100 4 3", L"table write", L"last", L"A1", L"2", L"table write", L"last", L"B1", L"3",
          L"table write", L"last", L"A2", L"5", L"table write", L"last", L"B2", L"7"});
    // Taken while the table is still the newest object. at() opens the table through this id, so
    // the three points can only be worked out after it.
    table = newest();
    a1 = at(0, 0);
    a2 = at(1, 0);
    b2 = at(1, 1);
  }

  // A place within a cell, as the user types it.
  std::wstring at(int row, int column) const {
    // Starts at the table's corner, adds the widths of the columns to the left and goes down by
    // the heights of the rows above, as y falls from row to row. The last unit moves the point off
    // the border into the cell: at(1, 0) is one row height and one unit below the top.
    const KxDbObjectPointer<KxDbTable> opened(table);
    KxGePoint3d place = opened->position();
    for (int i = 0; i < column; ++i) place.x += opened->columnWidth(i);
    for (int i = 0; i < row; ++i) place.y -= opened->rowHeight(i);
    return text::format(L"%g,%g", place.x + 1, place.y - 1);
  }

  std::wstring formula(std::initializer_list<const wchar_t*> steps) { return place(L"对象", L"公式", steps); }

  KxDbObjectId table;
  std::wstring a1, a2, b2;
};

TEST_F(FormulaFields, AddUpCellsThatWerePickedAndFollowThem) {
  // The range is picked backwards, from B2 to A1, with a point far from the table in between. That
  // point only brings a message, and the next one still completes the range.
  EXPECT_EQ(formula({L"!set 40147 2*", L"!click 40142", b2.c_str(), L"500,500", a1.c_str(), L"!focus 40147",
                     L"!type +", L"!click 40144", a2.c_str()}),
            L"39.0000");  // 2 * 17 + 5
  EXPECT_NE(shown().find(L"No cell is found at the point or point is in wrong table."), std::wstring::npos);
  // The range reads A1:B2 although B2 was picked first.
  EXPECT_EQ(seen(40147), text::format(L"2*Table(%llu).Evaluate(Sum(A1:B2))+Table(%llu).A2", table.number(),
                                      table.number()));
  EXPECT_EQ(std::get<short>(*host.variables.get(L"OSMODE")), 37);
  // With 12 in A1 the sum is 12 + 3 + 5 + 7 = 27, and the formula gives 2 * 27 + 5 = 59.
  type({L"table write", a1.c_str(), L"A1", L"12", L"updatefield", L"all", L""});
  EXPECT_EQ(newestText(), L"59.0000");

  // Opened again, it still knows its cells.
  EXPECT_EQ(edit({L"!focus 40147", L"!key end", L"!type *10", L"!set 40156 小数", L"!set 40157 0.0"}),
            L"104.0");
  // The 104 comes from 2 * 27 + 5 * 10, as the typed *10 binds to A2 alone. Opening the field
  // without a change must keep both the formula and its one decimal.
  EXPECT_EQ(edit({}), L"104.0");
  EXPECT_EQ(edit({L"!click 40142", L"!esc"}), L"104.0") << "giving up a pick changes nothing";
}

TEST_F(FormulaFields, HoldOtherFieldsThatAreChosenWithin) {
  // 10 + the number of a second formula, which the menu inserts and a double click changes.
  EXPECT_EQ(
      formula({L"!set 40147 10+", L"!rclick 40147", L"!click 1795", L"!set 40071 对象", L"!set 40072 公式",
               L"!set 40147 4", kOk, L"!dblclick 40147 28 4", L"!set 40147 6", kOk, L"!click 40148"}),
      L"16.0000");
  // The digit joins the 10 that stands first, so 110 + 6 = 116.
  EXPECT_EQ(edit({L"!focus 40147", L"!key home", L"!key home", L"!type 1"}), L"116.0000");
  KxDbObjectId whole;
  KxDbObjectPointer<KxDbMText>(newest())->getField(L"TEXT", whole);
  // The text has one field for its whole contents. The formula is the first child of that, and the
  // inner formula is in turn a child of the formula.
  const KxDbObjectPointer<KxDbField> field(KxDbObjectPointer<KxDbField>(whole)->childIds()[0]);
  EXPECT_EQ(field->getFieldCode(), L"\\AcExpr (110+%<\\_FldIdx 0>%) \\f \"%lu6\"");
  // Changing the inner formula from 4 to 6 must replace the child and not add a second one.
  EXPECT_EQ(field->childCount(), 1);

  // The field goes as a whole, and comes back with its mark.
  EXPECT_EQ(edit({L"!focus 40147", L"!key end", L"!key backspace", L"!key ctrl+z", L"!key end", L"!type +1"}),
            L"117.0000");
}

TEST_F(FormulaFields, StandInACellAmongThoseThatTheyAddUp) {
  // A3 lies below the range A1:B2, so the formula doesn't count its own cell.
  type({L"table edit", L"last", L"A3", L"!key ctrl+f", L"!set 40071 对象", L"!set 40072 公式",
        L"!click 40142", a1.c_str(), b2.c_str(), L"!set 40156 小数", L"!set 40157 0", kOk,
        L"!key ctrl+enter"});
  // Without this, the search below could find text from the steps before the list command.
  host.machine.transcript.clear();
  type({L"list all", L""});
  EXPECT_NE(shown().find(L"  A3: 17  =(Sum(A1:B2))"), std::wstring::npos) << text::toUtf8(shown());
}

// Before the cell has its new text.
TEST_F(FormulaFields, HaveTheirValuesWhileTheirCellIsEdited) {
  type({L"table write", L"last", L"A3", L"=Sum(A1:B2)"});
  // Changes the field in A3 with the given steps, then adds " pcs" behind it and leaves the cell.
  // The text is read before the undo, which puts the plain =Sum(A1:B2) back, so every call starts
  // from the same cell.
  const auto cell = [&](std::initializer_list<const wchar_t*> steps) {
    user({L"table edit", L"last", L"A3", L"!key ctrl+a"});
    user(steps);
    type({L"!key ctrl+a", L"!rpress 3 3", L"!click 64593", L"!key end", L"!type  pcs", L"!key ctrl+enter"});
    const std::wstring text(KxDbObjectPointer<KxDbTable>(table)->textString(2, 0).view());
    type({L"u"});
    return text;
  };
  EXPECT_EQ(cell({L"!rpress 3 3", L"!click 64592"}), L"17 pcs");
  EXPECT_EQ(cell({L"!key ctrl+f", L"!set 40156 小数", L"!set 40157 0.00", kOk}), L"17.00 pcs");
  // The formula is now Sum(A1:B2)*2, and 2 * 17 = 34 must be there at once, while the cell is
  // still open.
  EXPECT_EQ(cell({L"!key ctrl+f", L"!focus 40147", L"!key end", L"!type *2", kOk}), L"34 pcs");
}

TEST_F(FormulaFields, CountFieldsWhoseTextIsANumber) {
  // The title counts as 1000 in spite of its comma. A4 takes A3 twice, once in the range and once
  // alone: 2 + 5 + 1000 + 1000 = 2007.
  type({L"docprops title", L"1,000", L"", L"table edit", L"last", L"A3", L"!key ctrl+f", L"!set 40071 文档",
        L"!set 40072 标题", kOk, L"!key ctrl+enter", L"table write", L"last", L"A4", L"=Sum(A1:A3)+A3"});
  const auto total = [&] { return KxDbObjectPointer<KxDbTable>(table)->textString(3, 0); };
  EXPECT_EQ(total(), L"2007");
  // A title that is no number makes the whole formula fail; it isn't counted as zero.
  type({L"docprops title", L"Plan", L"", L"updatefield all", L""});
  EXPECT_EQ(total(), L"####");
}

TEST_F(FormulaFields, PickCellsThroughADialogWithinTheDialog) {
  const auto isFree = [&] { return IsWindowEnabled(host.machine.windows.main); };
  bool wasFree = false;
  // Hands out one step each time the program asks for input, which it does from dialogs nested in
  // one another, so the steps can't all belong to one call. The counter lives in the lambda, hence
  // mutable.
  host.machine.user.more = [&, step = 0]() mutable -> std::optional<std::wstring> {
    const std::wstring steps[] = {
        L"!set 40071 对象", L"!set 40072 公式", L"!click 40142", a1, b2, kOk, L"!type *2", kOk, L"0,0"};
    if (step == std::ssize(steps)) return std::nullopt;
    // Step 3 is the first picked point. The main window has to take input at that moment, although
    // two dialogs are open.
    if (step == 3) wasFree = isFree();
    return steps[step++];
  };
  type({L"field", L"!set 40071 对象", L"!set 40072 公式", L"!rclick 40147", L"!click 1795"});
  // The function refers to variables of this test, so it must not stay behind.
  host.machine.user.more = nullptr;
  EXPECT_TRUE(wasFree);
  EXPECT_TRUE(isFree());
  EXPECT_EQ(newestText(), L"34");
}

TEST_F(FormulaFields, KeepATableThatWasNamedByItsNumber) {
  // (1+2)*(3) is 9. Its first and last parentheses belong to different groups: taking them off as
  // a pair would leave 1+A1)*(B1.
  const std::wstring copied =
      text::format(L"!set 40147 (1+Table(%llu).A1)*(Table(%llu).B1)", table.number(), table.number());
  EXPECT_EQ(formula({copied.c_str()}), L"9");
  KxDbObjectId whole;
  KxDbObjectPointer<KxDbMText>(newest())->getField(L"TEXT", whole);
  const KxDbObjectPointer<KxDbField> field(KxDbObjectPointer<KxDbField>(whole)->childIds()[0]);
  EXPECT_TRUE(kxdbGetFieldObjectIds(field.get()).contains(table)) << "its number changes with each session";
  // Parentheses at both ends aren't always a pair.
  EXPECT_EQ(edit({L"!focus 40147", L"!key end", L"!type +1", L"!set 40156 小数", L"!set 40157 0"}), L"10");
}

// Drawings keep them with points.
TEST_F(FormulaFields, HaveCommasBeforeDecimalsWhereTheUserWritesSo) {
  host.machine.settings.language = "de-DE";
  // Both ways of writing are accepted in one formula: 2 * 1.25 + 0.5 = 3.
  const std::wstring typed = text::format(L"!set 40147 Table(%llu).A1*1,25+0.5", table.number());
  EXPECT_EQ(formula({typed.c_str(), L"!click 40148", L"!set 40156 小数", L"!set 40157 0.00"}), L"3.00");
  EXPECT_EQ(edit({L"!focus 40147", L"!key end", L"!type +1,5"}), L"4.50");
  EXPECT_EQ(seen(40147), text::format(L"Table(%llu).A1*1,25+0,5+1,5", table.number()));
  // The formula was typed with commas. Under a language with points it must still be read the
  // same: 4.5 + 1.5 = 6.
  host.machine.settings.language = "ja-JP";
  EXPECT_EQ(edit({L"!focus 40147", L"!key end", L"!type +1.5"}), L"6.00");
}

TEST_F(FormulaFields, ReadWhatCellsRead) {
  const struct {
    const char* language;
    const wchar_t *typed, *shown;
  } cases[] = {
      {"zh-CN", L"\uFF11\uFF0B\uFF12", L"3.00"},
      {"en-GB", L"1,234.5*2", L"2469.00"},
      {"en-GB", L".5*2", L"1.00"},
      {"de-DE", L"1 234,5*2", L"2469.00"},
      {"de-DE", L",5*2", L"1.00"},
      {"de-DE", L"1.234.567,25+2", L"1234569.25"},
      {"de-DE", L"1.234.567+1", L"1234568.00"},
      {"de-DE", L"0.500*2+1.25", L"2.25"},
      {"de-DE", L"1.000*2", L"####"},
      {"de-DE", L"12 34,5", L"####"},
      {"sv-SE", L"1.000*2", L"2.00"},
      {"sv-SE", L"1 000*2", L"2000.00"},
  };
  // Each entry goes through both ways in, a cell of the table and the formula box, which must
  // agree. A single point before three digits is refused in German, where 1.000 could be one or a
  // thousand. 0.500 can't be a group because of its leading zero, and Swedish groups with spaces,
  // so there 1.000 is one.
  for (const auto& [language, typed, shown] : cases) {
    host.machine.settings.language = language;
    type({L"table write", a1.c_str(), L"C1", (std::wstring(L"=") + typed).c_str()});
    const auto number = shownNumber(KxDbObjectPointer<KxDbTable>(table)->value(0, 2));
    EXPECT_EQ(number ? text::format(L"%.2f", *number) : L"####", shown) << typed;
    const std::wstring entry = std::wstring(L"!set 40147 ") + typed;
    EXPECT_EQ(formula({entry.c_str(), L"!click 40148", L"!set 40156 小数", L"!set 40157 0.00"}), shown)
        << typed;
  }
  host.machine.settings.language = "de-DE";
  // A full-width letter names the cell and a semicolon parts the arguments, since the comma is
  // taken by decimals: (2 + 3) * 1.5 = 7.5, shown with a comma.
  type({L"table edit", a1.c_str(), L"C2", L"!key ctrl+f", L"!set 40071 对象", L"!set 40072 公式",
        L"!set 40147 Sum(Ａ1;B1)*1,5", kOk, L"!key ctrl+enter"});
  EXPECT_EQ(KxDbObjectPointer<KxDbTable>(table)->textString(1, 2), L"7,5");
}

TEST_F(FormulaFields, AreNotTakenWithoutAFormula) {
  // The first OK meets an empty box and brings the message. After that is answered, the dialog
  // must still be open to take the 1.
  EXPECT_EQ(formula({kOk, L"ok", L"!set 40147 1"}), L"1");
  EXPECT_NE(shown().find(L"字段代码无效"), std::wstring::npos);
}

}  // namespace
