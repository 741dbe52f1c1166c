#pragma once

#include "kxgi/draw.h"

// What the drawables of an edit are made of. A box hangs from its upper left corner.
struct ShapeBox {
  KxGePoint3d corner;
  double width = 0;
  double height = 0;

  ShapeBox grownBy(double margin) const {
    return {{corner.x - margin, corner.y + margin, corner.z}, width + 2 * margin, height + 2 * margin};
  }
  bool contains(double x, double y) const;
};

constexpr KxCmEntityColor rgbColor(unsigned value) { return {KxCmEntityColor::kByColor, value}; }
constexpr std::uint16_t kColorByLayer = 256;
constexpr KxCmEntityColor kFrameBrown = rgbColor(0x967D67);

void drawLine(KxGiGeometry& geometry, const KxGePoint3d& from, const KxGePoint3d& to);
void drawBox(KxGiGeometry& geometry, const ShapeBox& box);
void fillBox(KxGiGeometry& geometry, const ShapeBox& box);
