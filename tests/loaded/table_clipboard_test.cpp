/*
 * Copies, cuts and pastes cells of tables with keys, and checks the texts, merges, formulas,
 * messages and undo steps that result. addTable builds a table of known measures, pixelOf turns a
 * cell of it into a pixel, select drags from one cell to another, and write goes through the
 * command line. A test selects cells, presses a key for copy or cut, selects the first cell of the
 * target and pastes. A cut and its paste are two steps, so taking back a move needs U twice.
 */
#include "host/kxcore/documents.h"
#include "kxcore/coordinates.h"
#include "kxcore/system.h"
#include "kxcore/table_editor.h"
#include "kxdb/block.h"
#include "kxdb/database.h"
#include "kxdb/mtext.h"
#include "kxdb/table.h"
#include "tests/support/command_test.h"

namespace {

// Cells that the user copies from one table to another with keys alone.
class TableClipboard : public CommandTest {
 protected:
  using Table = KxDbObjectPointer<KxDbTable>;

  KxDbObjectId addTable(double x, const wchar_t* text) {
    const KxDbObjectPointer<KxDbBlockTableRecord> space(drawing.database->modelSpaceId(), KxDb::kForWrite);
    const Table table(new KxDbTable);
    space->appendKxDbEntity(table.get());
    table->setPosition({x, 200, 0});
    table->setNumRows(4);
    table->setNumColumns(3);
    // pixelOf counts on these heights and widths, so they have to change together.
    for (int r = 0; r < 4; ++r) table->setRowHeight(r, 10);
    for (int c = 0; c < 3; ++c) table->setColumnWidth(c, 30);
    // Cell i has row i / 3 and column i % 3, so a7 stands in B3. With an empty prefix the cells
    // show 0 to 11 but hold text, which sums and averages leave out until a test writes numbers
    // there.
    for (int i = 0; i < 12; ++i) table->setValue(i / 3, i % 3, 0, text::format(L"%s%d", text, i));
    return table->objectId();
  }

