/*
 * Declares the drawable that marks the selection, one band for each line it covers.
 */
#pragma once

#include "text/view/transient_object.h"

class TextEditorLine;
struct ShapeBox;

// Marks the selected text.
class InplaceSelection final : public TransientObject {
 public:
  explicit InplaceSelection(InplaceSession& session);
  Layer layerKind() const override { return kCaretLayer; }

 protected:
  void draw(KxGiViewportDraw& view) override;

 private:
  const bool isTranslucent_;

  // Takes the fragments from the first index up to, but not including, the second.
  ShapeBox lineBand(const TextEditorLine& line, int from, int to) const;
};
