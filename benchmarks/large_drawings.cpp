#include <benchmark/benchmark.h>

#include <functional>
#include <utility>

#include "benchmarks/mixed_drawing.h"
#include "kxcore/selection_sets.h"

// What a user does again and again, in drawings of several sizes. Each benchmark tells its limit beside what
// it took, in milliseconds.
namespace {

using Action = std::function<void(MixedDrawing&)>;

void measure(benchmark::State& state, const Action& before, const Action& action) {
  MixedDrawing mixed(state.range(0));
  for (auto _ : state) {
    state.PauseTiming();
    before(mixed);
    state.ResumeTiming();
    action(mixed);
  }
}

const Action nothing = [](MixedDrawing&) {}, click = &MixedDrawing::click;

void add(const char* name, double limit, const Action& before, const Action& action) {
  benchmark::RegisterBenchmark(name,
                               [=](benchmark::State& state) {
                                 measure(state, before, action);
                                 state.counters["limit"] = limit;
                               })
      ->RangeMultiplier(10)
      ->Range(1'000, 100'000)
      ->MinTime(0.1)
      ->Unit(benchmark::kMillisecond);
}

void selectBetween(const KxGePoint3d& corner, const KxGePoint3d& opposite) {
  KxGdsName set;
  if (kxedSSGet(L"_W", &corner, &opposite, nullptr, set) == RTNORM) kxedSSFree(set);
}

const bool areAdded = [] {
  add("click", 5, nothing, click);
  add(
      "click after a save", 5,
      [](MixedDrawing& m) {
        m.does({L"saveas", L"large.dwg", L"yes"});
      },
      click);
  add(
      "click after a new layer", 5,
      [i = 0](MixedDrawing& m) mutable {
        m.does({L"layer", L"new", text::format(L"L%d", ++i).c_str(), L""});
      },
      click);
  add(
      "click after a new block", 5,
      [i = 0](MixedDrawing& m) mutable {
        m.does({L"circle -50,-50 1", L"block", text::format(L"B%d", ++i).c_str(), L"0,0", L"last", L""});
      },
      click);
  add(
      "click after the undo of a dimension", 5,
      [](MixedDrawing& m) {
        m.does({L"dimlinear 0,0 10,5 h 5,-40"});
        m.undo();
      },
      click);
  add("window of everything", 100, nothing, [](MixedDrawing&) {
    selectBetween({-1e5, -1e5, 0}, {1e5, 1e5, 0});
  });
  add("window of a few", 5, nothing, [](MixedDrawing&) { selectBetween({-5, -5, 0}, {25, 25, 0}); });
  add(
      "zoom after a change", 50,
      [](MixedDrawing& m) {
        m.does({L"line 0,0 1,1", L""});
      },
      [](MixedDrawing& m) { m.drawing().state().extents.of(m.drawing().currentSpaceId(), {}); });
  add(
      "click after forty copies taken back", 5,
      [isDone = false](MixedDrawing& m) mutable {
        if (std::exchange(isDone, true)) return;
        for (int i = 0; i < 40; ++i) {
          m.does({L"copy all", L"", L"0,0 5,5", L""});
          m.undo();
        }
        m.does({L"line 0,0 1,1", L""});
      },
      click);
  return true;
}();

// The same objects inside one block.
void inBlock(benchmark::State& state, const Action& before, const Action& action) {
  MixedDrawing mixed(state.range(0));
  mixed.does({L"block", L"all", L"0,0", L"all", L"", L"insert", L"all", L"0,0", L"zoom e"});
  mixed.click();
  for (auto _ : state) {
    state.PauseTiming();
    before(mixed);
    state.ResumeTiming();
    action(mixed);
  }
}

void clickBlock(benchmark::State& state) { inBlock(state, nothing, click); }
BENCHMARK(clickBlock)->RangeMultiplier(10)->Range(1'000, 100'000)->Unit(benchmark::kMillisecond);

}  // namespace
