/*
 * Times three pieces of table editing by direct calls, without commands or input: moving the
 * selection, building the menu of a cell and pasting a range. The first two share a fixture that
 * puts an empty table into a drawing and begins an edit on it. Pasting needs no editor and works
 * between two tables of its own. Sizes count cells, at ten to a row.
 */
#include <benchmark/benchmark.h>

#include "host/host.h"
#include "host/kxcore/documents.h"
#include "kxdb/block.h"
#include "kxdb/table.h"
#include "tables/copying/cell_paste.h"
#include "tables/editor/installation.h"
#include "tables/editor/message_filter.h"
#include "tables/editor/table_editor.h"

namespace {

// A table with its toolbar, ten cells in each row.
struct EditedTable {
  explicit EditedTable(std::int64_t cells) {
    CKxTableMsgFilter::install();
    installTableEditor();
    KxDbObjectPointer<KxDbTable> table(new KxDbTable);
    KxDbObjectPointer<KxDbBlockTableRecord>(document.database->modelSpaceId(), KxDb::kForWrite)
        ->appendKxDbEntity(table.get());
    table->setNumRows(static_cast<int>(cells / 10));
    table->setNumColumns(10);
    const KxDbObjectId id = table->objectId();
    // The edit is begun by id, so the table is closed here first; the id is valid since the table
    // was appended to the model space.
    table.close();
    // All four bounds are 1, so a single cell is selected.
    editor().beginEdit(id, true, {1, 1, 1, 1});
  }
  // The body runs before the host is destroyed, so the editor is withdrawn while its host still
  // exists.
  ~EditedTable() {
    withdrawTableEditor();
    CKxTableMsgFilter::withdraw();
  }
  // Valid only during an edit, which the constructor begins.
  KxEdTableInplaceEditor& editor() const { return *KxEdTableInplaceEditor::current(); }

  Host host;
  Document& document = host.documents.create();
};

void moveSelection(benchmark::State& state) {
  const EditedTable table(state.range(0));
  bool forward = false;
  // Forward, then back: the selection swings between two neighbours and never runs to the end of
  // the table.
  for (auto _ : state) table.editor().moveToNextCell(forward = !forward);
  state.SetComplexityN(state.range(0));
}

void openCellMenu(benchmark::State& state) {
  const EditedTable table(state.range(0));
  for (auto _ : state) {
    // A new menu for each pass, so entries don't pile up; destroying it is in the time too.
    CMenu menu;
    table.editor().buildCellMenu(menu);
  }
  state.SetComplexityN(state.range(0));
}

void pasteCells(benchmark::State& state) {
  const int rows = static_cast<int>(state.range(0) / 10);
  Host host;
  KxDbDatabase& drawing = *host.documents.create().database;
  const auto add = [&] {
    KxDbObjectPointer<KxDbTable> table(new KxDbTable);
    KxDbObjectPointer<KxDbBlockTableRecord>(drawing.modelSpaceId(), KxDb::kForWrite)
        ->appendKxDbEntity(table.get());
    table->setNumRows(rows);
    table->setNumColumns(10);
    return table;
  };
  // Both tables stay open throughout, so opening them isn't timed.
  const auto source = add(), target = add();
  for (int row = 0; row < rows; ++row)
    for (int column = 0; column < 10; ++column) source->setValue(row, column, 0, L"Bolt");
  const KxCellRange all{0, 0, rows - 1, 9};
  // From the second pass on the target already holds the same texts, and the paste writes over
  // them.
  for (auto _ : state) pasteCellRange(*source, *target, all, all);
  state.SetComplexityN(state.range(0));
}

BENCHMARK(moveSelection)
    ->RangeMultiplier(10)
    ->Range(1'000, 100'000)
    ->Unit(benchmark::kMillisecond)
    ->Complexity();
BENCHMARK(openCellMenu)
    ->RangeMultiplier(10)
    ->Range(1'000, 100'000)
    ->Unit(benchmark::kMillisecond)
    ->Complexity();
BENCHMARK(pasteCells)->RangeMultiplier(10)->Range(100, 10'000)->Unit(benchmark::kMillisecond)->Complexity();

}  // namespace
