#include "kxdb/entity.h"

#include <utility>

#include "host/kxdb/drawing_state.h"
#include "host/kxdb/drawings.h"
#include "host/kxdb/member_walk.h"
#include "kxcore/print.h"
#include "kxdb/curves.h"
#include "kxdb/database.h"
#include "kxdb/layer.h"
#include "kxdb/open.h"
#include "kxdb/services.h"
#include "kxdb/subentity.h"
#include "kxgi/draw.h"
#include "platform/machine/ledger.h"
#include "platform/machine/machine.h"

namespace {
constexpr const wchar_t* kHighlight = L"highlighted entity";
}

KXDB_DEFINE_ABSTRACT(KxDbEntity, KxDbObject, KXDB_ENTITY_MEMBERS)
KXRX_DEFINE_ABSTRACT(KxDbCurve, KxDbEntity)

const KxDbFullSubentPath kNullSubent;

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
}

Kstx::ErrorStatus KxDbEntity::setPropertiesFrom(const KxDbEntity* entity) {
  if (!entity) return Kstx::eNullPtr;
  const Kstx::ErrorStatus status = setLayer(entity->layerId());
  if (status != Kstx::eOk) return status;
  setColor(entity->color());
  setLinetype(entity->linetypeId());
  setLinetypeScale(entity->linetypeScale());
  setLineWeight(entity->lineWeight());
  setVisibility(entity->visibility());
  setTransparency(entity->transparency());
  setMaterial(entity->materialId());
  return setPlotStyleName(entity->plotStyleNameId());
}

void KxDbEntity::recordGraphicsModified(bool modified) const {
  if (modified && database()) database()->state().extents.forget();
}

unsigned KxDbEntity::subSetAttributes(KxGiSubEntityTraits* traits) {
  KxCmEntityColor own = color();
  if (own.isByLayer()) {
    const KxDbObjectPointer<KxDbLayerTableRecord> layer(layerId());
    if (layer) own = layer->color();
  }
  if (!own.isByLayer() && !own.isByBlock()) traits->setTrueColor(own);
  traits->setLayer(layerId());
  traits->setLineType(linetypeId());
  traits->setLineTypeScale(linetypeScale());
  traits->setLineWeight(lineWeight());
  traits->setMaterial(materialId());
  traits->setPlotStyleName(plotStyleNameId());
  return 0;
}

// An object is highlighted or not, however often that is asked for; one in no drawing never is.
static Kstx::ErrorStatus setHighlighted(KxDbObjectId id, bool on) {
  ObjectSlot* slot = findSlot(id);
  if (!slot) return Kstx::eNotInDatabase;
  if (std::exchange(slot->highlighted, on) == on) return Kstx::eOk;
  Ledger& ledger = Machine::current().ledger;
  on ? ledger.take(kHighlight) : ledger.give(kHighlight);
  return Kstx::eOk;
}

Kstx::ErrorStatus KxDbEntity::highlight(const KxDbFullSubentPath&, bool) const {
  return setHighlighted(objectId(), true);
}
Kstx::ErrorStatus KxDbEntity::unhighlight(const KxDbFullSubentPath&, bool) const {
  return setHighlighted(objectId(), false);
}

Kstx::ErrorStatus KxDbEntity::transformBy(const KxGeMatrix3d&) { return Kstx::eNotApplicable; }

void KxDbEntity::list() const {
  const KxDbObjectPointer<KxDbLayerTableRecord> layer(layerId());
  kxutPrintf(L"%s  Layer: \"%s\"\n", isA()->dxfName(), layer ? layer->getName() : KxString());
}
