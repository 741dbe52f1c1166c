#include "access/named_service.h"
#include "kxcore/table_service.h"
#include "kxdb/open.h"
#include "tables/cells/cell_picking.h"
#include "tables/cells/service_calls.h"
#include "tables/editor/message_filter.h"
#include "tables/editor/table_editor.h"

int KxEdTableInplaceEditor::forwardToTableService(int value) {
  if (cellState() & KxDb::kCellContentLocked) return kLocked;
  if (auto* service = namedService<CVrTableService>(CVrTableService::kName))
    service->takeValue(tableId_, value);
  return kDone;
}

int KxEdTableInplaceEditor::editCellText(bool typesOver, bool fromKey) {
  if (cellState() & KxDb::kCellContentLocked) return kLocked;
  auto* service = namedService<CVrTableService>(CVrTableService::kName);
  if (!service || hasUnsetSide(range_)) return kDone;
  const int content = firstTextContentIndex(tableId_, range_.topRow, range_.leftColumn);
  service->editCell(tableId_, range_.topRow, range_.leftColumn, fragment_, content, typesOver, fromKey,
                    false);
  return kDone;
}

int KxEdTableInplaceEditor::editCellTextAt(const KxGePoint3d& point) {
  KxDbObjectPointer<KxDbTable> table(tableId_);
  if (!table) return kNotDone;
  int row = -1, column = -1, content = 0;
  KxDbTable::HitItem item = KxDbTable::kHitNone;
  if (!table->hitTest(point, KxGeVector3d::kZAxis, 0, 0, row, column, content, item) ||
      item != KxDbTable::kHitCell) {
    TableCellRange cell;
    if (!pickTableCell(*table, {point}, cell, fragment_)) return kNotDone;
    row = cell.topRow;
    column = cell.leftColumn;
    content = 0;
  }
  const bool isBlock = content < table->numContents(row, column) &&
                       table->contentType(row, column, content) == KxDb::kCellContentBlock;
  table.close();
  const int status = startCellContentEdit(tableId_, row, column, fragment_, content);
  CKxTableMsgFilter* filter = CKxTableMsgFilter::current();
  if (status == kDone && !isBlock && filter) filter->endTableSelection();
  return status;
}
