#pragma once

#include <optional>

#include "kxbase/geometry.h"
#include "text/editor/followed_view.h"
#include "win/types.h"

class InplaceSession;

// Where the edited text is shown: in its place, or turned to the user and brought to a readable size where it
// couldn't be read there. Also follows the caret with the view.
class InplaceDisplay {
 public:
  explicit InplaceDisplay(InplaceSession& session) : session_(session) {}

  // --- from the text's own coordinates to pixels of the drawing view, and back
  // The origin for a pixel at which the text's plane isn't seen.
  KxGePoint3d screenToText(int x, int y) const;
  // The same point as the text is shown in the world.
  KxGePoint3d screenToWorld(int x, int y) const;
  std::optional<POINT> textToScreen(const KxGePoint3d& point) const;
  // The point under a pixel in the plane at a height z of other coordinates; none where it isn't seen.
  static std::optional<KxGePoint3d> pointUnder(int x, int y, const KxGeMatrix3d& toWorld, double z);

  // --- where the text is shown
  void updateDisplayTransform();
  // From where the text lies in the drawing.
  const KxGeMatrix3d& displayTransform() const { return displayTransform_; }
  // The same for another text of this kind, which is turned about a point of its own.
  KxGeMatrix3d displayTransformAbout(const KxGePoint3d& point) const;
  // Another text is edited now.
  void switchText();
  // By how much the text is shown larger than it is.
  double magnification() const { return magnification_; }
  bool isIdentity() const { return displayTransform_ == KxGeMatrix3d::kIdentity; }

  // --- the caret
  void placeInitialCaret(bool selectAll);
  // In the text's own coordinates.
  KxGePoint3d caretPoint() const;
  void followCaret();

 private:
  std::optional<KxGeMatrix3d> textToPixels() const;
  // The height of the text's letters in pixels where it lies.
  double heightInPixels() const;
  bool isReadableInPlace() const;
  bool isUpright() const;
  KxGePoint3d turningPoint() const;
  KxGeMatrix3d turnedToUser() const;
  KxGeMatrix3d bringingCaretIntoView(const KxGeMatrix3d& shown) const;
  bool isAllSelectedInView(const RECT& view) const;

  InplaceSession& session_;
  FollowedView followedView_;
  KxGeMatrix3d displayTransform_;
  KxGeMatrix3d faceTransform_;    // turns the text and brings it to its size
  KxGeMatrix3d followTransform_;  // brings the caret into view
  double magnification_ = 1;
};
