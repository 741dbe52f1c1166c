#include "fields/formula_picking.h"

#include "access/local_message.h"
#include "access/variables.h"
#include "fields/formula_text.h"
#include "kxbase/status.h"
#include "kxcore/coordinates.h"
#include "kxcore/print.h"
#include "kxcore/prompts.h"
#include "kxcore/regeneration.h"
#include "kxcore/table_picking.h"
#include "kxdb/cell_names.h"
#include "tables/cells/cell_picking.h"

namespace {

struct PickedCells {
  KxDbObjectId table;
  TableCellRange range;
  int fragment = -1;
};

// Object snaps would move a point out of its cell.
struct CellPick {
  struct Ending {
    ~Ending() { kxedFlushDisplay(); }
  } ending;
  TemporaryVariable snaps{L"OSMODE", 0};
};

KxArray<KxDbObjectId> tablesAt(const KxGePoint3d& point) {
  constexpr double kNear = 1e-10;
  KxArray<KxDbObjectId> tables;
  kstxQuickSelectTables(0, {point}, tables, kNear, 0);
  return tables;
}

bool findCell(KxDbObjectId id, const KxGePoint3d& point, PickedCells& cells) {
  const KxDbObjectPointer<KxDbTable> table(id);
  if (!table || !pickTableCell(*table, {point}, cells.range, cells.fragment)) return false;
  cells.table = id;
  return true;
}

// Asks again until there is a cell at the point, which is kept as the user gave it.
std::optional<PickedCells> pickCell(const KxString& prompt, const KxString& failure, KxGePoint3d& point) {
  for (;;) {
    kxedInitGet(0, nullptr);
    if (kxedGetPoint(nullptr, prompt, point) != RTNORM) return std::nullopt;
    const KxGePoint3d inWorld = kxdbUcs2Wcs(point);
    const KxArray<KxDbObjectId> tables = tablesAt(inWorld);
    PickedCells cells;
    if (!tables.isEmpty() && findCell(tables.last(), inWorld, cells)) return cells;
    kxutPrintf(L"%s", failure);
  }
}

// To a second corner in the same table.
std::optional<PickedCells> pickRange() {
  const KxString failure = messageText(31808, L"\nNo cell is found at the point or point is in wrong table.");
  KxGePoint3d corner;
  const auto first =
      pickCell(messageText(31806, L"\nSelect first corner of table cell range: "), failure, corner);
  if (!first) return std::nullopt;
  PickedCells second = *first;
  for (;;) {
    KxGePoint3d point;
    kxedInitGet(0, nullptr);
    if (kxedGetCorner(corner, messageText(31807, L"\nSelect second corner of table cell range: "), point) !=
        RTNORM)
      return std::nullopt;
    const KxGePoint3d inWorld = kxdbUcs2Wcs(point);
    if (tablesAt(inWorld).contains(first->table) && findCell(first->table, inWorld, second)) break;
    kxutPrintf(L"%s", failure);
  }

  const auto isBefore = [](const TableCellRange& a, const TableCellRange& b) {
    return a.leftColumn < b.leftColumn || a.topRow < b.topRow;
  };
  const auto firstCell = [](const TableCellRange& range) {
    return TableCellRange{range.topRow, range.leftColumn, range.topRow, range.leftColumn};
  };
  TableCellRange from = first->range, to = second.range;
  if (isBefore(from, to))
    from = firstCell(from);
  else if (isBefore(to, from))
    to = firstCell(to);
  const KxDbObjectPointer<KxDbTable> table(first->table);
  if (!table) return std::nullopt;
  second.range = extendCellRange(*table, from, to, second.fragment);
  if (hasUnsetSide(second.range)) second.range = firstCell(second.range);
  return second;
}

}  // namespace

std::optional<PickedReference> pickFormulaCell(KxDbObjectId ownTable) {
  const CellPick pick;
  KxGePoint3d point;
  const auto picked = pickCell(messageText(31809, L"\nSelect table cell: "),
                               messageText(31810, L"\nNo cell is found at the point."), point);
  if (!picked) return std::nullopt;
  const std::wstring cell = cellName(picked->range.topRow, picked->range.leftColumn);
  return PickedReference{picked->table == ownTable ? cell : tableReference(picked->table) + L"." + cell,
                         picked->table};
}

std::optional<PickedReference> pickFormulaRange(const wchar_t* function, KxDbObjectId ownTable) {
  const CellPick pick;
  const auto picked = pickRange();
  if (!picked) return std::nullopt;
  const TableCellRange& range = picked->range;
  const std::wstring call = function + (L"(" + cellName(range.topRow, range.leftColumn)) + L":" +
                            cellName(range.bottomRow, range.rightColumn) + L")";
  return PickedReference{
      picked->table == ownTable ? call : tableReference(picked->table) + L".Evaluate(" + call + L")",
      picked->table};
}
