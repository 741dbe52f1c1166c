#pragma once

#include "text/model/location.h"
#include "text/view/transient_object.h"
#include "win/types.h"

// Blinks where the user types, and shows where dragged text would go.
class InplaceCaret final : public TransientObject {
 public:
  explicit InplaceCaret(InplaceSession& session);
  ~InplaceCaret() override;

  Layer layerKind() const override { return kCaretLayer; }

  TextEditorLocation dropLocation;

 protected:
  void draw(KxGiViewportDraw& view) override;

 private:
  // How far a caret one unit high leans to the right.
  double slantAt(const TextEditorLocation& location) const;

  const HWND frame_;
};

// Null in an edit without one.
InplaceCaret* caretOf(const InplaceSession& session);
