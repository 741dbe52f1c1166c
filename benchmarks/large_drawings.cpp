#include <benchmark/benchmark.h>

#include <functional>

#include "host/commands/new_entity.h"
#include "host/host.h"
#include "host/kxcore/command_line.h"
#include "host/kxcore/documents.h"
#include "host/kxcore/selection.h"
#include "host/kxdb/drawing_state.h"
#include "kxcore/selection_sets.h"
#include "kxdb/block_reference.h"
#include "kxdb/curves.h"
#include "kxdb/linear_dimensions.h"
#include "kxdb/table.h"
#include "kxdb/text.h"
#include "platform/machine/machine.h"
#include "platform/user/user.h"

// What a user does again and again, in drawings of several sizes. Each benchmark tells its limit beside what
// it took, in milliseconds.
namespace {

KxGePoint3d place(std::int64_t i) {
  return {static_cast<double>(i % 300 * 10), static_cast<double>(i / 300 * 10), 0};
}

KxDbObjectId addPart(KxDbDatabase& drawing) {
  const KxDbObjectPointer<KxDbSymbolTable> blocks(drawing.symbolTableId(KxDbBlockTable::desc()),
                                                  KxDb::kForWrite);
  const KxDbObjectPointer<KxDbBlockTableRecord> part(new KxDbBlockTableRecord);
  part->setName(L"part");
  if (blocks->add(part.get()) != Kstx::eOk) std::abort();
  const KxDbObjectPointer<KxDbCircle> circle(new KxDbCircle);
  circle->setRadius(2);
  part->appendKxDbEntity(circle.get());
  return part->objectId();
}

void addMixed(KxDbDatabase& drawing, std::int64_t count) {
  const KxDbObjectId part = addPart(drawing);
  for (std::int64_t i = 0; i < count; ++i) {
    const KxGePoint3d at = place(i);
    if (i % 10 < 5) {
      const auto line = draw<KxDbLine>();
      line->setStartPoint(at);
      line->setEndPoint(at + KxGeVector3d{8, 3, 0});
    } else if (i % 10 < 8) {
      const auto text = draw<KxDbText>();
      text->setPosition(at);
      text->setHeight(2.5);
      text->setTextString(text::format(L"No. %d", static_cast<int>(i)));
    } else if (i % 10 == 8) {
      const auto reference = draw<KxDbBlockReference>();
      reference->setBlockTableRecord(part);
      reference->setPosition(at);
    } else {
      const auto dimension = draw<KxDbAlignedDimension>();
      dimension->setXLine1Point(at);
      dimension->setXLine2Point(at + KxGeVector3d{8, 0, 0});
      dimension->setDimLinePoint(at + KxGeVector3d{4, 3, 0});
    }
  }
  const auto table = draw<KxDbTable>();
  table->setPosition({-500, 0, 0});
  table->setNumRows(static_cast<int>(count / 100));
  table->setNumColumns(10);
  for (int row = 0; row < table->numRows(); ++row) table->setValue(row, 0, 0, L"Bolt");
}

struct MixedDrawing {
  explicit MixedDrawing(std::int64_t count) {
    addMixed(*document.database, count);
    does({L"zoom e"});
    click();
  }
  void does(std::initializer_list<const wchar_t*> steps) {
    for (const wchar_t* step : steps) host.machine.user.does(step);
    host.commandLine.run();
  }
  void click() { benchmark::DoNotOptimize(entityAt(*document.database, place(0))); }
  void undo() { document.database->state().journal.undo(); }
  KxDbDatabase& drawing() { return *document.database; }

  Host host;
  Document& document = host.documents.create();
};

using Action = std::function<void(MixedDrawing&)>;

void measure(benchmark::State& state, const Action& before, const Action& action) {
  MixedDrawing mixed(state.range(0));
  for (auto _ : state) {
    state.PauseTiming();
    before(mixed);
    state.ResumeTiming();
    action(mixed);
  }
}

const Action nothing = [](MixedDrawing&) {}, click = &MixedDrawing::click;

void add(const char* name, double limit, const Action& before, const Action& action) {
  benchmark::RegisterBenchmark(name,
                               [=](benchmark::State& state) {
                                 measure(state, before, action);
                                 state.counters["limit"] = limit;
                               })
      ->RangeMultiplier(10)
      ->Range(1'000, 100'000)
      ->MinTime(0.1)
      ->Unit(benchmark::kMillisecond);
}

void selectBetween(const KxGePoint3d& corner, const KxGePoint3d& opposite) {
  KxGdsName set;
  if (kxedSSGet(L"_W", &corner, &opposite, nullptr, set) == RTNORM) kxedSSFree(set);
}

const bool areAdded = [] {
  add("click", 5, nothing, click);
  add(
      "click after a save", 5,
      [](MixedDrawing& m) {
        m.does({L"saveas", L"large.dwg", L"yes"});
      },
      click);
  add(
      "click after a new layer", 5,
      [i = 0](MixedDrawing& m) mutable {
        m.does({L"layer", L"new", text::format(L"L%d", ++i).c_str(), L""});
      },
      click);
  add(
      "click after a new block", 5,
      [i = 0](MixedDrawing& m) mutable {
        m.does({L"circle -50,-50 1", L"block", text::format(L"B%d", ++i).c_str(), L"0,0", L"last", L""});
      },
      click);
  add(
      "click after the undo of a dimension", 5,
      [](MixedDrawing& m) {
        m.does({L"dimlinear 0,0 10,5 h 5,-40"});
        m.undo();
      },
      click);
  add("window of everything", 100, nothing, [](MixedDrawing&) {
    selectBetween({-1e5, -1e5, 0}, {1e5, 1e5, 0});
  });
  add("window of a few", 5, nothing, [](MixedDrawing&) { selectBetween({-5, -5, 0}, {25, 25, 0}); });
  add(
      "zoom after a change", 50,
      [](MixedDrawing& m) {
        m.does({L"line 0,0 1,1", L""});
      },
      [](MixedDrawing& m) { m.drawing().state().extents.of(m.drawing().currentSpaceId(), {}); });
  add(
      "click after forty copies taken back", 5,
      [isDone = false](MixedDrawing& m) mutable {
        if (std::exchange(isDone, true)) return;
        for (int i = 0; i < 40; ++i) {
          m.does({L"copy all", L"", L"0,0 5,5", L""});
          m.undo();
        }
        m.does({L"line 0,0 1,1", L""});
      },
      click);
  return true;
}();

// The same objects inside one block.
void inBlock(benchmark::State& state, const Action& before, const Action& action) {
  MixedDrawing mixed(state.range(0));
  mixed.does({L"block", L"all", L"0,0", L"all", L"", L"insert", L"all", L"0,0", L"zoom e"});
  mixed.click();
  for (auto _ : state) {
    state.PauseTiming();
    before(mixed);
    state.ResumeTiming();
    action(mixed);
  }
}

void clickBlock(benchmark::State& state) { inBlock(state, nothing, click); }
BENCHMARK(clickBlock)->RangeMultiplier(10)->Range(1'000, 100'000)->Unit(benchmark::kMillisecond);

}  // namespace
