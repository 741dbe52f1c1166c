#pragma once

#include "kxbase/geometry.h"
#include "kxbase/status.h"
#include "kxdb/object_id.h"

namespace KxDb {
enum OrthographicView { kNonOrthoView, kTopView, kBottomView, kFrontView, kBackView, kLeftView, kRightView };
}

// What all views of a drawing keep beside their camera: those with a name, the viewports of model space and
// those of layouts. The render mode is the number in which the view draws its visual style. Other members
// follow in some of their lists, so that nothing can be added here.
#define KXDB_VIEW_SETTINGS(F)                                  \
  F(double, lensLength, setLensLength, 50)                     \
  F(bool, frontClipEnabled, setFrontClipEnabled, false)        \
  F(double, frontClipDistance, setFrontClipDistance, 0)        \
  F(bool, backClipEnabled, setBackClipEnabled, false)          \
  F(double, backClipDistance, setBackClipDistance, 0)          \
  F(int, renderMode, setRenderMode, 0)                         \
  F(KxGePoint3d, ucsOrigin, setUcsOrigin, {})                  \
  F(KxGeVector3d, ucsXAxis, setUcsXAxis, KxGeVector3d::kXAxis) \
  F(KxGeVector3d, ucsYAxis, setUcsYAxis, KxGeVector3d::kYAxis) \
  F(bool, isUcsSavedWithViewport, setUcsPerViewport, false)

// What viewports keep besides. Nothing can be added here either.
#define KXDB_VIEWPORT_SETTINGS(F)                                          \
  F(int, circleSides, setCircleSides, 1000)                                \
  F(bool, snapEnabled, setSnapEnabled, false)                              \
  F(KxGePoint2d, snapBase, setSnapBase, {})                                \
  F(double, snapAngle, setSnapAngle, 0)                                    \
  F(int, snapPair, setSnapPair, 0)                                         \
  F(KxGePoint2d, snapIncrements, setSnapIncrements, (KxGePoint2d{10, 10})) \
  F(bool, gridEnabled, setGridEnabled, false)                              \
  F(KxGePoint2d, gridIncrements, setGridIncrements, (KxGePoint2d{10, 10})) \
  F(int, gridMajor, setGridMajor, 5)                                       \
  F(bool, isGridBoundToLimits, setGridBoundToLimits, true)                 \
  F(bool, iconEnabled, setIconEnabled, true)                               \
  F(bool, iconAtOrigin, setIconAtOrigin, true)

// The axes of the plane that is seen from the front from that side.
void kxdbOrthographicAxes(KxDb::OrthographicView side, KxGeVector3d& xAxis, KxGeVector3d& yAxis);

// Access to the coordinate system of a class with these settings.
template <typename View>
class KxDbUcsAccess {
 public:
  void getUcs(KxGePoint3d& origin, KxGeVector3d& xAxis, KxGeVector3d& yAxis) const {
    const auto& view = static_cast<const View&>(*this);
    origin = view.ucsOrigin();
    xAxis = view.ucsXAxis();
    yAxis = view.ucsYAxis();
  }
  Kstx::ErrorStatus setUcs(const KxGePoint3d& origin, const KxGeVector3d& xAxis, const KxGeVector3d& yAxis) {
    auto& view = static_cast<View&>(*this);
    view.setUcsOrigin(origin);
    view.setUcsXAxis(xAxis);
    return view.setUcsYAxis(yAxis);
  }
  Kstx::ErrorStatus setUcs(KxDb::OrthographicView side) {
    KxGeVector3d x, y;
    kxdbOrthographicAxes(side, x, y);
    return setUcs({}, x, y);
  }
};
