#include <benchmark/benchmark.h>

#include "clipboard/copy/copy_clipboard_command.h"
#include "clipboard/paste/paste_clipboard_command.h"
#include "host/host.h"
#include "host/kxcore/documents.h"
#include "host/kxcore/system.h"
#include "kxdb/block.h"
#include "kxdb/curves.h"
#include "platform/machine/machine.h"
#include "platform/user/user.h"

namespace {

// A drawing with lines, without the pictures of them that few objects have on the clipboard.
Document& drawLines(Host& host, std::int64_t count) {
  host.system.ui.exchange.pictures = 0;
  Document& document = host.documents.create();
  const KxDbObjectPointer<KxDbBlockTableRecord> space(document.database->modelSpaceId(), KxDb::kForWrite);
  for (std::int64_t i = 0; i < count; ++i) {
    const KxDbObjectPointer<KxDbLine> line(new KxDbLine);
    line->setEndPoint({static_cast<double>(i), 1, 0});
    if (space->appendKxDbEntity(line.get()) != Kstx::eOk) std::abort();
  }
  return document;
}

void copyAll(Host& host, Document& document) {
  for (const wchar_t* step : {L"all", L""}) host.machine.user.does(step);
  if (!CCopyClipboardCommand(*document.database).copySelection(CopyKind::Copy)) std::abort();
}

void copyObjects(benchmark::State& state) {
  Host host;
  Document& document = drawLines(host, state.range(0));
  for (auto _ : state) copyAll(host, document);
  state.SetComplexityN(state.range(0));
}

// Each time into a new drawing; objects that don't stay a block are exploded.
void paste(benchmark::State& state, PasteAs kind) {
  Host host;
  copyAll(host, drawLines(host, state.range(0)));
  for (auto _ : state) {
    state.PauseTiming();
    Document& target = host.documents.create();
    host.machine.user.does(L"10,10");
    state.ResumeTiming();
    if (!CPasteClipboardCommand(*target.database).run(kind)) std::abort();
    state.PauseTiming();
    host.documents.close(target);
    state.ResumeTiming();
  }
  state.SetComplexityN(state.range(0));
}

void sizes(benchmark::internal::Benchmark* benchmark) {
  benchmark->RangeMultiplier(10)->Range(1'000, 100'000);
  benchmark->Complexity()->Unit(benchmark::kMillisecond);
}
BENCHMARK(copyObjects)->Apply(sizes);
BENCHMARK_CAPTURE(paste, block, PasteAs::Block)->Apply(sizes);
BENCHMARK_CAPTURE(paste, exploded, PasteAs::Objects)->Apply(sizes);

}  // namespace
