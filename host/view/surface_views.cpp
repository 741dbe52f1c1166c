#include "host/host.h"
#include "kxdb/block.h"
#include "kxdb/viewport.h"

namespace {
constexpr int kPaper = 1;       // CVPORT of a layout as a whole
constexpr int kModelSpace = 2;  // and of model space
}  // namespace

void DrawingSurface::setViewport(const KxGsPixelRect& place) {
  place_ = place;
  view.setViewport(place);
  layoutView.setViewport(place);
}

int DrawingSurface::viewportNumber() const {
  if (document_.database->tilemode()) return kModelSpace;
  const KxDbObjectPointer<KxDbViewport> viewport(activeViewport_);
  return viewport ? viewport->number() : kPaper;
}

bool DrawingSurface::activateViewport(int number) {
  if (document_.database->tilemode()) return number == kModelSpace;
  const KxDbObjectId id = findViewport(number);
  if (id.isNull() && number != kPaper) return false;
  activeViewport_ = id;
  return true;
}

KxDbObjectId DrawingSurface::findViewport(int number) const {
  const KxDbObjectPointer<KxDbBlockTableRecord> paper(document_.database->paperSpaceId());
  for (const KxDbObjectId id : paper->entityIds()) {
    const KxDbObjectPointer<KxDbViewport> viewport(id);
    if (viewport && viewport->number() == number) return id;
  }
  return {};
}

GsView& DrawingSurface::currentView() {
  if (document_.database->tilemode()) return view;
  const KxDbObjectPointer<KxDbViewport> viewport(activeViewport_);
  if (!viewport) return layoutView;

  const auto [entry, isNew] = viewportViews_.try_emplace(activeViewport_);
  GsView& shown = entry->second;
  const KxGeVector3d half{viewport->width() / 2, viewport->height() / 2, 0};
  const auto pixel = [&](const KxGePoint3d& paper) {
    const KxGePoint3d at = layoutView.worldToDeviceMatrix() * paper;
    return POINT{static_cast<LONG>(std::lround(at.x)), static_cast<LONG>(std::lround(at.y))};
  };
  shown.setViewport({pixel(viewport->centerPoint() - half), pixel(viewport->centerPoint() + half)});
  if (!isNew) return shown;
  shown.setClientViewInfo({activeViewport_});
  shown.setView(view.position(), view.target(), view.upVector(), viewport->width(), viewport->height());
  shown.kept = Camera(shown);
  return shown;
}

bool DrawingSurface::panByPixels(const POINT& offset, int) {
  GsView& shown = currentView();
  if (!mayChange(shown)) return false;
  KxGsPixelRect place;
  shown.getViewport(place);
  shown.dolly(offset.x * shown.fieldWidth() / (place.upperRight.x - place.lowerLeft.x),
              offset.y * shown.fieldHeight() / (place.upperRight.y - place.lowerLeft.y), 0);
  return true;
}

bool DrawingSurface::zoomAtPixel(const POINT& at, double factor, int) {
  GsView& shown = currentView();
  if (!mayChange(shown)) return false;
  const Camera before(shown);
  const KxGePoint3d pixel{static_cast<double>(at.x), static_cast<double>(at.y), 0};
  const KxGePoint3d point = shown.viewingMatrix() * (shown.worldToDeviceMatrix().inverse() * pixel);
  Camera after = before;
  after.fieldWidth /= factor;
  after.fieldHeight /= factor;
  after.applyTo(shown);
  const bool isReached = std::abs(shown.fieldHeight() - after.fieldHeight) <= after.fieldHeight * 1e-9;
  if (isReached)
    shown.dolly(point.x * (1 - 1 / factor), point.y * (1 - 1 / factor), 0);
  else
    before.applyTo(shown);
  return isReached;
}
