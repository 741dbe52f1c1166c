#pragma once

#include "kxbase/geometry.h"

// By whole pixels, to the right and down.
void moveShownDrawing(int dx, int dy);

// The drawing view while it follows the caret. At the end it goes back to where it was, unless the user has
// changed it meanwhile.
class FollowedView {
 public:
  FollowedView();
  ~FollowedView();
  FollowedView(const FollowedView&) = delete;
  FollowedView& operator=(const FollowedView&) = delete;

  void pan(int dx, int dy);

 private:
  bool isAsLeft() const;

  KxGePoint3d start_;
  KxGePoint3d last_;  // after the last pan
  KxGePoint2d size_;
  bool isOurs_ = false;  // moved by the editor alone
};
