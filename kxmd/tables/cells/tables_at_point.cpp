/*
 * Finds the tables within a few pixels of a point and puts them in drawing order, undermost first.
 * Questions about a single table are then answered from the ends of that list.
 */
#include <algorithm>

#include "access/current_document.h"
#include "kxcore/table_picking.h"
#include "kxdb/block.h"
#include "kxdb/database.h"
#include "tables/cells/cell_queries.h"

namespace {

KxArray<KxDbObjectId> tablesAt(const KxGePoint3d& point) {
  constexpr double kNear = 5;  // in pixels
  KxArray<KxDbObjectId> tables;
  kstxQuickSelectTables(0, {point}, tables, kNear, 1);
  return tables;
}

// From the undermost on; as they were made when the space can't tell.
void sortByDrawOrder(KxArray<KxDbObjectId>& tables) {
  if (tables.length() < 2) return;
  const KxDbDatabase* drawing = currentDrawing();
  const KxDbObjectPointer<KxDbBlockTableRecord> space(drawing ? drawing->currentSpaceId() : KxDbObjectId());
  const KxArray<KxDbObjectId> order = space ? space->entityIds() : KxArray<KxDbObjectId>();
  std::sort(tables.begin(), tables.end(), [&](const KxDbObjectId& a, const KxDbObjectId& b) {
    return space ? order.find(a) < order.find(b) : a.handle() < b.handle();
  });
}

}  // namespace

KxArray<KxDbObjectId> tablesNear(const KxGePoint3d& point) {
  KxArray<KxDbObjectId> tables = tablesAt(point);
  sortByDrawOrder(tables);
  return tables;
}

bool isTableFirstAtPoint(const KxGePoint3d& point, KxDbObjectId tableId) {
  if (!tableId.isValid()) return true;
  KxArray<KxDbObjectId> tables = tablesAt(point);
  if (tables.length() < 2) return true;
  sortByDrawOrder(tables);
  // The topmost table is the last. Fewer than two tables leave no order to decide, so they were
  // answered with yes before.
  return tables.last() == tableId;
}

bool isTableFirstAmongAtPoint(const KxGePoint3d& point, KxDbObjectId tableId) {
  KxArray<KxDbObjectId> tables = tablesAt(point);
  if (!tableId.isValid() || tables.isEmpty()) return true;
  // The table needn't lie at the point itself. If it does, it is now in the list twice, side by
  // side, which doesn't change which table is undermost.
  tables.append(tableId);
  sortByDrawOrder(tables);
  return tables.first() == tableId;
}
