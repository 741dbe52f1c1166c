#include <benchmark/benchmark.h>

#include "benchmarks/full_table.h"

// Cells of a full table with a formula, as a user clicks and types, beside everything else that a drawing
// holds. Each benchmark tells its limit beside what it took, in milliseconds.
namespace {

struct Case {
  const char* name;
  double limit;
  std::vector<const wchar_t*> steps;
  std::vector<const wchar_t*> first = {};  // once
};

const Case kCases[] = {
    {"typed cell", 30, {L"!press -450,-5", L"!release -450,-5", L"!type 7", L"!key enter", L"!key esc"}},
    {"written cell", 10, {L"table w", L"last", L"A3", L"12"}},
    {"merged and unmerged cells", 20, {L"table m", L"last", L"B3:C4", L"yes", L"table u", L"last", L"B3"}},
    {"locked and unlocked cell",
     20,
     {L"!press -450,-5", L"!release -450,-5", L"!rpress -450,-5", L"Content Locked", L"!rpress -450,-5",
      L"Unlocked", L"!key esc"}},
    {"inserted and deleted row",
     20,
     {L"!press -450,-5", L"!release -450,-5", L"!rpress -450,-5", L"Insert Above", L"!rpress -450,-5",
      L"!click 65246", L"!key esc"}},
    {"pasted cells",
     50,  // the whole table is read again
     {L"!press -410,-35", L"!release -410,-35", L"!rpress -410,-35", L"Paste", L"!key esc"},
     {L"!press -490,-5", L"!release -450,-15", L"!rpress -490,-5", L"Copy", L"!key esc"}},
};

void measure(benchmark::State& state, const Case& measured) {
  FullTable table(state.range(0));
  table.does(measured.first);
  const std::size_t before = table.changes();
  table.does(measured.steps);
  if (table.changes() == before) state.SkipWithError("nothing has changed");
  for (auto _ : state) table.does(measured.steps);
  state.counters["limit"] = measured.limit;
}

const bool areAdded = [] {
  for (const Case& measured : kCases)
    benchmark::RegisterBenchmark(measured.name, measure, measured)
        ->Arg(10'000)
        ->MinTime(0.1)
        ->Unit(benchmark::kMillisecond);
  return true;
}();

}  // namespace
