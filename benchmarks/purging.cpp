/*
 * Times a purge of a database in which all added layers and blocks are unused. A purge leaves
 * nothing for a second one to remove, so each iteration builds a new database, and both building
 * and destroying it are kept out of the timing.
 */
#include <benchmark/benchmark.h>

#include "host/host.h"
#include "kxdb/block.h"
#include "kxdb/curves.h"
#include "kxdb/database.h"
#include "kxdb/layer.h"
#include "maintenance/purge/purge_exports.h"

namespace {

template <typename Table, typename Record>
KxDbObjectPointer<Record> addRecord(KxDbDatabase& drawing, int number) {
  // Names have to differ within a table, but a layer and a block may share a number. The record is
  // returned open, so the caller can still add to it.
  const KxDbObjectPointer<Table> table(drawing.symbolTableId(Table::desc()), KxDb::kForWrite);
  KxDbObjectPointer<Record> record(new Record);
  record->setName(text::format(L"Spare %d", number));
  if (table->add(record.get()) != Kstx::eOk) std::abort();
  return record;
}

// As many layers as blocks, each with a line in it; nothing is used.
void purgeUnused(benchmark::State& state) {
  Host host;
  for (auto _ : state) {
    state.PauseTiming();
    auto drawing = std::make_unique<KxDbDatabase>();
    // Half of the size for each kind: 1,000 gives 500 layers and 500 blocks.
    for (int i = 0; i < state.range(0) / 2; ++i) {
      addRecord<KxDbLayerTable, KxDbLayerTableRecord>(*drawing, i);
      const auto block = addRecord<KxDbBlockTable, KxDbBlockTableRecord>(*drawing, i);
      const KxDbObjectPointer<KxDbLine> line(new KxDbLine);
      block->appendKxDbEntity(line.get());
    }
    state.ResumeTiming();
    if (!purgeAll(drawing.get())) std::abort();
    state.PauseTiming();
    drawing.reset();
    state.ResumeTiming();
  }
  state.SetComplexityN(state.range(0));
}
BENCHMARK(purgeUnused)
    ->RangeMultiplier(10)
    ->Range(1'000, 100'000)
    ->Complexity()
    ->Unit(benchmark::kMillisecond);

}  // namespace
