#include "clipboard/drop/view_monitor.h"

#include "access/host_access.h"
#include "access/host_view.h"
#include "kxcore/command_line.h"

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
  std::erase_if(waiting_, [&](const Drop& drop) { return drop.window == window; });
}

// Without a command nothing else can wait: it was broken off with the one that ran.
void CViewMonitor::keepDrop(Drop drop) {
  CVrDocContext* context = documentViewContext();
  const CVrCommandLine* commandLine = context ? context->commandLineOf() : nullptr;
  if (commandLine && !commandLine->isCommandActive()) waiting_.clear();
  waiting_.push_back(std::move(drop));
}

std::optional<Drop> CViewMonitor::takeDrop() {
  if (waiting_.empty()) return std::nullopt;
  Drop drop = std::move(waiting_.front());
  waiting_.pop_front();
  return drop;
}
