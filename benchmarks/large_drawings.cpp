/*
 * Runs a table of user actions on mixed drawings of 1,000, 10,000 and 100,000 objects and times
 * them. For a case, measure builds the drawing, runs the one-time preparation and a click, and
 * then alternates an untimed preparation with the timed action. The cases are put together from
 * the Action constants above them, and constants in a file are initialised from top to bottom, so
 * the actions have to stay above kCases and kCases above areAdded.
 */
#include <benchmark/benchmark.h>

#include <functional>

#include "benchmarks/mixed_drawing.h"
#include "kxcore/selection_sets.h"

// What a user does again and again, in drawings of several sizes. Each benchmark tells its limit beside what
// it took, in milliseconds.
namespace {

using Action = std::function<void(MixedDrawing&)>;

// Filled by position, so a case that needs something done once has to give the preparation for
// each time as well. QSAVE names the drawing once, draws a line untimed before each round and
// times the save of that line.
struct Case {
  const char* name;
  double limit;
  Action action;
  Action before = [](MixedDrawing&) {};  // each time
  Action first = [](MixedDrawing&) {};   // once
};

void measure(benchmark::State& state, const Case& measured) {
  MixedDrawing mixed(state.range(0));
  measured.first(mixed);
  // Whatever the first click after the preparation has to do falls outside the timing.
  mixed.click();
  for (auto _ : state) {
    state.PauseTiming();
    measured.before(mixed);
    state.ResumeTiming();
    measured.action(mixed);
  }
  state.counters["limit"] = measured.limit;
}

const Action click = &MixedDrawing::click;

// Copies the list but not the texts it points to, so it is meant for literals. Names made with
// text::format would be gone by the time the action runs, which is why addLayer and addBlock build
// theirs on each call.
Action steps(const std::vector<const wchar_t*>& all) {
  return [=](MixedDrawing& mixed) { mixed.does(all); };
}

void selectBetween(const KxGePoint3d& corner, const KxGePoint3d& opposite) {
  KxGdsName set;
  // The set is freed at once so that sets don't pile up over the iterations. Without RTNORM there
  // is none to free.
  if (kxedSSGet(L"_W", &corner, &opposite, nullptr, set) == RTNORM) kxedSSFree(set);
}

// The grid of 100,000 objects reaches to 2,990 in x and 3,330 in y, well inside these corners.
void selectAll(MixedDrawing&) { selectBetween({-1e5, -1e5, 0}, {1e5, 1e5, 0}); }
// Nine lines start in this window, at 0, 10 and 20 in x and y. Those that start at x 20 end at 28
// and stick out of it.
void selectFew(MixedDrawing&) { selectBetween({-5, -5, 0}, {25, 25, 0}); }

void selectFewAcross(MixedDrawing&) {
  // The corners form a linked list on the stack that a null pointer ends at the third one.
  KxResBuf corners[3];
  const KxGePoint3d points[] = {{-5, -5, 0}, {25, -5, 0}, {10, 25, 0}};
  for (int i = 0; i < 3; ++i) {
    corners[i].point = points[i];
    corners[i].next = i < 2 ? &corners[i + 1] : nullptr;
  }
  KxGdsName set;
  if (kxedSSGet(L"_CP", corners, set) == RTNORM) kxedSSFree(set);
}

void findExtents(MixedDrawing& mixed) {
  benchmark::DoNotOptimize(
      mixed.drawing().state().extents.of(mixed.drawing().currentSpaceId(), KxGeMatrix3d::kIdentity));
}

void addLayer(MixedDrawing& mixed) {
  // Counts on through all sizes and iterations, so a name doesn't come twice in a drawing and a
  // new layer is made on each call.
  static int number = 0;
  mixed.does({L"layer", L"new", text::format(L"L%d", ++number).c_str(), L""});
}

void addBlock(MixedDrawing& mixed) {
  static int number = 0;
  mixed.does({L"circle -50,-50 1", L"block", text::format(L"B%d", ++number).c_str(), L"0,0", L"last", L""});
}

void undoDimension(MixedDrawing& mixed) {
  mixed.does({L"dimlinear 0,0 10,5 h 5,-40"});
  mixed.undo();
}

// Leaves the objects as they were, but with all that forty copies and their undos leave behind.
void copyAndUndo(MixedDrawing& mixed) {
  for (int i = 0; i < 40; ++i) {
    mixed.does({L"copy", L"all", L"", L"0,0", L"5,5"});
    mixed.undo();
  }
}

// In attach, the drawing is saved under a second name before everything is erased, so the attached
// file keeps the objects and the open drawing shows them through the attachment alone.
const Action name = steps({L"saveas", L"large", L""}), save = steps({L"qsave"}),
             drawLine = steps({L"line -60,-60 -61,-61", L""}),
             copyCircle = steps({L"circle -50,-50 1", L"copyclip", L"last", L""}),
             makeBlock = steps({L"block", L"whole", L"0,0", L"all", L"", L"insert", L"whole", L"0,0"}),
             attach = steps({L"saveas", L"attached", L"", L"saveas", L"showing", L"", L"erase", L"all", L"",
                             L"xattach", L"attached", L"", L"0,0"});

const Case kCases[] = {
    {"click", 5, click},
    {"click while no command runs", 6, steps({L"!press 0,0", L"!release 0,0", L"!key esc"})},
    {"SELECT of everything", 200, steps({L"select all", L""})},
    {"QSAVE", 400, save, drawLine, name},
    {"click after a save", 5, click, save, name},
    {"click after a new layer", 5, click, addLayer},
    {"click after a new block", 5, click, addBlock},
    {"click after a paste", 5, click, steps({L"pasteclip", L"-60,-60"}), copyCircle},
    {"click after the undo of a dimension", 5, click, undoDimension},
    {"click after forty copies taken back", 5, click, drawLine, copyAndUndo},
    {"click on a block of everything", 5, click, drawLine, makeBlock},
    {"click on an attached drawing", 5, click, drawLine, attach},
    {"window of everything", 100, selectAll},
    {"window of a few", 5, selectFew},
    {"polygon across a few", 5, selectFewAcross},
    {"press in an orbit", 150, steps({L"3dorbit", L"!press 500 350", L"!release 500 350", L""}), drawLine},
    {"zoom after a change", 50, findExtents, drawLine},
    {"zoom after a change beside a block of everything", 50, findExtents, drawLine, makeBlock},
    {"zoom after a change beside an attached drawing", 50, findExtents, drawLine, attach},
};

const bool areAdded = [] {
  for (const Case& measured : kCases)
    benchmark::RegisterBenchmark(measured.name, measure, measured)
        ->RangeMultiplier(10)
        ->Range(1'000, 100'000)
        ->MinTime(0.1)
        ->Unit(benchmark::kMillisecond);
  return true;
}();

}  // namespace
