#include "utility/tray/acceleration.h"

#include <optional>

#include "access/host_access.h"
#include "access/host_view.h"
#include "access/working_drawing.h"
#include "kxcore/coordinates.h"
#include "kxcore/documents.h"
#include "kxcore/general_services.h"
#include "kxcore/host_ui.h"
#include "kxdb/layout.h"
#include "kxdb/open.h"
#include "kxdb/viewport.h"
#include "utility/tray/bubble_mgr.h"

namespace {

bool keepsLayoutPlace() { return getHostUiObject()->keepsLayoutPlace(workingDrawing()) == 1; }

// The viewport that shows the layout as a whole.
KxDbObjectId overallViewport() {
  const KxEdGeneralServices* services = hostGeneralServices();
  const KxDbObjectPointer<KxDbLayout> layout(services ? services->currentLayout(workingDrawing())
                                                      : KxDbObjectId());
  return layout ? layout->overallViewport() : KxDbObjectId();
}

// Fits the current layout to what the view shows, for as long as it lives.
class LayoutFittedToView {
 public:
  LayoutFittedToView() {
    const KxDbObjectPointer<KxDbViewport> viewport(overallViewport(), KxDb::kForWrite);
    KxGsView* view = gsViewOf(drawingViewOf(documentViewContext()));
    if (!viewport || !view) return;
    constexpr int kMargin = 18;
    KxGsPixelRect place;
    view->getViewport(place);
    const double width = std::abs(place.upperRight.x - place.lowerLeft.x) - kMargin;
    const double height = std::abs(place.upperRight.y - place.lowerLeft.y) - kMargin;
    const KxGeMatrix3d toWorld = vrtfScreen2World(view, nullptr);
    const KxGePoint3d lower = toWorld * KxGePoint3d{0, height, 0}, upper = toWorld * KxGePoint3d{width, 0, 0};
    viewport_ = viewport->objectId();
    before_ = {viewport->centerPoint(), viewport->width(), viewport->height()};
    set(*viewport, {toWorld * KxGePoint3d{width / 2, height / 2, 0}, std::abs(upper.x - lower.x),
                    std::abs(upper.y - lower.y)});
  }
  ~LayoutFittedToView() {
    const KxDbObjectPointer<KxDbViewport> viewport(viewport_, KxDb::kForWrite);
    if (viewport) set(*viewport, before_);
  }
  LayoutFittedToView(const LayoutFittedToView&) = delete;
  LayoutFittedToView& operator=(const LayoutFittedToView&) = delete;

 private:
  struct Place {
    KxGePoint3d centre;
    double width = 0, height = 0;
  };
  static void set(KxDbViewport& viewport, const Place& place) {
    viewport.setCenterPoint(place.centre);
    viewport.setWidth(place.width);
    viewport.setHeight(place.height);
  }

  KxDbObjectId viewport_;
  Place before_;
};

void switchView(const KxApDocument& document, bool on) {
  CVrInputCenter* view = drawingViewOf(const_cast<KxApDocument&>(document).documentViewContextOf());
  CVrViewDevice* device = view ? view->viewDevice() : nullptr;
  if (!device || !device->canBeAccelerated()) return;
  IKstxDrawingSurface* surface = device->drawingSurface();
  if (surface) surface->finishInteractiveDisplay(0);
  device->setAccelerated(on);
  if (KxGsView* shown = surface ? surface->gsView() : nullptr; shown && keepsLayoutPlace()) {
    KxGsClientViewInfo info;
    shown->getClientViewInfo(info);
    shown->setClientViewInfo(info);
  }
  if (surface) surface->refresh(nullptr, true);
}

}  // namespace

void switchAcceleration(bool on) {
  getHostUiObject()->setAccelerated(on);
  if (CBubbleMgr* tray = trayManager()) tray->performanceItem().refresh();
  std::optional<LayoutFittedToView> fitted;
  if (keepsLayoutPlace()) fitted.emplace();
  for (const auto documents = kxDocManagerPtr()->documentIterator(); !documents->done(); documents->next())
    switchView(*documents->document(), on);
}
