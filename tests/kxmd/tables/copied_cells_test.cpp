/*
 * Copies parts of tables and pastes them into other tables without going through the commands. The
 * source of a paste is a table alone in a block: addSource makes it and keeps the block in block_,
 * from which paste builds the reference that it hands on. A separate record in shared memory
 * carries two drawing names and a cell range from one program to another. The tests of this record
 * also follow which drawing files are deleted when it is replaced or when nothing names them any
 * more.
 */
#include "access/host_access.h"
#include "access/modeless_operation.h"
#include "host/kxcore/documents.h"
#include "kxcore/general_services.h"
#include "kxdb/block.h"
#include "kxdb/database.h"
#include "kxdb/dictionary.h"
#include "kxdb/field.h"
#include "kxdb/group.h"
#include "kxdb/layer.h"
#include "kxdb/mtext.h"
#include "kxdb/named_objects.h"
#include "platform/machine/clock.h"
#include "platform/machine/files.h"
#include "platform/machine/machine.h"
#include "platform/user/user.h"
#include "tables/copying/cell_copy.h"
#include "tables/copying/cell_fields.h"
#include "tables/copying/cell_paste.h"
#include "tables/copying/clone_with_groups.h"
#include "tables/copying/copied_table.h"
#include "tables/copying/copy_record.h"
#include "tests/support/host_test.h"
#include "tests/support/random_numbers.h"
#include "win/file_mappings.h"

namespace {

class CopiedCells : public DocumentTest {
 protected:
  using Table = KxDbObjectPointer<KxDbTable>;

  // Without a space the table goes into model space. It is returned still open, so a test has to
  // close it before something else opens it, as the tests do with their sources before a paste.
  Table addTable(int rows, int columns, KxDbObjectId space = {}) {
    const KxDbObjectPointer<KxDbBlockTableRecord> block(
        space.isNull() ? drawing.database->modelSpaceId() : space, KxDb::kForWrite);
    Table table(new KxDbTable);
    table->setRowHeight(0, 100);
    table->setColumnWidth(0, 100);
    table->setNumRows(rows);
    table->setNumColumns(columns);
    block->appendKxDbEntity(table.get());
    return table;
  }

  // A table as it is pasted: alone in a block.
  Table addSource(int rows, int columns) {
    KxDbBlockTable* blocks = nullptr;
    drawing.database->getSymbolTable(blocks, KxDb::kForWrite);
    const KxDbObjectPointer<KxDbBlockTable> open(blocks);
    KxDbObjectPointer<KxDbBlockTableRecord> made(new KxDbBlockTableRecord);
    made->setName(L"pasted");
    blocks->add(made.get());
    block_ = made->objectId();
    // addTable opens the same block for writing, so it must be closed here first; its id was taken
    // before that.
    made.close();
    return addTable(rows, columns, block_);
  }
  // Needs a source made by addSource, since the reference points to block_. The flag is raised
  // anew for each paste because the call is expected to take it back.
  void paste(KxDbTable& table, const TableCellRange& from, const TableCellRange& selected) {
    KxDbBlockReference reference;
    reference.setBlockTableRecord(block_);
    table.setSubSelection(selected);
    pastedFromCopyRecord = true;
    pasteIntoTableSelection(reference, table, from);
    EXPECT_FALSE(pastedFromCopyRecord);
  }

  // A space follows each cell and a slash each row, while several contents of one cell run
  // together. A row of two cells with only an a in the first gives the a, two spaces and a slash.
  static std::wstring textsOf(const KxDbTable& table) {
    std::wstring all;
    for (int row = 0; row < table.numRows(); ++row, all += L"/")
      for (int column = 0; column < table.numColumns(); ++column, all += L" ")
        for (int i = 0; i < table.numContents(row, column); ++i)
          all += table.textString(row, column, i).view();
    return all;
  }

