/*
 * Checks what becomes of formulas in table cells and texts when rows or columns are inserted,
 * deleted or merged around the cells they name. The tests fill tables of 6 rows and 5 columns in
 * the model space, change one, and look at the outcome in two ways: formulaOf reads the rewritten
 * formula straight from the field, while the tests of results update the fields first and then
 * compare the text shown. Several tests run once along rows and once along columns, with small
 * lambdas that swap the two indices, so both directions must give the same numbers.
 */
#include "host/kxcore/documents.h"
#include "host/kxdb/cell_writing.h"
#include "host/kxdb/drawing_state.h"
#include "host/kxdb/fields/named_cells.h"
#include "kxdb/block.h"
#include "kxdb/clone.h"
#include "kxdb/database.h"
#include "kxdb/field.h"
#include "kxdb/mtext.h"
#include "kxdb/table.h"
#include "tests/support/host_test.h"

namespace {

// Formulas whose cells move away under them.
class MovedCells : public DocumentTest {
 protected:
  using Table = KxDbObjectPointer<KxDbTable>;

  // The table spans A1 to E6 and comes back still open, so a test can write to it at once. Tests
  // that open it again by its id let go of this pointer first.
  Table addTable() {
    const KxDbObjectPointer<KxDbBlockTableRecord> space(drawing.database->modelSpaceId(), KxDb::kForWrite);
    Table table(new KxDbTable);
    table->setNumRows(6);
    table->setNumColumns(5);
    space->appendKxDbEntity(table.get());
    return table;
  }

  // The formula goes between the brackets of \AcExpr, where formulaOf finds it again. The quoted
  // A1 behind \f is a format and no reference to a cell: with a result of 30 the text shows A130.
  KxDbObjectId addText(const std::wstring& formula) {
    const KxDbObjectPointer<KxDbBlockTableRecord> space(drawing.database->modelSpaceId(), KxDb::kForWrite);
    const KxDbObjectPointer<KxDbMText> text(new KxDbMText);
    space->appendKxDbEntity(text.get());
    auto* field = new KxDbField;
    field->setFieldCode((L"\\AcExpr (" + formula + L") \\f \"A1\"").c_str());
    // The 0 in the marker is the place of the field in the list that is handed over with it, so
    // the two have to be changed together.
    text->setContents(L"%<\\_FldIdx 0>%", {field});
    return text->objectId();
  }

