/*
 * Tests tables from typing into a cell to drawing, saving and copying them. Texts reach the cells
 * by the TABLE command, by writeTyped() and writeText() or directly by setValue(), and are read
 * back as cell texts, as the output of LIST or as a drawn picture. A formula without a result
 * shows ####. Commands bring dependent formulas up to date themselves, while after undo or direct
 * edits the tests ask for it. A table from addTable() stays open, so it is closed before update()
 * evaluates the whole drawing.
 */
#include <numbers>

#include "host/kxcore/documents.h"
#include "host/kxdb/cell_writing.h"
#include "host/kxdb/drawing_state.h"
#include "host/kxdb/entities/cell_texts.h"
#include "host/kxdb/file/drawing_file.h"
#include "host/kxdb/settings.h"
#include "host/view/drawing_view.h"
#include "kxcore/extras.h"
#include "kxdb/clone.h"
#include "kxdb/curves.h"
#include "kxdb/data_link.h"
#include "kxdb/field.h"
#include "kxdb/mtext.h"
#include "kxdb/table.h"
#include "platform/machine/machine.h"
#include "platform/machine/transcript.h"
#include "tests/support/added_text.h"
#include "tests/support/host_test.h"
#include "tests/support/random_numbers.h"

namespace {

class TableTest : public DocumentTest {
 protected:
  // What LIST shows of everything in the current drawing.
  std::wstring listed() {
    // The transcript holds what was told before as well, so that part is cut off.
    const std::size_t before = shown().size();
    type({L"list all", L""});
    const std::wstring list = shown().substr(before);
    // Drops what precedes the first table. The drawing has to contain one: otherwise find() gives
    // npos and substr() throws.
    return list.substr(list.find(L"TABLE  "));
  }

  // Counts entities in the order of the model space and doesn't check that the one found is a
  // table, so the index has to fit what the test has added.
  KxDbObjectId tableIn(const KxDbDatabase& database, int index = 0) const {
    return KxDbObjectPointer<KxDbBlockTableRecord>(database.modelSpaceId())->entityIds()[index];
  }

  // Sizes the first row and column before the others are added, which take over the 10 and 20.
  // Tests reckon with that: in a table at 5,5 the second column starts at x = 25. The table is
  // returned open and stays so until the pointer is closed or goes out of scope.
  KxDbObjectPointer<KxDbTable> addTable(int rows, int columns) {
    const KxDbObjectPointer<KxDbBlockTableRecord> space(drawing.database->modelSpaceId(), KxDb::kForWrite);
    KxDbObjectPointer<KxDbTable> table(new KxDbTable);
    table->setRowHeight(0, 10);
    table->setColumnWidth(0, 20);
    table->setNumRows(rows);
    table->setNumColumns(columns);
    space->appendKxDbEntity(table.get());
    return table;
  }

