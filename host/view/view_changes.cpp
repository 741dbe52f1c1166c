#include "host/host.h"
#include "host/view/visual_styles.h"
#include "kxcore/zoom.h"
#include "kxdb/view_records.h"
#include "kxdb/viewport.h"

namespace {

constexpr const wchar_t* kUnlocked = L"unlocked viewport";

// The y axis of a view that isn't twisted.
KxGeVector3d upright(const KxGeVector3d& direction) {
  const KxGeVector3d right = KxGeVector3d::kZAxis.crossProduct(direction);
  return right.isZeroLength() ? KxGeVector3d::kYAxis : direction.crossProduct(right).normal();
}

void keep(const Camera& camera, KxDbViewportTableRecord& record) {
  const KxGeVector3d direction = camera.position - camera.target;
  const KxGeVector3d plain = upright(direction);
  const KxGeVector3d right = plain.crossProduct(direction).normal();
  record.setTarget(camera.target);
  record.setCenterPoint({});
  record.setViewDirection(direction);
  record.setViewTwist(std::atan2(camera.up.dotProduct(right), camera.up.dotProduct(plain)));
  record.setWidth(camera.fieldWidth);
  record.setHeight(camera.fieldHeight);
  record.setPerspectiveEnabled(camera.isPerspective);
}

void show(const KxDbViewportTableRecord& record, GsView& view) {
  const KxGeVector3d direction = record.viewDirection();
  const KxGeVector3d plain = upright(direction);
  const KxGeVector3d right = plain.crossProduct(direction).normal();
  const double twist = record.viewTwist();
  const KxGeVector3d up = plain * std::cos(twist) + right * std::sin(twist);
  KxGsPixelRect place;
  view.getViewport(place);
  const double aspect = static_cast<double>(place.upperRight.x) / place.lowerLeft.y;
  const double height = std::max(record.height(), record.width() / aspect);
  view.setView(record.target() + direction, record.target(), up, height * aspect, height,
               record.perspectiveEnabled() ? KxGsView::kPerspective : KxGsView::kParallel);
  view.dolly(record.centerPoint().x, record.centerPoint().y, 0);
  view.kept = Camera(view);
  showVisualStyle(record.visualStyle(), view);
}

}  // namespace

bool mayChange(const KxGsView& view) {
  KxGsClientViewInfo info;
  view.getClientViewInfo(info);
  const KxDbObjectPointer<KxDbViewport> viewport(info.viewportObjectId);
  return !viewport || !viewport->isLocked() || Machine::current().ledger.count(kUnlocked) > 0;
}

void DrawingView::showKeptView() {
  const KxDbObjectPointer<KxDbViewportTableRecord> record(kxdbGetCurVportTableRecordId(viewDatabase()));
  if (record) show(*record, surface.view);
}

void vrPropagateActiveViewChanges(IKstxDrawingSurface* surface, KxDbDatabase* database, bool all, int mode,
                                  bool remember, bool regenerate, const KxGePoint2d* fieldSize) {
  Machine::current().calls.add(L"vrPropagateActiveViewChanges", L"%d, %d, %d, %d", all, mode, remember,
                               regenerate);
  auto* view = surface ? dynamic_cast<GsView*>(surface->gsView()) : nullptr;
  if (!view) return;
  Camera camera(*view);
  if (fieldSize) {
    camera.fieldWidth = fieldSize->x;
    camera.fieldHeight = fieldSize->y;
    camera.applyTo(*view);
  }
  if (camera == view->kept) return;
  if (remember) view->previous.push_back(view->kept);
  view->kept = camera;
  const KxDbObjectPointer<KxDbViewportTableRecord> record(
      database && database->tilemode() ? kxdbGetCurVportTableRecordId(database) : KxDbObjectId(),
      KxDb::kForWrite);
  if (record) keep(camera, *record);
}

KxEdAutoSwichLockViewport::KxEdAutoSwichLockViewport(KxDbDatabase*, bool unlock) : unlocks_(unlock) {
  if (unlocks_) Machine::current().ledger.take(kUnlocked);
}
KxEdAutoSwichLockViewport::~KxEdAutoSwichLockViewport() {
  if (unlocks_) Machine::current().ledger.give(kUnlocked);
}