  // Behind its evaluator, with # for the number of the table.
  static std::wstring formulaOf(KxDbObjectId textField, KxDbObjectId table = {}) {
    const KxDbObjectPointer<KxDbField> whole(textField);
    // The outer field only wraps the evaluator, whose code holds the formula. A field without a
    // child can't be passed in here.
    const KxDbObjectPointer<KxDbField> field(whole->childIds()[0]);
    std::wstring code(field->getFieldCode().view());
    const std::wstring number = std::to_wstring(table.number());
    // The search begins at the front again after each replacement and comes to an end because #
    // has no digits. It replaces the digits wherever they stand, which lets the expected strings
    // do without numbers that differ from run to run.
    for (std::size_t at = code.find(number); at != code.npos; at = code.find(number))
      code.replace(at, number.size(), L"#");
    // Nine characters, the length of "\AcExpr (", go from the front, and everything from the last
    // closing bracket on goes from the end. So \AcExpr (Sum(A1:A2)) \f "A1" gives Sum(A1:A2), as
    // the last bracket is the outer one. A bracket inside a format would upset this.
    return code.substr(9, code.rfind(L')') - 9);
  }
  static std::function<Kstx::ErrorStatus(KxDbTable& table)> rowAt(int index, int count = 1) {
    // New rows inherit from the row above them; at index 0 there is none, so row 0 itself serves.
    // rowAt(4, 2) thus calls insertRowsAndInherit(4, 3, 2).
    return [=](KxDbTable& table) { return table.insertRowsAndInherit(index, index - (index > 0), count); };
  }
  static std::wstring formulaOfText(KxDbObjectId text, KxDbObjectId table) {
    KxDbObjectId field;
    KxDbObjectPointer<KxDbMText>(text)->getField(L"TEXT", field);
    return formulaOf(field, table);
  }
};

// A merged cell shows the same when its first row or column goes.
TEST_F(MovedCells, MergedContentsOutliveTheirFirstLine) {
  for (const bool areRows : {true, false}) {
    const Table table = addTable(), other = addTable();
    // Along counts in the direction in which lines get deleted, across in the other. With rows,
    // cell(0, 1) is B1; with columns it is A2.
    const auto cell = [&](int along, int across) {
      return areRows ? std::pair(along, across) : std::pair(across, along);
    };
    const auto write = [&](KxDbTable& to, std::pair<int, int> at, const std::wstring& typed) {
      writeTyped(to, at.first, at.second, 0, typed.c_str());
    };
    // The last of three amounts takes the lines from 2 to 4.
    table->mergeCells(areRows ? 2 : 0, areRows ? 4 : 0, areRows ? 0 : 2, areRows ? 0 : 4);
    write(*table, cell(0, 0), L"1");
    write(*table, cell(1, 0), L"20");
    // The amount is a formula itself, so its field has to move to the next line of the merged
    // cell, and not just its text.
    write(*table, cell(2, 0), L"=2*150");
    table->setBackgroundColor(cell(2, 0).first, cell(2, 0).second, KxCmColor(KxCmEntityColor::kByACI, 3));
    write(*table, cell(0, 1), areRows ? L"=Sum(A1:A3)" : L"=Sum(A1:C1)");
    write(*other, {0, 0},
          text::format(L"=Table(%llu).%s", table->objectId().number(), areRows ? L"A3" : L"C1"));
    write(*table, cell(0, 2), areRows ? L"=Sum(A3:B3)" : L"=Sum(C1:C2)");
    // Takes out the line with 20 and the first line of the merged cell. The two lines that are
    // left of it move up to index 1 and have to show 300 there, with the same background.
    ASSERT_EQ(areRows ? table->deleteRows(1, 2) : table->deleteColumns(1, 2), Kstx::eOk);
    bringFieldsUpToDate(*drawing.database);
    const auto [row, column] = cell(1, 0);
    EXPECT_EQ(table->textString(row, column), L"300");
    EXPECT_EQ(table->backgroundColor(row, column), KxCmColor(KxCmEntityColor::kByACI, 3));
    // 1 and 300 are left of the sum, the 20 has gone.
    EXPECT_EQ(table->textString(cell(0, 1).first, cell(0, 1).second), L"301");
    EXPECT_EQ(other->textString(0, 0), L"300");
    EXPECT_EQ(table->textString(cell(0, 2).first, cell(0, 2).second), L"300");
    // Now the rest of the merged cell goes. The sum still has a cell to count and falls to 1,
    // while the formula in the other table named nothing but the lost cell and shows an error.
    ASSERT_EQ(areRows ? table->deleteRows(1, 2) : table->deleteColumns(1, 2), Kstx::eOk);
    bringFieldsUpToDate(*drawing.database);
    EXPECT_EQ(table->textString(cell(0, 1).first, cell(0, 1).second), L"1");
    EXPECT_EQ(other->textString(0, 0), L"####");
  }
}

// A year as a title would count in the sum over the next column, whose cells it only covered.
TEST_F(MovedCells, MergedNumbersDontGetIntoOtherSums) {
  const Table table = addTable();
  // Rows 1, 2 and 5 are merged over the columns A to C, so their numbers belong to A and only
  // cover B and C. Rows 3 and 4 have numbers of their own in B.
  for (const int row : {0, 1, 4}) table->mergeCells(row, row, 0, 2);
  for (const auto& [row, column, typed] :
       {std::tuple(0, 0, L"2026"), std::tuple(1, 0, L"7"), std::tuple(2, 1, L"1"), std::tuple(3, 1, L"2"),
        std::tuple(4, 0, L"100"), std::tuple(0, 3, L"=Sum(B1:B5)"), std::tuple(1, 3, L"=Sum(B1:C5)"),
        std::tuple(2, 3, L"=Sum(A1:B5)"), std::tuple(3, 3, L"=Sum(B5:C5)")})
    writeTyped(*table, row, column, 0, typed);
  // Without column A the merged numbers stand in what was column B, and the formulas move from D
  // to C, which is index 2 below.
  ASSERT_EQ(table->deleteColumns(0, 1), Kstx::eOk);
  bringFieldsUpToDate(*drawing.database);
  EXPECT_EQ(table->textString(0, 0), L"2026");
  // Only the 1 and the 2 count, as before the deletion. With the merged numbers it would be 2136.
  EXPECT_EQ(table->textString(0, 2), L"3");
  EXPECT_EQ(table->textString(1, 2), L"3");
  // This sum included column A from the start, so 2026, 7, 1, 2 and 100 have to stay in it.
  EXPECT_EQ(table->textString(2, 2), L"2136") << "it has counted them before";
  EXPECT_EQ(table->textString(3, 2), L"####") << "it named nothing else";
}

// A sum with cells around a merged number goes on without it; a heading there stays among the cells, and so
// do the rows that are put in beside it.
TEST_F(MovedCells, MergedNumbersDontGetBetweenTheCellsOfOtherSums) {
  for (const bool areRows : {true, false}) {
    const Table table = addTable();
    // Line picks the column when the test runs along rows, and the row when it runs along columns.
    // typeAt(1, 2, ...) writes to B3 or to C2.
    const auto typeAt = [&](int line, int along, const wchar_t* typed) {
      writeTyped(*table, areRows ? along : line, areRows ? line : along, 0, typed);
    };
    const auto merge = [&](int along) {
      table->mergeCells(areRows ? along : 0, areRows ? along : 2, areRows ? 0 : along, areRows ? 2 : along);
    };
    merge(1);
    merge(3);
    // The number and the heading lie at 1 and 3 and cover the plain cells' line there. The amounts
    // 1, 2 and 4 stand at 0, 2 and 4, so the sum over them has a merged cell in each gap.
    typeAt(0, 1, L"101");
    typeAt(0, 3, L"Screws");
    typeAt(1, 0, L"1");
    typeAt(1, 2, L"2");
    typeAt(1, 4, L"4");
    typeAt(3, 0, areRows ? L"=Sum(B1:B5)" : L"=Sum(A2:E2)");
    typeAt(3, 1, areRows ? L"=Average(B1:C5)" : L"=Average(A2:E3)");
    typeAt(3, 2, areRows ? L"=Sum(A1:A5)" : L"=Sum(A1:E1)");
    ASSERT_EQ(areRows ? table->deleteColumns(0, 1) : table->deleteRows(0, 1), Kstx::eOk);
    const auto results = [&] {
      bringFieldsUpToDate(*drawing.database);
      std::wstring shown;
      // Joins the results that aren't empty, each behind a space. Their places shift with every
      // insertion along the sum, so they are compared by order and not by index.
      for (int along = 0; along < (areRows ? table->numRows() : table->numColumns()); ++along)
        if (const KxString sum = table->textString(areRows ? along : 2, areRows ? 2 : along); !sum.isEmpty())
          shown += L" " + std::wstring(sum.view());
      return shown;
    };
    // 1, 2 and 4 make 7, and 7 / 3 is the average; 101 only counts in the formula that named its
    // line before.
    EXPECT_EQ(results(), L" 7 2.33333333 101");
    ASSERT_EQ(areRows ? table->insertRowsAndInherit(4, 3, 1) : table->insertColumnsAndInherit(4, 3, 1),
              Kstx::eOk);
    typeAt(0, 4, L"8");
    // The 8 stands between the heading and the 4: 7 + 8 = 15, and 15 / 4 = 3.75.
    EXPECT_EQ(results(), L" 15 3.75 101");
    // Right before the number, and right behind it.
    for (const int along : {1, 3}) {
      // The first insertion pushes the number from 1 to 2, so that 3 is then the place right
      // behind it.
      ASSERT_EQ(
          areRows ? table->insertRowsAndInherit(along, 1, 1) : table->insertColumnsAndInherit(along, 1, 1),
          Kstx::eOk);
      typeAt(0, along, along == 1 ? L"16" : L"32");
    }
    // 15 + 16 + 32 = 63 over six amounts gives 10.5. The number 101 still stays out, although it
    // now has new cells on both sides.
    EXPECT_EQ(results(), L" 63 10.5 101");
  }
}

TEST_F(MovedCells, AreFollowedByTheFormulasOfTheirTable) {
  // Each change leaves A1 in place, since the formula under test is written there. The expected
  // strings also fix the spelling: a range that changes is written anew, so a3 : A4 becomes A3:A6
  // and A4:A3 is put in order, while an unmoved a2 stays as typed. Exponents such as the E2 in
  // .5E2 are no cells. A lost range is dropped from a list with other arguments, but a lost single
  // cell leaves #REF!.
  const struct {
    const wchar_t* formula;
    Kstx::ErrorStatus (*change)(KxDbTable& table);
    const wchar_t* now;
  } cases[] = {
      {L"Sum(A3:A4)", [](KxDbTable& t) { return t.insertRowsAndInherit(2, 2, 1); }, L"Sum(A3:A5)"},
      {L"sum(a3 : A4)+a2", [](KxDbTable& t) { return t.insertRowsAndInherit(3, 2, 2); }, L"sum(A3:A6)+a2"},
      {L"Sum(A4:A3,B2)", [](KxDbTable& t) { return t.insertRowsAndInherit(4, 3, 1); }, L"Sum(A3:A5,B2)"},
      {L"Average(A2:A4)", [](KxDbTable& t) { return t.deleteRows(1, 1); }, L"Average(A2:A3)"},
      {L"Average(A2:A4)", [](KxDbTable& t) { return t.deleteRows(3, 1); }, L"Average(A2:A3)"},
      {L"Count(A2:A4)+A5", [](KxDbTable& t) { return t.deleteRows(1, 3); }, L"Count(#REF!)+A2"},
      {L"C2+2.C2*1.5e2-1e-2*.5E2+E2", [](KxDbTable& t) { return t.insertColumnsAndInherit(2, 1, 1); },
       L"D2+2.D2*1.5e2-1e-2*.5E2+F2"},
      {L"B2+C2", [](KxDbTable& t) { return t.deleteColumns(1, 1); }, L"#REF!+B2"},
      {L"Sum(A2:A3 , B3:B4, A5)", [](KxDbTable& t) { return t.deleteRows(1, 2); }, L"Sum(B2:B2, A3)"},
      {L"Sum(A1:A2,A3:A4)", [](KxDbTable& t) { return t.insertRowsAndInherit(2, 2, 1); },
       L"Sum(A1:A3,A4:A5)"},
      {L"Sum(A1:A2,A4:A5)", [](KxDbTable& t) { return t.insertRowsAndInherit(2, 2, 1); },
       L"Sum(A1:A2,A5:A6)"},
      {L"Sum(A2,A4)", [](KxDbTable& t) { return t.deleteRows(1, 1); }, L"Sum(#REF!,A3)"},
      // What isn't there yet doesn't move when the table only grows.
      {L"A7", [](KxDbTable& t) { return t.setNumRows(7); }, L"A7"},
      {L"A3", [](KxDbTable& t) { return t.mergeCells(1, 2, 0, 0); }, L"A3"},
      {L"A3", [](KxDbTable& t) { return t.breakBefore({2}, 1, 0); }, L"A3"},
  };
  for (const auto& [formula, change, now] : cases) {
    const Table table = addTable();
    writeTyped(*table, 0, 0, 0, (L"=" + std::wstring(formula)).c_str());
    ASSERT_EQ(change(*table), Kstx::eOk);
    // The code is read without updating the fields, so the change itself has to rewrite it.
    EXPECT_EQ(formulaOf(table->fieldId(0, 0)), now) << formula;
  }
}

// The commonest change of a parts list, and no part counts twice.
TEST_F(MovedCells, NewLinesAtTheEdgeOfASumBelongToIt) {
  using Formulas = std::vector<std::pair<const wchar_t*, std::wstring>>;
  // A new row goes to one sum only where two meet: with Sum(A1:A2) and Sum(A3:A4), a row at index
  // 2 gives A1:A3 and A4:A5. A range of one row is harder to tell from a plain row: Sum(A1:A1)
  // grows when it stands in A2, right below, but not when it stands in C2.
  const struct {
    const char* about;
    Formulas before;
    std::function<Kstx::ErrorStatus(KxDbTable& table)> change;
    // Cells are named by their place after the change. A case may list fewer formulas here than
    // before; those left out aren't compared.
    Formulas now;
  } cases[] = {
      {"behind the last part", {{L"A3", L"Sum(A1:A2)"}}, rowAt(2), {{L"A4", L"Sum(A1:A3)"}}},
      {"before the first part", {{L"A5", L"Sum(A2:A3)"}}, rowAt(1), {{L"A6", L"Sum(A2:A4)"}}},
      {"one row further", {{L"B1", L"Sum(A2:A3)"}}, rowAt(4, 2), {{L"B1", L"Sum(A2:A3)"}}},
      {"between a sum, and one that counts its result",
       {{L"A3", L"Sum(A1:A2)"}, {L"A4", L"A3/5"}, {L"A5", L"Sum(A3:A4)"}},
       rowAt(2, 2),
       {{L"A5", L"Sum(A1:A4)"}, {L"A6", L"A5/5"}, {L"A7", L"Sum(A5:A6)"}}},
      {"between sums over other columns",
       {{L"C1", L"Sum(A1:A2)"}, {L"D1", L"Sum(B3:B4)"}, {L"E1", L"Sum(A3:B4)"}},
       rowAt(2),
       {{L"C1", L"Sum(A1:A3)"}, {L"D1", L"Sum(B3:B5)"}, {L"E1", L"Sum(A4:B5)"}}},
      {"between two parts of a formula",
       {{L"C1", L"Sum(A1:A2)+Sum(A3:A4)"}},
       rowAt(2),
       {{L"C1", L"Sum(A1:A3)+Sum(A4:A5)"}}},
      {"behind a single row",
       {{L"C1", L"Sum(A1:B1)"}, {L"C2", L"Sum(A1:A1)"}},
       rowAt(1),
       {{L"C1", L"Sum(A1:B1)"}, {L"C3", L"Sum(A1:A1)"}}},
      {"behind the only row that is left",
       {{L"A2", L"Sum(A1:A1)"}, {L"B2", L"Sum(A1:A1,B1:B1)"}, {L"D2", L"Sum(D1:D1)-Sum(E1:E1)"}},
       rowAt(1),
       {{L"A3", L"Sum(A1:A2)"}, {L"B3", L"Sum(A1:A2,B1:B2)"}, {L"D3", L"Sum(D1:D2)-Sum(E1:E2)"}}},
      {"behind the only row of a block and a column",
       {{L"C2", L"Sum(A1:B1)+Sum(C1:C1)"}},
       rowAt(1),
       {{L"C3", L"Sum(A1:B1)+Sum(C1:C1)"}}},
      {"below running totals",
       {{L"B1", L"Sum($A$1:A1)"}, {L"B2", L"Sum($A$1:A2)"}, {L"B3", L"Sum($A$1:A3)"}},
       rowAt(2),
       {{L"B2", L"Sum($A$1:A2)"}, {L"B4", L"Sum($A$1:A4)"}}},
      {"beside running totals",
       {{L"B1", L"Sum($A$1:A1)"}, {L"B2", L"Sum($A$1:A2)"}},
       [](KxDbTable& table) { return table.insertColumnsAndInherit(1, 0, 1); },
       {{L"C1", L"Sum($A$1:A1)"}, {L"C2", L"Sum($A$1:A2)"}}},
      {"above running totals", {{L"B2", L"Sum($A$1:A2)"}}, rowAt(0), {{L"B3", L"Sum($A$2:A3)"}}},
      {"among what is left",
       {{L"B1", L"Sum(A1:A$4)"}, {L"B2", L"Sum(A2:A$4)"}},
       rowAt(1),
       {{L"B1", L"Sum(A1:A$5)"}, {L"B3", L"Sum(A3:A$5)"}}},
      {"at the end of the table",
       {{L"B1", L"Sum(A1:A6)"}, {L"B2", L"A7"}},
       rowAt(6),
       {{L"B1", L"Sum(A1:A7)"}, {L"B2", L"A7"}}},
      {"behind a merged part",
       {{L"B1", L"Sum(A1:A3)"}},
       [](KxDbTable& table) {
         // The sum names A3, whose merged cell reaches down to A5. A row at index 5 therefore lies
         // at the edge of the sum, which grows to A6.
         table.mergeCells(2, 4, 0, 0);
         return table.insertRowsAndInherit(5, 4, 1);
       },
       {{L"B1", L"Sum(A1:A6)"}}},
      {"behind a merged part beside cells that don't count",
       {{L"C1", L"Sum(A1:B3)"}},
       [](KxDbTable& table) {
         // Here only column B is merged. Growing to row 6 would also bring in A4 and A5, which the
         // sum didn't count, so it stays as it is.
         table.mergeCells(2, 4, 1, 1);
         return table.insertRowsAndInherit(5, 4, 1);
       },
       {{L"C1", L"Sum(A1:B3)"}}},
      {"columns",
       {{L"C1", L"Sum(A1:B1)"}, {L"C2", L"Sum(A1:A2)"}},
       [](KxDbTable& table) { return table.insertColumnsAndInherit(2, 2, 1); },
       {{L"D1", L"Sum(A1:C1)"}, {L"D2", L"Sum(A1:A2)"}}},
  };
  for (const auto& [about, before, change, now] : cases) {
    const Table table = addTable();
    const auto fieldIn = [&](const wchar_t* cell) {
      const KxCellRange place = *parseCells(cell);
      return table->fieldId(place.topRow, place.leftColumn);
    };
    for (const auto& [cell, formula] : before)
      writeTyped(*table, parseCells(cell)->topRow, parseCells(cell)->leftColumn, 0, L"=" + formula);
    ASSERT_EQ(change(*table), Kstx::eOk);
    for (const auto& [cell, formula] : now) {
      // Stops before formulaOf opens a field that isn't there, and tells which case it was.
      ASSERT_FALSE(fieldIn(cell).isNull()) << about;
      EXPECT_EQ(formulaOf(fieldIn(cell)), formula) << about;
    }
  }
}

// An amount for three lines counts once, whichever of them goes.
TEST_F(MovedCells, MergedAmountsCountOnceWithFewerLines) {
  for (const bool areRows : {true, false})
    for (const int gone : {0, 1, 2}) {
      const Table table = addTable();
      const auto write = [&](int along, int across, const wchar_t* byRows, const wchar_t* byColumns) {
        writeTyped(*table, areRows ? along : across, areRows ? across : along, 0,
                   areRows ? byRows : byColumns);
      };
      // The amount fills A1:A3 or A1:C1. Each of its three lines has its own product beside it, of
      // which only the first gives more than 0.
      table->mergeCells(0, areRows ? 2 : 0, 0, areRows ? 0 : 2);
      write(0, 0, L"5", L"5");
      write(0, 1, L"=A1*2", L"=A1*2");
      write(1, 1, L"=A2*2", L"=B1*2");
      write(2, 1, L"=A3*2", L"=C1*2");
      write(4, 1, L"=Sum(B1:B3)", L"=Sum(A2:C2)");
      // They stand elsewhere, and lose no line of their own.
      write(4, 2, L"=A1*3", L"=A1*3");
      write(4, 3, L"=A3*3", L"=C1*3");
      write(4, 4, L"=A1+A2+A3", L"=A1+B1+C1");
      ASSERT_EQ(areRows ? table->deleteRows(gone, 1) : table->deleteColumns(gone, 1), Kstx::eOk);
      bringFieldsUpToDate(*drawing.database);
      std::wstring results;
      for (const int across : {1, 2, 3, 4})
        results += table->textString(areRows ? 3 : across, areRows ? across : 3) + L" ";
      // In order: the sum of the products, 5 * 3, the last line times 3, which stays 0, and the
      // sum of all three lines, which is still 5.
      EXPECT_EQ(results, L"10 15 0 5 ") << (areRows ? "row " : "column ") << gone;
    }
}

TEST_F(MovedCells, MergedAmountsDontCountTwiceForAnotherLineThatHasGone) {
  for (const int gone : {0, 1}) {
    const Table table = addTable();
    // The first merged cell loses a row, whichever of the two goes. The second lies across in row
    // 3 and loses none, so its formula merely moves from A3+B3 to A2+B2.
    table->mergeCells(0, 1, 0, 0);
    table->mergeCells(2, 2, 0, 1);
    writeTyped(*table, 0, 0, 0, L"5");
    writeTyped(*table, 5, 1, 0, L"=A1+A2");
    writeTyped(*table, 5, 2, 0, L"=A3+B3");
    ASSERT_EQ(table->deleteRows(gone, 1), Kstx::eOk);
    // The amount keeps its one reference, and the other becomes #REF!, even when it is the first
    // row that goes.
    EXPECT_EQ(formulaOf(table->fieldId(4, 1)), L"A1+#REF!");
    EXPECT_EQ(formulaOf(table->fieldId(4, 2)), L"A2+B2");
  }
}

TEST_F(MovedCells, AreFollowedByTextsAndOtherTables) {
  Table table = addTable(), other = addTable();
  const KxDbObjectId id = table->objectId(), otherId = other->objectId();
  const std::wstring named = text::format(L"Table(%%<\\_ObjId %llu>%%)", id.number());
  const std::wstring formula =
      named + L".Evaluate(Sum(A1:A3))+" + named + L" . A3*" + named + L".Sum(A3 ,B3)";
  // The A3 at either end has no table before it and means the table that the formula stands in. It
  // has to stay when rows are put into the table with the id.
  writeTyped(*other, 0, 0, 0, (L"=A3+" + formula + L"+A3").c_str());
  writeTyped(*table, 5, 0, 0, text::format(L"=A3+Table(%llu).A3", otherId.number()).c_str());
  // From here on both tables are opened anew by their ids, also for writing.
  table.close();
  other.close();
  const KxDbObjectId text = addText(formula);
  const auto formulas = [&] {
    return formulaOf(Table(otherId)->fieldId(0, 0), id) + L" / " + formulaOfText(text, id);
  };
  const std::wstring before = formulas();
  // The insertion and the formulas rewritten by it form one step, so that a single undo has to
  // restore them all.
  drawing.database->state().journal.beginStep(L"row");
  Table(id, KxDb::kForWrite)->insertRowsAndInherit(1, 1, 1);
  drawing.database->state().journal.endStep();
  const std::wstring marked = L"Table(%<\\_ObjId #>%)";
  const std::wstring followed =
      marked + L".Evaluate(Sum(A1:A4))+" + marked + L" . A4*" + marked + L".Sum(A4 ,B4)";
  EXPECT_EQ(formulas(), L"A3+" + followed + L"+A3 / " + followed);
  // The mirrored case: its own A3 follows to A4, while the A3 of the other table, which hasn't
  // changed, stays.
  EXPECT_EQ(formulaOf(Table(id)->fieldId(6, 0), otherId), L"A4+Table(%<\\_ObjId #>%).A3");
  const std::wstring after = formulas();
  drawing.database->state().journal.undo();
  EXPECT_EQ(formulas(), before);
  drawing.database->state().journal.redo();
  EXPECT_EQ(formulas(), after);

  // A table that is gone for a while is still the one that they name.
  Table(id, KxDb::kForWrite)->erase();
  // Only the plain A3 at both ends moves now. The references to the erased table have to come
  // through this rewriting unharmed.
  Table(otherId, KxDb::kForWrite)->insertRowsAndInherit(1, 1, 1);
  KxDbObjectPointer<KxDbObject>(id, KxDb::kForWrite, true)->erase(false);
  EXPECT_EQ(formulas(), L"A4+" + followed + L"+A4 / " + followed);
}

TEST_F(MovedCells, ATextThatGoesWithoutItsTableKeepsItsResult) {
  const KxDbObjectId id = addTable()->objectId();
  Table(id, KxDb::kForWrite)->setValue(0, 0, 0, 30);
  const KxDbObjectId text = addText(text::format(L"Table(%%<\\_ObjId %llu>%%).A1", id.number()));
  // Reads the last entity of the model space, which is the text in both databases, as it is added
  // after the table.
  const auto contents = [](const KxDbDatabase& database) {
    const KxArray<KxDbObjectId> all =
        KxDbObjectPointer<KxDbBlockTableRecord>(database.modelSpaceId())->entityIds();
    KxString shown;
    KxDbObjectPointer<KxDbMText>(all[all.length() - 1])->text(shown);
    return shown;
  };
  vrdbEvaluateFields(drawing.database.get(), 32, true);
  EXPECT_EQ(contents(*drawing.database), L"A130");
  KxDbDatabase other;
  KxDbIdMapping mapping;
  // Only the text is cloned, so its formula names a table that the new database doesn't have.
  // Evaluating it there must not replace the result it came with.
  ASSERT_EQ(kxdbDeepCloneObjects({text}, other.modelSpaceId(), mapping), Kstx::eOk);
  vrdbEvaluateFields(&other, 32, true);
  EXPECT_EQ(contents(other), L"A130");
  Table(id, KxDb::kForWrite)->deleteRows(0, 1);
  vrdbEvaluateFields(drawing.database.get(), 32, true);
  EXPECT_EQ(contents(*drawing.database), L"####") << "the cell is gone";
}

}  // namespace
