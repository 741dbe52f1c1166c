#pragma once

#include "kxdb/mtext.h"
#include "text/view/transient_object.h"

// As the drawing would show it, seen through a transformation.
void drawText(const InplaceSession& session, KxGiViewportDraw& view, KxDbMText& text,
              const KxGeMatrix3d& transform);

// The text under edit.
class InplaceMtext final : public TransientObject {
 public:
  using TransientObject::TransientObject;

 protected:
  void subViewportDraw(KxGiViewportDraw* view) override;
};
