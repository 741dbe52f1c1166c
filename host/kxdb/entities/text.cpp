#include "kxdb/text.h"

#include <cmath>

#include "host/kxdb/entities/facing.h"
#include "host/kxdb/entities/listing.h"
#include "host/kxdb/member_walk.h"
#include "kxcore/print.h"
#include "kxgi/draw.h"

KXDB_DEFINE(KxDbText, KxDbEntity, L"TEXT", KXDB_TEXT_MEMBERS)

Kstx::ErrorStatus KxDbText::transformBy(const KxGeMatrix3d& transform) {
  if (!transform.isUniScaledOrtho()) return Kstx::eCannotScaleNonUniformly;
  const Facing facing = transformed(transform, {normal(), rotation()});
  setNormal(facing.normal);
  setRotation(facing.rotation);
  setHeight(height() * transform.scale());
  return setPosition(transform * position());
}

bool KxDbText::subWorldDraw(KxGiWorldDraw* draw) {
  const KxGeVector3d direction =
      KxGeMatrix3d::planeToWorld(normal()) * KxGeVector3d{std::cos(rotation()), std::sin(rotation()), 0};
  draw->geometry().text(position(), normal(), direction, height(), widthFactor(), oblique(), textString());
  return true;
}

void KxDbText::list() const {
  KxDbEntity::list();
  listPoint(L"start point", position());
  kxutPrintf(L"  height %s\n  text: %s\n", shownLength(height()), textString());
}
