#pragma once

#include "kxdb/object_id.h"

class KxDbDatabase;

// Whether a layer is frozen in the viewport that is looked through now.
bool isFrozenInView(KxDbObjectId layer);

// While it lives, layers that are frozen in a viewport aren't seen.
class ViewedThrough {
 public:
  explicit ViewedThrough(KxDbObjectId viewport);
  // The viewport, or the paper, of a layout in which the user works.
  explicit ViewedThrough(const KxDbDatabase& drawing);
  ~ViewedThrough();
  ViewedThrough(const ViewedThrough&) = delete;
  ViewedThrough& operator=(const ViewedThrough&) = delete;

 private:
  const KxDbObjectId before_;
};
