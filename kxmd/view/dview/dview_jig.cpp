/*
 * Samples the cursor for the DVIEW jigs and turns what was dragged or typed into angles. The
 * sampler keeps currentPoint up to date, and the drag functions then read it against basePoint
 * through the view's present device matrix.
 */
#include "view/dview/dview_jig.h"

#include <cstdlib>
#include <numbers>

#include "access/turns.h"

namespace {

POINT sizeOf(const KxGsView& view) {
  KxGsPixelRect place;
  view.getViewport(place);
  return {std::abs(place.upperRight.x - place.lowerLeft.x), std::abs(place.upperRight.y - place.lowerLeft.y)};
}

}  // namespace

KxEdJig::DragStatus CDviewJig::sampler() {
  setUserInputControls(controls_);
  KxGePoint3d point;
  const DragStatus status =
      rubberBand_ == RubberBand::FromBase ? acquirePoint(point, basePoint) : acquirePoint(point);
  if (status != kNormal) return status;
  if (point.distanceTo(currentPoint) <= kTolerance) return kNoChange;
  currentPoint = point;
  return kNormal;
}

TypedReply CDviewJig::reply(bool (*parse)(const wchar_t* text, double& value)) {
  KxString text;
  acquireString(text);
  return replyOf(text, parse);
}

TypedReply CDviewJig::replyOf(const KxString& text, bool (*parse)(const wchar_t* text, double& value)) {
  const TypedReply answer = readReply(text, parse);
  // The base is added on each call, so one answer must go through here once.
  if (answer.kind == TypedReply::TypedPoint) currentPoint = currentPoint + basePoint.asVector();
  return answer;
}

// On the screen y grows downwards.
KxGeVector3d CDviewJig::draggedPixels() const {
  const KxGeMatrix3d toDevice = graphicsView.worldToDeviceMatrix();
  const KxGePoint3d from = toDevice * basePoint, to = toDevice * currentPoint;
  return {to.x - from.x, from.y - to.y, 0};
}

DirectionMagnitude CDviewJig::dragDirectionAngles() const {
  const KxGeVector3d dragged = draggedPixels();
  const double direction = std::atan2(dragged.y, dragged.x);
  // The angle of atan2 is raised into 0 to a full turn. In a view 800 pixels high a drag of 200
  // gives 90 degrees, and one of 1000 gives the same, as whole heights drop out.
  return {direction < 0 ? direction + kFullTurn : direction,
          std::fmod(dragged.length() / sizeOf(graphicsView).y, 1) * kFullTurn};
}

double CDviewJig::dragAngle(bool isVertical) const {
  const KxGeVector3d dragged = draggedPixels();
  const POINT size = sizeOf(graphicsView);
  return isVertical ? dragged.y / size.y * std::numbers::pi : dragged.x / size.x * kFullTurn;
}
