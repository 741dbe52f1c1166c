/*
 * Links cells of a table to a text file, then updates the cells from the file or writes them back,
 * and checks both sides. The fixture makes the file and a linked table; the tests change the file,
 * the cells, the clock or the folders, type the command and compare the whole text. An update
 * remembers its status, time and error in the link, and the cells keep what they last had in
 * common with the file. That is what tells a change by the user from one by somebody else.
 */
#include "kxdb/data_link.h"
#include "host/files/named_file.h"
#include "host/kxcore/command_line.h"
#include "host/kxcore/documents.h"
#include "host/kxcore/table_service.h"
#include "host/kxdb/drawing_state.h"
#include "host/kxdb/file/seal.h"
#include "kxdb/layer.h"
#include "kxdb/table.h"
#include "platform/machine/clock.h"
#include "platform/machine/files.h"
#include "platform/machine/machine.h"
#include "platform/machine/transcript.h"
#include "platform/user/user.h"
#include "tests/support/host_test.h"

namespace {

class DataLinkTest : public DocumentTest {
 protected:
  // The file has to be there before the link is made, since linking already reads it. The range
  // A2:B5 leaves the first row and the third column free and has one row more than the file has
  // lines.
  DataLinkTest() {
    save("Part,Price\r\nBolt,\"1,5\"\r\nNut,2\r\n");
    type({L"table 0,0 5 3"});
    type({L"table link", L"last", L"A2:B5", L"Price list", L"C:\\prices.csv"});
  }

  void save(const char* contents) { host.machine.files.replace(L"C:\\prices.csv", contents); }
  std::string saved() {
    std::string contents;
    host.machine.files.read(L"C:\\prices.csv", contents);
    return contents;
  }
  void update() { type({L"datalinkupdate _u", L"_k"}); }

