/*
 * Times what input costs in tables of 1,000 to 100,000 text cells: writing, merging, undoing,
 * clicking and typing. A fixture holds the host, the editors and one table; steps are handed to
 * the simulated user, and running the command line works them off. Where typing is timed, the cell
 * is read back afterwards, so that input which never arrived doesn't pass for a fast result. A
 * last benchmark recomputes a single row without any of this.
 */
#include <benchmark/benchmark.h>

#include <cmath>
#include <deque>

#include "host/commands/new_entity.h"
#include "host/host.h"
#include "host/kxcore/command_line.h"
#include "host/kxcore/documents.h"
#include "host/kxdb/drawing_state.h"
#include "host/view/drawing_view.h"
#include "kxcore/coordinates.h"
#include "kxdb/table.h"
#include "platform/machine/machine.h"
#include "platform/user/user.h"
#include "tables/editor/installation.h"
#include "tables/editor/message_filter.h"
#include "tables/editor/table_editor.h"
#include "text/editor/inplace_editor.h"

// What a person waits for who changes a few cells of a large table.
namespace {

constexpr const wchar_t* kNewText = L"another text each time";

// The message filter goes in first and comes out last, so it is there as long as either editor is.
struct Editors {
  Editors() {
    CKxTableMsgFilter::install();
    KxEdInplaceTextEditor::instance();
    installTableEditor();
  }
  ~Editors() {
    KxEdInplaceTextEditor::withdraw();
    withdrawTableEditor();
    CKxTableMsgFilter::withdraw();
  }
};

// With a text in each cell.
struct LargeTable {
  explicit LargeTable(std::int64_t cells) {
    constexpr int kColumns = 10;
    const auto table = draw<KxDbTable>();
    table->setPosition({100, 250, 0});
    table->setNumRows(static_cast<int>(cells) / kColumns);
    table->setNumColumns(kColumns);
    for (int i = 0; i < kColumns; ++i) table->setColumnWidth(i, 40);
    for (int i = 0; i < cells; ++i) table->setValue(i / kColumns, i % kColumns, 0, KxValue(L"some words"));
    // The layout is worked out here, before any timing starts.
    table->recompute(true);
    id = table->objectId();
  }

  void does(const std::vector<std::wstring>& steps) {
    // The placeholder becomes the next number, \"1\", then \"2\" and so on, so a repeated write
    // still changes the cell. Other steps pass unchanged.
    for (const std::wstring& step : steps)
      host.machine.user.does(step == kNewText ? std::to_wstring(++written) : step);
    host.commandLine.run();
  }
  // In the middle of a cell, which comes into the middle of the view.
  std::vector<std::wstring> clickOn(int row, int column) {
    KxArray<KxGePoint3d> corners;
    KxDbObjectPointer<KxDbTable>(id)->getCellExtents(row, column, true, corners);
    // Corners 0 and 3 have to be opposite ones for this: (0, 0) and (40, -10) give (20, -5).
    const KxGePoint3d middle = corners[0] + (corners[3] - corners[0]) * 0.5;
    document.view.surface.views.ofModel().setView(middle + KxGeVector3d::kZAxis, middle, KxGeVector3d::kYAxis,
                                                  600, 400);
    // Has to follow setView, since the pixel depends on the view. The steps returned hold only as
    // long as the view stays as it is.
    const KxGePoint3d pixel = vrtfWorld2Screen(nullptr, nullptr) * middle;
    const int x = static_cast<int>(std::lround(pixel.x)), y = static_cast<int>(std::lround(pixel.y));
    return {text::format(L"!press %d %d", x, y), text::format(L"!release %d %d", x, y)};
  }
  // That one can go on from with Enter.
  int lastRow() const { return KxDbObjectPointer<KxDbTable>(id)->numRows() - 2; }
  std::wstring textOf(int row, int column) const {
    return std::wstring(KxDbObjectPointer<KxDbTable>(id)->textString(row, column).view());
  }

