#include <benchmark/benchmark.h>

#include "host/host.h"
#include "host/kxcore/choice.h"
#include "host/kxcore/command_line.h"
#include "host/kxcore/commands.h"
#include "host/kxcore/documents.h"
#include "host/kxcore/selection.h"
#include "kxdb/block.h"
#include "kxdb/curves.h"
#include "platform/machine/machine.h"
#include "platform/user/user.h"
#include "view/dview/dview_command.h"

namespace {

// Every other line is chosen before.
void runDview(benchmark::State& state, std::initializer_list<const wchar_t*> steps) {
  Host host;
  const KxDbDatabase& drawing = *host.documents.create().database;
  host.commands.addCommand(L"TEST", L"DVIEW", L"DVIEW", 0, cmdDview, nullptr);
  std::vector<KxDbObjectId> chosen;
  {
    const KxDbObjectPointer<KxDbBlockTableRecord> space(drawing.modelSpaceId(), KxDb::kForWrite);
    for (int i = 0; i < state.range(0); ++i) {
      const KxDbObjectPointer<KxDbLine> line(new KxDbLine);
      line->setEndPoint({static_cast<double>(i), 1, 0});
      if (space->appendKxDbEntity(line.get()) != Kstx::eOk) std::abort();
      if (i % 2) chosen.push_back(line->objectId());
    }
  }
  for (auto _ : state) {
    host.selection.choice().set(chosen);
    for (const wchar_t* step : steps) host.machine.user.does(step);
    host.commandLine.run();
  }
  state.SetComplexityN(state.range(0));
}

void sizes(benchmark::internal::Benchmark* benchmark) {
  benchmark->RangeMultiplier(10)->Range(10'000, 100'000);
  benchmark->Complexity(benchmark::oN)->Unit(benchmark::kMillisecond);
}
BENCHMARK_CAPTURE(runDview, toItsPromptAndBack, {L"dview", L""})->Apply(sizes);
BENCHMARK_CAPTURE(runDview, startOfPan, {L"dview", L"pa 0,0", L"!esc", L""})->Apply(sizes);

}  // namespace
