#pragma once

#include "kxbase/geometry.h"

class KxDbText;

// While a line of text is edited, one in a vertical style is brought into the middle of the view when it
// reaches over its edge, and one that stands on its head is turned round.
class TextInView {
 public:
  explicit TextInView(KxDbText& text);
  ~TextInView();
  TextInView(const TextInView&) = delete;
  TextInView& operator=(const TextInView&) = delete;

 private:
  void panBy(int x, int y);

  KxDbText& text_;
  const double rotation_;
  bool isTurned_ = false;
  KxGePoint3d start_;    // the view's target before the pan
  KxGePoint3d present_;  // and after it
};
