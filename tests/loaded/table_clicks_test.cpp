/*
 * Works on tables with the mouse, menus and typed commands, and checks which cells are selected,
 * edited, merged, linked or filled. A mouse step with a space between its numbers means a pixel of
 * the view, one with a comma a point of the drawing. A table of 4 rows and 3 columns at 100,170
 * has A1 under pixel 340 360, with columns 140 pixels and rows 30 pixels apart, so 620 390 is C2.
 * Another size or zoom of the view at the start would move all these cells.
 */
#include "host/kxcore/documents.h"
#include "host/view/drawing_view.h"
#include "kxdb/block.h"
#include "kxdb/database.h"
#include "kxdb/table.h"
#include "platform/machine/files.h"
#include "platform/machine/machine.h"
#include "platform/machine/transcript.h"
#include "platform/user/user.h"
#include "tests/support/command_test.h"

namespace {

// The mouse rests where it is while the user zooms.
TEST_F(CommandTest, AClickSelectsOneCellOfATableAfterAZoom) {
  type({L"table", L"100,170", L"4", L"3", L"!press 340 360", L"!release 340 360"});
  EXPECT_EQ(drawing.view.surface.selectedCells, L"A1") << shown();
  // The same pixel now lies elsewhere on the table. A range such as A1:B2 would have a colon; the
  // last check is needed because an empty selection has none either.
  type({L"zoom", L"2x", L"!press 340 360", L"!release 340 360"});
  EXPECT_EQ(drawing.view.surface.selectedCells.find(L':'), std::wstring::npos) << shown();
  EXPECT_NE(drawing.view.surface.selectedCells, L"");
}

TEST_F(CommandTest, WhatIsTypedWithACommandCountsInsteadOfTheTableWithASelectedCell) {
  type({L"table 500,170 2 2", L"circle 0,0 5", L"table 100,170 4 3"});
  const auto afterAClick = [&](std::initializer_list<const wchar_t*> steps) {
    type({L"!press 340 360", L"!release 340 360"});
    EXPECT_NE(drawing.view.surface.selectedCells, L"");
    host.machine.transcript.clear();
    type(steps);
    return shown();
  };
  // 0,5 lies on the circle of radius 5, so the typed point has to win over the selected cell.
  std::wstring list = afterAClick({L"list 0,5", L""});
  EXPECT_NE(list.find(L"CIRCLE"), std::wstring::npos) << list;
  EXPECT_EQ(list.find(L"TABLE"), std::wstring::npos) << list;
  // The typed point leads to A1 of the other table. Without a point, the next command writes to A2
  // of the table with the selected cell, whose own A1 must stay empty.
  afterAClick({L"table write 500,170 A1 other"});
  afterAClick({L"table write A2 chosen"});
  EXPECT_EQ(newest<KxDbTable>()->textString(0, 0), L"");
  EXPECT_EQ(newest<KxDbTable>()->textString(1, 0), L"chosen");
  list = afterAClick({L"list 500,170", L""});
  EXPECT_NE(list.find(L"A1: other"), std::wstring::npos) << list;
  list = afterAClick({L"list"});
  EXPECT_NE(list.find(L"A2: chosen"), std::wstring::npos) << list;
}

// However fast it comes.
TEST_F(CommandTest, ADoubleClickOnACellEditsItsText) {
  type({L"table", L"100,170", L"4", L"3"});
  const auto text = [](int column) { return newest<KxDbTable>()->textString(0, column); };
  type({L"!dblclick 340 360", L"!type Bolt", L"!key ctrl+enter"});
  EXPECT_EQ(text(0), L"Bolt");
  type({L"!dblclick 340 360", L"!key end", L"!type s", L"!key ctrl+enter"});
  EXPECT_EQ(text(0), L"Bolts") << "on the table that is edited";
  // B1 is selected first, so the double click has to leave it and edit A1; B1 stays empty.
  type({L"!press 480 360", L"!release 480 360", L"!dblclick 340 360", L"!key end", L"!type !",
        L"!key ctrl+enter"});
  EXPECT_EQ(text(0), L"Bolts!");
  EXPECT_EQ(text(1), L"");
}

TEST_F(CommandTest, UndoNamesWhatWasDoneToCells) {
  type({L"table", L"100,170", L"4", L"3", L"!drag 340 360 340 390", L"!rpress 340 360", L"!click 65201",
        L"!rpress 340 360", L"!click 65204", L"!key esc"});
  // U takes the newest step first, so the names come in the reverse order of the clicks.
  for (const wchar_t* step : {L"Unmerge cells", L"Merge cells"}) {
    host.machine.transcript.clear();
    type({L"u"});
    EXPECT_NE(shown().find(step), std::wstring::npos) << shown();
  }
}

TEST_F(CommandTest, EscAtThePromptsOfTABLEChangesNothing) {
  type({L"table 100,170 4 3", L"table write last A1 Bolt", L"table break last 3", L"", L""});
  // Marks the end of what was shown so far, so that the search below covers the cancelled commands
  // alone.
  const std::size_t before = shown().size();
  for (const wchar_t* step :
       {L"table write last A1", L"table break last", L"table write last", L"table merge last"})
    type({step, L"!esc"});
  EXPECT_EQ(newest<KxDbTable>()->textString(0, 0), L"Bolt");
  KxArray<KxArray<int>> parts;
  KxArray<int> above, below;
  kxdbGetTableBreakInfo(newest<KxDbTable>().get(), parts, above, below);
  EXPECT_EQ(parts.length(), 2);
  EXPECT_EQ(shown().find(L"no such cells", before), std::wstring::npos) << shown();
  // Enter at the same prompt is an answer, unlike Esc: it empties the cell.
  type({L"table write last A1", L""});
  EXPECT_EQ(newest<KxDbTable>()->textString(0, 0), L"");
}

// The toolbar has no room but over the cell.
TEST_F(CommandTest, ADoubleClickAtTheEdgeOfTheViewEditsTheCellToo) {
  // The press gives the insertion point, 5 pixels across and 2 down, which puts the first cell
  // into the corner of the view.
  type({L"table", L"!press 5 2", L"3 2", L"table write last A1 Bolt", L"!dblclick 40 12", L"!key end",
        L"!type s", L"!key ctrl+enter", L"!key esc"});
  EXPECT_EQ(newest<KxDbTable>()->textString(0, 0), L"Bolts") << shown();
}

TEST_F(CommandTest, AMouseStepBesideTheViewSaysSo) {
  host.machine.user.typist = Typist::Person;
  // The text stands at y = 5000, outside the view, so the double click has no pixel to go to.
  type({L"-text 0,5000 2 0", L"far", L"!dblclick 1,5001"});
  EXPECT_NE(shown().find(L"The view doesn't show 1,5001."), std::wstring::npos) << shown();
}

TEST_F(CommandTest, AFieldThatAMenuPutsIntoACellIsToldWhereSumsLeaveItOut) {
  // A2 sums A1, which is still empty. The menu then puts a field into A1 that shows the picked
  // text, and "5.5 kW" is no number, so the sum leaves it out and has to say so.
  type({L"-text 100,0 5 0 5.5 kW", L"table 10,170 2 1", L"table write last A2 =Sum(A1:A1)", L"!press 30,165",
        L"!release 30,165", L"!rpress 30,165", L"!click 65236", L"!set 40071 对象", L"!click 40082",
        L"!pick 101,1", L"!set 40085 Contents", L"!click 40075", L"!key esc"});
  EXPECT_EQ(newest<KxDbTable>()->textString(0, 0), L"5.5 kW") << shown();
  EXPECT_NE(shown().find(L"Sums leave out A1"), std::wstring::npos) << shown();
}

TEST_F(CommandTest, MenusOfCellsAskForLinksFormulasAndBlocks) {
  host.machine.files.replace(L"C:\\prices.csv", "7\n8\n");
  {
    // The braces end before the commands run, so the objects opened for writing here are no longer
    // held when the commands need them.
    const KxDbObjectPointer<KxDbBlockTable> blocks(drawing.database->symbolTableId(KxDbBlockTable::desc()),
                                                   KxDb::kForWrite);
    const KxDbObjectPointer<KxDbBlockTableRecord> block(new KxDbBlockTableRecord);
    block->setName(L"Bolt");
    blocks->add(block.get());
  }
  type({L"table", L"100,170", L"4", L"3", L"!press 480 390", L"!release 480 390"});
  const auto table = [] { return newest<KxDbTable>(); };
  type({L"!drag 340 360 340 390", L"!rpress 340 360", L"!click 65252", L"Prices", L"C:\\prices.csv"});
  EXPECT_EQ(table()->textString(1, 0), L"8");
  // The linked file gave 7 and 8, so the sum is 15. The formula A1*2 further down gives 14.
  type({L"!press 480 360", L"!release 480 360", L"!rpress 480 360", L"!click 65228", L"A1:A2"});
  EXPECT_EQ(table()->textString(0, 1), L"15");
  type({L"!press 480 360", L"!release 480 360", L"!rpress 480 360", L"!click 65228", L"85,75"});
  EXPECT_EQ(table()->textString(0, 1), L"15") << "a point is no cell";
  type({L"!press 480 390", L"!release 480 390", L"!rpress 480 390", L"!click 65232", L"A1*2"});
  EXPECT_EQ(table()->textString(1, 1), L"14");
  type({L"!drag 340 360 340 390", L"!rpress 340 360", L"!click 65260"});
  EXPECT_FALSE(table()->isLinked(0, 0));
  type({L"!press 620 390", L"!release 620 390", L"!rpress 620 390", L"!click 65235", L"*Model_Space"});
  EXPECT_EQ(table()->numContents(1, 2), 0);
  // The name is found although the block is called Bolt.
  type({L"!press 620 390", L"!release 620 390", L"!rpress 620 390", L"!click 65235", L"bolt", L"!key esc"});
  EXPECT_FALSE(table()->blockTableRecordId(1, 2).isNull());
  // Who answers nothing has changed nothing.
  type({L"!press 620 378", L"!release 620 378", L"!rpress 620 378", L"!click 65228", L"", L"!key esc", L"u"});
  EXPECT_EQ(table()->numContents(1, 2), 0);
  type({L"u"});
  EXPECT_TRUE(table()->isLinked(0, 0));
  type({L"u"});
  EXPECT_EQ(table()->textString(1, 1), L"");
  // A block goes only into the cells that aren't locked.
  type({L"!press 620 360", L"!release 620 360", L"!rpress 620 360", L"!click 65215"});
  // C1 was locked by the click before, so of the two dragged cells C2 alone gets the block.
  type({L"!drag 620 360 620 390", L"!rpress 620 390", L"!click 65235", L"bolt", L"!key esc"});
  EXPECT_EQ(table()->numContents(0, 2), 0) << shown();
  EXPECT_FALSE(table()->blockTableRecordId(1, 2).isNull());
}

}  // namespace