  std::wstring pixelOf(KxDbObjectId id, int row, int column) const {
    // The middle of the cell: row 1, column 2 of a table at 50,200 gives 50 + 75 and 200 - 15, so
    // 125,185. The view must show that point for the mouse to reach it.
    const KxGePoint3d at = Table(id)->position() + KxGeVector3d{column * 30 + 15.0, row * -10 - 5.0, 0};
    const KxGePoint3d pixel = vrtfWorld2Screen(nullptr, nullptr) * at;
    return text::format(L"%d %d", static_cast<int>(pixel.x), static_cast<int>(pixel.y));
  }
  void select(KxDbObjectId id, int row, int column, int lastRow, int lastColumn) {
    // With the same cell at both ends, this selects that one cell.
    type({(L"!drag " + pixelOf(id, row, column) + L" " + pixelOf(id, lastRow, lastColumn)).c_str()});
  }
  void write(KxDbObjectId id, const wchar_t* cell, const std::wstring& text) {
    const KxGePoint3d corner = Table(id)->position();
    // The corner names the table, so this reaches older tables too, where "last" would mean the
    // newest. It is rounded to whole numbers, so tables have to stand on such.
    type({L"table write", text::format(L"%.0f,%.0f", corner.x, corner.y).c_str(), cell, text.c_str()});
  }
  static std::wstring textsOf(KxDbObjectId id) {
    const Table table(id);
    std::wstring all;
    for (int i = 0; i < 12; ++i) all += table->textString(i / 3, i % 3).view();
    return all;
  }
};

TEST_F(TableClipboard, CellsGoFromTableToTable) {
  const KxDbObjectId source = addTable(50, L"a"), target = addTable(200, L"b");
  Table(source, KxDb::kForWrite)->mergeCells(1, 1, 1, 2);
  select(source, 1, 0, 2, 2);
  type({L"!key ctrl+c", L"!key esc"});
  select(target, 2, 0, 2, 0);
  type({L"!key ctrl+v", L"!key esc"});
  // The two copied rows land on rows 3 and 4. a5 is missing because it was merged into a4, and
  // that merge comes along, now in B3:C3.
  EXPECT_EQ(textsOf(target), L"b0b1b2b3b4b5a3a4a6a7a8") << shown();
  EXPECT_TRUE(Table(target)->isMergedCell(2, 2));
  EXPECT_EQ(entityCount(), 2);
  // One U takes back the whole paste, with its merge.
  type({L"u"});
  EXPECT_EQ(textsOf(target), L"b0b1b2b3b4b5b6b7b8b9b10b11");

  select(source, 2, 0, 3, 0);
  type({L"!key ctrl+x", L"!key esc"});
  EXPECT_EQ(textsOf(source), L"a0a1a2a3a4a7a8a10a11");
  select(target, 0, 2, 0, 2);
  type({L"!key ctrl+v", L"!key esc"});
  EXPECT_EQ(textsOf(target), L"b0b1a6b3b4a9b6b7b8b9b10b11");
}

TEST_F(TableClipboard, ACopyLeavesTheDrawingAsItWasSaved) {
  const KxDbObjectId id = addTable(50, L"a");
  ASSERT_EQ(drawing.database->saveAs(L"C:\\saved.dwg"), Kstx::eOk);
  // Saving has just set the mark for changes, so a copy that raises it would make an untouched
  // drawing look changed. The cut at the end has to raise it.
  const int before = kxdbGetDbmod(drawing.database.get());
  select(id, 1, 0, 2, 2);
  type({L"!key ctrl+c", L"!key esc", L"copyclip last", L"", L"copybase 0,0", L"last", L""});
  EXPECT_EQ(kxdbGetDbmod(drawing.database.get()), before);
  type({L"cutclip last", L""});
  EXPECT_NE(kxdbGetDbmod(drawing.database.get()), 0);
}

// U then takes back what was done before.
TEST_F(TableClipboard, ARefusedPasteIsNoStep) {
  const KxDbObjectId source = addTable(50, L"a"), target = addTable(200, L"b");
  type({L"table write", L"last", L"A1", L"mine"});
  select(source, 0, 0, 1, 1);
  type({L"!key ctrl+c", L"!key esc"});
  select(target, 3, 2, 3, 2);
  // Two rows and two columns don't fit at C4, the last cell, so nothing is pasted. U then takes
  // back "mine", which shows that the refused paste left no step to undo.
  type({L"!key ctrl+v", L"!click ok", L"!key esc", L"u"});
  EXPECT_NE(shown().find(L"Range Mismatch"), std::wstring::npos);
  EXPECT_EQ(textsOf(target), L"b0b1b2b3b4b5b6b7b8b9b10b11");
}

// The user's rows, columns and cells go elsewhere, and what was added up stays that.
TEST_F(TableClipboard, FormulasFollowTheCellsThatTheUserMoves) {
  const KxDbObjectId id = addTable(50, L"");
  const auto write = [&](const wchar_t* cell, const wchar_t* text) {
    type({L"table write", L"last", cell, text});
  };
  for (const auto& [cell, text] : {std::pair(L"A1", L"10"), std::pair(L"A2", L"20"),
                                   std::pair(L"A3", L"=Sum(A1:A2)"), std::pair(L"C1", L"=A3*2")})
    write(cell, text);
  const auto choose = [&](int row, int column, const wchar_t* command) {
    const std::wstring at = pixelOf(id, row, column);
    type({(L"!press " + at).c_str(), (L"!release " + at).c_str(), (L"!rpress " + at).c_str(), command,
          L"!key esc"});
  };
  // Gives the cell itself and C1, which doubles the sum from another column and so shows whether
  // references to a moved formula hold.
  const auto results = [&](int row, int column) {
    const Table table(id);
    return std::wstring(table->textString(row, column).view()) + L" " + table->textString(0, 2).kszPtr();
  };
  choose(1, 0, L"!click 65244");
  // The new row lies inside the summed range, so its 5 counts: 10 + 5 + 20 = 35, now one row
  // further down.
  write(L"A2", L"5");
  EXPECT_EQ(results(3, 0), L"35 70") << shown();
  type({L"u", L"u"});
  EXPECT_EQ(results(2, 0), L"30 60");
  choose(1, 0, L"!click 65246");
  EXPECT_EQ(results(1, 0), L"10 20") << shown();
  // This removes the row of the sum itself, so C1 has nothing left to read.
  choose(1, 0, L"!click 65246");
  EXPECT_EQ(results(0, 0), L"10 ####") << shown();
  type({L"u", L"u"});
  EXPECT_EQ(results(2, 0), L"30 60");

  select(id, 0, 0, 2, 0);
  type({L"!key ctrl+x", L"!key esc"});
  select(id, 0, 1, 0, 1);
  type({L"!key ctrl+v", L"!key esc"});
  EXPECT_EQ(results(2, 1), L"30 60") << shown();
  EXPECT_EQ(shown().find(L"Pasted formulas"), std::wstring::npos);
  type({L"u", L"u"});
  EXPECT_EQ(results(2, 0), L"30 60");
}

// Who makes room for a part, or gives the parts another order, has the same parts in the sum.
TEST_F(TableClipboard, ASumGoesOnCountingItsRowsThatMoveAlongIt) {
  // Rows count from 0, so the parts 1, 6 and 8 stand in rows 1 to 3 and the 100 in row 5. Up to
  // row 4 the 8 is still counted. Moved to row 6 it lies beyond the 100, and a range stretched
  // that far would give 115, so the sum keeps 1 + 6 = 7.
  const struct {
    int first, last, to;  // rows
    const wchar_t* sum;
  } cases[] = {{3, 3, 4, L"15"}, {2, 3, 3, L"15"}, {1, 1, 4, L"15"}, {3, 3, 0, L"15"}, {3, 3, 6, L"7"}};
  type({L"table 50,200 8 2"});
  const KxDbObjectId list = newest<KxDbTable>()->objectId();
  for (const auto& [cell, text] : {std::pair(L"A2", L"1"), std::pair(L"A3", L"6"), std::pair(L"A4", L"8"),
                                   std::pair(L"A6", L"100"), std::pair(L"B8", L"=Sum(A2:A4)")})
    write(list, cell, text);
  const auto press = [&](int first, int last) {
    // The rows of this table are 9 high, unlike those of addTable: row 1 has its middle at 186.5.
    const auto place = [](int row) { return text::format(L" 70,%g", 200 - 9 * (row + 0.5)); };
    type({(L"!press" + place(first)).c_str(), (L"!release" + place(last)).c_str()});
  };
  for (const auto& [first, last, to, sum] : cases) {
    SCOPED_TRACE(text::format(L"%d to %d", first, to));
    press(first, last);
    type({L"!key ctrl+x", L"!key esc"});
    press(to, to);
    type({L"!key ctrl+v", L"!key esc"});
    EXPECT_EQ(Table(list)->textString(7, 1), sum) << shown();
    type({L"u", L"u"});
    EXPECT_EQ(Table(list)->textString(7, 1), L"15");
  }
}

// Formulas stay right that name the cells, and those that go along.
TEST_F(TableClipboard, FormulasFollowCellsIntoAnotherTable) {
  const KxDbObjectId source = addTable(50, L""), target = addTable(200, L"");
  const auto numbered = [](KxDbObjectId id) { return text::format(L"Table(%llu)", id.number()); };
  write(source, L"A1", L"10");
  write(source, L"A2", L"20");
  write(source, L"B1", L"3");
  write(source, L"A3", L"=Sum(A1:A2)*B1");  // goes along
  write(source, L"C1", L"=A3+B1");
  write(source, L"C2", L"=Sum(A1:A2,B1)");
  write(source, L"C3", L"=Average( A1:A2 , B1:B2 )*2");
  write(source, L"C4", L"=Count(A1,B1)+Sum(A1:B2)");
  write(target, L"C1", L"=" + numbered(source) + L" .A1+" + numbered(source) + L".Evaluate(Sum(A1:A2))");
  const auto results = [&] {
    std::wstring all;
    for (int row = 0; row < 4; ++row) all += std::wstring(Table(source)->textString(row, 2).view()) + L" ";
    return all + Table(target)->textString(0, 2).kszPtr();
  };
  // A3 is 30 * 3 = 90, so C1 is 93 and C2 is 33. B2 holds text, so C3 is 33 / 3 * 2 = 22 and C4 is
  // 2 + 33 = 35. The other table adds 10 + 30.
  EXPECT_EQ(results(), L"93 33 22 35 40") << shown();
  select(source, 0, 0, 2, 0);
  type({L"!key ctrl+x", L"!key esc"});
  select(target, 1, 1, 1, 1);
  type({L"!key ctrl+v", L"!key esc"});
  EXPECT_EQ(Table(target)->textString(3, 1), L"90") << shown();
  // Count(A1,B1) still finds both cells, but A1:B2 keeps its place and has B1 alone to add: 2 + 3
  // = 5.
  EXPECT_EQ(results(), L"93 33 22 5 40") << "a range of which only some cells go stays where it is";
  write(target, L"B2", L"40");
  write(source, L"B1", L"1");
  // The moved 10 is now 40 and B1 is 1. The moved formula gives 60 * 1, so C1 and C2 are 61, C3 is
  // 61 / 3 * 2, C4 is 2 + 1, and the formula in the other table gives 40 + 60.
  EXPECT_EQ(results(), L"61 61 40.66666667 3 100") << shown();
  type({L"u", L"u"});
  EXPECT_EQ(results(), L"93 33 22 5 40");
  type({L"u", L"u"});
  EXPECT_EQ(results(), L"93 33 22 35 40");
  type({L"mredo", L"2"});
  EXPECT_EQ(results(), L"93 33 22 5 40");

  // The way back has to restore each reference, also the range that had stayed behind: C4 counts
  // 35 again.
  select(target, 1, 1, 3, 1);
  type({L"!key ctrl+x", L"!key esc"});
  select(source, 0, 0, 0, 0);
  type({L"!key ctrl+v", L"!key esc"});
  EXPECT_EQ(results(), L"93 33 22 35 40");
}

TEST_F(TableClipboard, NoFormulaCountsCellsThatWentToAnotherDrawing) {
  const KxDbObjectId source = addTable(50, L"");
  write(source, L"A1", L"10");
  write(source, L"B1", L"5");
  write(source, L"C1", L"=Sum(A1,B1)");
  select(source, 0, 0, 0, 0);
  type({L"!key ctrl+x", L"!key esc"});
  // A cut cell counts as empty while it waits for its paste. Once it has gone to the other
  // drawing, the formula can't reach it and shows an error instead of a sum that lacks the 10.
  EXPECT_EQ(Table(source)->textString(0, 2), L"5");
  const Document& other = host.documents.create();
  type({L"table 50,200 4 3", L"!press 55,195", L"!release 55,195", L"!key ctrl+v", L"!key esc"});
  EXPECT_NE(other.database.get(), drawing.database.get());
  EXPECT_EQ(Table(source)->textString(0, 2), L"####") << shown();
  // U works on the current drawing, so the first one has to be made current again. The first U
  // takes back what the paste did to the formula here, the second the cut.
  host.documents.activate(&drawing);
  type({L"u"});
  EXPECT_EQ(Table(source)->textString(0, 2), L"5");
  type({L"u"});
  EXPECT_EQ(Table(source)->textString(0, 2), L"15");
}

// The price of the room that stood there would pass for that of the copied one.
TEST_F(TableClipboard, ARowThatIsPastedOverAnotherLeavesNothingOfIt) {
  const KxDbObjectId id = addTable(50, L"");
  for (const auto& [cell, text] :
       {std::pair(L"A1", L"R1"), std::pair(L"A2", L"R2"), std::pair(L"B2", L"12.5"),
        std::pair(L"C2", L"=B2*2"), std::pair(L"A4", L"=Sum(B1:C3)")})
    write(id, cell, text);
  // Leaves row 1 with nothing but R1, so that the paste brings empty cells, too. C3 keeps its
  // text, which the sum passes over.
  for (const auto& [row, column] : {std::pair(0, 1), std::pair(0, 2), std::pair(2, 0), std::pair(2, 1)})
    Table(id, KxDb::kForWrite)->deleteContent(row, column);
  const auto rows = [&] {
    const Table table(id);
    std::wstring all;
    for (int i = 0; i < 6; ++i) all += table->textString(i / 3, i % 3).view();
    return all + L" " + table->textString(3, 0).kszPtr();
  };
  EXPECT_EQ(rows(), L"R1R212.525 37.5") << shown();
  for (const wchar_t* keys : {L"!key ctrl+c", L"!key ctrl+x"}) {
    select(id, 0, 0, 0, 2);
    type({keys, L"!key esc"});
    select(id, 1, 0, 1, 0);
    type({L"!key ctrl+v", L"!key esc"});
    // The empty cells have to replace 12.5 and its double, so the sum falls from 37.5 to 0.
    // Character 10 of the key step is c or x; after a cut, R1 stands in the second row alone.
    EXPECT_EQ(rows(), keys[10] == L'c' ? L"R1R1 0" : L"R1 0") << shown();
    type({L"u"});
    if (keys[10] == L'x') type({L"u"});
    EXPECT_EQ(rows(), L"R1R212.525 37.5");
  }
}

TEST_F(TableClipboard, AFormulaThatReadsAnotherTableCanBeMovedAgain) {
  const KxDbObjectId source = addTable(50, L""), target = addTable(200, L"");
  write(source, L"A1", L"7");
  write(source, L"B1", L"=A1");
  KxDbObjectId from = source;
  for (int row = 0, column = 1; row < 3; ++row) {
    // The formula goes from B1 of the source to A1, A2 and A3 of the target. From the second round
    // on it is cut from a table other than the one it reads, and must still find the 7.
    select(from, row > 0 ? row - 1 : 0, column, row > 0 ? row - 1 : 0, column);
    type({L"!key ctrl+x", L"!key esc"});
    select(target, row, 0, row, 0);
    type({L"!key ctrl+v", L"!key esc"});
    EXPECT_EQ(Table(target)->textString(row, 0), L"7") << shown();
    from = target;
    column = 0;
  }
}

TEST_F(TableClipboard, CellsKeepWhatTheyShowByThemselves) {
  const KxDbObjectId id = addTable(50, L"");
  KxValue part(0.125);
  part.setUnitType(KxValue::kPercentage);
  // The unit and the format belong to the value of the cell, so a paste that took the bare 0.125
  // would not show 12.5%.
  part.setFormat(L"%lu2%pr1");
  Table(id, KxDb::kForWrite)->setValue(0, 0, 0, part);
  select(id, 0, 0, 0, 0);
  type({L"!key ctrl+c", L"!key esc"});
  select(id, 1, 1, 1, 1);
  type({L"!key ctrl+v", L"!key esc"});
  EXPECT_EQ(Table(id)->textString(0, 0), L"12.5%");
  EXPECT_EQ(Table(id)->textString(1, 1), L"12.5%");
}

// The clipboard has nothing of the drawing but the cells.
TEST_F(TableClipboard, FieldsOfCopiedCellsGoOnFollowingOtherObjects) {
  const KxDbObjectId source = addTable(50, L""), target = addTable(200, L""), other = addTable(350, L"");
  Table(source, KxDb::kForWrite)->setValue(1, 1, 0, 6);
  Table(target, KxDb::kForWrite)->setValue(1, 1, 0, 7);
  Table(other, KxDb::kForWrite)->setValue(0, 0, 0, 5);
  write(source, L"A1", text::format(L"=Table(%llu).$A$1*2+$B$2", other.number()));
  // A copied $B$2 reads the cell of its new table: 5 * 2 + 7 = 17. A cut one goes on reading the
  // source: 5 * 2 + 6 = 16. Both follow the third table, so its 50 gives 107 and 106.
  for (const auto& [keys, now, later] :
       {std::tuple(L"!key ctrl+c", L"17", L"107"), std::tuple(L"!key ctrl+x", L"16", L"106")}) {
    select(source, 0, 0, 0, 0);
    type({keys, L"!key esc"});
    select(target, 0, 2, 0, 2);
    type({L"!key ctrl+v", L"!key esc"});
    EXPECT_EQ(Table(target)->textString(0, 2), now) << shown();
    Table(other, KxDb::kForWrite)->setValue(0, 0, 0, 50);
    type({L"updatefield", L"all", L""});
    EXPECT_EQ(Table(target)->textString(0, 2), later) << shown();
    // The next round starts from 5 again.
    Table(other, KxDb::kForWrite)->setValue(0, 0, 0, 5);
  }
}

TEST_F(TableClipboard, ACopiedAreaCanBeEditedAsTheFirstOne) {
  type({L"circle 20,100 2"});
  const KxDbObjectId id = addTable(50, L"");
  // 22,100 lies on the circle of radius 2, whose area is 12.5664.
  type({(L"!dblclick " + pixelOf(id, 0, 0)).c_str(), L"!key ctrl+a", L"!key ctrl+f", L"!set 40071 对象",
        L"!set 40072 对象", L"!click 40082", L"!pick 22,100", L"!set 40085 Area", L"!click 40075",
        L"!key ctrl+enter"});
  select(id, 0, 0, 0, 0);
  type({L"!key ctrl+c", L"!key esc"});
  select(id, 0, 1, 0, 1);
  type({L"!key ctrl+v", L"!key esc"});
  // No object is picked this time: the copied field has to know its circle, and the first cell
  // must keep the area when the copy changes to the radius.
  type({(L"!dblclick " + pixelOf(id, 0, 1)).c_str(), L"!key ctrl+a", L"!key ctrl+f", L"!set 40085 Radius",
        L"!click 40075", L"!key ctrl+enter"});
  EXPECT_EQ(Table(id)->textString(0, 0), L"12.5664") << shown();
  EXPECT_EQ(Table(id)->textString(0, 1), L"2.0000") << shown();
}

TEST_F(TableClipboard, CopiedFormulasNameTheCellsBesideThem) {
  const KxDbObjectId id = addTable(50, L"");
  {
    const Table table(id, KxDb::kForWrite);
    for (int row = 0; row < 3; ++row) table->setValue(row, 0, 0, row + 1);
  }
  // References without $ move with the copy, and so does the open end of A$1:A1. B1 gives 10 + 1 +
  // 1 + 1 = 13, B2 gives 20 + 1 + 1 + 3 = 25 and B3 gives 30 + 1 + 1 + 6 = 38.
  type({L"table write", L"last", L"B1", L"=A1*10+$A$1+A$1+Sum(A$1:A1)"});
  const auto results = [&] {
    const Table table(id);
    std::wstring all;
    for (int row = 0; row < 4; ++row) all += text::format(L"%s ", table->textString(row, 1));
    return all;
  };
  select(id, 0, 1, 0, 1);
  type({L"!key ctrl+c", L"!key esc"});
  // One copied cell fills both selected ones, as a single step for U.
  select(id, 1, 1, 2, 1);
  type({L"!key ctrl+v", L"!key esc"});
  EXPECT_EQ(results(), L"13 25 38 10 ");
  type({L"u"});
  EXPECT_EQ(results(), L"13 4 7 10 ");
  // Shows that the pasted formulas still work after redo: 40 + 1 + 1 + 7 = 49.
  type({L"redo", L"table write", L"last", L"A3", L"4"});
  EXPECT_EQ(results(), L"13 25 49 10 ");
  EXPECT_EQ(shown().find(L"Pasted formulas"), std::wstring::npos);
  // The reference to the column on the left would now lie before column A, so the cell shows an
  // error.
  select(id, 1, 0, 1, 0);
  type({L"!key ctrl+v", L"!key esc"});  // there is no column beside it
  EXPECT_EQ(Table(id)->textString(1, 0), L"####");
}

TEST_F(TableClipboard, ACutFormulaThatReadsSomethingElseSaysSo) {
  const KxDbObjectId source = addTable(50, L""), target = addTable(200, L"");
  for (const KxDbObjectId& id : {source, target}) {
    const Table table(id, KxDb::kForWrite);
    table->setValue(0, 0, 0, id == source ? 100 : 0);
    table->setValue(1, 0, 0, 3);
  }
  type({L"table write", L"last", L"C1", L"=A1+A2"});
  select(target, 0, 2, 0, 2);
  type({L"!key ctrl+x", L"!key esc"});
  select(target, 1, 2, 1, 2);
  // Inside its table a cut formula keeps its cells and its result, so there is nothing to tell.
  type({L"!key ctrl+v", L"!key esc"});
  EXPECT_EQ(Table(target)->textString(1, 2), L"3");
  EXPECT_EQ(shown().find(L"Pasted formulas"), std::wstring::npos);
  select(source, 3, 1, 3, 2);
  type({L"!key ctrl+v", L"!key esc"});
  // Here A1 and A2 are those of the other table, 100 + 3 instead of 0 + 3, so the message has to
  // name the cell.
  EXPECT_EQ(Table(source)->textString(3, 2), L"103");
  EXPECT_NE(shown().find(L"other results than before: C4"), std::wstring::npos) << shown();
}

TEST_F(TableClipboard, WhatSumsLeaveOutIsToldAfterAPasteToo) {
  const KxDbObjectId id = addTable(50, L"");
  write(id, L"A2", L"3");
  write(id, L"A3", L"4");
  write(id, L"A4", L"=Sum(A2:A3)");
  write(id, L"C1", L"12 pcs");
  select(id, 0, 2, 0, 2);
  type({L"!key ctrl+c"});
  select(id, 1, 0, 1, 0);
  // "12 pcs" replaces the 3 that the sum in A4 has counted, and as text it drops out.
  type({L"!key ctrl+v", L"!key esc"});
  EXPECT_NE(shown().find(L"Sums leave out A2"), std::wstring::npos) << shown();
  // This time the clipboard is filled in the text editor and not from a cell; the message has to
  // come all the same.
  type({L"-text 300,0 5 0 5.5 kW", L"ddedit last", L"!key ctrl+a", L"!key ctrl+c", L"!key ctrl+enter", L""});
  select(id, 2, 0, 2, 0);
  type({L"!key ctrl+v", L"!key esc"});
  EXPECT_EQ(Table(id)->textString(2, 0), L"5.5 kW");
  EXPECT_NE(shown().find(L"Sums leave out A3"), std::wstring::npos) << shown();
}

// A text without a height comes as other programs would give it, with a break at its end.
TEST_F(TableClipboard, ANumberThatIsPastedFromATextStaysOne) {
  const KxDbObjectId id = addTable(50, L"");
  for (const double height : {0.0, 2.5}) {
    {
      // The text is closed at the end of these braces, before ddedit opens it.
      const KxDbObjectPointer<KxDbBlockTableRecord> space(drawing.database->modelSpaceId(), KxDb::kForWrite);
      const KxDbObjectPointer<KxDbMText> text(new KxDbMText);
      text->setDatabaseDefaults(drawing.database.get());
      space->appendKxDbEntity(text.get());
      text->setTextStyle(drawing.database->textstyle());
      text->setTextHeight(height);
      text->setContents(L"12.5");
    }
    type({L"ddedit", L"last", L"!key ctrl+a", L"!key ctrl+c", L"!click close", L"!key ctrl+enter", L""});
    // Each height gets a cell of its own, so the second round can't pass on the number of the
    // first.
    const int column = height == 0 ? 0 : 1;
    select(id, 0, column, 0, column);
    type({L"!key ctrl+v", L"!key esc"});
    const KxValue pasted = Table(id)->value(0, column);
    EXPECT_TRUE(pasted.get<double>()) << height << ": " << pasted.format().kszPtr();
  }
}

}  // namespace
