#include <benchmark/benchmark.h>

#include "host/commands/new_entity.h"
#include "host/host.h"
#include "host/kxcore/command_line.h"
#include "host/kxcore/documents.h"
#include "kxdb/table.h"
#include "platform/machine/machine.h"
#include "platform/user/user.h"

// What a person waits for who changes a few cells of a large table.
namespace {

constexpr const wchar_t* kNewText = L"another text each time";

void changeCells(benchmark::State& state, std::initializer_list<const wchar_t*> steps) {
  constexpr int kColumns = 10;
  Host host;
  host.documents.create();
  {
    const auto table = draw<KxDbTable>();
    table->setNumRows(static_cast<int>(state.range(0)) / kColumns);
    table->setNumColumns(kColumns);
    for (int i = 0; i < state.range(0); ++i)
      table->setValue(i / kColumns, i % kColumns, 0, KxValue(L"some words"));
    table->recompute(true);
  }
  int written = 0;
  for (auto _ : state) {
    for (const std::wstring_view step : steps)
      host.machine.user.does(step == kNewText ? std::to_wstring(++written) : std::wstring(step));
    host.commandLine.run();
  }
  state.SetComplexityN(state.range(0));
}

void sizes(benchmark::internal::Benchmark* benchmark) {
  benchmark->RangeMultiplier(10)->Range(1'000, 100'000)->Complexity()->Unit(benchmark::kMillisecond);
}
BENCHMARK_CAPTURE(changeCells, write, {L"table w", L"last", L"B3", kNewText})->Apply(sizes);
BENCHMARK_CAPTURE(changeCells, mergeAndUnmerge,
                  {L"table m", L"last", L"B3:C4", L"yes", L"table u", L"last", L"B3:C4"})
    ->Apply(sizes);

// What only this table's row costs.
void growRow(benchmark::State& state) {
  Host host;
  KxDbTable table;
  table.setNumRows(1);
  table.setNumColumns(10);
  for (int column = 0; column < 10; ++column) table.setValue(0, column, 0, KxValue(L"some words"));
  for (auto _ : state) table.recompute(true);
}
BENCHMARK(growRow)->Unit(benchmark::kMillisecond);

}  // namespace
