/*
 * Pastes random ranges of cells from one random table into another and checks the result against
 * plain grids. Each round makes two tables with their grids, locks a few target cells and picks
 * two ranges that cut no block. isRefused() decides whether the paste may happen, and only then
 * does copy() change the target grid. The real paste is tried in either case, so after a refusal
 * the table must still be as it was.
 */
#include <gtest/gtest.h>

#include "host/kxcore/documents.h"
#include "kxdb/block.h"
#include "kxdb/database.h"
#include "platform/machine/machine.h"
#include "platform/user/user.h"
#include "tables/cells/cell_queries.h"
#include "tables/copying/cell_paste.h"
#include "tests/kxmd/tables/random_table.h"
#include "tests/support/host_test.h"
#include "tests/support/random_numbers.h"

namespace {

// Copies cells between random tables, beside plain grids that say what must come of it.
class RandomCopies : public DocumentTest {
 protected:
  using Table = KxDbObjectPointer<KxDbTable>;

  Table addTable(PlainGrid& grid) {
    const KxDbObjectPointer<KxDbBlockTableRecord> space(drawing.database->modelSpaceId(), KxDb::kForWrite);
    Table table(new KxDbTable);
    space->appendKxDbEntity(table.get());
    grid = makeRandomTable(engine, *table);
    for (int row = 0; row < grid.rowCount(); ++row)
      for (int column = 0; column < grid.columnCount(); ++column) {
        // Only the first cell of a block may hold a text, and about a third of those stay empty.
        if (!grid.isFirstOfBlock(row, column) || randomBelow(engine, 3) == 0) continue;
        // The count runs on over all tables of the test, so a text tells which cell it came from.
        grid.at(row, column).text = text::format(L"%d", ++texts_);
        table->setValue(row, column, 0, grid.at(row, column).text);
      }
    return table;
  }

  RandomNumbers engine;

 private:
  int texts_ = 0;
};

bool isSingle(const KxCellRange& range) {
  return range.topRow == range.bottomRow && range.leftColumn == range.rightColumn;
}

KxCellRange moved(const KxCellRange& range, int rows, int columns) {
  return {range.topRow + rows, range.leftColumn + columns, range.bottomRow + rows,
          range.rightColumn + columns};
}

// Whether the cells may not go there; the rows and columns are how far they go.
bool isRefused(const PlainGrid& source, const PlainGrid& target, const KxCellRange& from,
               const KxCellRange& selected, int rows, int columns) {
  const auto isLocked = [&](int row, int column) { return target.at(row, column).isLocked; };
  // A single cell is filled into everything selected and keeps its place in no block, so only
  // locks matter.
  if (isSingle(from) && !isSingle(selected)) return target.any(selected, isLocked);
  const KxCellRange covered = moved(from, rows, columns);
  // Has to come before the searches below, which would otherwise read cells outside the target.
  if (covered.bottomRow >= target.rowCount() || covered.rightColumn >= target.columnCount()) return true;
  // Both ranges start at the same cell, but either can be the larger one, and a lock in either
  // refuses the paste.
  return target.any(unionCellRanges(covered, selected), isLocked) ||
         source.any(from, [&](int row, int column) {
           const KxCellRange there = target.block(row + rows, column + columns),
                             here = moved(source.block(row, column), rows, columns);
           // A target block may be replaced as a whole but not cut. If the copied block lands on
           // rows 2 to 3 and the block there has rows 3 to 4, the union has rows 2 to 4 and the
           // paste is refused.
           return !isSingle(there) && unionCellRanges(here, there) != here;
         });
}

// What the target becomes.
void copy(const PlainGrid& source, PlainGrid& target, const KxCellRange& from, const KxCellRange& selected,
          int rows, int columns) {
  // Keeps counting through all rounds, so that two pasted blocks never share a number.
  static int newBlock = 1000;
  if (isSingle(from) && !isSingle(selected)) {
    const PlainGrid::Cell& copied = source.at(from.topRow, from.leftColumn);
    target.forEach(selected, [&](PlainGrid::Cell& cell) {
      // Filling also splits the merged blocks in the selection. The lock of the copied cell does
      // not come along.
      cell.block = 0;
      cell.text = copied.text;
    });
    return;
  }
  source.any(from, [&](int row, int column) {
    // The first cell stands for its whole block; the others would only number it again.
    if (!source.isFirstOfBlock(row, column)) return false;
    const KxCellRange block = moved(source.block(row, column), rows, columns);
    const int number = isSingle(block) ? 0 : ++newBlock;
    target.forEach(block, [&](PlainGrid::Cell& cell) {
      cell.block = number;
      // Clears what the target showed under the block before its first cell gets the new text.
      cell.text.clear();
    });
    target.at(block.topRow, block.leftColumn).text = source.at(row, column).text;
    return false;
  });
}

TEST_F(RandomCopies, AreWhatAPlainGridSays) {
  host.machine.user.more = [] { return std::optional<std::wstring>(L"!esc"); };
  int done = 0;
  for (int i = 0; i < 200; ++i) {
    PlainGrid sourceGrid, targetGrid;
    const Table source = addTable(sourceGrid), target = addTable(targetGrid);
    // None, one or two locks; two may fall on the same cell.
    for (int locked = randomBelow(engine, 3); locked > 0; --locked) {
      const int row = randomBelow(engine, targetGrid.rowCount()),
                column = randomBelow(engine, targetGrid.columnCount());
      targetGrid.at(row, column).isLocked = true;
      target->setCellState(row, column, KxDb::kCellContentLocked);
    }
    const KxCellRange from = sourceGrid.whole(randomRange(engine, sourceGrid)),
                      selected = targetGrid.whole(randomRange(engine, targetGrid));
    // May be negative: from row 3 to row 1 gives -2.
    const int rows = selected.topRow - from.topRow, columns = selected.leftColumn - from.leftColumn;
    if (!isRefused(sourceGrid, targetGrid, from, selected, rows, columns)) {
      copy(sourceGrid, targetGrid, from, selected, rows, columns);
      ++done;
    }
    if (!fillSelectionFromCell(*source, *target, from, selected))
      pasteCellRange(*source, *target, from, selected);
    for (int row = 0; row < targetGrid.rowCount(); ++row)
      for (int column = 0; column < targetGrid.columnCount(); ++column) {
        // Cells hidden in a block are compared too, and their texts must be empty.
        EXPECT_EQ(target->textString(row, column), targetGrid.at(row, column).text) << row << " " << column;
        EXPECT_TRUE(blockAt(*target, row, column) == targetGrid.block(row, column)) << row << " " << column;
      }
    // Stops at the first bad round, since later ones would only add noise.
    ASSERT_FALSE(HasFailure()) << "step " << i;
  }
  // Were nearly all pastes refused, the rounds would prove little about copying.
  EXPECT_GT(done, 20);
}

}  // namespace
