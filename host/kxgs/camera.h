#pragma once

#include "kxgs/view.h"

// Where a view looks from and how much it shows.
struct Camera {
  KxGePoint3d position;
  KxGePoint3d target;
  KxGeVector3d up;
  double fieldWidth = 0;
  double fieldHeight = 0;
  bool isPerspective = false;
  KxGsViewLens lens;

  explicit Camera(const KxGsView& view)
      : position(view.position()),
        target(view.target()),
        up(view.upVector()),
        fieldWidth(view.fieldWidth()),
        fieldHeight(view.fieldHeight()),
        isPerspective(view.isPerspective()),
        lens(view.lens()) {}
  void applyTo(KxGsView& view) const {
    view.setView(position, target, up, fieldWidth, fieldHeight,
                 isPerspective ? KxGsView::kPerspective : KxGsView::kParallel);
    view.setLens(lens);
  }
  friend bool operator==(const Camera&, const Camera&) = default;
};
