#include <utility>

#include "access/locked_layer.h"
#include "kxdb/layer.h"
#include "kxdb/open.h"
#include "tables/editor/table_editor.h"

namespace {

bool haveAll(KxDbObjectId tableId, const TableCellRange& range, KxDb::CellState bit) {
  const KxDbObjectPointer<KxDbTable> table(tableId);
  return !table || testRangeCellState(*table, range, bit, CellsWanted::All);
}

}  // namespace

bool KxEdTableInplaceEditor::isTableLayerLocked() const {
  const KxDbObjectPointer<KxDbTable> table(tableId_);
  if (!table) return true;
  const KxDbObjectPointer<KxDbLayerTableRecord> layer(table->layerId());
  return !layer || layer->isLocked();
}

bool KxEdTableInplaceEditor::refusesChange() {
  if (!isTableLayerLocked()) return false;
  if (isOnLockedLayer(tableId_) && !std::exchange(isToldOfLock_, true)) tellOfLockedLayer();
  return true;
}

bool KxEdTableInplaceEditor::isContentLocked() const {
  return haveAll(tableId_, range_, KxDb::kCellContentLocked);
}

bool KxEdTableInplaceEditor::isFormatLocked() const {
  return haveAll(tableId_, range_, KxDb::kCellFormatLocked);
}

KxDb::CellState KxEdTableInplaceEditor::cellState() const {
  const KxDbObjectPointer<KxDbTable> table(tableId_);
  const bool exists = table && table->has(range_.topRow, range_.leftColumn);
  return exists ? table->cellState(range_.topRow, range_.leftColumn) : 0;
}
