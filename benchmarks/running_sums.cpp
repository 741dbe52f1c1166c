/*
 * Times single cell writes in a table whose third column holds, row by row, the sum of the second
 * column so far. A fixture builds the table once for each run, and the timed writes go through the
 * table command, so whatever a write sets off is in the time. The cases are registered during
 * static initialization for two row counts. Their limits are only reported as a counter; nothing
 * fails when one is exceeded.
 */
#include <benchmark/benchmark.h>

#include "benchmarks/typed_host.h"
#include "host/commands/new_entity.h"
#include "kxdb/cell_names.h"
#include "kxdb/field.h"
#include "kxdb/table.h"

// Cells written in a table that adds up its second column row by row. Each benchmark tells its limit beside
// what it took, in milliseconds.
namespace {

struct SummedTable : TypedHost {
  explicit SummedTable(int rows) {
    auto table = draw<KxDbTable>();
    table->setNumRows(rows);
    table->setNumColumns(4);
    for (int column = 0; column < 4; ++column) table->setColumnWidth(column, 40);
    for (int row = 0; row < rows; ++row) {
      table->setRowHeight(row, 10);
      table->setValue(row, 0, 0, L"Bolt");
      table->setValue(row, 1, 0, row + 1);
      addSum(*table, row);
    }
    // Closed first, so that the command below doesn't meet the table still open here.
    table.close();
    // One write ahead of the timed ones, so that what only a first write costs stays out of the
    // measurement.
    does({L"table w", L"last", L"A1", L"Nut"});
  }
  // All are worked out together.
  void addSum(KxDbTable& table, int row) {
    const KxDbObjectPointer<KxDbField> field(new KxDbField);
    field->postInDatabase(&drawing());
    auto* sum = new KxDbField;
    // Row 2 gets Sum(B$1:B3): the start stays fixed and the end moves down with the row.
    sum->setFieldCode((L"\\AcExpr (Sum(B$1:" + cellName(row, 1) + L"))").c_str());
    const KxArray<KxDbField*> children{sum};
    field->setFieldCode(L"%<\\_FldIdx 0>%", KxDbField::kFieldCode | KxDbField::kTextField, &children);
    sum->close();
    table.setFieldId(row, 2, 0, field->objectId(), 0);
  }
};

constexpr int kFew = 1'000, kMany = 10'000;

struct Case {
  const char* name;
  const wchar_t* cell;  // the last row's number when there is none
  const wchar_t *text, *other;
  double limit, limitOfMany;
};

// Row n adds up n numbers, so a change in B1 means 10,000 * 10,001 / 2 = 50,005,000 of them for
// the many rows and 500,500 for the few.
const Case kCases[] = {
    {"number beside running sums", L"D5", L"12", L"13", 20, 300},
    {"text beside running sums", L"D5", L"Nut", L"Washer", 10, 10},
    {"last number of running sums", nullptr, L"12", L"13", 20, 300},
    {"first number of running sums", L"B1", L"12", L"13", 50, 1'000},  // all change, with 50 million numbers
};

void measure(benchmark::State& state, const Case& measured) {
  const int rows = static_cast<int>(state.range(0));
  SummedTable table(rows);
  const std::wstring last = cellName(rows - 1, 1);
  const wchar_t* cell = measured.cell ? measured.cell : last.c_str();
  bool isOther = false;
  // The flag flips before it is read, so the first pass writes the other text and no pass writes
  // what the cell already holds.
  for (auto _ : state)
    table.does({L"table w", L"last", cell, (isOther = !isOther) ? measured.other : measured.text});
  state.counters["limit"] = rows == kMany ? measured.limitOfMany : measured.limit;
}

const bool areAdded = [] {
  for (const Case& measured : kCases)
    benchmark::RegisterBenchmark(measured.name, measure, measured)
        ->Arg(kFew)
        ->Arg(kMany)
        ->MinTime(0.5)
        ->Unit(benchmark::kMillisecond);
  return true;
}();

}  // namespace
