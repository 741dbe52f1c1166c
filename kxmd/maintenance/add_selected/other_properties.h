/*
 * Declares what multileaders, tables and block references add to the general settings. The members
 * register in the inherited settings_, so save() and restore() of the base class cover them and
 * apply() alone is overridden.
 */
#pragma once

#include "maintenance/add_selected/ent_property.h"

class CDbMleaderProperty : public CDbEntProperty {
 public:
  bool apply(const KxDbEntity* entity, KxDbDatabase* database) override;

 private:
  DrawingSetting<KxDbObjectId> style_{settings_, &KxDbDatabase::mleaderstyle, &KxDbDatabase::setMLeaderstyle};
  DrawingSetting<double> scale_{settings_, &KxDbDatabase::mleaderscale, &KxDbDatabase::setMLeaderscale};
};

class CDbTableProperty : public CDbEntProperty {
 public:
  bool apply(const KxDbEntity* entity, KxDbDatabase* database) override;

 private:
  DrawingSetting<KxDbObjectId> style_{settings_, &KxDbDatabase::tablestyle, &KxDbDatabase::setTablestyle};
};

class CDbBlockReferenceProperty : public CDbEntProperty {
 public:
  bool apply(const KxDbEntity* entity, KxDbDatabase* database) override;

 private:
  VariableSetting<KxString> blockName_{settings_, L"INSNAME"};
};
