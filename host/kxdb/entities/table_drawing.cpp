/*
 * Leaves the drawing of a table to a TablePicture and makes rows tall enough for what stands in
 * them. recompute asks the FittingRows which rows are unsure, gives each run of neighbouring ones
 * to growRows, and has the new state kept at the end. Rows only grow here; none gets lower.
 */
#include <algorithm>

#include "host/kxdb/entities/cell_texts.h"
#include "host/kxdb/entities/fitting_rows.h"
#include "host/kxdb/entities/table_picture.h"

// A table as it is seen, and the room that its texts need.

namespace {

// By how much a row that fits may seem too low after its table was scaled or turned.
constexpr double kRounding = 1e-9;

}  // namespace

bool KxDbTable::subWorldDraw(KxGiWorldDraw* draw) {
  TablePicture(*this, *draw).draw();
  return true;
}

Kstx::ErrorStatus KxDbTable::recompute(bool) {
  if (!fittingRows_) fittingRows_ = std::make_unique<FittingRows>();
  const std::vector<bool> unsure = fittingRows_->findUnsure(*this);
  const auto placeOf = [&](auto found) { return static_cast<int>(found - unsure.begin()); };
  for (auto end = unsure.begin();;) {
    const auto first = std::find(end, unsure.end(), true);
    if (first == unsure.end()) break;
    end = std::find(first, unsure.end(), false);
    if (const Kstx::ErrorStatus status = growRows(placeOf(first), placeOf(end) - 1); status != Kstx::eOk)
      return status;
  }
  // Reached only when every run went through; after a failure nothing new is kept.
  fittingRows_->keep(*this);
  return Kstx::eOk;
}

// A merged block gets the room that it lacks in its last row.
Kstx::ErrorStatus KxDbTable::growRows(int first, int last) {
  const auto meetsRows = [&](const KxCellRange& block) {
    return block.bottomRow >= first && block.topRow <= last;
  };
  // A block may hold its text in a row above the unsure ones, so the walk over the cells starts at
  // the top of such blocks.
  int top = first, bottom = last;
  for (const KxCellRange& block : merges_) {
    if (!meetsRows(block)) continue;
    top = std::min(top, block.topRow);
    bottom = std::max(bottom, block.bottomRow);
  }
  std::vector<std::pair<KxCellRange, double>> needed;
  auto cell = cells_.from(top);
  for (; cell != cells_.end() && cell->row <= bottom; ++cell) {
    if (cell->contents.isEmpty()) continue;
    const KxCellRange block = blockAt(*this, cell->row, cell->column);
    if (!meetsRows(block)) continue;
    needed.emplace_back(
        block, CellTexts(*this, cell->row, cell->column, boxOf(*this, cell->row, cell->column)).height);
  }
  // Blocks of few rows come first, for the longer ones count what these have grown. Take rows of 5
  // and 5, a cell in the first that needs 8 and a block over both that needs 12: the first row
  // becomes 8, and 13 is enough. In the other order the rows would end at 8 and 7.
  std::stable_sort(needed.begin(), needed.end(), [](const auto& a, const auto& b) {
    return a.first.bottomRow - a.first.topRow < b.first.bottomRow - b.first.topRow;
  });
  for (const auto& [block, height] : needed) {
    double present = 0;
    for (int row = block.topRow; row <= block.bottomRow; ++row) present += rowHeight(row);
    if (height <= present * (1 + kRounding)) continue;
    const Kstx::ErrorStatus status =
        setRowHeight(block.bottomRow, rowHeight(block.bottomRow) + height - present);
    if (status != Kstx::eOk) return status;
  }
  return Kstx::eOk;
}
