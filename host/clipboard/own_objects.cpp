/*
 * Writes the chosen objects to a temporary drawing of their own. wblock takes them into a new
 * database, they are turned from world to user coordinates, and the file goes to a path from the
 * clip manager. The path is empty when nothing is chosen or when wblock or the writing fails.
 */
#include "host/clipboard/own_objects.h"

#include <memory>

#include "host/clipboard/clip_manager.h"
#include "host/host.h"
#include "host/kxcore/choice.h"
#include "host/kxcore/document_context.h"
#include "host/kxcore/documents.h"
#include "host/kxdb/drawing_order.h"
#include "host/kxdb/drawings.h"
#include "host/kxdb/file/drawing_file.h"
#include "kxcore/coordinates.h"
#include "kxdb/block.h"

KxString writeChosenObjects(const KxGePoint3d& basePoint) {
  const Document* document = Host::current().documents.current();
  if (!document) return {};
  KxArray<KxDbObjectId> chosen;
  for (const KxDbObjectId& id : document->context.choice.forCommand()) chosen.append(id);
  KxDbDatabase* made = nullptr;
  if (chosen.isEmpty() || document->database->wblock(made, inDrawingOrder(chosen), basePoint) != Kstx::eOk)
    return {};
  const std::unique_ptr<KxDbDatabase> drawing(made);
  const LockedLayersOpen inside;
  KxGeMatrix3d ucsToWorld;
  kxdbUcsMatrix(ucsToWorld, document->database.get());
  const KxDbObjectPointer<KxDbBlockTableRecord> space(drawing->modelSpaceId());
  for (const KxDbObjectId& id : space->entityIds())
    KxDbObjectPointer<KxDbEntity>(id, KxDb::kForWrite)->transformBy(ucsToWorld.inverse());
  const KxString path = Host::current().part<HostClipManager>().newDrawingPath();
  return writeDrawing(*drawing, path.view()) == Kstx::eOk ? path : KxString();
}
