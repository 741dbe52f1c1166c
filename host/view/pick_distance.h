#pragma once

#include "host/kxgi/picture.h"
#include "kxdb/curves.h"

// How far things lie from a point that the user meant, in pixels: as he sees them, or in space.
class PickDistance {
 public:
  enum class Along { View, Space };
  // Of what lies beyond the reach it is only said that it does.
  PickDistance(const KxGsView& view, const KxGePoint3d& point, Along along, double reach);

  double to(const KxGePoint3d& place) const { return awayOf(place).length(); }
  double to(const Picture::Element& element) const;
  // By the curve, beside which the lines lie that it is drawn with.
  double to(const KxDbCurvePiece& piece, const KxGeMatrix3d& toWorld) const;

 private:
  struct Stretch;
  KxGeVector3d awayOf(const KxGePoint3d& world) const;
  void addBends(const Stretch& stretch, std::vector<KxGePoint3d>& points) const;

  const KxGeMatrix3d toDevice_;
  const KxGePoint3d point_;
  const Along along_;
  const double reach_;
  double inUnit_ = 0;  // pixels, where the point lies
};
