/*
 * Turns a view about a centre while the mouse drags and, in continuous mode, by timer ticks after
 * the release. beginDrag stores the camera and the pressed point in eye coordinates. track works
 * out the whole turn from that stored state for each new point, so the rounding of single moves
 * doesn't add up; constrained mode gets its turn from turntableTo, the others from turnTo.
 * onRelease converts the drag into an angle for each tick, which onTick applies to the view as it
 * then stands. All three do nothing without the dragView_ that beginDrag sets.
 */
#include "view/orbit_tracker.h"

#include <algorithm>
#include <numbers>

#include "access/cursors.h"
#include "access/host_view.h"
#include "view/orbit_centre.h"
#include "view/orbit_spin.h"
#include "view/view_notices.h"
#include "win/time.h"

namespace {

constexpr double kPi = std::numbers::pi;
constexpr double kNoMove = 1e-10;

// Counted about an axis at a right angle to both, from 0 to 2 pi.
double angleAbout(const KxGeVector3d& axis, const KxGeVector3d& from, const KxGeVector3d& to) {
  const double angle = std::atan2(axis.dotProduct(from.crossProduct(to)), from.dotProduct(to));
  // atan2 answers within -pi to pi, so a quarter turn backwards comes as -pi/2 and leaves as 3
  // pi/2.
  return angle < 0 ? angle + 2 * kPi : angle;
}

// Turns the camera, which keeps its exact distance from the target.
void applyViewTransform(KxGsView& view, const KxGeMatrix3d& turn, const KxGePoint3d& position,
                        const KxGePoint3d& target, const KxGeVector3d& up) {
  const KxGePoint3d turned = turn * target;
  // Only the direction comes from the turned position. The distance is measured before the turn,
  // so rounding can't move the camera in or out over many ticks.
  const KxGeVector3d direction = (turn * position - turned).normal();
  view.setView(turned + direction * position.distanceTo(target), turned, turn * up, view.fieldWidth(),
               view.fieldHeight(), view.isPerspective() ? KxGsView::kPerspective : KxGsView::kParallel);
}

}  // namespace

CVr3dOrbitTracker::CVr3dOrbitTracker(CVrInputCenter* drawingView, const std::optional<KxGePoint3d>& centre,
                                     OrbitMode mode, bool noHitTest)
    : CGsCmdPointTracker(drawingView),
      axisKind_(axisOf(mode)),
      centre_(centre.value_or(KxGePoint3d())),
      centreFixed_(centre.has_value()),
      mode_(mode),
      noHitTest_(noHitTest) {
  timerPeriod = 33;
  refreshOrbitAids();
}

CVr3dOrbitTracker::~CVr3dOrbitTracker() { CVr3dOrbitTracker::onEnd(); }

CVr3dOrbitTracker::Axis CVr3dOrbitTracker::axisOf(OrbitMode mode) {
  switch (mode) {
    case OrbitMode::Horizontal:
      return Axis::Horizontal;
    case OrbitMode::Up:
      return Axis::Up;
    case OrbitMode::Roll:
      return Axis::Roll;
    default:
      return Axis::Across;
  }
}

void CVr3dOrbitTracker::setMode(OrbitMode mode) {
  mode_ = mode;
  axisKind_ = axisOf(mode);
  levelled_ = false;
  spinAngle_ = 0;
  refreshOrbitAids();
}

void CVr3dOrbitTracker::beginDrag(KxGsView* graphicsView, const KxGePoint3d& point) {
  if (!graphicsView) return;
  if (!centreFixed_) updateAutoCentre(*graphicsView);
  // The point stays where it is on the screen when the view is levelled.
  startEye_ = graphicsView->viewingMatrix() * point;
  startEye_.z = 0;
  // Levelling changes the camera, so it comes before the fields below are read from it. Otherwise
  // the first move would undo it.
  if (!levelled_ && mode_ == OrbitMode::Constrained) level(*graphicsView);

  dragView_ = graphicsView;
  startPosition_ = graphicsView->position();
  startTarget_ = graphicsView->target();
  startUp_ = graphicsView->upVector();
  horizontal_ = startUp_.crossProduct(startTarget_ - startPosition_).normal();
  eyeToWorld_ = graphicsView->viewingMatrix().inverse();
  // A drag of twice the radius makes half a turn: with a radius of 50 the scale is 100, and a drag
  // of 25 turns by pi/4.
  dragScale_ = 2 * arcBallRadius(graphicsView->fieldWidth(), graphicsView->fieldHeight());
  if (!noHitTest_ && (mode_ == OrbitMode::Free || mode_ == OrbitMode::Continuous))
    axisKind_ = arcBallHitTest(*graphicsView, point);
  pressTicks_ = GetTickCount();
  spinAngle_ = 0;
}

