#pragma once

#include "kxbase/array.h"
#include "kxbase/geometry.h"

class KxDbViewport;

// A view that isn't on the screen, set up as a viewport of a layout.
class KxGsBaseVectorizeView {
 public:
  explicit KxGsBaseVectorizeView(const KxDbViewport& viewport);

  // From the model to the paper; false when the viewport shows nothing.
  bool getModelToPaper(KxGeMatrix3d& transform) const;

  // Along which the viewport is cut, on the paper.
  const KxArray<KxArray<KxGePoint3d>>& clipLoops() const { return clipLoops_; }

 private:
  KxGeMatrix3d modelToPaper_;
  KxArray<KxArray<KxGePoint3d>> clipLoops_;
  bool isValid_ = false;
};
