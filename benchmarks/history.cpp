#include <malloc.h>

#include <functional>

#include "benchmarks/mixed_drawing.h"
#include "host/kxdb/file/drawing_file.h"
#include "host/kxdb/references/reference_edit.h"
#include "kxdb/isolation.h"

// What the history keeps for a change, in bytes for each object, beside what an object takes in the file.
namespace {

double room() { return static_cast<double>(mallinfo2().uordblks + mallinfo2().hblkhd); }

void forEach(const MixedDrawing& mixed, const std::function<void(KxDbEntity&)>& change) {
  const KxDbObjectPointer<KxDbBlockTableRecord> space(mixed.document.database->modelSpaceId());
  for (const KxDbObjectId& id : space->entityIds())
    change(*KxDbObjectPointer<KxDbEntity>(id, KxDb::kForWrite));
}

void asStep(MixedDrawing& mixed, const std::function<void()>& change) {
  Journal& journal = mixed.drawing().state().journal;
  journal.beginStep(L"change");
  change();
  journal.endStep();
  if (!journal.canUndo()) std::abort();
}

using Change = std::function<void(MixedDrawing&)>;

void keep(benchmark::State& state, const Change& before, const Change& change) {
  MixedDrawing mixed(state.range(0));
  const auto objects = static_cast<double>(state.range(0));
  state.counters["limit"] = static_cast<double>(toText(storedDrawing(mixed.drawing())).size()) / objects;
  before(mixed);
  Journal& journal = mixed.drawing().state().journal;
  for (auto _ : state) {
    journal.discard();
    change(mixed);
    const double with = room();
    journal.discard();
    state.counters["kept"] = (with - room()) / objects;
  }
}

void add(const char* name, const Change& before, const Change& change) {
  benchmark::RegisterBenchmark(name, [=](benchmark::State& state) { keep(state, before, change); })
      ->RangeMultiplier(10)
      ->Range(1'000, 100'000)
      ->Iterations(1)
      ->Unit(benchmark::kMillisecond);
}

void addForEach(const char* name, const std::function<void(KxDbEntity&)>& change) {
  add(
      name, [](MixedDrawing&) {},
      [=](MixedDrawing& mixed) { asStep(mixed, [&] { forEach(mixed, change); }); });
}

// As often as there are objects.
void changeVariables(MixedDrawing& mixed) {
  const KxDbObjectPointer<KxDbBlockTableRecord> space(mixed.drawing().modelSpaceId());
  for (int i = space->entityIds().length(); i > 0; --i)
    asStep(mixed, [&] { mixed.drawing().setTextsize(static_cast<double>(i)); });
}

void insertAll(MixedDrawing& mixed) {
  mixed.does({L"block", L"whole", L"0,0", L"all", L"", L"insert", L"whole", L"0,0"});
}

void editBlock(MixedDrawing& mixed) {
  asStep(mixed, [&] {
    const KxDbObjectId reference =
        KxDbObjectPointer<KxDbBlockTableRecord>(mixed.drawing().modelSpaceId())->entityIds().last();
    const KxDbObjectPointer<KxDbBlockTableRecord> block(blockShownBy(reference));
    if (beginReferenceEdit(mixed.drawing(), {{reference}, block->entityIds()}) != Kstx::eOk) std::abort();
  });
  asStep(mixed, [&] { endReferenceEdit(mixed.drawing(), ReferenceEditEnd::Discard); });
}

const bool areAdded = [] {
  addForEach("history of moving everything", [](KxDbEntity& entity) {
    entity.transformBy(KxGeMatrix3d::translation({5, 5, 0}));
  });
  addForEach("history of erasing everything", [](KxDbEntity& entity) { entity.erase(); });
  addForEach("history of hiding everything",
             [](KxDbEntity& entity) { kxdbSetIsolateVisibility(&entity, kKxDbIsolateHidden, true); });
  add("history of a block that was only looked at", insertAll, editBlock);
  add(
      "history of changed variables", [](MixedDrawing&) {}, changeVariables);
  return true;
}();

}  // namespace
