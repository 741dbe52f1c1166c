/*
 * Checks how the data links of a drawing are collected, how their file paths are resolved, and how
 * the cells they feed are tracked and marked. The fixture writes small files to the test machine's
 * disk, puts links into a dictionary of the drawing and tables into its model space; the tests
 * then call the link functions on that drawing. A table comes back from the fixture still open for
 * writing, so tests that save the drawing or reach the table through its id close it first.
 */
#include <filesystem>

#include "access/replace_text.h"
#include "host/kxcore/documents.h"
#include "kxdb/clone.h"
#include "kxdb/database.h"
#include "kxdb/dictionary.h"
#include "platform/machine/clock.h"
#include "platform/machine/files.h"
#include "platform/machine/machine.h"
#include "tables/links/data_links.h"
#include "tables/links/link_paths.h"
#include "tables/overlay/overlay_drawable.h"
#include "tests/support/host_test.h"

namespace {

class DataLinks : public DocumentTest {
 protected:
  // The folder is whatever stands before the last backslash, so the path must contain one:
  // C:\job\above.xlsx first makes C:\job.
  void write(const std::wstring& file) {
    host.machine.files.makeFolder(file.substr(0, file.rfind(L'\\')));
    EXPECT_EQ(host.machine.files.replace(file, "numbers"), FileStatus::Ok);
  }

  // The dictionary for links is made when the first link needs it and found again for later ones.
  // The id is read after setAt has entered the link there.
  KxDbObjectId addLink(const wchar_t* name, const wchar_t* connection, const wchar_t* adapter = L"acexcel") {
    const KxDbObjectPointer<KxDbDictionary> named(drawing.database->namedObjectsDictionaryId(),
                                                  KxDb::kForWrite);
    KxDbDictionary* links = nullptr;
    if (named->getAt(kKxDbDataLinks, links, KxDb::kForWrite) != Kstx::eOk)
      named->setAt(kKxDbDataLinks, links = new KxDbDictionary);
    const KxDbObjectPointer<KxDbDictionary> open(links);
    const KxDbObjectPointer<KxDbDataLink> link(new KxDbDataLink);
    link->setName(name);
    link->setDataAdapterId(adapter);
    link->setConnectionString(connection);
    open->setAt(name, link.get());
    return link->objectId();
  }

  KxDbObjectPointer<KxDbTable> addTable(int rows, int columns) {
    const KxDbObjectPointer<KxDbBlockTableRecord> space(drawing.database->modelSpaceId(), KxDb::kForWrite);
    KxDbObjectPointer<KxDbTable> table(new KxDbTable);
    table->setNumRows(rows);
    table->setNumColumns(columns);
    space->appendKxDbEntity(table.get());
    return table;
  }

