/*
 * Gives a drawing the general look of an entity, such as layer, linetype, colour and thickness, as
 * its current settings, and puts the earlier ones back afterwards. save() has to run before
 * apply(), since restore() writes back what save() noted. These two walk the list settings_, which
 * derived classes share for their own settings, so those are covered here too. newEntProperty()
 * chooses the class that knows what else the kind of entity has.
 */
#include "maintenance/add_selected/ent_property.h"

#include "kxdb/arc.h"
#include "kxdb/block_reference.h"
#include "kxdb/dimension.h"
#include "kxdb/hatch.h"
#include "kxdb/leader.h"
#include "kxdb/mtext.h"
#include "kxdb/other_curves.h"
#include "kxdb/point.h"
#include "kxdb/polyline.h"
#include "kxdb/rare_entities.h"
#include "kxdb/table.h"
#include "kxdb/text.h"
#include "kxdb/tolerance_frame.h"
#include "kxdb/vertex_polylines.h"
#include "maintenance/add_selected/dimension_property.h"
#include "maintenance/add_selected/hatch_property.h"
#include "maintenance/add_selected/other_properties.h"
#include "maintenance/add_selected/text_property.h"

namespace {

struct ThicknessOf {
  KxRxClass* (*entityClass)();
  double (*get)(const KxDbEntity&);
};

template <typename Entity>
constexpr ThicknessOf kOf{
    Entity::desc, [](const KxDbEntity& entity) { return static_cast<const Entity&>(entity).thickness(); }};

// Compared with isA(), thus by exact class: an entity of a class derived from one of these leaves
// the current thickness as it is.
constexpr ThicknessOf kThicknesses[] = {
    kOf<KxDbLine>,  kOf<KxDbArc>,  kOf<KxDbCircle>, kOf<KxDb2dPolyline>, kOf<KxDbPolyline>,
    kOf<KxDbPoint>, kOf<KxDbText>, kOf<KxDbSolid>,  kOf<KxDbTrace>,      kOf<KxDbShape>};

}  // namespace

bool CDbEntProperty::save(KxDbDatabase* database) {
  if (!database) return false;
  for (KeptSetting* setting : settings_) setting->save(*database);
  return true;
}

bool CDbEntProperty::apply(const KxDbEntity* entity, KxDbDatabase* database) {
  if (!entity || !database) return false;
  layer_.set(*database, entity->layerId());
  linetype_.set(*database, entity->linetypeId());
  // A scale of 0 is not taken over; the current one stays.
  if (entity->linetypeScale() != 0) linetypeScale_.set(*database, entity->linetypeScale());
  color_.set(*database, entity->color());
  transparency_.set(*database, entity->transparency());
  lineWeight_.set(*database, entity->lineWeight());
  for (const ThicknessOf& thickness : kThicknesses)
    if (entity->isA() == thickness.entityClass()) thickness_.set(*database, thickness.get(*entity));
  return true;
}

bool CDbEntProperty::restore(KxDbDatabase* database) {
  if (!database) return false;
  // A linetype scale noted as 0 is not written back, just as apply() does not write a 0.
  for (const KeptSetting* setting : settings_)
    if (setting != &linetypeScale_ || linetypeScale_.before() != 0.0) setting->restore(*database);
  return true;
}

std::unique_ptr<CDbEntProperty> newEntProperty(const KxDbEntity& entity) {
  const auto isAny = [&](auto... classes) { return (entity.isKindOf(classes) || ...); };
  if (entity.isA() == KxDbHatch::desc()) return std::make_unique<CDbHatchProperty>();
  // Wants the exact class, so that an entity of a class derived from KxDbBlockReference goes on to
  // the tests below.
  if (entity.isA() == KxDbBlockReference::desc()) return std::make_unique<CDbBlockReferenceProperty>();
  if (isAny(KxDbText::desc(), KxDbMText::desc())) return std::make_unique<CDbTextProperty>();
  if (isAny(KxDbDimension::desc(), KxDbFcf::desc(), KxDbLeader::desc()))
    return std::make_unique<CDbDimProperty>();
  if (isAny(KxDbMLeader::desc())) return std::make_unique<CDbMleaderProperty>();
  if (isAny(KxDbTable::desc())) return std::make_unique<CDbTableProperty>();
  return std::make_unique<CDbEntProperty>();
}
