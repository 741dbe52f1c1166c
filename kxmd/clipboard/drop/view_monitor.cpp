#include "clipboard/drop/view_monitor.h"

#include "access/host_access.h"
#include "access/host_view.h"

namespace {

std::unique_ptr<CViewMonitor> monitor;

HWND windowOf(KxApDocument& document) {
  CVrInputCenter* view = drawingViewOf(document.documentViewContextOf());
  return view ? view->viewWindow() : nullptr;
}

}  // namespace

CViewMonitor* viewMonitor() { return monitor.get(); }
void installViewMonitor() { monitor = std::make_unique<CViewMonitor>(); }
void withdrawViewMonitor() { monitor.reset(); }

// Drawings can be open already.
CViewMonitor::CViewMonitor() {
  KxApDocManager* documents = kxDocManagerPtr();
  if (!documents) return;
  documents->addReactor(this);
  for (const auto open = documents->documentIterator(); !open->done(); open->next())
    attachDropTarget(open->document());
}

CViewMonitor::~CViewMonitor() {
  if (KxApDocManager* documents = kxDocManagerPtr()) documents->removeReactor(this);
}

void CViewMonitor::attachDropTarget(KxApDocument* document) {
  const HWND window = windowOf(*document);
  if (window && getDragManager() && !targets_.contains(window))
    targets_[window] = std::make_unique<CViewDropTarget>(window);
}

void CViewMonitor::detachDropTarget(KxApDocument* document) {
  const HWND window = windowOf(*document);
  targets_.erase(window);
  if (lastDrop_ == window) lastDrop_ = nullptr;
}
