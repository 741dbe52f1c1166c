/*
 * Hands tables and cells to the host's table service, and finds and moves chosen tables. Both ways
 * into the service first open the table for writing, which shows whether it can be changed, and
 * close it again before the service works on it by its id.
 */
#include "tables/cells/service_calls.h"

#include "access/owned.h"
#include "access/selected_objects.h"
#include "kxbase/status.h"
#include "kxcore/table_service.h"
#include "kxdb/table.h"

namespace {

CVrTableService* tableService() {
  CVrSystem* system = CVrSystem::instance();
  CVrNamedObjects* objects = system ? system->vrNamedObjects() : nullptr;
  return objects ? static_cast<CVrTableService*>(objects->get(CVrTableService::kName)) : nullptr;
}

}  // namespace

void callTableService(KxDbObjectId tableId, int operation) {
  CVrTableService* service = tableService();
  // Without a service the null id makes opening fail, so the one test below covers both cases.
  KxDbObjectPointer<KxDbTable> table(service ? tableId : KxDbObjectId(), KxDb::kForWrite);
  if (!table) return;
  const KxCellRange all{0, 0, table->numRows(), table->numColumns()};
  table.close();
  service->runOperation(tableId, all, -1, operation);
}

int startCellContentEdit(KxDbObjectId tableId, int row, int column, int fragment, int content) {
  KxDbObjectPointer<KxDbTable> table(tableId, KxDb::kForWrite);
  if (!table) return table.status();
  const KxDb::CellState state = table->cellState(row, column);
  table.close();
  if (state & KxDb::kCellContentLocked) return kCellIsLocked;
  if (CVrTableService* service = tableService())
    service->editCell(tableId, row, column, fragment, content, false, false, false);
  return Kstx::eOk;
}

void collectPickfirstTables(KxArray<KxDbObjectId>& tables) {
  tables.removeAll();
  const ResultBuffers filter(kxutBuildList(-4, L"<or", 0, KxDbTable::desc()->dxfName(), -4, L"or>"));
  SelectionSet chosen;
  if (kxedSSGet(L"_I", nullptr, nullptr, filter.get(), chosen.name) != RTNORM) return;
  for (const KxDbObjectId& id : objectsOf(chosen.name))
    if (!tables.contains(id)) tables.append(id);
}

void moveTables(const KxArray<KxDbObjectId>& tables, const KxGeVector3d& displacement) {
  for (const KxDbObjectId& id : tables) {
    // A table that can't be opened for writing stays where it is.
    const KxDbObjectPointer<KxDbTable> table(id, KxDb::kForWrite);
    if (table) table->transformBy(KxGeMatrix3d::translation(displacement));
  }
}

// The added zero counts in the length: two letters of one byte each give three bytes, while an
// empty or null text gives none.
std::string wideToMultiByte(const wchar_t* text) {
  return text && *text ? text::toAnsi(text) + '\0' : std::string();
}
