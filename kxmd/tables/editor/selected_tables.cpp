/*
 * Finds tables among the objects the user has selected, and selects or moves them. The list of
 * selected tables comes from the grip selection of the current view and is narrowed by filtered,
 * first to tables and then to those selected as a whole. Moving starts from the pickfirst set
 * instead.
 */
#include "tables/editor/selected_tables.h"

#include "access/host_access.h"
#include "access/locked_layer.h"
#include "access/selected_objects.h"
#include "access/variables.h"
#include "kxcore/coordinates.h"
#include "kxcore/documents.h"
#include "kxcore/grip_selection.h"
#include "kxdb/layer.h"
#include "kxdb/open.h"
#include "kxdb/table.h"
#include "tables/cells/service_calls.h"

namespace {

// Null without a current view. Callers have to test for it.
CVrGripSelection* gripSelection() {
  CVrDocContext* context = currentViewContext();
  return context ? context->gripSelection() : nullptr;
}

template <typename Test>
KxArray<KxDbObjectId> filtered(const KxArray<KxDbObjectId>& ids, Test isWanted) {
  KxArray<KxDbObjectId> wanted;
  for (const KxDbObjectId& id : ids)
    if (isWanted(id)) wanted.append(id);
  return wanted;
}

}  // namespace

KxArray<KxDbObjectId> selectedTables() {
  CVrGripSelection* grips = gripSelection();
  if (!grips) return KxArray<KxDbObjectId>();
  // The class is read from the id without opening the object. It must be the table class itself,
  // so objects of derived classes are left out.
  return filtered(objectsOf(grips->currentSet()),
                  [](KxDbObjectId id) { return !id.isErased() && id.objectClass() == KxDbTable::desc(); });
}

KxArray<KxDbObjectId> wholeSelectedTables() {
  return filtered(selectedTables(), [](KxDbObjectId id) {
    const KxDbObjectPointer<KxDbTable> table(id);
    // A table with some of its cells selected doesn't count as whole, nor does one that can't be
    // opened.
    return table && !table->hasSubSelection();
  });
}

void reselectWithoutHighlight(KxDbObjectId tableId) {
  CVrGripSelection* grips = tableId.isNull() ? nullptr : gripSelection();
  if (!grips || !grips->isActive()) return;
  // Covers the selection below, so the table gets its grips without being highlighted.
  const TemporaryVariable highlight(L"HIGHLIGHT", 0);
  grips->select(KxArray<KxDbObjectId>{tableId});
}

void nudgeSelectedTables(const KxGeVector3d& pixels) {
  KxArray<KxDbObjectId> tables;
  collectPickfirstTables(tables);
  // The matrix turns a step in pixels into one in the drawing. A vector takes its scale and
  // rotation but not its shift: at half a unit per pixel, 10 pixels become 5 units.
  moveTables(filtered(tables, [](KxDbObjectId id) { return !isOnLockedLayer(id); }),
             vrtfScreen2World(nullptr, nullptr) * pixels);
}

bool isGripAt(const KxGePoint3d& point) {
  const CVrGripSelection* grips = gripSelection();
  KxGePoint3d grip;
  // Without a grip selection to ask, the answer is true.
  return !grips || grips->gripAt(point, grip);
}

bool isOnHiddenLayer(KxDbObjectId id) {
  const KxDbObjectPointer<KxDbEntity> entity(id);
  // An entity that can't be opened leads to a null layer id, and so to false. The test is for
  // layers that are off; whether they are frozen isn't asked.
  const KxDbObjectPointer<KxDbLayerTableRecord> layer(entity ? entity->layerId() : KxDbObjectId());
  return layer && layer->isOff();
}
