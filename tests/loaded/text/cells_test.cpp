/*
 * Drives the table cell editor by scripted input and checks what the cells hold afterwards. type()
 * feeds its steps in order: a plain string answers the command or the open editor, one with "!"
 * presses keys, sets controls or clicks. Results come from the newest table in the drawing or from
 * shown(), the transcript. That transcript grows from command to command, so a listing is searched
 * from its last heading. user() only queues steps, which the next type() runs before its own.
 */
#include "kxcore/main_frame.h"
#include "kxdb/table.h"
#include "platform/machine/machine.h"
#include "platform/user/user.h"
#include "tests/support/command_test.h"
#include "win/window.h"

namespace {

using CellEdit = CommandTest;

// Tab walks A1, B1, A2, B2, and one more adds row 3 and lands in A3. Shift+Tab goes back to B2,
// where typing replaces "b". Home in the second command keeps "old" and puts "very " before it;
// one u takes that whole command back.
TEST_F(CellEdit, GoesFromCellToCellAndAddsRows) {
  type({L"table 0,0 2 2"});
  type({L"table edit", L"last", L"A1", L"!type old", L"!key tab", L"!type 12", L"!key tab", L"!type a",
        L"!key tab", L"!type b", L"!key tab", L"!type c", L"!key shift+tab", L"!type new b",
        L"!key ctrl+enter"});
  type({L"table edit", L"last", L"A1", L"!key home", L"!type very ", L"!key tab", L"!key ctrl+enter"});
  type({L"list last", L""});
  const std::wstring list = shown().substr(shown().rfind(L"TABLE  "));
  EXPECT_NE(list.find(L"  3 rows"), list.npos) << list;
  EXPECT_NE(list.find(L"  A1: very old\n  B1: 12\n  A2: a\n  B2: new b\n  A3: c\n"), list.npos) << list;
  type({L"u", L"list last", L""});
  EXPECT_EQ(shown().find(L"very old", shown().rfind(L"TABLE  ")), std::wstring::npos);
}

TEST_F(CellEdit, TypesOverTheCellThatACommandNames) {
  type({L"table 0,0 2 2", L"table write last a1 4", L"table edit last a1", L"!type 15", L"!key ctrl+enter"});
  EXPECT_EQ(newest<KxDbTable>()->textString(0, 0), L"15");
}

// As cells from a spreadsheet have it.
TEST_F(CellEdit, TakesFormulasAndNumbersInTheLookOfWhatTheyReplace) {
  type({L"table 0,0 2 2"});
  const auto table = [] { return newest<KxDbTable>(); };
  const KxDbObjectId id = table()->objectId();
  for (int i = 0; i < 4; ++i)
    KxDbObjectPointer<KxDbTable>(id, KxDb::kForWrite)
        ->setValue(i / 2, i % 2, 0, L"{\\fCalibri|b0|i0|c1|p54;\\L=2}");
  type({L"table edit last a1", L"!type 12.5", L"!key tab", L"!type =A1*2", L"!key tab", L"!type Bolt",
        L"!key tab", L"!key end", L"!key ctrl+enter"});
  // get() is null for another type, so this shows that 12.5 has become a number. B1 computes 12.5
  // * 2 = 25. B2 was only passed through, so its =2 stays text.
  EXPECT_TRUE(table()->value(0, 0).get<double>());
  EXPECT_EQ(table()->textString(0, 1), L"25") << shown();
  EXPECT_NE(table()->value(1, 0).get<KxString>()->find(L"Calibri"), -1);
  EXPECT_EQ(table()->textString(1, 1), L"=2");
  type({L"table edit last a1", L"!type 3", L"!key ctrl+enter"});
  EXPECT_EQ(table()->textString(0, 1), L"6");
  type({L"u", L"u", L"u"});
  EXPECT_EQ(table()->textString(0, 1), L"=2");
}

// By the height box of the panel, before anything is typed or with all letters chosen.
TEST_F(CellEdit, KeepsTheHeightOfItsLetters) {
  type({L"setvar MTEXTTOOLBAR 1", L"table 0,0 4 1", L"table write last a2 12", L"table write last a3 Bolt"});
  const auto table = [] { return newest<KxDbTable>(); };
  // A string holds the height code itself; for another value the code is in look().
  const auto isTwiceAsHigh = [&](int row) {
    const KxValue value = table()->value(row, 0);
    return (value.get<KxString>() ? *value.get<KxString>() : value.look()).find(L"\\H2x;") >= 0;
  };
  const auto edit = [&](int row, std::initializer_list<const wchar_t*> steps) {
    const std::wstring cell = text::format(L"table edit last a%d", row + 1),
                       height = text::format(L"!set 4002 %g", 2 * table()->textHeight(row, 0));
    user({cell.c_str(), L"!key ctrl+a", height.c_str(), L"!key enter"});
    user(steps);
    type({L"!key ctrl+enter"});
  };
  edit(0, {L"!type new"});
  edit(1, {});
  edit(2, {L"!key end", L"!type s"});
  edit(3, {L"!type =A2*2"});
  for (int row = 0; row < 3; ++row) EXPECT_TRUE(isTwiceAsHigh(row)) << row;
  EXPECT_EQ(table()->textString(2, 0), L"Bolts");
  EXPECT_EQ(table()->textString(3, 0), L"24");
  // These take back the edits of A4 and A3, one command each.
  type({L"u", L"u"});
  EXPECT_FALSE(isTwiceAsHigh(2));
}

TEST_F(CellEdit, ShowsAFormulaWithItsDigitsHoweverItsLettersLook) {
  type({L"setvar MTEXTTOOLBAR 1", L"table 0,0 4 2", L"table write last a1 1487.5",
        L"table write last b1 =A1*1", L"table write last b2 =10/3", L"table write last b3 =A1*2",
        L"table write last b4 =B1*2"});
  const auto table = [] { return newest<KxDbTable>(); };
  const KxDbObjectId id = table()->objectId();
  KxDbObjectPointer<KxDbTable>(id, KxDb::kForWrite)->setDataFormat(2, 1, L"%lu2%pr1%ps[{,}]");
  const auto looks = [&](const wchar_t* cell, const wchar_t* look) {
    type({L"table edit last", cell, L"!key ctrl+a", look, L"!key enter", L"!key ctrl+enter"});
  };
  const auto shownByAll = [&] {
    std::wstring all;
    for (int row = 0; row < 4; ++row) all += std::wstring(table()->textString(row, 1).view()) + L' ';
    return all;
  };
  const std::wstring before = shownByAll();
  EXPECT_EQ(before, L"1487.5 3.33333333 {2975.0} 2975 ");
  looks(L"b1", L"!key ctrl+u");
  looks(L"b2", L"!set 4002 9");
  looks(L"b3", L"!key ctrl+u");
  // B3 has a format of its own, hence the braces. A1 reaches B4 by way of B1, so an underline on
  // B1 must not spoil the number: 1000.25 * 1 * 2 = 2000.5.
  EXPECT_EQ(shownByAll(), before);
  type({L"table write last a1 1000.25"});
  EXPECT_EQ(shownByAll(), L"1000.25 3.33333333 {2000.5} 2000.5 ");
}

// In a formula the slash divides, 200 / 100 * 19 = 38, but in plain text 1/2 becomes a stacked
// fraction.
TEST_F(CellEdit, DividesInFormulasAndMakesFractionsElsewhere) {
  type({L"table 0,0 4 1", L"table write last a1 200", L"table edit last a2", L"!type =A1/100*19", L"!key tab",
        L"!type =(A1/2)", L"!key tab", L"!type a 1/2 b", L"!key ctrl+enter"});
  const auto table = newest<KxDbTable>();
  EXPECT_EQ(table->textString(1, 0), L"38");
  EXPECT_EQ(table->textString(2, 0), L"100");
  EXPECT_NE(table->value(3, 0).get<KxString>()->find(L"\\S1/2;"), -1);
}

TEST_F(CellEdit, GoesOnWhileTheFindWindowIsOpen) {
  type({L"table 0,0 2 2"});
  const std::vector<const wchar_t*> steps{L"!key tab", L"!type next", L"!key ctrl+enter"};
  // Gives the steps that follow the queued ones. The first call puts the focus back on the text,
  // so the keys reach the cell while the window is open. It refers to locals, so it is taken off
  // before they end.
  host.machine.user.more = [&, next = std::size_t{0}]() mutable -> std::optional<std::wstring> {
    if (next == 0) SetFocus(kdsw_kstxDocWnd());  // from the window back to the text
    return next < steps.size() ? std::optional<std::wstring>(steps[next++]) : std::nullopt;
  };
  type({L"table edit", L"last", L"B2", L"!type end", L"!key ctrl+r"});
  host.machine.user.more = nullptr;
  type({L"list last", L""});
  const std::wstring list = shown().substr(shown().rfind(L"TABLE  "));
  EXPECT_NE(list.find(L"  3 rows"), list.npos) << list;
  EXPECT_NE(list.find(L"  B2: end\n  A3: next\n"), list.npos) << list;
}

}  // namespace
