#pragma once

#include <optional>

#include "text/view/transient_object.h"

// Around a line of text.
class InplaceTextFrame final : public TransientObject {
 public:
  using TransientObject::TransientObject;

 protected:
  void draw(KxGiViewportDraw& view) override;
};

// Around the space that the text's width gives it.
class InplaceInnerFrame final : public TransientObject {
 public:
  using TransientObject::TransientObject;
  Layer layerKind() const override { return kLineLayer; }

 protected:
  void draw(KxGiViewportDraw& view) override;
};

// An edge that can be dragged.
struct FrameEdge {
  enum Kind { ColumnWidth, TextWidth, Height } kind;
  int column;
};

// Around the columns.
class InplaceFrame final : public TransientObject {
 public:
  using TransientObject::TransientObject;
  Layer layerKind() const override;

  std::optional<FrameEdge> edgeAt(const KxGePoint3d& point) const;

 protected:
  void draw(KxGiViewportDraw& view) override;
};
