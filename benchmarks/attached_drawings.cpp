#include <benchmark/benchmark.h>

#include <cstdlib>

#include "benchmarks/typed_host.h"
#include "host/commands/new_entity.h"
#include "kxdb/block.h"
#include "kxdb/block_reference.h"
#include "kxdb/database.h"

// OPEN and SAVEAS of a drawing that shows as many others. Each benchmark tells its limit beside what it took,
// in milliseconds.
namespace {

void attach(KxDbDatabase& drawing, const wchar_t* name, const wchar_t* file) {
  const KxDbObjectPointer<KxDbBlockTable> blocks(drawing.symbolTableId(KxDbBlockTable::desc()),
                                                 KxDb::kForWrite);
  const KxDbObjectPointer<KxDbBlockTableRecord> block(new KxDbBlockTableRecord);
  block->setName(name);
  block->setPathName(file);
  if (blocks->add(block.get()) != Kstx::eOk) std::abort();
  draw<KxDbBlockReference>()->setBlockTableRecord(block->objectId());
}

struct ShowingHost : TypedHost {
  explicit ShowingHost(std::int64_t count) {
    for (int number = 0; const std::wstring& file : saveParts(count))
      attach(drawing(), text::format(L"part %d", number++).c_str(), file.c_str());
    does({L"saveas", L"C:\\house.dwg"});
  }
};

void openShowing(benchmark::State& state) {
  ShowingHost showing(state.range(0));
  showing.does({L"new"});
  showing.host.documents.closeDocument(&showing.document);
  for (auto _ : state) {
    showing.does({L"open", L"C:\\house.dwg"});
    state.PauseTiming();
    if (showing.host.documents.current()->name != L"C:\\house.dwg") std::abort();
    showing.does({L"close"});
    state.ResumeTiming();
  }
  state.counters["limit"] = 0.75 * static_cast<double>(state.range(0));
}

void saveShowing(benchmark::State& state) {
  ShowingHost showing(state.range(0));
  int number = 0;
  for (auto _ : state) showing.does({L"saveas", text::format(L"C:\\house %d.dwg", ++number).c_str()});
  if (showing.document.name != text::format(L"C:\\house %d.dwg", number)) std::abort();
  state.counters["limit"] = 0.75 * static_cast<double>(state.range(0));
}

BENCHMARK(openShowing)->Arg(100)->Arg(400)->Unit(benchmark::kMillisecond);
BENCHMARK(saveShowing)->Arg(100)->Arg(400)->Unit(benchmark::kMillisecond);

}  // namespace
