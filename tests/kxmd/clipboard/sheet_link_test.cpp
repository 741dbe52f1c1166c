/*
 * Checks that a spreadsheet range becomes a data link in the drawing, first from a range given
 * directly and then from the source address in the clipboard's HTML header. The second way has to
 * decode that address into the path of a file that exists.
 */
#include "clipboard/paste/sheet_link.h"

#include "clipboard/paste/paste_clipboard_command.h"
#include "kxdb/data_link.h"
#include "tests/kxmd/clipboard/spreadsheet/sheet_test.h"

namespace {

class SheetLinks : public SheetTest {
 protected:
  KxDbObjectPointer<KxDbDataLink> make(const KxString& range) {
    return KxDbObjectPointer<KxDbDataLink>(
        createSpreadsheetDataLink(*drawing.database, L"C:\\prices.xlsx", L"Sheet1", range));
  }
};

TEST_F(SheetLinks, NameFileSheetAndCells) {
  // Column 28 is 26 + 2, hence AB; the row numbers stay, giving C2:AB10.
  const auto link = make(L"R2C3:R10C28");
  ASSERT_TRUE(link);
  EXPECT_EQ(link->connectionString(), L"C:\\prices.xlsx!Sheet1!C2:AB10");
  EXPECT_EQ(link->dataAdapterId(), L"AcExcel");
  EXPECT_EQ(link->getToolTip(),
            L"Data Link\nExcel Data Link 1\nC:\\prices.xlsx\nLink details: Range: C2:AB10");
  const KxArray<KxDbXDataItem>* kind = link->xData(L"DATALINK_LINKTYPE");
  ASSERT_TRUE(kind);
  EXPECT_EQ((*kind)[0].integer, 2);
  // ZZ is column 702, so 703 is the first with three letters.
  EXPECT_EQ(make(L"R1C703")->connectionString(), L"C:\\prices.xlsx!Sheet1!AAA1");
  EXPECT_EQ(make(L"R1C26")->name(), L"Excel Data Link 3");
  // Rejected are names, a third corner, ranges without rows, reversed corners, row 0, column 16385
  // (one past the last) and a row number too large for 32 bits.
  for (const wchar_t* wrong : {L"", L"PRICE", L"R1C1:PRICE", L"R1C1:R2C2:R3C3", L"C2:C4", L"R2C2:R1C1",
                               L"R0C1", L"R1C16385", L"R99999999999C1"})
    EXPECT_FALSE(make(wrong)) << wrong;
}

TEST_F(SheetLinks, FindTheFileOfAnyName) {
  host.machine.files.makeFolder(L"C:\\File");
  const struct {
    const wchar_t* file;
    // The address comes with or without the file scheme, with UTF-8 percent escapes or with HTML
    // entities; %25 must become a single percent sign.
    const char* url;
  } cases[] = {{L"C:\\Preise für 图.xlsx", "file:///C:\\Preise%20f%C3%BCr%20%E5%9B%BE.xlsx"},
               {L"C:\\File\\a&b.xlsx", "C:\\File\\a&amp;b.xlsx"},
               {L"C:\\File\\100%.xlsx", "file:///C:\\File\\100%25.xlsx"}};
  CPasteClipboardCommand paste(*drawing.database);
  paste.linkedExcelSheet = true;
  for (const auto& c : cases) {
    host.machine.files.replace(c.file, "");
    copy({}, {0, 0, 0, 0});
    put(L"HTML Format", "Version:1.0\r\nSourceURL:" + std::string(c.url) + "\r\n<html>");
    const KxDbObjectPointer<KxDbDataLink> link(pasteHtmlDataLink(paste, L"Sheet1!R1C1"));
    ASSERT_TRUE(link) << c.url;
    EXPECT_EQ(link->connectionString(), KxString(c.file) + L"!Sheet1!A1");
  }
  put(L"HTML Format", "SourceURL:file:///C:\\nowhere.xlsx\r\n");
  EXPECT_TRUE(pasteHtmlDataLink(paste, L"Sheet1!R1C1").isNull());
  EXPECT_NE(shown().find(L"Excel file not found."), std::wstring::npos);
}

}  // namespace
