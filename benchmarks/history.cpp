#include <malloc.h>

#include <functional>

#include "benchmarks/mixed_drawing.h"
#include "host/kxcore/variables.h"
#include "host/kxdb/file/drawing_file.h"
#include "kxdb/isolation.h"

// What the history keeps for a change, in bytes for each object, beside what an object takes in the file.
namespace {

double room() { return static_cast<double>(mallinfo2().uordblks + mallinfo2().hblkhd); }

void forEach(const MixedDrawing& mixed, const std::function<void(KxDbEntity&)>& change) {
  const KxDbObjectPointer<KxDbBlockTableRecord> space(mixed.document.database->modelSpaceId());
  for (const KxDbObjectId& id : space->entityIds())
    change(*KxDbObjectPointer<KxDbEntity>(id, KxDb::kForWrite));
}

using Change = std::function<void(MixedDrawing&)>;

void keep(benchmark::State& state, const Change& change, bool isOfAll) {
  MixedDrawing mixed(state.range(0));
  Journal& journal = mixed.drawing().state().journal;
  const auto file = static_cast<double>(toText(storedDrawing(mixed.drawing())).size());
  double kept = 0;
  for (auto _ : state) {
    journal.discard();
    journal.beginStep(L"change");
    change(mixed);
    journal.endStep();
    if (!journal.canUndo()) std::abort();
    const double with = room();
    journal.discard();
    kept = with - room();
  }
  const auto objects = static_cast<double>(state.range(0));
  state.counters["kept"] = isOfAll ? kept / objects : kept;
  state.counters["limit"] = file / objects;
}

void add(const char* name, const Change& change, bool isOfAll = true) {
  benchmark::RegisterBenchmark(name, [=](benchmark::State& state) { keep(state, change, isOfAll); })
      ->RangeMultiplier(10)
      ->Range(1'000, 100'000)
      ->Iterations(1)
      ->Unit(benchmark::kMillisecond);
}

const bool areAdded = [] {
  add("history of moving everything", [](MixedDrawing& mixed) {
    forEach(mixed, [](KxDbEntity& entity) { entity.transformBy(KxGeMatrix3d::translation({5, 5, 0})); });
  });
  add("history of erasing everything",
      [](MixedDrawing& mixed) { forEach(mixed, [](KxDbEntity& entity) { entity.erase(); }); });
  add("history of hiding everything", [](MixedDrawing& mixed) {
    forEach(mixed, [](KxDbEntity& entity) { kxdbSetIsolateVisibility(&entity, kKxDbIsolateHidden, true); });
  });
  add(
      "history of a changed variable",
      [](MixedDrawing& mixed) { mixed.host.variables.set(L"TEXTSIZE", 7.5); }, false);
  return true;
}();

}  // namespace
