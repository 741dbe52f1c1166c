/*
 * Fills an entity's common properties from the current settings of a drawing or from another
 * entity, and prints them. Both ways go through the entity's own set methods, with a helper
 * function for the thickness.
 */
#include "host/kxdb/entities/listing.h"
#include "host/kxdb/thickness.h"
#include "kxcore/print.h"
#include "kxdb/database.h"
#include "kxdb/entity.h"
#include "kxdb/layer.h"
#include "kxdb/open.h"
#include "kxdb/services.h"

// Without a database the working one serves; if there is none either, the entity stays as it is.
void KxDbEntity::setDatabaseDefaults(const KxDbDatabase* database) {
  if (!database) database = kxdbHostApplicationServices()->workingDatabase();
  if (!database) return;
  setLayer(database->clayer());
  setColor(database->cecolor());
  setLinetype(database->celtype());
  setLinetypeScale(database->celtscale());
  setLineWeight(database->celweight());
  setTransparency(database->cetransparency());
  setMaterial(database->cmaterial());
  setPlotStyleName(database->cepsnid());
  setThicknessOf(*this, database->thickness());
}

Kstx::ErrorStatus KxDbEntity::setPropertiesFrom(const KxDbEntity* entity) {
  if (!entity) return Kstx::eNullPtr;
  // The layer goes first: if it is refused, nothing else has been changed yet. Of the rest, only
  // the plot style's status is passed on.
  const Kstx::ErrorStatus status = setLayer(entity->layerId());
  if (status != Kstx::eOk) return status;
  setColor(entity->color());
  setLinetype(entity->linetypeId());
  setLinetypeScale(entity->linetypeScale());
  setLineWeight(entity->lineWeight());
  setVisibility(entity->visibility());
  setTransparency(entity->transparency());
  setMaterial(entity->materialId());
  setThicknessOf(*this, thicknessOf(*entity));
  return setPlotStyleName(entity->plotStyleNameId());
}

void KxDbEntity::list() const {
  const KxDbObjectPointer<KxDbLayerTableRecord> layer(layerId());
  kxutPrintf(L"%s  Layer: \"%s\"\n", isA()->dxfName(), layer ? layer->getName() : KxString());
  listSettings(*this);
}
