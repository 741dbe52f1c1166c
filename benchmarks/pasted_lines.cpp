#include <benchmark/benchmark.h>

#include "benchmarks/typed_host.h"
#include "host/commands/new_entity.h"
#include "kxdb/curves.h"

// A plan of lines and blocks that is pasted into its own drawing. Each benchmark tells its limit beside what
// it took, in milliseconds.
namespace {

struct Plan : TypedHost {
  Plan(std::int64_t lines, int blocks) {
    for (int i = 0; i < blocks; ++i)
      does({L"circle 0,0 1", L"block", text::format(L"B%d", i).c_str(), L"0,0", L"last", L"", L"insert",
            text::format(L"B%d", i).c_str(), L"0,0"});
    for (std::int64_t i = 0; i < lines; ++i) draw<KxDbLine>()->setEndPoint({static_cast<double>(i), 1, 0});
    does({L"copyclip", L"all", L""});
  }
};

void paste(benchmark::State& state, const wchar_t* command) {
  Plan plan(100'000, static_cast<int>(state.range(0)));
  for (auto _ : state) plan.does({command, L"0,-100"});
  state.counters["limit"] = 2000;
}

void sizes(benchmark::internal::Benchmark* benchmark) {
  benchmark->ArgName("blocks")->Arg(0)->Arg(1000)->Iterations(1)->Unit(benchmark::kMillisecond);
}
BENCHMARK_CAPTURE(paste, PASTECLIP, L"pasteclip")->Apply(sizes);
BENCHMARK_CAPTURE(paste, PASTEBLOCK, L"pasteblock")->Apply(sizes);

}  // namespace
