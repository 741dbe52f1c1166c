#pragma once

#include "text/view/transient_object.h"

class TextEditorLine;
struct ShapeBox;

// Marks the selected text.
class InplaceSelection final : public TransientObject {
 public:
  using TransientObject::TransientObject;
  Layer layerKind() const override { return kCaretLayer; }

  bool isTranslucent = false;  // where the view draws it over the text

 protected:
  void draw(KxGiViewportDraw& view) override;

 private:
  ShapeBox lineBand(const TextEditorLine& line, int from, int to) const;
};
