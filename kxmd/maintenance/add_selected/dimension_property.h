#pragma once

#include "kxdb/dimension_style.h"
#include "maintenance/add_selected/ent_property.h"

// Also for tolerances and leaders, which have dimension styles.
class CDbDimProperty : public CDbEntProperty {
 public:
  bool apply(const KxDbEntity* entity, KxDbDatabase* database) override;
  bool restore(KxDbDatabase* database) override;

 private:
  DrawingSetting<KxDbObjectId> style_{settings_, &KxDbDatabase::dimstyle, &KxDbDatabase::setDimstyle};
  DrawingSetting<double, double> scale_{settings_, &KxDbDatabase::dimscale, &KxDbDatabase::setDimscale};
  VariableSetting<KxString> layer_{settings_, L"DIMLAYER"};  // which would go before that of the object
  KxDbObjectId styleInUse_;                                  // that of the object
  // What was current with the style before, and with this one.
  std::unique_ptr<KxDbDimStyleTableRecord> dataBefore_, dataOfStyle_;
};
