#include "host/host.h"
#include "host/view/kept_view.h"
#include "kxcore/zoom.h"
#include "kxdb/open.h"
#include "kxdb/viewport.h"
#include "platform/machine/call_log.h"
#include "platform/machine/ledger.h"
#include "platform/machine/machine.h"

namespace {

constexpr const wchar_t* kUnlocked = L"unlocked viewport";

double proportionsOf(const KxGsView& view) {
  KxGsPixelRect place;
  view.getViewport(place);
  const double width = place.upperRight.x - place.lowerLeft.x,
               height = place.lowerLeft.y - place.upperRight.y;
  return width > 0 && height > 0 ? width / height : view.fieldWidth() / view.fieldHeight();
}

}  // namespace

bool mayChange(const KxGsView& view) {
  KxGsClientViewInfo info;
  view.getClientViewInfo(info);
  const KxDbObjectPointer<KxDbViewport> viewport(info.viewportObjectId);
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
    wanted.fieldWidth = fieldSize->y * proportionsOf(*view);
    wanted.applyTo(*view);
  }
  const Camera camera(*view);
  if (remember && !camera.looksLike(view->kept)) view->previous.push_back(view->kept);
  view->kept = camera;
  KxGsClientViewInfo info;
  view->getClientViewInfo(info);
  if (info.viewportObjectId.database() != database) return;
  const KxDbObjectPointer<KxDbObject> kept(info.viewportObjectId, KxDb::kForWrite);
  if (kept) keepView(*view, *kept);
}

KxEdAutoSwichLockViewport::KxEdAutoSwichLockViewport(KxDbDatabase*, bool unlock) : unlocks_(unlock) {
  if (unlocks_) Machine::current().ledger.take(kUnlocked);
}
KxEdAutoSwichLockViewport::~KxEdAutoSwichLockViewport() {
  if (unlocks_) Machine::current().ledger.give(kUnlocked);
}
