/*
 * Measures typing whole texts through the MTEXT and TEXT commands into a mixed drawing. Each row
 * of kTexts becomes a benchmark of its own, and type joins the row's opening answers, its repeated
 * line and its ending into one list of steps.
 */
#include <benchmark/benchmark.h>

#include "benchmarks/mixed_drawing.h"

// Texts that are typed line by line into the command line, in milliseconds for all of their letters.
namespace {

struct Typed {
  const char* name;
  std::vector<const wchar_t*> begin;
  std::vector<const wchar_t*> end;
  std::size_t length;  // of a line
  std::int64_t lines;
  double limit;
};

const std::vector<const wchar_t*> kMText = {L"mtext", L"0,0", L"500,-300"},
                                  kText = {L"text", L"0,0", L"5", L"0"};

const Typed kTexts[] = {{"MTEXT", kMText, {L"!key ctrl+enter"}, 65, 600, 5000},
                        {"TEXT", kText, {L""}, 12, 400, 1500},
                        {"TEXT of one line", kText, {L""}, 10'000, 1, 2000}};

void type(benchmark::State& state, const Typed& typed) {
  MixedDrawing mixed(100);
  std::wstring line;
  while (line.size() < typed.length) line += L"steel beam ";
  // Only ever shortens: for 12 letters two rounds give 22, which are cut to "steel beam s".
  line.resize(typed.length, L'x');
  std::vector<const wchar_t*> steps = typed.begin;
  // All these steps point into the same line, so it must not change or go before they are done.
  steps.insert(steps.end(), static_cast<std::size_t>(state.range(0)), line.c_str());
  steps.insert(steps.end(), typed.end.begin(), typed.end.end());
  for (auto _ : state) mixed.does(steps);
  state.counters["limit"] = typed.limit;
}

// Registers while the program's statics are set up, before main runs the benchmarks.
const int registered = [] {
  for (std::size_t i = 0; i < std::size(kTexts); ++i)
    benchmark::RegisterBenchmark(kTexts[i].name, [i](benchmark::State& state) { type(state, kTexts[i]); })
        ->Arg(kTexts[i].lines)
        ->Iterations(1)
        ->Unit(benchmark::kMillisecond);
  return 0;
}();

}  // namespace
