#include <benchmark/benchmark.h>

#include "host/commands/new_entity.h"
#include "host/host.h"
#include "host/kxcore/command_line.h"
#include "host/kxcore/commands.h"
#include "host/kxcore/documents.h"
#include "host/kxdb/dimensions/attaching.h"
#include "kxdb/curves.h"
#include "kxdb/linear_dimensions.h"
#include "maintenance/associativity/driver.h"

namespace {

KxDbObjectId movedLine;

KxDbObjectId addLine(double height) {
  const auto line = draw<KxDbLine>();
  line->setStartPoint({0, height, 0});
  line->setEndPoint({100, height, 0});
  return line->objectId();
}

void measure(KxDbObjectId line, double height) {
  KxDbObjectId id;
  {
    const auto dimension = draw<KxDbAlignedDimension>();
    dimension->setXLine1Point({0, height, 0});
    dimension->setXLine2Point({100, height, 0});
    dimension->setDimLinePoint({100, height + 5, 0});
    id = dimension->objectId();
  }
  const KxDbFullSubentPath path({line});
  attachPoints({{id, 0, snapTo(path, KxDb::kOsModeStart, {0, height, 0})},
                {id, 1, snapTo(path, KxDb::kOsModeEnd, {100, height, 0})}});
}

void moveLine() {
  const KxDbObjectPointer<KxDbLine> line(movedLine, KxDb::kForWrite);
  line->setEndPoint(line->endPoint() + KxGeVector3d{0.5, 0, 0});
}

// One line with three dimensions, in a drawing with many others.
void moveMeasuredLine(benchmark::State& state) {
  Host host;
  host.documents.create();
  host.commands.addCommand(L"BENCHMARK", L"MOVELINE", L"MOVELINE", 0, moveLine, nullptr);
  assocWatchers().install();
  for (int i = 0; i < state.range(0) / 3; ++i) {
    movedLine = addLine(i * 10);
    for (int dimension = 0; dimension < 3; ++dimension) measure(movedLine, i * 10);
  }
  for (auto _ : state) host.commandLine.runCommand(L"MOVELINE");
  assocWatchers().withdraw();
}
BENCHMARK(moveMeasuredLine)->Arg(100)->Arg(1'000)->Arg(10'000)->Unit(benchmark::kMicrosecond);

}  // namespace
