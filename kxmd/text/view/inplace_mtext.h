#pragma once

#include "text/view/transient_object.h"

// The text under edit as the drawing would show it.
class InplaceMtext final : public TransientObject {
 public:
  using TransientObject::TransientObject;

 protected:
  void subViewportDraw(KxGiViewportDraw* view) override;
};
