/*
 * Carries a view between the screen and the objects of a drawing that keep one, which are
 * viewports and view records. Kept holds what both have in common: read and write translate it for
 * each class, show and keptOf for the screen, and withClass chooses between the classes at run
 * time. To compare, the kept view is shown in a scratch view and the two cameras are held against
 * each other.
 */
#include "host/view/kept_view.h"

#include <algorithm>
#include <cmath>

#include "kxdb/view_records.h"
#include "kxdb/viewport.h"

namespace {

// The y axis of a view that isn't twisted.
KxGeVector3d upright(const KxGeVector3d& direction) {
  // Seen from (0, -1, 0), right is (1, 0, 0) and the result (0, 0, 1). Straight from above or
  // below the cross product vanishes, and the world's y axis is taken.
  const KxGeVector3d right = KxGeVector3d::kZAxis.crossProduct(direction);
  return right.isZeroLength() ? KxGeVector3d::kYAxis : direction.crossProduct(right).normal();
}

}  // namespace

KxGeMatrix3d axesOfView(const KxGeVector3d& direction, double twist) {
  const KxGeVector3d plain = upright(direction);
  const KxGeVector3d right = plain.crossProduct(direction).normal();
  // In plan view, plain is y and right is x, so a twist of a quarter turn makes the world's x axis
  // point up.
  const KxGeVector3d up = plain * std::cos(twist) + right * std::sin(twist);
  return KxGeMatrix3d::alignment({}, up.crossProduct(direction).normal(), up, direction.normal());
}

double twistOf(const KxGsView& view) {
  const KxGeVector3d direction = view.position() - view.target(), plain = upright(direction);
  const KxGeVector3d right = plain.crossProduct(direction).normal(), up = view.upVector();
  // The reverse of axesOfView: an up vector along right gives atan2(1, 0), a quarter turn.
  // Anything up to kLeastTwist becomes 0, so that rounding doesn't pass for a twist.
  const double twist = std::atan2(up.dotProduct(right), up.dotProduct(plain));
  return std::abs(twist) <= kLeastTwist ? 0 : twist;
}

namespace {

struct Kept {
  KxGePoint3d target;
  KxGeVector3d direction;
  KxGePoint2d centre;
  double twist = 0;
  double width = 0;
  double height = 0;
  bool isPerspective = false;
};

Kept read(const KxDbAbstractViewTableRecord& record) {
  return {record.target(), record.viewDirection(), record.centerPoint(),       record.viewTwist(),
          record.width(),  record.height(),        record.perspectiveEnabled()};
}
// Its width follows from its size on the paper.
Kept read(const KxDbViewport& viewport) {
  // Zero can't win the comparison in show, so a viewport is fitted by its height alone.
  constexpr double kAnyWidth = 0;
  return {viewport.viewTarget(),
          viewport.viewDirection(),
          viewport.viewCenter(),
          viewport.twistAngle(),
          kAnyWidth,
          viewport.viewHeight(),
          viewport.perspectiveEnabled()};
}

void write(const Kept& kept, KxDbAbstractViewTableRecord& record) {
  record.setTarget(kept.target);
  record.setCenterPoint(kept.centre);
  record.setViewDirection(kept.direction);
  record.setViewTwist(kept.twist);
  record.setWidth(kept.width);
  record.setHeight(kept.height);
  record.setPerspectiveEnabled(kept.isPerspective);
}
void write(const Kept& kept, KxDbViewport& viewport) {
  viewport.setViewTarget(kept.target);
  viewport.setViewCenter(kept.centre);
  viewport.setViewDirection(kept.direction);
  viewport.setTwistAngle(kept.twist);
  viewport.setViewHeight(kept.height);
  viewport.setPerspectiveEnabled(kept.isPerspective);
}

template <typename View>
KxGsViewLens lensOf(const View& kept) {
  return {kept.frontClipEnabled(), kept.frontClipDistance(), kept.backClipEnabled(), kept.backClipDistance(),
          kept.lensLength()};
}
template <typename View>
void setLens(const KxGsViewLens& lens, View& kept) {
  kept.setFrontClipEnabled(lens.isFrontClipped);
  kept.setFrontClipDistance(lens.frontClip);
  kept.setBackClipEnabled(lens.isBackClipped);
  kept.setBackClipDistance(lens.backClip);
  kept.setLensLength(lens.length);
}

// The centre stays zero, because the view's target already stands for the middle of what is seen.
Kept keptOf(const GsView& view) {
  const KxGeVector3d direction = view.position() - view.target();
  return {view.target(),      direction,           {}, twistOf(view), view.fieldWidth(),
          view.fieldHeight(), view.isPerspective()};
}

// Shows all of the field that was kept, whatever the proportions of the view.
void show(const Kept& kept, GsView& view) {
  const KxGeVector3d up = axesOfView(kept.direction, kept.twist) * KxGeVector3d::kYAxis;
  // A field 40 wide and 10 high, in a view twice as wide as high, gets the greater of 10 and 40 /
  // 2: it is shown 20 high and 40 wide.
  const double height = std::max(kept.height, kept.width / proportionsOf(view));
  view.setView(kept.target + kept.direction, kept.target, up, height * proportionsOf(view), height,
               kept.isPerspective ? KxGsView::kPerspective : KxGsView::kParallel);
  // The centre is measured along the view's own axes, so this has to follow setView, which
  // establishes them.
  view.dolly(kept.centre.x, kept.centre.y, 0);
}

// Calls back with the object as what it is.
template <typename Object, typename Use>
void withClass(Object& object, Use use) {
  using Record = std::conditional_t<std::is_const_v<Object>, const KxDbAbstractViewTableRecord,
                                    KxDbAbstractViewTableRecord>;
  using Viewport = std::conditional_t<std::is_const_v<Object>, const KxDbViewport, KxDbViewport>;
  // An object of neither class is passed over without a call. A const object is handed on as
  // const.
  if (object.isKindOf(KxDbAbstractViewTableRecord::desc())) use(static_cast<Record&>(object));
  if (object.isKindOf(KxDbViewport::desc())) use(static_cast<Viewport&>(object));
}

}  // namespace

void showKept(const KxDbObject& object, GsView& view) {
  withClass(object, [&](const auto& kept) {
    show(read(kept), view);
    view.setLens(lensOf(kept));
    view.setVisualStyle(kept.visualStyle());
    view.setMode(kept.renderMode());
  });
  view.kept = Camera(view);
}

bool showsKept(const GsView& view, const KxDbObject& kept) {
  KxGsPixelRect place;
  view.getViewport(place);
  KxGsClientViewInfo info;
  view.getClientViewInfo(info);
  GsView other;
  // The scratch view needs the same place before anything is shown in it, since show fits the
  // field to the proportions.
  other.setViewport(place);
  other.setClientViewInfo(info);
  showKept(kept, other);
  Camera seen(view);
  if (kept.isKindOf(KxDbViewport::desc())) seen.fieldWidth = other.fieldWidth();  // which it doesn't keep
  return seen.looksLike(Camera(other));
}

void takeView(const GsView& view, KxDbObject& object) {
  withClass(object, [&](auto& kept) {
    write(keptOf(view), kept);
    setLens(view.lens(), kept);
  });
}

void keepView(const GsView& view, KxDbObject& object) {
  // Taking the view regardless would move a kept centre into the target, and so change the object
  // though it looks the same.
  if (!showsKept(view, object)) takeView(view, object);
}
