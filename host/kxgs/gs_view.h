#pragma once

#include <vector>

#include "host/kxgs/camera.h"
#include "kxdb/object_id.h"

// A view of the host with the cameras that it had before.
class GsView : public KxGsViewEx {
 public:
  // The camera that the drawing knows of, and those that the user can go back to.
  Camera kept{*this};
  std::vector<Camera> previous;
};

// Whether the view isn't one of a layout's locked viewports.
bool mayChange(const KxGsView& view);

// How many times as wide as high a view is. A viewport of a layout has its size on the paper; the whole
// pixels that it takes on the screen only come near to that.
double proportionsOf(const KxGsView& view);
