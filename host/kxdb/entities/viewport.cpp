#include "kxdb/viewport.h"

#include "host/kxdb/entities/listing.h"
#include "host/kxdb/member_walk.h"
#include "kxcore/print.h"
#include "kxdb/database.h"
#include "kxdb/visual_style.h"
#include "kxgi/draw.h"

KXDB_DEFINE(KxDbViewport, KxDbEntity, L"VIEWPORT", KXDB_VIEWPORT_MEMBERS)

void KxDbViewport::setDatabaseDefaults(const KxDbDatabase* database) {
  if (!database) return;
  setLayer(database->clayer());
  setVisualStyle(kxgiVisualStyleId(database, L"2dWireframe"));
}

bool KxDbViewport::subWorldDraw(KxGiWorldDraw* draw) {
  const double x = width() / 2, y = height() / 2;
  const KxGePoint3d corners[] = {
      centerPoint() + KxGeVector3d{-x, -y, 0}, centerPoint() + KxGeVector3d{x, -y, 0},
      centerPoint() + KxGeVector3d{x, y, 0}, centerPoint() + KxGeVector3d{-x, y, 0}};
  draw->geometry().polygon(4, corners);
  return true;
}

void KxDbViewport::list() const {
  KxDbEntity::list();
  kxutPrintf(L"  Viewport number %d\n", number());
  listPoint(L"center point", centerPoint());
  kxutPrintf(L"  Width %s  Height %s\n", shownLength(width()), shownLength(height()));
  listPoint(L"view target", viewTarget());
  listPoint(L"view direction", KxGePoint3d() + viewDirection());
  kxutPrintf(L"  View height %s%s\n", shownLength(viewHeight()), isLocked() ? L"  Locked" : L"");
}
