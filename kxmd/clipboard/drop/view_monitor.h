#pragma once

#include <map>
#include <memory>
#include <utility>

#include "clipboard/drop/view_drop_target.h"
#include "kxcore/documents.h"

// Gives every drawing view a place where things can be dropped.
class CViewMonitor : public KxApDocManagerReactor {
 public:
  CViewMonitor();
  ~CViewMonitor() override;

  void documentCreated(KxApDocument* document) override { attachDropTarget(document); }
  void documentToBeDestroyed(KxApDocument* document) override { detachDropTarget(document); }

  // The view on which something was dropped that still has to be carried out.
  void setLastDrop(HWND window) { lastDrop_ = window; }
  HWND takeLastDrop() { return std::exchange(lastDrop_, nullptr); }

 private:
  void attachDropTarget(KxApDocument* document);
  void detachDropTarget(KxApDocument* document);

  HWND lastDrop_ = nullptr;
  std::map<HWND, std::unique_ptr<CViewDropTarget>> targets_;
};

// The one that there is while the module is loaded.
CViewMonitor* viewMonitor();
void installViewMonitor();
void withdrawViewMonitor();
