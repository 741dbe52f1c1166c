/*
 * Times opening, attaching and saving 300 drawings in one host. The files are written while
 * HostOfMany is constructed, outside the timing, and a failure of the typed steps is looked for
 * after the loop.
 */
#include <benchmark/benchmark.h>

#include <cstdlib>

#include "benchmarks/typed_host.h"

// What is done to many drawings, one beside the other. All of it takes two seconds for 300 at the most.
namespace {

struct HostOfMany : TypedHost {
  // The base class is constructed before the members, so the host is there when saveParts runs.
  explicit HostOfMany(std::int64_t count) : files(saveParts(count)) {}
  void expectFailedNowhere() const {
    if (host.machine.user.hasFailed) std::abort();
  }

  const std::vector<std::wstring> files;
};

void openMany(benchmark::State& state) {
  HostOfMany many(state.range(0));
  for (auto _ : state)
    for (const std::wstring& file : many.files) many.does({L"open", file.c_str()});
  many.expectFailedNowhere();
}

void attachMany(benchmark::State& state) {
  HostOfMany many(state.range(0));
  for (auto _ : state)
    for (const std::wstring& file : many.files) many.does({L"xattach", file.c_str(), L"0,0"});
  many.expectFailedNowhere();
}

void saveMany(benchmark::State& state) {
  HostOfMany many(state.range(0));
  // The circle gives each drawing a change, so that SAVEALL has something to write for all of
  // them.
  for (const std::wstring& file : many.files) many.does({L"open", file.c_str(), L"circle 5,5 5"});
  for (auto _ : state) many.does({L"saveall"});
  many.expectFailedNowhere();
}

// One iteration, since a second would find the files already open.
BENCHMARK(openMany)->Arg(300)->Iterations(1)->Unit(benchmark::kMillisecond);
BENCHMARK(attachMany)->Arg(300)->Iterations(1)->Unit(benchmark::kMillisecond);
BENCHMARK(saveMany)->Arg(300)->Iterations(1)->Unit(benchmark::kMillisecond);

}  // namespace
