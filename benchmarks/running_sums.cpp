#include <benchmark/benchmark.h>

#include "benchmarks/typed_host.h"
#include "host/commands/new_entity.h"
#include "host/kxdb/cell_writing.h"
#include "kxdb/cell_names.h"
#include "kxdb/table.h"

// Cells written in a table that adds up its second column row by row. Each benchmark tells its limit beside
// what it took, in milliseconds.
namespace {

struct SummedTable : TypedHost {
  explicit SummedTable(int rows) {
    const auto table = draw<KxDbTable>();
    table->setNumRows(rows);
    table->setNumColumns(4);
    for (int column = 0; column < 4; ++column) table->setColumnWidth(column, 40);
    for (int row = 0; row < rows; ++row) {
      table->setRowHeight(row, 10);
      table->setValue(row, 0, 0, L"Bolt");
      table->setValue(row, 1, 0, row + 1);
      writeTyped(*table, row, 2, 0, (L"=Sum(B$1:" + cellName(row, 1) + L")").c_str());
    }
  }
};

struct Case {
  const char* name;
  double limit, largeLimit;
  std::vector<const wchar_t*> steps, others;
};

const Case kCases[] = {
    {"summed table, number beside the sums",
     20,
     300,
     {L"table w", L"last", L"D5", L"12"},
     {L"table w", L"last", L"D5", L"13"}},
    {"summed table, text beside the sums",
     10,
     10,
     {L"table w", L"last", L"D5", L"Nut"},
     {L"table w", L"last", L"D5", L"Washer"}},
    {"summed table, last number",
     20,
     300,
     {L"table w", L"last", L"B1000", L"12"},
     {L"table w", L"last", L"B1000", L"13"}},
    {"summed table, first number",
     0,
     0,
     {L"table w", L"last", L"B1", L"12"},
     {L"table w", L"last", L"B1", L"13"}},
};

void measure(benchmark::State& state, const Case& measured) {
  SummedTable table(static_cast<int>(state.range(0)));
  table.does(measured.steps);
  bool isOther = false;
  for (auto _ : state) table.does((isOther = !isOther) ? measured.others : measured.steps);
  state.counters["limit"] = state.range(0) > 1'000 ? measured.largeLimit : measured.limit;
}

const bool areAdded = [] {
  for (const Case& measured : kCases)
    benchmark::RegisterBenchmark(measured.name, measure, measured)
        ->Arg(1'000)
        ->Arg(10'000)
        ->MinTime(0.1)
        ->Unit(benchmark::kMillisecond);
  return true;
}();

}  // namespace