  DataLinkInfos found(LinksWanted wanted = LinksWanted::Spreadsheets) {
    DataLinkInfos links;
    collectDataLinks(links, wanted);
    return links;
  }
};

TEST_F(DataLinks, AreFoundAfterDrawingAndFilesHaveMovedTogether) {
  for (const wchar_t* file :
       {L"C:\\job\\dwg\\below\\b.xlsx", L"C:\\job\\dwg\\beside.xlsx", L"C:\\job\\above.xlsx"})
    write(file);
  // Links are expected back in the order in which they are added here, not sorted by name. This
  // one also carries a sheet and a range, which must not show up in the path found.
  addLink(L"below", L".\\below\\b.xlsx!Sheet1!A1:C9");
  addLink(L"beside", L"./beside.xlsx");
  addLink(L"above", L"..\\above.xlsx");
  addLink(L"network", L"\\\\server\\prices\\beside.xlsx");
  addLink(L"fixed", L"D:\\x.xlsx");
  // No such file is written, so this relative path is expected back just as it was stored.
  addLink(L"lost", L"..\\lost.xlsx");
  addLink(L"extracted", L"C:\\job\\above.xlsx", L"Autodesk.AutoCAD.DataExtraction.DxDataLinkAdapter");
  auto table = addTable(4, 2);
  // Index 1 is "beside". After reloading, it must be the one link that a table refers to.
  const KxDbObjectId link = found()[1].linkId;
  table->setDataLink({1, 0, 2, 1}, link, true);
  table.close();
  // The drawing is saved before the folder is renamed and read again from the new place, so
  // ..\above.xlsx has to lead to C:\moved\above.xlsx and no longer to C:\job.
  ASSERT_EQ(drawing.database->saveAs(L"C:\\job\\dwg\\plan.dwg"), Kstx::eOk);
  std::filesystem::rename(host.machine.files.real(L"C:\\job"), host.machine.files.real(L"C:\\") + "/moved");
  ASSERT_EQ(drawing.database->readDwgFile(L"C:\\moved\\dwg\\plan.dwg"), Kstx::eOk);

  const wchar_t* paths[] = {L"C:\\moved\\dwg\\below\\b.xlsx",
                            L"C:\\moved\\dwg\\beside.xlsx",
                            L"C:\\moved\\above.xlsx",
                            L"\\\\server\\prices\\beside.xlsx",
                            L"D:\\x.xlsx",
                            L"..\\lost.xlsx"};
  const DataLinkInfos links = found();
  ASSERT_EQ(links.length(), 6);
  for (int i = 0; i < links.length(); ++i) {
    EXPECT_EQ(links[i].path, paths[i]);
    KxArray<KxDbObjectId> tables;
    EXPECT_EQ(collectReferencedTables(links[i].linkId, tables), i == 1);
  }
  EXPECT_EQ(found(LinksWanted::DataExtractionsToo).length(), 7);
}

TEST_F(DataLinks, PathsLeadFromDrawingsToFilesAndBack) {
  write(L"C:\\p\\dwg\\a.dwg");
  const KxString drawn = L"C:\\p\\dwg\\a.dwg";
  // The paths start from the drawing's folder, C:\p\dwg: one step up gives C:\p, two give C:\, and
  // a third would leave the drive, for which the result is empty. A bare name without a leading
  // dot isn't resolved either.
  const struct {
    const wchar_t *relative, *resolved;
  } cases[] = {{L"..\\data\\x.xlsx", L"C:\\p\\data\\x.xlsx"},
               {L"./x.xlsx", L"C:\\p\\dwg\\x.xlsx"},
               {L"..\\..\\x.xlsx", L"C:\\x.xlsx"},
               {L"..\\..\\..\\x.xlsx", L""},
               {L"..\\..\\..\\..\\x.xlsx", L""},
               {L"..\\..\\..\\..\\..\\..\\x.xlsx", L""},
               {L"x.xlsx", L""}};
  for (const auto& [relative, resolved] : cases) {
    EXPECT_EQ(resolveRelativePath(drawn, relative), resolved) << relative;
    // The way back yields backslashes whatever the input used, so ./x.xlsx returns as .\x.xlsx.
    // Where nothing was resolved, the empty path must give an empty one.
    const KxString back = *resolved ? replaceAllText(relative, L"/", L"\\") : KxString();
    EXPECT_EQ(makeRelativePath(drawn, resolved), back);
  }
  EXPECT_EQ(makeRelativePath(drawn, L"D:\\x.xlsx"), L"");
  EXPECT_EQ(resolveRelativePath(L"C:\\unsaved.dwg", L"..\\x"), L"");
}

TEST_F(DataLinks, FilesTellWhenTheyWereWritten) {
  write(L"C:\\x.xlsx");
  // With the clock an hour east, the date expected is the file's time plus 3600 seconds.
  host.machine.clock.secondsEast = 3600;
  KxDbImpDate date, expected;
  expected.setTime(*host.machine.files.lastWriteTime(L"C:\\x.xlsx") + 3600);
  EXPECT_TRUE(getFileModifiedDate(L"C:\\x.xlsx", date));
  EXPECT_TRUE(date == expected);
  // While another program writes, the user isn't bothered.
  host.machine.files.heldElsewhere.insert(L"C:\\x.xlsx");
  EXPECT_FALSE(getFileModifiedDate(L"C:\\x.xlsx", date));
  // The date still held the value of the successful call, so this shows that a failure resets it.
  EXPECT_TRUE(date == KxDbImpDate());
  EXPECT_FALSE(getFileModifiedDate(L"C:\\none.xlsx", date));
}

TEST_F(DataLinks, PastedTablesTakeTheDrawingsOwnLinks) {
  const KxDbObjectId own = addLink(L"Prices", L"C:\\new.xlsx");
  // Its name differs from the first link's just in case, and it joins the database without an
  // entry in the dictionary.
  KxDbObjectId other;
  {
    const KxDbObjectPointer<KxDbDataLink> link(new KxDbDataLink);
    link->setName(L"prices");
    link->setDataAdapterId(L"AcExcel");
    drawing.database->addKxDbObject(link.get());
    other = link->objectId();
  }
  auto table = addTable(5, 3);
  const KxDbObjectId id = table->objectId();
  table->setDataLink({1, 0, 2, 1}, other, true);
  // Row 3 stays free between the two ranges, so they must be kept apart under one link.
  table->setDataLink({4, 0, 4, 1}, other, true);
  table.close();
  updateTablesFromDataLinks({id});
  table = KxDbObjectPointer<KxDbTable>(id);
  TableLinkRanges ranges;
  EXPECT_TRUE(collectTableLinkRanges(*table, ranges));
  EXPECT_TRUE(ranges == (TableLinkRanges{{own, {{1, 0, 2, 1}, {4, 0, 4, 1}}}}));
  TableLinkMap entries;
  addTableLinkEntries(id, ranges, entries);
  // Adding the same ranges again must not double the entry.
  addTableLinkEntries(id, ranges, entries);
  ASSERT_EQ(entries.size(), 1U);
  EXPECT_EQ(entries.begin()->second.info.path, L"C:\\new.xlsx");
  bool exists = false;
  EXPECT_FALSE(isDataExtractionRange(id, {1, 0, 1, 0}, exists));
}

TEST_F(DataLinks, AreMarkedInEachFragment) {
  const KxDbObjectId link = addLink(L"Prices", L"C:\\new.xlsx");
  const auto table = addTable(300, 2);
  table->setWidth(200);
  table->setBreakSpacing(10);
  table->breakBefore({100, 200}, 1, 0);
  // Rows 98 and 99 end the first fragment and rows 100 to 102 follow in the second, hence two
  // marks.
  table->setDataLink({98, 1, 102, 1}, link, true);
  CTableCellDrawable drawable;
  computeDataLinkMarks(*table, drawable);
  ASSERT_EQ(drawable.linkMarks.size(), 2U);
  // The upper side of each, half a band's width beyond the cells.
  EXPECT_TRUE(drawable.linkMarks[0].outline[0][0].isEqualTo({99.5, -97.5, 0}));
  // The second fragment begins at 200 + 10 = 210 and its column 1 at 310, less 0.5. The repeated
  // label row takes up the first unit, so row 100 begins at -1 and row 102 ends at -4; the mark
  // reaches from -0.5 to -4.5.
  EXPECT_TRUE(drawable.linkMarks[1].outline[0][0].isEqualTo({309.5, -0.5, 0}));
  EXPECT_TRUE(drawable.linkMarks[1].outline[2][3].isEqualTo({410.5, -4.5, 0}));
  // Without metric measurement the same half width counts in inches, so 0.5 becomes 0.5 / 25.4.
  drawing.database->setMeasurement(false);
  drawable.reset();
  computeDataLinkMarks(*table, drawable);
  EXPECT_NEAR(drawable.linkMarks[0].outline[0][0].x, 100 - 0.5 / 25.4, 1e-9);
}

}  // namespace
