#include "host/kxdb/entities/listing.h"
#include "host/kxdb/entities/table_grid.h"
#include "host/kxdb/formula.h"
#include "host/kxdb/formula_fields.h"
#include "kxcore/print.h"
#include "kxdb/data_link.h"
#include "kxdb/field.h"

namespace {

std::wstring rangeName(const KxCellRange& range) {
  return cellName(range.topRow, range.leftColumn) + L":" + cellName(range.bottomRow, range.rightColumn);
}

// What a cell's value is worked out from; empty when it is nothing but a value.
std::wstring sourceOf(KxDbObjectId fieldId) {
  const KxDbObjectPointer<KxDbField> field(fieldId);
  const KxDbField* sole = field ? soleFieldOf(*field) : nullptr;
  if (!sole) return {};
  const FieldRequest asked = requestOf(*sole);
  return asked.evaluator == kFormulaEvaluator ? L"  =" + asked.request
                                              : L"  " + std::wstring(sole->getFieldCode().view());
}

void listFragments(const TableGrid& grid) {
  const int count = static_cast<int>(grid.fragments.size());
  for (int i = 0; count > 1 && i < count; ++i) {
    std::wstring rows;
    for (const TableGrid::Band& band : grid.fragments[static_cast<std::size_t>(i)].bands) {
      const bool isOwn = band.first == grid.ownRows(i).first;
      if (!rows.empty()) rows += L", ";
      rows += text::format(isOwn ? L"%d to %d" : L"%d to %d again", band.first + 1, band.last + 1);
    }
    kxutPrintf(L"  part %d: rows %s\n", i + 1, rows);
  }
}

}  // namespace

void KxDbTable::list() const {
  KxDbEntity::list();
  listPoint(L"insertion point", position());
  kxutPrintf(L"  %d rows, %d columns, %s wide, %s high\n", numRows(), numColumns(), shownLength(width()),
             shownLength(height()));
  if (flowDirection() == kRowsRunUp) kxutPrintf(L"  rows run upward\n");
  listFragments(grid());
  for (const KxCellRange& merged : merges_) kxutPrintf(L"  merged: %s\n", rangeName(merged));
  for (const KxDbTableLink& linked : links_) {
    const KxDbObjectPointer<KxDbDataLink> link(linked.link);
    if (link)
      kxutPrintf(L"  linked: %s with %s, %s\n", rangeName(linked.range), link->name(),
                 link->connectionString());
  }
  for (const KxDbTableCell& cell : cells_)
    for (int i = 0; i < cell.contents.length(); ++i)
      kxutPrintf(L"  %s: %s%s\n", cellName(cell.row, cell.column), textString(cell.row, cell.column, i),
                 sourceOf(fieldId(cell.row, cell.column, i)));
}