  void update() { vrdbEvaluateFields(drawing.database.get(), 32, true); }
};

// Compares whole lists instead of single cells, so that a merge, break, link or formula that gets
// lost in undo, a file or a copy shows up.
TEST_F(TableTest, APartsListStaysTheSameThroughUndoFilesAndCopies) {
  const auto write = [&](const wchar_t* cell, const wchar_t* text) {
    type({L"table write", L"last", cell, text});
  };
  type({L"table 0,100 6 2"});
  type({L"table merge", L"last", L"a1:b1"});
  write(L"A1", L"Parts {C:\\new}");
  write(L"A3", L"Bolt");
  write(L"B3", L"12");
  write(L"A4", L"Nut");
  write(L"B4", L"2.5");
  // (12 + 2.5) * 2 is 29; with 3 in B4 further down it becomes 30.
  write(L"B6", L"=Sum(B3:B4)*2");
  // New parts begin at rows 4 and 6, and the first row is repeated on each of them.
  type({L"table break", L"last", L"4,6", L"1", L"0"});
  type({L"table link", L"last", L"A4:A5", L"Prices", L"..\\prices.xlsx!Sheet1"});
  const std::wstring list = listed();
  for (const wchar_t* line : {L"  part 1: rows 1 to 3\n", L"  part 2: rows 1 to 1 again, 4 to 5\n",
                              L"  part 3: rows 1 to 1 again, 6 to 6\n", L"  merged: A1:B1\n",
                              L"  linked: A4:A5 with Prices, C:\\prices.xlsx!Sheet1, which isn't there\n",
                              L"  A1: Parts {C:\\new}\n", L"  B4: 2.5\n", L"  B6: 29  =(Sum(B3:B4)*2)\n"})
    EXPECT_NE(list.find(line), list.npos) << line << list;

  Journal& journal = drawing.database->state().journal;
  write(L"B4", L"3");
  EXPECT_NE(listed().find(L"  B6: 30  "), std::wstring::npos);
  journal.undo();
  // Undo is called on the journal here and not typed, so the formulas have to be brought up to
  // date before they are listed.
  bringFieldsUpToDate(*drawing.database);
  EXPECT_EQ(listed(), list);
  journal.redo();
  bringFieldsUpToDate(*drawing.database);
  EXPECT_NE(listed().find(L"  B6: 30  "), std::wstring::npos);
  while (journal.canUndo()) journal.undo();
  EXPECT_EQ(entityCount(), 0);
  while (journal.canRedo()) journal.redo();
  // Redoing everything ends with 3 in B4, one step past the list noted above.
  journal.undo();
  bringFieldsUpToDate(*drawing.database);
  EXPECT_EQ(listed(), list);

  ASSERT_EQ(drawing.database->saveAs(L"C:\\parts.dwg"), Kstx::eOk);
  auto read = std::make_unique<KxDbDatabase>(false);
  ASSERT_EQ(read->readDwgFile(L"C:\\parts.dwg"), Kstx::eOk);
  // The added document becomes the current one, so listed() now shows what was read from the file.
  host.documents.add(L"parts.dwg", std::move(read));
  EXPECT_EQ(listed(), list);

  Document& other = host.documents.create();
  KxDbIdMapping mapping;
  ASSERT_EQ(kxdbDeepCloneObjects({tableIn(*drawing.database)}, other.database->modelSpaceId(), mapping),
            Kstx::eOk);
  EXPECT_EQ(listed(), list);
  // (0 + 2.5) * 2 is 5 in the copy, while the table it was cloned from has to keep its 29.
  write(L"B3", L"0");
  EXPECT_NE(listed().find(L"  B6: 5  "), std::wstring::npos);
  host.documents.activate(&drawing);
  EXPECT_EQ(listed(), list);
}

// The first table has 40 in B2. The second has 2, 3.5 and a text in A1 to A3 and 5.5 in A4 by
// formula. Each formula of the list is written to C1, so =C1 names itself.
TEST_F(TableTest, FormulasFindTheirCells) {
  auto other = addTable(2, 2);
  const KxDbObjectId otherId = other->objectId();
  other->setValue(1, 1, 0, 40);
  other.close();
  auto table = addTable(8, 3);
  table->setValue(0, 0, 0, 2);
  table->setValue(1, 0, 0, 3.5);
  table->setValue(2, 0, 0, L"x");
  writeTyped(*table, 3, 0, 0, L"=A1+A2");
  const std::wstring foreign = text::format(L"Table(%%<\\_ObjId %llu>%%)", otherId.number());
  // A minus applies after the power: -(2^2) + 0.25 is -3.75. Ranges may run backwards and skip
  // texts and empty cells, so Average(A4:A1) is 11 / 3, and Count(A1:B4,A1) sees A1 twice and
  // gives 4. An empty cell named directly is 0, but a text, a cell outside the table, an average
  // of nothing or a broken formula gives ####. So must 100,000 open brackets, however deep they
  // nest.
  const struct {
    std::wstring formula;
    const wchar_t* value;
  } cases[] = {{L"=A4*2", L"11"},
               {L"=-a1^2+(1-.5)/2", L"-3.75"},
               {L"=Average(A4:A1)", L"3.66666667"},
               {L"=Sum（Ａ1：A2）＊２", L"11"},
               {L"=Count(A1:B4,A1)", L"4"},
               {L"=" + foreign + L".B2+1", L"41"},
               {L"=" + foreign + L".Evaluate(Sum(A1:B2))", L"40"},
               {L"=B1", L"0"},
               {L"=A3", L"####"},
               {L"=C9", L"####"},
               {L"=1/0", L"####"},
               {L"=Average(B1:B2)", L"####"},
               {L"=" + foreign + L".C2", L"####"},
               {L"=Table(77777777).A1", L"####"},
               {L"=2)", L"####"},
               {L"=Sum(A1", L"####"},
               {L"=C1", L"####"},
               {L"=" + std::wstring(100'000, L'('), L"####"}};
  for (const auto& [formula, value] : cases) {
    writeTyped(*table, 0, 2, 0, formula);
    EXPECT_EQ(table->textString(0, 2), value) << formula.substr(0, 40);
  }
  // Two ways to name the same table, by a reference within the formula and by its bare number.
  // Both have to lead to the right table after loading, where its number is another.
  writeTyped(*table, 0, 2, 0, L"=" + foreign + L".B2");
  writeTyped(*table, 1, 2, 0, text::format(L"=table(%llu).B2", otherId.number()));
  table.close();

  const std::string saved = toText(storedDrawing(*drawing.database));
  host.documents.create();  // numbers move on
  KxDbDatabase read(false);
  ASSERT_EQ(loadDrawing(read, saved), Kstx::eOk);
  // Index 0 is the table with the number and index 1 the one with the formulas, as they were
  // added. They show 50 only if they follow the table just read and not the one in the first
  // drawing, which still has 40.
  KxDbObjectPointer<KxDbTable>(tableIn(read), KxDb::kForWrite)->setValue(1, 1, 0, 50);
  vrdbEvaluateFields(&read, 32, true);
  for (const int row : {0, 1})
    EXPECT_EQ(KxDbObjectPointer<KxDbTable>(tableIn(read, 1))->textString(row, 2), L"50");
}

TEST_F(TableTest, LockedCellsStayAndContentsOnlyGoWhenTheUserAgrees) {
  const auto table = [&](std::initializer_list<const wchar_t*> steps) {
    user({L"table"});
    type(steps);
    return newest<KxDbTable>();
  };
  table({L"0,100 3 2"});
  for (const wchar_t* cell : {L"A1", L"B1"}) table({L"write", L"last", cell, cell});
  newest<KxDbTable>(KxDb::kForWrite)->setCellState(0, 1, KxDb::kCellContentLocked);
  // No text is typed after B1, as the command is expected to stop at the locked cell.
  EXPECT_EQ(table({L"write", L"last", L"B1"})->textString(0, 1), L"B1");
  EXPECT_NE(shown().find(L"The cell is locked."), std::wstring::npos);
  // Merging would drop the text of B1, so the command asks, and the cells are merged only after a
  // yes.
  EXPECT_FALSE(table({L"merge", L"last", L"A1:B1", L"!click no"})->isMergedCell(0, 0));
  EXPECT_TRUE(table({L"merge", L"last", L"A1:B1", L"!click yes"})->isMergedCell(0, 0));
}

TEST_F(TableTest, TypedTextsStayAsTheyAreAndCountAsNumbers) {
  const auto table = addTable(8, 2);
  int row = 0;
  for (const wchar_t* typed : {L"007", L"1.50", L"1e2", L".5", L"12345678901234567890", L"2.5", L"12"}) {
    writeTyped(*table, row, 0, 0, typed);
    EXPECT_EQ(table->textString(row++, 0), typed);
  }
  // A1 to A4 give 7 + 1.5 + 100 + 0.5 = 109, and 2.5 and 12 make it 123.5. The long number in A5
  // isn't part of it; it is there to show that its digits stay.
  writeTyped(*table, 0, 1, 0, L"=Sum(A1:A4)+A6+A7");
  EXPECT_EQ(table->textString(0, 1), L"123.5");
  table->setValue(7, 0, 0, 1 / 3.0);
  // Writing back just what the cell shows must not replace the third by its rounded text.
  writeTyped(*table, 7, 0, 0, table->textString(7, 0));
  EXPECT_EQ(table->value(7, 0).get<double>() ? *table->value(7, 0).get<double>() : 0, 1 / 3.0);
}

TEST_F(TableTest, ANumberKeepsItsDigitsBehindItsLook) {
  const auto table = addTable(2, 2);
  KxValue third(1 / 3.0);
  // The look changes what is shown and not the value: =A1*3 gives 1, where 0.33 would give 0.99.
  kxdbSetLook(third, L"0.33 m");
  table->setValue(0, 0, 0, third);
  writeTyped(*table, 0, 1, 0, L"=A1*3");
  EXPECT_EQ(table->textString(0, 0), L"0.33 m");
  EXPECT_EQ(table->textString(0, 1), L"1");
  writeTyped(*table, 0, 0, 0, L"{\\L0.33 m}");  // underlined by the user
  KxDbDatabase read(false);
  ASSERT_EQ(loadDrawing(read, storedDrawing(*drawing.database)), Kstx::eOk);
  EXPECT_EQ(cellContents(*KxDbObjectPointer<KxDbTable>(tableIn(read)), 0, 0, 0), L"{\\L0.33 m}");
  // Still 1 and not 0.99, so underlining the shown text has left the number behind it alone.
  // Formatting typed around a formula goes around its result.
  writeTyped(*table, 0, 1, 0, L"{\\L=A1*3}");
  EXPECT_EQ(cellContents(*table, 0, 1, 0), L"{\\L1}");
  writeTyped(*table, 1, 1, 0, L"=B1*2");
  EXPECT_EQ(table->textString(1, 1), L"2");
  writeTyped(*table, 0, 0, 0, L"{\\L1,200}");
  // The currency changes the number within the formatting, and the underlining stays.
  table->setDataType(0, 0, KxValue::kReal, KxValue::kCurrency);
  EXPECT_EQ(cellContents(*table, 0, 0, 0), L"{\\L$1200.00}");
  // As a text the cell isn't counted any more, although it still looks like a number.
  table->setDataType(0, 0, KxValue::kText, KxValue::kNoUnit);
  writeTyped(*table, 0, 1, 0, L"=Count(A1)");
  EXPECT_EQ(table->textString(0, 1), L"0");
}

// A sum leaves out what isn't a number, so a 0 in the list means that the text wasn't read as one.
// Naming the cell directly would give #### instead.
TEST_F(TableTest, NumbersCountHoweverTheyAreWritten) {
  const auto table = addTable(1, 2);
  // Separators have to part groups of three behind a first group of at most three digits: 1,234.50
  // counts, 1,23 and 1234,567 don't. Brackets make an amount negative only together with a
  // currency, so ($3.50) is -3.5 while (2) isn't a number, and neither is (-$5) with its second
  // sign. Full-width digits, no-break spaces and apostrophes between groups are understood as
  // well.
  const struct {
    const wchar_t *typed, *counted;
  } cases[] = {{L"1,234.50", L"1234.5"},
               {L"$50.00", L"50"},
               {L"-$1,000,000", L"-1000000"},
               {L"12.5 \u20AC", L"12.5"},
               {L"\uFFE5\uFF11\uFF0C\uFF12\uFF13\uFF14\uFF0E\uFF15", L"1234.5"},
               {L"7%", L"0.07"},
               {L"7\u00A0%", L"0.07"},
               {L"-$\u00A01,250.50\u202F", L"-1250.5"},
               {L"($3.50)", L"-3.5"},
               {L"$ (1,234.50)", L"-1234.5"},
               {L"(3.50 \u20AC)", L"-3.5"},
               {L"(2)", L"0"},
               {L"(-$5)", L"0"},
               {L"CHF 1'234.50", L"1234.5"},
               {L"Fr. 1'234.\u2013", L"1234"},
               {L"1\u2019234.50", L"1234.5"},
               {L"12'34", L"0"},
               {L"1'234.50'", L"0"},
               {L"(10 EUR)", L"-10"},
               {L"EUR", L"0"},
               {L"{\\fArial|b1;12.5}", L"12.5"},
               {L"1,23", L"0"},
               {L"12,3456", L"0"},
               {L"1,234,56", L"0"},
               {L"1.234,567", L"0"},
               {L"5 pieces", L"0"},
               {L"$", L"0"},
               {L"$5%", L"0"},
               {L"1234,567", L"0"},
               {L"--5", L"0"}};
  for (const auto& [typed, counted] : cases) {
    writeTyped(*table, 0, 0, 0, typed);
    writeTyped(*table, 0, 1, 0, L"=Sum(A1:A1)");
    EXPECT_EQ(table->textString(0, 1), counted) << typed;
  }
  writeTyped(*table, 0, 0, 0, L"$ -");
  // Count tells a zero from a text that is left out; in a sum both would give 0.
  writeTyped(*table, 0, 1, 0, L"=Count(A1:A1)");
  EXPECT_EQ(table->textString(0, 1), L"1") << "nothing, as accounts write it";
  table->setDataType(0, 0, KxValue::kReal, KxValue::kNoUnit);
  for (const wchar_t* typed : {L"1,234.50 EUR", L"1'234.50"}) {
    writeTyped(*table, 0, 0, 0, typed);
    writeTyped(*table, 0, 1, 0, L"=A1");
    EXPECT_EQ(table->textString(0, 1), L"1234.5") << "also where only numbers are wanted";
  }
  // The text is typed while the cell is still general, so it has to be read as a number when the
  // type changes.
  table->setDataType(0, 0, KxValue::kGeneral, KxValue::kNoUnit);
  writeTyped(*table, 0, 0, 0, L"1'234.50");
  table->setDataType(0, 0, KxValue::kReal, KxValue::kNoUnit);
  EXPECT_EQ(table->textString(0, 0), L"1234.5") << "and where that is decided later";
  table->setDataType(0, 0, KxValue::kReal, KxValue::kAngle);
  table->setValue(0, 0, 0, L"45", 4);
  // The formula reckons with the same 45 that the cell shows, whatever unit the angle is kept in.
  writeTyped(*table, 0, 1, 0, L"=A1*2");
  EXPECT_EQ(table->textString(0, 1), L"90") << "as the cell shows it";
}

// Where they are how the drawing writes lengths.
TEST_F(TableTest, FeetAndInchesCountInFormulas) {
  // In inches A1 to A4 are 150, 63, 3 and 75. Their first three add up to 216, which is 18'-0",
  // and 150 - 2 * 63 is 2'-0". A quotient or product isn't a length, so 2 and 11250 stay plain
  // numbers. With decimal units only A3 and A5 are numbers: sums leave the others out, and naming
  // them directly gives ####. 1'250.00 is 1250 in both, as its apostrophe parts thousands and not
  // feet.
  const struct {
    const wchar_t *formula, *inFeet, *inDecimals;
  } cases[] = {{L"=Sum(A1:A3)", L"18'-0\"", L"3"},
               {L"=Average(A1:A2)", L"8'-10 1/2\"", L"####"},
               {L"=Count(A1:A3)", L"3", L"1"},
               {L"=A1-A2*2", L"2'-0\"", L"####"},
               {L"=A1/A4", L"2", L"####"},
               {L"=A1*A4", L"11250", L"####"},
               {L"=Sum(B1:B1)+A3", L"18'-3\"", L"6"},
               {L"=Sum(A5:A5)", L"1250", L"1250"}};
  type({L"table 0,0 8 2", L"table write last A1", L"12'-6\"", L"table write last A2", L"5'-3\"",
        L"table write last A3", L"3", L"table write last A4", L"6'-3\"", L"table write last A5",
        L"1'250.00"});
  for (int row = 0; const auto& formula : cases)
    type({L"table write last", text::format(L"B%d", ++row).c_str(), formula.formula});
  // Going back to feet at the end shows that the typed texts outlast the change of units.
  for (const bool isInFeet : {true, false, true}) {
    settings().set(L"LUNITS", static_cast<short>(isInFeet ? 4 : 2), drawing.database.get());
    update();
    const auto table = newest<KxDbTable>();
    for (int row = 0; const auto& [formula, inFeet, inDecimals] : cases)
      EXPECT_EQ(table->textString(row++, 1), KxString(isInFeet ? inFeet : inDecimals)) << formula;
  }
}

TEST_F(TableTest, WhoeverEntersWhatSumsLeaveOutIsToldOnce) {
  // The entries build on one another in one table. Price and M8 are left out without a word, while
  // texts that begin with a digit, such as 12 pcs, are named. Later entries name just the new
  // cell, so A4 comes alone. B4 isn't in any sum, and B5 merely uses the result of one.
  const struct {
    const wchar_t *cell, *text, *named;  // named only where it is missing in a sum
  } cases[] = {{L"A1", L"Price", nullptr},  {L"A2", L"1 200", nullptr},
               {L"A3", L"12 pcs", nullptr}, {L"A5", L"=Sum(A1:A4)", L"A2, A3"},
               {L"A4", L"2.35", nullptr},   {L"A4", L"M8", nullptr},
               {L"A4", L"2,35", L"A4"},     {L"B4", L"2,35", nullptr},
               {L"B5", L"=A5*2", nullptr},  {L"A2", L"1200", nullptr}};
  type({L"table 0,0 5 2"});
  for (const auto& [cell, text, named] : cases) {
    host.machine.transcript.clear();
    type({L"table write last", cell, text});
    const std::wstring told = shown();
    EXPECT_EQ(told.find(L"Sums leave out") != told.npos, named != nullptr) << text;
    EXPECT_TRUE(!named || told.find(text::format(L"leave out %s:", named)) != told.npos) << text;
  }
  // A2 is the only number left in the sum, as A4 still holds 2,35.
  EXPECT_EQ(newest<KxDbTable>()->textString(4, 0), KxString(L"1200"));
}

TEST_F(TableTest, WhoeverNamesACellWithoutANumberIsToldWhyThereIsNoResult) {
  // Either side can bring the message about: B1 when it names A1 with 2,40 in it, and A1 when
  // Lavender replaces a number that B1 uses. Sum(A1:A1) skips the text and so has a result, which
  // leaves nothing to tell.
  const struct {
    const wchar_t *cell, *text, *named;
  } cases[] = {{L"A1", L"2,40", nullptr},       {L"B1", L"=A1*2", L"A1"},   {L"A1", L"2.40", nullptr},
               {L"A1", L"Lavender", L"A1"},     {L"B2", L"=B1*2", nullptr},  // whose own cause is known
               {L"B2", L"=Sum(A1:A1)", nullptr}};
  type({L"table 0,0 2 2"});
  for (const auto& [cell, text, named] : cases) {
    host.machine.transcript.clear();
    type({L"table write last", cell, text});
    // Where nothing is to be told, the shorter text is searched for, as it would also find a
    // message about another cell.
    const std::wstring told =
        named ? text::format(L"Formulas with %s have no result: no number", named) : L"no number";
    EXPECT_EQ(shown().find(told) != std::wstring::npos, named != nullptr) << cell << L" " << text;
  }
}

// A field counts where it stands alone.
TEST_F(TableTest, AnAreaWithAUnitBehindItIsToldAsTheSameTextIs) {
  const auto table = addTable(4, 1);
  // The placeholder in the text stands for the field, whose value is 5. What is written around it
  // decides whether the cell counts.
  const auto writeField = [&](int row, const wchar_t* around) {
    auto* field = new KxDbField;
    field->setFieldCode(L"\\AcExpr (5)");
    const KxDbObjectPointer<KxDbMText> text(new KxDbMText);
    KxDbObjectPointer<KxDbBlockTableRecord>(drawing.database->modelSpaceId(), KxDb::kForWrite)
        ->appendKxDbEntity(text.get());
    text->setContents(around, {field});
    writeText(*table, row, 0, 0, *text, text->contents());
  };
  writeField(0, L"%<\\_FldIdx 0>% m\u00B2");
  writeField(1, L"%<\\_FldIdx 0>%");
  writeField(2, L"%<\\_FldIdx 0>% \u20AC");
  host.machine.transcript.clear();
  // The bare 5 and the 5 with a currency count and make 10; the one with square metres doesn't.
  writeTyped(*table, 3, 0, 0, L"=Sum(A1:A3)");
  EXPECT_EQ(table->textString(3, 0), L"10");
  EXPECT_NE(shown().find(L"Sums leave out A1: no number"), std::wstring::npos) << text::toUtf8(shown());
  host.machine.transcript.clear();
  // The sum exists already, so this time it is writing the cell that has to bring the message.
  writeField(2, L"%<\\_FldIdx 0>% m\u00B2");
  EXPECT_NE(shown().find(L"Sums leave out A3: no number"), std::wstring::npos) << text::toUtf8(shown());
}

TEST_F(TableTest, ATextThatAFieldShowsIsToldAsTheSameTextIs) {
  // The fields below show this text, which isn't a number because of its unit.
  const KxDbObjectId power = addText(*drawing.database, L"5.5 kW", {500, 0, 0}, 2, 0);
  const std::wstring code =
      text::format(L"\\AcObjProp Object(%%<\\_ObjId %llu>%%).TextString", power.number());
  const auto table = addTable(2, 2);
  const auto writeField = [&](int column) {
    auto* field = new KxDbField;
    field->setFieldCode(code.c_str());
    KxDbMText text;
    text.setContents(L"%<\\_FldIdx 0>%", {field});
    writeText(*table, 0, column, 0, text, text.contents());
  };
  // Column A gets the field before the sum, column B the sum before the field, as either entry may
  // be the one to tell about. The messages name different cells, so the transcript needn't be
  // cleared in between.
  writeField(0);
  writeTyped(*table, 1, 0, 0, L"=Sum(A1:A1)");
  EXPECT_NE(shown().find(L"Sums leave out A1: no number"), std::wstring::npos) << text::toUtf8(shown());
  writeTyped(*table, 1, 1, 0, L"=Sum(B1:B1)");
  writeField(1);
  EXPECT_NE(shown().find(L"Sums leave out B1: no number"), std::wstring::npos) << text::toUtf8(shown());
}

TEST_F(TableTest, CellsShowFieldsAsTextsDo) {
  type({L"circle 500,0 2"});
  const KxDbObjectId circle = newest();
  const auto table = addTable(6, 1);
  // The braces in the file name have to come out as they are and not be taken for formatting. The
  // title hasn't been set and shows dashes, and the radius of 2 is written with one decimal.
  const struct {
    std::wstring code;
    const wchar_t* shown;
  } cases[] = {
      {L"\\AcVar Filename", L"C:\\Plan {new}.dwg"},
      {L"\\AcVar Title", L"----"},
      {text::format(L"\\AcObjProp Object(%%<\\_ObjId %llu>%%).Radius \\f \"%%lu2%%pr1\"", circle.number()),
       L"2.0"}};
  const auto write = [&](int row, const std::wstring& before, const std::wstring& code) {
    KxDbMText text;
    auto* field = new KxDbField;
    field->setFieldCode(code.c_str());
    text.setContents((before + L"%<\\_FldIdx 0>%").c_str(), {field});
    writeText(*table, row, 0, 0, text, text.contents());
  };
  // Comes before the first field is written, as the file name is one of the things shown.
  ASSERT_EQ(drawing.database->saveAs(L"C:\\Plan {new}.dwg"), Kstx::eOk);
  for (const std::wstring before : {L"", L"in "})
    for (const auto& c : cases) {
      write(0, before, c.code);
      EXPECT_EQ(table->textString(0, 0), (before + c.shown).c_str());
      KxString drawn;
      // What is drawn is checked apart from what the cell reports, since both have to agree.
      cellText(*table, 0, 0, 0, boxOf(*table, 0, 0, 0))->text(drawn);
      EXPECT_EQ(drawn, (before + c.shown).c_str());
    }
  // Alone in its cell the radius counts as a number, so the sum is 2 + 10.
  write(0, L"", cases[2].code);
  table->setValue(1, 0, 0, 10);
  writeTyped(*table, 2, 0, 0, L"=Sum(A1:A2)");
  EXPECT_EQ(table->textString(2, 0), L"12");
  // With its circle erased the field has no value. The sum then fails, where it would just leave
  // out an ordinary text.
  KxDbObjectPointer<KxDbCircle>(circle, KxDb::kForWrite)->erase();
  write(0, L"", cases[2].code);
  writeTyped(*table, 2, 0, 0, L"=Sum(A1:A2)");
  EXPECT_EQ(table->textString(2, 0), L"####") << "a part of the sum is missing";
}

TEST_F(TableTest, FormulasFollowFromOneAnotherHoweverMany) {
  constexpr int kRows = 5000;
  auto table = addTable(kRows, 3);
  // Each cell names the one below it twice, so working it out anew at each mention would double
  // the effort with every row. The 0 in the last row makes all of them 0.
  for (int row = 0; row < kRows - 1; ++row)
    writeTyped(*table, row, 0, 0, text::format(L"=A%d+A%d", row + 2, row + 2).c_str());
  table->setValue(kRows - 1, 0, 0, 0);
  // This column depends on the row above instead, and is written from the bottom up, so each
  // formula is entered before the one it needs. From 1 in B1 it counts up to 5000 in the last row.
  for (int row = kRows - 1; row > 0; --row)
    writeTyped(*table, row, 1, 0, text::format(L"=B%d+1", row).c_str());
  table->setValue(0, 1, 0, 1);
  // C1 and C2 need each other, C2 through its range, and C3 names itself, so all three fail. C4
  // sums two empty cells and has to stay 0 beside them.
  writeTyped(*table, 0, 2, 0, L"=C2");
  writeTyped(*table, 1, 2, 0, L"=Sum(C1:C3)");
  writeTyped(*table, 2, 2, 0, L"=C3+1");
  writeTyped(*table, 3, 2, 0, L"=Sum(C5:C6)");
  table.close();
  update();
  table = KxDbObjectPointer<KxDbTable>(tableIn(*drawing.database));
  EXPECT_EQ(table->textString(0, 0), L"0");
  EXPECT_EQ(table->textString(kRows - 1, 1), L"5000");
  for (int row = 0; row < 3; ++row) EXPECT_EQ(table->textString(row, 2), L"####");
  EXPECT_EQ(table->textString(3, 2), L"0");
}

// The field within counts with what it says now, and can't feed on the cell that shows it.
TEST_F(TableTest, FormulasWithinFormulasFollowToo) {
  auto table = addTable(3, 2);
  // Makes a field in the drawing from its code and the fields within it. These are passed on as
  // plain pointers, so the vector has to hold them open until the code is set.
  const auto fieldWith = [&](const wchar_t* code, std::vector<KxDbObjectPointer<KxDbField>> inner,
                             int flags) {
    KxDbObjectPointer<KxDbField> field(new KxDbField);
    field->postInDatabase(drawing.database.get());
    KxArray<KxDbField*> children;
    for (const auto& child : inner) children.append(child.get());
    field->setFieldCode(code, flags, &children);
    return field;
  };
  // Nests three fields: the given formula, one that multiplies it by 10 and the text field that
  // the cell refers to. Placeholder 0 stands for the single child at both levels.
  const auto write = [&](int row, int column, const wchar_t* within) {
    std::vector<KxDbObjectPointer<KxDbField>> inner, outer;
    inner.push_back(fieldWith(within, {}, KxDbField::kFieldCode));
    outer.push_back(fieldWith(L"\\AcExpr (%<\\_FldIdx 0>%*10)", std::move(inner), KxDbField::kFieldCode));
    const auto cell =
        fieldWith(L"%<\\_FldIdx 0>%", std::move(outer), KxDbField::kFieldCode | KxDbField::kTextField);
    table->setFieldId(row, column, 0, cell->objectId(), 0);
  };
  // A1 follows from B2 and that from B1: a 1 there gives 10 and 11, a 2 gives 20 and 21. A3 names
  // itself in its innermost field and so fails both times.
  writeTyped(*table, 0, 0, 0, L"=B2+1");
  write(1, 1, L"\\AcExpr (B1)");
  write(2, 0, L"\\AcExpr (A3+1)");
  for (const int value : {1, 2}) {
    table->setValue(0, 1, 0, value);
    table.close();
    update();
    table = KxDbObjectPointer<KxDbTable>(tableIn(*drawing.database), KxDb::kForWrite);
    EXPECT_EQ(table->textString(1, 1), text::format(L"%d", value * 10).c_str());
    EXPECT_EQ(table->textString(0, 0), text::format(L"%d", value * 10 + 1).c_str());
    EXPECT_EQ(table->textString(2, 0), L"####");
  }
}

TEST_F(TableTest, RowsGrowWithTheirTextsInBothDirections) {
  for (const int flow : {KxDbTable::kRowsRunDown, KxDbTable::kRowsRunUp}) {
    const auto table = addTable(3, 2);
    table->setFlowDirection(flow);
    table->setPosition({5, 5, 0});
    table->setValue(1, 1, 0, L"a text that goes over quite a few lines");
    table->recompute(true);
    const double grown = table->rowHeight(1);
    EXPECT_GT(grown, 20);
    EXPECT_EQ(table->rowHeight(0), 10);
    KxArray<KxGePoint3d> corners;
    table->getCellExtents(1, 1, true, corners);
    // The first row is 10 high. Running down from y = 5, the second begins at -5; running up, it
    // stands on 5 + 10 = 15, so its upper edge lies at 15 plus its own height.
    const double top = flow == KxDbTable::kRowsRunDown ? -5 : 15 + grown;
    EXPECT_TRUE(corners == (KxArray<KxGePoint3d>{
                               {25, top, 0}, {45, top, 0}, {25, top - grown, 0}, {45, top - grown, 0}}));

    Picture picture{KxGsView()};
    picture.draw(*table);
    for (const Picture::Text& line : picture.texts()) {
      EXPECT_GE(line.start.x, 25);
      EXPECT_GE(line.start.y, top - grown);
      EXPECT_LE(line.start.y + line.up.y, top);
    }
    // A shorter text doesn't make the row lower again.
    table->setValue(1, 1, 0, L"a");
    table->recompute(true);
    EXPECT_EQ(table->rowHeight(1), grown);
  }
}

TEST_F(TableTest, RowsGrowWhereColumnsGoOrCome) {
  const auto table = addTable(3, 4);
  // The merged cell is three columns of 20 wide. When one of them goes, the text has 40 left and
  // needs more lines.
  table->mergeCells(0, 0, 0, 2);
  table->setValue(0, 0, 0, L"goes over several lines here");
  table->recompute(true);
  const double merged = table->rowHeight(0);
  table->deleteColumns(1, 1);
  table->recompute(true);
  EXPECT_GT(table->rowHeight(0), merged);
  // What nobody has measured yet when they change is measured then.
  table->setValue(1, 2, 0, L"goes over several lines here");
  table->insertColumnsAndInherit(0, 0, 2);
  table->recompute(true);
  EXPECT_GT(table->rowHeight(1), 20);
}

// Copies hold the same cells for as long as nobody changes them.
TEST_F(TableTest, ACopyAndItsOriginalChangeEachForItself) {
  type({L"table 0,100 30 3"});
  for (int row = 1; row <= 30; ++row)
    type({L"table write", L"last", text::format(L"B%d", row).c_str(), text::format(L"%d", row).c_str()});
  // The formula is written before the copy is made, so both tables start with the sum of 1 to 30,
  // which is 465.
  type({L"table write", L"last", L"C30", L"=Sum(B1:B30)", L"copy last", L"", L"0,0", L"200,0"});
  const KxDbObjectId original = tableIn(*drawing.database), copy = tableIn(*drawing.database, 1);
  const auto shows = [](KxDbObjectId id, int row, const wchar_t* second, const wchar_t* sum) {
    const KxDbObjectPointer<KxDbTable> table(id);
    EXPECT_EQ(table->textString(row, 1), second);
    EXPECT_EQ(table->textString(table->numRows() - 1, 2), sum);
  };
  // The last table is the copy, whose sum becomes 465 - 2 + 100 = 563. Deleting the first row of
  // the other one below takes 1 off, which leaves 464, and moves the 3 up to its second row.
  type({L"table write", L"last", L"B2", L"100"});
  Journal& journal = drawing.database->state().journal;
  // An edit made directly gets a step of its own, so that the first undo takes back this and the
  // second the typed write.
  journal.beginStep(L"edit");
  KxDbObjectPointer<KxDbTable>(original, KxDb::kForWrite)->deleteRows(0, 1);
  journal.endStep();
  bringFieldsUpToDate(*drawing.database);
  shows(copy, 1, L"100", L"563");
  shows(original, 1, L"3", L"464");
  journal.undo();
  journal.undo();
  bringFieldsUpToDate(*drawing.database);
  shows(original, 1, L"2", L"465");
  shows(copy, 1, L"2", L"465");
}

// Set as on any block reference, and as by the commands.
TEST_F(TableTest, TurningAndScalingTakesAllOfItAlong) {
  const auto make = [&] {
    const auto table = addTable(2, 2);
    table->setPosition({5, 5, 0});
    table->setValue(0, 0, 0, L"text");
    table->setValue(1, 1, 0, L"high");
    table->setTextHeight(1, 1, 0, 2);
    table->setRotation(1, 1, 0, 0.5);
  };
  make();
  // The first table is turned and scaled by commands about its own position, the second through
  // its block reference below. Both have to end up the same.
  type({L"rotate last", L"", L"5,5", L"90", L"scale last", L"", L"5,5", L"3"});
  make();
  KxDbObjectPointer<KxDbBlockReference> held(newest(), KxDb::kForWrite);
  KxDbBlockReference& set = *held;
  // A table can't be stretched in one direction or scaled to nothing.
  EXPECT_EQ(set.setScaleFactors({3, 1, 1}), Kstx::eCannotScaleNonUniformly);
  EXPECT_EQ(set.setScaleFactors({0, 0, 0}), Kstx::eInvalidInput);
  // Factors and angles replace the ones before: 0.5 and then 3 has to end as 3, as 1.5 would make
  // the table 60 wide and not 120.
  for (const double factor : {0.5, 3.0}) EXPECT_EQ(set.setScaleFactors({factor, factor, 1}), Kstx::eOk);
  for (const double angle : {1.0, std::numbers::pi / 2}) set.setRotation(angle);
  EXPECT_NEAR(set.rotation(), std::numbers::pi / 2, 1e-12);
  held.close();

  std::vector<Picture::Text> texts[2];
  for (const int i : {0, 1}) {
    const KxDbObjectPointer<KxDbTable> table(tableIn(*drawing.database, i));
    EXPECT_NEAR(table->width(), 120, 1e-9);
    // The text heights grow by 3 as well, from 4.5 and from the 2 set on the other cell.
    EXPECT_NEAR(table->textHeight(0, 0), 13.5, 1e-9);
    EXPECT_NEAR(table->textHeight(1, 1), 6, 1e-9);
    Picture picture{KxGsView()};
    picture.draw(*table);
    texts[i] = picture.texts();
  }
  ASSERT_EQ(texts[0].size(), texts[1].size());
  for (std::size_t i = 0; i < texts[0].size(); ++i)
    EXPECT_TRUE(texts[0][i].start.isEqualTo(texts[1][i].start, {1e-9, 1e-9}));
}

TEST_F(TableTest, EachContentLooksAsItIsTold) {
  const auto table = addTable(1, 2);
  const KxCmColor red(KxCmEntityColor::kByACI, 1);
  table->setValue(0, 1, 0, L"a long text that stands upright");
  // The -1 puts the new content behind the existing one, where it gets index 1.
  table->createContent(0, 1, -1);
  table->setValue(0, 1, 1, L"flat");
  table->setRotation(0, 1, 0, std::numbers::pi / 2);
  table->setTextHeight(0, 1, 0, 1);
  table->setContentColor(0, 1, 1, red);
  // There is no content 2 in this cell. The checks that follow show that what is set on one
  // content doesn't reach the other.
  EXPECT_EQ(table->setScale(0, 1, 2, 2), Kstx::eOutOfRange);
  EXPECT_EQ(table->rotation(0, 1, 1), 0);
  EXPECT_EQ(table->textHeight(0, 1, 1), 4.5);
  EXPECT_TRUE(table->contentColor(0, 1, 1) == red);
  EXPECT_FALSE(table->contentColor(0, 1, 0) == red);

  // For each alignment both contents have to stay within the column, which runs from x = 20 to 40,
  // with the upright one above the flat one.
  for (int alignment = 1; alignment <= 9; ++alignment) {
    table->setAlignment(0, 1, alignment);
    table->recompute(true);
    EXPECT_GT(table->rowHeight(0), 20);
    Picture picture{KxGsView()};
    picture.draw(*table);
    ASSERT_EQ(picture.texts().size(), 2u);
    const Picture::Text &upright = picture.texts()[0], &flat = picture.texts()[1];
    // After a quarter turn the up direction of the text points to -x, so across the column it
    // reaches from start.x + up.x to start.x.
    EXPECT_NEAR(upright.up.y, 0, 1e-9);
    EXPECT_NEAR(upright.up.x, -1, 1e-9);
    EXPECT_GE(upright.start.x + upright.up.x, 20);
    EXPECT_LE(upright.start.x, 40);
    EXPECT_GE(upright.start.y, flat.start.y + flat.up.y);
    EXPECT_GE(flat.start.y, -table->rowHeight(0));
  }
}

// A table from a damaged file is refused, or can be used like any other.
TEST_F(TableTest, AFileCantBringATableThatFallsApart) {
  auto table = addTable(5, 3);
  // Merges, a break, a text and a margin put more kinds of values into the record that is damaged
  // below.
  table->mergeCells(0, 1, 0, 1);
  table->mergeCells(2, 4, 2, 2);
  table->breakBefore({2, 4}, 1, 1);
  table->setValue(3, 1, 0, L"text");
  table->setMargin(3, 1, KxDb::kCellMarginTop, 1);
  const KxDbHandle handle = table->objectId().handle();
  table.close();
  const StoredDrawing whole = storedDrawing(*drawing.database);
  const std::vector<StoredValue>& values = whole.objects.at(handle).members.values;
  int refused = 0;
  for (std::size_t i = 0; i < values.size(); ++i)
    for (const double wrong : {-1.0, 0.0, 3.0, 1e300, std::nan("")}) {
      // Each round damages a single value in a fresh copy, so that no two faults can hide one
      // another.
      StoredDrawing damaged = whole;
      StoredValue& value = damaged.objects.at(handle).members.values[i];
      if (std::holds_alternative<int>(value))
        value = wrong >= -1 && wrong < 10 ? static_cast<int>(wrong) : 2'000'000'000;
      else if (std::holds_alternative<double>(value))
        value = wrong;
      else
        continue;
      KxDbDatabase read(false);
      if (loadDrawing(read, std::move(damaged)) != Kstx::eOk) {
        ++refused;
        continue;
      }
      const KxDbObjectPointer<KxDbTable> held(tableIn(read), KxDb::kForWrite);
      // A table that was let in has to stand being measured, drawn and reduced to its last row.
      held->recompute(true);
      Picture picture{KxGsView()};
      picture.draw(*held);
      while (held->numRows() > 1) ASSERT_EQ(held->deleteRows(0, 1), Kstx::eOk);
    }
  // Without this the test would also pass if loading refused nothing.
  EXPECT_GT(refused, 50);
}

TEST_F(TableTest, LinksKnowTheirTables) {
  auto table = addTable(5, 3);
  const auto newLink = [&] {
    const KxDbObjectPointer<KxDbDataLink> link(new KxDbDataLink);
    drawing.database->addKxDbObject(link.get());
    return link->objectId();
  };
  const KxDbObjectId first = newLink(), second = newLink();
  // Counts the soft pointers to tables in the link's stored record, so it sees what the link
  // itself knows and not what the table says.
  const auto tablesOf = [](KxDbObjectId link) {
    int count = 0;
    for (const StoredValue& value : ObjectRecord(*KxDbObjectPointer<KxDbDataLink>(link)).values)
      if (const auto* id = std::get_if<StoredId>(&value))
        count += id->kind == KxDbReference::SoftPointer && id->id.objectClass() == KxDbTable::desc();
    return count;
  };
  table->setDataLink({1, 0, 3, 1}, first, true);
  table->setDataLink({4, 0, 4, 1}, first, true);
  EXPECT_EQ(table->cellState(2, 1), 5);
  // Removes the second linked range with its row; the first range still ties the table to the
  // link.
  table->deleteRows(4, 1);
  EXPECT_EQ(tablesOf(first), 1);
  // Shares one cell with the first range, the one at row 2 and column 1 counted from 0. That ends
  // the first link as a whole, so the cell at 1,0 is free again too.
  table->setDataLink({2, 1, 2, 2}, second, true);
  EXPECT_EQ(tablesOf(first), 0);
  EXPECT_EQ(tablesOf(second), 1);
  EXPECT_FALSE(table->isLinked(1, 0));
  EXPECT_EQ(table->cellState(1, 0), 0);
  // Naming one cell of the range is enough to end the link for the table.
  table->removeDataLink(2, 2);
  EXPECT_EQ(tablesOf(second), 0);
}

// Whatever cells change, no row is left for which its texts are too high.
TEST_F(TableTest, RowsGrowWithTheCellsThatChange) {
  constexpr int kRows = 8, kColumns = 4;
  addTable(kRows, kColumns);
  const KxDbObjectId id = newest();
  const std::wstring words = L"one two three four five six seven eight nine ten eleven twelve";
  RandomNumbers random;
  const auto below = [&](int limit) { return static_cast<int>(random() % static_cast<unsigned>(limit)); };
  const auto heights = [&] {
    const KxDbObjectPointer<KxDbTable> table(id);
    std::vector<double> all;
    for (int row = 0; row < kRows; ++row) all.push_back(table->rowHeight(row));
    return all;
  };
  for (int step = 0; step < 150; ++step) {
    // Starting within the first six rows and three columns leaves room for ranges that reach two
    // rows down and one column to the right in a table of 8 by 4.
    const int row = below(kRows - 2), column = below(kColumns - 1);
    const std::wstring cell = text::format(L"%c%d", L'A' + column, row + 1);
    const std::wstring cells = cell + text::format(L":%c%d", L'A' + column + below(2), row + 1 + below(3));
    // Two of the four kinds write, with 0 to 59 characters, so that cells get shorter and empty
    // texts as well.
    const int kind = below(4);
    if (kind == 0)
      type({L"table merge", L"last", cells.c_str(), L"yes"});
    else if (kind == 1)
      type({L"table unmerge", L"last", cells.c_str()});
    else
      type({L"table write", L"last", cell.c_str(),
            words.substr(0, static_cast<std::size_t>(below(60))).c_str()});
    // Noted before recompute(), which must not find a row left to grow; taken afterwards, the
    // heights would be compared with themselves.
    const std::vector<double> grown = heights();
    KxDbObjectPointer<KxDbTable>(id, KxDb::kForWrite)->recompute(true);
    ASSERT_EQ(heights(), grown) << "step " << step << ", kind " << kind << ", " << cells;
  }
}

}  // namespace
