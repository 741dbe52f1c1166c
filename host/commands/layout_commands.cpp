#include "host/commands/layout_commands.h"

#include "host/commands/own_commands.h"
#include "host/host.h"
#include "host/view/new_viewport.h"
#include "kxbase/status.h"
#include "kxcore/coordinates.h"
#include "kxcore/print.h"
#include "kxcore/prompts.h"
#include "kxcore/spaces.h"
#include "kxdb/block.h"
#include "kxdb/database.h"
#include "kxdb/services.h"
#include "kxdb/viewport.h"

namespace {

KxDbDatabase* drawing() { return kxdbHostApplicationServices()->workingDatabase(); }

bool isInLayout() {
  if (!drawing() || !drawing()->tilemode()) return drawing() != nullptr;
  kxutPrintf(L"This needs a layout. LAYOUT goes there.\n");
  return false;
}

void model() {
  if (drawing()) drawing()->setTilemode(true);
}
void layout() {
  if (drawing()) drawing()->setTilemode(false);
}

void enterViewport() {
  if (isInLayout() && kxedMspace() != RTNORM) kxutPrintf(L"The layout has no viewport. MVIEW makes one.\n");
}
void leaveViewport() {
  if (isInLayout()) kxedPspace();
}

// A viewport between two corners on the paper.
void makeViewport() {
  KxGePoint3d corner, opposite;
  if (!isInLayout()) return;
  kxedPspace();
  if (kxedGetPoint(nullptr, L"Specify corner of viewport: ", corner) != RTNORM) return;
  if (kxedGetCorner(corner, L"Specify opposite corner: ", opposite) != RTNORM) return;
  const KxGePoint3d a = kxdbUcs2Wcs(corner), b = kxdbUcs2Wcs(opposite);
  if (a.x == b.x || a.y == b.y) {
    kxutPrintf(L"The viewport needs a width and a height.\n");
    return;
  }
  const KxDbObjectPointer<KxDbBlockTableRecord> paper(drawing()->paperSpaceId(), KxDb::kForWrite);
  const KxDbObjectPointer<KxDbViewport> viewport(new KxDbViewport);
  viewport->setDatabaseDefaults(drawing());
  viewport->setCenterPoint({(a.x + b.x) / 2, (a.y + b.y) / 2, 0});
  viewport->setWidth(std::abs(a.x - b.x));
  viewport->setHeight(std::abs(a.y - b.y));
  showModelIn(*viewport);
  if (paper) paper->appendKxDbEntity(viewport.get());
}

}  // namespace

void addLayoutCommands(Commands& commands) {
  addOwnCommands(commands, {{L"MODEL", model},
                            {L"LAYOUT", layout},
                            {L"MSPACE", enterViewport},
                            {L"PSPACE", leaveViewport},
                            {L"MVIEW", makeViewport}});
}
