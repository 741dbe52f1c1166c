#include <benchmark/benchmark.h>

#include "benchmarks/typed_host.h"
#include "host/commands/new_entity.h"
#include "kxdb/curves.h"

// A perforated plate, whose hatch has every hole as an outline. Each benchmark tells its limit beside what it
// took, in milliseconds.
namespace {

struct Plate : TypedHost {
  explicit Plate(std::int64_t holes) {
    for (std::int64_t i = 0; i < holes; ++i) {
      const auto hole = draw<KxDbCircle>();
      hole->setCenter({static_cast<double>(i % 100 * 10), static_cast<double>(i / 100 * 10), 0});
      hole->setRadius(3);
    }
    does({L"-hatch select all", L""});
  }
};

struct Case {
  const char* name;
  double limit;
  std::vector<const wchar_t*> steps;
};

const Case kCases[] = {
    {"moved hatch", 1000, {L"move all", L"", L"0,0 5,0"}},
    {"copied hatch", 2000, {L"copy all", L"", L"0,0 5000,0"}},
    {"pasted hatch", 3000, {L"copyclip all", L"", L"pasteclip 5000,0"}},
};

void measure(benchmark::State& state, const Case& measured) {
  Plate plate(state.range(0));
  for (auto _ : state) {
    plate.does(measured.steps);
    state.PauseTiming();
    plate.undo();
    state.ResumeTiming();
  }
  state.counters["limit"] = measured.limit;
}

const bool areAdded = [] {
  for (const Case& measured : kCases)
    benchmark::RegisterBenchmark(measured.name, measure, measured)->Arg(5'000)->Unit(benchmark::kMillisecond);
  return true;
}();

}  // namespace
