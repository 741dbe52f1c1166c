/*
 * Adds text style and height to the general settings, with a restore() of its own that adjusts a
 * newly drawn single line before the settings go back.
 */
#pragma once

#include "maintenance/add_selected/ent_property.h"

class CDbTextProperty : public CDbEntProperty {
 public:
  bool apply(const KxDbEntity* entity, KxDbDatabase* database) override;
  bool restore(KxDbDatabase* database) override;

 private:
  void matchNewText(const KxDbDatabase& database) const;

  DrawingSetting<KxDbObjectId> textStyle_{settings_, &KxDbDatabase::textstyle, &KxDbDatabase::setTextstyle};
  DrawingSetting<double> textSize_{settings_, &KxDbDatabase::textsize, &KxDbDatabase::setTextsize};
  KxDbObjectId lastBefore_;  // the newest object when the command began
  // Stays 0 for paragraph text, which turns matchNewText() off.
  double sourceHeight_ = 0;  // of a single line
};
