#pragma once

#include "benchmarks/mixed_drawing.h"

// A table with a value in each cell and a formula, beside everything else that a drawing holds.
struct FullTable : MixedDrawing {
  explicit FullTable(std::int64_t cells) : MixedDrawing(cells * 10) {
    fill();
    does({L"table w", L"last", L"B2", L"=Sum(A3:A100)", L"zoom w -500,0 -380,-80"});
  }
  void fill() {
    const KxDbObjectPointer<KxDbTable> table(newestEntity(drawing()), KxDb::kForWrite);
    for (int column = 0; column < table->numColumns(); ++column) table->setColumnWidth(column, 40);
    for (int row = 0; row < table->numRows(); ++row) {
      table->setRowHeight(row, 10);
      for (int column = 0; column < table->numColumns(); ++column) table->setValue(row, column, 0, row);
    }
  }
  std::size_t changes() { return drawing().state().journal.done(); }
};
