/*
 * Holds what entities have in common: reporting changes to the drawing, handing their traits to a
 * drawing pass, and being highlighted. A change makes the drawing forget its extents and note the
 * entity. Highlighting is a flag in the object's slot, with the ledger following its changes.
 */
#include "kxdb/entity.h"

#include <utility>

#include "host/kxdb/drawing_state.h"
#include "host/kxdb/drawings.h"
#include "host/kxdb/file/member_walk.h"
#include "host/kxdb/references/seen_layer.h"
#include "host/kxdb/thickness.h"
#include "kxdb/curves.h"
#include "kxdb/database.h"
#include "kxdb/layer.h"
#include "kxdb/open.h"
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

void KxDbEntity::recordGraphicsModified(bool modified) const {
  if (!modified || !database()) return;
  DrawnExtents& extents = database()->state().extents;
  extents.forget();
  extents.entities.noteChange(*this);
}

unsigned KxDbEntity::subSetAttributes(KxGiSubEntityTraits* traits) {
  KxCmEntityColor own = color();
  // Both the colour by layer and the layer trait come from this one layer.
  const KxDbObjectId seenOn = seenLayer(*this);
  if (own.isByLayer()) {
    const KxDbObjectPointer<KxDbLayerTableRecord> layer(seenOn);
    if (layer) own = layer->color();
  }
  // A colour by block, or by a layer that can't be opened, is not set, so the one already in the
  // traits stays; that is how a block reference passes its own colour on.
  if (!own.isByLayer() && !own.isByBlock()) traits->setTrueColor(own);
  traits->setLayer(seenOn);
  traits->setLineType(linetypeId());
  traits->setLineTypeScale(linetypeScale());
  traits->setLineWeight(lineWeight());
  traits->setThickness(thicknessOf(*this));
  traits->setMaterial(materialId());
  traits->setPlotStyleName(plotStyleNameId());
  return 0;
}

// An object is highlighted or not, however often that is asked for; one in no drawing never is.
static Kstx::ErrorStatus setHighlighted(KxDbObjectId id, bool on) {
  ObjectSlot* slot = findSlot(id);
  if (!slot) return Kstx::eNotInDatabase;
  // The ledger is touched just when the flag changes: two calls to highlight and one to
  // unhighlight make one take and one give.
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

// Refuses by default; kinds that can be moved, such as circles and block references, override it.
Kstx::ErrorStatus KxDbEntity::transformBy(const KxGeMatrix3d&) { return Kstx::eNotApplicable; }
