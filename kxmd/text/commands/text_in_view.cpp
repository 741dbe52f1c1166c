#include "text/commands/text_in_view.h"

#include <algorithm>
#include <array>
#include <cmath>

#include "access/fuzzy_equal.h"
#include "access/host_view.h"
#include "access/round.h"
#include "access/user_plane.h"
#include "kxbase/error.h"
#include "kxcore/coordinates.h"
#include "kxcore/drawing_view.h"
#include "kxdb/open.h"
#include "kxdb/text.h"
#include "kxdb/text_style.h"
#include "kxgi/extents.h"
#include "text/editor/followed_view.h"

namespace {

using Corners = std::array<KxGePoint3d, 4>;

struct Area {
  double left, top, right, bottom;
};

bool isVertical(const KxDbText& text) {
  const KxDbObjectPointer<KxDbTextStyleTableRecord> style(text.textStyle());
  return style && style->isVertical();
}

// On the screen; the box lies along the longer side of the text.
Corners screenCorners(KxDbText& text) {
  KxGePoint3d least, most;
  kxgiGetDrawableExtents(text, least, most);
  const double x = std::abs(most.x - least.x), y = std::abs(most.y - least.y);
  const double width = std::max(x, y), height = std::min(x, y);
  const KxGePoint3d at = text.position();
  const KxGeMatrix3d toScreen = vrtfWorld2Screen(nullptr, nullptr);
  Corners corners{at, at + KxGeVector3d{width, 0, 0}, at + KxGeVector3d{width, height, 0},
                  at + KxGeVector3d{0, height, 0}};
  for (KxGePoint3d& corner : corners) corner = toScreen * corner;
  return corners;
}

bool readViewArea(Area& area) {
  IKstxDrawingSurface* surface = surfaceOf(currentDrawingView());
  if (!surface || !surface->gsView()) return false;
  KxGsPixelRect place;
  surface->gsView()->getViewport(place);
  area = {static_cast<double>(place.lowerLeft.x), static_cast<double>(place.upperRight.y),
          static_cast<double>(place.upperRight.x), static_cast<double>(place.lowerLeft.y)};
  return area.left < area.right && area.top < area.bottom;
}

bool leaves(const Corners& corners, const Area& area) {
  constexpr double kOnEdge = 1e-7;
  return std::any_of(corners.begin(), corners.end(), [&](const KxGePoint3d& at) {
    return at.x < area.left - kOnEdge || at.x > area.right + kOnEdge || at.y < area.top - kOnEdge ||
           at.y > area.bottom + kOnEdge;
  });
}

// From the middle of the text to the middle of the view.
POINT wayToMiddle(const Corners& corners, const Area& area) {
  const auto [left, right] =
      std::minmax_element(corners.begin(), corners.end(), [](auto& a, auto& b) { return a.x < b.x; });
  const auto [top, bottom] =
      std::minmax_element(corners.begin(), corners.end(), [](auto& a, auto& b) { return a.y < b.y; });
  return {static_cast<int>(area.left + area.right) / 2 - roundToInt((left->x + right->x) / 2),
          static_cast<int>(area.top + area.bottom) / 2 - roundToInt((top->y + bottom->y) / 2)};
}

bool standsOnItsHead(const KxDbText& text) {
  const double angle = text.rotation();
  const bool isMirrored = angle > M_PI / 4 && angle < 7 * M_PI / 4 && text.isMirroredInY() &&
                          (text.normal() - userNormal()).isZeroLength();
  return isMirrored || fuzzyEqual(angle, M_PI, 1e-10);
}

}  // namespace

TextInView::TextInView(KxDbText& text) : text_(text), rotation_(text.rotation()) {
  if (const KxGsView* shown = currentGraphicsView()) start_ = present_ = shown->target();
  Area area;
  if (isVertical(text) && readViewArea(area)) {
    const Corners corners = screenCorners(text);
    try {
      if (leaves(corners, area)) {
        const POINT way = wayToMiddle(corners, area);
        panBy(way.x, way.y);
      }
    } catch (const KxError&) {  // too far away to be shown in the middle
    }
  }
  if (!standsOnItsHead(text)) return;
  isTurned_ = true;
  text.setRotation(rotation_ + M_PI);
}

TextInView::~TextInView() {
  if (isTurned_) text_.setRotation(rotation_);
  const KxGeMatrix3d toScreen = vrtfWorld2Screen(nullptr, nullptr);
  const KxGeVector3d back = toScreen * present_ - toScreen * start_;
  if (!back.isZeroLength()) moveShownDrawing(static_cast<int>(back.x), static_cast<int>(back.y));
}

void TextInView::panBy(int x, int y) {
  if (x == 0 && y == 0) return;
  moveShownDrawing(x, y);
  if (const KxGsView* shown = currentGraphicsView()) present_ = shown->target();
}
