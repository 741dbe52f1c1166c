#pragma once

#include "maintenance/add_selected/ent_property.h"

class KxDbHatch;

class CDbHatchProperty : public CDbEntProperty {
 public:
  bool apply(const KxDbEntity* entity, KxDbDatabase* database) override;
  bool save(KxDbDatabase* database) override;
  bool restore(KxDbDatabase* database) override;

 private:
  void applyGradient(const KxDbHatch& hatch, KxDbDatabase& database);

  VariableSetting<KxString> patternName_{L"HPNAME"};
  VariableSetting<double> patternScale_{L"HPSCALE"};
  VariableSetting<double> patternAngle_{L"HPANG"};
  VariableSetting<double> gradientTint_{L"GFCLRLUM"};
  VariableSetting<int> gradientColorState_{L"GFCLRSTATE"};  // 1 for one colour
  ColorSetting gradientColor1_{L"GFCLR1"};
  ColorSetting gradientColor2_{L"GFCLR2"};
};
