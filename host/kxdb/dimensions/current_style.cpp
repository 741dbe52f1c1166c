/*
 * Handles the values that new dimensions get when these differ from the current style. Such values
 * live in a second style record, to which valuesInUse_ of the style points; currentDimensionStyle
 * takes that record when it is live, then the style, then one with defaults. Setting goes through
 * putInUse, which fills the record, or erases it when nothing differs. takeCurrentValues gives a
 * dimension only what differs from the style.
 */
#include "host/kxdb/dimensions/current_style.h"

#include "host/kxdb/drawing_state.h"
#include "host/kxdb/drawings.h"
#include "host/kxdb/header.h"
#include "host/kxdb/named_objects.h"
#include "kxdb/database.h"
#include "kxdb/dimension.h"

KxDbObjectId ObjectAccess::valuesInUse(const KxDbDimStyleTableRecord& style) { return style.valuesInUse_; }
Kstx::ErrorStatus ObjectAccess::setValuesInUse(KxDbDimStyleTableRecord& style, KxDbObjectId values) {
  return style.change(style.valuesInUse_, values);
}

const KxDbDimStyleTableRecord& currentDimensionStyle(const KxDbDatabase& drawing) {
  static const KxDbDimStyleTableRecord usual;
  const auto* style = liveObject<KxDbDimStyleTableRecord>(drawing.dimstyle());
  const auto* inUse =
      style ? liveObject<KxDbDimStyleTableRecord>(ObjectAccess::valuesInUse(*style)) : nullptr;
  return inUse ? *inUse : style ? *style : usual;
}

Kstx::ErrorStatus KxDbDatabase::getDimstyleData(KxDbDimStyleTableRecord* data) const {
  return data ? data->copyFrom(&currentDimensionStyle(*this)) : Kstx::eNullPtr;
}

namespace {

bool hasSameValues(const KxDbDimStyleTableRecord& a, const KxDbDimStyleTableRecord& b) {
// Becomes one comparison with && after it for each member of the list, so the true closes the last
// one.
#define KXDB_SAME(Type, name, setter, initial) a.name() == b.name()&&
  return KXDB_DIMENSION_STYLE_MEMBERS(KXDB_SAME, KXDB_NOTHING) true;
#undef KXDB_SAME
}

KxDbObjectPointer<KxDbDimStyleTableRecord> openValuesInUse(KxDbObjectId styleId) {
  const KxDbObjectPointer<KxDbDimStyleTableRecord> style(styleId, KxDb::kForWrite);
  const KxDbObjectId present = style ? ObjectAccess::valuesInUse(*style) : KxDbObjectId();
  // Without the style, present is null and the pointer carries the failure to the caller. The last
  // argument lets an erased record be opened too, which putInUse may bring back.
  if (!style || !present.isNull())
    return KxDbObjectPointer<KxDbDimStyleTableRecord>(present, KxDb::kForWrite, true);
  KxDbObjectPointer<KxDbDimStyleTableRecord> made(new KxDbDimStyleTableRecord);
  makeResident(styleId.database(), made.get(), styleId);
  ObjectAccess::setValuesInUse(*style, made->objectId());
  return made;
}

// Without a difference new dimensions follow later changes of the style.
Kstx::ErrorStatus putInUse(const KxDbDimStyleTableRecord& values, KxDbObjectId styleId) {
  const auto* style = liveObject<KxDbDimStyleTableRecord>(styleId);
  if (!style) return Kstx::eNullObjectId;
  const bool isSame = hasSameValues(*style, values);
  // Nothing differs and nothing is in use, so no record is made just to be erased.
  if (isSame && ObjectAccess::valuesInUse(*style).isErased()) return Kstx::eOk;
  const auto inUse = openValuesInUse(styleId);
  if (!inUse) return inUse.status();
  if (isSame) return inUse->erase();
  // The record may have been erased when the values last matched the style, so it is brought back
  // before it is filled.
  inUse->erase(false);
  return inUse->copyFrom(&values);
}

}  // namespace

Kstx::ErrorStatus KxDbDatabase::setDimstyleData(const KxDbDimStyleTableRecord* data) {
  return data ? putInUse(*data, dimstyle()) : Kstx::eNullPtr;
}

void giveStyleItsValuesInUse(KxDbDatabase& drawing) {
  const KxDbObjectPointer<KxDbDimStyleTableRecord> earlier(
      headerOf(drawing).part(KxDbDimStyleTableRecord::desc()), KxDb::kForWrite);
  if (!earlier) return;
  // Only the name leads from the header's record to the style that it belongs to.
  putInUse(*earlier, recordNamed(drawing, KxDbDimStyleTable::desc(), earlier->getName()));
  earlier->erase();
}

double KxDbDatabase::dimscale() const { return currentDimensionStyle(*this).dimscale(); }

Kstx::ErrorStatus KxDbDatabase::setDimscale(double scale) {
  KxDbDimStyleTableRecord data;
  // The whole set is read and put back, so that other values in use stay.
  getDimstyleData(&data);
  data.setDimscale(scale);
  return setDimstyleData(&data);
}

Kstx::ErrorStatus KxDbDimension::getDimstyleData(KxDbDimStyleTableRecord* data) const {
  if (!data) return Kstx::eNullPtr;
  const auto* style = liveObject<KxDbDimStyleTableRecord>(dimensionStyle());
  // The style comes first, as the dimension's own values then go over it; a negative dimdec leaves
  // the style's in place.
  const Kstx::ErrorStatus status = style ? data->copyFrom(style) : Kstx::eOk;
  data->setDimtxsty(dimtxsty());
  data->setDimtxt(dimtxt());
  data->setDimscale(dimscale());
  data->setDimlfac(dimlfac());
  data->setDimasz(dimasz());
  data->setDimexo(dimexo());
  data->setDimexe(dimexe());
  if (dimdec() >= 0) data->setDimdec(dimdec());
  return status;
}

void takeCurrentValues(KxDbDimension& dimension, const KxDbDatabase& drawing) {
  const KxDbDimStyleTableRecord& now = currentDimensionStyle(drawing);
  const auto* style = liveObject<KxDbDimStyleTableRecord>(drawing.dimstyle());
  // The same record means that no values are in use besides the style's.
  if (!style || &now == style) return;
  // With a dimtxt of 2.5 in both and a dimscale of 2 against 1, only the scale is set, and the
  // text height can go on following the style.
  if (now.dimtxsty() != style->dimtxsty()) dimension.setDimtxsty(now.dimtxsty());
  if (now.dimtxt() != style->dimtxt()) dimension.setDimtxt(now.dimtxt());
  if (now.dimscale() != style->dimscale()) dimension.setDimscale(now.dimscale());
  if (now.dimlfac() != style->dimlfac()) dimension.setDimlfac(now.dimlfac());
  if (now.dimasz() != style->dimasz()) dimension.setDimasz(now.dimasz());
  if (now.dimexo() != style->dimexo()) dimension.setDimexo(now.dimexo());
  if (now.dimexe() != style->dimexe()) dimension.setDimexe(now.dimexe());
  if (now.dimdec() != style->dimdec()) dimension.setDimdec(now.dimdec());
}
