#pragma once

#include "kxbase/geometry.h"

// The grips of what is selected in a view.
class CVrGripSelection {
 public:
  virtual ~CVrGripSelection();
  virtual bool isActive() const = 0;
  // Whether there are grips that can be seen.
  virtual bool isShown() const = 0;
  // The grip under the cursor, which is at the point; false when there is none.
  virtual bool gripAt(const KxGePoint3d& point, KxGePoint3d& grip) const = 0;
};
