/*
 * Shows a slide over the current viewport in eye coordinates. subWorldDraw draws nothing and
 * answers false, so all the drawing is done by subViewportDraw. It covers the view with the
 * background colour first, then draws the records in their stored order, so that later ones lie
 * over earlier ones. Dots are left out.
 */
#include "slide/slide_drawable.h"

#include <algorithm>
#include <vector>

#include "access/view_background.h"
#include "kxgi/draw.h"

namespace {

void drawArea(KxGiViewportDraw& draw, const std::vector<KxGePoint3d>& points) {
  KxGiSubEntityTraits& traits = draw.subEntityTraits();
  // The caller goes on drawing with the same traits, so the fill type must be put back.
  const KxGiFillType before = traits.fillType();
  traits.setFillType(kKxGiFillAlways);
  draw.geometry().polygonEye(static_cast<int>(points.size()), points.data());
  traits.setFillType(before);
}

}  // namespace

RuntimeClass slideClass{L"CGrSlide", nullptr};

KxRxClass* CGrSlide::isA() const { return slideClass.descriptor; }

unsigned CGrSlide::subSetAttributes(KxGiSubEntityTraits*) { return 1; }
bool CGrSlide::subWorldDraw(KxGiWorldDraw*) { return false; }

void CGrSlide::subViewportDraw(KxGiViewportDraw* draw) {
  constexpr double kPartOfView = 0.95;
  // The negated comparisons also turn away NaN before the divisions below.
  if (records_.isEmpty() || !(highX_ > 0) || !(highY_ > 0)) return;
  KxGePoint2d low, high;
  draw->getViewportCorners(low, high);
  // The tighter direction decides: a view of 200 by 100 and a slide of 1000 by 1000 give 0.95 *
  // 0.1 = 0.095.
  const double scale = kPartOfView * std::min((high.x - low.x) / highX_, (high.y - low.y) / highY_);
  if (!(scale > 0)) return;

  KxGiSubEntityTraits& traits = draw->subEntityTraits();
  const KxCmEntityColor background = viewBackgroundColor();
  traits.setTrueColor(background);
  drawArea(*draw, {{low.x, low.y, 0}, {low.x, high.y, 0}, {high.x, high.y, 0}, {high.x, low.y, 0}});
  for (const SlideRecord& record : records_) {
    if (record.kind == SlideKind::Dot) continue;
    std::vector<KxGePoint3d> points;
    for (const POINT& point : record.points)
      points.push_back({point.x * scale + kPartOfView * low.x, point.y * scale + kPartOfView * low.y, 0});
    if (record.colour == 0)
      traits.setTrueColor(background);
    else
      traits.setColor(record.colour);
    if (record.kind == SlideKind::Fill)
      drawArea(*draw, points);
    else
      draw->geometry().polylineEye(static_cast<int>(points.size()), points.data());
  }
}
