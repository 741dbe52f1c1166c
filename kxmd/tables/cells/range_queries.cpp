/*
 * Answers what can be done with a range of cells and whether its cells agree, without changing the
 * table. Several questions are put to the first cell of each block in a walk that ends once the
 * answer is certain, so the variable it fills holds the finding of the last block visited.
 * Questions about merges and links collect the blocks or links that the range touches and judge
 * them as wholes, as these can reach beyond it. Style names are also gathered, translated and
 * sorted here.
 */
#include "tables/cells/range_queries.h"

#include <algorithm>
#include <optional>

#include "access/local_message.h"
#include "tables/cells/cell_queries.h"
#include "tables/cells/service_calls.h"

namespace {

// A block with either of these two bits in its state doesn't count as free in canTakeDataLink.
constexpr KxDb::CellState kLockedAnyhow = 3;

// Whether something that cells have isn't the same for all blocks of a range.
template <typename Get>
bool isMixed(const KxDbTable& table, const TableCellRange& range, Get get) {
  // Each block is compared with the first, and the walk stops at a difference: for alignments 1,
  // 1, 2 it ends at the third. A range without blocks isn't mixed.
  bool mixed = false;
  std::optional<decltype(get(0, 0))> first;
  forEachRangeBlock(table, range, [&](const TableCellRange& block) {
    const auto own = get(block.topRow, block.leftColumn);
    if (!first) first = own;
    mixed = !(own == *first);
    return !mixed;
  });
  return mixed;
}

}  // namespace

bool canMergeRange(const KxDbTable& table, const TableCellRange& range) {
  const TableCellRange whole = normalizedCellRange(table, range);
  // A range that is exactly one block already has nothing left to merge.
  return !testRangeCellState(table, whole, KxDb::kCellContentLocked, CellsWanted::Any) &&
         blockAt(table, whole.topRow, whole.leftColumn) != whole;
}

bool canUnmergeRange(const KxDbTable& table, const TableCellRange& range) {
  TableCellRanges blocks;
  forEachCellInRange(normalizedCellRange(table, range),
                     [&](const TableCellRange& cell) { return collectMergedBlock(table, cell, &blocks); });
  // One locked block is enough to refuse, and so is a range without merged blocks.
  for (const TableCellRange& block : blocks)
    if (table.cellState(block.topRow, block.leftColumn) & KxDb::kCellContentLocked) return false;
  return !blocks.isEmpty();
}

bool isCutFromLink(const KxDbTable& table, const TableCellRange& range, TableLines lines) {
  const TableCellRange whole =
      lines == TableLines::Rows ? TableCellRange{range.topRow, 0, range.bottomRow, table.numColumns() - 1}
                                : TableCellRange{0, range.leftColumn, table.numRows() - 1, range.rightColumn};
  TableCellRanges links;
  forEachCellInRange(whole,
                     [&](const TableCellRange& cell) { return collectCellLinkRange(table, cell, &links); });
  // A link that reaches outside makes the union larger. For a link in rows 2 to 5, rows 3 to 4
  // grow to 2 to 5 and so cut it, while rows 1 to 6 stay as they are and hold it whole.
  for (const TableCellRange& link : links)
    if (unionCellRanges(link, whole) != whole) return true;
  return false;
}

bool canDeleteRowsOrColumns(const KxDbTable& table, const TableCellRange& range, TableLines lines) {
  const TableCellRange whole = normalizedCellRange(table, range);
  const bool areRows = lines == TableLines::Rows;
  // The lines left after deleting: rows 0 to 2 of three leave none, which is refused.
  const int count = areRows ? table.numRows() - (whole.bottomRow - whole.topRow + 1)
                            : table.numColumns() - (whole.rightColumn - whole.leftColumn + 1);
  if (count == 0) return false;
  return hasUnsetSide(range) || !isCutFromLink(table, range, lines);
}

bool rangeHasLinkedCell(const KxDbTable& table, const TableCellRange& range) {
  bool isFound = false;
  forEachRangeBlock(table, range, [&](const TableCellRange& block) {
    isFound = collectCellLinkRange(table, block, nullptr);
    return !isFound;
  });
  return isFound;
}

