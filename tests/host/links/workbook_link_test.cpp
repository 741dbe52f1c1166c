/*
 * Links tables to spreadsheets, one kept `.xlsx` file and several small XML workbooks written out
 * in the tests, and updates them by command. The checks follow a cell from the workbook into the
 * table: its text in the spreadsheet's format and the user's language, the number behind it that
 * formulas use, and the sheet it comes from. Updates go one way, from the workbook to the table.
 * Most tests replace the workbook between two updates and look at what the second one changes,
 * keeps or reports.
 */
#include "host/kxcore/documents.h"
#include "kxdb/table.h"
#include "platform/machine/files.h"
#include "platform/machine/machine.h"
#include "platform/machine/transcript.h"
#include "platform/machine/user_settings.h"
#include "tests/support/host_test.h"
#include "tests/support/module.h"

namespace {

class WorkbookLinks : public DocumentTest {};

TEST_F(WorkbookLinks, BringTheTextsThatTheSpreadsheetShows) {
  host.machine.files.replace(L"C:\\prices.xlsx", keptFile("prices.xlsx"));
  type({L"table 0,0 2 2"});
  // The part after the file name picks the sheet and its cells: C3 of the sheet goes to A1 of the
  // table and D4 to B2.
  type({L"table link", L"last", L"A1:B2", L"Prices", L"C:\\prices.xlsx!prices!C3:D4"});
  type({L"datalinkupdate _u", L"_k"});
  {
    // The braces around this let go of the table before the next command needs it.
    const auto table = newest<KxDbTable>();
    EXPECT_EQ(table->textString(0, 0), L"1,234.50");
    EXPECT_EQ(table->textString(0, 1), L"5/6/2024");
    // As a number it would be 7. The zeros show that the text arrives as the spreadsheet has it.
    EXPECT_EQ(table->textString(1, 1), L"007");
  }
  type({L"datalinkupdate _w", L"_k"});
  EXPECT_NE(shown().find(L"can't be written here"), std::wstring::npos);
  host.machine.files.replace(L"C:\\prices.xlsx", "no spreadsheet");
  // An update that fails must leave the cells with the texts of the last good one.
  type({L"datalinkupdate _u", L"_k"});
  EXPECT_NE(shown().find(L"failed, the file can't be read"), std::wstring::npos);
  EXPECT_EQ(newest<KxDbTable>()->textString(0, 0), L"1,234.50");
}

TEST_F(WorkbookLinks, StayWithTheSheetThatWasFirst) {
  // Makes a workbook of the given sheets, in that order. The one cell of each says whose it is, as
  // in `of Prices`, so the text in the table tells which sheet was read.
  const auto save = [&](std::initializer_list<const char*> sheets) {
    std::string file = R"(<Workbook xmlns:s="urn:schemas-microsoft-com:office:spreadsheet">)";
    for (const std::string name : sheets)
      file += "<Worksheet s:Name=\"" + name + "\"><Table><Row><Cell><Data s:Type=\"String\">of " + name +
              "</Data></Cell></Row></Table></Worksheet>";
    host.machine.files.replace(L"C:\\parts.xml", file + "</Workbook>");
  };
  save({"Prices"});
  // No sheet is named here, so the link takes the first one, Prices, and has to remember its name
  // for later.
  type({L"table 0,0 1 1", L"table link", L"last", L"A1", L"Parts", L"C:\\parts.xml"});
  save({"Cover", "Prices"});
  const KxDbObjectId table = newest();
  // Twice, since the first update mustn't take the new order for settled: the hint about Cover
  // comes again, and the text stays that of Prices.
  for (int i = 0; i < 2; ++i) {
    host.machine.transcript.clear();
    type({L"datalinkupdate _u", L"_k"});
    EXPECT_EQ(KxDbObjectPointer<KxDbTable>(table)->textString(0, 0), L"of Prices");
    EXPECT_NE(shown().find(L"is Cover now"), std::wstring::npos) << shown();
  }
  // The remembered name is gone for good. The sheet that is there is read in its place, but not
  // without telling.
  save({"Prices 2027"});
  type({L"datalinkupdate _u", L"_k"});
  EXPECT_EQ(KxDbObjectPointer<KxDbTable>(table)->textString(0, 0), L"of Prices 2027");
  EXPECT_NE(shown().find(L"has no sheet Prices any more"), std::wstring::npos) << shown();
}

TEST_F(WorkbookLinks, SumsTakeNumbersAsTheSpreadsheetHasThem) {
  host.machine.files.replace(L"C:\\parts.xml",
                             R"(<Workbook xmlns:s="urn:schemas-microsoft-com:office:spreadsheet">
    <Styles><Style s:ID="m"><NumberFormat s:Format="#,##0.0&quot; mm&quot;"/></Style>
            <Style s:ID="p"><NumberFormat s:Format="0.00%"/></Style>
            <Style s:ID="c"><NumberFormat s:Format="&quot;$&quot;0.00"/></Style></Styles>
    <Worksheet s:Name="A"><Table>
      <Row><Cell s:StyleID="m"><Data s:Type="Number">1200.25</Data></Cell>
           <Cell s:StyleID="p"><Data s:Type="Number">0.12345</Data></Cell></Row>
      <Row><Cell s:StyleID="m"><Data s:Type="Number">-800</Data></Cell>
           <Cell s:StyleID="c"><Data s:Type="Number">0.3333</Data></Cell></Row>
    </Table></Worksheet></Workbook>)");
  // The third row isn't linked. Its formulas work on the linked cells above.
  type({L"table 0,0 3 2", L"table link", L"last", L"A1:B2", L"Parts", L"C:\\parts.xml", L"table write last",
        L"A3", L"=Sum(A1:A2)", L"table write last", L"B3", L"=(B1+B2)*10000"});
  // Looks for the newest table at each call, because a table that was opened again with the
  // drawing isn't the object of before. Of the six cells, `i` = 3 is row 1, column 1.
  const auto texts = [] {
    const auto table = newest<KxDbTable>();
    std::wstring all;
    for (int i = 0; i < 6; ++i) all += table->textString(i / 2, i % 2).kszPtr() + std::wstring(L"|");
    return all;
  };
  // Sums over the shown texts would differ. 1200.25 - 800 is 400.25, while 1,200.3 would give
  // 400.3. (0.12345 + 0.3333) * 10000 is 4567.5, while 12.35% and $0.33 would give 4535.
  const wchar_t* expected = L"1,200.3 mm|12.35%|-800.0 mm|$0.33|400.25|4567.5|";
  EXPECT_EQ(texts(), expected) << shown();
  host.machine.settings.language = "de-DE";
  // The language alone has changed, not the file, and still the linked texts must be made anew.
  // The two formulas don't take their form from the workbook and stay.
  type({L"datalinkupdate _u", L"_k"});
  EXPECT_EQ(texts(), L"1.200,3 mm|12,35%|-800,0 mm|$0,33|400.25|4567.5|")
      << "as the spreadsheet program there";
  // Back to English before saving, so that the opened drawing can be compared with the same
  // `expected`.
  host.machine.settings.language = "en-US";
  type({L"datalinkupdate _u", L"_k"});
  ASSERT_EQ(drawing.database->saveAs(L"C:\\sums.dwg"), Kstx::eOk);
  ASSERT_EQ(host.documents.closeDocument(&drawing), Kstx::eOk);
  ASSERT_EQ(host.documents.openDocumentFile(L"C:\\sums.dwg"), Kstx::eOk);
  EXPECT_EQ(texts(), expected) << shown();
  // Nobody could write that into the workbook.
  type({L"table write last", L"A1"});
  // The linked cells refuse the typed text, which leaves them as they were.
  EXPECT_NE(shown().find(L"locked"), std::wstring::npos) << shown();
  EXPECT_EQ(texts(), expected);
}

// They are the user's, and the numbers the file's.
TEST_F(WorkbookLinks, KeepTheFormatsOfTheTable) {
  // One cell whose number changes while its format, one decimal and mm, stays. That format must
  // not come through once the table has its own.
  const auto save = [&](const std::string& number) {
    host.machine.files.replace(L"C:\\parts.xml",
                               R"(<Workbook xmlns:s="urn:schemas-microsoft-com:office:spreadsheet">
      <Styles><Style s:ID="m"><NumberFormat s:Format="0.0&quot; mm&quot;"/></Style></Styles>
      <Worksheet s:Name="A"><Table><Row><Cell s:StyleID="m"><Data s:Type="Number">)" +
                                   number + "</Data></Cell></Row></Table></Worksheet></Workbook>");
  };
  const struct {
    const char* language;
    const wchar_t *name, *before, *after;
  } cases[] = {{"de-DE", L"Teile", L"$762,59", L"$800,50"}, {"en-US", L"Parts", L"$762.59", L"$800.50"}};
  for (const auto& [language, name, before, after] : cases) {
    host.machine.settings.language = language;
    save("762.594");
    type({L"table 0,0 1 1", L"table link last A1", name, L"C:\\parts.xml"});
    // Gives the cell a currency format of the table's own: 762.594 shows as $762.59 and no longer
    // as 762.6 mm.
    newest<KxDbTable>(KxDb::kForWrite)->setDataType(0, 0, KxValue::kReal, KxValue::kCurrency);
    EXPECT_EQ(newest<KxDbTable>()->textString(0, 0), before);
    save("800.5");
    // The new number has to arrive, and the format set above has to outlast it.
    type({L"datalinkupdate _u last"});
    EXPECT_EQ(newest<KxDbTable>()->textString(0, 0), after) << shown();
  }
  // Somebody has unlocked the cell for a price of his own.
  for (const double own : {-800.5, 801.0}) {
    // The file has 800.5. One price differs from it in nothing but the sign, the other by half a
    // unit, and the update may take neither for the file's own number and replace it.
    newest<KxDbTable>(KxDb::kForWrite)->setValue(0, 0, 0, KxValue(own));
    type({L"datalinkupdate _u last"});
    EXPECT_EQ(newest<KxDbTable>()->value(0, 0), KxValue(own));
  }
}

}  // namespace
