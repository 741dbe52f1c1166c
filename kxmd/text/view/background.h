#pragma once

#include "text/view/transient_object.h"

// Hides the drawing behind the text.
class InplaceBackground final : public TransientObject {
 public:
  explicit InplaceBackground(InplaceSession& session);

  // The measured value in a dimension's text, once.
  void highlightPlaceholder(KxGiViewportDraw& view) const;

 protected:
  void draw(KxGiViewportDraw& view) override;

 private:
  bool isNeeded() const;

  KxCmEntityColor color_;
};

// The area that the text itself fills, as the finished one will show it.
class InplaceMtextBackground final : public TransientObject {
 public:
  using TransientObject::TransientObject;

 protected:
  void subViewportDraw(KxGiViewportDraw* view) override;
};
