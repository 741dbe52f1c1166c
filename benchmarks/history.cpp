#include <malloc.h>

#include "benchmarks/mixed_drawing.h"
#include "host/kxdb/file/drawing_file.h"

// What the history keeps for a change, in bytes for each object, beside what an object takes in the file.
namespace {

double room() { return static_cast<double>(mallinfo2().uordblks + mallinfo2().hblkhd); }

void keep(benchmark::State& state, const std::vector<const wchar_t*>& steps, bool isOfAll) {
  MixedDrawing mixed(state.range(0));
  const double objects = isOfAll ? static_cast<double>(state.range(0)) : 1;
  const auto file = static_cast<double>(toText(storedDrawing(mixed.drawing())).size());
  mixed.does(steps);  // what it makes for the first time doesn't count
  mixed.undo();
  mixed.drawing().state().journal.discard();
  double kept = 0;
  for (auto _ : state) {
    mixed.does(steps);
    const double with = room();
    mixed.drawing().state().journal.discard();
    kept = with - room();
  }
  state.counters["kept"] = kept / objects;
  state.counters["limit"] = file / static_cast<double>(state.range(0));
}

void add(const char* name, const std::vector<const wchar_t*>& steps, bool isOfAll) {
  benchmark::RegisterBenchmark(name, [=](benchmark::State& state) { keep(state, steps, isOfAll); })
      ->RangeMultiplier(10)
      ->Range(1'000, 100'000)
      ->Iterations(1)
      ->Unit(benchmark::kMillisecond);
}

const bool areAdded = [] {
  add("history of a move of everything", {L"move all", L"", L"0,0 5,5"}, true);
  add("history of hiding everything", {L"hideobjects all", L""}, true);
  add("history of a zoom", {L"zoom 0.9x"}, false);
  return true;
}();

}  // namespace
