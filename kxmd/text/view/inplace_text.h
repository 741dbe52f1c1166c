#pragma once

#include "text/view/transient_object.h"

// The other texts that the user types one after the other.
class InplaceText final : public TransientObject {
 public:
  using TransientObject::TransientObject;

 protected:
  void subViewportDraw(KxGiViewportDraw* view) override;
};
