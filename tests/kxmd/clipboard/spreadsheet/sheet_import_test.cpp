/*
 * Checks the import of copied cells as a table: looks, values, merged cells, hidden lines,
 * messages and the rules of the XML format. Tests copy a sheet, may drop or replace single
 * clipboard formats to force another way of reading, then import and compare the texts line by
 * line. Calls to the spreadsheet program can be made to fail one at a time, after which nothing
 * may stay open or behind.
 */
#include "platform/machine/transcript.h"
#include "platform/user/user.h"
#include "tests/kxmd/clipboard/spreadsheet/sheet_test.h"
#include "tests/support/module.h"

namespace {

constexpr WorkbookRange kFourCells{0, 0, 1, 1};

WorkbookSheet fourCells() {
  WorkbookSheet sheet;
  sheet.cells = {{{0, 0}, {L"Bolt", {}}}, {{0, 1}, {2.0, {}}}, {{1, 0}, {L"Nut", {}}}, {{1, 1}, {3.0, {}}}};
  return sheet;
}

class SheetImport : public SheetTest {};

TEST_F(SheetImport, TakesTheLookOfARealFile) {
  host.machine.files.replace(L"C:\\prices.xlsx", keptFile("prices.xlsx"));
  ASSERT_TRUE(copyCells(Step::parse(L"!copycells C:\\prices.xlsx!Prices!B2:D5")));
  const auto table = import();
  EXPECT_EQ(textsOf(table.get()),
            L"Price list||\nPlate|1,234.50|5/6/2024\nBolt|12.35|007\n=1+1|C:\\Plan {a}|7\n");
  KxCellRange title;
  EXPECT_TRUE(
      table->isMergedCell(0, 0, &title.topRow, &title.bottomRow, &title.leftColumn, &title.rightColumn));
  EXPECT_EQ(title, (KxCellRange{0, 0, 0, 2}));
  EXPECT_EQ(table->alignment(0, 0), 5);
  EXPECT_EQ(table->alignment(1, 1), 9);
  EXPECT_EQ(table->backgroundColor(0, 0).getRGBM() & 0xFFFFFF, 0xFFFF00u);
  EXPECT_EQ(table->contentColor(0, 0).getRGBM() & 0xFFFFFF, 0xFF0000u);
  EXPECT_EQ(table->textHeight(0, 0), 14);
  // A height of 20 points is 20 * 96 / 72 = 26.67 in the drawing.
  EXPECT_NEAR(table->rowHeight(0), 20 * 96 / 72.0, 0.1);
  expectNothingLeft();

  // The sheet goes on behind the copied row.
  ASSERT_TRUE(copyCells(Step::parse(L"!copycells C:\\prices.xlsx!Prices!B2:D2")));
  EXPECT_TRUE(import()->isMergedCell(0, 0));
}

// However they are shown, and whichever way they come.
TEST_F(SheetImport, NumbersCountWithAllTheirDigits) {
  WorkbookSheet sheet;
  WorkbookFormat euros, metres, days;
  euros.numberFormat = L"#,##0.00\\ [$EUR]";
  metres.numberFormat = L"0.0\" m\"";
  days.numberFormat = L"m/d/yyyy";
  sheet.cells = {
      {{0, 0}, cell(euros, 1234.567)}, {{0, 1}, cell(metres, 12.5)}, {{0, 2}, cell(days, 45000.0)}};
  sheet.columnWidths = {{0, 100}, {1, 100}, {2, 100}};
  // The empty entry leaves all formats in place; the second pass removes the XML, so the same
  // values must come by the other way.
  for (const wchar_t* missing : {L"", L"XML Spreadsheet"}) {
    copy(sheet, {0, 0, 0, 2});
    if (*missing) drop(missing);
    const auto table = import();
    EXPECT_EQ(textsOf(table.get()), L"1,234.57 EUR|12.5 m|3/15/2023\n") << missing;
    ASSERT_TRUE(table->value(0, 0).get<double>()) << missing;
    EXPECT_EQ(*table->value(0, 0).get<double>(), 1234.567);
    EXPECT_TRUE(table->value(0, 1).get<double>());
    EXPECT_FALSE(table->value(0, 2).get<double>()) << "a date is none";
  }
}

// Whatever fails, the cells that come are the right ones.
TEST_F(SheetImport, LeavesNothingBehindWhicheverCallFails) {
  WorkbookSheet sheet = fourCells();
  WorkbookFormat hours;
  hours.numberFormat = L"[h]:mm";
  // 1.5 days are 36 hours, hence 36:00 in the expected texts.
  sheet.cells[{1, 1}] = cell(hours, 1.5);
  const std::wstring whole = L"Bolt|2\nNut|36:00\n";
  for (const bool hasXml : {true, false}) {
    copy(sheet, kFourCells);
    if (!hasXml) drop(L"XML Spreadsheet");
    programs.calls = 0;
    EXPECT_EQ(textsOf(import().get()), whole);
    // A run without failure tells how many calls there are; then each one in turn is made to fail.
    const int calls = programs.calls;
    ASSERT_GT(calls, 10);
    for (int n = 1; n <= calls; ++n) {
      SCOPED_TRACE(n);
      programs.failAt = n;
      const std::wstring texts = textsOf(import().get());
      // With the XML present, a failed call may leave a raw date in place of 36:00, while the
      // other texts stay right. Without it there is nothing to fall back on, so the result is
      // whole or empty.
      EXPECT_TRUE(texts == whole || (hasXml ? texts.starts_with(L"Bolt|2\nNut|1900-01-01T") : texts.empty()))
          << texts.c_str();
      expectNothingLeft();
    }
  }
}

TEST_F(SheetImport, RunsNoMacros) {
  copy(fourCells(), kFourCells);
  drop(L"XML Spreadsheet");
  // The copy has just set this hook to supply the sheet, so it is kept and called first; a plain
  // replacement would lose the cells.
  const auto opened = programs.onOpen;
  programs.onOpen = [opened](Workbook& workbook) {
    opened(workbook);
    workbook.hasMacros = true;
  };
  for (int n = 0; n < 12; ++n) {
    programs.failAt = n;
    import();
    expectNothingLeft();
  }
}

TEST_F(SheetImport, TellsWhyItDoesNothing) {
  copy(fourCells(), kFourCells);
  drop(L"XML Spreadsheet");
  programs.missing = {L"Excel.Application"};
  EXPECT_EQ(import(), nullptr);
  EXPECT_NE(shown().find(L"启动Excel应用错误"), std::wstring::npos);
  const WorkbookRange tooMany{0, 0, 100, 99};
  copy(fourCells(), tooMany);
  EXPECT_EQ(import(), nullptr);
  EXPECT_NE(shown().find(L"Select too many rows or columns!"), std::wstring::npos);
}

// The cells of whole columns count from the first that is used.
TEST_F(SheetImport, HidesTheRightLinesOfWholeColumns) {
  WorkbookSheet sheet;
  for (int row = 0; row < 4; ++row) sheet.cells[{row + 5, 2}] = {std::to_wstring(row), {}};
  // The used cells begin at row 5, so hidden row 6 is their second line and the text 1 must drop
  // out.
  sheet.hiddenRows = {6};
  copy(sheet, {0, 2, 9, 2});
  drop(L"XML Spreadsheet");
  const std::u16string source = u"Sheet1!C3";
  std::string descriptor(52, '\0');
  // Byte 48 holds the offset of the source name, which starts right behind the 52-byte head as
  // UTF-16 with its closing zero.
  descriptor[48] = 52;
  descriptor.append(reinterpret_cast<const char*>(source.c_str()), (source.size() + 1) * 2);
  put(L"Object Descriptor", descriptor);
  EXPECT_EQ(textsOf(import().get()), L"0\n2\n3\n");
  // None of these gives a usable place for the cells, so the import must refuse instead of hiding
  // the wrong lines.
  for (const char16_t* other :
       {u"Sheet1!PRICE", u"Sheet1!Z1S1:Z5S3", u"Sheet1!R3C2:R1C1", u"Sheet1!R1C16385", u""}) {
    const std::u16string name = other;
    // Cuts off the previous name but keeps the head with its offset.
    descriptor.resize(52);
    descriptor.append(reinterpret_cast<const char*>(name.c_str()), (name.size() + 1) * 2);
    put(L"Object Descriptor", descriptor);
    EXPECT_EQ(import(), nullptr);
  }
}

TEST_F(SheetImport, ReadsTheRulesOfXmlSheets) {
  const auto importXml = [&](const std::string& table) {
    put(L"XML Spreadsheet",
        "<Workbook xmlns:ss='s'><Styles><Style ss:ID='Default'/><Style ss:ID='p'><Alignment "
        "ss:Vertical='Bottom'/>"
        "</Style><Style ss:ID='s' ss:Parent='p'><Alignment ss:Horizontal='Center' "
        "ss:Rotate='-90'/></Style></Styles>"
        "<Worksheet><Table ss:ExpandedColumnCount='4' ss:ExpandedRowCount='2'>" +
            table + "</Table></Worksheet></Workbook>" + std::string(3, '\0'));
    return import();
  };
  const auto cellWith = [](const std::string& attributes, const std::string& type, const std::string& text) {
    return "<Cell " + attributes + "><Data ss:Type='" + type + "'>" + text + "</Data></Cell>";
  };
  // In the second row, a negative span and one running past the last row leave 7 a single cell.
  // The cell b, asked to span 2147483647 more columns, stops at column 3, so no column is left for
  // the last cell and its text disappears.
  const auto table = importXml(
      "<Row>" + cellWith("ss:MergeAcross='1'", "String", "a") + cellWith("", "Number", "2.5") +
      cellWith("ss:StyleID='s'", "Boolean", "1") + "</Row><Row>" +
      cellWith("ss:MergeAcross='-5' ss:MergeDown='90000'", "Number", "7") +
      cellWith("ss:MergeAcross='2147483647'", "String", "b") + cellWith("", "String", "gone") + "</Row>");
  EXPECT_EQ(textsOf(table.get()), L"a||2.5000|TRUE\n7|b||\n");
  EXPECT_FALSE(table->isMergedCell(1, 0));
  int last = 0;
  EXPECT_TRUE(table->isMergedCell(1, 1, nullptr, nullptr, nullptr, &last));
  EXPECT_EQ(last, 3);
  EXPECT_EQ(table->alignment(0, 0), 4);
  EXPECT_EQ(table->alignment(0, 2), 6);
  EXPECT_EQ(table->alignment(0, 3), 9);
  // Tags inside the rich text fall away while the space between them stays, and the declared size
  // of 4 x 2 holds although one cell is given.
  EXPECT_EQ(
      textsOf(importXml("<Row><Cell><ss:Data><B>a</B> <I>b<U>c</U>d</I>e</ss:Data></Cell></Row>").get()),
      L"a bcde|||\n|||\n");
  // The unclosed Row makes the XML malformed, so no table comes.
  EXPECT_EQ(importXml("<Row>"), nullptr);
  expectNothingLeft();
}

}  // namespace