// Rolls the view until the world stands upright in it. A small tilt is left.
void CVr3dOrbitTracker::level(KxGsView& graphicsView) {
  constexpr double kLeftAlone = kPi / 180;
  // Set even when nothing needs rolling, so the view is levelled at one press only until setMode
  // clears this.
  levelled_ = true;
  const KxGeVector3d up = graphicsView.viewingMatrix() * KxGeVector3d::kZAxis;
  const bool isPlan = KxGeVector3d{up.x, up.y, 0}.isZeroLength();
  // Clockwise from the top of the screen: a Z axis that shows as (1, 0), to the right, gives pi/2.
  // In a plan view it has no direction on the screen, so nothing is rolled.
  const double tilt = isPlan ? 0 : std::atan2(up.x, up.y);
  if (std::abs(tilt) <= kLeftAlone) return;
  const KxGeVector3d towardsViewer = graphicsView.viewingMatrix().inverse() * KxGeVector3d::kZAxis;
  const KxGeMatrix3d back = KxGeMatrix3d::rotation(-tilt, towardsViewer, graphicsView.target());
  applyViewTransform(graphicsView, back, graphicsView.position(), graphicsView.target(),
                     graphicsView.upVector());
}

CVr3dOrbitTracker::Axis CVr3dOrbitTracker::arcBallHitTest(const KxGsView& graphicsView,
                                                          const KxGePoint3d& point) {
  const KxGePoint3d eye = graphicsView.viewingMatrix() * point;
  const double radius = arcBallRadius(graphicsView.fieldWidth(), graphicsView.fieldHeight());
  const auto isOnHandle = [&](double x, double y) {
    return eye.distanceTo({x, y, 0}) <= radius / kHandlesPerArcBall;
  };
  // The handles are centred on the circle and overlap both its inside and its outside, so they are
  // tried first.
  if (isOnHandle(0, radius) || isOnHandle(0, -radius)) return Axis::Horizontal;
  if (isOnHandle(radius, 0) || isOnHandle(-radius, 0)) return Axis::Up;
  return eye.distanceTo(KxGePoint3d::kOrigin) <= radius ? Axis::Across : Axis::Roll;
}

CVr3dOrbitTracker::Turn CVr3dOrbitTracker::turnTo(const KxGePoint3d& eye) const {
  const double dx = eye.x - startEye_.x, dy = eye.y - startEye_.y;
  const double perUnit = kPi / dragScale_;
  switch (axisKind_) {
    case Axis::Horizontal:
      return {horizontal_, -dy * perUnit};
    case Axis::Up:
      return {startUp_, -dx * perUnit};
    case Axis::Across:
      // The axis lies in the screen at a right angle to the drag: a drag to the right, (1, 0),
      // turns about the screen's vertical.
      return {eyeToWorld_ * KxGeVector3d{-dy, dx, 0}.normal(), -std::hypot(dx, dy) * perUnit};
    case Axis::Roll:
      break;
  }
  const KxGePoint3d centre = dragView_->viewingMatrix() * centre_;
  const KxGeVector3d to{eye.x - centre.x, eye.y - centre.y, 0};
  const KxGeVector3d from{startEye_.x - centre.x, startEye_.y - centre.y, 0};
  // Counted from the new point back to the pressed one, then folded to between -pi and pi. A
  // quarter turn counterclockwise on the screen gives 3 pi/2 here and pi/2 about the viewing
  // direction.
  const double angle = angleAbout(KxGeVector3d::kZAxis, to, from);
  return {startTarget_ - startPosition_, angle < kPi ? -angle : 2 * kPi - angle};
}

KxGeMatrix3d CVr3dOrbitTracker::turntableTo(const KxGePoint3d& eye) const {
  const double perUnit = kPi / dragScale_;
  const double dx = eye.x - startEye_.x;
  const KxGeVector3d x = eyeToWorld_ * KxGeVector3d::kXAxis, z = eyeToWorld_ * KxGeVector3d::kZAxis;

  // From the pole above down to the one below. A hair beyond either counts as the pole itself.
  double elevation = 2 * kPi - angleAbout(x, z, KxGeVector3d::kZAxis);
  // A level view has pi/2, so its tilt may run from -pi/2 to pi/2. Just past the upper pole the
  // difference jumps to nearly 2 pi, which is why values above 1.5 pi become 0.
  elevation = elevation > 1.5 * kPi ? 0 : std::min(elevation, kPi);
  const double tilt = std::clamp((eye.y - startEye_.y) * perUnit, -elevation, kPi - elevation);

  KxGeMatrix3d turn;
  if (std::abs(dx) > kNoMove) turn = KxGeMatrix3d::rotation(-dx * perUnit, KxGeVector3d::kZAxis, centre_);
  // The tilt acts first, about the screen's x axis as it was at the press, and the turn about the
  // world's Z follows. In the other order the tilt would use an axis that the view has already
  // left.
  if (std::abs(tilt) > kNoMove) turn = turn * KxGeMatrix3d::rotation(tilt, x, centre_);
  return turn;
}

