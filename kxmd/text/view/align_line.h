#pragma once

#include "text/view/transient_object.h"

// Runs down the column from an indent or a tab stop that is being dragged.
class InplaceAlignLine final : public TransientObject {
 public:
  enum Kind { FirstIndent, LeftIndent, RightIndent, TabStop };

  explicit InplaceAlignLine(InplaceSession& owner) : TransientObject(owner) { visible = false; }
  Layer layerKind() const override { return kLineLayer; }

  void show(Kind kind) {
    kind_ = kind;
    visible = true;
  }

  double tabPosition = 0;

 protected:
  void draw(KxGiViewportDraw& view) override;

 private:
  double position() const;

  Kind kind_ = FirstIndent;
};
