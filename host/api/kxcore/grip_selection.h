#pragma once

#include "kxbase/array.h"
#include "kxbase/geometry.h"
#include "kxbase/resbuf.h"
#include "kxdb/object_id.h"

// What the user has chosen in a document before any command asks (see kxcore/selection_sets.h), with its
// grips.
class CVrGripSelection {
 public:
  virtual ~CVrGripSelection();
  // While it is switched off it has no grips.
  virtual bool isActive() const = 0;
  virtual void setActive(bool active) = 0;
  // Whether there are grips that can be seen.
  virtual bool isShown() const = 0;
  // Whether the user drags an object by one of them.
  virtual bool isDragged() const = 0;
  // The grip under the cursor, which is at the point; false when there is none.
  virtual bool gripAt(const KxGePoint3d& point, KxGePoint3d& grip) const = 0;

  // Chooses these objects and no others.
  virtual void select(const KxGdsName& set) = 0;
  virtual void select(const KxArray<KxDbObjectId>& ids) = 0;
  // The set stays the host's and isn't to be freed.
  virtual KxGdsName currentSet() = 0;
  // Shows the grips where they are now.
  virtual void refresh(bool redraw) = 0;
};