void CVr3dOrbitTracker::track(const KxGePoint3d& point) {
  if (!dragView_) return;
  const KxGePoint3d eye = dragView_->viewingMatrix() * point;
  KxGeMatrix3d turn;
  if (mode_ == OrbitMode::Constrained) {
    turn = turntableTo(eye);
  } else {
    const auto [axis, angle] = turnTo(eye);
    turn = KxGeMatrix3d::rotation(angle, axis, centre_);
  }
  applyViewTransform(*dragView_, turn, startPosition_, startTarget_, startUp_);
  if (IKstxDrawingSurface* surface = surfaceOf(view)) surface->refresh(nullptr, true);
  notifyViewChanged();
}

// The drag goes on as a spin that turns as fast as the drag did on the whole.
void CVr3dOrbitTracker::onRelease(const KxGePoint3d& point) {
  if (!dragView_) return;
  const auto [axis, angle] = turnTo(dragView_->viewingMatrix() * point);
  spinAxis_ = axis;
  spinAngle_ = angle;
  // An angle of 1 over 330 ms becomes 0.1 for a tick of 33 ms. With no time elapsed the angle
  // stays whole, which avoids a division by zero. The unsigned difference also holds when the tick
  // count wraps.
  if (const DWORD elapsed = GetTickCount() - pressTicks_) spinAngle_ *= 1.0 * timerPeriod / elapsed;
}

void CVr3dOrbitTracker::onTick() {
  IKstxDrawingSurface* surface = surfaceOf(view);
  if (!dragView_ || !surface) return;
  applyViewTransform(*dragView_, KxGeMatrix3d::rotation(spinAngle_, spinAxis_, centre_),
                     dragView_->position(), dragView_->target(), dragView_->upVector());
  if (surface->displayModeFlag()) return;
  surface->setInteractive(true);
  surface->refresh(nullptr, true);
  surface->setInteractive(false);
}

void CVr3dOrbitTracker::resumeSpin() {
  KxGsView* graphicsView = gsViewOf(view);
  if (!orbitSpinState.valid || !graphicsView) return;
  const KxGePoint3d pressed{orbitSpinState.startPoint.x, orbitSpinState.startPoint.y, 0};
  // The saved point is in eye coordinates, while beginDrag takes a world point. It also clears
  // spinAngle_, so the saved spin is put back after it.
  beginDrag(graphicsView, graphicsView->viewingMatrix().inverse() * pressed);
  spinAngle_ = orbitSpinState.spinAngle;
  spinAxis_ = orbitSpinState.spinAxis;
}

void CVr3dOrbitTracker::updateAutoCentre(const KxGsView& graphicsView) {
  constexpr int kMostCompared = 3000;
  const KxArray<KxDbObjectId> shown = objectsInView(graphicsView);
  const auto isShown = [&](const KxDbObjectId& id) { return shown.contains(id); };
  // The centre is kept while the objects it was found from are all still shown: with 10 noted and
  // 12 shown, those 10 among them, nothing changes. Above 3000 shown it is worked out anew.
  const bool isSame = !autoCentreIds_.isEmpty() && autoCentreIds_.length() <= shown.length() &&
                      shown.length() <= kMostCompared &&
                      std::all_of(autoCentreIds_.begin(), autoCentreIds_.end(), isShown);
  if (isSame) return;
  autoCentreIds_ = shown;
  const std::optional<KxGePoint3d> middle = middleOf(shown);
  // Where no middle is found, an earlier one stays. The view's target serves only until the first
  // is found.
  if (middle || !hasAutoCentre_) centre_ = middle.value_or(graphicsView.target());
  hasAutoCentre_ = hasAutoCentre_ || middle;
}

int CVr3dOrbitTracker::cursorId(const KxGePoint3d& point) {
  Axis axis = axisKind_;
  if (!dragView_ && mode_ == OrbitMode::Continuous) axis = Axis::Across;
  const KxGsView* graphicsView = gsViewOf(view);
  if (!dragView_ && mode_ == OrbitMode::Free && !noHitTest_ && graphicsView)
    axis = arcBallHitTest(*graphicsView, point);
  switch (axis) {
    case Axis::Horizontal:
      return kOrbitHorizontalCursor;
    case Axis::Up:
      return kOrbitUpCursor;
    case Axis::Roll:
      return kOrbitRollCursor;
    default:
      return kOrbitCursor;
  }
}
