/*
 * Copies views and coordinate systems between view records and layout viewports, and offers this
 * as a protocol object attached to the viewport classes. The interface gets untyped objects;
 * withClass finds the real class and calls a generic lambda with it, so that overloading picks the
 * right setCamera. The two kinds name their camera members differently and measure width
 * differently, which is why the camera is separate from the shared part in copyView.
 */
#include "host/kxdb/viewport_data.h"

#include <algorithm>

#include "host/view/kept_view.h"
#include "kxdb/database.h"
#include "kxdb/view_records.h"
#include "kxdb/viewport.h"
#include "kxdb/viewport_data.h"

KXRX_DEFINE_ABSTRACT(KxDbAbstractViewportData, KxRxObject)

namespace {

void setCamera(KxDbAbstractViewTableRecord& record, const KxDbAbstractViewTableRecord& view) {
  record.setTarget(view.target());
  record.setViewDirection(view.viewDirection());
  record.setViewTwist(view.viewTwist());
  record.setCenterPoint(view.centerPoint());
  record.setWidth(view.width());
  record.setHeight(view.height());
}

void setCamera(KxDbAbstractViewTableRecord& record, const KxDbViewport& view) {
  record.setTarget(view.viewTarget());
  record.setViewDirection(view.viewDirection());
  record.setViewTwist(view.twistAngle());
  record.setCenterPoint(view.viewCenter());
  // A layout viewport stores only the height of its view, so the width follows from its
  // proportions: 200 by 100 with a view height of 50 shows a width of 100.
  record.setWidth(view.viewHeight() * view.width() / view.height());
  record.setHeight(view.viewHeight());
}

void setCamera(KxDbViewport& viewport, const KxDbViewport& view) {
  viewport.setViewTarget(view.viewTarget());
  viewport.setViewDirection(view.viewDirection());
  viewport.setTwistAngle(view.twistAngle());
  viewport.setViewCenter(view.viewCenter());
  // No width is passed on; the target shows as much sideways as its own proportions give.
  viewport.setViewHeight(view.viewHeight());
}

// All of the view has to be seen there.
void setCamera(KxDbViewport& viewport, const KxDbAbstractViewTableRecord& view) {
  viewport.setViewTarget(view.target());
  viewport.setViewDirection(view.viewDirection());
  viewport.setTwistAngle(view.viewTwist());
  viewport.setViewCenter(view.centerPoint());
  // Takes the larger of the height and what the width needs here: a view 40 wide and 10 high in a
  // viewport of 200 by 100 needs 40 * 100 / 200 = 20.
  viewport.setViewHeight(std::max(view.height(), view.width() * viewport.height() / viewport.width()));
}

// Works for either kind on both sides, as long as both classes keep the same names for these
// members.
template <typename Viewport, typename View>
void copyView(Viewport& viewport, const View& view) {
  setCamera(viewport, view);
  viewport.setPerspectiveEnabled(view.perspectiveEnabled());
  viewport.setLensLength(view.lensLength());
  viewport.setFrontClipEnabled(view.frontClipEnabled());
  viewport.setFrontClipDistance(view.frontClipDistance());
  viewport.setBackClipEnabled(view.backClipEnabled());
  viewport.setBackClipDistance(view.backClipDistance());
  viewport.setVisualStyle(view.visualStyle());
  viewport.setRenderMode(view.renderMode());
}

template <typename Viewport>
void copyUcs(Viewport& viewport, const KxDbAbstractViewTableRecord& view) {
  KxGePoint3d origin;
  KxGeVector3d x, y;
  view.getUcs(origin, x, y);
  viewport.setUcs(origin, x, y);
  viewport.setUcsPerViewport(view.isUcsSavedWithViewport());
}

// Viewports share the drawing's coordinate system unless they have one of their own.
class ViewportData : public KxDbAbstractViewportData {
 public:
  void getUcs(const KxRxObject* viewport, KxGePoint3d& origin, KxGeVector3d& xAxis,
              KxGeVector3d& yAxis) const override {
    const auto* object = dynamic_cast<const KxDbObject*>(viewport);
    const KxDbDatabase* drawing = object ? object->database() : nullptr;
    // Without a drawing the caller's origin and axes stay as they were.
    if (!drawing) return;
    origin = drawing->ucsorg();
    xAxis = drawing->ucsxdir();
    yAxis = drawing->ucsydir();
  }
  KxGeMatrix3d viewToWorld(const KxRxObject* viewport) const override {
    if (const auto* record = dynamic_cast<const KxDbAbstractViewTableRecord*>(viewport))
      return axesOfView(record->viewDirection(), record->viewTwist());
    const auto* inLayout = dynamic_cast<const KxDbViewport*>(viewport);
    return inLayout ? axesOfView(inLayout->viewDirection(), inLayout->twistAngle()) : KxGeMatrix3d();
  }
  void setView(KxRxObject* viewport, const KxDbAbstractViewTableRecord* view) const override {
    // view is dereferenced as soon as the viewport is of a known class, so it mustn't be null.
    withClass(viewport, [&](auto& changed) { copyView(changed, *view); });
  }
  void setView(KxRxObject* viewport, const KxDbViewport* view) const override {
    withClass(viewport, [&](auto& changed) { copyView(changed, *view); });
  }
  void setUcs(KxRxObject* viewport, const KxDbAbstractViewTableRecord* view) const override {
    withClass(viewport, [&](auto& changed) { copyUcs(changed, *view); });
  }

 private:
  template <typename Change>
  static void withClass(KxRxObject* viewport, Change change) {
    if (auto* record = dynamic_cast<KxDbAbstractViewTableRecord*>(viewport)) change(*record);
    if (auto* inLayout = dynamic_cast<KxDbViewport*>(viewport)) change(*inLayout);
  }
};

}  // namespace

void addViewportData() {
  // One object without state serves both classes. It is static because only its address is handed
  // to addX, so it has to outlive this call.
  static ViewportData data;
  for (KxRxClass* viewports : {KxDbViewportTableRecord::desc(), KxDbViewport::desc()})
    viewports->addX(KxDbAbstractViewportData::desc(), &data);
}
