/*
 * Times the import of copied spreadsheet cells as a table, by three ways that differ in what lies
 * on the clipboard and which import function reads it. The clipboard is filled once before the
 * loop, and each pass reads it again and makes another table in the same drawing. The first
 * argument counts cells, at ten to a row.
 */
#include <benchmark/benchmark.h>

#include "clipboard/spreadsheet/sheet_import.h"
#include "host/host.h"
#include "host/kxcore/documents.h"
#include "platform/machine/machine.h"
#include "platform/machine/user_settings.h"
#include "platform/spreadsheets/copied_cells.h"
#include "win/clipboard.h"

namespace {

enum Way { kXml, kFirstProgram, kWpsProgram };

// Copied cells on their way into a table.
void importCells(benchmark::State& state) {
  Host host;
  KxDbDatabase& drawing = *host.documents.create().database;
  const auto way = static_cast<Way>(state.range(1));
  const int rows = static_cast<int>(state.range(0)) / 10;
  WorkbookSheet sheet;
  for (int row = 0; row < rows; ++row)
    for (int column = 0; column < 10; ++column)
      if (column % 2 == 0)
        sheet.cells[{row, column}].value = L"some words";
      else
        sheet.cells[{row, column}].value = row * 1.5;
  copyCells(L"C:\\prices.xlsx", sheet, {0, 0, rows - 1, 9},
            way == kWpsProgram ? CopiedFrom::WpsProgram : CopiedFrom::FirstProgram);
  if (way == kFirstProgram) {
    OpenClipboard(nullptr);
    // One zero byte takes the place of the XML, which leaves no cells to read there. The clipboard
    // isn't emptied, so its other formats remain, and the block belongs to it from here on.
    SetClipboardData(RegisterClipboardFormatW(L"XML Spreadsheet"), GlobalAlloc(GMEM_ZEROINIT, 1));
    CloseClipboard();
  }
  for (auto _ : state) {
    const auto table = way == kWpsProgram ? importWpsSheetAsTable(drawing)
                                          : importSheetAsTable(drawing, HiddenLines::LeaveOut);
    if (!table || table->numRows() != rows) state.SkipWithError("no table");
  }
  state.SetComplexityN(state.range(0));
}
BENCHMARK(importCells)
    ->ArgsProduct({{100, 1'000, 9'900}, {kXml, kFirstProgram, kWpsProgram}})
    ->Unit(benchmark::kMillisecond);

}  // namespace
