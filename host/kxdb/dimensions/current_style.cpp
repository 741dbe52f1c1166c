#include "host/kxdb/dimensions/current_style.h"

#include "host/kxdb/drawings.h"
#include "host/kxdb/header.h"
#include "kxdb/database.h"
#include "kxdb/dimension.h"

// The drawing's own values are a style that stands in no table. They count for the style of the same name.
const KxDbDimStyleTableRecord& currentDimensionStyle(const KxDbDatabase& drawing) {
  static const KxDbDimStyleTableRecord usual;
  const auto* style = liveObject<KxDbDimStyleTableRecord>(drawing.dimstyle());
  const auto* own =
      liveObject<KxDbDimStyleTableRecord>(headerOf(drawing).part(KxDbDimStyleTableRecord::desc()));
  if (own && (!style || own->getName() == style->getName())) return *own;
  return style ? *style : usual;
}

Kstx::ErrorStatus KxDbDatabase::getDimstyleData(KxDbDimStyleTableRecord* data) const {
  return data ? data->copyFrom(&currentDimensionStyle(*this)) : Kstx::eNullPtr;
}

namespace {

bool hasSameValues(const KxDbDimStyleTableRecord& a, const KxDbDimStyleTableRecord& b) {
#define KXDB_SAME(Type, name, setter, initial) a.name() == b.name()&&
  return KXDB_DIMENSION_STYLE_MEMBERS(KXDB_SAME, KXDB_NOTHING) true;
#undef KXDB_SAME
}

// Erased while there are none.
KxDbObjectPointer<KxDbDimStyleTableRecord> openOwnValues(KxDbDatabase& drawing) {
  const KxDbObjectId present = headerOf(drawing).part(KxDbDimStyleTableRecord::desc());
  if (present.isNull()) openHeaderPart(drawing, KxDbDimStyleTableRecord::desc());
  return KxDbObjectPointer<KxDbDimStyleTableRecord>(headerOf(drawing).part(KxDbDimStyleTableRecord::desc()),
                                                    KxDb::kForWrite, true);
}

}  // namespace

// Without a difference the drawing follows later changes of the style.
Kstx::ErrorStatus KxDbDatabase::setDimstyleData(const KxDbDimStyleTableRecord* data) {
  if (!data) return Kstx::eNullPtr;
  const auto* style = liveObject<KxDbDimStyleTableRecord>(dimstyle());
  if (style && hasSameValues(*style, *data)) {
    const KxDbObjectPointer<KxDbDimStyleTableRecord> own(
        headerOf(*this).part(KxDbDimStyleTableRecord::desc()), KxDb::kForWrite);
    return own ? own->erase() : Kstx::eOk;
  }
  const auto own = openOwnValues(*this);
  if (!own) return own.status();
  own->erase(false);
  const Kstx::ErrorStatus status = own->copyFrom(data);
  if (style) own->setName(style->getName());
  return status;
}

double KxDbDatabase::dimscale() const { return currentDimensionStyle(*this).dimscale(); }

Kstx::ErrorStatus KxDbDatabase::setDimscale(double scale) {
  KxDbDimStyleTableRecord data;
  getDimstyleData(&data);
  data.setDimscale(scale);
  return setDimstyleData(&data);
}

Kstx::ErrorStatus KxDbDimension::getDimstyleData(KxDbDimStyleTableRecord* data) const {
  if (!data) return Kstx::eNullPtr;
  const auto* style = liveObject<KxDbDimStyleTableRecord>(dimensionStyle());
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
  if (!style || &now == style) return;
  if (now.dimtxsty() != style->dimtxsty()) dimension.setDimtxsty(now.dimtxsty());
  if (now.dimtxt() != style->dimtxt()) dimension.setDimtxt(now.dimtxt());
  if (now.dimscale() != style->dimscale()) dimension.setDimscale(now.dimscale());
  if (now.dimlfac() != style->dimlfac()) dimension.setDimlfac(now.dimlfac());
  if (now.dimasz() != style->dimasz()) dimension.setDimasz(now.dimasz());
  if (now.dimexo() != style->dimexo()) dimension.setDimexo(now.dimexo());
  if (now.dimexe() != style->dimexe()) dimension.setDimexe(now.dimexe());
  if (now.dimdec() != style->dimdec()) dimension.setDimdec(now.dimdec());
}
