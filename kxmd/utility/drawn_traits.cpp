#include "utility/drawn_traits.h"

#include "kxdb/entity.h"

void DrawnTraits::applyTo(KxDbEntity& entity) const {
  KxCmColor own;
  own.setRGBM(color.getRGBM());
  entity.setColor(own);
  entity.setLayer(layer);
  entity.setLinetype(lineType);
  entity.setLinetypeScale(lineTypeScale);
  entity.setLineWeight(lineWeight);
  entity.setPlotStyleName(plotStyle);
  entity.setMaterial(material);
}
