/*
 * Clones the table that holds the selected cells into the current space of its drawing, so that
 * cells can be taken from the clone while the original keeps its content. The clone loses its data
 * links first, is then cut down to the selection if asked, and gets the drawing's current layer
 * and look last. TemporaryTableCopies opens a transaction and unlocks the layers involved within
 * it.
 */
#include "tables/copying/copied_table.h"

#include "kxdb/database.h"
#include "kxdb/layer.h"
#include "tables/cells/cell_queries.h"
#include "tables/copying/clone_with_groups.h"
#include "tables/copying/pasted_formulas.h"

namespace {

void unlockLayer(KxDbObjectId id) {
  const KxDbObjectPointer<KxDbLayerTableRecord> layer(id, KxDb::kForWrite);
  if (layer && layer->isLocked()) layer->setIsLocked(false);
}

}  // namespace

TemporaryTableCopies::TemporaryTableCopies(KxDbObjectId id) : transaction_(id.database()) {
  KxDbObjectPointer<KxDbTable> table(id);
  if (!table) return;
  const KxDbObjectId layer = table->layerId();
  // The table is only needed for its layer's id, and is closed before any layer is opened for
  // writing.
  table.close();
  unlockLayer(layer);
  // The copies are put on the current layer by giveCurrentLook, so this one is unlocked as well as
  // the table's own.
  unlockLayer(id.database()->clayer());
}

bool getNormalizedSubSelection(const KxDbTable& table, TableCellRange& range) {
  range = table.getSubSelection();
  if (hasUnsetSide(range)) return false;
  normalizeCellRange(table, range);
  return true;
}

void detachTableDataLink(KxDbTable& table) {
  for (int row = 0; row < table.numRows(); ++row)
    for (int column = 0; column < table.numColumns(); ++column)
      if (table.isLinked(row, column)) table.removeDataLink(row, column);
}

namespace {

// A formula whose cells don't all come along leaves its result.
void trimTo(KxDbTable& table, const TableCellRange& range) {
  // Places are counted from the corner of the range, where the cells stand after the trim: with a
  // range from row 3, a formula in row 5 is noted as row 2.
  struct Result {
    int row, column;
    KxValue value;
    KxString text;
  };
  std::vector<Result> results;
  forEachCellInRange(range, [&](const TableCellRange& cell) {
    if (holdsFormula(table, cell.topRow, cell.leftColumn))
      results.push_back({cell.topRow - range.topRow, cell.leftColumn - range.leftColumn,
                         table.value(cell.topRow, cell.leftColumn),
                         table.textString(cell.topRow, cell.leftColumn)});
    return true;
  });
  // What lies behind the range goes first, so that its numbers still hold for what lies before it.
  // Of 10 rows with 3 to 5 selected, 4 go from row 6 on, then 3 from row 0 on.
  table.deleteRows(range.bottomRow + 1, table.numRows() - range.bottomRow - 1);
  table.deleteRows(0, range.topRow);
  table.deleteColumns(range.rightColumn + 1, table.numColumns() - range.rightColumn - 1);
  table.deleteColumns(0, range.leftColumn);
  if (results.empty()) return;
  // The formulas are worked out again in the smaller table. One that still shows its old text
  // stays a formula; any other is replaced by the value noted before.
  kxdbEvaluateTableFields(table);
  for (const Result& result : results)
    if (!(table.textString(result.row, result.column) == result.text))
      table.setValue(result.row, result.column, 0, result.value);
}

void giveCurrentLook(KxDbTable& table, const KxDbDatabase& drawing) {
  table.setLayer(drawing.clayer());
  table.setColor(drawing.cecolor());
  table.setLinetype(drawing.celtype());
  table.setLineWeight(drawing.celweight());
  table.setMaterial(drawing.cmaterial());
}

}  // namespace

bool copyTableSubSelection(KxDbObjectId id, KxDbObjectId& clone, bool trim) {
  // Null until a copy is finished, so that a caller who gets false holds no id from an earlier
  // call.
  clone.setNull();
  KxDbObjectPointer<KxDbTable> table(id);
  TableCellRange range;
  if (!table || !getNormalizedSubSelection(*table, range)) return false;
  table.close();
  const KxDbDatabase& drawing = *id.database();
  // Cloning can yield more than the table, so the first clone that opens as one is taken. The
  // range was read from the original, and fits because the copy still has all rows and columns.
  for (const KxDbObjectId& made : deepCloneIntoSpace({id}, drawing.currentSpaceId())) {
    const KxDbObjectPointer<KxDbTable> copy(made, KxDb::kForWrite);
    if (!copy) continue;
    detachTableDataLink(*copy);
    if (trim) trimTo(*copy, range);
    giveCurrentLook(*copy, drawing);
    clone = made;
    return true;
  }
  return false;
}

bool getTableCornerPoint(KxDbObjectId id, KxGePoint3d& point) {
  const KxDbObjectPointer<KxDbTable> table(id);
  KxArray<KxGePoint3d> corners;
  if (!table || table->getCorners(corners) != Kstx::eOk || corners.length() < 4) return false;
  point = corners[table->tableLayoutFlag() != 0 ? 2 : 0];
  return true;
}