  // Line by line, with bars between the cells.
  static std::wstring cells() {
    // The line ends after column 2, so this fits tables with three columns.
    std::wstring all;
    const auto table = newest<KxDbTable>();
    for (int row = 0; row < table->numRows(); ++row)
      for (int column = 0; column < table->numColumns(); ++column)
        all += std::wstring(table->textString(row, column).view()) + (column == 2 ? L"\n" : L"|");
    return all;
  }
  // Asks the link at row 1, column 0, so the newest table must have a linked cell there.
  // Direction, time and error come from the last update, while the status is asked for separately.
  static KxDbDataLinkUpdate state() {
    KxDbDataLinkUpdate update;
    const KxDbObjectPointer<KxDbDataLink> link(newest<KxDbTable>()->getDataLink(1, 0));
    link->getUpdateStatus(&update.direction, &update.time, &update.error);
    update.status = kxdbGetDatalinkUpdateStatus(link.get());
    return update;
  }
};

TEST_F(DataLinkTest, AFileIsNamedFromWhereTheUserIs) {
  host.machine.files.makeFolder(L"C:\\start\\lists");
  host.machine.files.makeFolder(L"C:\\New!");
  for (const auto& [file, text] :
       {std::pair(L"C:\\start\\prices.csv", "start"), std::pair(L"C:\\start\\lists\\prices.csv", "lists"),
        std::pair(L"C:\\New!\\urgent!.csv", "urgent")})
    host.machine.files.replace(file, text);
  // A name that begins with a dot or a folder is looked up from here. The bare prices.csv still
  // finds the file in C:\, whose first cell is Part.
  host.machine.files.startFolder = L"C:\\start";
  const std::pair<const wchar_t*, const wchar_t*> cases[] = {{L"./prices.csv", L"start"},
                                                             {L"lists/prices.csv", L"lists"},
                                                             {L"prices.csv", L"Part"},
                                                             {L"C:\\New!\\urgent!.csv", L"urgent"},
                                                             {L"C:\\New!\\urgent!.csv!Any!A1", L"urgent"}};
  for (const auto& [typed, shown] : cases) {
    // Each case needs a name of its own, since a name already in use would bring back its earlier
    // file.
    const std::wstring name = text::format(L"Of %s", typed);
    // The exclamation marks in the folder and file name must not be taken for the ones that divide
    // the file from the sheet and the range, as in "!Any!A1".
    type({L"table 0,100 1 1", L"table link", L"last", L"A1", name.c_str(), typed, L"datalinkupdate _u",
          L"last"});
    EXPECT_EQ(newest<KxDbTable>()->textString(0, 0), shown) << typed;
  }
}

TEST_F(DataLinkTest, CellsFollowTheirFileWhenTheUserAsks) {
  // Adds up the linked prices, 1,5 and 2, from outside the range. Price is text and doesn't count.
  type({L"table write", L"last", L"C1", L"=Sum(B2:B5)"});
  const std::wstring before = cells();
  EXPECT_EQ(before, L"||3,5\nPart|Price|\nBolt|1,5|\nNut|2|\n||\n") << "since they were linked";
  // A mark for UTF-8 at the start, doubled quotes, an empty line, a letter of two bytes, a brace,
  // and a line break within quotes. The empty line still takes up a row, so the line with "never"
  // is the fifth and finds no room in the four rows.
  save("\xEF\xBB\xBFTeil,\"Preis \"\"netto\"\"\"\n\nM\xC3\xBCtter,3\nx{,\"two\nlines\"\nnever,4");
  const std::wstring updated = L"||3\nTeil|Preis \"netto\"|\n||\nM\xFCtter|3|\nx{|two\nlines|\n";
  // Moves the clock on, so that the time in the link can't be that of the first reading.
  host.machine.clock.startDate += 100;
  type({L"datalinkupdate", L"", L"d", L"price LIST", L"!click yes"});  // the sum may count another column now
  EXPECT_EQ(cells(), updated);
  EXPECT_EQ(state().status, 0);
  EXPECT_EQ(state().time, host.machine.clock.universalDate());

  Journal& journal = drawing.database->state().journal;
  journal.undo();
  // The sum is a field and is worked out by this call, so it has to run before the cells are
  // compared.
  bringFieldsUpToDate(*drawing.database);
  EXPECT_EQ(cells(), before);
  journal.redo();
  bringFieldsUpToDate(*drawing.database);
  EXPECT_EQ(cells(), updated);
}

TEST_F(DataLinkTest, ListsThatOutgrewTheirCellsAreTold) {
  const std::wstring told = L"The file has more than the linked cells can show: it goes on to C6.";
  save("a,1\nb,2\nc,3\nd,4\n");
  update();
  EXPECT_EQ(shown().find(L"The file has more"), std::wstring::npos) << "all four lines are there";
  // The third column comes from the second line and the sixth row from the last one. C6 is the
  // corner that holds both, though no cell stands there.
  save("a,1\nb,2,x\nc,3\nd,4\n\ne,5\n");
  update();
  EXPECT_NE(shown().find(told), std::wstring::npos) << shown();
  EXPECT_EQ(cells(), L"||\na|1|\nb|2|\nc|3|\nd|4|\n");
  // Forgets the earlier messages, so that a search can't find the text from the update before.
  host.machine.transcript.clear();
  type({L"datalinkupdate w d", L"price LIST"});
  EXPECT_NE(shown().find(told), std::wstring::npos) << "also to who writes: " << shown();
  host.machine.transcript.clear();
  // Asks for A1:B4 of the file. What lies outside was left out on purpose, so no message may
  // appear.
  type({L"table link", L"last", L"A2:B5", L"Four", L"C:\\prices.csv!Any!A1:B4", L"datalinkupdate u d",
        L"Four"});
  EXPECT_EQ(shown().find(L"The file has more"), std::wstring::npos) << "nothing else was asked for";
  // The fifth line adjoins the range and counts as growth. The third column was never asked for,
  // and the notes are cut off by an empty line, so the message ends at B5.
  save("a,1\nb,2,x\nc,3\nd,4\nnew,5\n\nnotes\n");
  type({L"datalinkupdate u d", L"Four"});
  EXPECT_NE(shown().find(L"it goes on to B5."), std::wstring::npos) << "what was asked for has grown";

  std::string list;
  // The search for the end stops 1000 rows after the range, at 1004, and the message says "beyond"
  // instead of going through all 5000 lines.
  for (int i = 0; i < 5000; ++i) list += "Bolt,1\n";
  save(list.c_str());
  type({L"datalinkupdate u d", L"Four"});
  EXPECT_NE(shown().find(L"it goes on beyond B1004."), std::wstring::npos) << shown();
}

// The name outlives the table that used it, so whoever links with it again is told which file
// comes with it.
TEST_F(DataLinkTest, ANameThatNoTableHasAnyMoreTellsItsFile) {
  type({L"erase last", L"", L"table 0,0 1 1", L"table link", L"last", L"A1", L"Price list"});
  EXPECT_NE(shown().find(L"Price list goes on with C:\\prices.csv"), std::wstring::npos) << shown();
}

// What the cells had in common with their file is kept by its rows and columns.
TEST_F(DataLinkTest, ADrawingWithPlacesThatNoTableCouldShowIsDamaged) {
  save((std::string(776, '\n') + "Bolt,1\n").c_str());
  type({L"table 0,100 2 2", L"table link last A1:B2 Far", L"C:\\prices.csv!Any!A777:B778"});
  drawing.database->saveAs(L"C:\\far.dwg");
  std::string text;
  host.machine.files.read(L"C:\\far.dwg", text);
  // Cuts the text off at its last 999, and sealed() gets it in this form after the change.
  text.resize(text.rfind("999\n"));
  // The line break belongs to the search but not to the place, hence + 1. If nothing was found,
  // npos + 1 is 0, which the next line catches.
  const std::size_t at = text.rfind("\n776\n") + 1;
  ASSERT_NE(at, 0u);
  for (const auto& [place, status] :
       {std::pair("776", Kstx::eOk), std::pair("777", Kstx::eOk), std::pair("2147483647", Kstx::eBadDwgFile),
        std::pair("99999999", Kstx::eBadDwgFile), std::pair("-1", Kstx::eBadDwgFile)}) {
    // Starts from the unchanged text for each place, because the replacement may be longer or
    // shorter than the three digits.
    std::string changed = text;
    host.machine.files.replace(L"C:\\far.dwg", sealed(changed.replace(at, 3, place)));
    EXPECT_EQ(KxDbDatabase(false).readDwgFile(L"C:\\far.dwg"), status) << place;
  }
}

TEST_F(DataLinkTest, AFailedUpdateChangesNoCell) {
  update();
  const std::wstring before = cells();
  const std::int64_t time = state().time;
  // Were the failed update to set a new time, it would now differ from the old one.
  host.machine.clock.startDate += 100;
  EXPECT_FALSE(host.machine.user.hasFailed);
  host.machine.files.remove(L"C:\\prices.csv");
  update();
  EXPECT_TRUE(host.machine.user.hasFailed) << "who starts the program at night sees its exit code only";
  EXPECT_EQ(cells(), before);
  EXPECT_NE(state().status, 0);
  EXPECT_FALSE(state().error.isEmpty());
  EXPECT_EQ(state().time, time);

  // The file can be read again, so what stops this update is the locked layer alone.
  save("new");
  const KxDbObjectId layer = newest<KxDbTable>()->layerId();
  KxDbObjectPointer<KxDbLayerTableRecord>(layer, KxDb::kForWrite)->setIsLocked(true);
  update();
  EXPECT_EQ(cells(), before);
  EXPECT_NE(shown().find(L"locked layer"), std::wstring::npos);
  KxDbObjectPointer<KxDbLayerTableRecord>(layer, KxDb::kForWrite)->setIsLocked(false);

  // A kind of file that can't be read. The message repeats the name with its sheet, as it was
  // typed.
  type({L"table link", L"last", L"A1:A1", L"Book", L"C:\\book.doc!Sheet1"});
  type({L"datalinkupdate u d", L"Book"});
  EXPECT_NE(shown().find(L"can't be read here: C:\\book.doc!Sheet1"), std::wstring::npos);
}

TEST_F(DataLinkTest, FontsFormatsAndLocksOutliveAnUpdate) {
  {
    // The block around this closes the table before the update, which has to open it for writing.
    const auto table = newest<KxDbTable>(KxDb::kForWrite);
    // The font codes at the start of the text survive, while "old" and the rest after the brace
    // give way to the new content: {\fArial|b1;\La}.
    table->setValue(1, 0, 0, L"{\\fArial|b1;\\Lold} text");
    // As text, the cell keeps the 02 of the file instead of showing the number 2.
    table->setDataType(2, 1, KxValue::kText, KxValue::kNoUnit);
    table->setTextHeight(2, 0, 7);
    table->setValue(3, 0, 0, L"x");
    table->setTextHeight(3, 0, 0, 7);
    table->setCellState(3, 0, KxDb::kCellContentLocked | KxDb::kCellFormatLocked | KxDb::kCellLinked);
    // Cell A4 now covers rows 3 to 4 and columns 0 to 1. The 6 of the file would fall on the
    // hidden cell 4,1, which has to stay empty.
    table->mergeCells(3, 4, 0, 1);
  }
  save("a,b\n01,02\n03,4\n5,6");
  type({L"datalinkupdate _u", L"_k", L"!click yes"});
  const auto table = newest<KxDbTable>();
  EXPECT_EQ(*table->value(1, 0).get<KxString>(), L"{\\fArial|b1;\\La}");
  EXPECT_EQ(table->textString(2, 1), L"02");
  EXPECT_EQ(table->textString(3, 0), L"03");
  EXPECT_EQ(table->textHeight(3, 0), 7);
  EXPECT_EQ(table->cellState(3, 0), 21);
  EXPECT_EQ(table->numContents(4, 1), 0);
}

// The rest of the file stays as its owner wrote it.
TEST_F(DataLinkTest, WritingChangesOnlyWhatTheUserChanged) {
  // The third column and the quotes lie outside the link, and 007 would be 7 if it were written
  // anew as a number. All of this has to come back byte for byte.
  save("Part,Price,Note\r\nBolt,007,\"a,b\"\r\nNut,2\r\n");
  update();
  {
    const auto table = newest<KxDbTable>(KxDb::kForWrite);
    // Contains a comma and quotes, so the writer has to put it in quotes and double those within.
    table->setValue(2, 0, 0, L"Screw, \"big\"");
    // The file ends a row earlier. The writer adds a line, with an empty first cell before the 9.
    table->setValue(4, 1, 0, L"9");
  }
  // Writes the cells back, as the next line shows.
  host.tableService.runOperation(newest(), {1, 0, 1, 0}, 0, 8);
  EXPECT_EQ(saved(), "Part,Price,Note\r\n\"Screw, \"\"big\"\"\",007,\"a,b\"\r\nNut,2\r\n,9\r\n");
  const std::wstring before = cells();
  host.tableService.runOperation(newest(), {1, 0, 1, 0}, 0, 7);
  EXPECT_EQ(cells(), before);
  EXPECT_EQ(state().direction, 1);
}

// Each program separates its cells in another way, and in its own encoding.
TEST_F(DataLinkTest, WritingKeepsSeparatorsAndUntouchedRows) {
  // In each file 0,80 goes into the second cell of the second row. Where a semicolon or tab
  // divides the cells it needs no quotes, but with commas it does. A file with a single column
  // gets a semicolon, as the comma is in the numbers. The line "sep=;" isn't counted as a row.
  constexpr struct {
    const char* before;
    const char* after;
  } kFiles[] = {{"Teil;Preis\r\nBolzen;0,75\r\n\"Platte\";1,50 ;a, b\r\n",
                 "Teil;Preis\r\nBolzen;0,80\r\n\"Platte\";1,50 ;a, b\r\n"},
                {"Gr\xF6\xDF"
                 "e\tx\nM8\t0,75\n\"\"\tx",
                 "Gr\xF6\xDF"
                 "e\tx\nM8\t0,80\n\"\"\tx"},
                {"sep=;\r\nPos;Menge\r\n1;2,5\r\n", "sep=;\r\nPos;Menge\r\n1;0,80\r\n"},
                {"a,b\n\"x;y;z\",\"1,5\"\nc,d", "a,b\n\"x;y;z\",\"0,80\"\nc,d"},
                {"Preis\n0,75\n", "Preis\n0,75;0,80\n"}};
  for (const auto& [before, after] : kFiles) {
    save(before);
    // Reads the file first, so that the cells know its content and the writer needn't ask.
    update();
    type({L"table write", L"last", L"B3", L"0,80", L"datalinkupdate _w", L"_k"});
    EXPECT_EQ(saved(), after);
  }
}

TEST_F(DataLinkTest, ExportedTablesAreReadAgain) {
  // The text is broken after \xDF because the e would otherwise be read as another hexadecimal
  // digit.
  type({L"table write", L"last", L"A1",
        L"Gr\xF6\xDF"
        L"e; M8",
        L"table write", L"last", L"B1", L"1,5"});
  type({L"tableexport", L"last", L"C:\\list.csv", L"!click ok"});
  std::string exported;
  host.machine.files.read(L"C:\\list.csv", exported);
  // The export starts with the mark for UTF-8, and the semicolon within the cell has brought it
  // its quotes.
  EXPECT_TRUE(exported.starts_with("\xEF\xBB\xBF\"Gr")) << exported;
  save(exported.c_str());
  update();
  EXPECT_TRUE(cells().find(L"\nGr\xF6\xDF"
                           L"e; M8|1,5|") != std::wstring::npos)
      << text::toUtf8(cells());
}

TEST_F(DataLinkTest, WritingAsksBeforeItReplacesWhatTheCellsNeverHad) {
  // The file is still as it was when it was linked, so this is written without a question.
  type({L"table write", L"last", L"B3", L"9", L"datalinkupdate _w", L"_k"});
  EXPECT_EQ(saved(), "Part,Price\r\nBolt,9\r\nNut,2\r\n");
  save("Part,Price\r\nBolt,8\r\nNut,30\r\n");
  type({L"table write", L"last", L"B3", L"7", L"datalinkupdate _w", L"_k", L"!click no"});
  EXPECT_EQ(saved(), "Part,Price\r\nBolt,8\r\nNut,30\r\n") << "somebody else has changed the same cell";
  // Yes replaces the cell that both have changed. The 30 stays, though the table still shows 2
  // there, since the user never touched that cell.
  type({L"datalinkupdate _w", L"_k", L"!click yes"});
  EXPECT_EQ(saved(), "Part,Price\r\nBolt,7\r\nNut,30\r\n");
  type({L"table 0,100 2 1", L"table link", L"last", L"A1:A2", L"Later", L"C:\\later.csv"});
  // The file appears after the linking, so the cells have nothing in common with it and the writer
  // has to ask.
  host.machine.files.replace(L"C:\\later.csv", "somebody's\r\nwork\r\n");
  type({L"table write", L"last", L"A1", L"9", L"datalinkupdate w", L"last", L"!click no"});
  std::string later;
  host.machine.files.read(L"C:\\later.csv", later);
  EXPECT_EQ(later, "somebody's\r\nwork\r\n") << "the table was never updated";
}

TEST_F(DataLinkTest, PartsOfAFileAreFoundBesideTheDrawing) {
  host.machine.files.makeFolder(L"C:\\plans\\lists");
  host.machine.files.replace(L"C:\\plans\\lists\\parts.csv", "a,b,c\nd,e,f\ng,h,i");
  drawing.database->saveAs(L"C:\\plans\\house.dwg");
  // Takes the part B2:C2 of the file, so e and f land in the first row. The new range covers the
  // first three rows and empties the rest of them; the Nut below it stays.
  type({L"table link", L"last", L"A1:C3", L"Parts", L"lists\\parts.csv!Any!B2:C2"});
  type({L"datalinkupdate u", L"last"});
  EXPECT_EQ(cells(), L"e|f|\n||\n||\nNut|2|\n||\n");
  // The folder of the link no longer has the file, but one of the same name lies beside the
  // drawing and is taken.
  host.machine.files.move(L"C:\\plans\\lists\\parts.csv", L"C:\\plans\\parts.csv");
  host.machine.files.replace(L"C:\\plans\\parts.csv", "\n,x");
  update();
  EXPECT_EQ(cells(), L"x||\n||\n||\nNut|2|\n||\n");
  // A drawing that is saved elsewhere still wants the file that it was linked with, or one of its name.
  host.machine.files.makeFolder(L"C:\\archive");
  drawing.database->saveAs(L"C:\\archive\\house.dwg");
  type({L"datalinkupdate u", L"last"});
  // The update failed, so the x from the last good one remains.
  EXPECT_EQ(cells(), L"x||\n||\n||\nNut|2|\n||\n");
  EXPECT_NE(shown().find(L"Parts failed, the file can't be read: C:\\plans\\lists\\parts.csv"),
            std::wstring::npos)
      << shown();
  // A file of that name beside the drawing in its new place is enough to make the link work again.
  host.machine.files.replace(L"C:\\archive\\parts.csv", "\n,y");
  type({L"datalinkupdate u", L"last"});
  EXPECT_EQ(cells(), L"y||\n||\n||\nNut|2|\n||\n");
}

TEST_F(DataLinkTest, AFileThatCouldNotBeReadIsAskedForAgain) {
  type({L"table 0,100 2 3", L"table link", L"last", L"A1:B2", L"Parts ", L"C:\\price.csv"});
  EXPECT_EQ(cells(), L"||\n||\n");
  // Blanks at the end of a name don't count, so this is the link from before. As its file was
  // missing, a new one is asked for and replaces it.
  type({L"table link", L"last", L"A1:B2", L"Parts", L"C:\\prices.csv"});
  EXPECT_EQ(cells(), L"Part|Price|\nBolt|1,5|\n");
  EXPECT_EQ(state().status, 0);
  // One that can be read isn't asked for.
  type({L"table link", L"last", L"C2", L"Parts", L"line 0,0 1,1", L""});
  // Two tables and the line: since no file was asked for, the next input was taken as a command.
  EXPECT_EQ(entityCount(), 3);
  type({L"erase last", L""});
  EXPECT_EQ(cells(), L"Part|Price|\nBolt|1,5|Part\n");

  // Somebody puts the file where it was missing; Enter keeps its name.
  type({L"table 0,200 1 3", L"table link", L"last", L"A1", L"Later", L"C:\\later.csv"});
  host.machine.files.replace(L"C:\\later.csv", "there");
  type({L"table link", L"last", L"A1", L"Later", L""});
  EXPECT_EQ(cells(), L"there||\n");
  // One undo takes back both the second linking and the text that it brought.
  drawing.database->state().journal.undo();
  EXPECT_EQ(cells(), L"||\n");
}

// Who is told that a file has changed would only fail again.
TEST_F(DataLinkTest, AFileThatCanNeverBeReadHasNotChanged) {
  host.machine.clock.startDate += 100;
  for (const wchar_t* file : {L"C:\\tabs.txt", L"C:\\broken.xlsx", L"C:\\missing.csv"}) {
    // The other two files exist but can't be read as a table. The link then remembers the current
    // time, whereas a missing file leaves 0.
    const bool isMissing = std::wstring_view(file).ends_with(L"csv");
    if (!isMissing) host.machine.files.replace(file, "a\tb");
    type({L"table 0,100 5 3", L"table link", L"last", L"A2:B2", file, file});
    EXPECT_NE(state().status, 0);
    EXPECT_EQ(state().time, isMissing ? 0 : host.machine.clock.universalDate()) << file;
  }
}

TEST_F(DataLinkTest, AllLinksAreUpdatedByAWord) {
  save("Teil\n");
  // The first answer selects nothing, which leads to the message. The next run gives "all" at the
  // second question and updates without a selection.
  type({L"datalinkupdate", L"", L""});
  EXPECT_NE(shown().find(L"No table with linked cells was selected"), std::wstring::npos) << shown();
  type({L"datalinkupdate", L"", L"all"});
  EXPECT_EQ(cells(), L"||\nTeil||\n||\n||\n||\n");
}

}  // namespace
