/*
 * Keeps a camera as position, target, up vector and field size, and builds from it the matrices
 * that take world points to pixels. The size of the field changes only through setView(), which
 * keeps it within limits, while roll() and dolly() alter the camera directly. Eye coordinates have
 * their origin in the target and z towards the viewer; dolly() and zoomExtents() both work in
 * them.
 */
#include "kxgs/view.h"

#include <algorithm>
#include <cmath>

#include "host/kxgs/fitting.h"
#include "platform/machine/call_log.h"
#include "platform/machine/ledger.h"
#include "platform/machine/machine.h"

namespace {

// Beyond these, neighbouring pixels could no longer be told apart.
constexpr double kSmallestField = 1e-9;  // in proportion to the distance from the origin
constexpr double kLargestField = 1e15;

bool isFinite(const KxGeVector3d& v) {
  return std::isfinite(v.x) && std::isfinite(v.y) && std::isfinite(v.z);
}

// As far as the two directions allow it.
KxGeVector3d perpendicular(const KxGeVector3d& up, const KxGeVector3d& sight) {
  const KxGeVector3d z = sight.normal();
  // Takes away the part of up that runs along the line of sight. Nothing is left where the two are
  // parallel; up then stays as it is, and viewingMatrix() finds a substitute.
  const KxGeVector3d across = up.normal() - z * up.normal().dotProduct(z);
  return across.isZeroLength() ? up : across.normal();
}

}  // namespace

KxGsView::~KxGsView() = default;
KxGsViewEx::~KxGsViewEx() = default;

void KxGsView::setView(const KxGePoint3d& position, const KxGePoint3d& target, const KxGeVector3d& up,
                       double fieldWidth, double fieldHeight, Projection projection) {
  const bool isPossible = isFinite(position.asVector()) && isFinite(target.asVector()) && isFinite(up) &&
                          std::isfinite(fieldWidth) && std::isfinite(fieldHeight) && fieldWidth > 0 &&
                          fieldHeight > 0;
  // Impossible values leave the whole view as it was, not just the field.
  if (!isPossible) return;
  const double nearest = kSmallestField * std::max(1.0, target.asVector().length());
  // Width and height share one scale, so the proportions survive the limits. With the target 1e6
  // from the origin the least height is 1e-3: a field of 2e-4 by 1e-4 is scaled by 10 to 2e-3 by
  // 1e-3.
  const double scale = std::clamp(fieldHeight, nearest, kLargestField) / fieldHeight;
  position_ = position;
  target_ = target;
  up_ = perpendicular(up, position - target);
  fieldWidth_ = fieldWidth * scale;
  fieldHeight_ = fieldHeight * scale;
  projection_ = projection;
}

void KxGsView::zoom(double factor) {
  // A factor of 2 halves the field, which shows things twice as large. Zero, negative factors and
  // NaN do nothing.
  if (factor > 0) scaleField(*this, 1 / factor);
}

void KxGsView::roll(double angle) { up_ = KxGeMatrix3d::rotation(angle, position_ - target_) * up_; }

void KxGsView::dolly(double x, double y, double z) {
  const KxGeVector3d by = viewingMatrix().inverse() * KxGeVector3d{x, y, z};
  if (!isFinite(by)) return;
  // Position and target move by the same vector, so direction and distance stay.
  position_ = position_ + by;
  target_ = target_ + by;
}

void KxGsView::zoomExtents(const KxGePoint3d& lower, const KxGePoint3d& upper) {
  const KxGeMatrix3d toEye = viewingMatrix();
  fitPoints(*this, {toEye * lower, toEye * upper});
}

KxGeMatrix3d KxGsView::viewingMatrix() const {
  const KxGeVector3d back = position_ - target_;
  const KxGeVector3d z = back.isZeroLength() ? KxGeVector3d::kZAxis : back.normal();
  KxGeVector3d x = up_.normal().crossProduct(z);
  // Up is parallel to the line of sight or zero. Seen straight from above, z is (0, 0, 1), and the
  // Y axis crossed with it gives X as the direction to the right.
  if (x.isZeroLength())
    x = (std::abs(z.z) < 0.5 ? KxGeVector3d::kZAxis : KxGeVector3d::kYAxis).crossProduct(z);
  x = x.normal();
  const KxGeVector3d y = z.crossProduct(x);
  const KxGeMatrix3d turn{{{x.x, x.y, x.z, 0}, {y.x, y.y, y.z, 0}, {z.x, z.y, z.z, 0}, {0, 0, 0, 1}}};
  return turn * KxGeMatrix3d::translation(-target_.asVector());
}

KxGeMatrix3d KxGsView::projectionMatrix() const {
  const double distance = position_.distanceTo(target_);
  // Makes w = 1 - z / distance. In the plane through the target w is 1, so the field has its
  // stated size there; halfway to the camera w is 0.5 and things look twice as large.
  const double nearer = isPerspective() && distance > 0 ? -1 / distance : 0;
  return {{{2 / fieldWidth_, 0, 0, 0},
           {0, 2 / fieldHeight_, 0, 0},
           {0, 0, 2 / fieldHeight_, 0},
           {0, 0, nearer, 1}}};
}

KxGeMatrix3d KxGsView::screenMatrix() const {
  const double left = place_.lowerLeft.x, right = place_.upperRight.x;
  const double bottom = place_.lowerLeft.y, top = place_.upperRight.y;
  return {{{right - left, 0, 0, left}, {0, top - bottom, 0, bottom}, {0, 0, bottom - top, 0}, {0, 0, 0, 1}}};
}

KxGeMatrix3d KxGsView::worldToDeviceMatrix() const {
  // The field runs from -1 to 1, the viewport's fractions from 0 to 1. The product below applies
  // from right to left: world, eye, field, fractions, pixels.
  const KxGeMatrix3d fieldToView{{{0.5, 0, 0, 0.5}, {0, 0.5, 0, 0.5}, {0, 0, 0.5, 0}, {0, 0, 0, 1}}};
  return screenMatrix() * fieldToView * projectionMatrix() * viewingMatrix();
}

void KxGsViewEx::setViewCenter(const KxGePoint2d& centre) {
  Machine::current().calls.add(L"setViewCenter", L"%g, %g", centre.x, centre.y);
}

void KxGsView::beginViewChange() { Machine::current().ledger.take(L"view change"); }
void KxGsView::endViewChange(bool) { Machine::current().ledger.give(L"view change"); }
void KxGsView::update() { Machine::current().calls.add(L"KxGsView::update"); }
