/*
 * Makes the dimension style, scale and own style values of an object current, on top of what
 * CDbEntProperty does. apply takes two snapshots of the drawing's dimension values: one before
 * anything of the style changes, and one right after the object's style is set. restore uses them
 * in the opposite order, so it only makes sense after apply.
 */
#include "maintenance/add_selected/dimension_property.h"

#include <optional>

#include "kxbase/registry.h"
#include "kxdb/dimension.h"
#include "kxdb/leader.h"
#include "kxdb/style_services.h"
#include "kxdb/tolerance_frame.h"
#include "maintenance/associativity/dimension_update.h"

namespace {

template <typename Entity>
const Entity* as(const KxDbEntity& entity) {
  // Accepts derived classes too, so each kind of dimension passes as a KxDbDimension.
  return entity.isKindOf(Entity::desc()) ? static_cast<const Entity*>(&entity) : nullptr;
}

// With the object's own values in the place of its style's.
bool readStyleData(const KxDbEntity& entity, KxDbDimStyleTableRecord& data) {
  // The linear factor is replaced by the one from factorForOthers, and a failure in either step
  // counts as not read.
  if (const auto* dimension = as<KxDbDimension>(entity))
    return dimension->getDimstyleData(&data) == Kstx::eOk &&
           data.setDimlfac(factorForOthers(*dimension)) == Kstx::eOk;
  const auto* services =
      KxDbDimensionStyleServices::cast(kxrxGetService(KxDbDimensionStyleServices::kNumber));
  return services && services->getStyleData(entity, data) == Kstx::eOk;
}

KxDbObjectId styleOf(const KxDbEntity& entity) {
  if (const auto* dimension = as<KxDbDimension>(entity)) return dimension->dimensionStyle();
  if (const auto* leader = as<KxDbLeader>(entity)) return leader->dimensionStyle();
  const auto* tolerance = as<KxDbFcf>(entity);
  // A null id for other kinds leaves the current style alone in apply.
  return tolerance ? tolerance->dimensionStyle() : KxDbObjectId();
}

std::unique_ptr<KxDbDimStyleTableRecord> currentData(const KxDbDatabase& database) {
  auto data = std::make_unique<KxDbDimStyleTableRecord>();
  // Null on failure, and apply and restore then skip the steps that need the snapshot.
  return database.getDimstyleData(data.get()) == Kstx::eOk ? std::move(data) : nullptr;
}

std::optional<double> scaleOf(const KxDbEntity& entity) {
  if (const auto* dimension = as<KxDbDimension>(entity)) return dimension->dimscale();
  const auto* leader = as<KxDbLeader>(entity);
  return leader ? std::optional(leader->dimscale()) : std::nullopt;
}

}  // namespace

bool CDbDimProperty::apply(const KxDbEntity* entity, KxDbDatabase* database) {
  CDbEntProperty::apply(entity, database);
  if (!database) return false;
  // Without an object only the base class has work to do, and that counts as success.
  if (!entity) return true;
  layer_.set(*database, L".");
  KxDbDimStyleTableRecord data;
  // Must come before the style is set, or it would hold the new style's values. It also marks that
  // data was read, and the later steps depend on it.
  if (readStyleData(*entity, data)) dataBefore_ = currentData(*database);
  if (const KxDbObjectId style = styleOf(*entity); !style.isNull()) style_.set(*database, style);
  styleInUse_ = database->dimstyle();
  // The style's values before the object's own are laid over them.
  if (dataBefore_) dataOfStyle_ = currentData(*database);
  if (const auto scale = scaleOf(*entity)) scale_.set(*database, *scale);
  // Comes last, so that the object's own values win over those that came with the style.
  if (dataBefore_) database->setDimstyleData(&data);
  return true;
}

bool CDbDimProperty::restore(KxDbDatabase* database) {
  if (!database) return false;
  withoutErrors([&] {
    // Takes the object's own values off again. If another style has become current meanwhile, the
    // snapshot doesn't belong to it, and the step is skipped.
    if (dataOfStyle_ && database->dimstyle() == styleInUse_) database->setDimstyleData(dataOfStyle_.get());
  });
  CDbEntProperty::restore(database);
  withoutErrors([&] {
    // Follows the base class, so that the drawing ends with the dimension values it had before
    // apply, whatever the other settings brought along. Each step has its own guard, so an error
    // in one doesn't stop the next.
    if (dataBefore_) database->setDimstyleData(dataBefore_.get());
  });
  return true;
}
