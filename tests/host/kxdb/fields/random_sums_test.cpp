/*
 * Fills a table with numbers, writes sums over parts of it into a second table, and changes the
 * first at random. After each change a sum has to count what it counted before, less the numbers
 * that are gone from the table. As this compares results with earlier results, the test needs no
 * model of how ranges move. Each round ends with an undo that has to bring back the first results.
 */
#include "host/kxcore/documents.h"
#include "host/kxdb/cell_writing.h"
#include "host/kxdb/drawing_state.h"
#include "kxdb/block.h"
#include "kxdb/cell_names.h"
#include "kxdb/database.h"
#include "kxdb/table.h"
#include "tests/support/host_test.h"
#include "tests/support/random_numbers.h"

namespace {

// Each number of a table is another power of two, so that a sum tells which ones it counts.
class RandomSums : public DocumentTest {
 protected:
  using Table = KxDbObjectPointer<KxDbTable>;
  static constexpr int kSums = 6;

  int random(int count) { return static_cast<int>(engine_() % static_cast<unsigned>(count)); }

  Table addTable(int rows, int columns) {
    const KxDbObjectPointer<KxDbBlockTableRecord> space(drawing.database->modelSpaceId(), KxDb::kForWrite);
    Table table(new KxDbTable);
    space->appendKxDbEntity(table.get());
    table->setNumRows(rows);
    table->setNumColumns(columns);
    return table;
  }

  KxCellRange randomRange(const KxDbTable& table) {
    // The range has up to 5 rows and 3 columns and is cut off at the edges, so its corners are in
    // order and inside the table.
    const int row = random(table.numRows()), column = random(table.numColumns());
    return {row, column, std::min(row + random(5), table.numRows() - 1),
            std::min(column + random(3), table.numColumns() - 1)};
  }

  void change(KxDbTable& table) {
    const auto [top, left, bottom, right] = randomRange(table);
    switch (random(6)) {
      case 0:
        // Takes both rows and then both columns, unlike the range, which goes corner by corner.
        table.mergeCells(top, bottom, left, right);
        return;
      case 1:
        table.unmergeCells(top, bottom, left, right);
        return;
      case 2:
        table.insertRowsAndInherit(top, bottom, 1 + random(2));
        return;
      case 3:
        table.insertColumnsAndInherit(left, right, 1);
        return;
      case 4:
        table.deleteRows(top, 1 + random(2));
        return;
      default:
        table.deleteColumns(left, 1);
    }
  }

  // Joins the bits with an or instead of adding them, so that the result can serve as a mask for
  // the sums.
  static int numbersIn(const KxDbTable& table) {
    int all = 0;
    for (const KxDbTableCell& cell : table.cells())
      for (const KxDbCellContent& content : cell.contents)
        if (const int* number = content.value.get<int>()) all |= *number;
    return all;
  }

  // Zero for one that has no result.
  std::vector<int> results(const KxDbTable& sums) {
    bringFieldsUpToDate(*drawing.database);
    std::vector<int> all;
    for (int row = 0; row < kSums; ++row) {
      const KxValue value = sums.value(row, 0);
      // A sum that has lost all its numbers is 0 as well, so the test needn't tell it from one
      // without a result.
      all.push_back(value.get<int>() ? *value.get<int>() : 0);
    }
    return all;
  }

  RandomNumbers engine_;
};

TEST_F(RandomSums, CountTheSameNumbersWhateverHappensAroundThem) {
  Journal& journal = drawing.database->state().journal;
  for (int round = 0; round < 40 && !HasFailure(); ++round) {
    const Table table = addTable(7, 4), sums = addTable(kSums, 1);
    constexpr int kNumbers = 14;
    // A later number may hit the cell of an earlier one, so fewer than 14 may be in the table.
    for (int i = 0; i < kNumbers; ++i) table->setValue(random(7), random(4), 0, 1 << i);
    // These come before the sums, so that the ranges are also written over tables that have
    // already been merged, widened or cut.
    for (int i = 0; i < 3; ++i) change(*table);
    for (int row = 0; row < kSums; ++row) {
      const auto [top, left, bottom, right] = randomRange(*table);
      writeTyped(*sums, row, 0, 0,
                 text::format(L"=Table(%llu).Evaluate(Sum(%s%d:%s%d))", table->objectId().number(),
                              columnLetters(left), top + 1, columnLetters(right), bottom + 1));
    }
    std::vector<int> before = results(*sums);
    const std::vector<int> first = before;
    journal.discard();
    // All the changes of the round are one step, which a single undo has to take back.
    journal.beginStep(L"edit");
    for (int i = 0; i < 8 && !HasFailure(); ++i) {
      change(*table);
      const std::vector<int> now = results(*sums);
      // The mask takes away what is no longer in the table: a sum of 13, made of 1, 4 and 8, has
      // to be 9 once the 4 is deleted.
      for (std::size_t sum = 0; sum < now.size(); ++sum)
        EXPECT_EQ(now[sum], before[sum] & numbersIn(*table)) << "change " << i << " of table " << round;
      // The next change is measured against these results, so a number once lost isn't expected
      // back before the undo.
      before = now;
    }
    journal.endStep();
    journal.undo();
    EXPECT_EQ(results(*sums), first);
  }
}

}  // namespace
