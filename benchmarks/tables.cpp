/*
 * Measures table work in time and, for the undo history, in memory. Edits are wrapped in journal
 * steps to see what each leaves behind; other benchmarks pick the last cell by a point, collect
 * the blocks of a table and extend a range across a chain of merged cells. The last of these is
 * compared with simply asking each cell whether it is merged. Picking, collecting and extending
 * abort on a wrong result, so a fast but wrong answer can't go unnoticed.
 */
#include <benchmark/benchmark.h>
#include <malloc.h>

#include "host/host.h"
#include "host/kxcore/documents.h"
#include "host/kxdb/drawing_state.h"
#include "host/view/drawing_view.h"
#include "kxdb/block.h"
#include "kxdb/table.h"
#include "tables/cells/cell_picking.h"

namespace {

// What the undo history takes for each edit.
void keepEdits(benchmark::State& state, void (*edit)(KxDbTable& table, int number)) {
  Host host;
  KxDbDatabase& drawing = *host.documents.create().database;
  const KxDbObjectPointer<KxDbTable> table(new KxDbTable);
  KxDbObjectPointer<KxDbBlockTableRecord>(drawing.modelSpaceId(), KxDb::kForWrite)
      ->appendKxDbEntity(table.get());
  table->setNumRows(static_cast<int>(state.range(0)) / 100);
  table->setNumColumns(100);
  for (int i = 0; i < state.range(0); ++i) table->setValue(i / 100, i % 100, 0, KxValue(i));
  int edits = 0;
  std::size_t first = 0;
  for (auto _ : state) {
    // One journal step for each edit, so the memory can be divided by the number of edits.
    drawing.state().journal.beginStep(L"edit");
    edit(*table, edits);
    drawing.state().journal.endStep();
    // Taken after the first edit, so that what is allocated just once isn't counted.
    if (++edits == 1) first = mallinfo2().uordblks;
  }
  // After 1,000 edits the growth is that of the last 999. The maximum keeps a single edit from
  // dividing by zero. The figure covers what malloc has handed out to the whole program, not just
  // to the journal.
  state.counters["bytes"] = static_cast<double>(mallinfo2().uordblks - first) / std::max(1, edits - 1);
}
void sizes(benchmark::internal::Benchmark* benchmark) {
  benchmark->RangeMultiplier(10)->Range(1'000, 100'000)->Iterations(1'000)->Unit(benchmark::kMillisecond);
}
BENCHMARK_CAPTURE(keepEdits, text, [](KxDbTable& table, int number) {
  // Edit 250 writes -250 into row 2, column 50. Even the smallest table, 10 rows by 100, has a
  // different cell for each of the 1,000 edits.
  table.setValue(number / 100 % table.numRows(), number % 100, 0, KxValue(-number));
})->Apply(sizes);
BENCHMARK_CAPTURE(keepEdits, insertedAndDeletedRow, [](KxDbTable& table, int number) {
  // Even edits insert a row and odd ones delete it, so the table is back to its size after two and
  // doesn't add to the growth itself.
  number % 2 ? table.deleteRows(1, 1) : table.insertRowsAndInherit(1, 1, 1);
})->Apply(sizes);

// What a row grows by when one of its cells is edited.
void growRow(benchmark::State& state) {
  Host host;
  KxDbTable table;
  table.setNumRows(static_cast<int>(state.range(0)) / 10);
  table.setNumColumns(10);
  for (int i = 0; i < state.range(0); ++i) table.setValue(i / 10, i % 10, 0, KxValue(L"some words"));
  // Without this the first pass would find a table that was never laid out.
  table.recompute(true);
  for (auto _ : state) table.growRows(5, 5);
  state.SetComplexityN(state.range(0));
}
BENCHMARK(growRow)->Arg(1'000)->Arg(10'000)->Unit(benchmark::kMillisecond);

struct LargeTable {
  explicit LargeTable(std::int64_t cells) {
    // 10,000 cells make 100 rows by 100, 100,000 make 1,000 by 100, and a million make 1,000 by
    // 1,000.
    const int columns = cells > 100'000 ? 1000 : 100;
    table.setNumRows(static_cast<int>(cells) / columns);
    table.setNumColumns(columns);
    document.view.surface.views.ofModel().setView({0, 0, 1}, {0, 0, 0}, KxGeVector3d::kYAxis, 600, 400);
  }

  Host host;
  Document& document = host.documents.create();
  KxDbTable table;
};

void clickLastCell(benchmark::State& state) {
  LargeTable large(state.range(0));
  const KxDbTable& table = large.table;
  // Half a unit inside the lower right corner. The table reaches down from the origin, so y is
  // negative: a height of 900 gives -899.5.
  const KxGePoint3d last{table.width() - 0.5, 0.5 - table.height(), 0};
  for (auto _ : state) {
    TableCellRange range;
    int fragment = 0;
    if (!pickTableCell(table, {last}, range, fragment) || range.topRow != table.numRows() - 1) std::abort();
  }
  state.SetComplexityN(state.range(0));
}

void walkAllBlocks(benchmark::State& state) {
  LargeTable large(state.range(0));
  for (auto _ : state) {
    TableCellRanges blocks;
    collectRangeBlocks(large.table, blocks, {});
    // Nothing is merged, so each cell is a block by itself and the count must equal the number of
    // cells.
    if (blocks.length() != state.range(0)) std::abort();
  }
  state.SetComplexityN(state.range(0));
}

// Blocks over two rows each, of which the next one begins where the last one ends: a range over the first row
// grows with every one of them.
struct Stairs : LargeTable {
  static constexpr int kSteps = 1000, kColumns = 1000;

  Stairs() : LargeTable(100) {
    table.setNumRows(kSteps + 1);
    table.setNumColumns(kColumns);
    // Rows 0 and 1 are merged in column 0, rows 1 and 2 in column 1, rows 2 and 3 in column 0
    // again. Changing columns keeps the blocks from overlapping, while each shares a row with the
    // next.
    for (int i = 0; i < kSteps; ++i) table.mergeCells(i, i + 1, i % 2, i % 2);
  }

  TableCellRange firstRow{0, 0, 0, kColumns - 1};
};

void growOverStairs(benchmark::State& state) {
  const Stairs stairs;
  for (auto _ : state) {
    TableCellRange range = stairs.firstRow;
    // Row 0 pulls in row 1, that one row 2, and so on down to row 1,000. The range is a fresh copy
    // in each pass, since it is widened in place.
    if (!normalizeCellRange(stairs.table, range) || range.bottomRow != Stairs::kSteps) std::abort();
  }
}

// What growing over the stairs is measured by.
void askForEachCell(benchmark::State& state) {
  const Stairs stairs;
  for (auto _ : state) {
    int merged = 0;
    // 1,001 rows by 1,000 columns, so 1,001,000 questions in each pass.
    for (int row = 0; row <= Stairs::kSteps; ++row)
      for (int column = 0; column < Stairs::kColumns; ++column) {
        int firstRow = 0, lastRow = 0, firstColumn = 0, lastColumn = 0;
        merged += stairs.table.isMergedCell(row, column, &firstRow, &lastRow, &firstColumn, &lastColumn);
      }
    // Uses the sum, so that the compiler can't drop the loops.
    benchmark::DoNotOptimize(merged);
  }
}

BENCHMARK(clickLastCell)
    ->Arg(10'000)
    ->Arg(100'000)
    ->Arg(1'000'000)
    ->Complexity()
    ->Unit(benchmark::kMillisecond);
BENCHMARK(walkAllBlocks)
    ->Arg(10'000)
    ->Arg(100'000)
    ->Arg(1'000'000)
    ->Complexity()
    ->Unit(benchmark::kMillisecond);
BENCHMARK(growOverStairs)->Unit(benchmark::kMillisecond);
BENCHMARK(askForEachCell)->Unit(benchmark::kMillisecond);

}  // namespace
