/*
 * Decides whether a view may change and carries its changes into the drawing.
 * vrPropagateActiveViewChanges compares the camera with the one last kept, puts the old one on the
 * history if asked, and then writes the view into the database object that it shows. A lock on a
 * viewport yields while the ledger holds an entry, which KxEdAutoSwichLockViewport takes for its
 * own lifetime and mayChange looks for.
 */
#include "host/host.h"
#include "host/kxdb/drawings.h"
#include "host/kxdb/layouts.h"
#include "host/view/kept_view.h"
#include "kxcore/zoom.h"
#include "kxdb/layout.h"
#include "kxdb/open.h"
#include "kxdb/viewport.h"
#include "platform/machine/call_log.h"
#include "platform/machine/ledger.h"
#include "platform/machine/machine.h"

namespace {

constexpr const wchar_t* kUnlocked = L"unlocked viewport";

KxDbObjectId shownBy(const KxGsView& view) {
  KxGsClientViewInfo info;
  view.getClientViewInfo(info);
  return info.viewportObjectId;
}

// Null for the paper itself, which fills the window.
const KxDbViewport* viewportOnPaper(KxDbObjectId id) {
  const auto* viewport = liveObject<KxDbViewport>(id);
  const KxDbLayout* layout = viewport ? layoutOf(*viewport->database()) : nullptr;
  return layout && layout->overallViewport() == id ? nullptr : viewport;
}

}  // namespace

double proportionsOf(const KxGsView& view) {
  const KxDbViewport* viewport = viewportOnPaper(shownBy(view));
  if (viewport && viewport->width() > 0 && viewport->height() > 0)
    return viewport->width() / viewport->height();
  KxGsPixelRect place;
  view.getViewport(place);
  // Pixel rows count downwards, so the lower corner has the larger y. Without a usable rectangle
  // the field itself gives the proportions.
  const double width = place.upperRight.x - place.lowerLeft.x,
               height = place.lowerLeft.y - place.upperRight.y;
  return width > 0 && height > 0 ? width / height : view.fieldWidth() / view.fieldHeight();
}

bool mayChange(const KxGsView& view) {
  const KxDbObjectPointer<KxDbViewport> viewport(shownBy(view));
  // A view that shows no viewport object has no lock to respect.
  return !viewport || !viewport->isLocked() || Machine::current().ledger.count(kUnlocked) > 0;
}

void vrPropagateActiveViewChanges(IKstxDrawingSurface* surface, KxDbDatabase* database, bool all, int mode,
                                  bool remember, bool regenerate, const KxGePoint2d* fieldSize) {
  Machine::current().calls.add(L"vrPropagateActiveViewChanges", L"%d, %d, %d, %d", all, mode, remember,
                               regenerate);
  auto* view = surface ? dynamic_cast<GsView*>(surface->gsView()) : nullptr;
  if (!view) return;
  if (fieldSize) {
    Camera wanted(*view);
    wanted.fieldHeight = fieldSize->y;
    // Only the height that was asked for counts; the width follows from the shape. A height of 10
    // in a viewport of 4 by 2 gives a width of 20.
    wanted.fieldWidth = fieldSize->y * proportionsOf(*view);
    wanted.applyTo(*view);
  }
  const Camera camera(*view);
  // Has to come before kept is overwritten, which still holds the camera from before the change.
  if (remember && !camera.looksLike(view->kept)) view->previous.push_back(view->kept);
  view->kept = camera;
  // The history is already up to date here; only the writing is left out when the view belongs to
  // another database.
  if (shownBy(*view).database() != database) return;
  const LockedLayersOpen locked;  // which keep a viewport in its place, but not what it shows
  const KxDbObjectPointer<KxDbObject> kept(shownBy(*view), KxDb::kForWrite);
  if (kept) keepView(*view, *kept);
}

KxEdAutoSwichLockViewport::KxEdAutoSwichLockViewport(KxDbDatabase*, bool unlock) : unlocks_(unlock) {
  if (unlocks_) Machine::current().ledger.take(kUnlocked);
}
KxEdAutoSwichLockViewport::~KxEdAutoSwichLockViewport() {
  if (unlocks_) Machine::current().ledger.give(kUnlocked);
}
