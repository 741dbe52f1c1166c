#include "kxdb/entity.h"

#include "host/kxdb/member_walk.h"
#include "kxcore/print.h"
#include "kxdb/curves.h"
#include "kxdb/layer.h"
#include "kxdb/open.h"
#include "kxgi/draw.h"
#include "platform/machine/ledger.h"
#include "platform/machine/machine.h"

namespace {
constexpr const wchar_t* kHighlight = L"highlighted entity";
}

KXDB_DEFINE_ABSTRACT(KxDbEntity, KxDbObject, KXDB_ENTITY_MEMBERS)
KXRX_DEFINE_ABSTRACT(KxDbCurve, KxDbEntity)

unsigned KxDbEntity::subSetAttributes(KxGiSubEntityTraits* traits) {
  KxCmEntityColor own = color();
  if (own.isByLayer()) {
    const KxDbObjectPointer<KxDbLayerTableRecord> layer(layerId());
    if (layer) own = layer->color();
  }
  if (!own.isByLayer() && !own.isByBlock()) traits->setTrueColor(own);
  return 0;
}

Kstx::ErrorStatus KxDbEntity::highlight() const {
  Machine::current().ledger.take(kHighlight);
  return Kstx::eOk;
}

Kstx::ErrorStatus KxDbEntity::unhighlight() const {
  Machine::current().ledger.give(kHighlight);
  return Kstx::eOk;
}

Kstx::ErrorStatus KxDbEntity::transformBy(const KxGeMatrix3d&) { return Kstx::eNotApplicable; }

void KxDbEntity::list() const {
  const KxDbObjectPointer<KxDbLayerTableRecord> layer(layerId());
  kxutPrintf(L"%s  Layer: \"%s\"\n", isA()->dxfName(), layer ? layer->getName() : KxString());
}
