/*
 * Copies and cuts selected table cells to the clipboard and pastes them into another table. Both
 * tables are made with the fixture, one filled and one empty, and their cells are compared as one
 * string with a slash after each row.
 */
#include "clipboard/copy/copy_clipboard_command.h"
#include "clipboard/paste/paste_clipboard_command.h"
#include "host/kxcore/documents.h"
#include "host/kxdb/cell_writing.h"
#include "kxdb/block.h"
#include "kxdb/table.h"
#include "platform/machine/files.h"
#include "platform/machine/machine.h"
#include "tests/support/host_test.h"

namespace {

class TableCellsOnTheClipboard : public DocumentTest {
 protected:
  // Three rows and columns, with "a1" and so on in the cells.
  KxDbObjectId addTable(bool isFilled) const {
    const KxDbObjectPointer<KxDbBlockTableRecord> space(drawing.database->modelSpaceId(), KxDb::kForWrite);
    const KxDbObjectPointer<KxDbTable> table(new KxDbTable);
    table->setNumRows(3);
    table->setNumColumns(3);
    space->appendKxDbEntity(table.get());
    // Cells are counted row by row: cell 5 is row 1, column 2 and gets c2.
    for (int cell = 0; isFilled && cell < 9; ++cell)
      writeTyped(*table, cell / 3, cell % 3, 0,
                 std::wstring(1, static_cast<wchar_t>(L'a' + cell % 3)) + std::to_wstring(cell / 3 + 1));
    return table->objectId();
  }
  static void select(KxDbObjectId table, const KxCellRange& cells) {
    KxDbObjectPointer<KxDbTable>(table, KxDb::kForWrite)->setSubSelection(cells);
  }
  static std::wstring textsOf(KxDbObjectId id) {
    const KxDbObjectPointer<KxDbTable> table(id);
    std::wstring all;
    for (int cell = 0; cell < 9; ++cell)
      all += std::wstring(table->textString(cell / 3, cell % 3).view()) + (cell % 3 == 2 ? L"/" : L" ");
    return all;
  }

  CCopyClipboardCommand copy_{*drawing.database};
  const KxDbObjectId from_ = addTable(true), to_ = addTable(false);
};

TEST_F(TableCellsOnTheClipboard, GoIntoTheSelectedCellsOfAnyTable) {
  // Ranges go top, left, bottom, right, so this takes b1, c1, b2 and c2.
  select(from_, {0, 1, 1, 2});
  ASSERT_TRUE(copyTableCellsToClipboard(copy_, from_, CellCopyMode::Copy));
  EXPECT_EQ(entityCount(), 2) << "nothing is left of the copy";
  // One selected cell is enough: the 2 x 2 copied cells spread right and down from it.
  select(to_, {1, 0, 1, 0});
  EXPECT_TRUE(CPasteClipboardCommand(*drawing.database).pasteIntoTableCell(to_));
  EXPECT_EQ(textsOf(to_), L"  /b1 c1 /b2 c2 /");
}

TEST_F(TableCellsOnTheClipboard, AreOnlyCutWhenTheyCanBePastedBack) {
  select(from_, {0, 0, 0, 2});
  KxDbObjectPointer<KxDbTable>(from_, KxDb::kForWrite)->setCellState(0, 1, KxDb::kCellContentLocked);
  const std::wstring before = textsOf(from_);
  // When either of the first two file writes fails, the cut reports false and must not have
  // cleared any cell.
  for (const int failing : {1, 2}) {
    host.machine.files.failNth(Files::Operation::Write, failing);
    EXPECT_FALSE(copyTableCellsToClipboard(copy_, from_, CellCopyMode::Cut));
    EXPECT_EQ(textsOf(from_), before);
  }
  EXPECT_TRUE(copyTableCellsToClipboard(copy_, from_, CellCopyMode::Cut));
  EXPECT_EQ(textsOf(from_), L" b1 /a2 b2 c2/a3 b3 c3/") << "locked cells stay";
}

}  // namespace
