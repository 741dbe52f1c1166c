#include <benchmark/benchmark.h>

#include <cmath>

#include "benchmarks/typed_host.h"
#include "host/commands/new_entity.h"
#include "kxdb/polyline.h"

// Long polylines, of which others see only what lies near. Each benchmark tells its limit beside what it
// took, in milliseconds.
namespace {

void addContour(double radius, int corners, bool isWavy) {
  KxArray<KxDbPolylineVertex> vertices;
  for (int i = 0; i < corners; ++i) {
    const double angle = 2 * M_PI * i / corners, away = radius + (isWavy ? std::sin(7 * angle) : 0);
    vertices.append(KxDbPolylineVertex{{away * std::cos(angle), away * std::sin(angle)}, 0});
  }
  const auto contour = draw<KxDbPolyline>();
  contour->setVertices(vertices);
  contour->setClosed(true);
}

// Around the origin, a thousand corners each.
struct Contours : TypedHost {
  explicit Contours(std::int64_t corners) {
    constexpr int kEach = 1000;
    for (int i = 0; i < corners / kEach; ++i) addContour(100 + 10 * i, kEach, true);
    does({L"zoom e"});
  }
};

struct Case {
  const char* name;
  double limit;
  std::vector<const wchar_t*> steps;
};

void measure(benchmark::State& state, const Case& measured) {
  Contours contours(state.range(0));
  contours.does(measured.steps);
  for (auto _ : state) contours.does(measured.steps);
  state.counters["limit"] = measured.limit;
}

void measureQuick(benchmark::State& state) {
  TypedHost host;
  addContour(100, static_cast<int>(state.range(0)), false);
  for (auto _ : state) host.does({L"qdim", L"last", L"", L"0,200"});
  state.counters["limit"] = 0.3 * static_cast<double>(state.range(0));
}

const Case kCases[] = {
    {"click among contours", 10, {L"!press 100,0", L"!release 100,0", L"!key esc"}},
    {"LEADER among contours", 30, {L"leader", L"100,0", L"120,20", L"", L"", L"none"}},
    {"DIMLINEAR among contours", 30, {L"dimlinear 100,0 110,0 105,-10"}},
};

const bool areAdded = [] {
  for (const Case& measured : kCases)
    benchmark::RegisterBenchmark(measured.name, measure, measured)
        ->Arg(100'000)
        ->MinTime(0.1)
        ->Unit(benchmark::kMillisecond);
  benchmark::RegisterBenchmark("QDIM of a contour", measureQuick)
      ->Arg(1000)
      ->Arg(4000)
      ->Iterations(1)
      ->Unit(benchmark::kMillisecond);
  return true;
}();

}  // namespace
