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

DropResult dropOn(KxApDocument& document, const KxGePoint3d& at, int code, bool showsMenu) {
  const CVrDragManager& manager = *getDragManager();
  KxDbDatabase& drawing = *document.documentDatabase();
  if (const CVrDragItem* item = manager.item(CVrDragItem::kDrawing)) {
    DropResult result{.isDone = true};
    if (showsMenu) result.choice = code = showDropMenu(code == kMoveHere || code == kCopyHere);
    if (code > 0)
      dropOwnObjects(drawing, *item, code, at);
    else if (!showsMenu || code != kNothing)
      dropDrawing(drawing, *item, code, at);
    if (showsMenu) kxedSSSetFirst(nullptr, nullptr);
    return result;
  }
  if (const CVrDragItem* item = manager.item(CVrDragItem::kObject)) {
    dropObject(drawing, *item, at);
    return {.isDone = true};
  }
  if (const CVrDragItem* item = manager.item(CVrDragItem::kText)) {
    dropText(drawing, *item, at);
    return {};
  }
  return {.isDone = true};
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

}  // namespace

DropResult dropGeometry(bool showsMenu) {
  const HWND window = viewMonitor() ? viewMonitor()->takeLastDrop() : nullptr;
  CVrFrameServices* frame = hostFrameServices();
  KxApDocument* document = window && frame ? frame->documentOfWindow(window) : nullptr;
  if (!document || !document->documentDatabase() || !getDragManager()) return {};
  POINT pixel{};
  const int code = getDragManager()->dropPlace(pixel);
  KxGeMatrix3d ucsToWorld;
  kxdbUcsMatrix(ucsToWorld, document->documentDatabase());
  const DropResult result = dropOn(*document, ucsToWorld * pixelToUcs(window, pixel), code, showsMenu);
  activate(*document);
  return result;
}

void cmdDropgeom() { dropGeometry(false); }
