/*
 * Switches between paper space and viewports and finds the numbers of viewports, leaving the work
 * to a document's SurfaceViews. Entering and leaving concern the current document; functions that
 * get a viewport id look up the document by the id's database, which needn't be the current one.
 */
#include "kxcore/spaces.h"

#include "host/host.h"
#include "host/kxcore/documents.h"
#include "host/kxcore/variables.h"
#include "host/view/drawing_view.h"
#include "kxbase/status.h"
#include "kxcore/viewports.h"

namespace {

// Null without a document and also while tilemode is on, so kxedPspace and kxedMspace then return
// RTERROR.
SurfaceViews* viewsOfLayout() {
  Document* document = Host::current().documents.current();
  return document && !document->database->tilemode() ? &document->view.surface.views : nullptr;
}

}  // namespace

int kxedSetVarVpMax(bool maximized) {
  Host::current().variables.set(L"VPMAXIMIZEDSTATE", static_cast<short>(maximized));
  return RTNORM;
}

int kxedPspace() {
  SurfaceViews* views = viewsOfLayout();
  return views && views->leaveViewport() ? RTNORM : RTERROR;
}

int kxedMspace() {
  SurfaceViews* views = viewsOfLayout();
  return views && views->enterViewport() ? RTNORM : RTERROR;
}

void kxedVportTableRecords2Vports() {
  if (Document* document = Host::current().documents.current()) document->view.surface.views.rebuild();
}

int kxedSetCurrentVPort(const KxDbObjectId& viewport) {
  Document* document = Host::current().documents.find(viewport.database());
  if (!document) return RTERROR;
  SurfaceViews& views = document->view.surface.views;
  const int number = views.numberOf(viewport);
  // Only a number above 0 is passed on for activation; anything else is an error.
  return number > 0 && views.activate(number) ? RTNORM : RTERROR;
}

int kxedWinNumberFromViewportId(const KxDbObjectId& viewport) {
  const Document* document = Host::current().documents.find(viewport.database());
  return document ? document->view.surface.views.numberOf(viewport) : 0;
}
