#include "tables/cells/range_operations.h"
#include "host/kxcore/choice.h"
#include "host/kxcore/document_context.h"
#include "host/kxcore/documents.h"
#include "host/kxcore/selection.h"
#include "host/kxcore/system.h"
#include "host/kxcore/variables.h"
#include "host/view/drawing_view.h"
#include "kxcore/system.h"
#include "kxdb/database.h"
#include "kxdb/layer.h"
#include "platform/machine/call_log.h"
#include "platform/machine/machine.h"
#include "tables/cells/cell_queries.h"
#include "tables/cells/service_calls.h"
#include "tests/support/host_test.h"

namespace {

class RangeOperations : public DocumentTest {
 protected:
  // Returns the table still open for write. A caller that goes on by id has to close it or let the
  // pointer end first. Row 0 and column 0 get their sizes before further ones are added.
  KxDbObjectPointer<KxDbTable> addTable(int rows, int columns) {
    const KxDbObjectPointer<KxDbBlockTableRecord> space(drawing.database->modelSpaceId(), KxDb::kForWrite);
    KxDbObjectPointer<KxDbTable> table(new KxDbTable);
    table->setRowHeight(0, 100);
    table->setColumnWidth(0, 100);
    table->setNumRows(rows);
    table->setNumColumns(columns);
    space->appendKxDbEntity(table.get());
    return table;
  }
};

TEST_F(RangeOperations, ExtendARangeWithinTheRowsOfAFragment) {
  const auto table = addTable(12, 2);
  // Makes fragments of rows 0 to 3, 4 to 7 and 8 to 11, with rows 0 and 1 as top labels and 10 and
  // 11 as bottom labels.
  table->breakBefore({4, 8}, 2, 2);
  // A range begins at the smaller row and ends where the fragment's run of rows ends. From 5 to 11
  // in fragment 1 it stops at 7, and from 0 to 6 it stops at label row 1. With fragment -1 nothing
  // is cut and 5 to 11 stays whole.
  const struct {
    int anchor, other, fragment, bottom;
  } cases[] = {{5, 7, 1, 7},   {5, 1, 1, 1},    {5, 11, 1, 7},   {5, 9, 1, 7},  {7, 3, 1, 7},
               {0, 1, 1, 1},   {0, 6, 1, 1},    {10, 11, 1, 11}, {10, 0, 1, 1}, {10, 6, 1, 7},
               {10, 9, 2, 10}, {5, 11, -1, 11}, {2, 9, 77, 3}};
  for (const auto& [anchor, other, fragment, bottom] : cases) {
    int shownIn = fragment;
    const TableCellRange range = extendCellRange(*table, {anchor, 0, -1, -1}, {other, 1, other, 1}, shownIn);
    EXPECT_TRUE(range == (TableCellRange{std::min(anchor, other), 0, bottom, 1}))
        << anchor << " " << other << " " << range.bottomRow;
    // A fragment that doesn't exist is replaced by the first, so 77 comes back as 0 and the range
    // from 2 to 9 ends at row 3.
    EXPECT_EQ(shownIn, fragment == 77 ? 0 : fragment);
  }
}

TEST_F(RangeOperations, AskOnceBeforeContentsAreLost) {
  const auto table = addTable(3, 3);
  table->setValue(1, 1, 0, L"kept");
  // One answer is queued for the whole range. Only row 1 would lose text, since its second cell
  // would be covered, so No keeps that row unmerged while rows 0 and 2 are merged without loss.
  user({L"!click no"});
  mergeRange(*table, {0, 0, 2, 2}, CellMerge::ByRows);
  EXPECT_TRUE(blockAt(*table, 0, 2) == (TableCellRange{0, 0, 0, 2}));
  EXPECT_TRUE(blockAt(*table, 1, 2) == (TableCellRange{1, 2, 1, 2}));
  EXPECT_TRUE(blockAt(*table, 2, 2) == (TableCellRange{2, 0, 2, 2}));
  EXPECT_EQ(table->textString(1, 1), L"kept");
}

TEST_F(RangeOperations, ChangeTheLookOfCells) {
  auto table = addTable(3, 3);
  const KxDbObjectId id = table->objectId();
  const TableCellRange all{0, 0, 2, 2};
  // Goes by id, so table has to be closed whenever this is called.
  const auto isBackgroundMixed = [&] {
    bool mixed = false;
    EXPECT_EQ(isRangeBackgroundMixed(id, all, mixed), Kstx::eOk);
    return mixed;
  };
  setRangeAlignment(*table, {0, 0, 0, 1}, 7);
  EXPECT_TRUE(isRangeAlignmentMixed(*table, all));
  EXPECT_FALSE(isRangeAlignmentMixed(*table, {0, 0, 0, 1}));
  setRangeCellState(*table, {1, 1, 1, 1}, KxDb::kCellFormatLocked);
  EXPECT_TRUE(isRangeCellStateMixed(*table, all));
  setRangeBackgroundColor(*table, KxCmColor(KxCmEntityColor::kByACI, 1), {2, 0, 2, 0});
  table.close();
  EXPECT_TRUE(isBackgroundMixed());
  table = KxDbObjectPointer<KxDbTable>(id, KxDb::kForWrite);
  // The range reaches one past the last index, 2, in both directions, and the overrides of all
  // nine cells still have to go.
  clearRangeCellOverrides(*table, {0, 0, 3, 3});
  EXPECT_FALSE(isRangeAlignmentMixed(*table, all));
  table.close();
  EXPECT_FALSE(isBackgroundMixed());

  table = KxDbObjectPointer<KxDbTable>(id, KxDb::kForWrite);
  setRangeCellStyle(*table, {1, 0, 1, 2}, L"_header", StyleTarget::Cells);
  KxArray<KxString> names;
  const TableCellRange secondRow{1, 0, 1, 2};
  collectRangeCellStyles(*table, names, &secondRow);
  EXPECT_TRUE(names == (KxArray<KxString>{L"_header", L"_DATA", L"_header"}));
  // The array isn't cleared in between, so the call has to replace the earlier names. Without a
  // range it lists the styles for the table as a whole.
  collectRangeCellStyles(*table, names, nullptr);
  EXPECT_TRUE(names == (KxArray<KxString>{L"_TITLE", L"_HEADER", L"_DATA"}));
  // A built-in name loses its underscore and gets a capital; other names are shown as they are.
  EXPECT_EQ(cellStyleDisplayName(L"_header"), L"Header");
  EXPECT_EQ(cellStyleDisplayName(L"Style1"), L"Style1");

  table->setValue(0, 0, 0, 0.25);
  setRangeDataType(*table, {0, 0, 0, 0}, KxValue::kReal, KxValue::kPercentage);
  EXPECT_EQ(table->textString(0, 0), L"25%");
}

TEST_F(RangeOperations, SizeRowsAndColumnsEqually) {
  const auto table = addTable(3, 3);
  for (int i = 0; i < 3; ++i) {
    table->setColumnWidth(i, 40 + 20 * i);
    table->setRowHeight(i, i == 1 ? 9 : 5);
  }
  // Columns share their total: 40, 60 and 80 become 60 each. Rows take the greatest height
  // instead, so 5, 9 and 5 become 9 and no row gets lower.
  sizeRangeEqually(*table, {0, 0, 2, 2}, TableLines::Columns);
  sizeRangeEqually(*table, {0, 0, 2, 2}, TableLines::Rows);
  for (int i = 0; i < 3; ++i) {
    EXPECT_EQ(table->columnWidth(i), 60);
    EXPECT_EQ(table->rowHeight(i), 9);
  }
}

TEST_F(RangeOperations, LeaveLockedTablesAndCellsToThemselves) {
  auto table = addTable(5, 3);
  const KxDbObjectId id = table->objectId();
  table->setCellState(1, 1, KxDb::kCellContentLocked);
  table.close();
  EXPECT_EQ(startCellContentEdit(id, 1, 1, 0, 0), kCellIsLocked);
  callTableService(id, 7);
  EXPECT_EQ(host.machine.calls.count(L"CVrTableService::runOperation"), 1U);
  // Without a cell range, the call covers the whole table, given as start 0 0 and size 5 3.
  EXPECT_NE(host.machine.calls.calls().back().find(L", 0 0 5 3, -1, 7"), std::wstring::npos);
  KxDbObjectPointer<KxDbLayerTableRecord>(drawing.database->layerZero(), KxDb::kForWrite)->setIsLocked(true);
  // With its layer locked, the table isn't handed to the service, so the count stays at 1.
  callTableService(id, 7);
  EXPECT_EQ(host.machine.calls.count(L"CVrTableService::runOperation"), 1U);
}

TEST_F(RangeOperations, MoveTheTablesThatWereChosenBefore) {
  const KxDbObjectId id = addTable(1, 1)->objectId();
  type({L"circle 0,0 1"});
  // Chooses the circle as well as the table, to show that only tables are collected.
  for (const KxDbObjectId& chosen :
       KxDbObjectPointer<KxDbBlockTableRecord>(drawing.database->modelSpaceId())->entityIds())
    host.selection.choice().add({chosen});
  KxArray<KxDbObjectId> tables;
  collectPickfirstTables(tables);
  ASSERT_TRUE(tables == KxArray<KxDbObjectId>{id});
  moveTables(tables, {3, 4, 0});
  EXPECT_EQ(KxDbObjectPointer<KxDbTable>(id)->position(), (KxGePoint3d{3, 4, 0}));
  // The result includes the closing zero, which is why the expected string needs its length of 4
  // spelled out.
  EXPECT_EQ(wideToMultiByte(L"abc"), std::string("abc\0", 4));
}

TEST_F(RangeOperations, FindTheTableThatTheUserSeesAtAPoint) {
  drawing.view.surface.views.ofModel().setView({0, 0, 1}, {0, 0, 0}, KxGeVector3d::kYAxis, 600, 400);
  // Both tables cover the same square, 100 wide and running down from the origin. The one added
  // later lies in front.
  const KxDbObjectId lower = addTable(1, 1)->objectId(), upper = addTable(1, 1)->objectId();
  const KxGePoint3d both{50, -50, 0}, none{-200, 0, 0};
  EXPECT_TRUE(isTableFirstAtPoint(both, upper));
  EXPECT_FALSE(isTableFirstAtPoint(both, lower));
  // Where no table lies at all, none is in front of the one asked about, and the answer is true.
  EXPECT_TRUE(isTableFirstAtPoint(none, lower));
  // This function ranks the two the other way round from isTableFirstAtPoint.
  EXPECT_TRUE(isTableFirstAmongAtPoint(both, lower));
  EXPECT_FALSE(isTableFirstAmongAtPoint(both, upper));
  // Sends the upper table to the back, after which the lower one is the first at the point.
  KxDbObjectPointer<KxDbBlockTableRecord>(drawing.database->modelSpaceId(), KxDb::kForWrite)
      ->moveInOrder({upper}, false);
  EXPECT_TRUE(isTableFirstAtPoint(both, lower));
}

TEST_F(RangeOperations, ColorsAreThoseOfTheBackground) {
  const KxDbObjectPointer<KxDbLayerTableRecord> layer(drawing.database->layerZero(), KxDb::kForWrite);
  layer->setColor(KxCmColor(KxCmEntityColor::kByACI, 1));
  // Taken while the background is still dark. The same colour shows white here and black once the
  // background is white.
  const std::uint32_t onDark = displayRgbOfColor(KxCmColor(KxCmEntityColor::kByBlock));
  host.system.environmentColors.background = RGB(255, 255, 255);
  EXPECT_EQ(displayRgbOfColor(KxCmColor(KxCmEntityColor::kByBlock)), 0U);
  EXPECT_EQ(onDark, 0xFFFFFFU);
  // Red and blue change places, because the result has red in its lowest byte.
  EXPECT_EQ(displayRgbOfColor(KxCmColor(KxCmEntityColor::kByColor, 0x102030)), 0x302010U);
}

TEST_F(RangeOperations, RecentInputsAreThoseOfTheDocument) {
  drawing.context.typed.entries = {L"line", L"circle"};
  EXPECT_EQ(recentInputCount(), 2);
  host.variables.set(L"INPUTHISTORYMODE", short{5});
  // The two entries are still there; the variable alone brings the count to 0.
  EXPECT_EQ(recentInputCount(), 0);
}

}  // namespace
