/*
 * Answers questions about viewports, layouts and render modes for the rest of the host. The
 * methods look up the object concerned, be it a document's views, a table record or a layout, and
 * hand the request on to it. The two kinds of object that carry a render mode are told apart by
 * casts.
 */
#include "host/host.h"
#include "host/kxcore/documents.h"
#include "host/kxcore/general_services.h"
#include "host/kxdb/layouts.h"
#include "host/view/drawing_view.h"
#include "host/view/new_viewport.h"
#include "kxdb/block.h"
#include "kxdb/layout.h"
#include "kxdb/view_records.h"
#include "kxdb/viewport.h"
#include "platform/machine/call_log.h"
#include "platform/machine/machine.h"

KxDbObjectId GeneralServices::currentViewport(const KxDbDatabase* database) const {
  const Document* document = Host::current().documents.find(database);
  // A drawing open in a document answers from its live views; any other one from its current
  // viewport table record.
  return document ? document->view.surface.views.currentId() : kxdbGetCurVportTableRecordId(database);
}

KxDbObjectId GeneralServices::activeRecord(const KxDbViewportTable* table) const {
  return table ? kxdbGetCurVportTableRecordId(table->database()) : KxDbObjectId();
}

Kstx::ErrorStatus GeneralServices::setActiveRecord(KxDbViewportTable* table, KxDbObjectId record) {
  return table ? table->setActiveRecord(record) : Kstx::eNullPtr;
}

KxDbObjectId GeneralServices::currentLayout(const KxDbDatabase* database) const {
  const KxDbLayout* layout = database ? layoutOf(*database) : nullptr;
  return layout ? layout->objectId() : KxDbObjectId();
}

KxArray<KxDbObjectId> GeneralServices::viewportsBeside(const KxDbEntity* entity) const {
  KxArray<KxDbObjectId> viewports;
  // The entity's owner has to be a block; otherwise the list stays empty. The entity is itself in
  // the list if it is a viewport.
  const auto* block = entity ? liveObject<KxDbBlockTableRecord>(entity->ownerId()) : nullptr;
  if (block)
    for (const KxDbObjectId& id : block->entityIds())
      if (liveObject<KxDbViewport>(id)) viewports.append(id);
  return viewports;
}

int GeneralServices::renderMode(const KxDbObject* viewport) const {
  if (const auto* record = dynamic_cast<const KxDbAbstractViewTableRecord*>(viewport))
    return record->renderMode();
  const auto* inLayout = dynamic_cast<const KxDbViewport*>(viewport);
  // Null or an object of another kind gives 0, the same answer as a viewport whose mode is 0.
  return inLayout ? inLayout->renderMode() : 0;
}

Kstx::ErrorStatus GeneralServices::setRenderMode(KxDbObject* viewport, int mode) {
  if (auto* record = dynamic_cast<KxDbAbstractViewTableRecord*>(viewport)) return record->setRenderMode(mode);
  auto* inLayout = dynamic_cast<KxDbViewport*>(viewport);
  // Here, unlike in renderMode, null or a wrong kind is reported as an error.
  return inLayout ? inLayout->setRenderMode(mode) : Kstx::eNotThatKindOfClass;
}

void GeneralServices::prepareFor3D(KxDbViewportTableRecord* record) {
  // Leaves only an entry in the call log; the record must not be null, as its number is read.
  Machine::current().calls.add(L"prepareFor3D", L"%d", record->number());
}

void GeneralServices::setUpView(KxDbViewport* viewport) {
  if (viewport) showModelIn(*viewport);
}
