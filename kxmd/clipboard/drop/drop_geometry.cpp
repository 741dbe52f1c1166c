#include "clipboard/drop/drop_geometry.h"

#include "access/host_access.h"
#include "clipboard/drop/drop_actions.h"
#include "clipboard/drop/drop_menu.h"
#include "clipboard/drop/drop_preview.h"
#include "clipboard/drop/view_monitor.h"
#include "kxcore/coordinates.h"
#include "kxcore/documents.h"
#include "kxcore/frame_services.h"
#include "kxcore/selection_sets.h"

namespace {

DropResult dropOn(KxDbDatabase& drawing, const KxGePoint3d& at, const Drop& drop, bool showsMenu) {
  const CVrDragItem& item = drop.item;
  if (item.kind == CVrDragItem::kObject) dropObject(drawing, item, at);
  if (item.kind == CVrDragItem::kText) dropText(drawing, item, at);
  if (item.kind != CVrDragItem::kDrawing) return {.isDone = item.kind != CVrDragItem::kText};
  DropResult result{.isDone = true};
  int code = drop.code;
  if (showsMenu) result.choice = code = showDropMenu(code == kMoveHere || code == kCopyHere);
  if (code > 0)
    dropOwnObjects(drawing, item, code, at);
  else if (!showsMenu || code != kNothing)
    dropDrawing(drawing, item, code, at);
  if (showsMenu) kxedSSSetFirst(nullptr, nullptr);
  return result;
}

void activate(KxApDocument& document) {
  KxApDocManager* documents = vrDocumentServices();
  if (!documents || documents->currentDocument() == &document) return;
  documents->runInApplicationContext(
      [](void* wanted) {
        kxDocManagerPtr()->activateDocument(static_cast<KxApDocument*>(wanted), false, false);
      },
      &document);
}

KxApDocument* documentOf(HWND window) {
  CVrFrameServices* frame = hostFrameServices();
  return window && frame ? frame->documentOfWindow(window) : nullptr;
}

}  // namespace

void activateDocumentOf(HWND window) {
  if (KxApDocument* document = documentOf(window)) activate(*document);
}

Drop lastDrop(HWND window) {
  const CVrDragManager& manager = *getDragManager();
  Drop drop{.window = window};
  drop.code = manager.dropPlace(drop.pixel);
  for (const auto kind : {CVrDragItem::kDrawing, CVrDragItem::kObject, CVrDragItem::kText})
    if (const CVrDragItem* item = manager.item(kind)) drop.item = *item;
  return drop;
}

DropResult dropGeometry(const Drop& drop, bool showsMenu) {
  KxApDocument* document = documentOf(drop.window);
  if (!document || !document->documentDatabase()) return {};
  KxGeMatrix3d ucsToWorld;
  kxdbUcsMatrix(ucsToWorld, document->documentDatabase());
  const KxGePoint3d at = ucsToWorld * pixelToUcs(drop.window, drop.pixel);
  const DropResult result = dropOn(*document->documentDatabase(), at, drop, showsMenu);
  activate(*document);
  return result;
}

void cmdDropgeom() {
  if (const auto drop = viewMonitor() ? viewMonitor()->takeDrop() : std::nullopt) dropGeometry(*drop, false);
}
