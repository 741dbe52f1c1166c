/*
 * Makes the fill of a hatch current, on top of the general settings from the base class: either
 * its gradient or its pattern with scale and angle.
 */
#include "maintenance/add_selected/hatch_property.h"

#include "access/user_plane.h"
#include "access/variables.h"
#include "kxdb/hatch.h"

void CDbHatchProperty::applyGradient(const KxDbHatch& hatch, KxDbDatabase& database) {
  const bool hasOneColor = hatch.getGradientOneColorMode();
  gradientColorState_.set(database, hasOneColor);
  const KxArray<KxCmColor> colors = hatch.getGradientColors();
  if (colors.length() >= 1) gradientColor1_.set(database, colors[0]);
  if (colors.length() >= 2 && !hasOneColor) gradientColor2_.set(database, colors[1]);
  // Asks the variable, not the hatch, so the state must have been written above. With two colours
  // the tint stays as it was.
  if (integerVariable(L"GFCLRSTATE") == 1) gradientTint_.set(database, hatch.getShadeTintValue());
}

bool CDbHatchProperty::apply(const KxDbEntity* entity, KxDbDatabase* database) {
  // Its answer is not needed, as the next line tests for null itself. An entity of another kind
  // still passes on its general settings.
  CDbEntProperty::apply(entity, database);
  if (!database || !entity || !entity->isKindOf(KxDbHatch::desc())) return false;
  const auto& hatch = static_cast<const KxDbHatch&>(*entity);
  if (hatch.isGradient()) {
    applyGradient(hatch, *database);
    return true;
  }
  patternName_.set(*database, hatch.patternName());
  patternScale_.set(*database, hatch.patternScale());
  patternAngle_.set(*database, seenAngle(hatch.normal(), hatch.patternAngle()));
  return true;
}
