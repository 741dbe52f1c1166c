/*
 * Takes a snapshot of a view's camera, which can be compared with another or applied to a view.
 */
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
    // setView() doesn't take the lens, so it needs a call of its own.
    view.setLens(lens);
  }
  // Whether nobody could tell their pictures apart.
  bool looksLike(const Camera& other) const {
    constexpr double kUnseen = 1e-9;  // in proportion to what the view shows
    // The second part allows for rounding far from the origin: height 100 and a target 1e9 away
    // give 1e-7 + 1e-6. The margin follows this camera, not the other.
    const double near = kUnseen * fieldHeight + 1e-15 * target.asVector().length();
    return position.distanceTo(other.position) <= near && target.distanceTo(other.target) <= near &&
           (up - other.up).length() <= kUnseen && std::abs(fieldHeight - other.fieldHeight) <= near &&
           std::abs(fieldWidth - other.fieldWidth) <= near && isPerspective == other.isPerspective &&
           lens == other.lens;
  }
  // Exact, unlike looksLike(): the slightest rounding makes two cameras differ.
  friend bool operator==(const Camera&, const Camera&) = default;
};
