#pragma once

#include <optional>
#include <set>

#include "kxbase/resbuf.h"
#include "kxdb/entity.h"

// Whether the user works on the paper of a layout.
bool isOnPaper(const KxDbDatabase& database);

// The viewports of the paper that the user works on, and what they are cut along. Without these there is
// nothing to see on it.
class PaperFrames {
 public:
  // None in the model.
  explicit PaperFrames(const KxDbDatabase& database);

  bool isViewportOrClipBoundary(const KxDbEntity& entity) const;

 private:
  std::set<KxDbObjectId> outlines_;
};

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
  std::optional<PaperFrames> frames_;  // on the paper
};
