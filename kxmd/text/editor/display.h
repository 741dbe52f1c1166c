#pragma once

#include <optional>

#include "kxbase/geometry.h"
#include "kxbase/string.h"
#include "kxdb/color.h"
#include "win/types.h"

class InplaceSession;

// Where the edited text is shown: in its place, or turned to the user and enlarged where it couldn't be read
// there. Also follows the caret with the view, and takes the view back at the end.
class InplaceDisplay {
 public:
  explicit InplaceDisplay(InplaceSession& session) : session_(session) {}

  // --- from the text's own coordinates to pixels of the drawing view, and back
  KxGePoint3d screenToText(int x, int y) const;
  std::optional<POINT> textToScreen(const KxGePoint3d& point) const;

  // --- where the text is shown
  void updateDisplayTransform();
  // From where the text lies in the drawing.
  const KxGeMatrix3d& displayTransform() const { return displayTransform_; }
  bool isIdentity() const { return displayTransform_ == KxGeMatrix3d::kIdentity; }

  // --- the caret
  void placeInitialCaret(bool selectAll);
  // In the text's own coordinates.
  KxGePoint3d caretPoint() const;
  void followCaret();

 private:
  InplaceSession& session_;
  KxGeMatrix3d displayTransform_;
};
