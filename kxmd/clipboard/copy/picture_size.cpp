#include "clipboard/copy/picture_size.h"

#include <algorithm>
#include <cmath>
#include <memory>

#include "access/screen_area.h"
#include "kxbase/status.h"
#include "kxcore/coordinates.h"
#include "kxcore/screen_size.h"
#include "kxdb/entity.h"
#include "kxdb/open.h"
#include "kxgi/extents.h"

namespace {

constexpr double kSmallestWidth = 800;
constexpr double kMost = 1e100;  // of a side, so that they can still be compared

struct PixelBox {
  void add(const KxGePoint3d& point) {
    if (!std::isfinite(point.x) || !std::isfinite(point.y)) return;
    left = std::min(left, point.x), right = std::max(right, point.x);
    top = std::min(top, point.y), bottom = std::max(bottom, point.y);
  }
  double width() const { return std::clamp(right - left, 0.0, kMost); }
  double height() const { return std::clamp(bottom - top, 0.0, kMost); }

  double left = HUGE_VAL, top = HUGE_VAL, right = -HUGE_VAL, bottom = -HUGE_VAL;
};

// Measures copies, so that the objects stay as they are, to the last digit.
PixelBox pixelsOf(const KxArray<KxDbObjectId>& ids) {
  KxGeMatrix3d userToWorld;
  kxdbUcsMatrix(userToWorld, nullptr);
  const KxGeMatrix3d worldToUser = userToWorld.inverse();
  const KxGeMatrix3d userToPixels = vrtfWorld2Screen(nullptr, nullptr) * userToWorld;
  PixelBox box;
  for (const KxDbObjectId& id : ids) {
    const KxDbObjectPointer<KxDbEntity> entity(id);
    if (!entity || entity->visibility() == KxDb::kInvisible) continue;
    KxDbEntity* made = nullptr;
    entity->getTransformedCopy(worldToUser, made);
    const std::unique_ptr<KxDbEntity> copy(made);
    KxGePoint3d least, most;
    if (!copy || !kxgiGetDrawableExtents(*copy, least, most)) continue;
    for (const double x : {least.x, most.x})
      for (const double y : {least.y, most.y})
        for (const double z : {least.z, most.z}) box.add(userToPixels * KxGePoint3d(x, y, z));
  }
  return box;
}

// A thin picture would only grow in its other direction.
void growTo800(PictureSize& size) {
  while (size.width >= 1 && size.height >= 1 && size.width < kSmallestWidth) {
    size.width *= 2;
    size.height *= 2;
  }
}

std::optional<PictureSize> screenSize() {
  KxGePoint2d screen;
  if (kxedGetFullScreensize(screen) != RTNORM) return std::nullopt;
  return PictureSize{std::trunc(screen.x), std::trunc(screen.y)};
}

void cutToView(PictureSize& size, const PixelBox& box, const RECT& view) {
  const auto part = [](double outside, double all) { return outside > 0 ? outside / all : 0; };
  size.rightCut = part(box.right - view.right, box.width());
  size.leftCut = part(view.left - box.left, box.width());
  size.topCut = part(view.top - box.top, box.height());
  size.bottomCut = part(box.bottom - view.bottom, box.height());
}

}  // namespace

std::optional<PictureSize> computePictureSize(const KxArray<KxDbObjectId>& ids, int& extent) {
  if (extent == kWholeScreen) return screenSize();
  const PixelBox box = pixelsOf(ids);
  PictureSize size{std::trunc(2 * box.width()), std::trunc(2 * box.height())};
  growTo800(size);
  const std::optional<RECT> view = extent == kSeenObjects ? drawingViewArea() : std::nullopt;
  if (!view) return size;
  if (view->left >= box.right || box.left >= view->right || box.top >= view->bottom ||
      view->top >= box.bottom) {
    extent = kWholeScreen;
    std::optional<PictureSize> screen = screenSize();
    if (screen) growTo800(*screen);
    return screen;
  }
  cutToView(size, box, *view);
  return size;
}
