/*
 * Does an action twenty times to one drawing and compares what is left after the second time with
 * what is left after the last. The benchmark's own time is that of the final QSAVE, while the
 * other figures become counters. leftIn brings the drawing into the same state before both
 * readings, so that a difference between them comes from the repeated action.
 */
#include <algorithm>
#include <functional>

#include "benchmarks/measures.h"
#include "benchmarks/mixed_drawing.h"
#include "platform/machine/call_log.h"
#include "platform/machine/files.h"
#include "platform/machine/transcript.h"

// What stays of things that are over: how long a save takes then, and what there is in memory and on the
// disk. Beside each figure stands what it was at first, when they had been done twice.
namespace {

using Action = std::function<void(MixedDrawing&)>;

struct Left {
  double megabytes, kilobytesInFile, temporaryFiles, calls;
};

Left leftIn(MixedDrawing& mixed) {
  Machine& machine = mixed.host.machine;
  // Saving, discarding the history and clearing the transcript come before the readings, or memory
  // that is held on purpose would count as left over.
  mixed.does({L"qsave"});
  mixed.drawing().state().journal.discard();
  machine.transcript.clear();
  // The values in braces are worked out from left to right, so memory is read before the lists of
  // files and calls take some. A file that isn't there counts as 0 kB.
  return {memoryInUse() / 1e6, static_cast<double>(machine.files.size(L"C:\\large.dwg").value_or(0)) / 1e3,
          static_cast<double>(machine.files.list(L"C:\\Temp").size()),
          static_cast<double>(machine.calls.calls().size())};
}

void repeat(benchmark::State& state, const Action& action) {
  constexpr int kTimes = 20;
  MixedDrawing mixed(state.range(0));
  // The file named part is there for the case that opens it. The drawing goes on as large, the
  // file whose size leftIn reads.
  mixed.does({L"saveas", L"part", L"", L"saveas", L"large", L""});
  for (int i = 0; i < 2; ++i) action(mixed);
  // Has to come before leftIn, which saves the drawing itself and would leave this save without
  // the changes of the action.
  const double savingAtFirst = milliseconds([&] { mixed.does({L"qsave"}); });
  const Left first = leftIn(mixed);
  // Goes on from the two times already done, so 18 more make 20.
  for (int i = 2; i < kTimes; ++i) action(mixed);
  for (auto _ : state) mixed.does({L"qsave"});
  const Left now = leftIn(mixed);
  state.counters = {{"MB", now.megabytes},
                    {"MB_at_first", first.megabytes},
                    {"file_kB", now.kilobytesInFile},
                    {"file_kB_at_first", first.kilobytesInFile},
                    {"temporary", now.temporaryFiles},
                    {"temporary_at_first", first.temporaryFiles},
                    {"calls", now.calls},
                    {"calls_limit", CallLog::kMost},
                    {"ms_at_first", savingAtFirst}};
}

struct Case {
  const char* name;
  std::vector<const wchar_t*> steps;
  // False for the cases that change nothing in the drawing, where an undo would have nothing of
  // theirs to take back.
  bool isTakenBack = true;
};

const Case kCases[] = {
    {"left of copies", {L"copy", L"all", L"", L"0,0", L"5,5"}},
    {"left of moves", {L"move", L"all", L"", L"0,0", L"5,5"}},
    {"left of copies to the clipboard", {L"copyclip", L"all", L""}, false},
    {"left of drawings that were open", {L"open", L"part", L"", L"zoom e", L"close"}, false},
    {"left of single circles", {L"circle 5,5 1"}},
};

const bool areAdded = [] {
  for (const Case& one : kCases)
    benchmark::RegisterBenchmark(one.name, repeat,
                                 [&](MixedDrawing& mixed) {
                                   // The reference to the case stays valid when the benchmark runs
                                   // later, because it leads to an element of the static kCases.
                                   mixed.does(one.steps);
                                   if (one.isTakenBack) mixed.undo();
                                 })
        ->RangeMultiplier(10)
        ->Range(1'000, 100'000)
        ->Iterations(1)
        ->Unit(benchmark::kMillisecond);
  return true;
}();

}  // namespace
