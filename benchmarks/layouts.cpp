/*
 * Times two maintenance jobs on drawings made of lines: exporting a sheet, where the paper objects
 * are copied and the viewports flattened, and comparing two sets of lines. Both build their
 * drawing once before the timed loop. addLine is given no drawing, so a Host with a document has
 * to exist before it is called.
 */
#include <benchmark/benchmark.h>

#include <cmath>

#include "host/commands/new_entity.h"
#include "host/host.h"
#include "host/kxcore/command_line.h"
#include "host/kxcore/documents.h"
#include "host/kxdb/dimensions/attaching.h"
#include "kxdb/curves.h"
#include "kxdb/linear_dimensions.h"
#include "kxdb/subentity.h"
#include "kxdb/viewport.h"
#include "maintenance/comparison/compared_sets.h"
#include "maintenance/layouts/flatten_viewports.h"
#include "maintenance/layouts/paper_objects.h"
#include "platform/machine/machine.h"
#include "platform/user/user.h"

namespace {

KxDbObjectId addLine(const KxGePoint3d& from, const KxGePoint3d& to) {
  const auto line = draw<KxDbLine>();
  line->setStartPoint(from);
  line->setEndPoint(to);
  return line->objectId();
}

void measure(KxDbObjectId line, double height) {
  KxDbObjectId id;
  {
    // Lives in a block of its own, so the dimension is closed before attachPoint gets its id.
    const auto dimension = draw<KxDbAlignedDimension>();
    dimension->setXLine1Point({0, height, 0});
    dimension->setXLine2Point({100, height, 0});
    dimension->setDimLinePoint({100, height + 5, 0});
    id = dimension->objectId();
  }
  // The start of the line and the first point of the dimension are the same spot, so the dimension
  // is attached where it already measures.
  attachPoint(id, 0, snapTo(KxDbFullSubentPath({line}), KxDb::kOsModeStart, {0, height, 0}));
}

// A sheet with one viewport that shows everything; a tenth are dimensions.
void exportLayout(benchmark::State& state) {
  Host host;
  KxDbDatabase& drawing = *host.documents.create().database;
  for (int i = 0; i < state.range(0); ++i) {
    const double height = i * 10;
    // The tenth line of each ten gets a dimension in addition: 1,000 gives 1,000 lines and 100
    // dimensions.
    if (i % 10 == 9)
      measure(addLine({0, height, 0}, {100, height, 0}), height);
    else
      addLine({0, height, 0}, {100, height, 0});
  }
  for (const wchar_t* step : {L"layout", L"mview 10,10 110,60"}) host.machine.user.does(step);
  host.commandLine.run();
  for (auto _ : state) {
    // A new job for each iteration, since the ids of the viewports and the exports gather in it.
    ExportLayoutJob job{.paperId = drawing.paperSpaceId(), .sourceDb = drawing};
    const KxDbObjectPointer<KxDbBlockTableRecord> paper(job.paperId);
    for (const KxDbObjectId& id : paper->entityIds())
      if (KxDbObjectPointer<KxDbViewport>(id)) job.viewportIds.append(id);
    if (!copyPaperObjects(job)) std::abort();
    flattenViewports(job);
    if (job.exports.isEmpty()) std::abort();
  }
  state.SetComplexityN(state.range(0));
}
BENCHMARK(exportLayout)->Arg(1'000)->Arg(10'000)->Arg(100'000)->Unit(benchmark::kMillisecond)->Complexity();

// Lines that their directions tell apart.
void compareLines(benchmark::State& state) {
  Host host;
  host.documents.create();
  ComparedObjects base, compared;
  for (int i = 0; i < state.range(0); ++i)
    for (ComparedObjects* side : {&base, &compared}) {
      // With 10,000 lines the base directions run from 0 to 1 radian and the compared ones from 2
      // to 3, so no direction occurs on both sides. From about 11,416 lines on, the compared
      // angles would pass pi and come round to lines parallel to those of the base.
      const double angle = i * 1e-4 + (side == &base ? 0 : 2);
      side->ids.append(addLine({0, i * 10.0, 0}, {std::cos(angle), i * 10.0 + std::sin(angle), 0}));
    }
  for (auto _ : state) benchmark::DoNotOptimize(compareEntitySets(base, compared));
}
BENCHMARK(compareLines)->Arg(1'000)->Arg(10'000)->Unit(benchmark::kMillisecond);

}  // namespace
