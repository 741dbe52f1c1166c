/*
 * Adds to the general settings those for the fill of a hatch; they register in the inherited
 * settings_, so the base class saves and restores them.
 */
#pragma once

#include "maintenance/add_selected/ent_property.h"

class KxDbHatch;

class CDbHatchProperty : public CDbEntProperty {
 public:
  bool apply(const KxDbEntity* entity, KxDbDatabase* database) override;

 private:
  void applyGradient(const KxDbHatch& hatch, KxDbDatabase& database);

  VariableSetting<KxString> patternName_{settings_, L"HPNAME"};
  VariableSetting<double> patternScale_{settings_, L"HPSCALE"};
  VariableSetting<double> patternAngle_{settings_, L"HPANG"};
  VariableSetting<double> gradientTint_{settings_, L"GFCLRLUM"};
  VariableSetting<int> gradientColorState_{settings_, L"GFCLRSTATE"};  // 1 for one colour
  ColorSetting gradientColor1_{settings_, L"GFCLR1"};
  // Written for a gradient of two colours; with one it keeps its value.
  ColorSetting gradientColor2_{settings_, L"GFCLR2"};
};
