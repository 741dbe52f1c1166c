#pragma once

#include <deque>
#include <map>
#include <memory>
#include <optional>

#include "clipboard/drop/drop_geometry.h"
#include "clipboard/drop/view_drop_target.h"
#include "kxcore/documents.h"

// Gives every drawing view a place where things can be dropped.
class CViewMonitor : public KxApDocManagerReactor {
 public:
  CViewMonitor();
  ~CViewMonitor() override;

  void documentCreated(KxApDocument* document) override { attachDropTarget(document); }
  void documentToBeDestroyed(KxApDocument* document) override { detachDropTarget(document); }

  // What was dropped while a command runs comes after it, in its order.
  void keepDrop(Drop drop);
  std::optional<Drop> takeDrop();

 private:
  void attachDropTarget(KxApDocument* document);
  void detachDropTarget(KxApDocument* document);

  std::deque<Drop> waiting_;
  std::map<HWND, std::unique_ptr<CViewDropTarget>> targets_;
};

// The one that there is while the module is loaded.
CViewMonitor* viewMonitor();
void installViewMonitor();
void withdrawViewMonitor();
