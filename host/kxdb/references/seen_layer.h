#pragma once

#include "kxdb/entity.h"

class KxDbBlockReference;
class KxDbBlockTableRecord;

// The layer by which the user sees an entity: what lies on layer 0 in a block is seen as the reference that
// shows it, and so is what is edited in its place.
KxDbObjectId seenLayer(const KxDbEntity& entity);

// Whether its layer lets an entity be seen. A reference goes as a whole with a layer that is frozen, and with
// one that is only off when none of its parts lies on another that can be seen.
bool isSeenByLayer(const KxDbEntity& entity);

// While it lives, what lies on layer 0 of some contents is seen on the layer of the reference that shows
// them.
class SeenThrough {
 public:
  SeenThrough(const KxDbBlockReference& reference, const KxDbBlockTableRecord* contents);
  ~SeenThrough();
  SeenThrough(const SeenThrough&) = delete;
  SeenThrough& operator=(const SeenThrough&) = delete;
};
