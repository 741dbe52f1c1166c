/*
 * Plays mouse and key input on a full table and times it. For each of the 30 iterations, measure
 * runs the steps, asks the case whether they had their effect, and takes the changes back, so that
 * the next iteration meets the same table. The points in the steps are fixed and depend on where
 * FullTable puts its cells.
 */
#include <benchmark/benchmark.h>

#include "benchmarks/full_table.h"
#include "tables/copying/cell_paste.h"

// What concerns a few cells of a full table, or a line of them, as a user clicks and types. Each benchmark
// tells its limit beside what it took, in milliseconds.
namespace {

// Looks the table up again on each call and takes the newest entity for it, so a case mustn't draw
// anything after the table.
KxDbObjectPointer<KxDbTable> cellsOf(FullTable& table) {
  return KxDbObjectPointer<KxDbTable>(newestEntity(table.drawing()));
}
std::size_t found(FullTable& table) { return table.host.selection.previous.size(); }

// Serves both as the steps of the copying case and as the preparation for pasting, which needs
// copied cells.
const std::vector<const wchar_t*> kCopy{L"!press -490,-5", L"!release -450,-25", L"!rpress -490,-5",
                                        L"!click 65250", L"!key esc"};

struct Case {
  const char* name;
  std::vector<const wchar_t*> steps;
  // A plain function pointer, so the lambdas can't capture anything and have to find their answer
  // through the table they are given or in global state.
  bool (*hasWorked)(FullTable& table);
  std::vector<const wchar_t*> first = {};  // once
  // Comes after first, so a case with a limit of its own has to give first too, if only as empty
  // braces.
  double limit = 40;
};

// The point -490,-5 lies in row 0 and column 0, and -450,-25 in row 2 and column 1, the cell that
// has to be empty after cutting. The 10,000 cells make 1,000 rows of 10 columns, hence 999 or
// 1,001 rows and 9 or 11 columns after a deletion or an insertion.
const Case kCases[] = {
    {"copied cells", kCopy, [](FullTable&) { return canPasteIntoCells(); }},
    {"cut cells",
     {L"!press -490,-5", L"!release -450,-25", L"!rpress -490,-5", L"!click 65249", L"!key esc"},
     [](FullTable& table) { return cellsOf(table)->textString(2, 1).isEmpty(); }},
    {"cells pasted into a full table",
     {L"!press -410,-35", L"!release -410,-35", L"!rpress -410,-35", L"!click 65251", L"!key esc"},
     [](FullTable& table) { return cellsOf(table)->textString(3, 2) == L"0"; },
     kCopy},
    {"deleted column",
     {L"!press -450,-5", L"!release -450,-5", L"!rpress -450,-5", L"!click 65242", L"!key esc"},
     [](FullTable& table) { return cellsOf(table)->numColumns() == 9; }},
    {"deleted column and a click",
     {L"!press -450,-5", L"!release -450,-5", L"!rpress -450,-5", L"!click 65242", L"!press -450,-15",
      L"!release -450,-15", L"!key esc"},
     [](FullTable& table) { return cellsOf(table)->numColumns() == 9; },
     {},
     50},
    {"inserted column",
     {L"!press -450,-5", L"!release -450,-5", L"!rpress -450,-5", L"!click 65240", L"!key esc"},
     [](FullTable& table) { return cellsOf(table)->numColumns() == 11; }},
    {"deleted row",
     {L"!press -450,-5", L"!release -450,-5", L"!rpress -450,-5", L"!click 65246", L"!key esc"},
     [](FullTable& table) { return cellsOf(table)->numRows() == 999; }},
    {"inserted row",
     {L"!press -450,-5", L"!release -450,-5", L"!rpress -450,-5", L"!click 65244", L"!key esc"},
     [](FullTable& table) { return cellsOf(table)->numRows() == 1001; }},
    {"window that touches a table",
     {L"select w -510,10 -450,-15", L""},
     [](FullTable& table) { return found(table) == 0; }},
    {"crossing window over a few cells",
     {L"select c -510,10 -450,-15", L""},
     [](FullTable& table) { return found(table) == 1; }},
    {"crossing window over half a table",
     {L"select c -510,10 -450,-5005", L""},
     [](FullTable& table) { return found(table) == 1; }},
    {"click beside a table", {L"select -500.1,-5", L""}, [](FullTable& table) { return found(table) == 1; }},
};

void measure(benchmark::State& state, const Case& measured) {
  FullTable table(state.range(0));
  table.does(measured.first);
  // Counted after the preparation, so the undoing below stops short of what that did.
  const std::size_t before = table.changes();
  for (auto _ : state) {
    table.does(measured.steps);
    state.PauseTiming();
    // A case without its effect is reported as an error, not as a quick time.
    if (!measured.hasWorked(table)) state.SkipWithError("it hasn't worked");
    while (table.changes() > before) table.undo();
    // Whatever the first click after an undo has to do happens here, untimed, and not in the next
    // iteration.
    table.does({L"!press -450,-5", L"!release -450,-5", L"!key esc"});
    state.ResumeTiming();
  }
  state.counters["limit"] = measured.limit;
}

const bool areAdded = [] {
  for (const Case& measured : kCases)
    benchmark::RegisterBenchmark(measured.name, measure, measured)
        ->Arg(10'000)
        ->Iterations(30)
        ->Unit(benchmark::kMillisecond);
  return true;
}();

}  // namespace