  KxDbObjectId block_;
};

TEST_F(CopiedCells, BringTheirLookAndLeaveTheTargetsOwn) {
  Table source = addSource(3, 3);
  const Table target = addTable(4, 4);
  const KxCmColor red(KxCmEntityColor::kByACI, 1), green(KxCmEntityColor::kByACI, 3);
  // mergeCells takes both rows and then both columns, unlike TableCellRange, which goes top, left,
  // bottom, right. This makes a block of 2 by 2.
  source->mergeCells(0, 1, 0, 1);
  source->setValue(0, 0, 0, L"block");
  source->setTextHeight(0, 0, 0, 7);
  source->setBackgroundColor(0, 0, green);
  source->setAlignment(0, 0, 9);
  source->setCellState(0, 0, KxDb::kCellLinked);
  source->setGridProperty(1, 1, KxDb::kGridLineBottom, {.color = red});
  source.close();
  target->setValue(1, 1, 0, L"old");
  target->createContent(1, 1, -1);
  target->setValue(1, 1, 1, L"+more");
  target->setCellStyle(1, -1, L"_HEADER");

  // Only one cell is selected, yet the copy takes up its full 2 by 2 cells from there on.
  paste(*target, {0, 0, 1, 1}, {1, 1, 1, 1});
  // The first content is replaced and the others stay: old gives way to block, +more remains
  // behind it.
  EXPECT_EQ(textsOf(*target), L"    / block+more   /    /    /");
  EXPECT_TRUE(blockAt(*target, 2, 2) == (TableCellRange{1, 1, 2, 2}));
  EXPECT_EQ(target->textHeight(1, 1), 7);
  EXPECT_EQ(target->backgroundColor(1, 1), green);
  EXPECT_EQ(target->alignment(1, 1), 9);
  EXPECT_EQ(target->cellState(1, 1), 0) << "no file feeds the copy";
  // The red line lies under the last pasted row, so it is read as the top line of the row below.
  EXPECT_EQ(target->getGridProperty(3, 2, KxDb::kGridLineTop).color, red);
  EXPECT_EQ(target->cellStyle(1, -1), L"_HEADER");

  // Where a cell looks like its row, it does so in its new place.
  paste(*target, {2, 2, 2, 2}, {1, 3, 1, 3});
  EXPECT_TRUE(target->isBackgroundColorNone(1, 3));
}

TEST_F(CopiedCells, ThatCannotBePastedChangeNothing) {
  Table source = addSource(3, 3);
  const Table target = addTable(4, 4);
  // Cell (1, 1) gets 4, as 4 / 3 and 4 % 3 are both 1; the last paste relies on it.
  for (int i = 0; i < 9; ++i) source->setValue(i / 3, i % 3, 0, i);
  source.close();
  target->mergeCells(0, 0, 0, 1);
  target->setCellState(3, 3, KxDb::kCellContentLocked);
  const std::wstring before = textsOf(*target);
  // The copy of 2 by 2 at (0, 0) meets the merged cells of row 0. The one of 3 by 3 at row 2 would
  // need rows 2 to 4, but the table ends at row 3. Both selections that reach (3, 3) contain the
  // locked cell. The last three ranges start before the table, end before they start, or reach far
  // beyond the source.
  const struct {
    TableCellRange from, selected;
    const wchar_t* message;
  } cases[] = {{{0, 0, 1, 1}, {0, 0, 0, 0}, L"Range Overlap"},
               {{0, 0, 2, 2}, {2, 0, 2, 0}, L"Range Mismatch"},
               {{0, 0, 1, 1}, {1, 1, 3, 3}, L"Locked Cells"},
               {{0, 0, 0, 0}, {2, 2, 3, 3}, L"Locked Cells"},
               // as another program may have written it
               {{-7, 0, 1, 1}, {1, 0, 1, 0}, L""},
               {{1, 0, 0, 0}, {1, 0, 1, 0}, L""},
               {{0, 0, 90, 0}, {1, 0, 1, 0}, L""}};
  for (const auto& [from, selected, message] : cases) {
    host.machine.user.more = [] { return std::optional<std::wstring>(L"!esc"); };
    paste(*target, from, selected);
    EXPECT_EQ(textsOf(*target), before) << message;
    EXPECT_NE(shown().find(message), std::wstring::npos) << shown();
  }
  EXPECT_NE(shown().find(L"do not overlap"), std::wstring::npos) << shown();
  host.machine.user.more = nullptr;

  // One cell goes into all that are selected, and takes merged cells apart.
  paste(*target, {1, 1, 1, 1}, {0, 0, 1, 1});
  EXPECT_EQ(textsOf(*target), L"4 4   /4 4   /    /    /");
}

TEST_F(CopiedCells, TextGoesIntoEachBlockOnceWithItsFields) {
  const Table table = addTable(2, 2);
  table->mergeCells(0, 0, 0, 1);
  table->setSubSelection({0, 0, 1, 1});
  KxDbMText text;
  auto* field = new KxDbField;
  field->setFieldCode(L"\\AcVar Ctab");
  text.setContents(L"on %<\\_FldIdx 0>%", {field});
  pasteIntoTableSelection(text, *table, {});
  // The merged cells of row 0 count as one block, so the text appears once there and twice in row
  // 1.
  EXPECT_EQ(textsOf(*table), L"on Model  /on Model on Model /");
  // One field went in, but each block must end up with a field of its own.
  EXPECT_NE(table->fieldId(0, 0), table->fieldId(1, 1));
}

TEST_F(CopiedCells, CopiesLeaveNoTraceInTheirDrawing) {
  Table table = addTable(6, 4);
  const KxDbObjectId id = table->objectId();
  table->setValue(3, 1, 0, L"3,1");
  table->setSubSelection({2, 1, 3, 1});
  table.close();
  const KxDbObjectId layer = drawing.database->layerZero();
  const auto& named = hostGeneralServices()->namedObjects();
  const auto groupCount = [&] {
    return KxDbObjectPointer<KxDbDictionary>(named.groupDictionary(*drawing.database))->numEntries();
  };
  {
    const KxDbObjectPointer<KxDbDictionary> groups(named.groupDictionary(*drawing.database), KxDb::kForWrite);
    const KxDbObjectPointer<KxDbGroup> group(new KxDbGroup);
    group->append(id);
    groups->setAt(L"*A1", group.get());
  }
  // The copy has to succeed while this layer is locked, and the lock must still be there at the
  // end.
  KxDbObjectPointer<KxDbLayerTableRecord>(layer, KxDb::kForWrite)->setIsLocked(true);
  // The circle is drawn and undone so that something is left to redo, which an ordinary change to
  // the drawing would throw away.
  type({L"circle 0,0 1"});
  KxEdUndoController& undo = *hostGeneralServices()->undoController();
  undo.undoStep(drawing.database.get());
  {
    const ModelessOperation step(L"Copy");
    // Declared after step and therefore destroyed before it, while the operation still lasts.
    const TemporaryTableCopies scope(id);
    KxDbObjectId clone;
    ASSERT_TRUE(copyTableSubSelection(id, clone, true));
    // The clone holds only the selected rows 2 and 3 of column 1, the first of them empty.
    EXPECT_EQ(textsOf(*Table(clone)), L" /3,1 /");
    // The clone gets a group of its own beside that of the table, and both the clone and this
    // group are gone after the scope.
    EXPECT_EQ(groupCount(), 2);
    EXPECT_EQ(collectGroupsOfObject(clone, *drawing.database).length(), 1);
  }
  EXPECT_EQ(entityCount(), 1);
  EXPECT_EQ(groupCount(), 1);
  // The redo is still possible and brings the circle back beside the table.
  ASSERT_TRUE(undo.canRedo(drawing.database.get()));
  undo.redoStep(drawing.database.get());
  EXPECT_EQ(entityCount(), 2);
  EXPECT_TRUE(KxDbObjectPointer<KxDbLayerTableRecord>(layer)->isLocked());
}

TEST_F(CopiedCells, OnlyDrawingsThatACopyLeftAreDeleted) {
  Files& files = host.machine.files;
  const wchar_t* const paths[] = {L"C:\\Temp\\clip.dwg", L"C:\\Temp\\K$C1.DWG", L"C:\\plan.dwg",
                                  L"C:\\Temp\\sub\\plan.dwg", L"C:\\Temp\\notes.txt"};
  files.makeFolder(L"C:\\Temp");
  files.makeFolder(L"C:\\Temp\\sub");
  for (const wchar_t* path : paths) files.replace(path, "x");
  const TableCellRange range{1, 2, 3, 4};
  ASSERT_TRUE(writeTableCopyRecord(paths[0], paths[1], range));
  KxString clip, whole;
  TableCellRange read;
  ASSERT_TRUE(readTableCopyRecord(clip, whole, read));
  EXPECT_EQ(clip, paths[0]);
  EXPECT_EQ(whole, paths[1]);
  EXPECT_TRUE(read == range);

  // The new record still names the first drawing, which stays, but no longer the second, which is
  // deleted.
  writeTableCopyRecord(paths[0], L"C:\\Temp\\K$C2.DWG", range);
  EXPECT_TRUE(files.exists(paths[0]));
  EXPECT_FALSE(files.exists(paths[1]));
  // Each path is put into the record and then pushed out by another one, which is the moment when
  // a drawing left by a copy would go. These lie outside the folder, in a folder below it, or are
  // no drawing. The last path begins with the folder but leads back out to C:\plan.dwg.
  for (const wchar_t* path : {paths[2], paths[3], paths[4], L"C:\\Temp\\..\\plan.dwg"}) {
    writeTableCopyRecord(path, path, range);
    writeTableCopyRecord(L"a", L"b", range);
  }
  for (const wchar_t* path : {paths[2], paths[3], paths[4]}) EXPECT_TRUE(files.exists(path)) << path;
  // A semicolon separates the entries of the record, so a name that contains one is refused, as is
  // a name of 1000 characters. Neither attempt may touch the record already there, as the final
  // read shows.
  EXPECT_FALSE(writeTableCopyRecord(L"a;b", L"c", range));
  EXPECT_FALSE(writeTableCopyRecord(std::wstring(1000, L'a').c_str(), L"c", range));
  clip = whole = {};
  EXPECT_TRUE(readTableCopyRecord(clip, whole, read));
  EXPECT_EQ(clip, L"a");
}

TEST_F(CopiedCells, WholeTablesOfOtherSessionsGoWhenNoRecordNamesThem) {
  const TableCellRange range{0, 0, 1, 1};
  const wchar_t* const named = L"C:\\Temp\\K$C0000000A.DWG";
  const wchar_t* const left = L"C:\\Temp\\K$C0000000B.DWG";
  host.machine.files.makeFolder(L"C:\\Temp");
  for (const wchar_t* path : {named, left}) host.machine.files.replace(path, "");
  ASSERT_TRUE(writeTableCopyRecord(L"C:\\Temp\\a.dwg", named, range));
  // Runs the removal and then counts how many of the two drawings are left, each exists() adding 0
  // or 1.
  const auto remaining = [&] {
    removeLeftReplaceDrawings();
    return host.machine.files.exists(named) + host.machine.files.exists(left);
  };
  // Counted from its last write, a drawing that no record names is kept at 3000 and gone at 4000.
  // The named one outlasts both.
  host.machine.clock.startDate = *host.machine.files.lastWriteTime(left) + 3000;
  EXPECT_EQ(remaining(), 2) << "another session may be about to name it";
  host.machine.clock.startDate += 1000;
  EXPECT_EQ(remaining(), 1);
  EXPECT_TRUE(host.machine.files.exists(named));
}

// Any program can write there, whatever it likes.
TEST_F(CopiedCells, TheRecordMayHoldAnything) {
  RandomNumbers engine;
  const TableCellRange range{1, 2, 3, 4};
  ASSERT_TRUE(writeTableCopyRecord(L"a", L"b", range));
  // Opening works only for a mapping that exists, so a record has to be written first.
  const HANDLE mapping = OpenFileMappingW(FILE_MAP_READ | FILE_MAP_WRITE, FALSE, L"KSTXTableCopyData");
  auto* text = static_cast<char16_t*>(MapViewOfFile(mapping, FILE_MAP_READ | FILE_MAP_WRITE, 0, 0, 0));
  // Beside the keys and separators there are a number too large for 32 bits and half of a
  // surrogate pair.
  constexpr std::u16string_view kPieces[] = {u"CilpFileName:",
                                             u"ReplaceFileName:",
                                             u"TopRow:",
                                             u"BottomRow:",
                                             u"LeftColumn:",
                                             u"RightColumn:",
                                             u";",
                                             u",",
                                             u"-99999999999",
                                             u"7",
                                             u"\xD800",
                                             u"C:\\Temp\\"};
  for (int i = 0; i < 2000; ++i) {
    // Pieces are added at random while the record is shorter than 2000, so with the longest piece
    // of 16 it ends at 2015 units at most.
    std::u16string record;
    while (record.size() < 2000 && engine() % 40 != 0) record += kPieces[engine() % std::size(kPieces)];
    // Half of the time the closing zero is copied too; otherwise the rest of the former record
    // follows directly.
    std::copy_n(record.c_str(), record.size() + engine() % 2, text);
    KxString clip, whole;
    TableCellRange read;
    // The result doesn't matter, since a random record may happen to be readable. What counts is
    // that a proper record can be written over it and read back.
    readTableCopyRecord(clip, whole, read);
    EXPECT_TRUE(writeTableCopyRecord(L"a", L"b", range));
    EXPECT_TRUE(readTableCopyRecord(clip, whole, read));
    EXPECT_TRUE(read == range);
  }
  UnmapViewOfFile(text);
  CloseHandle(mapping);
}

}  // namespace