  // Members are built in this order and destroyed in reverse: the editors find a host when they
  // are installed and are withdrawn before it goes.
  Host host;
  const Editors editors;
  Document& document = host.documents.create();
  KxDbObjectId id;
  int written = 0;
};

// In milliseconds: what nobody notices, however large the table is.
void tellLimit(benchmark::State& state) {
  state.counters["limit"] = 25;
  state.SetComplexityN(state.range(0));
}

void changeCells(benchmark::State& state, const std::vector<std::wstring>& steps) {
  LargeTable table(state.range(0));
  for (auto _ : state) table.does(steps);
  tellLimit(state);
}

void undoAndRedo(benchmark::State& state, const std::vector<std::wstring>& steps) {
  LargeTable table(state.range(0));
  Journal& journal = table.id.database()->state().journal;
  const std::size_t before = journal.done();
  table.does(steps);
  // Exactly one journal step must have come from the edit; otherwise the loop would undo and redo
  // something else or just a part of it.
  if (journal.done() != before + 1) state.SkipWithError("nothing to undo");
  for (auto _ : state) {
    // Back and forth in one pass, so that the next pass finds the same state.
    journal.undo();
    journal.redo();
  }
  tellLimit(state);
}

// The first click, with which all cells are looked at, isn't counted; see firstClick.
void clickTypeEnter(benchmark::State& state) {
  LargeTable table(state.range(0));
  // Computed once and used again in each pass, so setting the view isn't timed here.
  const std::vector<std::wstring> click = table.clickOn(table.lastRow(), 1);
  table.does({click[0], click[1], L"!key esc"});
  // The number is counted up here, not by the placeholder, so the counter still holds the last
  // text typed when the cell is checked below.
  for (auto _ : state)
    table.does(
        {click[0], click[1], L"!type " + std::to_wstring(++table.written), L"!key enter", L"!key esc"});
  if (table.textOf(table.lastRow(), 1) != std::to_wstring(table.written))
    state.SkipWithError("nothing was typed");
  tellLimit(state);
}

void firstClick(benchmark::State& state) {
  LargeTable table(state.range(0));
  // Working out the click and setting the view are in this time as well.
  for (auto _ : state) table.does(table.clickOn(table.lastRow(), 1));
  state.SetComplexityN(state.range(0));
}

void typeLetter(benchmark::State& state) {
  LargeTable table(state.range(0));
  table.does(table.clickOn(table.lastRow(), 1));
  std::deque<std::wstring> last{L"!type the end", L"!key ctrl+enter"};
  bool isCorrecting = true;
  // The editor runs once, and each request for the user's next step is one pass of the benchmark,
  // hence KeepRunning instead of a loop. Once that returns false, the closing steps are taken from
  // the queue; its size then drops below 2, which keeps KeepRunning from being asked again. When
  // the queue is empty the user has nothing more to do.
  table.host.machine.user.more = [&]() -> std::optional<std::wstring> {
    if (last.size() == 2 && state.KeepRunning())
      return (isCorrecting = !isCorrecting) ? L"!key backspace" : L"!type a";
    if (last.empty()) return std::nullopt;
    const std::wstring next = last.front();
    last.pop_front();
    return next;
  };
  table.host.commandLine.run();
  // The function refers to locals that are destroyed before the table and its host.
  table.host.machine.user.more = nullptr;
  if (!table.textOf(table.lastRow(), 1).ends_with(L"the end")) state.SkipWithError("nothing was typed");
  tellLimit(state);
}

void sizes(benchmark::internal::Benchmark* benchmark) {
  benchmark->RangeMultiplier(10)->Range(1'000, 100'000)->Complexity()->Unit(benchmark::kMillisecond);
}
const std::vector<std::wstring> kWrite{L"table w", L"last", L"B3", kNewText};
const std::vector<std::wstring> kMerge{L"table m", L"last", L"B3:C4", L"yes"};
BENCHMARK_CAPTURE(changeCells, write, kWrite)->Apply(sizes);
// Merging alone would find the cells already merged from the second pass on.
BENCHMARK_CAPTURE(changeCells, mergeAndUnmerge,
                  {L"table m", L"last", L"B3:C4", L"yes", L"table u", L"last", L"B3:C4"})
    ->Apply(sizes);
BENCHMARK_CAPTURE(changeCells, edit, {L"table e", L"last", L"B3", L"!type x", L"!key ctrl+enter"})
    ->Apply(sizes);
BENCHMARK_CAPTURE(undoAndRedo, write, kWrite)->Apply(sizes);
BENCHMARK_CAPTURE(undoAndRedo, merge, kMerge)->Apply(sizes);
BENCHMARK(clickTypeEnter)->Apply(sizes);
BENCHMARK(typeLetter)->Apply(sizes);
// One pass for each table, since a second click would no longer be the first.
BENCHMARK(firstClick)->Apply(sizes)->Iterations(1);

// What only this table's row costs.
void growRow(benchmark::State& state) {
  Host host;
  // Put in no drawing and reached by no command, so the loop times recompute alone.
  KxDbTable table;
  table.setNumRows(1);
  table.setNumColumns(10);
  for (int column = 0; column < 10; ++column) table.setValue(0, column, 0, KxValue(L"some words"));
  for (auto _ : state) table.recompute(true);
}
BENCHMARK(growRow)->Unit(benchmark::kMillisecond);

}  // namespace
