/*
 * Measures what the undo journal costs: a change is made to a mixed drawing as journal steps, and
 * the memory that is freed when the journal is discarded is reported beside a limit, both divided
 * by the number of objects. All runs go through keep, which takes the limit, then prepares the
 * drawing, then lets keptFor make the change between two discards. The drawing's journal is the
 * shared state, and steps left in it from before would be counted too. Registration happens while
 * areAdded is initialised, so the benchmarks exist before main runs them.
 */
#include <functional>

#include "benchmarks/measures.h"
#include "benchmarks/mixed_drawing.h"
#include "host/kxdb/file/drawing_file.h"
#include "host/kxdb/references/reference_edit.h"
#include "kxdb/isolation.h"

// What the history keeps for a change, in bytes for each object, beside what the changed objects take in the
// file.
namespace {

// The pointer that opens an object for write is a temporary, so it is gone again before the next
// object is opened.
void forEach(const MixedDrawing& mixed, const std::function<void(KxDbEntity&)>& change) {
  const KxDbObjectPointer<KxDbBlockTableRecord> space(mixed.document.database->modelSpaceId());
  for (const KxDbObjectId& id : space->entityIds())
    change(*KxDbObjectPointer<KxDbEntity>(id, KxDb::kForWrite));
}

// Whatever the change does becomes a single step that one undo takes back. With an empty journal
// before it, the abort catches a change that recorded nothing and would otherwise be reported as
// free.
void asStep(MixedDrawing& mixed, const std::function<void()>& change) {
  Journal& journal = mixed.drawing().state().journal;
  journal.beginStep(L"change");
  change();
  journal.endStep();
  if (!journal.canUndo()) std::abort();
}

using Change = std::function<void(MixedDrawing&)>;
using Limit = std::function<double(MixedDrawing&)>;

// The changed objects are still in memory at both readings, so their own size cancels out and the
// difference is the history. With 50 MB before the second discard and 30 MB after it, 20 MB were
// kept.
double keptFor(MixedDrawing& mixed, const Change& change) {
  Journal& journal = mixed.drawing().state().journal;
  journal.discard();
  change(mixed);
  const double with = memoryInUse();
  journal.discard();
  return with - memoryInUse();
}

double fileSize(MixedDrawing& mixed) {
  return static_cast<double>(toText(storedDrawing(mixed.drawing())).size());
}

void keep(benchmark::State& state, const Change& before, const Change& change, const Limit& limit) {
  MixedDrawing mixed(state.range(0));
  const auto objects = static_cast<double>(state.range(0));
  // Taken before the preparation, so the block that insertAll makes doesn't count towards the
  // limit. A stored size of 200,000 for 1,000 objects gives a limit of 200.
  state.counters["limit"] = limit(mixed) / objects;
  before(mixed);
  for (auto _ : state) state.counters["kept"] = keptFor(mixed, change) / objects;
}

void add(const char* name, const Change& before, const Change& change, const Limit& limit = fileSize) {
  // Captures by copy, because the functions passed in are often temporaries that are gone when the
  // benchmark runs. One iteration is enough, and a second would meet a drawing that has already
  // been changed, for example one with everything erased.
  benchmark::RegisterBenchmark(name, [=](benchmark::State& state) { keep(state, before, change, limit); })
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

void move(KxDbEntity& entity) { entity.transformBy(KxGeMatrix3d::translation({5, 5, 0})); }

void forEachDimension(MixedDrawing& mixed, const std::function<void(KxDbEntity&)>& change) {
  asStep(mixed, [&] {
    forEach(mixed, [&](KxDbEntity& entity) {
      if (entity.isKindOf(KxDbDimension::desc())) change(entity);
    });
  });
}

// With what shows them.
double fileSizeOfDimensions(MixedDrawing& mixed) {
  // Takes the size with and without the dimensions: 900 with them and 600 without them gives 300.
  // One undo restores the drawing, because forEachDimension puts all the erasing into one step.
  // The result is divided by the number of all objects later, just like what was kept.
  const double whole = fileSize(mixed);
  forEachDimension(mixed, [](KxDbEntity& entity) { entity.erase(); });
  const double rest = fileSize(mixed);
  mixed.undo();
  return whole - rest;
}

void moveOneByOne(MixedDrawing& mixed) {
  // The step is inside the loop here, so there are as many steps as objects, where addForEach
  // makes one step for all of them.
  forEach(mixed, [&](KxDbEntity& entity) { asStep(mixed, [&] { move(entity); }); });
}

// As often as there are objects.
void changeVariables(MixedDrawing& mixed) {
  const KxDbObjectPointer<KxDbBlockTableRecord> space(mixed.drawing().modelSpaceId());
  // Counts down so that each step sets another value than the step before it: 1,001 objects give
  // 1,001, 1,000 and so on down to 1.
  for (int i = space->entityIds().length(); i > 0; --i)
    asStep(mixed, [&] { mixed.drawing().setTextsize(static_cast<double>(i)); });
}

void insertAll(MixedDrawing& mixed) {
  mixed.does({L"block", L"whole", L"0,0", L"all", L"", L"insert", L"whole", L"0,0"});
}

void editBlock(MixedDrawing& mixed) {
  asStep(mixed, [&] {
    // Relies on the reference that insertAll inserted being the last object in model space, so
    // insertAll has to run first.
    const KxDbObjectId reference =
        KxDbObjectPointer<KxDbBlockTableRecord>(mixed.drawing().modelSpaceId())->entityIds().last();
    const KxDbObjectPointer<KxDbBlockTableRecord> block(blockShownBy(reference));
    if (beginReferenceEdit(mixed.drawing(), {{reference}, block->entityIds()}) != Kstx::eOk) std::abort();
  });
  // Ends the edit in a step of its own with nothing changed in between, so the two steps hold just
  // what opening and discarding an edit cost.
  asStep(mixed, [&] { endReferenceEdit(mixed.drawing(), ReferenceEditEnd::Discard); });
}

const bool areAdded = [] {
  const Change nothing = [](MixedDrawing&) {};
  addForEach("history of moving everything", move);
  add(
      "history of moving the dimensions", nothing, [](MixedDrawing& mixed) { forEachDimension(mixed, move); },
      fileSizeOfDimensions);
  addForEach("history of erasing everything", [](KxDbEntity& entity) { entity.erase(); });
  addForEach("history of hiding everything",
             [](KxDbEntity& entity) { kxdbSetIsolateVisibility(&entity, kKxDbIsolateHidden, true); });
  add("history of a block that was only looked at", insertAll, editBlock);
  // Beside as many steps that move an object each.
  add("history of changed variables", nothing, changeVariables,
      [](MixedDrawing& mixed) { return keptFor(mixed, moveOneByOne); });
  return true;
}();

}  // namespace
