#include <benchmark/benchmark.h>

#include "host/host.h"
#include "host/kxcore/command_line.h"
#include "host/kxcore/documents.h"
#include "host/kxcore/selection.h"
#include "host/kxdb/drawing_state.h"
#include "host/view/picking.h"
#include "kxbase/status.h"
#include "kxcore/selection_sets.h"
#include "kxdb/block.h"
#include "kxdb/curves.h"
#include "kxdb/dictionary.h"
#include "kxdb/entity_name.h"
#include "kxdb/layer.h"
#include "platform/machine/machine.h"
#include "platform/user/user.h"

namespace {

// One line on a layer of its own each time.
void addLayers(KxDbDatabase& drawing, std::int64_t count) {
  const KxDbObjectPointer<KxDbLayerTable> layers(drawing.symbolTableId(KxDbLayerTable::desc()),
                                                 KxDb::kForWrite);
  const KxDbObjectPointer<KxDbBlockTableRecord> space(drawing.modelSpaceId(), KxDb::kForWrite);
  for (std::int64_t i = 0; i < count; ++i) {
    const KxDbObjectPointer<KxDbLayerTableRecord> layer(new KxDbLayerTableRecord);
    layer->setName(text::format(L"Layer %d", static_cast<int>(i)));
    if (layers->add(layer.get()) != Kstx::eOk) std::abort();
    const KxDbObjectPointer<KxDbLine> line(new KxDbLine);
    line->setLayer(layer->objectId());
    line->setEndPoint({static_cast<double>(i), 1, 0});
    if (space->appendKxDbEntity(line.get()) != Kstx::eOk) std::abort();
  }
}

void addLayers(benchmark::State& state) {
  Host host;
  for (auto _ : state) {
    KxDbDatabase drawing;
    addLayers(drawing, state.range(0));
  }
  state.SetComplexityN(state.range(0));
}

void insertDrawingWithLayers(benchmark::State& state) {
  Host host;
  KxDbDatabase source;
  addLayers(source, state.range(0));
  for (auto _ : state) {
    KxDbDatabase drawing;
    KxDbObjectId block;
    if (drawing.insert(block, L"part", &source) != Kstx::eOk) std::abort();
  }
  state.SetComplexityN(state.range(0));
}

void addDictionaryEntries(benchmark::State& state) {
  Host host;
  for (auto _ : state) {
    KxDbDatabase drawing;
    const KxDbObjectPointer<KxDbDictionary> named(drawing.namedObjectsDictionaryId(), KxDb::kForWrite);
    for (int i = 0; i < state.range(0); ++i) {
      const KxDbObjectPointer<KxDbDictionary> entry(new KxDbDictionary);
      if (named->setAt(text::format(L"%d", i), entry.get()) != Kstx::eOk) std::abort();
    }
  }
  state.SetComplexityN(state.range(0));
}

// A command for each circle, so that each can be undone.
void drawCircles(benchmark::State& state) {
  for (auto _ : state) {
    Host host;
    host.documents.create();
    for (int i = 0; i < state.range(0); ++i)
      host.machine.user.does(text::format(L"circle %d,%d 1", i % 300, i / 300));
    host.commandLine.run();
  }
  state.SetComplexityN(state.range(0));
}

void eraseAll(benchmark::State& state) {
  Host host;
  addLayers(*host.documents.create().database, state.range(0));
  for (auto _ : state) {
    for (const wchar_t* step : {L"draworder", L"all", L"", L"back", L"erase", L"all", L""})
      host.machine.user.does(step);
    host.commandLine.run();
    host.documents.current()->database->state().journal.undo();
  }
  state.SetComplexityN(state.range(0));
}

void buildSelectionSet(benchmark::State& state) {
  Host host;
  addLayers(*host.documents.create().database, state.range(0));
  KxGdsName all, object, chosen;
  for (auto _ : state) {
    if (kxedSSGet(L"ALL", nullptr, nullptr, nullptr, all) != RTNORM) std::abort();
    for (int i = 0; kxedSSName(all, i, object) == RTNORM; ++i) {
      kxedSSAdd(&object, i ? &chosen : nullptr, chosen);
      if (kxedSSMemb(object, chosen) != RTNORM) std::abort();
    }
    kxedSSFree(all);
    kxedSSFree(chosen);
  }
  state.SetComplexityN(state.range(0));
}

void pickObject(benchmark::State& state) {
  Host host;
  addLayers(*host.documents.create().database, state.range(0));
  for (auto _ : state)
    if (entityAt(*host.documents.current()->database, {0, 1, 0}).isNull()) std::abort();
  state.SetComplexityN(state.range(0));
}

void sizes(benchmark::internal::Benchmark* benchmark) {
  benchmark->RangeMultiplier(4)->Range(2'000, 32'000);
  benchmark->Complexity()->Unit(benchmark::kMillisecond);
}
BENCHMARK(addLayers)->Apply(sizes);
BENCHMARK(insertDrawingWithLayers)->Apply(sizes);
BENCHMARK(addDictionaryEntries)->Apply(sizes);
BENCHMARK(drawCircles)->Apply(sizes);
BENCHMARK(eraseAll)->Apply(sizes);
BENCHMARK(buildSelectionSet)->Apply(sizes);
BENCHMARK(pickObject)->Apply(sizes);

}  // namespace
