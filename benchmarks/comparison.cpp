#include <benchmark/benchmark.h>

#include "benchmarks/measures.h"
#include "host/commands/new_entity.h"
#include "host/host.h"
#include "host/kxcore/documents.h"
#include "kxdb/block.h"
#include "kxdb/curves.h"
#include "kxdb/polyline.h"
#include "maintenance/comparison/drawing_files.h"

namespace {

constexpr const wchar_t *kBase = L"C:\\base.dwg", *kCompared = L"C:\\compared.dwg";

// The second drawing has every hundredth object elsewhere.
void saveSheet(Host& host, std::int64_t count, bool isChanged, const wchar_t* path) {
  Document& document = host.documents.create();
  for (std::int64_t i = 0; i < count; ++i) {
    const double x = static_cast<double>(i % 300 * 10), y = static_cast<double>(i / 300 * 10);
    const double offset = isChanged && i % 100 == 0 ? 1 : 0;
    if (i % 4 == 0) {
      const auto circle = draw<KxDbCircle>();
      circle->setCenter({x, y + offset, 0});
      circle->setRadius(3);
    } else if (i % 4 == 1) {
      const auto polyline = draw<KxDbPolyline>();
      KxArray<KxDbPolylineVertex> vertices;
      for (const KxGePoint2d& at : {KxGePoint2d{x, y}, {x + 8, y}, {x + 8, y + 5}, {x, y + 5}})
        vertices.append({at, 0});
      polyline->setVertices(vertices);
      polyline->setClosed(true);
    } else {
      const auto line = draw<KxDbLine>();
      line->setStartPoint({x, y + offset, 0});
      line->setEndPoint({x + 8, y + 3 + offset, 0});
    }
  }
  if (document.database->saveAs(path) != Kstx::eOk) std::abort();
  host.documents.close(document);
}

// Beside the time in which the same two files are opened.
void compareFiles(benchmark::State& state) {
  Host host;
  saveSheet(host, state.range(0), false, kBase);
  saveSheet(host, state.range(0), true, kCompared);
  ComparedObjects sides[2];
  std::unique_ptr<KxDbDatabase> drawings[2];
  state.counters["limit"] = milliseconds([&] {
    drawings[0] = readComparisonDrawing(kBase, sides[0]);
    drawings[1] = readComparisonDrawing(kCompared, sides[1]);
  });
  if (!drawings[0] || !drawings[1]) std::abort();
  for (auto _ : state) benchmark::DoNotOptimize(compareEntitySets(sides[0], sides[1]));
}

// One long outline, drawn as a polyline in both.
void compareLongPolylines(benchmark::State& state) {
  Host host;
  host.documents.create();
  ComparedObjects sides[2];
  for (ComparedObjects& side : sides) {
    const auto polyline = draw<KxDbPolyline>();
    KxArray<KxDbPolylineVertex> vertices;
    for (int i = 0; i < state.range(0); ++i) vertices.append({{i * 1.0, i % 7 * 1.0}, 0});
    polyline->setVertices(vertices);
    side.ids.append(polyline->objectId());
  }
  for (auto _ : state) benchmark::DoNotOptimize(compareEntitySets(sides[0], sides[1]));
  state.SetComplexityN(state.range(0));
}

BENCHMARK(compareFiles)->RangeMultiplier(10)->Range(1'000, 100'000)->Unit(benchmark::kMillisecond);
BENCHMARK(compareLongPolylines)
    ->RangeMultiplier(10)
    ->Range(1'000, 100'000)
    ->Unit(benchmark::kMillisecond)
    ->Complexity();

}  // namespace
