/*
 * Keeps the ranges named by a formula right while cells are merged, split or put in. Ranges are
 * inclusive at both ends, and a list of them is grown by addCells and cut by without. The other
 * functions build on these two.
 */
#include "host/kxdb/entities/range_pieces.h"

#include <algorithm>

#include "host/kxdb/cell_values.h"
#include "host/kxdb/entities/table_soundness.h"
#include "host/kxdb/fields/formula_fields.h"
#include "host/kxdb/typed_numbers.h"

namespace {

long long sizeOf(const KxCellRange& cells) {
  // Both ends count, so rows 2 to 4 of one column are 3 cells. The 1LL makes the sum and the
  // product 64 bits wide.
  return (cells.bottomRow - cells.topRow + 1LL) * (cells.rightColumn - cells.leftColumn + 1LL);
}

}  // namespace

bool hasWeight(const KxDbTableCell* cell) {
  if (!cell || cell->contents.isEmpty()) return false;
  const KxDbCellContent& content = cell->contents[0];
  const KxString* text = content.value.get<KxString>();
  // A field always counts, and so does a value other than text unless it is empty. Text counts
  // only if it reads as a number or is the mark for no result.
  if (!content.field.isNull() || !text) return !content.field.isNull() || !content.value.isEmpty();
  const KxString plain = withoutCodes(*text);
  return plain == kNoResult || lengthInFeet(plain);
}

void addCells(std::vector<KxCellRange>& ranges, const KxCellRange& cells) {
  const auto hasCells = [&](const KxCellRange& range) { return isRangeWithin(cells, range); };
  if (std::any_of(ranges.begin(), ranges.end(), hasCells)) return;
  for (KxCellRange& range : ranges) {
    const KxCellRange both = rangeAround(range, cells);
    // Ranges are joined only if the box around them is no larger than both together. Rows 1 to 3
    // and row 4 of a column make 3 + 1 = 4, and are joined; with row 5 the box has 5 cells, and
    // they stay apart.
    if (sizeOf(both) > sizeOf(range) + sizeOf(cells)) continue;
    range = both;
    return;
  }
  ranges.push_back(cells);
}

std::vector<KxCellRange> without(const KxCellRange& left, const std::vector<KxCellRange>& ranges) {
  std::vector<KxCellRange> others;
  for (const KxCellRange& range : ranges) {
    if (!doRangesMeet(left, range)) {
      others.push_back(range);
      continue;
    }
    // What is left of a range is up to four parts: full rows above, the pieces left and right, and
    // full rows below. Cutting row 2, column 1 out of rows 0 to 4, columns 0 to 2 leaves rows 0 to
    // 1, the cells (2, 0) and (2, 2), and rows 3 to 4. Parts turned inside out are empty and
    // dropped.
    const int top = std::max(left.topRow, range.topRow), bottom = std::min(left.bottomRow, range.bottomRow);
    for (const KxCellRange& part :
         {KxCellRange{range.topRow, range.leftColumn, top - 1, range.rightColumn},
          KxCellRange{top, range.leftColumn, bottom, left.leftColumn - 1},
          KxCellRange{top, left.rightColumn + 1, bottom, range.rightColumn},
          KxCellRange{bottom + 1, range.leftColumn, range.bottomRow, range.rightColumn}})
      if (part.topRow <= part.bottomRow && part.leftColumn <= part.rightColumn) others.push_back(part);
  }
  return others;
}

void followBlock(std::vector<KxCellRange>& now, const KxCellRange& named, const KxCellRange& before,
                 const KxCellRange& block, const KxDbTable& table) {
  // Whoever named the old first cell now names the new one. For others the block is cut out, but
  // only if its first cell would change their result.
  if (isRangeWithin(firstOf(before), named))
    addCells(now, firstOf(block));
  else if (hasWeight(table.findCell(block.topRow, block.leftColumn)))
    now = without(block, now);
}

std::vector<KxCellRange> newWithin(const std::vector<KxCellRange>& sum, const KxCellRange& newCells,
                                   const KxDbTable& table) {
  if (sum.size() < 2) return {};
  KxCellRange all = sum.front();
  for (const KxCellRange& range : sum) all = rangeAround(all, range);
  std::vector<KxCellRange> between{all};
  // What remains of the box around the sum is its gaps, less those under merged blocks. If one gap
  // reaches beyond the new cells, the sum left it out before, and nothing is added.
  for (const KxCellRange& range : sum) between = without(range, between);
  for (const KxCellRange& block : table.merges()) between = without(block, between);
  const auto isNew = [&](const KxCellRange& cells) { return isRangeWithin(cells, newCells); };
  return std::all_of(between.begin(), between.end(), isNew) ? between : std::vector<KxCellRange>();
}
