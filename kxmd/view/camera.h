#pragma once

#include "kxgs/view.h"

// From where, where to and how far a view looks.
struct ViewCamera {
  ViewCamera() = default;
  explicit ViewCamera(const KxGsView& view);

  void applyTo(KxGsView& view) const;
  bool isOf(const KxGsView& view) const;

  KxGePoint3d position;
  KxGePoint3d target;
  KxGeVector3d up;
  double fieldWidth = 0;
  double fieldHeight = 0;
  KxGsView::Projection projection = KxGsView::kParallel;
};

KxGsView::Projection projectionOf(const KxGsView& view);