bool canTakeDataLink(const KxDbTable& table, const TableCellRange& range) {
  const TableCellRange whole = normalizedCellRange(table, range);
  bool isLinked = false, isAnyFree = false;
  for (int row = whole.topRow; row <= whole.bottomRow && !isLinked; ++row)
    for (int column = whole.leftColumn; column <= whole.rightColumn && !isLinked; ++column) {
      const TableCellRange block = blockAt(table, row, column);
      isLinked = collectCellLinkRange(table, block, nullptr);
      isAnyFree = isAnyFree || !(table.cellState(block.topRow, block.leftColumn) & kLockedAnyhow);
    }
  // Without a link, one free block is enough to attach one. Otherwise the range must touch exactly
  // one link and its first cell must be linked; with no link and no free block there is none to
  // count, so the answer is no.
  if (!isLinked && isAnyFree) return true;
  TableCellRanges links;
  forEachCellInRange(whole,
                     [&](const TableCellRange& cell) { return collectCellLinkRange(table, cell, &links); });
  return links.length() == 1 && table.isLinked(whole.topRow, whole.leftColumn);
}

bool isRangeAlignmentMixed(const KxDbTable& table, const TableCellRange& range) {
  return isMixed(table, range, [&](int row, int column) { return table.alignment(row, column); });
}

// Being linked is masked out, so cells that differ in nothing else count as alike.
bool isRangeCellStateMixed(const KxDbTable& table, const TableCellRange& range) {
  return isMixed(table, range,
                 [&](int row, int column) { return table.cellState(row, column) & ~KxDb::kCellLinked; });
}

Kstx::ErrorStatus isRangeBackgroundMixed(KxDbObjectId tableId, const TableCellRange& range, bool& mixed) {
  mixed = false;
  const KxDbObjectPointer<KxDbTable> table(tableId);
  if (!table) return table.status();
  mixed = isMixed(*table, range, [&](int row, int column) { return table->backgroundColor(row, column); });
  return Kstx::eOk;
}

bool testRangeCellState(const KxDbTable& table, const TableCellRange& range, KxDb::CellState mask,
                        CellsWanted wanted) {
  bool hasBits = false;
  forEachRangeBlock(table, range, [&](const TableCellRange& block) {
    hasBits = table.cellState(block.topRow, block.leftColumn) & mask;
    // For Any the walk goes on while the bits are missing, for All while they are found, so the
    // last block visited decides. Without blocks the answer is false for both.
    return hasBits == (wanted == CellsWanted::All);
  });
  return hasBits;
}

Kstx::ErrorStatus collectRangeCellStyles(const KxDbTable& table, KxArray<KxString>& names,
                                         const TableCellRange* range) {
  names.removeAll();
  if (!range) return table.getCellStyles(names);
  // Only neighbours are compared, and without regard to case: A, a, B, A gives A, B, A.
  forEachCellInRange(normalizedCellRange(table, *range), [&](const TableCellRange& cell) {
    const KxString name = table.cellStyle(cell.topRow, cell.leftColumn);
    if (names.isEmpty() || names.last().compareNoCase(name.view()) != 0) names.append(name);
    return true;
  });
  return Kstx::eOk;
}

KxString cellStyleDisplayName(const KxString& name) {
  const struct {
    const wchar_t* name;
    std::uint32_t id;
    const wchar_t* shown;
  } known[] = {{L"_TITLE", 45101, L"Title"}, {L"_HEADER", 45102, L"Header"}, {L"_DATA", 45103, L"Data"}};
  for (const auto& style : known)
    if (name.compareNoCase(style.name) == 0) return messageText(style.id, style.shown);
  return name;
}

KxArray<KxString> listedCellStyles(KxArray<KxString> names) {
  // Names are compared by bytes, so capitals come before small letters: Zebra stands before apple.
  // The empty name is put in after sorting, which keeps it first.
  std::ranges::sort(names, {},
                    [](const KxString& name) { return wideToMultiByte(cellStyleDisplayName(name)); });
  return names.insertAt(0, KxString());
}
