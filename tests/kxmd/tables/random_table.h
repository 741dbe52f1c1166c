/*
 * Makes a table of random shape and builds the matching PlainGrid beside it from the same random
 * numbers, so a test can compare the two later.
 */
#pragma once

#include <gtest/gtest.h>

#include "tests/kxmd/tables/plain_grid.h"
#include "tests/support/random_numbers.h"

// Gives a new table rows, columns, parts and merged cells, and answers what it then is.
inline PlainGrid makeRandomTable(RandomNumbers& engine, KxDbTable& table) {
  const auto random = [&](int count) { return randomBelow(engine, count); };
  // Gives 2 to 9 rows and 1 to 5 columns.
  const int rows = 2 + random(8), columns = 1 + random(5);
  EXPECT_EQ(table.setNumRows(rows), Kstx::eOk);
  EXPECT_EQ(table.setNumColumns(columns), Kstx::eOk);
  for (int r = 0; r < rows; ++r) table.setRowHeight(r, 1 + random(9));
  for (int c = 0; c < columns; ++c) table.setColumnWidth(c, 1 + random(20));
  table.setFlowDirection(random(2));

  const int top = random(3), bottom = random(3);
  KxArray<int> breaks;
  for (int r = std::max(top, 1); r <= rows - std::max(bottom, 1); ++r)
    if (random(3) == 0) breaks.append(r);
  const bool isBroken = !breaks.isEmpty();
  EXPECT_EQ(table.breakBefore(breaks, isBroken ? top : 0, isBroken ? bottom : 0), Kstx::eOk);

  PlainGrid grid;
  grid.rows.assign(static_cast<std::size_t>(rows), {});
  int part = 0;
  for (int r = 0; r < rows; ++r) {
    PlainGrid::Row& row = grid.rows[static_cast<std::size_t>(r)];
    row.cells.resize(static_cast<std::size_t>(columns));
    // The running count is raised first and then stored, so a row that begins a part already
    // belongs to it.
    row.part = part += breaks.contains(r);
    row.isTopLabel = isBroken && r < top;
    row.isBottomLabel = isBroken && r >= rows - bottom;
  }
  // Tries up to three merges, numbered from 1 because 0 marks a cell outside any block. Single
  // cells are passed over, and a merge that the table refuses leaves the grid as it was.
  for (int block = 1; block < 4; ++block) {
    const KxCellRange range = randomRange(engine, grid);
    if (range.topRow == range.bottomRow && range.leftColumn == range.rightColumn) continue;
    if (table.mergeCells(range.topRow, range.bottomRow, range.leftColumn, range.rightColumn) == Kstx::eOk)
      grid.forEach(range, [&](PlainGrid::Cell& cell) { cell.block = block; });
  }
  return grid;
}
