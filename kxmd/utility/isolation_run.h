#pragma once

#include "kxbase/resbuf.h"
#include "kxdb/entity.h"

// Hides and shows objects for one command. Persistent hiding is saved with the drawing.
class IsolationRun {
 public:
  explicit IsolationRun(KxDbDatabase* database);

  // Answers how many objects were hidden.
  int hideSelection(const KxGdsName& set);
  int unisolateAll();

 private:
  bool hideEntity(KxDbEntity& entity);
  bool isSeenByLayer(const KxDbEntity& entity) const;
  bool remember(const KxArray<KxDbObjectId>& hidden) const;
  int showRemembered() const;
  int showIsolated() const;

  KxDbDatabase* database_;
  int persistent_ = 0;
};

// Whether the user works on the paper of a layout.
bool isOnPaper(const KxDbDatabase& database);
// Without these there is nothing to see on the paper.
bool isViewportOrClipBoundary(const KxDbEntity& entity);
