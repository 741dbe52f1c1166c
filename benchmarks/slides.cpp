/*
 * Times slides on their way through a temporary file: many vectors written and read back, the same
 * bytes merely copied as a yardstick, and one huge polygon clipped and written. One writing helper
 * rewinds the file first, so a single file serves all passes of a run. A failed write, or a slide
 * that comes back with another number of records, aborts the program.
 */
#include <benchmark/benchmark.h>

#include <cmath>
#include <memory>

#include "slide/slide_clip.h"

namespace {

using Stream = std::unique_ptr<std::FILE, int (*)(std::FILE*)>;

// Closing the stream also deletes the temporary file.
Stream emptyFile() { return {std::tmpfile(), std::fclose}; }

SlideRecordList vectors(std::int64_t count) {
  SlideRecordList records;
  // Neighbouring records differ in colour, and the remainders keep both ends within 1600 by 1000.
  // Record 1599 goes from (1599, 599) to (6, 602).
  for (int i = 0; i < count; ++i)
    records.append(SlideRecord{SlideKind::Vector,
                               static_cast<std::uint16_t>(i % 256),
                               {{i % 1600, i % 1000}, {(i + 7) % 1600, (i + 3) % 1000}}});
  return records;
}

void write(std::FILE* file, const SlideRecordList& records) {
  std::rewind(file);
  if (!writeSlideFile(file, 1600, 1000, records) || std::fflush(file)) std::abort();
}

void writeAndReadSlide(benchmark::State& state) {
  const SlideRecordList records = vectors(state.range(0));
  const Stream file = emptyFile();
  for (auto _ : state) {
    write(file.get(), records);
    std::rewind(file.get());
    double highX = 0, highY = 0;
    SlideRecordList read;
    if (!readSlideFile(file.get(), highX, highY, read) || read.length() != records.length()) std::abort();
  }
  state.SetComplexityN(state.range(0));
}

// The same bytes through the same calls: a colour and a vector go out in one piece and come in in three.
void copySlide(benchmark::State& state) {
  const Stream from = emptyFile(), to = emptyFile();
  write(from.get(), vectors(state.range(0)));
  for (auto _ : state) {
    std::rewind(from.get());
    std::rewind(to.get());
    char bytes[31];
    std::fwrite(bytes, 1, std::fread(bytes, 1, 31, from.get()), to.get());
    while (std::fread(bytes, 1, 2, from.get()) == 2) {
      // Each turn moves up to 2 + 2 + 6 = 10 bytes. At the end of the file the later reads may
      // bring nothing, and only what came in is written.
      const std::size_t more = std::fread(bytes + 2, 1, 2, from.get());
      std::fwrite(bytes, 1, 2 + more + std::fread(bytes + 4, 1, 6, from.get()), to.get());
    }
    std::fflush(to.get());
  }
  state.SetComplexityN(state.range(0));
}

// A saw blade that lies half outside the window.
void writeLargeFill(benchmark::State& state) {
  SlideRecord fill{SlideKind::Fill, 1, KxArray<POINT>()};
  for (int i = 0; i < state.range(0); ++i) {
    // The centre (800, 1000) lies on the window's edge, and the radius alternates to make the
    // teeth. Point 0 is (1500, 1000).
    const double angle = 2 * M_PI * i / static_cast<double>(state.range(0)), radius = i % 2 ? 500 : 700;
    fill.points.append(POINT{static_cast<LONG>(800 + radius * std::cos(angle)),
                             static_cast<LONG>(1000 + radius * std::sin(angle))});
  }
  const Stream file = emptyFile();
  for (auto _ : state) {
    // Made anew from the whole polygon, since the fitting changes the list itself and a second
    // pass would start with clipped points.
    SlideRecordList records{fill};
    fitSlideRecordsToView(records, 0, 0, 1600, 1000);
    write(file.get(), records);
  }
  state.SetComplexityN(state.range(0));
}
BENCHMARK(writeLargeFill)
    ->RangeMultiplier(4)
    ->Range(2'000, 32'000)
    ->Complexity()
    ->Unit(benchmark::kMillisecond);

void sizes(benchmark::internal::Benchmark* benchmark) {
  // The library puts the powers of 2 between the two ends: 125,000, 131,072, 262,144, 524,288 and
  // 1,000,000.
  benchmark->RangeMultiplier(2)->Range(125'000, 1'000'000);
  benchmark->Complexity(benchmark::oN)->Unit(benchmark::kMillisecond);
}
BENCHMARK(writeAndReadSlide)->Apply(sizes);
BENCHMARK(copySlide)->Apply(sizes);

}  // namespace
