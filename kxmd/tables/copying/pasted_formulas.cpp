/*
 * Deals with the formulas of cells after they were pasted: shifts them, collects their fields or
 * reports changed results. Each of these tasks walks through forEachPastedCell, which leaves out
 * content-locked cells and those hidden in a merged block, and pairs each place with the one it
 * was copied from. The target must therefore already hold the pasted cells, with the source still
 * at hand.
 */
#include "tables/copying/pasted_formulas.h"

#include <algorithm>

#include "access/extras.h"
#include "access/local_message.h"
#include "kxcore/print.h"
#include "kxdb/cell_names.h"
#include "kxdb/field.h"
#include "kxdb/open.h"
#include "tables/copying/pasted_cells.h"

namespace {

// A formula can sit inside another field, so the children are searched at every depth. An id that
// doesn't open as a field counts as no formula.
bool holdsFormula(KxDbObjectId id) {
  const KxDbObjectPointer<KxDbField> field(id);
  if (!field) return false;
  const KxArray<KxDbObjectId> children = field->childIds();
  return field->evaluatorId() == L"AcExpr" || std::any_of(children.begin(), children.end(), holdsFormula);
}

}  // namespace

bool holdsFormula(const KxDbTable& table, int row, int column, int content) {
  return holdsFormula(table.fieldId(row, column, content));
}

void shiftCopiedFormulas(const KxDbTable& source, const KxDbTable& target, const TableCellRange& from,
                         const TableCellRange& selected) {
  // The distance is taken for each cell by itself. A single cell from row 2 that went into rows 5
  // and 6 has its formula shifted by 3 and by 4 rows.
  forEachPastedCell(target, from, selected, [&](int row, int column, int fromRow, int fromColumn) {
    for (int i = 0; i < source.numContents(fromRow, fromColumn); ++i)
      shiftCopiedFormula(target.fieldId(row, column, i), row - fromRow, column - fromColumn);
  });
}

KxArray<KxDbObjectId> movedFields(const KxDbTable& source, const KxDbTable& target,
                                  const TableCellRange& from, const TableCellRange& selected) {
  KxArray<KxDbObjectId> fields;
  const int rows = selected.topRow - from.topRow, columns = selected.leftColumn - from.leftColumn;
  forEachPastedCell(target, from, selected, [&](int row, int column, int fromRow, int fromColumn) {
    // Lets only cells through that lie as far from their source as the two first cells do. For row
    // 1 pasted into rows 4 to 6 that is 3 rows, so row 4 passes, but rows 5 and 6 don't.
    if (row != fromRow + rows || column != fromColumn + columns) return;
    for (int i = 0; i < source.numContents(fromRow, fromColumn); ++i)
      fields.append(target.fieldId(row, column, i));
  });
  return fields;
}

void tellOfOtherResults(const KxDbTable& source, const KxDbTable& target, const TableCellRange& from,
                        const TableCellRange& selected) {
  KxString cells;
  forEachPastedCell(target, from, selected, [&](int row, int column, int fromRow, int fromColumn) {
    // Only the first content of each cell is asked for a formula, and results are compared as the
    // text shown.
    if (!holdsFormula(target, row, column) || !holdsFormula(source, fromRow, fromColumn) ||
        target.textString(row, column) == source.textString(fromRow, fromColumn))
      return;
    if (!cells.isEmpty()) cells += L", ";
    cells += cellName(row, column).c_str();
  });
  if (cells.isEmpty()) return;
  kxutPrintf(messageText(35150,
                         L"\nPasted formulas name cells that hold something else here, and have other "
                         L"results than before: %s\n"),
             cells);
}
