#include "host/kxcore/documents.h"
#include "kxcore/coordinates.h"
#include "kxcore/system.h"
#include "kxcore/table_editor.h"
#include "kxdb/block.h"
#include "kxdb/database.h"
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
    for (int r = 0; r < 4; ++r) table->setRowHeight(r, 10);
    for (int c = 0; c < 3; ++c) table->setColumnWidth(c, 30);
    for (int i = 0; i < 12; ++i) table->setValue(i / 3, i % 3, 0, text::format(L"%s%d", text, i));
    return table->objectId();
  }

  std::wstring pixelOf(KxDbObjectId id, int row, int column) const {
    const KxGePoint3d at = Table(id)->position() + KxGeVector3d{column * 30 + 15.0, row * -10 - 5.0, 0};
    const KxGePoint3d pixel = vrtfWorld2Screen(nullptr, nullptr) * at;
    return text::format(L"%d %d", static_cast<int>(pixel.x), static_cast<int>(pixel.y));
  }
  void select(KxDbObjectId id, int row, int column, int lastRow, int lastColumn) {
    type({(L"!drag " + pixelOf(id, row, column) + L" " + pixelOf(id, lastRow, lastColumn)).c_str()});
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
  EXPECT_EQ(textsOf(target), L"b0b1b2b3b4b5a3a4a6a7a8") << shown();
  EXPECT_TRUE(Table(target)->isMergedCell(2, 2));
  EXPECT_EQ(entityCount(), 2);
  type({L"u"});
  EXPECT_EQ(textsOf(target), L"b0b1b2b3b4b5b6b7b8b9b10b11");

  select(source, 2, 0, 3, 0);
  type({L"!key ctrl+x", L"!key esc"});
  EXPECT_EQ(textsOf(source), L"a0a1a2a3a4a7a8a10a11");
  select(target, 0, 2, 0, 2);
  type({L"!key ctrl+v", L"!key esc"});
  EXPECT_EQ(textsOf(target), L"b0b1a6b3b4a9b6b7b8b9b10b11");
}

// U then takes back what was done before.
TEST_F(TableClipboard, ARefusedPasteIsNoStep) {
  const KxDbObjectId source = addTable(50, L"a"), target = addTable(200, L"b");
  type({L"table write", L"last", L"A1", L"mine"});
  select(source, 0, 0, 1, 1);
  type({L"!key ctrl+c", L"!key esc"});
  select(target, 3, 2, 3, 2);
  type({L"!key ctrl+v", L"!click ok", L"!key esc", L"u"});
  EXPECT_NE(shown().find(L"Range Mismatch"), std::wstring::npos);
  EXPECT_EQ(textsOf(target), L"b0b1b2b3b4b5b6b7b8b9b10b11");
}

}  // namespace
