#pragma once

#include <memory>

#include "kxdb/entity.h"
#include "maintenance/add_selected/current_setting.h"

// The current settings of a drawing that make new objects look like one that is there. They can be
// remembered, taken from an object and put back. False answers that something was missing or of another kind.
class CDbEntProperty {
 public:
  virtual ~CDbEntProperty() = default;
  virtual bool apply(const KxDbEntity* entity, KxDbDatabase* database);
  virtual bool save(KxDbDatabase* database);
  virtual bool restore(KxDbDatabase* database);

 protected:
  KeptSettings settings_;

 private:
  DrawingSetting<KxDbObjectId> layer_{settings_, &KxDbDatabase::clayer, &KxDbDatabase::setClayer};
  DrawingSetting<KxDbObjectId> linetype_{settings_, &KxDbDatabase::celtype, &KxDbDatabase::setCeltype};
  DrawingSetting<double> linetypeScale_{settings_, &KxDbDatabase::celtscale, &KxDbDatabase::setCeltscale};
  DrawingSetting<KxCmColor> color_{settings_, &KxDbDatabase::cecolor, &KxDbDatabase::setCecolor};
  DrawingSetting<KxCmTransparency> transparency_{settings_, &KxDbDatabase::cetransparency,
                                                 &KxDbDatabase::setCetransparency};
  DrawingSetting<int> lineWeight_{settings_, &KxDbDatabase::celweight, &KxDbDatabase::setCelweight};
  DrawingSetting<double> thickness_{settings_, &KxDbDatabase::thickness, &KxDbDatabase::setThickness};
};

// What fits the kind of the object.
std::unique_ptr<CDbEntProperty> newEntProperty(const KxDbEntity& entity);

// Gives a drawing the settings of an object for as long as it lives.
class CurrentPropertyGuard {
 public:
  explicit CurrentPropertyGuard(KxDbDatabase* database) : database_(database) {}
  ~CurrentPropertyGuard() {
    if (property_) property_->restore(database_);
  }
  CurrentPropertyGuard(const CurrentPropertyGuard&) = delete;
  CurrentPropertyGuard& operator=(const CurrentPropertyGuard&) = delete;

  void makeEntPropertyFor(const KxDbEntity& entity) {
    property_ = newEntProperty(entity);
    property_->save(database_);
    property_->apply(&entity, database_);
  }

 private:
  KxDbDatabase* database_;
  std::unique_ptr<CDbEntProperty> property_;
};
