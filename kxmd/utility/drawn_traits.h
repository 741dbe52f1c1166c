#pragma once

#include "kxgi/simplifier.h"

class KxDbEntity;

// How a piece of a text is drawn.
struct DrawnTraits {
  explicit DrawnTraits(const KxGiBaseVectorizer& drawing)
      : color(drawing.trueColor()),
        layer(drawing.layerId()),
        lineType(drawing.lineTypeId()),
        lineTypeScale(drawing.lineTypeScale()),
        lineWeight(drawing.lineWeight()),
        plotStyle(drawing.getPlotStyleNameId()),
        material(drawing.materialId()),
        thickness(drawing.thickness()) {}

  void applyTo(KxDbEntity& entity) const;
  friend bool operator==(const DrawnTraits&, const DrawnTraits&) = default;

  KxCmEntityColor color;
  KxDbObjectId layer, lineType;
  double lineTypeScale;
  int lineWeight;
  KxDbObjectId plotStyle, material;
  double thickness;
};
