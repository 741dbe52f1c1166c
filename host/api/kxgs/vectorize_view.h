#pragma once

#include "kxbase/geometry.h"

class KxDbViewport;

// A view that isn't on the screen, set up as a viewport of a layout.
class KxGsBaseVectorizeView {
 public:
  explicit KxGsBaseVectorizeView(const KxDbViewport& viewport);

  // From the model to the paper; false when the viewport shows nothing.
  bool getModelToPaper(KxGeMatrix3d& transform) const;

 private:
  KxGeMatrix3d modelToPaper_;
  bool isValid_ = false;
};
