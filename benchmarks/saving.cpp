/*
 * Times opening and saving a mixed drawing in three sizes and gives each a limit that comes from
 * the machine itself. Within each pass, while the clock is paused, the bare file and text work is
 * measured too, and a multiple of it becomes the limit. The baseline is overwritten each time, so
 * the last pass decides.
 */
#include <cstdlib>
#include <memory>

#include "benchmarks/measures.h"
#include "benchmarks/mixed_drawing.h"
#include "host/kxdb/file/drawing_file.h"
#include "platform/machine/files.h"

// OPEN beside reading, checking and parsing the same bytes; QSAVE beside printing and writing them.
namespace {

constexpr const wchar_t* kFile = L"C:\\large.dwg";

Files& files() { return Host::current().machine.files; }

void opening(benchmark::State& state) {
  const MixedDrawing mixed(state.range(0));
  mixed.document.database->saveAs(kFile);
  double limit = 0;
  for (auto _ : state) {
    auto drawing = std::make_unique<KxDbDatabase>(false);
    drawing->readDwgFile(kFile);
    state.PauseTiming();
    // The drawing is destroyed while the clock stands, so only reading it is counted.
    drawing.reset();
    limit = milliseconds([] {
      std::string text;
      files().read(kFile, text);
      StoredDrawing stored;
      if (fromText(text, stored) != Kstx::eOk) std::abort();
    });
    state.ResumeTiming();
  }
  state.counters["limit"] = 2 * limit;
}

void saving(benchmark::State& state) {
  const MixedDrawing mixed(state.range(0));
  // Collected once before the loop: the baseline then covers printing and writing, but not
  // gathering the data from the drawing.
  const StoredDrawing stored = storedDrawing(*mixed.document.database);
  double limit = 0;
  for (auto _ : state) {
    mixed.document.database->saveAs(kFile);
    state.PauseTiming();
    limit = milliseconds([&] { files().replace(kFile, toText(stored)); });
    state.ResumeTiming();
  }
  state.counters["limit"] = 3 * limit;
}

BENCHMARK(opening)->RangeMultiplier(10)->Range(1'000, 100'000)->Unit(benchmark::kMillisecond);
BENCHMARK(saving)->RangeMultiplier(10)->Range(1'000, 100'000)->Unit(benchmark::kMillisecond);

}  // namespace
